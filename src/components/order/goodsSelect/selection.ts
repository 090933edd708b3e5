import type { CatalogGoods, CatalogSku, GoodsLine } from '@/types/orderForm'

/** The fields of a line that go into the order, in the sequence that the service uses. */
const fields = [
  'id',
  'sku_id',
  'spec',
  'sku_code',
  'source_id',
  'goods_id',
  'name',
  'price',
  'goods_price',
  'number',
  'thumb',
  'thumbnail',
  'goods_channel_id',
] as const satisfies (keyof GoodsLine)[]

const isGiven = (id: unknown) => !!id && String(id) !== '0'

/** Identifies a SKU by its ids in the catalogue and in the online shop, or by its name if it has neither. */
function keyOf(skuId: unknown, sourceId: unknown, name: string) {
  if (!isGiven(skuId) && !isGiven(sourceId)) return name
  return `${isGiven(skuId) ? skuId : ''}-${isGiven(sourceId) ? sourceId : ''}`
}

const nameOf = (goods: CatalogGoods, sku: CatalogSku) => `${goods.name ?? ''} ${sku.name ?? ''}`

export const lineKey = ({ sku_id, source_id, name }: GoodsLine) => keyOf(sku_id, source_id, name)
export const skuKey = (goods: CatalogGoods, sku: CatalogSku) =>
  keyOf(sku.id, sku.source_id, nameOf(goods, sku))

export const newLine = (goods: CatalogGoods, sku: CatalogSku): GoodsLine => ({
  id: 0,
  sku_id: sku.id,
  spec: sku.name,
  sku_code: sku.code,
  source_id: sku.source_id ?? 0,
  goods_id: goods.id,
  name: nameOf(goods, sku),
  price: sku.price,
  goods_price: sku.price,
  number: 1,
  thumb: goods.thumb ?? '',
  thumbnail: goods.thumbnail || goods.thumb || '',
  ...('goods_channel_id' in goods && { goods_channel_id: goods.goods_channel_id }),
})

/** How many pieces of each SKU are chosen. If several lines have the same SKU, the first one counts. */
export function numbersByKey(lines: GoodsLine[]) {
  const numbers = new Map<string, number>()
  for (const line of lines) {
    const key = lineKey(line)
    if (!numbers.has(key)) numbers.set(key, line.number)
  }
  return numbers
}

/** The number of pieces, and their price in fen. */
export function totalOf(lines: GoodsLine[]) {
  const total = { pieces: 0, price: 0 }
  for (const { number, goods_price } of lines) {
    total.pieces += Number(number) || 0
    total.price += (Number(number) || 0) * (Number(goods_price) || 0)
  }
  return total
}

/** The lines with a quantity, as they go into the order. Missing fields are left out, or they would be sent as null. */
export const chosenLines = (lines: GoodsLine[]) =>
  lines
    .filter(({ number }) => number > 0)
    .map((line) => {
      const given = { ...line, id: line.id || 0, thumbnail: line.thumbnail || line.thumb || '' }
      const known = fields.filter((field) => field in given)
      return Object.fromEntries(known.map((field) => [field, given[field]])) as unknown as GoodsLine
    })

/** Puts a typed-in line in the place of the opened one. A new line replaces a line with the same name. */
export function putLine(lines: GoodsLine[], line: GoodsLine, opened?: GoodsLine) {
  let at = opened ? lines.indexOf(opened) : lines.findIndex(({ name }) => name === line.name)
  // After a colleague's change of the order the opened line may be a new record: find it by its id.
  if (at < 0 && isGiven(opened?.id)) at = lines.findIndex(({ id }) => String(id) === String(opened!.id))
  lines.splice(at < 0 ? lines.length : at, 1, line)
}
