import { $confirmNew, askEither, type DialogOptions } from '@/utils/dialog'
import { service } from '@/utils/service'

export const agree = (title: string) => $confirmNew({ title, titleAlign: 'center' })

/** Hints for staff who deliver without a courier company. A tap on "不再提示" turns a hint off. */
const hints: Record<string, DialogOptions> = {
  oneself: {
    title: '自己配送提示',
    content:
      '配送完成后在配送中或搜索找到当前订单，点击配送完成按钮即可完成订单 (如不操作，系统会在2小时后自动完成）',
    confirmBtn: { text: '知道了' },
  },
  other: {
    title: '其他配送提示',
    content: '沃岚支持50+个三方配送，建议绑定相应配送的账号来实现一键发单。有问题可以联系客服协助。',
    confirmBtn: { text: '去看看' },
  },
}

/**
 * Shows the hint for a way of delivery. True if the user tapped its main button; undefined if no hint was
 * shown, because there is none or it was turned off.
 */
export async function showHint(tag: string) {
  const config = service.getDeliveryHintConfig()
  const hint = hints[tag]
  if (!hint || config[tag as keyof typeof config]) return
  const isTaken = await askEither({ ...hint, cancelBtn: { text: '不再提示' }, maskClosable: true })
  if (!isTaken) service.setDeliveryHintConfig({ ...service.getDeliveryHintConfig(), [tag]: true })
  return isTaken
}
