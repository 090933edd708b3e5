import { useRouter } from 'vue-router'
import { $api } from '@/api'
import { useOrderFinish } from '@/components/order/finish/useOrderFinish'
import { pageInput } from '@/composables/pageInput'
import { useLink } from '@/composables/useLink'
import { LOGISTIC_MODE_JUHE } from '@/lib/const/logistic'
import type { DispatchContext, DispatchEntry } from '@/types/delivery'
import { $confirmNew } from '@/utils/dialog'
import { whileHere } from '@/utils/layers'
import { isAddress } from '@/utils/link'
import { escapeText } from '@/utils/markup'
import type { DispatchStyle } from './style'

/** The merchant's accounts with courier companies: how one is opened, bound or recharged. */
export function useProviderAccounts(context: () => DispatchContext, { mode }: DispatchStyle) {
  const router = useRouter()
  const { openLink } = useLink()
  const { openJuhe } = useOrderFinish()
  const shopId = () => context().shop_id ?? ''

  /** Opens the page for binding an account with a courier company. `url`: a web address, or a path of the client. */
  function bindLogistic(url = '') {
    if (!isAddress(url)) return openLink(url)
    void router.push(pageInput('/webview', { url, title: '配送绑定' }, { hidden: true }))
  }

  /** Opens an account with a courier company that the shop hasn't used yet. */
  async function openAccount(entry: DispatchEntry) {
    if (Number(entry.is_juhe) > 0) return openJuhe(entry, shopId())
    const fields = { shop_id: shopId(), tag: entry.tag }
    const asked = $api.call<{ url?: string }>('/logistic/bindURL/', fields).catch(() => undefined)
    bindLogistic((await whileHere(asked))?.data?.url)
  }

  const recharge = (tag: string) =>
    pageInput('outerLogisticRecharge', { logistic_tag: tag, shop_id: shopId() })

  /** The message about an empty account, and the page where it can be recharged. */
  function shortage(entry: DispatchEntry | undefined, reason: string) {
    if (!entry) return { title: '余额不足', message: reason, place: recharge('') }
    const { tag } = entry
    const name = escapeText(entry.name)
    if (Number(entry.mode) === LOGISTIC_MODE_JUHE) {
      return {
        title: '聚合配送余额不足',
        message: `您的 [${name}] 使用的是聚合送模式，账号余额不足，请前往聚合送钱包去充值！`,
        place: pageInput('walletJuhe', { logistic_tag: tag }),
      }
    }
    const canRecharge = Number(entry.is_recharge) > 0
    const elsewhere = mode ? '请前往三方配APP送进行充值！' : '请前往三方配送APP进行充值！'
    return {
      title: `${name}余额不足`,
      message: `您的 [${name}] 账号余额不足，${canRecharge ? '请前往充值中心进行充值。' : elsewhere}`,
      place: canRecharge ? recharge(tag) : undefined,
    }
  }

  /** Without `entry`, one of several courier companies has an empty account. */
  async function noSufficientBalance(entry?: DispatchEntry, reason = '') {
    const { title, message, place } = shortage(entry, reason)
    await $confirmNew({ title, message, confirmBtnText: place ? '去充值' : '知道了' })
    if (place) await router.push(place)
  }

  return { bindLogistic, openAccount, noSufficientBalance }
}

export type ProviderAccounts = ReturnType<typeof useProviderAccounts>
