import { reactive, shallowRef } from 'vue'
import { useRouter } from 'vue-router'
import { $api, showFailure } from '@/api'
import RechargeGuide from '@/components/wallet/recharge/RechargeGuide.vue'
import { useMap } from '@/composables/map/useMap'
import { followed } from '@/composables/listChanges'
import { pageInput } from '@/composables/pageInput'
import { holdOnce } from '@/composables/useBack'
import { useSubmit } from '@/composables/useSubmit'
import { LOGISTIC_TAG_DADA, LOGISTIC_TAG_SHUNFENG } from '@/lib/const/logistic'
import { level } from '@/styles/tokens'
import type { AuthMode, LogisticEntry } from '@/types/logistic'
import type { Failure } from '@/types/reply'
import { listOf } from '@/utils/data'
import { $confirmNew } from '@/utils/dialog'
import { onThisView, whileHere } from '@/utils/layers'
import { escapeText } from '@/utils/markup'
import { openSheet, Popup, type PopupButton } from '@/utils/popup'
import { Statistic } from '@/utils/statistic'
import { wait } from '@/utils/timing'
import { $toast, underMask, waitingToast } from '@/utils/toast'
import type { LogisticHost } from '../host'
import { findFault, submitFields, type Agreement, type RegisterInfo, type Template } from './registration'

type Provider = Pick<LogisticEntry, 'tag' | 'name'>

interface AuditStatus {
  status?: 'pending' | 'success' | 'fail'
  title?: string
  tips?: string
}

/**
 * The courier companies whose accounts can be opened here, and whether the form tells why the last
 * registration was refused.
 */
const forms: Record<string, { tellsReason: boolean } | undefined> = {
  [LOGISTIC_TAG_DADA]: { tellsReason: false },
  [LOGISTIC_TAG_SHUNFENG]: { tellsReason: true },
}

/** Error number: the merchant already has an account, so correcting the form would not help. */
const HAS_ACCOUNT = 5151
const MOST_REQUESTS = 10

const tell = (title = '', message = '') =>
  $confirmNew({
    type: 'alert',
    title,
    titleAlign: 'center',
    message,
    messageAlign: 'center',
    confirmBtnText: '知道了',
  })

/** Shows how the registration ended. `buttonsOf` gets two functions: the first resolves, the second cancels. */
const openGuide = (
  { tag, name }: Provider,
  texts: { title?: string; tips?: string },
  buttonsOf: (answer: () => void, leave: () => void) => PopupButton[],
  zIndex: number,
) =>
  openSheet<void>((sheet) => ({
    title: `注册${escapeText(name)}`,
    component: RechargeGuide,
    options: {
      logisticTag: tag,
      ...texts,
      buttons: buttonsOf(
        () => sheet.answer(),
        () => sheet.close('cancel'),
      ),
    },
    showFooter: true,
    zIndex,
  }))

/** Tells that the account was opened. Resolves if the merchant wants to recharge it now. */
const rechargeGuide = (provider: Provider) =>
  openGuide(
    provider,
    { title: '注册并绑定成功', tips: `您已经可以选择${provider.name}配送充值后立即发单～` },
    (answer, leave) => [
      { text: '稍后充值', class: 'default', cb: leave },
      { text: '立即去充值', class: 'primary', cb: answer },
    ],
    level.sheet,
  )

const registerErrorGuide = (provider: Provider, texts: AuditStatus) =>
  openGuide(
    provider,
    { title: texts.title, tips: texts.tips },
    (_answer, leave) => [{ text: '返回上一步', class: 'default', cb: leave }],
    level.drawer,
  )

/** Opens an account with a courier company for a merchant who has none yet. */
export function useAccountRegister(host: LogisticHost) {
  const router = useRouter()
  const { isBaidu } = useMap()

  const report = ({ tag }: Provider, step: string) =>
    Statistic.eventTrig('logistic', { action: `${host.page}__${tag}__${step}` })

  /** Sends a request under the loading mask, and counts its start and end in the statistics. */
  async function ask<T>(provider: Provider, [path, step, start]: string[], fields: object) {
    report(provider, `${step}__${start}`)
    try {
      const { data } = await underMask(() => $api.call<T>(`/logistic/${path}/`, { ...fields }))
      report(provider, `${step}__success`)
      return data
    } catch (error) {
      report(provider, `${step}__failed`)
      throw error
    }
  }

  /** Resolves with the courier company's decision. If there is none in time, it resolves with the last answer. */
  async function awaitAudit(fields: { tag: string; shop_id: number | string }) {
    await wait(2000)
    for (let request = 1; ; request++) {
      const { data, message } = await $api.call<AuditStatus>('/logistic/checkAccountStatus/', fields)
      if (data?.status === 'success' || data?.status === 'fail') return data
      if (data?.status !== 'pending') throw { message } satisfies Failure
      if (request === MOST_REQUESTS) return data
      await wait(1000)
    }
  }

  async function recharge(provider: Provider, shop_id: number | string) {
    await rechargeGuide(provider)
    await router.push(pageInput('outerLogisticRecharge', { shop_id, logistic_tag: provider.tag }))
  }

  async function openForm(provider: Provider, template: Template) {
    const { tag, name } = provider
    const kind = forms[tag]
    if (!kind) return $toast('当前配送不支持自主绑定，请联系沃岚客服开通')
    const shop_id = host.shopId()
    const request = ['getRegisterInfo', 'logistic_get_register_info', 'init']
    const info = (await whileHere(ask<RegisterInfo>(provider, request, { shop_id, tag }))) ?? {}
    const agreements = listOf(info.agreements)
    // Without agreements there is no checkbox: the merchant needn't agree to anything.
    const form = reactive({ ...info.data, is_agree: !agreements.length })
    const { submit } = useSubmit()
    /** The running request. Closing the form waits for the answer once, and after a refusal the form stays open. */
    const sending = shallowRef<Promise<unknown>>()
    const holds = holdOnce(sending)

    async function send() {
      const message = findFault(form, template)
      if (message) throw { message } satisfies Failure
      const fields = {
        ...submitFields(form),
        tag,
        shop_id: form.shop_id ?? '',
        use_gcj02: isBaidu.value ? 0 : 1,
      }
      try {
        const request = ['registerSubmit', 'logistic_register_submit', 'click']
        await (sending.value = followed(() => ask(provider, request, fields)))
      } catch (error) {
        const { errno, message: reason } = error as Failure
        if (Number(errno) !== HAS_ACCOUNT || !reason) throw error
        await tell(reason)
        return popup.destroy()
      } finally {
        sending.value = undefined
      }
      if (Number(info.need_audit) > 0) await followAudit()
      else {
        $toast('注册成功')
        if (end()) await recharge(provider, shop_id)
      }
    }

    /** Closes the form. Tells whether it was still on show: if the user has left it, nothing opens after it. */
    function end() {
      const wasHere = isHere()
      popup.destroy()
      return wasHere
    }

    async function followAudit() {
      const waiting = isHere() ? waitingToast('资料审核中...') : undefined
      let audit: AuditStatus
      let goesOn = false
      try {
        // The courier company is only bound after the audit, so the lists must reload then (`followed`).
        audit = await followed(() => awaitAudit({ tag, shop_id }))
        // On another page nothing else says whose decision this is.
        const whose = isHere() ? '' : escapeText(name)
        if (audit.status === 'fail') await tell(whose + (audit.title ?? ''), audit.tips)
      } finally {
        waiting?.hide()
        goesOn = end()
      }
      if (!goesOn) return void (audit.status === 'success' && $toast('注册成功'))
      if (audit.status === 'pending') await registerErrorGuide(provider, audit)
      if (audit.status !== 'success') return
      await recharge(provider, shop_id)
    }

    const openAgreement = ({ url }: Agreement) =>
      url && router.push(pageInput('/webview', { url }, { hidden: true }))

    const popup = Popup.new({
      id: 'page-popup',
      component: () => import('./RegisterForm.vue'),
      options: {
        formTpl: template,
        formData: form,
        agreements,
        tips: kind.tellsReason ? info.fail_reason : '',
        buttons: [{ text: '确认并直接注册', class: 'primary', cb: () => void submit(send) }],
      },
      events: { onClickAgreementItem: openAgreement },
      position: 'bottom',
      showHeader: true,
      showClose: true,
      showFooter: true,
      closeOnClickOverlay: true,
      beforeClose: async () => (holds() ? sending.value : undefined),
      title: `注册${escapeText(name)}`,
      zIndex: level.sheet,
    })
    popup.show()
    const isHere = onThisView()
  }

  /** Opens the courier company's own page, a form, or both: then the form stays open behind the page. */
  async function authWithRegister({ auth_url, auth_tpl = [] }: AuthMode, provider: LogisticEntry) {
    report(provider, 'auth_register')
    if (auth_tpl.length) {
      const form = openForm(provider, auth_tpl).catch((error) => {
        if (error === 'close') throw error
        showFailure(error)
      })
      await whileHere(form)
    }
    if (!auth_url) return
    const about = { shop_id: host.shopId(), logistic_tag: provider.tag, logistic_name: provider.name }
    const input = { url: auth_url, channel: 'logistic', refer: 'account', ...about }
    await router.push(pageInput('/webview', input, { hidden: true }))
  }

  /** Asks the service whether the shop has an account with the courier company. */
  const checkLogisticAccount = (provider: Provider) =>
    ask(provider, ['checkLogisticAccount', 'logistic_check_logistic_account', 'click'], {
      shop_id: host.shopId(),
      tag: provider.tag,
    })

  return { authWithRegister, checkLogisticAccount }
}
