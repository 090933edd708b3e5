/*
 * Takes a card's order from a tap to its delivery, or off the list. `deliveryOrder` waits for
 * `mayDispatch` before it goes on to the quick or the normal dispatch. `ignore` loads how the shop
 * delivers by itself; the user's answer and that reply then decide whether the order is only
 * marked done, goes through `confirmDelivery`, or is handed to `orderDeliveryOneself`. The rider
 * chosen last is kept between these calls for as long as the card's actions exist.
 */
import { useRouter } from 'vue-router'
import { $api } from '@/api'
import { orderRoot } from '@/api/orderRoot'
import { cardNotes } from './cardNotes'
import { above0, orderLabel } from './orderFacts'
import { useDeliveryPickers } from '@/components/delivery/pickers/useDeliveryPickers'
import { pageInput } from '@/composables/pageInput'
import { useStatistic } from '@/composables/useStatistic'
import { useSubmit } from '@/composables/useSubmit'
import { useAccountStore } from '@/store/modules/account'
import type { DispatchRider } from '@/types/courier'
import type { OrderStatus } from '@/types/order'
import { $confirmNew, askEither } from '@/utils/dialog'
import { whileHere } from '@/utils/layers'
import { escapeText } from '@/utils/markup'
import { $toast, underMask } from '@/utils/toast'
import { holdOrder } from '@/components/order/changeOrder'
import { selfSendFields, type SelfSendConfig } from './selfSendFields'
import type { CardBasics } from './useCardBasics'
import { agreeToCall } from '@/components/delivery/dispatch/lastLook'
import { callAtOnce, callCouriers, useDispatchEntry } from '@/components/delivery/dispatch/useDispatchEntry'
import { useOrderDispatch } from '@/components/order/actions/useOrderDispatch'
import { useOrderAnswers } from '@/components/order/answers/useOrderAnswers'
import type { OrderCard } from './useOrderCard'
import { useOrderFinish } from '@/components/order/finish/useOrderFinish'
import { useSelfDelivery } from './useSelfDelivery'

/** "quick" calls the courier companies chosen in the settings; "again" follows an earlier dispatch. */
export interface DispatchAction {
  /**
   * With "quick", `mode` is not read.
   */
  tag: 'delivery' | 'quick'
  mode?: 'again'
}

/** The delivery actions of an order list's card. `reportMeal` resolves with whether the meal was reported. */
export function useCardDelivery(
  card: OrderCard,
  { submit }: CardBasics,
  reportMeal: () => Promise<boolean | undefined>,
) {
  const router = useRouter()
  const { moduleClick } = useStatistic(() => card.parentName ?? '')
  const click = (module: string) => void moduleClick({ module })
  const { creatOrderPopup } = useOrderAnswers()
  const { mayDispatch, cancelDeliveries, deliveryPicker } = useOrderDispatch()
  const { openDispatch, quickSend } = useDispatchEntry()
  const { riderSelector } = useDeliveryPickers()
  const { doneOrder } = useOrderFinish()
  const sending = useSubmit()
  const { orderDeliveryOneself } = useSelfDelivery()
  // Given to the picker as its `rider` when it opens again; undefined until a rider has been
  // chosen on this card.
  let lastRider: DispatchRider | undefined

  /** `shown`: the order's status when the user tapped the button. */
  async function getDeliveryInfo(mode: DispatchAction['mode'], shown: OrderStatus) {
    const { item, orderInfo, parentName: page } = card
    // Only a repeated dispatch can meet this limit. The return comes before the click is reported,
    // so a stopped tap is not counted as a dispatch.
    if (mode === 'again' && item.is_again_delivery_limit) return creatOrderPopup({ tagTitle: '再次配送' })
    click(mode === 'again' ? 'CardBtnAgainDelivery' : 'CardBtnOrderDelivery')
    // A copy, so that the status from the time of the tap goes along without changing the record
    // on the screen. The other fields are those of the record after the wait.
    await openDispatch({ ...item, status: shown }, { page, orderInfo })
  }

  async function sendQuickly() {
    const order = card.item
    click('CardBtnQuickSend')
    await quickSend(order.id)
  }

  /** Sends the order to the courier company or the riders that the shop uses for its own deliveries. */
  async function confirmDelivery(config: SelfSendConfig) {
    const { id, name, tag, shop_id, cur_tab: flag } = config.params ?? {}
    // A missing `is_open` counts as not bound too, since `above0(undefined)` is false. The user
    // then lands on the company's settings page and nothing is sent.
    if (!above0(config.is_open)) {
      const shop = { id, name, tag, shop_id: String(shop_id ?? ''), flag }
      return router.push(pageInput('logisticSetting', shop))
    }
    // Held for the whole action: `card.item` may be another record after the waits below, while
    // path, id and request must belong to one order.
    const order = card.item
    const { baseUrl, orderId } = orderRoot(order.id)
    async function send(rider?: DispatchRider) {
      // Comes before the fields and the request: if it rejects, no courier is called.
      await agreeToCall(order)
      // Without a rider the id is undefined and `selfSendFields` puts 0 in its place. It also
      // turns the price into fen: an amount of "12.5" yuan is sent as 1250.
      const fields = selfSendFields(config, orderId, rider?.id)
      if (await callCouriers(order.id, `${baseUrl}/delivery/submit/`, fields)) $toast('配送下单成功')
    }
    // Type 1 needs no rider, so the picker is skipped and `lastRider` stays as it was.
    if (Number(config.price?.dispatch_type) === 1) return sending.submit(send)
    const sendWith = (rider: DispatchRider) => {
      // Set before the request, so the choice is kept even if sending fails.
      lastRider = rider
      return sending.submit(() => underMask(() => send(rider)))
    }
    // The picker gets `sendWith` as well, so a choice made through `again` takes the same path as
    // the first one: remembered, then sent.
    await sendWith(await riderSelector({ orderId, shopId: shop_id ?? '', rider: lastRider, again: sendWith }))
  }

  return {
    async deliveryOrder({ tag, mode }: DispatchAction) {
      // Read before the question is awaited, because the status may change while the user answers
      // or the meal is reported.
      const { status } = card.item
      const asking = mayDispatch(() => card.item, reportMeal)
      if (tag === 'quick') return (await asking) && sendQuickly()
      if (await whileHere(asking)) await getDeliveryInfo(mode, status)
    },

    async cancelDelivery() {
      click('CardBtnCancelDelivery')
      const order = card.item
      // Under some tabs the card doesn't tell who delivers.
      const delivery = cardNotes(order, card.status).length ? order.delivery : undefined
      // The copy overrides `delivery`, if need be with undefined, and leaves the card's own record
      // untouched.
      await cancelDeliveries({ ...order, delivery }, `确认取消当前${escapeText(orderLabel(order))}配送吗？`)
    },

    doneOrder: () => doneOrder(card.item),

    /** No courier is called: the shop delivers the order itself, or it is only removed from the list. */
    async ignore() {
      const order = card.item
      const { baseUrl, orderId: order_id } = orderRoot(order.id)
      click('CardBtnIgnoreDelivery')
      const question = `确认忽略当前选中的${escapeText(orderLabel(order))}订单么?`
      const ignored = { ignore: true, status: 'done' }
      // Both ways to this request lead through a question that the user has answered, which
      // `isAgreed` passes on.
      const onlyIgnore = () => submit('/order/work/', ignored, '订单已忽略成功', { isAgreed: true })
      // Without delivery support there is no choice to offer: a plain confirmation is enough, and
      // if it rejects, the order stays as it is.
      if (!useAccountStore().supportOrderDelivery) {
        await $confirmNew({ title: question })
        return onlyIgnore()
      }
      const path = `${baseUrl}/delivery/getSelfSendConfig/`
      const ask = () => $api.call<SelfSendConfig>(path, { order_id })
      const reply = await whileHere(holdOrder(order.id, ask))
      const config = reply?.data
      // Without a configuration the user can't be asked properly, so the order is neither sent nor
      // ignored.
      if (!config) return
      const { title, is_rider, tips } = config
      const isSent = await askEither({
        title: `${question} 选择"${escapeText(title)}"将上传配送信息提升回传率，避免门店被管控。`,
        confirmBtn: { text: title },
        cancelBtn: { text: '仅忽略' },
      })
      if (!isSent) return onlyIgnore()
      // The flag may be a number or a boolean: `above0(true)` holds because `Number(true)` is 1.
      // Otherwise staff deliver, and `tips` goes along to that step.
      if (above0(is_rider)) return confirmDelivery(config)
      await orderDeliveryOneself(order, tips)
    },

    /** The merchant's own people deliver the order. The service isn't told who. */
    async deliveryOneself() {
      const { id, shop_id } = card.item
      if (await callAtOnce(id, '/delivery/oneselfSend/', { shop_id })) $toast('发单成功')
    },

    deliveryPicker: () => deliveryPicker(card.item),
  }
}
