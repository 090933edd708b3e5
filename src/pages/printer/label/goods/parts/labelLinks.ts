import type { LabelGoodsMap, LabelPrinter, PrintGoods } from '@/types/printer'
import { listOf, withLists } from '@/utils/data'

type Id = number | string

/** The goods that a printer is linked to, by online shop. If a shop has two lists, the later one counts. */
export function linksOf({ goods }: Partial<LabelPrinter>) {
  const links: LabelGoodsMap = Object.assign({}, ...listOf(goods?.goods))
  return withLists(links, ...Object.keys(links))
}

/** A shop's linked goods after a change of ticks. Goods that the list on screen doesn't show stay linked. */
export function foldTicks(linked: Id[] = [], listed: PrintGoods[], ticked: Id[]) {
  const shown = new Set([...listed.map(({ source_id }) => source_id), ...ticked].map(String))
  return [...linked.filter((id) => !shown.has(String(id))), ...ticked]
}

/** The links as the service expects them, without shops that have no goods. */
export const writeLinks = (links: LabelGoodsMap) =>
  JSON.stringify(Object.fromEntries(Object.entries(links).filter(([, ids]) => ids.length)))
