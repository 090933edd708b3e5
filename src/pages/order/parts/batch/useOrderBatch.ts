import { computed } from 'vue'
import { $api, showFailure } from '@/api'
import { orderRoot } from '@/api/orderRoot'
import { API_ELEME } from '@/config/settings'
import type { BatchCallback } from '@/lib/const/orderBatch'
import { useAccountStore } from '@/store/modules/account'
import { useDeliveryStore } from '@/store/modules/delivery'
import { level } from '@/styles/tokens'
import type { Order } from '@/types/order'
import type { Failure } from '@/types/reply'
import { listOf } from '@/utils/data'
import { $confirmNew, askEither } from '@/utils/dialog'
import { whileHere } from '@/utils/layers'
import { escapeText } from '@/utils/markup'
import { Popup } from '@/utils/popup'
import { $toast, needTicked } from '@/utils/toast'
import { orderLabel } from '@/components/order/card/orderFacts'
import { useDispatchEntry } from '@/components/delivery/dispatch/useDispatchEntry'
import { agreeToCancel } from '@/components/delivery/dispatch/lastLook'
import { useDispatchErrors } from '@/components/delivery/dispatch/useDispatchErrors'
import { useSubmit } from '@/composables/useSubmit'
import { nameFailure } from '@/utils/nameFailure'
import { submitChange } from '@/components/order/changeOrder'
import { useOrderAnswers } from '@/components/order/answers/useOrderAnswers'

interface Host {
  /** The orders of the tab on show. */
  rows: () => Order[]
  /** Loads the list and its counters again; after that no order is ticked. */
  reload: () => unknown
}

/** A push can remove the ticked orders from the list while a question about them is open. */
const GONE = '所选订单已不在列表中'

/** The actions of the batch bar. Each one works on all ticked orders. */
export function useOrderBatch({ rows, reload }: Host) {
  const accounts = useAccountStore()
  const { openTipSheet } = useOrderAnswers()
  const { openMsgPopup } = useDispatchErrors()
  const { openDispatch } = useDispatchEntry()
  const { isSending, submit, underMask } = useSubmit()

  const checkOrderList = computed(() => rows().filter((order) => order.is_checked))
  /** Ids with the "e" of the second back end: without it, an order there would be taken for another one. */
  const orderIds = () => checkOrderList.value.map(({ id }) => id)

  /** Sends one request for all ticked orders. The main back end handles the orders of both back ends. */
  async function send(path: string, fields: Record<string, string | number | boolean>, done: string) {
    const ids = orderIds()
    if (!ids.length) return $toast(GONE)
    // Orders ticked meanwhile would lose their tick with the others, and seem to be among those that were sent.
    await underMask(() => submitChange(ids, () => $api.call(path, { ids, ...fields })))
    $toast(done)
    await reload()
  }

  /** Sends one request per order, also under the mask. Failures don't stop the other requests; they are returned. */
  async function sendEach(orders: Order[], ask: (order: Order) => Promise<unknown>) {
    const results = await underMask(() => Promise.allSettled(orders.map(ask)))
    return results.flatMap((result, at) => {
      if (result.status === 'fulfilled') return []
      return nameFailure(result.reason, orderLabel(orders[at]!))
    })
  }

  /** Shows one result for all orders, so that a success doesn't hide a failure. */
  function tell(failures: Failure[], done: string) {
    // If a request got no answer, the user was warned already.
    const reasons = failures.filter(({ message }) => message)
    if (!failures.length) $toast(done)
    else if (reasons.length > 1) {
      const title = `${reasons.length}个订单操作失败`
      const message = reasons.map((reason) => escapeText(reason.message)).join('<br>')
      void $confirmNew({ type: 'alert', title, message, confirmBtnText: '我知道了' })
    } else showFailure(reasons[0])
  }

  async function printTicket() {
    const failures = await sendEach(checkOrderList.value, ({ id }) =>
      $api.call(`${orderRoot(id).baseUrl}/order/printer/`, { id, is_batch: 1 }),
    )
    tell(failures, '小票打印成功')
    await reload()
  }

  async function cancelDeliveries() {
    // In batch mode the rows don't tell who delivers.
    const agree = agreeToCancel(...checkOrderList.value.map((order) => ({ ...order, delivery: undefined })))
    await $confirmNew({ title: '确认取消当前配送吗？', titleAlign: 'center' })
    const { deliveryCancel } = useDeliveryStore()
    const agreed = orderIds().length ? await agree() : []
    const orders = checkOrderList.value.filter(({ id }) => agreed.includes(id))
    const amount = orders.length
    if (!amount) return $toast(GONE)
    let refused = 0
    const failures = await sendEach(orders, async (order) => {
      const { id } = order
      const { baseUrl, orderId } = orderRoot(id)
      const params = { order_id: orderId, is_notify: 'false' }
      const { data } = await submitChange(id, () => deliveryCancel({ baseUrl, params }))
      if (!Number(data?.code) || !data?.error_tips) return
      refused++
      const message = `${escapeText(orderLabel(order))}：${data.error_tips}`
      const texts = { title: '配送取消失败', message, confirmBtnText: '我知道了' }
      void $confirmNew({ type: 'alert', confirmBtnType: 'default', ...texts })
    })
    if (failures.length || refused < amount) tell(failures, '配送取消成功')
    await reload()
  }

  /** Opens the dispatch of the ticked orders, grouped by shop. Groups of the main back end come first. */
  async function batchDelivery() {
    const orders = checkOrderList.value
    const [first, ...others] = orders
    if (!first) return $toast(GONE)
    if (!others.length) {
      return openDispatch(first, { page: 'OrderIndex', inPopup: true })
    }
    const ofEleme = orderIds().filter((id) => orderRoot(id).isEleme)
    const ofMain = orderIds().filter((id) => !orderRoot(id).isEleme)
    const ask = async (root: string, ids: string[]) =>
      ids.length
        ? listOf((await $api.call<object[]>(`${root}/delivery/getsOrderSendInfo/`, { ids })).data)
        : []
    const askBoth = async () => [...(await ask('', ofMain)), ...(await ask(API_ELEME, ofEleme))]
    try {
      openBatchDelivery(await whileHere(underMask(askBoth)), orders)
    } catch (error) {
      const { errno, message = '' } = (error ?? {}) as Failure
      if (Number(errno) === 8182) openMsgPopup(message)
      else showFailure(error)
    }
  }

  function openBatchDelivery(options: object[], orders: Order[]) {
    const popup = Popup.new({
      component: () => import('./BatchDelivery.vue'),
      options: { options, orders },
      events: {
        close() {
          popup.destroy()
          void reload()
        },
      },
      position: 'bottom',
      showHeader: true,
      title: `已选择${orders.length}单`,
      showClose: true,
      closeOnClickOverlay: true,
      zIndex: level.sheet,
    })
    popup.show()
  }

  const onlyIgnore = () =>
    send('/order/works/', { ignore: true, status: 'done', callback: 0 }, '订单已忽略成功')

  async function ignoreDelivery() {
    const question = '确认忽略当前选中的订单么?'
    if (!accounts.supportOrderDelivery) {
      await $confirmNew({ title: question, titleAlign: 'center' })
      return onlyIgnore()
    }
    const isSent = await askEither({
      title: `${question} 选择"前往自配送"将上传配送信息提升回传率，避免门店被管控。`,
      confirmBtn: { text: '前往自配送' },
      cancelBtn: { text: '仅忽略' },
    })
    return isSent ? batchDelivery() : onlyIgnore()
  }

  async function batchAddTips() {
    const ids = orderIds()
    await openTipSheet({
      title: `批量加小费（已选择${ids.length}单）`,
      send: (tips) => submitChange(ids, () => $api.call('/delivery/multiTips/', { ids, tips })),
    })
    $toast('小费添加成功')
    await reload()
  }

  const handlers: Record<BatchCallback, () => unknown> = {
    batchConfirm: () => send('/order/works/', { status: 'confirm' }, '订单确认成功'),
    batchOrder: batchDelivery,
    againDelivery: batchDelivery,
    printTicket,
    ignoreDelivery,
    cancelDelivery: cancelDeliveries,
    batchAddTips,
    batchDining: () => send('/order/multiMealComplete/', {}, '订单出餐成功'),
  }

  /** Runs the action of the tapped button. All buttons wait until the list shows the result. */
  const run = (callback: BatchCallback) =>
    submit(async () => {
      needTicked(checkOrderList.value, '至少选择一个订单')
      return handlers[callback]()
    })

  return { checkOrderList, isSending, run }
}
