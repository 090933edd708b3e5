import type { CatalogGoods } from '@/types/orderForm'
import { goodsOfShop } from './channelGoods'
import { pageOf } from './reply'
import { goodsOf, goodsPicture, type GoodsSeed } from './seed/goods'
import type { Call } from './service'
import type { Merchant } from './world'

const kinds: Record<GoodsSeed['drawing'], string> = {
  cake: '蛋糕',
  bread: '面包',
  cup: '饮品',
  bouquet: '鲜花',
}
const drawings = Object.keys(kinds) as GoodsSeed['drawing'][]

const pictures = (thumb: string) => ({ thumb, small_thumb: thumb, thumbnail: thumb })

/** Larger sizes cost more, drinks the same. */
const priceOf = (price: number, size: number) => price + (price < 3000 ? 0 : size * 4000)

const showOwn = (goods: GoodsSeed): CatalogGoods => ({
  id: goods.id,
  name: goods.name,
  ...pictures(goodsPicture(goods)),
  skus: (goods.sku ?? ['']).map((name, size) => ({
    id: goods.id * 10 + size,
    name,
    price: priceOf(goods.price, size),
    code: `QH${goods.id}`,
    source_id: '',
  })),
})

/** The groups of the merchant's own goods: all, and one for each kind. */
export const ownGroups = (merchant: Merchant) => [
  { name: '全部', value: 0 },
  ...drawings
    .map((drawing, index) => ({ name: kinds[drawing], value: index + 1, drawing }))
    .filter(({ drawing }) => goodsOf(merchant).some((goods) => goods.drawing === drawing))
    .map(({ name, value }) => ({ name, value })),
]

export const ownGoods = (merchant: Merchant, group = 0) =>
  goodsOf(merchant)
    .filter(({ drawing }) => !group || drawings[group - 1] === drawing)
    .map(showOwn)

/** What a shop's goods look like whose name the merchant's own catalogue doesn't know; small things have no picture. */
function guess(category: string, id: number): Pick<GoodsSeed, 'id' | 'price' | 'drawing'> | undefined {
  if (/配件|餐具/.test(category)) return
  const drawing = /饮/.test(category)
    ? 'cup'
    : /包/.test(category)
      ? 'bread'
      : /花|玫瑰|绿植/.test(category)
        ? 'bouquet'
        : 'cake'
  return { id, price: drawing === 'cup' ? 2200 : 6800, drawing }
}

/** The goods of an online shop, by category: what differs only in its last word is one goods in several SKUs. */
export function shopGroups(call: Pick<Call, 'merchant' | 'root'>, channel?: string) {
  const own = goodsOf(call.merchant)
  const groups = new Map<string, Map<string, CatalogGoods>>()
  for (const { id, source_id, name: fullName, category } of goodsOfShop(call, channel)) {
    const [, name, kind] = /^(.*) (.*?)$/.exec(fullName)!
    const group = groups.get(category) ?? new Map<string, CatalogGoods>()
    groups.set(category, group)
    const like = own.find((goods) => goods.name.startsWith(name!)) ?? guess(category, id)
    const goods = group.get(name!) ?? {
      id,
      name: name!,
      ...(like && pictures(goodsPicture(like))),
      goods_channel_id: channel,
      skus: [],
    }
    group.set(name!, goods)
    const price = priceOf(like?.price ?? 300, goods.skus!.length)
    goods.skus!.push({ id, name: kind!, price, code: `QH${id}`, source_id })
  }
  return [...groups].map(([name, goods]) => ({ name, goods: [...goods.values()] }))
}

/** A page of the goods that have the keyword in their name. */
export const findGoods = (goods: CatalogGoods[], fields: Call['fields']) =>
  pageOf(
    goods.filter(({ name }) => name.includes((fields.keyword ?? '').trim())),
    fields,
    20,
  )
