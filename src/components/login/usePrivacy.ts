import { $api, showFailure } from '@/api'
import { KEY_PRIVACY_CONSENT } from '@/lib/const/agreement'
import { level } from '@/styles/tokens'
import { dateFormat } from '@/utils/date'
import { Popup, type PopupObject } from '@/utils/popup'
import { service } from '@/utils/service'
import { $toast } from '@/utils/toast'

/**
 * Whether the user has agreed to the privacy policy of this date ("20240301") or a later one; without a date, to any.
 */
export function hasConsented(policyDate: string | number = '') {
  const { date } = service.getAgreement(KEY_PRIVACY_CONSENT)
  return Boolean(date) && Number(date) >= Number(policyDate)
}

export const recordConsent = () =>
  service.setAgreement(KEY_PRIVACY_CONSENT, { date: dateFormat(new Date(), 'yyyyMMdd') })

const decode = (base64: string) =>
  new TextDecoder().decode(Uint8Array.from(atob(base64), (char) => char.charCodeAt(0)))

let question: PopupObject | undefined

/** Asks for consent to the current privacy policy if it is missing. The dialog stays open until the user agrees. */
export async function checkPrivacy(policyDate?: string | number) {
  if (hasConsented(policyDate)) return
  let content: string
  try {
    const { data = '' } = await $api.call<string>('/help/privacy/')
    content = decode(data)
  } catch (error) {
    return showFailure(error)
  }
  question?.destroy()
  const popup = Popup.new({
    component: () => import('./Agreement.vue'),
    options: { type: KEY_PRIVACY_CONSENT, title: '沃岚隐私协议', content },
    events: {
      close: () => $toast('请同意条款后使用沃岚服务'),
      confirm: () => {
        recordConsent()
        popup.destroy()
      },
    },
    radius: '10px',
    zIndex: level.popup,
    stays: true,
    closeOnBack: false,
  })
  question = popup
  popup.show()
}
