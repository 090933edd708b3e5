import type { OrderGoods } from '@/types/order'
import { listOf } from '@/utils/data'

/** The goods of one order. */
export interface GoodsReply {
  goods?: OrderGoods[]
  /** All of them as one text. */
  goods_copy?: string
  gift?: string[]
}

/** The orders of a merged one, by their ids. */
export type GroupGoods = Record<string, { sn?: string; goods?: OrderGoods[] }>

/** How many pieces an order has. */
export const countGoods = ({ goods = [] }: GoodsReply) =>
  goods.reduce((sum, { number }) => sum + (Number.parseInt(String(number)) || 0), 0)

/** How many lines the orders of a merged one have together. */
export const countGroupGoods = (orders: GroupGoods) =>
  Object.values(orders).reduce((sum, { goods }) => sum + listOf(goods).length, 0)
