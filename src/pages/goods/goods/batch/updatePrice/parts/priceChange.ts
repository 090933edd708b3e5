import type { BatchPrice } from '@/types/goods'

/** Ways to change a price. The index is the service's code. */
export const priceWays = ['固定金额', '百分比']
const unitOf = (way: string) => (way === priceWays[1] ? '%' : '元')
export const amountLabel = ({ price_way }: BatchPrice) => `改价幅度(${unitOf(priceWays[price_way]!)})`

/** Input of the pages that ask for goods and shops: how the prices will change. */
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

/** The price change in one line. `count` is the number of goods, if they are chosen one by one. */
export function summaryOf({ type, methods = '', price }: Partial<PriceChange>, count?: number) {
  const goods = count === undefined ? '' : `${count}个商品｜`
  return `（价格设定：${goods}${type}｜${methods}｜${price}${unitOf(methods)}）`
}
