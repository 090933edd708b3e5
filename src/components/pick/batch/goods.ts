import type { PickBatchGoods, PickBatchOrders, PickGoods } from '@/types/pick'
import { isPicked, lineKey, linesOf } from '../goods/lines'

/** Key of the page with the goods of all orders. */
export const ALL = '0'
const allTitle = '全部订单'

/** The pages of the orders that are picked together: one for all of them, and one for each. A single order is all. */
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
/** Also those that were in the report before, as it says itself. */
export const missingLines = (goods?: PickBatchGoods) =>
  allLines(goods).filter((line) => !isPicked(line) && (line.is_checked || Number(line.out_number) > 0))

/** Pieces of a picked line that are in the basket. */
export const piecesOf = ({ number, out_goods_num }: PickGoods) =>
  (Number(number) || 0) - (Number(out_goods_num) || 0)

/** Whether just as much of some lines is still to be picked. */
export function isUnchanged(lines: PickGoods[], goods?: PickBatchGoods) {
  const waiting = allLines(goods).filter((line) => !isPicked(line))
  return lines.every((line) =>
    waiting.some((now) => lineKey(now) === lineKey(line) && piecesOf(now) === piecesOf(line)),
  )
}

/**
 * Goods that were read again keep what the picker has marked. A tick goes once the line is picked, or when more of it
 * is wanted than lies in the basket.
 */
export function keepMarks(goods: PickBatchGoods, before?: PickBatchGoods) {
  // The same goods can stand there twice, once as picked.
  const waiting = allLines(before).filter((line) => !isPicked(line))
  const known = new Map(waiting.map((line) => [lineKey(line), line]))
  for (const line of allLines(goods)) {
    const { is_checked, open, number } = known.get(lineKey(line)) ?? {}
    if (open) line.open = true
    if (is_checked && !isPicked(line) && !(Number(line.number) > Number(number))) line.is_checked = true
  }
  return goods
}
