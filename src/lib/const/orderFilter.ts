import type { Choice } from '@/types/app'

export interface SortOption extends Choice {
  /** Longer text for the same sort order. */
  desc: string
}

/** Fields that the order list can be sorted by, per sort code. 1: lowest first, -1: highest first. */
export const orderSorts = {
  1: ['ctime', -1],
  2: ['send_time', 1],
  3: ['delivery_time', 1],
  4: ['delivery_ctime', 1],
  5: ['delivery_ctime', -1],
  6: ['ctime', 1],
  /** Cancel requests that wait for the merchant (0) come first. */
  7: ['cancel_status', 1],
  12: ['confirm_time', -1],
  13: ['confirm_time', 1],
  14: ['pickup_time', -1],
  15: ['pickup_time', 1],
  16: ['balance_price', 1],
  17: ['balance_price', -1],
} as const

/** Sort code of each tab until the user chooses another. */
export const defaultSort: Record<string, string | number> = {
  created: '1',
  confirm: '1',
  delivery: '5',
  pickup: '13',
  delivering: '15',
  meal: '1',
  expect: '5',
  cancel: '7',
  subscribe: '1',
  media: '1',
  card: '1',
}

const options: Record<number, [name: string, desc: string]> = {
  1: ['最新下单', '按下单时间倒序'],
  6: ['最早下单', '按下单时间正序'],
  3: ['期望送达', '按期望送达时间正序'],
  2: ['发货时间', '按发货时间正序'],
  5: ['最新发单', '按发单时间倒序'],
  4: ['最早发单', '按发单时间正序'],
  12: ['最新抢单', '按抢单时间倒序'],
  13: ['最早抢单', '按抢单时间正序'],
  14: ['最新取货', '按取货时间倒序'],
  15: ['最早取货', '按取货时间正序'],
  17: ['实收倒序', '按实收金额倒序'],
  16: ['实收正序', '按实收金额正序'],
}

const offer = (...codes: number[]): SortOption[] =>
  codes.map((value) => ({ value, name: options[value]![0], desc: options[value]![1] }))

const byOrder = offer(1, 6, 3, 2, 17, 16)
const byDispatch = offer(1, 6, 2, 17, 16)

/** The sort orders that each tab of the order list and of the production assistant (制作助手) offers. */
export const sortMap: Record<string, SortOption[] | undefined> = {
  created: byOrder,
  confirm: byDispatch,
  subscribe: byDispatch,
  delivery: offer(5, 4, 17, 16),
  pickup: offer(1, 6, 12, 13, 17, 16),
  delivering: offer(1, 6, 14, 15, 17, 16),
  expect: [{ value: 5, name: ' 异常时间', desc: ' 按异常时间倒序' }],
  meal: byOrder,
  media: byOrder,
  card: byOrder,
  wait: byOrder,
  making: byOrder,
  complete: byOrder,
}

export const STYLE_SIMPLE = 1
export const STYLE_PICTURES = 2
export const STYLE_BATCH = 3

export const cardStyles: Choice[] = [
  { name: '默认样式', value: 0 },
  { name: '简洁模式', value: STYLE_SIMPLE },
  { name: '批量模式', value: STYLE_BATCH },
]
export const pictureStyle: Choice = { name: '图片模式', value: STYLE_PICTURES }

export const dispatchTypes: Choice[] = [
  { name: '全部订单', value: 0 },
  { name: '未调度骑手订单', value: 1 },
  { name: '已调度骑手订单', value: 2 },
]
