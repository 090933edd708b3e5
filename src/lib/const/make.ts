import type { MakeStatus } from '@/types/make'

/** States of an order in the production assistant (制作助手), with the titles of its tabs. */
export const MAKE_STATUSES: { key: MakeStatus; title: string }[] = [
  { key: 'wait', title: '待制作' },
  { key: 'making', title: '制作中' },
  { key: 'complete', title: '已完成' },
]

export const ON_DUTY = 1
export const OFF_DUTY = 2

const mode = <More extends object>(value: number, title: string, desc: string, more = {} as More) => ({
  id: value,
  value,
  title,
  name: title,
  desc,
  badge: '',
  ...more,
})

/** How orders reach the staff who make them. */
const SCRAMBLE_MODEL = 1
const DERIVATION_MODEL = 2
export const RECEIVE_TYPE_MAP = {
  [SCRAMBLE_MODEL]: mode(1, '抢单模式', '订单来单后进入到抢单大厅，员工可自行进行接单'),
  [DERIVATION_MODEL]: mode(2, '分单模式', '订单来单后自动进行分单，完成后可重新进入排队'),
}

/** Whose orders a staff member may take. */
const STORE_MODEL = 1
const MERCHANT_MODEL = 2
export const STAFF_BINDING_MAP = {
  [STORE_MODEL]: mode(1, '门店模式', '员工只能接自己所负责的门店订单'),
  [MERCHANT_MODEL]: mode(2, '商户模式', '员工可以接店铺下所有门店的订单'),
}

/** What staff earn per order that they make: a fixed amount, sent in fen, or a whole percentage of its income. */
export const PER_TYPE_MODEL = 1
const AMOUNT_TYPE_MODEL = 2
export const PERFORMANCE_TYPE_MAP = {
  [PER_TYPE_MODEL]: mode(1, '按固定金额计费', '每完成一单 ', { type: 'per_type', unit: '元', amount: 0 }),
  [AMOUNT_TYPE_MODEL]: mode(2, '按百分比计费', '订单金额的', { type: 'amount_type', unit: '%', amount: 0 }),
}

/** Whether all staff earn the same for an order, or by their level. */
const PER_SUBTYPE_MODEL = 1
const AMOUNT_SUBTYPE_MODEL = 2
export const PERFORMANCE_SUBTYPE_MAP = {
  [PER_SUBTYPE_MODEL]: { title: '统一计费', value: 1 },
  [AMOUNT_SUBTYPE_MODEL]: { title: '按等级', value: 2 },
}
