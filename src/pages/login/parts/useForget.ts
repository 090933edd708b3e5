import { computed, reactive, ref } from 'vue'
import { $api } from '@/api'
import { holdBackWhile, useBack } from '@/composables/useBack'
import { useSubmit } from '@/composables/useSubmit'
import { accountName } from '@/utils/mobile'
import { $toast, underMask } from '@/utils/toast'

const required = {
  code: '验证码不能为空',
  password: '新密码不能为空',
  confirm_password: '确认密码不能为空',
}

interface BoundMobile {
  mobile: string
  /** The number with most of its digits hidden. */
  secret_mobile: string
}

/**
 * Resets a forgotten password. The first step finds the phone number bound to an account; the second sets a
 * new password with a code sent to that number.
 */
export function useForget() {
  const back = useBack()
  const form = reactive({ account_name: '', code: '', password: '', confirm_password: '' })
  const bound = ref<BoundMobile>()
  const { isSending, submit } = useSubmit()
  // The first step only reads.
  holdBackWhile(computed(() => isSending.value && !!bound.value))

  function postAccount() {
    const account_name = (form.account_name = accountName(form.account_name))
    if (!account_name) return $toast('登录账号不能为空')
    return submit(async () => {
      const { data } = await underMask(() => $api.call<BoundMobile>('/login/account/', { account_name }))
      if (data?.mobile) bound.value = data
    })
  }

  function postPassword() {
    const missing = Object.entries(required).find(([field]) => !form[field as keyof typeof required])
    if (missing) return $toast(missing[1])
    if (form.password !== form.confirm_password) return $toast('两次输入的密码不一致')
    return submit(async () => {
      await underMask(() => $api.call('/login/reset/', { ...form }))
      $toast('密码重置成功，请重新登录')
      back()
    })
  }

  return { form, bound, isSending, postAccount, postPassword }
}
