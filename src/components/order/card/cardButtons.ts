/*
 * Decides from an order, its tab and the account's rights which buttons a card's footer shows, and
 * in which sequence. The result is plain data: a button carries its text, its look and a `run`
 * that receives the actions object on a tap, so building the list changes nothing. `cardButtons`
 * looks at the tab and the group fields first and falls back to `order.status` for the remaining
 * tabs. Requests for a cancel or refund have a separate builder, which needs only the three fields
 * that identify the request and a smaller set of actions.
 */
import type { SeenRequest } from '@/components/order/answers/sameRequest'
import type { ReasonList } from '@/components/order/answers/useOrderAnswers'
import { isDoneManually } from '@/lib/const/order'
import type { Order } from '@/types/order'
import type { OrderCardAction } from '@/types/records'
import { hasFields } from '@/utils/data'
import { above0, isExtraOrder } from './orderFacts'
import type { OrderItemActions } from './useOrderItemActions'

export interface CardButton<Actions = OrderItemActions> {
  text: string
  /** Highlighted text between `text` and `rest`. */
  mark?: string | number
  rest?: string
  type?: 'primary' | 'success'
  /** Looks disabled. */
  isDim?: boolean
  /** Fills the width that is left. */
  isWide?: boolean
  /** If it is missing, a tap does nothing. */
  run?: (to: Actions) => unknown
}

/** What the account may do, and the shortcut that was chosen on this phone. */
export interface CardRights {
  /**
   * Without it the dispatch buttons are left out, but cancelling a delivery or calling the rider
   * stays possible.
   */
  canDispatch: boolean
  /**
   * Checked only for the status `expect`. An `ignore` shortcut is not compared with it here, so
   * whoever fills `shortcut` has to respect the account's rights.
   */
  canIgnore: boolean
  /** Orders can be dispatched with one tap. */
  isQuick: boolean
  /** The shortcut button chosen on this phone, if the account may use it. */
  shortcut?: OrderCardAction
}

/**
 * These constants are shared by the cards that show them, so a variant has to be a copy, as `dim`
 * and the `expect` case make.
 */
const cancelDelivery: CardButton = { text: '取消配送', run: (to) => to.cancelDelivery() }
const callRider: CardButton = { text: '联系骑手', run: (to) => to.callRider() }
const ignore: CardButton = { text: '忽略配送', run: (to) => to.ignore() }
const dispatchAgain: CardButton = {
  text: '再次配送',
  type: 'primary',
  run: (to) => to.deliveryOrder({ tag: 'delivery', mode: 'again' }),
}

/** Whether staff accept a new order without printing its ticket first: then 确认接单 is its only button. */
const isConfirmBtn = (order: Order) =>
  (isExtraOrder(order) && above0(order.is_subscribe)) ||
  !!order.ignore_auto_confirm ||
  hasFields(order.flower_cabinet)

function createdButtons(order: Order): CardButton[] {
  if (isConfirmBtn(order)) return [{ text: '确认接单', type: 'success', run: (to) => to.confirmOrder() }]
  // A `print_num` of '2' gives 再次打印(2), and an order without one gives 打印小票.
  const isPrinted = above0(order.print_num)
  return [
    { text: isPrinted ? `再次打印(${order.print_num})` : '打印小票', run: (to) => to.print() },
    { text: '确认订单', type: 'primary', run: (to) => to.confirmOrder() },
  ]
}

/**
 * `none` has an entry without a handler, which `shortcutButton` treats the same as no chosen
 * shortcut.
 */
const shortcuts: Record<OrderCardAction['value'], CardButton['run']> = {
  edit: (to) => to.edit(),
  print: (to) => to.print(),
  ignore: (to) => to.ignore(),
  delivery_oneself: (to) => to.deliveryOneself(),
  none: undefined,
}

function shortcutButton(order: Order, shortcut?: OrderCardAction): CardButton[] {
  const run = shortcut && shortcuts[shortcut.value]
  if (!run) return []
  if (shortcut.value === 'delivery_oneself' && order.is_open_rider) return []
  // A grouped order gets its edit button dimmed but keeps `run`, so a tap still reaches
  // `to.edit()`. This differs from `dim` in `mealButtons`, which removes the handler.
  const isDim = above0(order.is_group) && shortcut.value === 'edit'
  return [{ text: shortcut.name, isDim, run }]
}

function confirmButtons(order: Order, { canDispatch, isQuick, shortcut }: CardRights): CardButton[] {
  // Comes before the rights and the shortcut, so an order that is collected shows this one button
  // whatever the account may do.
  if (above0(order.is_picker))
    return [{ text: '自提完成', type: 'primary', run: (to) => to.deliveryPicker() }]
  const buttons = shortcutButton(order, shortcut)
  const isExtra = isExtraOrder(order)
  if (isExtra && above0(order.is_subscribe)) {
    buttons.push({ text: '取消订单', run: (to) => to.cancelOrder() })
  }
  // Returns only after the shortcut and 取消订单 were added, so staff who can't dispatch still get
  // those two.
  if (!canDispatch) return buttons
  // Exactly one of the dispatch buttons is highlighted. An ordinary order with `isQuick` reads
  // 配送下单, then a primary 一键下单; an extra order has only a primary 配送下单.
  const hasQuick = isQuick && !isExtra
  buttons.push({
    text: '配送下单',
    type: hasQuick ? undefined : 'primary',
    run: (to) => to.deliveryOrder({ tag: 'delivery' }),
  })
  if (hasQuick) {
    buttons.push({ text: '一键下单', type: 'primary', run: (to) => to.deliveryOrder({ tag: 'quick' }) })
  }
  return buttons
}

/**
 * Only words the button; whether it appears depends on `is_tips`. With `has_tip` set and `tip` 5
 * it reads 已加5元小费, unless `is_diff_tip` asks for 追加小费.
 */
function tipText({ has_tip, is_diff_tip, tip }: Order) {
  if (!has_tip) return '加小费'
  return is_diff_tip ? '追加小费' : `已加${tip}元小费`
}

function statusButtons(order: Order, rights: CardRights): CardButton[] {
  // An empty list instead of a missing button lets the cases below spread it without checking the
  // right again.
  const again = rights.canDispatch ? [dispatchAgain] : []
  switch (order.status) {
    case 'created':
      return createdButtons(order)
    case 'confirm':
      return confirmButtons(order, rights)
    case 'delivery': {
      const tip: CardButton = { text: tipText(order), run: (to) => to.addTip() }
      return [cancelDelivery, ...(order.is_tips ? [tip] : []), ...again]
    }
    case 'pickup':
      return [cancelDelivery, callRider]
    case 'delivering':
      return [
        cancelDelivery,
        isDoneManually(order)
          ? { text: '完成配送', type: 'primary', run: (to) => to.doneOrder() }
          : callRider,
      ]
    case 'expect':
      // Copies the button before widening it, because the `delivery` case uses the same
      // `dispatchAgain` object at its normal width.
      return [...(rights.canIgnore ? [ignore] : []), ...again.map((button) => ({ ...button, isWide: true }))]
    default:
      return []
  }
}

/** The answers to a cancel or refund request. */
export interface RequestActions {
  /** `status`: 1 agrees to all of it, 3 only to the refund. `seen`: the request to which the button belongs. */
  agreeCancel(status: 1 | 3, seen: SeenRequest): unknown
  refuseCancel(flag: ReasonList): unknown
}

/** The buttons for a cancel or refund request. Refusing is the main one, because staff do that most. */
export function requestButtons({
  after_service_type,
  cancel_status,
  source_cancel_id,
}: SeenRequest): CardButton<RequestActions>[] {
  // A missing or non-numeric type becomes 0 and is handled as a plain cancel request.
  const type = Number(after_service_type) || 0
  // Copies the fields when the buttons are built, so a tap names the request that was on the card
  // then, even if the record has been changed since.
  const seen = { after_service_type, cancel_status, source_cancel_id }
  const agree = (text: string, status: 1 | 3) => ({
    text,
    run: (to: RequestActions) => to.agreeCancel(status, seen),
  })
  const refuse = (text: string, flag: ReasonList) => ({
    text,
    type: 'primary' as const,
    run: (to: RequestActions) => to.refuseCancel(flag),
  })
  // Converts first because the status can be a text: '0' matches case 0. A missing status becomes
  // NaN and gives no buttons.
  switch (Number(cancel_status)) {
    case 0:
      if (type <= 0) return [agree('同意取消', 1), refuse('拒绝取消', 'cancel')]
      if (type === 1) return [agree('同意退款', 3), refuse('拒绝退款', 'cancel_default')]
      // Types above 1 can be settled in two ways, so there are two agreeing buttons: status 3 for
      // the refund alone and 1 for the refund with the return.
      return [agree('仅退款', 3), agree('退款并退货', 1), refuse('拒绝申请', 'cancel_first')]
    case 20:
      // At this stage only the refund is left to agree to, hence status 3. A plain cancel request
      // has no such stage.
      return type > 0 ? [agree('同意退款', 3), refuse('拒绝退货', 'cancel_last')] : []
    default:
      return []
  }
}

function mealButtons({ cancel_disabled, send_disabled }: Order, { canDispatch }: CardRights): CardButton[] {
  const dispatch: CardButton = {
    text: '配送下单',
    type: 'primary',
    run: (to) => to.deliveryOrder({ tag: 'delivery' }),
  }
  // Dropping `run` is what makes the button inert, since `isDim` affects only the look. The spread
  // keeps the shared `cancelDelivery` unchanged.
  const dim = (button: CardButton, isDisabled: boolean): CardButton =>
    isDisabled ? { ...button, isDim: true, run: undefined } : button
  return [
    dim(cancelDelivery, above0(cancel_disabled)),
    ...(canDispatch ? [dim(dispatch, above0(send_disabled))] : []),
  ]
}

/** The buttons in the footer of an order list's card. */
export function cardButtons(order: Order, tab: string, rights: CardRights): CardButton[] {
  // Must stay ahead of the group check, or a group order would show its counter in the meal tab.
  if (tab === 'meal') return mealButtons(order, rights)
  // Applies to the other tabs too, including cancel and audit. A missing `pid` becomes NaN, so
  // such an order goes on to the normal buttons.
  if (Number(order.is_group) === 2 && Number(order.pid) === 0) {
    const { appointment_num = 0, total_num = 0 } = order.order_group ?? {}
    return [
      {
        text: '剩余次数：',
        mark: appointment_num,
        rest: `/${total_num}`,
        run: (to) => to.openMoreDelivery(),
      },
    ]
  }
  if (tab === 'cancel') return requestButtons(order)
  if (tab === 'audit') {
    if (above0(order.is_audit)) return []
    return [
      { text: '同意', run: (to) => to.answerAudit(1) },
      { text: '拒绝', type: 'primary', run: (to) => to.answerAudit(2) },
    ]
  }
  // Reminders get no footer buttons even if the status has some, as with `delivering`.
  return tab === 'remind' ? [] : statusButtons(order, rights)
}
