import { reactive } from 'vue'
import { useRouter } from 'vue-router'
import { $api } from '@/api'
import { useJuheConsent } from '@/components/logistic/useJuheConsent'
import { useCustomerService } from '@/components/service/useCustomerService'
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
  /** Markup. */
  _tips: string
  title: string
  /** Where the ticked ones are opened. */
  url: string
  _logistic: JuheProvider[]
  /** Hears of it when some were to be opened: for a page that doesn't follow its sheets by itself. */
  reload?: () => unknown
}

interface Outcome {
  /** With the shop that can be corrected. */
  options?: { shopId?: ShopId }
  list?: JuheResult
  /** What was asked for, of these providers. */
  tags?: string[]
  _logistic?: JuheProvider[]
  tips?: string
}

/** The sheet stays open, and has said why. */
const STAY = 'stay'

const tickAll = (providers?: JuheProvider[]) =>
  listOf(providers).map((entry) => ({ ...entry, checked: true }))
const ticked = (providers: JuheProvider[]) => providers.filter(({ checked }) => checked).map(({ tag }) => tag)

/**
 * Opens providers through the service's own accounts with them, which the merchant pays from one wallet. The page's name
 * begins the names under which steps are counted.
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

  /** Tells the terms of one provider and opens it. */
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

  /** Says that a provider was opened; resolves when the merchant wants to fill up the wallet. */
  const juheRechargeGuide = ({ tag, name }: Pick<LogisticEntry, 'tag' | 'name'>) =>
    openSheet<void>((sheet) => ({
      title: `绑定${escapeText(name)}`,
      component: () => import('@/components/wallet/recharge/RechargeGuide.vue'),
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

  /** Lets the merchant tick providers, which `open` then opens. Answers what that does, or nothing when none is wanted. */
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

  /** Opens several providers. Answers the service's reply, or nothing when none is wanted. */
  const openJuhePopup = (offer: Offer) =>
    tickProviders(offer, async () => {
      if (!ticked(offer._logistic).length) throw { message: '请选择需要开通的聚合送' }
      const reply = await openTicked(offer)
      const { data } = reply
      if (data && !(Array.isArray(data) && !data.length)) return reply
      $toast('开通成功')
      void renewLists()
      // Without a result to go on with, the sheet is there for whoever wants more.
      throw STAY
    })

  /** What the service proposes for a shop. */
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

  /** Opens what the service proposes. Resolves only when that is nothing. */
  async function checkOpenJuhe({ shopId = 0 }: { shopId?: ShopId } = {}) {
    const proposal = await getProposal(shopId)
    if (!proposal._logistic.length) return
    await openJuhePopup(proposal)
    throw 'close'
  }

  /** Offers the same on the way to something else, which goes on once some are opened or none is wanted. */
  async function offerJuhe(shopId: ShopId) {
    const proposal = await getProposal(shopId)
    if (!proposal._logistic.length) return
    await tickProviders(proposal, async () => {
      await openTicked(proposal)
      $toast('开通成功')
    })
  }

  /** Says what became of several providers, and leads to what helps. */
  function juheStatusPopup({ options = {}, list = {}, tags, _logistic, tips }: Outcome) {
    openSheet<void>((sheet) => {
      const actions: Record<ResultAction, () => unknown> = {
        afterHandle: sheet.answer,
        async changeInfo() {
          await router.push(pageInput('shopForm', { id: options.shopId }))
          sheet.answer()
        },
        // It waits until the merchant has spoken with them.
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
   * Lets the merchant open several providers for a shop at once and tells how that went. Answers whether all that can be
   * opened have been asked for.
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
