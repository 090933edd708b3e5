/*
 * Puts together all that the buttons of a card in the order list can do: the shared basics, the
 * delivery actions and those defined here. `diningOrder` is both a button's action and a step of
 * the delivery actions, which may need the meal reported first. Many actions report the tap for
 * statistics, then hand the work to a helper; changes to the order go through `submitChange` or a
 * similar request function. Errors are not caught here but reach the caller.
 */
import { $api } from '@/api'
import { orderRoot } from '@/api/orderRoot'
import { listOf } from '@/utils/data'
import { above0, enableDining } from './orderFacts'
import { usePrinter } from '@/components/printer/usePrinter'
import { useStatistic } from '@/composables/useStatistic'
import { useSettingStore } from '@/store/modules/setting'
import { level } from '@/styles/tokens'
import type { Order } from '@/types/order'
import { dial } from '@/utils/device'
import { whileHere } from '@/utils/layers'
import { highlight } from '@/utils/markup'
import { Popup } from '@/utils/popup'
import { $toast, underMask } from '@/utils/toast'
import { submitChange } from '@/components/order/changeOrder'
import { reportMeal } from './reportMeal'
import { useCardBasics } from './useCardBasics'
import { useCardDelivery } from './useCardDelivery'
import { askAbout, confirmOrder, openAudit, openPhotos } from '@/components/order/actions/orderRequests'
import { useOrderDispatch } from '@/components/order/actions/useOrderDispatch'
import type { SeenRequest } from '@/components/order/answers/sameRequest'
import { useOrderAnswers, type ReasonList } from '@/components/order/answers/useOrderAnswers'
import type { OrderCard } from './useOrderCard'

/** For this many seconds an extra order can be given back without asking its booker. */
const FREE_CANCEL = 120

/** The actions of an order list's card. */
export function useOrderItemActions(card: OrderCard) {
  const settings = useSettingStore()
  const { moduleClick, moduleView } = useStatistic(() => card.parentName ?? '')
  const click = (module: string) => void moduleClick({ module })
  const { orderConfirmDialog, openTipSheet, answerReminder, agreeCancel, refuseCancel } = useOrderAnswers()
  const { editOrder } = useOrderDispatch()
  const { printerPrint } = usePrinter()
  // Made once and used three times: spread into the result, passed to the delivery actions, and
  // called by the members below that replace one of its own.
  const basics = useCardBasics(card)
  const { submit } = basics

  /** Resolves with whether the meal was reported. */
  async function diningOrder() {
    const order = card.item
    const meal = settings.mealTypeText
    // Must come before the time check: `enableDining` is also false for a meal already reported,
    // and the user would read that it is too early.
    if (above0(order.meal_status)) return void $toast(`订单已${meal},不能重复${meal}`)
    // The countdown time is in seconds and the clock in milliseconds: a value of 1000 allows the
    // report once the clock is past 1,000,000. A missing time counts as 0 and never holds it back.
    if (!enableDining(order)) return void $toast(`未到${meal}时间`)
    const { isPicking } = settings
    click(isPicking ? 'CardBtnPickUpGoods' : 'CardBtnDingMeal')
    // The click above counts each attempt, the view below only a report that worked.
    if (!(await reportMeal(order))) return false
    void moduleView({
      module: isPicking ? 'CardPickUpGoodsToast' : 'CardMealDingToast',
      custom: { qy_exposure_source: '订单首页' },
    })
    return true
  }

  // The order of the spreads matters: `callCustomer` and `openGoods` below replace those of
  // `basics` to add the click, and so call the originals through `basics`.
  return {
    ...basics,
    ...useCardDelivery(card, basics, diningOrder),
    diningOrder,

    confirmOrder() {
      click('CardBtnOrderConfirm')
      return confirmOrder(card.item.id)
    },

    callCustomer() {
      click('CardBtnCallPhone')
      return basics.callCustomer('order_list')
    },

    print() {
      const order = card.item
      // `print_num` is read before printing, so the first print is not reported as a repeat.
      click(above0(order.print_num) ? 'CardBtnAgainPrintTicket' : 'CardBtnPrintTicket')
      return printerPrint(order)
    },
    printRemark() {
      click('CardBtnPrintCard')
      return basics.printCard()
    },

    async setDeliveryPhotoImg() {
      const order = card.item
      click(above0(order.media_update_times) ? 'CardBtnChangeMediaImage' : 'CardBtnUploadMediaImage')
      await openPhotos(order)
    },

    async edit() {
      // A merged order ends here with a notice and without an error; the editor is not opened.
      if (above0(card.item.is_group)) return $toast('合单仅支持进入详情修改订单信息')
      await editOrder(card.item)
    },

    /** Gives an extra order back to the booker who passed it on. */
    async cancelOrder() {
      const order = card.item
      // Whole seconds since the booker's order was confirmed. With 1000 as `confirm_time`, a clock
      // at 1120 gives 120, which is still free, and 1121 gives 121, which is too late. Without
      // that time the full clock value remains, so the order counts as too late.
      const passed = Math.floor(Date.now() / 1000) - Number(order.order_transfer?.confirm_time ?? 0)
      if (passed > FREE_CANCEL) {
        const text = `当前订单${highlight('已超出取消时间')}，请联系预定人取消`
        // Only a notice: nothing is sent on this path.
        return orderConfirmDialog({ type: 'alert', text, confirmBtn: '知道了' })
      }
      const text = `当前订单可${highlight('直接取消')}，是否取消该订单`
      // A rejection here leaves the action before the request, so the order is kept.
      await orderConfirmDialog({ text, confirmBtn: '确认取消', cancelBtn: '暂不取消' })
      // The request takes the id as `orderRoot` gives it, while `submitChange` gets the full one
      // that the app knows the order by.
      const { orderId: id } = orderRoot(order.id)
      // Extra orders of both back ends are given back through the main one.
      await submitChange(order.id, () => $api.call('/ordertransfer/cancel/', { id }))
    },

    /** `status`: 1 agrees to the whole request, 3 only to the refund. */
    agreeCancel: (status: 1 | 3, seen: SeenRequest) => agreeCancel({ orderId: card.item.id, status, seen }),
    refuseCancel: (flag: ReasonList) => refuseCancel(card.item, flag),

    openAudit: () => openAudit(card.item.id),
    /** Answers a change request: 1 agrees, 2 refuses. */
    answerAudit: (status: 1 | 2) =>
      submit('/OrderAudit/update/', { status }, `已${status === 1 ? '同意' : '拒绝'}申请`),

    openDelivery: () => basics.openDeliveries('delivery'),
    openDelivering() {
      click('CardBtnOpenDelivery')
      return basics.openDeliveries('delivering')
    },
    /** For an order that is delivered in several parts: lists them, each with its state. */
    async openMoreDelivery() {
      const ask = () => askAbout<object[]>(card.item.id, '/order/groupDeliveryList/', 'order_id')
      // The list is loaded before the popup is made, so a failed request opens no empty sheet.
      const list = await whileHere(underMask(ask))
      Popup.new({
        // Loaded when the popup needs it, which keeps this component out of the code for the
        // cards.
        component: () => import('@/components/delivery/records/MoreDelivery.vue'),
        options: { list: listOf(list) },
        position: 'bottom',
        showHeader: true,
        title: '配送记录',
        showClose: true,
        closeOnClickOverlay: true,
        zIndex: level.drawer,
      }).show()
    },

    openGoods() {
      click('CardBtnOpenGoods')
      basics.openGoods()
    },
    /** Adds a tip for all couriers of the order. The order's record takes over the fields of the reply. */
    async addTip() {
      click('CardBtnDeliveryFee')
      // Held while the sheet is open, so that the tip and the reply's fields go to the order that
      // was tapped, even if the card shows another record by then.
      const order = card.item
      const { baseUrl, orderId: order_id } = orderRoot(order.id)
      await openTipSheet({
        async send(tips) {
          const path = `${baseUrl}/delivery/tipsMulti/`
          const add = () => $api.call<Partial<Order>>(path, { order_id, tips })
          // Runs only after the change has succeeded: if it rejects, the record stays as it was
          // and no success is shown. A reply without data changes nothing, as `Object.assign`
          // skips undefined.
          Object.assign(order, (await submitChange(order.id, add)).data)
          $toast('小费添加成功')
        },
      })
    },
    remind: () => answerReminder(card.item),
    // Without a delivery there is no number, and `dial` gets undefined.
    callRider: () => dial(card.item.delivery?.delivery_phone),
  }
}

export type OrderItemActions = ReturnType<typeof useOrderItemActions>
