import { useRouter } from 'vue-router'
import { showFailure } from '@/api'
import { useClaim } from '@/components/claim/useClaim'
import { acceptedFor, agreeToCancel, latestOf } from '@/components/delivery/dispatch/lastLook'
import { useDispatchEntry } from '@/components/delivery/dispatch/useDispatchEntry'
import {
  confirmOrder,
  openAudit,
  openCancel,
  openDeliveries,
  openMore,
  submitOrder,
} from '@/components/order/actions/orderRequests'
import { useOrderDispatch } from '@/components/order/actions/useOrderDispatch'
import type { SeenRequest } from '@/components/order/answers/sameRequest'
import { useOrderAnswers } from '@/components/order/answers/useOrderAnswers'
import { requestButtons } from '@/components/order/card/cardButtons'
import { above0, enableDining } from '@/components/order/card/orderFacts'
import { reportMeal } from '@/components/order/card/reportMeal'
import { useSelfDelivery } from '@/components/order/card/useSelfDelivery'
import { useOrderFinish } from '@/components/order/finish/useOrderFinish'
import { useOrderPrint } from '@/components/printer/useOrderPrint'
import { usePrinter } from '@/components/printer/usePrinter'
import { pageInput } from '@/composables/pageInput'
import { actionSheet } from '@/composables/pickers'
import { useStatistic } from '@/composables/useStatistic'
import { isCalled } from '@/lib/const/order'
import { useAccountStore } from '@/store/modules/account'
import { useSettingStore } from '@/store/modules/setting'
import type { OrderDetail } from '@/types/orderDetail'
import { $confirmNew, askEither } from '@/utils/dialog'
import { eventBus } from '@/utils/eventBus'
import { whileHere } from '@/utils/layers'
import { $toast, underMask } from '@/utils/toast'
import { copyOrder, offerCopy } from './copyOrder'

interface Place {
  /** Name of the page that opened the order's page. */
  page?: string
  /** `entry` of the page's input. */
  entry?: string
  /** The customer's unmasked data, once they were shown. */
  orderInfo: () => object | undefined
  order: () => OrderDetail
  /** Id of the order on show; in a merged order, that of the open tab. */
  shownId: () => string
  back: () => void
}

/** Questions asked before a further courier is called, by the order's status. */
const resendQuestions: Partial<Record<string, string>> = {
  pickup: '当前订单已有配送员接单，确认再次发起配送?',
  done: '当前订单已配送完成，确认再次发起配送?',
}

/** The actions of the order's page: for its buttons (`getOrderActions`), and for taps on a `CardNote`. */
export function useDetailActions({ order, shownId, page, entry, orderInfo, back }: Place) {
  const router = useRouter()
  const settings = useSettingStore()
  const account = useAccountStore()
  const { moduleClick } = useStatistic(page ?? '')
  const click = (module: string) => void moduleClick({ module })
  const { agreeCancel, refuseCancel, answerReminder, creatOrderPopup } = useOrderAnswers()
  const { mayDispatch, cancelDeliveries, deliveryPicker, editOrder } = useOrderDispatch()
  const { openDispatch } = useDispatchEntry()
  const { doneOrder } = useOrderFinish()
  const { orderDeliveryOneself } = useSelfDelivery()
  const { printerPrint, printerCard } = usePrinter()
  const { isPrintConfirm } = useOrderPrint()
  const { applyClaim } = useClaim()

  async function orderDining() {
    const item = order()
    if (above0(item.meal_status)) return false
    if (!enableDining(item)) return void $toast(`未到${settings.mealTypeText}时间`)
    click(Number(settings.getSettingConfig.show_meal_type) === 1 ? 'DetailDingMeal' : 'DetailPickUp')
    return reportMeal(item)
  }

  /**
   * An order that is too old is copied, and couriers are called only for the copy. Its page takes the place of this one:
   * if the user comes back from the dispatch, a second tap must not make another copy.
   */
  async function renewOld(kind: 'done' | 'rollback') {
    const isSent = await offerCopy(kind, order().expired_days!)
    const id = await whileHere(copyOrder(order()))
    if (!isSent) return
    await router.replace(pageInput('orderDetail', { orderId: id, page, entry }))
    await openDispatch({ id }, { page, orderInfo: orderInfo(), resend: true })
  }

  /** `shown`: the order on show at the tap. By now a colleague's courier may have been loaded. */
  async function dispatch(module: string, shown: Pick<OrderDetail, 'status'> = order()) {
    const { status, expired_days } = order()
    if (status === 'done' && above0(expired_days)) return renewOld('done')
    click(module)
    const question = resendQuestions[status]
    if (question) await $confirmNew({ message: question })
    if (!(await whileHere(mayDispatch(order, orderDining)))) return
    const seen = { ...order(), status: shown.status }
    await openDispatch(seen, { page, orderInfo: orderInfo(), resend: !!question })
  }

  function openRecords(type: string) {
    click('DetailOpenDelivery')
    return openDeliveries(order().id, type)
  }

  /** The possible answers to a customer's open request, which the user has `seen`. The refusal comes last. */
  function requestAnswers(seen: SeenRequest = order()) {
    const item = order()
    const to = {
      agreeCancel: (status: 1 | 3) => agreeCancel({ orderId: item.id, status, seen }),
      refuseCancel: (flag: Parameters<typeof refuseCancel>[1]) => refuseCancel(item, flag),
    }
    return requestButtons({ ...item, cancel_status: 0 }).map(({ text, run }) => ({
      text,
      run: () => run!(to),
    }))
  }

  return {
    orderConfirm() {
      click('DetailConfirmOrder')
      return confirmOrder(order().id)
    },
    orderPicker: () => deliveryPicker(order()),
    orderDelivery: () => dispatch('DetailOrderDelivery'),
    orderDeliveryResend: (shown?: OrderDetail) => dispatch('DetailAgainDelivery', shown),
    orderDeliveryDone: () => doneOrder(order()),
    async orderDeliveryCancelAll() {
      click('DetailCancelDelivery')
      const item = order()
      const latest = await whileHere(underMask(() => latestOf(item)))
      const accepted = acceptedFor(latest)
      if (!accepted) return cancelDeliveries(item, '确定将取消所有未接单的配送么?')
      await cancelDeliveries(latest, `当前订单已有${accepted}接单，确定将取消所有配送么?`)
    },
    /** `seen`: the order on show at the tap. By now another request may have been loaded. */
    async orderCancelAgree(seen?: SeenRequest) {
      const ways = requestAnswers(seen).slice(0, -1)
      const way = ways.length > 1 ? await actionSheet({ items: ways }) : ways[0]
      await way?.run()
    },
    orderCancelRefuse: () => requestAnswers().at(-1)?.run(),
    orderDeliveryTrack: () => openRecords('delivering'),
    /** Doesn't wait for the printers: meanwhile a second tap is told so, which it wouldn't be if this were running. */
    orderPrintTicket() {
      const item = order()
      click(above0(item.print_num) ? 'DetailAgainPrint' : 'DetailPrintTicket')
      const printing = printerPrint(item, () => isPrintConfirm(item))
      // The order's card shows how often the ticket was printed.
      printing.then(() => eventBus.$emit('refreshOrder', 'edit', item.status)).catch(showFailure)
    },
    orderDining,
    orderPrintCard() {
      click('DetailPrintCard')
      return printerCard(order())
    },

    async orderEdit() {
      const { id, is_group, status, origin_delivery_type, order_transfer } = order()
      const isApproved = Number(order_transfer?.media_confirm_status) === 2
      if (!isCalled(status) && Number(origin_delivery_type) === 16 && !isApproved)
        return $toast('订单未返图/返图审核中，无法修改订单信息，返图确认后可进行订单信息修改')
      click('DetailEditOrder')
      await editOrder({ id: shownId(), status }, Number(is_group) === 1 ? id : undefined)
    },

    async orderRollback(shown: OrderDetail = order()) {
      const { id, expired_days, is_again_delivery_limit } = order()
      if (above0(expired_days)) return renewOld('rollback')
      if (is_again_delivery_limit) return creatOrderPopup({ tagTitle: '撤回订单' })
      click('DetailRollbackOrder')
      const agree = agreeToCancel(shown)
      await $confirmNew({ message: '是否将该订单撤回待配送状态？' })
      await agree()
      await submitOrder(id, '/order/rollback/', {}, '订单撤消成功', { isAgreed: true })
    },

    async orderDelete(shown: OrderDetail = order()) {
      const item = order()
      click('DetailDeleteOrder')
      const question = '是否确认删除该订单?'
      const agree = agreeToCancel(shown)
      if (!account.supportOrderDelivery) await $confirmNew({ title: question })
      else {
        const isSent = await askEither({
          title: `${question} 选择"前往自配送"将上传配送信息提升回传率，避免门店被管控。`,
          confirmBtn: { text: '前往自配送' },
          cancelBtn: { text: '仅删除' },
        })
        if (isSent) return orderDeliveryOneself(item)
      }
      await agree()
      await submitOrder(item.id, '/order/delete/', {}, '订单删除成功', { isAgreed: true })
      back()
    },

    async orderClaim() {
      await applyClaim(order())
    },
    orderOperationLog() {
      click('DetailOperationLog')
      return underMask(() => openMore(order().id, 'log', '/order/operationLog/'))
    },
    async deliveryGoodsReturn() {
      const { id, delivery } = order()
      await $confirmNew({ message: '确定将物品送回么?' })
      const goods = { id: delivery?.id }
      await submitOrder(id, '/delivery/confirmGoodsReturn/', goods, '操作成功', { isAgreed: true })
    },
    orderTakeGoods: () => router.push(pageInput('orderForm', { orderId: order().id, deliveryType: 9 })),

    openDelivery: () => openRecords('delivery'),
    openDelivering: () => openRecords('delivering'),
    openCancel: () => underMask(() => openCancel(order().id)),
    openAudit: () => underMask(() => openAudit(order().id)),
    remind: () => answerReminder(order()),
  }
}
