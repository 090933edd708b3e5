import { found, refuse } from './reply'
import { seedChannelGoods, type ChannelGoods } from './seed/channelGoods'
import type { Call } from './service'
import type { Merchant } from './world'

export const sortingOf = (merchant: Merchant) => merchant.part(seedChannelGoods)

/** The goods of an online shop. Those of one platform are only on the second back end. */
export function goodsOfShop({ merchant, root }: Pick<Call, 'merchant' | 'root'>, id = '') {
  // The client asks for shop 0 while the merchant has no online shop.
  if (id === '0') return []
  const shop = merchant.channels.find((each) => String(each.id) === id)
  const isHere = shop && (shop.tag === 'eleme') === (root === 'eleme')
  return found(isHere ? sortingOf(merchant).shops.get(shop.id) : undefined, '店铺不存在')
}

/** The name that goods have in common if they differ only in their kind. */
export const commonName = ({ name, kind }: ChannelGoods) => (kind ? name.slice(0, -kind.length - 1) : name)

export const isInCategory = ({ category: own }: ChannelGoods, category = '') =>
  !category || category === '0' || category === own

/** The part of a list of goods that a call asks for. From the second `page` on it begins after the goods `offset`. */
export function pageOfGoods(rows: ChannelGoods[], { page, pageSize, offset }: Call['fields']) {
  const size = Number(pageSize) || 20
  const number = Math.max(Number(page) || 1, 1)
  const cursor = rows.findIndex(({ id }) => String(id) === offset)
  const from = number > 1 && cursor >= 0 ? cursor + 1 : (number - 1) * size
  const goods = rows.slice(from, from + size)
  return { goods, cursor_id: goods.at(-1)?.id ?? 0, total_page: Math.ceil(rows.length / size) }
}

/** The goods of a shop with these ids. If one id belongs to another shop, the whole call is refused. */
export function named(goods: ChannelGoods[], ids: unknown[], key: 'id' | 'source_id') {
  if (!ids.length) throw refuse('请选择商品')
  return ids.map((id) =>
    found(
      goods.find((each) => String(each[key]) === String(id)),
      '商品不属于该店铺',
    ),
  )
}

/** How many goods of all shops, or of one, lie in each zone or plan. */
export const countIn = (goods: Iterable<ChannelGoods>, key: 'zone' | 'plan', id: number) =>
  [...goods].filter((each) => each[key] === id).length
