/*
 * Decides what a staff member can do with an order and how its state is worded. The order's status
 * selects a list of action flags, which also fixes their sequence; each flag leads to a row whose
 * `isOffered` may still drop the action for this order or viewer. Names and tips that depend on
 * the order or the merchant's wording are resolved last, so pages get plain strings. An action
 * carries only the name of its callback, and the page that shows it must supply the function. To
 * add an action, write a row and put its flag into the status lists.
 */
import type { AccountInfo } from '@/types/account'
import type { Order, OrderStatus } from '@/types/order'
import type { SettingConfig } from '@/types/setting'
import { hasAccess } from '@/utils/access'

/** Who looks at an order, and on which page. */
interface Viewer {
  account: AccountInfo
  setting: SettingConfig
  /** The merchant's word for "meal ready" or "goods picked": `mealTypeText` of the setting store. */
  mealTypeText: string
  /** The page from which the order was opened. */
  entry?: string
}

interface ActionRow {
  icon: string
  name: string | ((order: Order, viewer: Viewer) => string)
  tips: string | ((viewer: Viewer) => string)
  /** Name of the function that runs the action: see `useDetailActions` of the order's page. */
  callback: string
  /**
   * Only the truthiness of the result counts, so a row may return a text or an object instead of a
   * boolean.
   */
  isOffered: (order: Order, viewer: Viewer) => unknown
}

/**
 * Takes numbers and numeric strings alike. Undefined becomes NaN, and null or an empty string
 * becomes 0, so a missing field counts as not above zero.
 */
const above0 = (value: unknown) => Number(value) > 0
const always = () => true

/** Whether staff finish the delivery by hand, because no courier company reports how far it is. */
export const isDoneManually = ({ delivery }: Pick<Order, 'delivery'>) =>
  ['other', 'oneself'].includes(delivery?.logistic_tag ?? '')

/** Whether couriers are called for an order in this state, or one is on the way with it. */
export const isCalled = (status: OrderStatus) => ['delivery', 'pickup', 'delivering'].includes(status)

const orderActions = {
  CONFIRM: {
    icon: 'icon-order-confirm',
    name: '确认订单',
    tips: '确认订单后可呼叫配送',
    callback: 'orderConfirm',
    isOffered: always,
  },
  PICKER: {
    icon: 'icon-order-picker',
    name: '自提完成',
    tips: '无需配送，顾客上门自提并可完成订单',
    callback: 'orderPicker',
    // The opposite of the first test in `DELIVERY`: a confirmed order offers either collection or
    // dispatch, not both.
    isOffered: (order) => above0(order.is_picker),
  },
  DELIVERY: {
    icon: 'icon-order-delivery',
    name: '配送下单',
    tips: '呼叫骑手发起配送',
    callback: 'orderDelivery',
    // Right 4 covers calling couriers; `DELIVERY_RESEND` asks for the same one.
    isOffered: (order, { account }) => !above0(order.is_picker) && hasAccess(account, 4),
  },
  DELIVERY_DONE: {
    icon: 'icon-order-delivery-done',
    name: '完成配送',
    tips: '手动完成配送并回传配送状态',
    callback: 'orderDeliveryDone',
    isOffered: isDoneManually,
  },
  DELIVERY_RESEND: {
    icon: 'icon-order-delivery-resend',
    name: '再次配送',
    tips: '呼叫骑手发起配送',
    callback: 'orderDeliveryResend',
    // Only an order that is being delivered by hand is excluded. In the state `expect`, an order
    // tagged `oneself` can still be sent again by staff with right 4.
    isOffered: (order, { account }) =>
      !(order.status === 'delivering' && isDoneManually(order)) && hasAccess(account, 4),
  },
  DELIVERY_CANCEL_ALL: {
    icon: 'icon-order-delivery-cancel-all',
    name: '取消配送',
    tips: '取消当前发出的所有配送',
    callback: 'orderDeliveryCancelAll',
    isOffered: always,
  },
  CANCEL_AGREE: {
    icon: 'icon-order-cancel-agree',
    name: '同意取消',
    tips: '同意顾客的退款申请，取消订单',
    callback: 'orderCancelAgree',
    // A status of 0 or a missing one means that the request is still open. Once it is answered,
    // for instance with 20, this action and `CANCEL_REFUSE` disappear together, so keep their
    // conditions equal.
    isOffered: (order) => !above0(order.cancel_status),
  },
  CANCEL_REFUSE: {
    icon: 'icon-order-cancel-refuse',
    name: '拒绝取消',
    tips: '拒绝顾客的退款申请，取消订单',
    callback: 'orderCancelRefuse',
    isOffered: (order) => !above0(order.cancel_status),
  },
  DELIVERY_TRACK: {
    icon: 'icon-order-delivery-track',
    name: '配送跟踪',
    tips: '查看配送状态和骑手位置',
    callback: 'orderDeliveryTrack',
    isOffered: always,
  },
  PRINT_TICKET: {
    icon: 'icon-order-print-ticket',
    // With `print_num` 2 the name is 再次打印(2); with 0 or no number it is 打印小票.
    name: ({ print_num }) => (above0(print_num) ? `再次打印(${print_num})` : '打印小票'),
    tips: '适用于手动打印小票或自动打印后补打',
    callback: 'orderPrintTicket',
    isOffered: always,
  },
  DINING: {
    icon: 'icon-order-dining',
    // With the word 拣货, the name changes from 拣货 to 已拣货 once `meal_status` is above 0. The action
    // itself stays in the list, because `isOffered` looks at another field.
    name: ({ meal_status }, { mealTypeText }) => `${above0(meal_status) ? '已' : ''}${mealTypeText}`,
    tips: ({ mealTypeText }) => `可以支持一键${mealTypeText}功能`,
    callback: 'orderDining',
    isOffered: (order) => above0(order.meal_btn_show),
  },
  PRINT_CARD: {
    icon: 'icon-order-print-card',
    name: '打印贺卡',
    tips: '可以支持贺卡的一键打印',
    callback: 'orderPrintCard',
    // The setting alone isn't enough: the order must also have a card or a remark, otherwise there
    // is nothing to print.
    isOffered: (order, { setting }) => above0(setting.print_card) && (order.card || order.user_remark),
  },
  EDIT: {
    icon: 'icon-order-edit',
    name: '修改订单',
    tips: '跟顾客确认后，编辑订单的收货信息',
    callback: 'orderEdit',
    isOffered: (_order, { account }) => hasAccess(account, 45),
  },
  ROLLBACK: {
    icon: 'icon-order-rollback',
    name: '撤回订单',
    tips: '订单状态变化后可撤回到待配送状态重新发单',
    callback: 'orderRollback',
    // From the entry `order_query` only accounts of type 1 may roll back; from other entries
    // nobody is held back here. `type` may be a string, hence the conversion.
    isOffered: (_order, { account, entry }) => entry !== 'order_query' || Number(account.type) === 1,
  },
  CLAIM: {
    icon: 'icon-insure-o',
    name: '售后理赔',
    tips: '可在线申请订单理赔',
    callback: 'orderClaim',
    isOffered: (order) => above0(order.able_claim),
  },
  DELETE: {
    icon: 'icon-order-delete',
    name: '删除订单',
    tips: '订单删除后将不可恢复，且不会统计数据',
    callback: 'orderDelete',
    isOffered: (_order, { account }) => hasAccess(account, 42),
  },
  OPERATION_LOG: {
    icon: 'icon-order-operation-log',
    name: '操作记录',
    tips: '查看订单每个节点的操作记录',
    callback: 'orderOperationLog',
    isOffered: always,
  },
  DELIVERY_GOODS_RETURN: {
    icon: 'icon-return',
    name: '物品送回',
    tips: '订单取消后将物品送回店里',
    callback: 'deliveryGoodsReturn',
    // Without a delivery this compares NaN with 53, so the action isn't offered.
    isOffered: ({ delivery }) => Number(delivery?.status) === 53,
  },
  DELIVERY_GOODS_TAKE: {
    icon: 'icon-goods-take',
    name: '帮我取货',
    tips: '呼叫骑手将商品取回',
    callback: 'orderTakeGoods',
    // Needs both the right and the account's own switch; neither is enough by itself.
    isOffered: (_order, { account }) => hasAccess(account, 60) && Number(account.is_show_take_goods) === 1,
  },
} satisfies Record<string, ActionRow>

/**
 * `satisfies` checks the rows but keeps their literal keys, so a misspelt flag in the lists below
 * fails to compile.
 */
export type OrderActionFlag = keyof typeof orderActions

/**
 * Shared tail of most status lists: a change here reaches all lists that spread it. `done` still
 * adds one action after it.
 */
const last: OrderActionFlag[] = ['ROLLBACK', 'DELETE', 'CLAIM', 'OPERATION_LOG']
/**
 * Used for both `delivery` and `pickup`, so the two states can't differ until one gets a list of
 * its own.
 */
const isSent: OrderActionFlag[] = [
  'DELIVERY_RESEND',
  'DELIVERY_CANCEL_ALL',
  'PRINT_TICKET',
  'PRINT_CARD',
  'DINING',
  'EDIT',
  ...last,
]

/** The actions for an order by its status, in the order in which they are offered. */
const orderActionsSortByStatus: Partial<Record<OrderStatus, OrderActionFlag[]>> = {
  created: ['CONFIRM', 'PRINT_TICKET', 'PRINT_CARD', 'EDIT', ...last],
  confirm: ['DELIVERY', 'PICKER', 'PRINT_TICKET', 'PRINT_CARD', 'DINING', 'EDIT', ...last],
  delivery: isSent,
  pickup: isSent,
  delivering: [
    'DELIVERY_CANCEL_ALL',
    'DELIVERY_DONE',
    'DELIVERY_RESEND',
    'DELIVERY_GOODS_RETURN',
    'PRINT_TICKET',
    'PRINT_CARD',
    'EDIT',
    ...last,
  ],
  expect: ['DELIVERY_RESEND', 'PRINT_TICKET', 'PRINT_CARD', 'EDIT', 'DINING', ...last],
  cancel: ['CANCEL_AGREE', 'CANCEL_REFUSE', 'DELIVERY_TRACK', 'PRINT_TICKET', 'PRINT_CARD', 'EDIT', ...last],
  done: ['PRINT_TICKET', 'DELIVERY_RESEND', ...last, 'DELIVERY_GOODS_TAKE'],
  delete: ['ROLLBACK', 'OPERATION_LOG'],
}

/**
 * An action ready to be shown: unlike in `ActionRow`, name and tips are finished strings for one
 * order and one viewer.
 */
export interface OrderAction {
  flag: OrderActionFlag
  icon: string
  name: string
  tips: string
  callback: string
}

/** The actions that this staff member can run for an order now. */
export function getOrderActions(order: Order, viewer: Viewer): OrderAction[] {
  // A status without a list, such as `remind`, gives an empty result. `flatMap` lets a step return
  // `[]` to drop an action while the others keep their sequence.
  return (orderActionsSortByStatus[order.status] ?? []).flatMap((flag) => {
    // The annotation widens the row to the common type. Without it, the literal types of the rows
    // would differ in whether `name` and `tips` are functions and in what `isOffered` takes.
    const { icon, name, tips, callback, isOffered }: ActionRow = orderActions[flag]
    if (!isOffered(order, viewer)) return []
    return {
      flag,
      icon,
      name: typeof name === 'string' ? name : name(order, viewer),
      tips: typeof tips === 'string' ? tips : tips(viewer),
      callback,
    }
  })
}

/**
 * `cancel` is left out because `orderState` words it in two ways: 已取消 when the status inside
 * `cancel` is 1, otherwise 申请取消. Other statuses without a title give an empty text.
 */
const statusTitles: Partial<Record<OrderStatus, string>> = {
  created: '待确认',
  confirm: '待配送',
  delivery: '待接单',
  pickup: '待取货',
  delivering: '配送中',
  expect: '配送异常',
  done: '已完成',
  delete: '已删除',
}

/** An order's state as a short text. */
export const orderState = ({ status, cancel }: Pick<Order, 'status' | 'cancel'>) =>
  status === 'cancel' ? (Number(cancel?.status) === 1 ? '已取消' : '申请取消') : (statusTitles[status] ?? '')
