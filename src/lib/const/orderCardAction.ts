import type { AccountInfo } from '@/types/account'
import type { OrderCardAction } from '@/types/records'
import { hasAccess } from '@/utils/access'
import { filterByKey } from '@/utils/data'
import { service } from '@/utils/service'

export const ORDER_CARD_ACTION_EDIT = 'edit'
export const ORDER_CARD_ACTION_PRINTER = 'print'
export const ORDER_CARD_ACTION_IGNORE = 'ignore'
export const ORDER_CARD_ACTION_DELIVERY_ONESELF = 'delivery_oneself'
export const ORDER_CARD_ACTION_NONE = 'none'
export const ORDER_CARD_ACTION_DEFAULT = ORDER_CARD_ACTION_NONE

/** Shortcut buttons of the order card, in the order in which they are offered. */
export const ORDER_CARD_CUSTOM_ACTIONS = {
  [ORDER_CARD_ACTION_EDIT]: {
    id: 45,
    icon: 'icon-shortcut-order-edit',
    name: '修改订单',
    value: ORDER_CARD_ACTION_EDIT,
    tips: '跟顾客确认后，编辑订单的收货信息',
    callback: 'edit',
  },
  [ORDER_CARD_ACTION_PRINTER]: {
    id: 44,
    icon: 'icon-shortcut-order-print',
    name: '打印小票',
    value: ORDER_CARD_ACTION_PRINTER,
    tips: '适用于手动打印小票或自动打印后补打',
    callback: 'print',
  },
  [ORDER_CARD_ACTION_IGNORE]: {
    id: 64,
    icon: 'icon-shortcut-order-ignore',
    name: '忽略配送',
    value: ORDER_CARD_ACTION_IGNORE,
    tips: '当前订单无需处理配送，在订单列表隐藏',
    callback: 'ignore',
  },
  [ORDER_CARD_ACTION_DELIVERY_ONESELF]: {
    id: 4,
    icon: 'icon-shortcut-order-delivery-oneself',
    name: '自配送',
    value: ORDER_CARD_ACTION_DELIVERY_ONESELF,
    tips: '老板或员工自己配送，无需呼叫三方配送',
    callback: 'deliveryOneself',
  },
  [ORDER_CARD_ACTION_NONE]: {
    id: 0,
    icon: 'icon-none',
    name: '无',
    value: ORDER_CARD_ACTION_NONE,
    tips: '关闭所有快捷操作功能',
    callback: '',
  },
} satisfies Record<OrderCardAction['value'], OrderCardAction>

/** The shortcuts that a staff member can choose, by their `value`. */
export const getOrderCardCustomActions = (account: AccountInfo): Record<string, OrderCardAction> =>
  filterByKey(ORDER_CARD_CUSTOM_ACTIONS, ({ id }) => hasAccess(account, id))

/** The shortcut chosen on this phone. Until one is chosen: 忽略配送, if the account has the right to it. */
export function cardShortcut(): OrderCardAction {
  const chosen = service.getOrderCardCustomAction()
  if (chosen.value) return chosen as OrderCardAction
  const { ignore, none } = ORDER_CARD_CUSTOM_ACTIONS
  return hasAccess(service.getAccountInfo(), ignore.id) ? ignore : none
}
