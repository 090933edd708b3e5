import { h } from 'vue'
import { $api } from '@/api'
import { orderRoot } from '@/api/orderRoot'
import GridSelector from '@/components/kit/GridSelector.vue'
import TipsBody from '@/components/kit/TipsBody.vue'
import type { GridChoice } from '@/components/kit/grids'
import { sendButtons } from '@/composables/sendButtons'
import { useDeliveryStore } from '@/store/modules/delivery'
import { useSettingStore } from '@/store/modules/setting'
import { level } from '@/styles/tokens'
import type { CancelReason, Order } from '@/types/order'
import type { Failure } from '@/types/reply'
import { $confirmNew, $createDialog } from '@/utils/dialog'
import { highlight } from '@/utils/markup'
import { openSheet } from '@/utils/popup'
import { $toast } from '@/utils/toast'
import { changeOrder, submitChange } from '../changeOrder'
import { isSameRequest, type SeenRequest } from './sameRequest'

/** The `status` with which a cancel or refund request is refused. */
const REFUSE = 2

/** The request that is refused: it decides which reasons are offered. */
export type ReasonList = 'cancel' | 'cancel_default' | 'cancel_first' | 'cancel_last'

interface Refusal {
  /** Order id, with the "e" of the second back end. */
  orderId: string
  status?: number
  type?: number | string
  content?: string
  /** The platform's id of the request: the order's `source_cancel_id`. */
  refund_id?: string
}

interface Question {
  type?: 'confirm' | 'alert'
  /** May contain HTML. */
  text?: string
  confirmBtn?: string
  cancelBtn?: string
}

/** A question or notice below a picture. Resolves on confirm, or rejects with how the user left it. */
const orderConfirmDialog = ({
  type = 'confirm',
  text = '',
  confirmBtn = '确认',
  cancelBtn = '取消',
}: Question) =>
  new Promise<void>((resolve, reject) => {
    $createDialog({
      type,
      body: () => h(TipsBody, { text }),
      showClose: true,
      maskClosable: true,
      zIndex: level.dialog,
      confirmBtn: { text: confirmBtn },
      cancelBtn: { text: cancelBtn },
      onConfirm: resolve,
      onCancel: () => reject('cancel'),
      onClose: () => reject('close'),
    }).show()
  })

/** Tells the user that an action has reached its limit. Resolves once the user has confirmed. */
const creatOrderPopup = ({ tagTitle = '' } = {}) =>
  orderConfirmDialog({
    type: 'alert',
    text: `${highlight(tagTitle)}已达到限制次数，可联系工作运营人员进行咨询`,
    confirmBtn: '我知道了',
  })

/**
 * Cancels deliveries: `params` names one by `id`, or all of an order by `order_id`. If a delivery can't be
 * cancelled, the reason is shown, and the promise rejects as if the user had closed a question.
 */
async function confirmCancel(baseUrl: string, params: Record<string, string | number>) {
  const asked = useDeliveryStore().deliveryCancel({ baseUrl, params })
  const reply = await asked.catch((error: Failure) => {
    if (Number(error?.errno) !== 8400) throw error
    const body = () => h(TipsBody, { text: error.message ?? '' })
    $createDialog({ body, zIndex: level.dialog, confirmBtn: { text: '关闭' } }).show()
    throw 'close'
  })
  const { code, error_tips } = (reply.data ?? {}) as { code?: number | string; error_tips?: string }
  if (!code || !error_tips) return reply
  const texts = { title: '配送取消失败', message: error_tips, confirmBtnText: '我知道了' }
  void $confirmNew({ type: 'alert', confirmBtnType: 'default', ...texts })
  throw 'close'
}

/** Asks for a tip in yuan and passes it to `send`. If that fails, the reason is shown and the sheet stays. */
const openTipSheet = <T>({
  title = '加小费',
  send,
}: {
  title?: string
  send: (yuan: number) => Promise<T>
}) =>
  openSheet<T>((sheet) => {
    let choice: GridChoice = {}
    const { buttons, beforeClose } = sendButtons(sheet, () => send(Number(choice.value) || 0))
    return {
      title,
      component: GridSelector,
      options: { type: 'add_tip', option: { name: '不加', value: 0 }, buttons },
      events: { select: (chosen: GridChoice) => void (choice = chosen) },
      showFooter: true,
      beforeClose,
      zIndex: level.delivery,
    }
  })

/** Adds a tip to one delivery. Resolves with the reply; its `data.tip` is the tip in yuan. */
const addTipByDelivery = ({ id }: { id: string | number }, order: string) =>
  openTipSheet({
    async send(tips) {
      const { baseUrl, orderId: delivery_id } = orderRoot(id)
      const add = () => $api.call<object>(`${baseUrl}/delivery/tips/`, { delivery_id, tips })
      const reply = await submitChange(order, add)
      return { ...reply, data: { ...reply.data, tip: tips } }
    },
  })

function requestCancelSubmit({ orderId: id, status = 0, type = 0, content = '', refund_id }: Refusal) {
  const { baseUrl, orderId } = orderRoot(id)
  const fields = { id: orderId, status, type, content }
  return $api.call(`${baseUrl}/cancel/submit/`, refund_id ? { ...fields, refund_id } : fields)
}

/** Asks for the reason, then refuses a cancel or refund request. Resolves once that is done. */
const refuseCancel = (order: { id: string; source_cancel_id?: string }, flag: ReasonList) =>
  openSheet<void>((sheet) => {
    let reason: Partial<CancelReason> = {}
    async function refuse() {
      const { name: content, value: type } = reason
      if (!content || !type) throw { message: '请选择原因' }
      const refusal = { orderId: order.id, status: REFUSE, type, content, refund_id: order.source_cancel_id }
      await submitChange(order.id, () => requestCancelSubmit(refusal))
      $toast('已拒绝取消申请')
    }
    const { buttons, beforeClose } = sendButtons(sheet, refuse)
    return {
      title: '拒绝取消',
      component: () => import('./OrderCancel.vue'),
      options: { flag, buttons },
      events: { checked: (chosen: CancelReason) => void (reason = chosen) },
      showFooter: true,
      beforeClose,
      zIndex: level.drawerAbove,
    }
  })

/** Answers to a reminder. The service knows their values. */
const remindAnswers = [
  { name: '订单已发出，请耐心等待', value: 'hasOut' },
  { name: '自定义回复', value: 'custom' },
]

/** Asks for the answer to a customer's reminder (催单), then sends it. Resolves once that is done. */
const answerReminder = ({ id: orderId, remind }: Pick<Order, 'id' | 'remind'>) =>
  openSheet<void>((sheet) => {
    let [{ value: type, name: content }] = remindAnswers
    async function send() {
      // Ids from the second back end begin with "e" in the client; requests leave it out.
      const { orderId: id } = orderRoot(remind?.at(-1)?.id ?? '')
      const path = `${orderRoot(orderId).baseUrl}/remind/submit/`
      await submitChange(orderId, () => $api.call(path, { id, type, content }))
      $toast('催单回复成功')
    }
    const { buttons, beforeClose } = sendButtons(sheet, send)
    return {
      title: '回复催单',
      component: () => import('./OrderRemind.vue'),
      options: { data: remindAnswers, buttons },
      events: { change: (...chosen: [string, string]) => void ([type, content] = chosen) },
      showFooter: true,
      beforeClose,
      zIndex: level.drawer,
    }
  })

interface Agreement {
  /** Order id, with the "e" of the second back end. */
  orderId: string
  /** 1: agrees to the whole request; 3: the customer gets the money back and keeps the goods. */
  status?: 1 | 3
  /** The request as it was on show at the tap. */
  seen: SeenRequest
  /** Further fields of the request; they can replace the id and the status. */
  fields?: Record<string, string | number>
}

/** Agrees to a cancel or refund request. A setting can require a question first. Resolves with whether it was done. */
async function agreeCancel({ orderId: id, status = 1, seen, fields }: Agreement) {
  const mustAgree = Number(useSettingStore().getSettingConfig.is_refund_confirm) > 0
  if (mustAgree) {
    const text = `是否确认${highlight('订单取消')}申请，确认后不可修改，请谨慎操作`
    await orderConfirmDialog({ text })
  }
  const { baseUrl, orderId } = orderRoot(id)
  const agree = async () =>
    (await isSameRequest(id, seen)) &&
    $api.call(`${baseUrl}/cancel/submit/`, { id: orderId, status, ...fields })
  if (!(await (mustAgree ? submitChange : changeOrder)(id, agree))) return false
  $toast('已同意取消申请')
  return true
}

/** Cancellations, refunds, reminders and tips, for every screen that shows orders. */
export const useOrderAnswers = () => ({
  orderConfirmDialog,
  creatOrderPopup,
  confirmCancel,
  openTipSheet,
  addTipByDelivery,
  refuseCancel,
  agreeCancel,
  answerReminder,
})
