/*
 * Takes one account of a courier company through a recharge or a refund and sees to it that its
 * balance is loaded again afterwards. `recharge` picks the way from the account's own fields: a
 * web page, the wallet page or the courier's app. The ways that end on a web page share `pay`,
 * which asks the service for the address with the chosen amount. Whatever is opened first stores
 * the account in `current`, which `renew` reads when the page is shown again or the app resumes.
 */
import { useRouter } from 'vue-router'
import { $api } from '@/api'
import type { Fields } from '@/api/HttpRequest'
import { isTyped } from '@/components/kit/grids'
import { hasRechargeTips, rechargeTips } from '@/components/wallet/recharge/rechargeTips'
import { useFresh } from '@/composables/useFresh'
import { pageInput } from '@/composables/pageInput'
import { openGridSelector } from '@/composables/pickers'
import { useBusEvent } from '@/composables/useBusEvent'
import { useLink } from '@/composables/useLink'
import { useStatistic } from '@/composables/useStatistic'
import { useSubmit } from '@/composables/useSubmit'
import { Config } from '@/config'
import { LOGISTIC_MODE_JUHE, LOGISTIC_RECHARGE_TIPS_MAP } from '@/lib/const/logistic'
import { platform } from '@/platform'
import type { Failure } from '@/types/reply'
import type { RechargeAccount, RechargeInfo } from '@/types/wallet'
import { dial } from '@/utils/device'
import { whileHere } from '@/utils/layers'
import { openSheet } from '@/utils/popup'
import { service } from '@/utils/service'
import { underMask } from '@/utils/toast'
import RefundInstructions from './RefundInstructions.vue'
import SpecialInstructions from './SpecialInstructions.vue'

const page = 'outerLogisticRecharge'

/** Tells once per phone that the money goes to the courier company. */
async function acceptNotice() {
  // The presence of the key counts, not its value: a stored `recharge_tips: 0` skips the sheet as
  // well.
  if ('recharge_tips' in service.getLogisticRecharge()) return
  await openSheet<void>((sheet) => ({
    title: '特别说明',
    component: SpecialInstructions,
    options: {
      buttons: [
        { text: '取消', cb: () => sheet.close('cancel') },
        { text: '继续充值', class: 'primary', cb: () => sheet.answer() },
      ],
    },
    showClose: false,
    showFooter: true,
  }))
  // Stored only after 继续充值. Cancelling doesn't get this far, so the next recharge asks again.
  service.setLogisticRecharge({ recharge_tips: 1 })
}

async function getInfo({ shop_id, logistic_tag }: RechargeAccount, choice: Fields = {}) {
  // `choice` comes last, so it can add to or replace the two basic fields. A missing shop is sent
  // as 0.
  const fields = { shop_id: shop_id || 0, tag: logistic_tag || '', ...choice }
  const path = '/logisticService/getRechargeInfo/'
  const { data } = await whileHere(underMask(() => $api.call<RechargeInfo>(path, fields)))
  return data ?? {}
}

async function rechargeInApp(account: RechargeAccount) {
  const { system } = platform
  const { app_pname = '', app_scheme = '', app_open_url = '', recharge_guide } = await getInfo(account)
  const app = { app_pname, app_scheme }
  // A check that fails counts as "not installed", which leads to the guide instead of an error.
  const hasApp = await whileHere(system.hasApp(app).catch(() => false))
  // The guide is left out only if the app is installed and `hasRechargeTips` holds; without the
  // app it is shown each time.
  if (!hasApp || !hasRechargeTips(account)) await rechargeTips(account, { tips: recharge_guide, hasApp })
  // If the app was removed meanwhile or doesn't answer, the user needs no message.
  if (hasApp) await system.launchApp(app).catch(() => {})
  else if (Config.device.isIOS) await system.open(app_open_url).catch(() => {})
}

/** Recharge and refund of an account. After each, `askBalance` loads the new balance. */
export function useRecharge(askBalance: (account: RechargeAccount) => void) {
  const router = useRouter()
  const { openLink } = useLink()
  const { moduleClick } = useStatistic(page)
  const { submit } = useSubmit()

  /** The account whose recharge or refund was opened last. When the user returns, its balance is loaded again. */
  let current: RechargeAccount | undefined
  // Does nothing until an account has been opened. `current` is never cleared, so each later
  // return asks for that balance again.
  const renew = () => current && askBalance(current)
  useFresh(renew)
  useBusEvent('appResume', renew)

  /** Opens the courier company's page for the payment. */
  async function pay(account: RechargeAccount, choice?: Fields) {
    const { url } = await getInfo(account, choice)
    if (!url) throw { message: '无法打开充值页面' } satisfies Failure
    await openLink(url)
  }

  async function rechargeByPriceList(account: RechargeAccount) {
    const { logistic_tag: type, recharge_price_list: prices } = account
    const question = { title: '充值', page, type, options: prices!.config, agreement: prices }
    const price = await openGridSelector(question)
    // A typed price sends its value even when that is empty; a listed one sends its name. So a
    // typed '66' gives '66', { name: '500元', key: 'p5' } gives '500元', and a price without a name
    // gives 0.
    const amount = isTyped(price) ? (price.value ?? '') : price.name || 0
    await pay(account, { amount, key: String(price.key ?? '') })
  }

  async function rechargeAmount(account: RechargeAccount) {
    const tips = LOGISTIC_RECHARGE_TIPS_MAP[account.logistic_tag ?? '']
    const question = { title: '充值', page, type: 'recharge', option: { value: 100 }, tips }
    const { value: amount = '' } = await openGridSelector(question)
    await pay(account, { amount })
  }

  const recharge = (account: RechargeAccount) =>
    submit(async () => {
      // Set before the first question, so a return after an abandoned recharge renews the balance
      // too.
      current = account
      // A price list takes precedence over `mode` and `recharge_mode`, and skips the notice below.
      if (account.recharge_price_list?.config) return rechargeByPriceList(account)
      void moduleClick({ module: 'LogisticRecharge' })
      await acceptNotice()
      const { mode, recharge_mode, logistic_tag } = account
      // `mode` may come as text, such as '2', hence the conversion.
      if (Number(mode) === LOGISTIC_MODE_JUHE) return router.push(pageInput('walletJuhe', { logistic_tag }))
      if (recharge_mode === 'url') return pay(account)
      if (recharge_mode === 'url_with_params') return rechargeAmount(account)
      return rechargeInApp(account)
    })

  const showRefund = (account: RechargeAccount) =>
    openSheet<never>((sheet) => {
      const tip = account.refund_tip ?? {}
      function refund() {
        void moduleClick({ module: 'LogisticRefund' })
        // Must be set before the link opens, since the return from it is what triggers `renew`.
        current = account
        sheet.close('manual')
        void openLink(tip.refund_url)
      }
      return {
        title: '退款说明',
        component: RefundInstructions,
        options: { tip },
        events: { refund, call: () => dial(tip.customer_phone) },
      }
    })

  /** Opens a page with another offer of the account's courier company. */
  function openAccount(account: RechargeAccount) {
    current = account
    void openLink(account.link)
  }

  return { recharge, showRefund, openAccount }
}
