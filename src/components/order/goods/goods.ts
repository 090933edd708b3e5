import type { OrderGoods } from '@/types/order'
import { listOf } from '@/utils/data'

/** The goods of one order, as the service sends them. */
export interface GoodsReply {
  goods?: OrderGoods[]
  /** All goods as one text, for the copy button. */
  goods_copy?: string
  gift?: string[]
}

/** The orders in a merged order, by their ids. */
export type GroupGoods = Record<string, { sn?: string; goods?: OrderGoods[] }>

/** How many pieces an order has. */
export const countGoods = ({ goods = [] }: GoodsReply) =>
  goods.reduce((sum, { number }) => sum + (Number.parseInt(String(number)) || 0), 0)

/** How many lines of goods the orders in a merged order have together. */
export const countGroupGoods = (orders: GroupGoods) =>
  Object.values(orders).reduce((sum, { goods }) => sum + listOf(goods).length, 0)
