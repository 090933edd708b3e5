/*
 * Signs a user in by a code or by a password. Both ways share one reactive form, and the chosen
 * way decides the path, the required fields and the fields that are sent. A tap on the button logs
 * in if the agreement is ticked; otherwise it asks for consent, and the user has to tap again.
 * After a login the account name and the way are stored, and the next call of the composable
 * starts from them.
 */
import { h, onActivated, reactive, ref } from 'vue'
import { useRouter } from 'vue-router'
import { $api } from '@/api'
import { pageInput } from '@/composables/pageInput'
import { usePageStatistic } from '@/composables/useStatistic'
import { useSubmit } from '@/composables/useSubmit'
import { siteBaseUrl } from '@/config/settings'
import { useJuheAgreement } from '@/components/logistic/useJuheAgreement'
import { hasConsented, recordConsent } from '@/components/login/usePrivacy'
import { AGREE_JUHE_PROTOCOL } from '@/lib/const/agreement'
import type { SignInReply } from '@/store/session'
import type { Failure } from '@/types/reply'
import { loginDevice } from '@/utils/device'
import { $confirmNew } from '@/utils/dialog'
import { accountName, plainMobile } from '@/utils/mobile'
import { service } from '@/utils/service'
import { $loading, $toast } from '@/utils/toast'
import ConsentText from './ConsentText.vue'

export type LoginWay = 'captcha' | 'password'

interface LoginForm {
  account_name: string
  password: string
  mobile: string
  code: string
}

/**
 * The order within `required` decides which message comes first: with both fields empty, the
 * captcha way complains about the mobile number.
 */
const ways = {
  captcha: {
    path: '/login/captcha/',
    required: { mobile: '请输入登录手机号', code: '验证码不能为空' },
    fields: ({ mobile, code }: LoginForm) => ({ mobile: plainMobile(mobile), code }),
  },
  password: {
    path: '/login/in/',
    required: { account_name: '请输入用户名', password: '请输入密码' },
    fields: ({ account_name, password }: LoginForm) => ({ username: accountName(account_name), password }),
  },
}

/**
 * Loads the session store when somebody logs in. A failed import is turned into a failure with a
 * message that can be shown to the user.
 */
const loadSession = () =>
  import('@/store/session').catch(() => {
    throw { message: '页面加载失败，请重试' } satisfies Failure
  })

export function useLogin() {
  const router = useRouter()
  const { moduleClick } = usePageStatistic('LoginIndex')
  const { openJuheAgreement } = useJuheAgreement()
  const remembered = service.getLoginInfo()

  const form = reactive<LoginForm>({
    account_name: remembered.userName ?? '',
    password: '',
    mobile: '',
    code: '',
  })
  const currentType = ref<LoginWay>(remembered.type === 'password' ? 'password' : 'captcha')
  const isComplyAgreement = ref(hasConsented())
  const { submit } = useSubmit()

  // A kept page doesn't run its setup again, so the stored name is looked up on each activation.
  // `||=` leaves a name that is already in the form.
  onActivated(() => void (form.account_name ||= service.getLoginInfo().userName ?? ''))

  // Spreads the stored info first, so that the user name and the consent kept there aren't lost.
  function switchType(way: LoginWay) {
    currentType.value = way
    service.setLoginInfo({ ...service.getLoginInfo(), type: way })
  }

  function tapLogin() {
    moduleClick({ module: 'BtnLogin' })
    return submit(isComplyAgreement.value ? login : askConsent)
  }

  // Declining rejects, so neither line after the dialog runs and the box stays unticked.
  async function askConsent() {
    await $confirmNew({
      title: '温馨提示',
      titleAlign: 'center',
      body: () => h(ConsentText, { onPolicy: checkAgreement, onService: openJuheAgreement }),
      cancelBtnText: '不同意',
      confirmBtnText: '同意',
    })
    recordConsent()
    isComplyAgreement.value = true
  }

  async function login() {
    const way = ways[currentType.value]
    const missing = Object.entries(way.required).find(([field]) => !form[field as keyof LoginForm])
    if (missing) return $toast(missing[1])

    $loading.open()
    try {
      // The store and the answer are fetched side by side. If either fails, no session starts and
      // nothing is remembered, while `finally` still closes the loading mask.
      const [{ startSession }, { data }] = await Promise.all([
        loadSession(),
        $api.call<SignInReply>(way.path, {
          ...way.fields(form),
          ...loginDevice(),
          agree_juhe_protocol: AGREE_JUHE_PROTOCOL,
        }),
      ])
      if (!startSession(data)) return $toast('登录失败，请重试')
      service.setLoginInfo({
        userName: form.account_name,
        type: currentType.value,
        // If true, later pages have the agreement of 聚合送 ticked already. A tick in this form isn't enough for that:
        // only a consent that was given in a dialog is stored.
        isComplyAgreement: hasConsented(),
      })
      // Waiting for the route keeps the mask up until the home page is there, and `replace` takes
      // the login page out of the history.
      await router.replace('/')
    } finally {
      $loading.close()
    }
  }

  function checkAgreement() {
    const url = `${siteBaseUrl}/help/page/?id=64&token=${service.getToken()}`
    router.push(pageInput('/webview', { url }, { hidden: true }))
  }

  function open(path: string, module: string) {
    moduleClick({ module })
    router.push(path)
  }

  return {
    form,
    currentType,
    isComplyAgreement,
    switchType,
    tapLogin,
    checkAgreement,
    openJuheAgreement,
    getCode: () => moduleClick({ module: 'BtnSmsCode' }),
    loginForget: () => open('/login/forget', 'BtnForgetPassword'),
    register: () => open('/register', 'BtnRegister'),
  }
}
