import type { CatalogGoods } from '@/types/orderForm'
import { goodsOfShop } from './channelGoods'
import { pageOf } from './reply'
import type { ChannelGoods } from './seed/channelGoods'
import { goodsOf, goodsPicture, priceOf, type GoodsSeed } from './seed/goods'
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

/** What a shop's goods look like: as in the merchant's own catalogue, if that knows its name. Small things have no picture. */
export function pictureOf(merchant: Merchant, { name, category, id }: ChannelGoods) {
  const own = goodsOf(merchant).find((goods) => goods.name.startsWith(name.replace(/ .*?$/, '')))
  if (own) return goodsPicture(own)
  if (/配件|餐具/.test(category)) return ''
  const drawing = /饮/.test(category)
    ? 'cup'
    : /包/.test(category)
      ? 'bread'
      : /花|玫瑰|绿植/.test(category)
        ? 'bouquet'
        : 'cake'
  return goodsPicture({ id, drawing })
}

/** The goods of an online shop, by category: what differs only in its last word is one goods in several SKUs. */
export function shopGroups(call: Pick<Call, 'merchant' | 'root'>, channel?: string) {
  const groups = new Map<string, Map<string, CatalogGoods>>()
  for (const row of goodsOfShop(call, channel)) {
    const { id, source_id, category, price } = row
    const [, name, kind] = /^(.*) (.*?)$/.exec(row.name)!
    const group = groups.get(category) ?? new Map<string, CatalogGoods>()
    groups.set(category, group)
    const picture = pictureOf(call.merchant, row)
    const goods = group.get(name!) ?? {
      id,
      name: name!,
      ...(picture && pictures(picture)),
      goods_channel_id: channel,
      skus: [],
    }
    group.set(name!, goods)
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
