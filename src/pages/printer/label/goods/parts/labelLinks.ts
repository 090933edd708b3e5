import type { LabelGoodsMap, LabelPrinter, PrintGoods } from '@/types/printer'
import { listOf } from '@/utils/data'

type Id = number | string

/**
 * The goods that a printer is linked to, each with a key of its own (`linkKey`): a colleague may link others of the same
 * shop meanwhile. A link that was removed is undefined.
 */
export type Links = Record<string, Id | undefined>

export const linkKey = (shop: unknown, { source_id }: Pick<PrintGoods, 'source_id'>) => `${shop} ${source_id}`

/** If a shop has two lists, the later one counts. */
export function linksOf({ goods }: Partial<LabelPrinter>): Links {
  const shops: LabelGoodsMap = Object.assign({}, ...listOf(goods?.goods))
  const links = Object.entries(shops).flatMap(([shop, ids]) =>
    listOf<Id>(ids).map((source_id) => [linkKey(shop, { source_id }), source_id]),
  )
  return Object.fromEntries(links)
}

/** The links as the service expects them: a list for each online shop that has any. */
export function writeLinks(links: Links) {
  const shops: LabelGoodsMap = {}
  for (const [key, id] of Object.entries(links)) {
    if (id !== undefined) (shops[key.split(' ')[0]!] ??= []).push(id)
  }
  return JSON.stringify(shops)
}
