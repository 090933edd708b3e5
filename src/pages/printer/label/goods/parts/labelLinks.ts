import type { LabelGoodsMap, LabelPrinter, PrintGoods } from '@/types/printer'
import { listOf, withLists } from '@/utils/data'

type Id = number | string

/** The goods that a printer is linked to, by online shop. Of two lists for the same shop the later one holds. */
export function linksOf({ goods }: Partial<LabelPrinter>) {
  const links: LabelGoodsMap = Object.assign({}, ...listOf(goods?.goods))
  return withLists(links, ...Object.keys(links))
}

/** What a shop's links are with these ticks: goods that aren't listed keep theirs. */
export function foldTicks(linked: Id[] = [], listed: PrintGoods[], ticked: Id[]) {
  const shown = new Set([...listed.map(({ source_id }) => source_id), ...ticked].map(String))
  return [...linked.filter((id) => !shown.has(String(id))), ...ticked]
}

/** As the service wants them: a shop without goods is left out. */
export const writeLinks = (links: LabelGoodsMap) =>
  JSON.stringify(Object.fromEntries(Object.entries(links).filter(([, ids]) => ids.length)))
