import { toFen } from '@/utils/money'
import { catalogueOf, onlinePrice, productsOf } from './goods'
import { found, refuse } from './reply'
import { seedChannelGoods, type ChannelGoods } from './seed/channelGoods'
import type { DemoGoods, DemoProduct } from './seed/goodsCatalogue'
import type { Call } from './service'
import type { Merchant } from './world'

export const sortingOf = (merchant: Merchant) => merchant.part(seedChannelGoods)

const fullName = (name: string, kind: string) => (kind ? `${name} ${kind}` : name)

/** Puts goods that staff have made into a shop's list, each SKU as goods of its own. */
function showMade(rows: ChannelGoods[], goods: DemoGoods, product: DemoProduct) {
  const { id, source_id, name, thumb, category } = product
  const known = rows.filter(({ own }) => own?.goods === product.listed)
  /** Imported from the shop: the first SKU takes its place. */
  const imported = rows.find((row) => row.id === id && !known.includes(row))
  const added: ChannelGoods[] = []
  for (const [at, sku] of goods.skus.entries()) {
    const row = known.find(({ own }) => own!.sku === sku.id) ?? (at ? undefined : imported)
    const place = { id: sku.id, source_id: `${source_id}${at}`, category: category[0]!, zone: 0, plan: 0 }
    const price = onlinePrice(goods, product, sku)
    const next = {
      ...(row ?? place),
      name: fullName(name, sku.name),
      kind: sku.name,
      code: String(sku.code || `QH${goods.id}`),
      thumb,
      price,
      own: { goods: goods.id, sku: sku.id, extra: price - toFen(product.price), name },
    }
    if (row) Object.assign(row, next)
    else added.push(next)
  }
  for (const row of known)
    if (!goods.skus.some(({ id: sku }) => sku === row.own!.sku)) rows.splice(rows.indexOf(row), 1)
  rows.unshift(...added)
  product.listed = goods.id
}

/** Brings a shop's goods up to date: staff rename goods, publish new ones and change prices. */
function renew(merchant: Merchant, shop: number, rows: ChannelGoods[]) {
  const { goods: all, firstMade } = catalogueOf(merchant)
  const catalogue = new Map(all.map((goods) => [goods.id, goods]))
  const products = productsOf(merchant, shop)
  /** Merged goods that the shop sells besides: its list keeps them as they were. */
  const isBeside = (product: DemoProduct) =>
    products.some((each) => each !== product && each.listed === product.relate_id)
  for (const product of products) {
    const goods = catalogue.get(product.relate_id)
    if (goods && goods.id >= firstMade && !isBeside(product)) showMade(rows, goods, product)
    else
      for (const row of rows) {
        const { own } = row
        if (row.id === product.id) row.price = toFen(product.price)
        if (!goods || own?.goods !== product.listed) continue
        const sku = goods.skus.find(({ id }) => id === own.sku)
        // A single piece of a pack can't cost less than a yuan, however cheap the pack becomes.
        row.price = sku ? onlinePrice(goods, product, sku) : Math.max(toFen(product.price) + own.extra, 100)
        if (own.name !== product.name) row.name = fullName(product.name, row.kind)
        own.name = product.name
      }
  }
}

/** Takes products that were deleted in an online shop off its list. */
export function takeOff(merchant: Merchant, shop: number, gone: DemoProduct[]) {
  const { shops } = sortingOf(merchant)
  const isGone = ({ id, own }: ChannelGoods) =>
    gone.some((product) => product.id === id || (!!own && product.listed === own.goods))
  shops.set(
    shop,
    (shops.get(shop) ?? []).filter((row) => !isGone(row)),
  )
}

/** The goods of an online shop. Those of one platform are only on the second back end. */
export function goodsOfShop({ merchant, root }: Pick<Call, 'merchant' | 'root'>, id = '') {
  // The client asks for shop 0 while the merchant has no online shop.
  if (id === '0') return []
  const shop = merchant.channels.find((each) => String(each.id) === id)
  const isHere = shop && (shop.tag === 'eleme') === (root === 'eleme')
  const goods = found(isHere ? sortingOf(merchant).shops.get(shop.id) : undefined, '店铺不存在')
  renew(merchant, shop!.id, goods)
  return goods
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

/** How many goods of a shop lie in a zone. */
export const countIn = (goods: ChannelGoods[], zone: number) =>
  goods.filter((each) => each.zone === zone).length
