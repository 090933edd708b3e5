import { reactive } from 'vue'
import { useRouter } from 'vue-router'
import { $api } from '@/api'
import { useJuheConsent } from '@/components/logistic/useJuheConsent'
import { useCustomerService } from '@/components/service/useCustomerService'
import RechargeGuide from '@/components/wallet/recharge/RechargeGuide.vue'
import { renewLists } from '@/composables/listChanges'
import { pageInput } from '@/composables/pageInput'
import { sendFrom } from '@/composables/sendButtons'
import { AGREE_JUHE_PROTOCOL } from '@/lib/const/agreement'
import type { JuheProvider, JuheResult, LogisticEntry } from '@/types/logistic'
import { listOf } from '@/utils/data'
import { whileHere } from '@/utils/layers'
import { escapeText } from '@/utils/markup'
import { openSheet, type PopupButton } from '@/utils/popup'
import { Statistic } from '@/utils/statistic'
import { $toast, underMask } from '@/utils/toast'
import { buttonsOf, titleOf, type ResultAction } from './result'

type ShopId = number | string

interface Offer {
  options: { shopId?: ShopId }
  /** Text with HTML markup, shown above the courier companies. */
  _tips: string
  title: string
  /** Path of the request that opens the ticked courier companies. */
  url: string
  _logistic: JuheProvider[]
  /** Runs after each request to open courier companies. For pages that don't reload by themselves after a sheet. */
  reload?: () => unknown
}

interface Outcome {
  /** Holds the shop whose data the user can correct. */
  options?: { shopId?: ShopId }
  list?: JuheResult
  /** Tags of the requested courier companies, which are listed in `_logistic`. */
  tags?: string[]
  _logistic?: JuheProvider[]
  tips?: string
}

/** Thrown to keep the sheet open. The user has already been told why. */
const STAY = 'stay'

const tickAll = (providers?: JuheProvider[]) =>
  listOf(providers).map((entry) => ({ ...entry, checked: true }))
const ticked = (providers: JuheProvider[]) => providers.filter(({ checked }) => checked).map(({ tag }) => tag)

/**
 * Aggregated delivery (聚合配送): opens courier companies through the service's own accounts with them; the
 * merchant pays all of them from one wallet. `page` is the prefix of all steps in the statistics.
 */
export function useJuhe(page: string) {
  const router = useRouter()
  const { contactService } = useCustomerService()
  const { isComplyAgreement, hasAgreed, openJuheAgreement } = useJuheConsent()

  const report = (action: string) => Statistic.eventTrig('register', { action: page + action })
  const events = {
    checkJuheAgree: (agreed: boolean) => void (isComplyAgreement.value = agreed),
    openAgreement: openJuheAgreement,
  }

  /** Shows the terms of one courier company and opens it. */
  const juheDialog = ({ shop_id = 0, logistic }: { shop_id?: ShopId; logistic: LogisticEntry }) =>
    openSheet<void>((sheet) => {
      async function send() {
        if (!hasAgreed()) throw STAY
        const fields = { shop_id, channel: logistic.tag, agree_juhe_protocol: AGREE_JUHE_PROTOCOL }
        await $api.call('/logistic/juhe/', fields)
        $toast('聚合送开通成功')
      }
      const { confirm, beforeClose } = sendFrom(sheet, send)
      const buttons: PopupButton[] = [{ text: '确认开通', class: 'primary', cb: confirm }]
      return {
        title: '开通聚合送',
        component: () => import('./JuheGuide.vue'),
        options: reactive({
          logisticName: logistic.name,
          serviceMobile: logistic.customer_service_phone,
          isComplyAgreement,
          buttons,
        }),
        events,
        showFooter: true,
        beforeClose,
      }
    })

  /** Tells that a courier company was opened. Resolves if the merchant wants to recharge the wallet. */
  const juheRechargeGuide = ({ tag, name }: Pick<LogisticEntry, 'tag' | 'name'>) =>
    openSheet<void>((sheet) => ({
      title: `绑定${escapeText(name)}`,
      component: RechargeGuide,
      options: {
        logisticTag: tag,
        title: `【${name}】聚合送模式开通成功`,
        tips: '您已经可以在充值中心-聚合送钱包中充值即可发单，享受特价优惠发单',
        buttons: [
          { text: '稍后充值', cb: () => sheet.close('cancel') },
          { text: '立即去充值', class: 'primary', cb: sheet.answer },
        ],
      },
      showFooter: true,
    }))

  /** Lets the merchant tick courier companies, which `open` then opens. Gives its result, or nothing if declined. */
  const tickProviders = <T>({ _tips, title, _logistic }: Offer, open: () => Promise<T>) =>
    openSheet<T | void>((sheet) => {
      const { confirm, beforeClose } = sendFrom(sheet, open)
      function decline() {
        report('__open_all_juhe__close')
        sheet.answer()
      }
      const buttons: PopupButton[] = [
        { text: '不需要', cb: decline },
        { text: '一键开通', class: 'primary', cb: confirm },
      ]
      return {
        title,
        component: () => import('./Guide.vue'),
        options: reactive({ tips: _tips, logistic: _logistic, isComplyAgreement, buttons }),
        events,
        showFooter: true,
        beforeClose,
      }
    })

  async function openTicked({ options: { shopId = 0 }, url, _logistic, reload }: Offer) {
    if (!hasAgreed()) throw STAY
    report('__open_all_juhe__click')
    const tag = ticked(_logistic).join()
    const fields = { shop_id: shopId, tag, agree_juhe_protocol: AGREE_JUHE_PROTOCOL }
    try {
      const reply = await $api.call<JuheResult>(url, fields)
      report('__open_all_juhe__success')
      return reply
    } catch (error) {
      report('__open_all_juhe__field')
      throw error
    } finally {
      void reload?.()
    }
  }

  /** Opens several courier companies. Gives the service's reply, or nothing if the merchant wants none. */
  const openJuhePopup = (offer: Offer) =>
    tickProviders(offer, async () => {
      if (!ticked(offer._logistic).length) throw { message: '请选择需要开通的聚合送' }
      const reply = await openTicked(offer)
      const { data } = reply
      if (data && !(Array.isArray(data) && !data.length)) return reply
      $toast('开通成功')
      void renewLists()
      // There is no result to show, so the sheet stays open in case the merchant wants to open more.
      throw STAY
    })

  /** Loads which courier companies the service proposes for a shop. */
  async function getProposal(shopId: ShopId): Promise<Offer> {
    report('__check_open_juhe_request')
    const ask = () =>
      $api.call<{ tips?: string; logistic?: JuheProvider[] }>('/logistic/checkOpenJuhe/', { shop_id: shopId })
    const { data } = await whileHere(underMask(ask))
    return {
      options: { shopId },
      _tips: data?.tips ?? '',
      title: '提示',
      url: '/logistic/openAllJuhe/',
      _logistic: tickAll(data?.logistic),
    }
  }

  /**
   * Lets the merchant open the courier companies that the service proposes. Resolves only if there are none;
   * otherwise it rejects in the end, so that the calling function stops.
   */
  async function checkOpenJuhe({ shopId = 0 }: { shopId?: ShopId } = {}) {
    const proposal = await getProposal(shopId)
    if (!proposal._logistic.length) return
    await openJuhePopup(proposal)
    throw 'close'
  }

  /**
   * Like `checkOpenJuhe`, but as a step of the registration: resolves once some companies were opened or none is
   * wanted, so that the registration can go on.
   */
  async function offerJuhe(shopId: ShopId) {
    const proposal = await getProposal(shopId)
    if (!proposal._logistic.length) return
    await tickProviders(proposal, async () => {
      await openTicked(proposal)
      $toast('开通成功')
    })
  }

  /** Shows the result of opening courier companies, with buttons for what to do next. */
  function juheStatusPopup({ options = {}, list = {}, tags, _logistic, tips }: Outcome) {
    openSheet<void>((sheet) => {
      const actions: Record<ResultAction, () => unknown> = {
        afterHandle: sheet.answer,
        async changeInfo() {
          await router.push(pageInput('shopForm', { id: options.shopId }))
          sheet.answer()
        },
        // The sheet stays open while the merchant talks to the support staff.
        customerService: () => contactService('multiOpenResult'),
        jumpRecharge() {
          sheet.answer()
          void router.push({ name: 'walletJuhe' })
        },
      }
      const buttons = buttonsOf(list).map(([text, action], at, { length }): PopupButton => ({
        text,
        class: at === length - 1 ? 'primary' : 'default',
        cb: () => void actions[action](),
      }))
      return {
        title: titleOf(list),
        component: () => import('./MultiOpenResult.vue'),
        options: { list, tags, logistic: _logistic, tips, buttons },
        showFooter: true,
      }
    }).catch(() => {})
  }

  /**
   * Lets the merchant open several courier companies for a shop at once, and shows the result. Answers
   * whether all companies on offer were requested.
   */
  async function getJuheList(shopId: ShopId, reload?: () => unknown) {
    const ask = () => $api.call<JuheProvider[]>('/logistic/getJuheMultiOpenList/', { shop_id: shopId }, 'get')
    const { data } = await whileHere(underMask(ask))
    if (!data?.length) {
      $toast('暂无可开通的聚合送')
      return false
    }
    const options = { shopId }
    const _logistic = tickAll(data)
    const reply = await openJuhePopup({
      options,
      _tips: '聚合送当地支持的配送包含以下配送运力，您可以选择其中几家开通，也可以一键开通全部运力。',
      title: '开通聚合送',
      url: '/logistic/juheMultiOpen/',
      _logistic,
      reload,
    })
    if (!reply) return false
    const tags = ticked(_logistic)
    juheStatusPopup({ options, list: reply.data, tags, _logistic })
    return tags.length === _logistic.length
  }

  return { juheDialog, juheRechargeGuide, checkOpenJuhe, offerJuhe, juheStatusPopup, getJuheList }
}
