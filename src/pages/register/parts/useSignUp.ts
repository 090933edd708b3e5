/*
 * Checks the form, sends it, and turns the reply into a session before it opens the shop step. A
 * number that already has an account branches off to an offer of the login. The page may be left
 * while the request runs, so both the reply and the refusal are first checked against the page on
 * which the sign-up began.
 */
import { reactive } from 'vue'
import { useRouter } from 'vue-router'
import { REGISTERED } from '@/components/login/useSmsCode'
import { pageInput } from '@/composables/pageInput'
import { holdBackWhile } from '@/composables/useBack'
import { useSubmit } from '@/composables/useSubmit'
import { useRegisterStore } from '@/store/modules/register'
import { startSession } from '@/store/session'
import type { Failure } from '@/types/reply'
import { loginDevice } from '@/utils/device'
import { $confirmNew } from '@/utils/dialog'
import { onThisPage } from '@/utils/layers'
import { plainMobile } from '@/utils/mobile'
import { service } from '@/utils/service'
import { $toast, underMask } from '@/utils/toast'
import { useRegisterStep } from './useRegisterStep'

/** The first step of the sign-up: it creates the merchant and signs its first user in. */
export function useSignUp() {
  const router = useRouter()
  const register = useRegisterStore()
  const { report, contact } = useRegisterStep('register')
  const { isSending, submit } = useSubmit()
  holdBackWhile(isSending)
  const form = reactive({ merchant_name: '', mobile: '', code: '' })

  async function offerLogin() {
    report('__registered')
    await $confirmNew({
      title: '您的手机号已注册过沃岚，可以直接去登录',
      titleAlign: 'center',
      confirmBtnText: '去登录',
    })
    report('__registered__jump_login')
    await router.replace({ name: 'login', query: { refer: 'register' } })
  }

  async function send(mobile: string, isHere: () => boolean) {
    const { cid, alias, type, lang } = loginDevice()
    const device = JSON.stringify({ alias, type, lang })
    try {
      // The plain number comes after the form and so replaces the one typed with spaces.
      return await underMask(() => register.registerBase({ ...form, mobile, cid, device }))
    } catch (error) {
      report('__register_submit__failed')
      // The error number may be a string, so '1001' and 1001 are made equal first. Other failures,
      // and a user who has left, go on to the caller without a dialog.
      if (Number((error as Failure).errno) !== REGISTERED || !isHere()) throw error
      // The account may exist because the answer to a first try was lost.
      await offerLogin()
      // There is no reply to return, so this keeps signUp from going on to its success steps.
      throw 'close'
    }
  }

  // The checks run in order and the first to fail ends the attempt with its toast, before a
  // request is made.
  const signUp = () =>
    submit(async () => {
      // Taken before the request, so edits made while it runs do not reach the next page.
      const { merchant_name, code } = form
      const mobile = plainMobile(form.mobile)
      if (!merchant_name.trim()) return $toast('店铺名称不能为空')
      if (!mobile) return $toast('手机号不能为空')
      if (!code) return $toast('验证码不能为空')

      // Has to be taken before the wait, as it stands for the page that is open now.
      const isHere = onThisPage()
      const reply = await send(mobile, isHere)
      report('__register_submit__success')
      // Who has left may be signing in with another account by now.
      if (!isHere()) return $toast('注册成功，请登录')
      const isSignedIn = startSession(reply)
      $toast('注册成功')
      // The account exists but nobody is signed in, so the user has to log in before going on to
      // the shop.
      if (!isSignedIn) return router.replace('/login')
      service.setLoginInfo({ userName: reply.accountInfo?.account_name, type: 'captcha' })
      await router.replace(pageInput('registerShop', { refer: 'register', mobile, merchant_name }))
    })

  return { form, isSending, contact, offerLogin, signUp }
}
