/*
 * Decides how a tapped provider gets bound and runs that way to its end. `onClickLogistic` picks
 * the branch: settings, an agreement or guide first, a choice among several ways, or the single
 * way. For several ways, `doAuth` loads the reply, keeps it in `authInfo`, lets the user choose
 * and then runs the matching entry of `steps`. These entries read `authInfo` when they run, so it
 * must be set before the choice is made. Each sheet is awaited, so a later step starts only after
 * the earlier one was answered.
 */
import { useRouter } from 'vue-router'
import { pageInput } from '@/composables/pageInput'
import { sendFrom } from '@/composables/sendButtons'
import { useLink } from '@/composables/useLink'
import { useStatistic } from '@/composables/useStatistic'
import { siteBaseUrl } from '@/config/settings'
import { LOGISTIC_TAG_VMBS } from '@/lib/const/logistic'
import { useLogisticStore } from '@/store/modules/logistic'
import { level } from '@/styles/tokens'
import type { AuthInfo, AuthMode, LogisticAdvert, LogisticEntry, TemplateField } from '@/types/logistic'
import { listOf } from '@/utils/data'
import { whileHere } from '@/utils/layers'
import { escapeText } from '@/utils/markup'
import { openSheet } from '@/utils/popup'
import { $toast, underMask } from '@/utils/toast'
import type { LogisticHost } from '../host'
import { useJuhe } from '../juhe/useJuhe'
import { useAccountRegister } from '../register/useAccountRegister'
import LogisticAuthNew from './LogisticAuthNew.vue'
import LogisticForm from './LogisticForm.vue'
import LogisticGuide from './LogisticGuide.vue'
import { openAdvert } from './openAdvert'
import { report, reportEnd } from './report'
import { useAuthPage } from './useAuthPage'
import { useLogisticAuth } from './useLogisticAuth'

/** Binds a courier company to the shop that the page shows, in the way that the service names. */
export function useLogisticBinding(host: LogisticHost) {
  const router = useRouter()
  const store = useLogisticStore()
  const { openLink } = useLink()
  const { moduleClick, moduleView } = useStatistic(host.page, host.openedFrom)
  const { juheDialog, juheRechargeGuide } = useJuhe(host.page)
  const { authWithRegister } = useAccountRegister(host)
  const { authWithUrl } = useAuthPage(host)
  const openLogisticAuth = useLogisticAuth(host)
  /** The latest reply about how to bind a courier company. It may be about another company than the current one. */
  let authInfo: AuthInfo = {}

  const showAdvert = (advert: LogisticAdvert | undefined, { tag }: LogisticEntry) =>
    openAdvert(advert, tag, openLink)

  /** What follows once the user has chosen a way. For "auth_with_juhe", the sheet has opened the company already. */
  const steps: Record<string, (entry: LogisticEntry, mode: AuthMode) => unknown> = {
    auth_with_url: (entry, mode) => authWithUrl(entry, mode.auth_url, authInfo),
    // The template comes from the chosen way, but the name and the known values come from
    // `authInfo`.
    auth_with_params(entry, mode) {
      report(host.page, entry.tag, 'auth_params')
      return openForm(listOf(mode.auth_tpl as TemplateField[]), authInfo)
    },
    auth_with_register: (entry, mode) => authWithRegister(mode, entry),
    // By now the user has accepted the terms in `chooseMode`; what is left is the recharge guide
    // and then the wallet page.
    async auth_with_juhe(entry) {
      report(host.page, entry.tag, 'auth_juhe')
      await juheRechargeGuide(entry)
      await router.push({ name: 'walletJuhe' })
    },
  }

  const chooseMode = (entry: LogisticEntry, info: AuthInfo) =>
    openSheet<AuthMode>((sheet) => ({
      title: info.logistic_name ? `绑定${escapeText(info.logistic_name)}` : '绑定配送',
      component: LogisticAuthNew,
      options: { info },
      events: {
        async confirm(mode: AuthMode) {
          // A way that this client doesn't know does nothing and leaves the sheet open. `hasOwn`
          // also keeps out inherited names such as "toString".
          if (!Object.hasOwn(steps, mode.tag)) return
          // If the user declines the terms, the sheet stays open with the other ways.
          if (mode.tag === 'auth_with_juhe') {
            await juheDialog({ shop_id: host.shopId(), logistic: entry })
          }
          sheet.answer(mode)
        },
      },
      zIndex: level.sheet,
    }))

  // `is_rebind` is only passed on to the service with the request for the ways.
  async function doAuth(entry: LogisticEntry, is_rebind: boolean) {
    const { tag, name } = entry
    report(host.page, tag, 'logistic_auth_info')
    const ask = () => store.getLogisticAuthInfo({ shop_id: host.shopId(), tag, is_rebind })
    const info = await whileHere(reportEnd(host.page, tag, 'logistic_auth_info', underMask(ask)))
    // The tapped entry's tag and name come last, so they win over the same keys in the reply.
    // `authWithUrl` compares this `logistic_tag` with its provider before it offers sharing.
    authInfo = { ...info, tag, logistic_tag: tag, logistic_name: name }
    // Not awaited yet: the advert has to come up while the sheet is open, not after the choice.
    const chosen = chooseMode(entry, authInfo)
    showAdvert(info.advert, entry)
    const mode = await chosen
    // The tag is known to be in `steps`, because `confirm` lets no other way through.
    await steps[mode.tag]!(entry, mode)
  }

  const getDetail = ({ id, tag }: LogisticEntry) =>
    whileHere(underMask(() => store.getLogisticDetail({ shop_id: host.shopId(), id, logistic: tag })))

  /** Shows the agreement that must be read before the courier company is bound. */
  const logisticGuide = (url: string) =>
    openSheet<void>((sheet) => ({
      component: () => import('./Guide.vue'),
      options: { url },
      events: { confirm: () => sheet.answer(), close: () => sheet.close() },
      // The sheet waits until its content has closed the web view. Without content there is
      // nothing to close.
      beforeClose: async () => sheet.content<{ closeWebview(): Promise<void> }>()?.closeWebview(),
      position: 'right',
      showHeader: false,
      overlay: false,
      zIndex: level.drawer,
    }))

  const bindGuide = ({ tag, name }: LogisticEntry) =>
    openSheet<void>((sheet) => ({
      title: `${escapeText(name)}授权说明`,
      component: LogisticGuide,
      options: {
        logisticTag: tag,
        buttons: [
          {
            text: '了解更多',
            cb() {
              // The guide ends here without an answer, so the binding doesn't go on behind the
              // help page.
              sheet.close('manual')
              void openLink(`${siteBaseUrl}/help/page/?id=125`, { login: true })
            },
          },
          { text: '开始授权', class: 'primary', cb: sheet.answer },
        ],
      },
      showFooter: true,
      zIndex: level.sheet,
    }))

  // The address is loaded before the guide opens, so the provider's page can follow the tap at
  // once. `authInfo` isn't loaded on this path and may be about another provider; `authWithUrl`
  // checks that.
  async function bindAfterGuide(entry: LogisticEntry) {
    const { url } = await getDetail(entry)
    await bindGuide(entry)
    moduleClick({ module: 'LogisticAuth' })
    // Counted as soon as the merchant has agreed, no matter how the courier company's page is left later.
    moduleView({ module: 'LogisticAuthSuccess' })
    await authWithUrl(entry, url, authInfo)
  }

  async function bindInOneWay(entry: LogisticEntry) {
    const { tag, name } = entry
    const detail = await getDetail(entry)
    // Values in `detail` replace the entry's tag and name, but the entry's icon goes first and the
    // one from `detail` only fills a gap.
    const bound = openLogisticAuth({ tag, name, ...detail, icon_name: entry.icon_name || detail.icon_name })
    // Shown while the sheet is open, which is why `bound` is awaited only afterwards.
    showAdvert(detail.advert, entry)
    await bound
  }

  function openSettings({ id, name, tag, auth_mode, is_juhe }: LogisticEntry) {
    // `parentName` carries the name of the page that the settings were opened from.
    const about = { id, name, tag, auth_mode, is_juhe, shop_id: host.shopId(), parentName: host.page }
    return router.push(pageInput('logisticSetting', about))
  }

  /** Handles a tap on a courier company. `is_rebind`: the shop's account with it is replaced by another one. */
  async function onClickLogistic(entry: LogisticEntry, { is_rebind = false }: { is_rebind?: boolean } = {}) {
    // The order of the checks matters. With `is_juhe` "1" and `is_open` 1, the user gets the
    // choice of ways, not the settings; a bound provider never shows its agreement again. The
    // flags may be text or numbers, hence `Number`, and a missing flag becomes NaN, which fails
    // every check.
    const { tag, is_juhe, is_open, is_protocol, protocol_url, auth_mode } = entry
    report(host.page, tag, 'click')
    if (is_rebind) moduleClick({ module: 'LogisticChangeAccount' })
    if (Number(is_juhe) === 1) return doAuth(entry, is_rebind)
    if (Number(is_open) === 1) return void (await openSettings(entry))
    // Without an address there is nothing to read, so the provider is handled by the checks below.
    // With one, it is bound in one way, even if `auth_mode` is MULTI_AUTH.
    if (Number(is_protocol) > 0 && protocol_url) {
      await logisticGuide(protocol_url)
      return bindInOneWay(entry)
    }
    if (tag === LOGISTIC_TAG_VMBS) return bindAfterGuide(entry)
    if (auth_mode === 'MULTI_AUTH') return doAuth(entry, is_rebind)
    return bindInOneWay(entry)
  }

  /** Binds a courier company with a form that the service describes. `info` has its name and known values. */
  async function openForm(template: TemplateField[], info: AuthInfo) {
    const tag = info.logistic_tag ?? ''

    async function onConfirmForm(values: Record<string, string>) {
      // Every field of the template is required. The first empty one in the template's order is
      // named, and the throw comes before the request, so nothing is sent or counted.
      const empty = template.find(({ field }) => !values[field])
      if (empty) throw { message: `${empty.label}不能为空` }
      // `shop_id` and `tag` come last, so a form field with one of these names can't replace them.
      const fields = { ...values, shop_id: host.shopId(), tag }
      await reportEnd(host.page, tag, 'auth_params', store.logisticBindSubmit(fields))
      $toast('绑定成功')
    }

    // Ends once `onConfirmForm` succeeds; after a refusal the sheet stays open with what was
    // typed.
    await openSheet<void>((sheet) => {
      const { confirm, beforeClose } = sendFrom<void, [Record<string, string>]>(sheet, onConfirmForm)
      return {
        title: `绑定${escapeText(info.logistic_name)}账号`,
        component: LogisticForm,
        options: { formTpl: template, detail: info },
        events: { confirm },
        beforeClose,
        zIndex: level.sheet,
      }
    })
  }

  return { onClickLogistic, openForm }
}
