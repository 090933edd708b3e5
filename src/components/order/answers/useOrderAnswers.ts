import { h } from 'vue'
import { $api, showFailure } from '@/api'
import { orderRoot } from '@/api/orderRoot'
import GridSelector from '@/components/kit/GridSelector.vue'
import TipsBody from '@/components/kit/TipsBody.vue'
import type { GridChoice } from '@/components/kit/grids'
import { useDeliveryStore } from '@/store/modules/delivery'
import { useSettingStore } from '@/store/modules/setting'
import { level } from '@/styles/tokens'
import type { CancelReason } from '@/types/order'
import type { Failure, Reply } from '@/types/reply'
import { $confirmNew, $createDialog } from '@/utils/dialog'
import { highlight } from '@/utils/markup'
import { Popup, type PopupObject, type PopupOptions } from '@/utils/popup'
import { throttle } from '@/utils/timing'
import { $loading, $toast } from '@/utils/toast'
import { changeOrder } from '@/components/order/changeOrder'

/** The `status` with which a cancel or refund request is refused. */
const REFUSE = 2

/** Names the request that is refused, and so the reasons that are offered. */
export type ReasonList = 'cancel' | 'cancel_default' | 'cancel_first' | 'cancel_last'

interface Refusal {
  /** The full order id. */
  orderId: string
  status?: number
  type?: number | string
  content?: string
  /** The platform's id of the request: the order's `source_cancel_id`. */
  refund_id?: string
}

interface Question {
  type?: 'confirm' | 'alert'
  /** May hold markup. */
  text?: string
  confirmBtn?: string
  cancelBtn?: string
  /** Left by the mask or the close icon. */
  onClose?: () => void
}

/** The common tips picture over a text. Resolves on confirm, rejects on cancel, else stays pending. */
function orderConfirmDialog({
  type = 'confirm',
  text = '',
  confirmBtn = '确认',
  cancelBtn = '取消',
  onClose,
}: Question) {
  return new Promise<void>((resolve, reject) => {
    $createDialog({
      type,
      body: () => h(TipsBody, { text }),
      showClose: true,
      maskClosable: true,
      zIndex: level.dialog,
      confirmBtn: { text: confirmBtn },
      cancelBtn: { text: cancelBtn },
      onConfirm: resolve,
      onCancel: reject,
      onClose,
    }).show()
  })
}

/** The service allows an action only so often: it resolves once the user has read that. */
const creatOrderPopup = ({ tagTitle = '' } = {}) =>
  orderConfirmDialog({
    type: 'alert',
    text: `${highlight(tagTitle)}已达到限制次数，可联系工作运营人员进行咨询`,
    confirmBtn: '我知道了',
  })

/**
 * Calls couriers off: `params` names one delivery by `id`, or all of an order by `order_id`. Resolves when it is
 * done; a refusal has been shown, and the promise stays pending.
 */
function confirmCancel(baseUrl: string, params: Record<string, string | number>): Promise<Reply> {
  return new Promise((resolve) => {
    $loading.open()
    useDeliveryStore()
      .deliveryCancel({ baseUrl, params })
      .finally($loading.close)
      .then((reply: Reply) => {
        const { code, error_tips } = (reply.data ?? {}) as { code?: number | string; error_tips?: string }
        if (!code || !error_tips) return resolve(reply)
        const texts = { title: '配送取消失败', message: error_tips, confirmBtnText: '我知道了' }
        return $confirmNew({ type: 'alert', confirmBtnType: 'default', ...texts })
      })
      .catch((error: Failure) => {
        if (Number(error?.errno) !== 8400) return showFailure(error)
        const body = () => h(TipsBody, { text: error.message ?? '' })
        $createDialog({ body, zIndex: level.dialog, confirmBtn: { text: '关闭' } }).show()
      })
  })
}

/** A sheet with "取消" and "确认" that stays open until its opener closes it. */
function openSheet(popup: PopupOptions, confirm: () => void) {
  const sheet: PopupObject = Popup.new({
    position: 'bottom',
    showHeader: true,
    showClose: true,
    closeOnClickOverlay: true,
    showFooter: true,
    ...popup,
    options: {
      ...popup.options,
      buttons: [
        { text: '取消', class: 'default', cb: () => sheet.closed() },
        { text: '确认', class: 'primary', cb: confirm },
      ],
    },
  })
  sheet.show()
  return sheet
}

/**
 * Asks for a tip in yuan and hands it to `send`. Resolves with what that answers, also when the sheet was left
 * meanwhile; a failure is shown and the sheet stays. Rejects without a reason when the sheet is left unpaid.
 */
function openTipSheet<T>({
  title = '加小费',
  send,
}: {
  title?: string
  send: (yuan: number) => Promise<T>
}): Promise<T> {
  return new Promise((resolve, reject) => {
    let choice: GridChoice = {}
    let payment = Promise.resolve()
    async function pay() {
      $loading.open()
      try {
        const answer = await send(Number(choice.value) || 0)
        sheet.destroy()
        resolve(answer)
      } catch (error) {
        showFailure(error)
      }
      $loading.close()
    }
    const sheet = openSheet(
      {
        component: GridSelector,
        options: { type: 'add_tip', option: { name: '不加', value: 0 } },
        events: { select: (chosen: GridChoice) => void (choice = chosen) },
        title,
        zIndex: level.delivery,
        onClosed: () => void payment.then(() => reject()),
      },
      throttle(() => (payment = pay()), 1500),
    )
  })
}

/** Adds a tip to one delivery: resolves with the reply, whose `data.tip` is what was added, in yuan. */
const addTipByDelivery = ({ id }: { id: string | number }) =>
  openTipSheet({
    async send(tips) {
      const { baseUrl, orderId: delivery_id } = orderRoot(id)
      const reply = await $api.call<object>(`${baseUrl}/delivery/tips/`, { delivery_id, tips })
      return { ...reply, data: { ...reply.data, tip: tips } }
    },
  })

/**
 * Asks why a request is refused. Resolves once, with the reason and the open sheet, which the caller closes after
 * its request; rejects without a reason when the sheet is left.
 */
function refuseRefund({ flag }: { flag: ReasonList }): Promise<{ popup: PopupObject; data: CancelReason }> {
  return new Promise((resolve, reject) => {
    let reason: Partial<CancelReason> = {}
    const popup = openSheet(
      {
        component: () => import('./OrderCancel.vue'),
        options: { flag },
        events: { checked: (chosen: CancelReason) => void (reason = chosen) },
        title: '拒绝取消',
        zIndex: level.drawerAbove,
        onClosed: reject,
      },
      () => {
        if (!reason.name || !reason.value) return $toast('请选择原因')
        resolve({ popup, data: { name: reason.name, value: reason.value } })
      },
    )
  })
}

function requestCancelSubmit({ orderId: id, status = 0, type = 0, content = '', refund_id }: Refusal) {
  const { baseUrl, orderId } = orderRoot(id)
  const fields = { id: orderId, status, type, content }
  return $api.call(`${baseUrl}/cancel/submit/`, refund_id ? { ...fields, refund_id } : fields)
}

/** Asks for the reason and refuses the request. Answers whether that was done. */
async function refuseCancel(order: { id: string; source_cancel_id?: string }, flag: ReasonList) {
  const answer = await refuseRefund({ flag }).catch(() => undefined)
  if (!answer) return false
  const { popup, data } = answer
  const refund_id = order.source_cancel_id
  try {
    await requestCancelSubmit({
      orderId: order.id,
      status: REFUSE,
      type: data.value,
      content: data.name,
      refund_id,
    })
  } catch (error) {
    showFailure(error)
    return false
  }
  $toast('已拒绝取消申请')
  popup.destroy()
  return true
}

interface Agreement {
  /** The full order id. */
  orderId: string
  /** 3: the customer gets the money and keeps the goods. */
  status?: 1 | 3
  /** Sent in place of, or beside, the order's id and the status. */
  fields?: Record<string, string | number>
}

async function cancelSubmit({ orderId: id, status = 1, fields }: Agreement) {
  const { baseUrl, orderId } = orderRoot(id)
  try {
    await $api.call(`${baseUrl}/cancel/submit/`, { id: orderId, status, ...fields })
  } catch (error) {
    showFailure(error)
    return false
  }
  $toast('已同意取消申请')
  return true
}

const confirmAgreement = () =>
  new Promise<boolean>((resolve) => {
    orderConfirmDialog({
      text: `是否确认${highlight('订单取消')}申请，确认后不可修改，请谨慎操作`,
      onClose: () => resolve(false),
    }).then(
      () => resolve(true),
      () => resolve(false),
    )
  })

/** Agrees to a cancel or refund request, where the merchant wishes after a question. Answers whether that was done. */
async function agreeCancel(agreement: Agreement) {
  const asks = Number(useSettingStore().getSettingConfig.is_refund_confirm) > 0
  if (asks && !(await confirmAgreement())) return false
  return changeOrder(agreement.orderId, () => cancelSubmit(agreement))
}

/** Answers to customers and couriers, for every screen that shows orders. */
export const useOrderAnswers = () => ({
  orderConfirmDialog,
  creatOrderPopup,
  confirmCancel,
  openTipSheet,
  addTipByDelivery,
  requestCancelSubmit,
  refuseCancel,
  agreeCancel,
})
