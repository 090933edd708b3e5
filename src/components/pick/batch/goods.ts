import type { PickBatchGoods, PickBatchOrders, PickGoods } from '@/types/pick'
import { isPicked, lineKey, linesOf } from '../goods/lines'

/** Key of the tab with the goods of all orders. */
export const ALL = '0'
const allTitle = '全部订单'

/** The tabs for orders that are picked together: one for all, then one for each. A single order has only one tab. */
export function readPages(orders: PickBatchOrders = {}) {
  const pages = Object.entries(orders).map(([key, title]) =>
    Number(key) === 0 || title === allTitle ? { key: ALL, title: allTitle } : { key, title: `#${title}` },
  )
  return pages.length > 1 ? pages : [{ key: ALL, title: allTitle }]
}

const allLines = (goods: PickBatchGoods = {}) => Object.values(goods).flatMap(linesOf)

export const pickedLines = (goods?: PickBatchGoods) => allLines(goods).filter(isPicked)
export const tickedLines = (goods?: PickBatchGoods) =>
  allLines(goods).filter((line) => line.is_checked && !isPicked(line))

/** Number of pieces of a picked line that are in the basket, without the missing ones. */
export const piecesOf = ({ number, out_goods_num }: PickGoods) =>
  (Number(number) || 0) - (Number(out_goods_num) || 0)

/** Whether these lines are all still to be picked, with unchanged quantities. */
export function isUnchanged(lines: PickGoods[], goods?: PickBatchGoods) {
  const waiting = allLines(goods).filter((line) => !isPicked(line))
  return lines.every((line) =>
    waiting.some((now) => lineKey(now) === lineKey(line) && piecesOf(now) === piecesOf(line)),
  )
}

/**
 * Copies the picker's ticks to reloaded goods. A line loses its tick once it is picked, or if its quantity
 * has grown: the basket doesn't hold enough then.
 */
export function keepMarks(goods: PickBatchGoods, before?: PickBatchGoods) {
  // The same goods can be listed twice, once as picked.
  const waiting = allLines(before).filter((line) => !isPicked(line))
  const known = new Map(waiting.map((line) => [lineKey(line), line]))
  for (const line of allLines(goods)) {
    const { is_checked, open, number } = known.get(lineKey(line)) ?? {}
    if (open) line.open = true
    if (is_checked && !isPicked(line) && !(Number(line.number) > Number(number))) line.is_checked = true
  }
  return goods
}
