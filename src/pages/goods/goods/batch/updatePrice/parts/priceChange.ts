import type { BatchPrice } from '@/types/goods'

/** By their codes. */
export const priceWays = ['固定金额', '百分比']
const unitOf = (way: string) => (way === priceWays[1] ? '%' : '元')
export const amountLabel = ({ price_way }: BatchPrice) => `改价幅度(${unitOf(priceWays[price_way]!)})`

/** What the pages that ask for goods and shops are given: how the prices will change. */
export interface PriceChange {
  type: string
  methods: string
  price: string
}

export const changeOf = ({ price_type, price_way, price }: BatchPrice): PriceChange => ({
  type: price_type,
  methods: priceWays[price_way]!,
  price: price || '0',
})

/** The change in one line, with the number of goods where they are chosen one by one. */
export function summaryOf({ type, methods = '', price }: Partial<PriceChange>, count?: number) {
  const goods = count === undefined ? '' : `${count}个商品｜`
  return `（价格设定：${goods}${type}｜${methods}｜${price}${unitOf(methods)}）`
}
