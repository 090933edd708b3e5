import { computed, reactive } from 'vue'
import { $api, showFailure } from '@/api'
import { useNow } from '@/composables/useNow'
import { defaultCid } from '@/config/settings'
import { platform } from '@/platform'
import { level } from '@/styles/tokens'
import type { Failure } from '@/types/reply'
import { onThisView } from '@/utils/layers'
import { openSheet } from '@/utils/popup'
import { $toast } from '@/utils/toast'

const pause = 60
/** When a phone number may get its next code for the same purpose. Leaving the page doesn't end the wait. */
const freeAt = reactive(new Map<string, number>())
const kindOf = ({ mobile, tag }: CodeRequest) => `${tag} ${mobile}`
const SENT = 1
const answers: Record<number, string> = {
  [SENT]: '短信验证码已发送，请注意查收',
  6001: '请不要频繁获取验证码',
  6002: '您今天已获取验证码次数过多',
}
/** The phone number already has an account. */
export const REGISTERED = 1001
const NEEDS_CAPTCHA = 1002

export interface CodeRequest {
  mobile: string
  /** "logistic": the code comes from a courier company. */
  type?: string
  /** What the code is for, such as "login" or "forget"; with the type "logistic", the courier company's key. */
  tag: string
}

/** Requests a verification code by SMS. The next one can be requested after a minute. */
export function useSmsCode(request: CodeRequest, emit: { getCode: () => void; login: () => void }) {
  const now = useNow()
  const secondsLeft = computed(() => {
    const free = freeAt.get(kindOf(request))
    return free && Math.round((free - now.value) / 1000)
  })
  const smsTips = computed(() => {
    if (secondsLeft.value === undefined) return '获取验证码'
    return secondsLeft.value < 0 ? '重新获取' : `${secondsLeft.value}秒后获取`
  })
  const canSend = computed(() => secondsLeft.value === undefined || secondsLeft.value < 0)
  const cid = platform.push.clientId || defaultCid
  let captcha = ''
  let isSending = false

  async function sendCode() {
    if (!request.mobile) return $toast('请输入手机号')
    if (!canSend.value || isSending) return

    const { mobile, tag } = request
    const kind = kindOf(request)
    isSending = true
    const isHere = onThisView()
    emit.getCode()
    try {
      const { data, message } = await (request.type === 'logistic'
        ? $api.call<number | { message?: string }>('/logistic/sms/', { mobile, tag })
        : $api.call<number | { message?: string }>('/login/sms/', { mobile, tag, cid, captcha }))
      const text = answers[Number(data)] ?? ((typeof data === 'object' && data?.message) || message)
      if (text) $toast(text)
      if (Number(data) === SENT) freeAt.set(kind, Date.now() + pause * 1000)
    } catch (error) {
      const errno = Number((error as Failure).errno)
      if (errno === REGISTERED) return emit.login()
      // The first captcha opens without a message. Another one means that the last answer was wrong.
      if (errno !== NEEDS_CAPTCHA || captcha) showFailure(error)
      if (errno === NEEDS_CAPTCHA && isHere()) openCaptcha()
    } finally {
      isSending = false
    }
  }

  async function openCaptcha() {
    captcha = await openSheet<string>((sheet) => ({
      component: () => import('./ComponentCaptcha.vue'),
      options: { tag: 'register', cid },
      events: {
        submit: (answer: { captcha: string }) => sheet.answer(answer.captcha),
        close: () => sheet.close(),
      },
      position: 'center',
      showHeader: false,
      closeOnClickOverlay: false,
      radius: '10px',
      zIndex: level.popup,
    }))
    await sendCode()
  }

  return { smsTips, canSend, sendCode }
}
