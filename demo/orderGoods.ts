import type { CatalogGoods } from '@/types/orderForm'
import { toFen } from '@/utils/money'
import { commonName, goodsOfShop } from './channelGoods'
import { pageOf } from './reply'
import { goodsOf, type GoodsSeed } from './seed/goods'
import { seedCatalogue, type DemoGoods } from './seed/goodsCatalogue'
import type { Call } from './service'
import type { Merchant } from './world'

const kinds: Record<GoodsSeed['drawing'], string> = {
  cake: '蛋糕',
  bread: '面包',
  cup: '饮品',
  bouquet: '鲜花',
  bowl: '主食',
  roll: '日用',
}
const drawings = Object.keys(kinds) as GoodsSeed['drawing'][]

const pictures = (thumb: string) => ({ thumb, small_thumb: thumb, thumbnail: thumb })

const showOwn = ({ id, name, thumb, skus }: DemoGoods): CatalogGoods => ({
  id,
  name,
  ...pictures(String(thumb)),
  skus: skus.map((sku) => ({
    id: sku.id,
    name: sku.name,
    price: toFen(sku.price),
    code: String(sku.code || `QH${id}`),
    source_id: '',
  })),
})

/** What the order form offers of the catalogue: goods that staff have created, then those that customers order. */
function rowsOf(merchant: Merchant) {
  const { goods, firstMade } = merchant.part(seedCatalogue)
  const known = new Map(goods.map((each) => [each.id, each]))
  const usual = goodsOf(merchant).flatMap(({ id, drawing }) => {
    const own = known.get(id)
    return own ? { goods: own, drawing } : []
  })
  const made = goods.filter(({ id }) => id >= firstMade)
  return [...made.map((each) => ({ goods: each, drawing: undefined })), ...usual]
}

/** The groups of these goods in the order form: all, and one for each kind. */
export function ownGroups(merchant: Merchant) {
  const rows = rowsOf(merchant)
  return [
    { name: '全部', value: 0 },
    ...drawings
      .map((drawing, index) => ({ name: kinds[drawing], value: index + 1, drawing }))
      .filter(({ drawing }) => rows.some((row) => row.drawing === drawing))
      .map(({ name, value }) => ({ name, value })),
  ]
}

export const ownGoods = (merchant: Merchant, group = 0) =>
  rowsOf(merchant)
    .filter(({ drawing }) => !group || drawings[group - 1] === drawing)
    .map(({ goods }) => showOwn(goods))

/** The goods of an online shop, by category. Those that differ only in their kind become the SKUs of one goods. */
export function shopGroups(call: Pick<Call, 'merchant' | 'root'>, channel?: string) {
  const groups = new Map<string, Map<string, CatalogGoods>>()
  for (const row of goodsOfShop(call, channel)) {
    const { id, source_id, category, price, kind, code, thumb, own } = row
    const name = commonName(row)
    // The shop may sell several goods under one name.
    const key = `${own?.goods} ${name}`
    const group = groups.get(category) ?? new Map<string, CatalogGoods>()
    groups.set(category, group)
    const goods = group.get(key) ?? {
      id: own?.goods ?? id,
      name,
      ...(thumb && pictures(thumb)),
      goods_channel_id: channel,
      skus: [],
    }
    group.set(key, goods)
    goods.skus!.push({ id, name: kind, price, code, source_id })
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
