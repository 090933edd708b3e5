import { platform } from '@/platform'
import { level } from '@/styles/tokens'
import { $createDialog, dialogs, type DialogOptions } from '@/utils/dialog'
import { service } from '@/utils/service'

type Answer = 'confirm' | 'cancel' | 'close'

/** The right button, the left one, or neither: every question ends. The phone's back key ends it too. */
const ask = (options: DialogOptions) =>
  new Promise<Answer>((resolve) => {
    const end = (answer: Answer) => () => {
      offBack()
      resolve(answer)
    }
    const dialog = $createDialog({
      type: 'confirm',
      zIndex: level.dialog,
      ...options,
      onConfirm: end('confirm'),
      onCancel: end('cancel'),
      onClose: end('close'),
    }).show()
    const offBack = platform.runtime.onBack(() => {
      // The end of a login takes all dialogs away.
      const isShown = dialogs.length > 0
      dialog.hide()
      end('close')()
      return isShown
    })
  })

export const agrees = async (title: string) => (await ask({ title })) === 'confirm'

/** What staff should know who deliver without a provider, until they don't want to hear it again. */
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

/** The staff's answer to the hint for this way of delivery; nothing when there is none to show. */
export async function askHint(tag: string) {
  const config = service.getDeliveryHintConfig()
  const hint = hints[tag]
  if (!hint || config[tag as keyof typeof config]) return
  const answer = await ask({ ...hint, cancelBtn: { text: '不再提示' }, showClose: true, maskClosable: true })
  if (answer === 'cancel') service.setDeliveryHintConfig({ ...service.getDeliveryHintConfig(), [tag]: true })
  return answer
}
