import type { JuheResult } from '@/types/logistic'
import { listOf } from '@/utils/data'

/** What the buttons of the result sheet can do: see `juheStatusPopup`. */
export type ResultAction = 'afterHandle' | 'changeInfo' | 'customerService' | 'jumpRecharge'
type Button = [text: string, action: ResultAction]

export const failuresOf = ({ data }: JuheResult) => listOf(data)

export function titleOf(result: JuheResult) {
  if (result.isEdit) return '配送修改失败通知'
  return failuresOf(result).length ? '聚合送开通失败通知' : '开通聚合送'
}

/** The buttons for what the user can do next. The last one is the main button. */
export function buttonsOf(result: JuheResult): Button[] {
  const { length } = failuresOf(result)
  if (result.isEdit) {
    return [
      ['暂时忽略', 'afterHandle'],
      ['再次编辑', 'afterHandle'],
    ]
  }
  if (length > 1) return [['立即修改', 'changeInfo']]
  if (!length) {
    return [
      ['稍后充值', 'afterHandle'],
      ['立即充值', 'jumpRecharge'],
    ]
  }
  const help: Button = Number(result.modify)
    ? ['修改您的门店', 'changeInfo']
    : ['联系客服', 'customerService']
  return [['暂时不去', 'afterHandle'], help]
}
