/*
 * Lets the head office see and decide on the prices that stores have asked for. The list takes the
 * quotes from `controlsOf`, narrows them by account and state, and turns each into a row with
 * `showQuote`. The check call looks up pending quotes for the chosen goods and passes each to
 * `reviewQuote`. Every call here begins with `needHeadOffice`.
 */
import type { GoodsTab } from '@/types/goods'
import type { QuoteGoods } from '@/types/quote'
import { withOrigin } from '../files'
import {
  channelIcon,
  controlsOf,
  goodsWith,
  needHeadOffice,
  note,
  onlinePrice,
  priceIn,
  reviewQuote,
  storesOf,
  type DemoQuote,
} from '../goods'
import { found, pageOf } from '../reply'
import { area, type Call } from '../service'
import type { Merchant } from '../world'

/**
 * `has` serves both to count the quotes of a tab and to filter the list, so the two can't
 * disagree.
 */
const states = [
  { title: '全部', filter: 0, has: () => true },
  { title: '待审核', filter: 11, has: ({ is_check }: DemoQuote) => is_check === '0' },
  { title: '已通过', filter: 12, has: ({ is_check }: DemoQuote) => is_check === '1' },
  { title: '已驳回', filter: 13, has: ({ is_check }: DemoQuote) => is_check === '2' },
]

/** A store's account is shown as its first shop and the person's name: several people may work there. */
function storeName({ shops }: Merchant, { shop_id, real_name = '' }: Call['account']) {
  // `shop_id` may hold several ids separated by commas. If the first belongs to no shop of the
  // merchant, the person's name stands alone.
  const [first] = String(shop_id).split(',')
  const shop = shops.find(({ id }) => String(id) === first)
  return shop ? `${shop.title}·${real_name}` : real_name
}

function showQuote({ merchant, origin }: Call, quote: DemoQuote): QuoteGoods {
  const { goods, account, prices, shops, is_check } = quote
  const sold = merchant.channels.filter(({ id }) => goods.shops.has(id))
  const ranges = [...new Set(sold.map(({ tag }) => tag))].map((tag) => {
    const own = sold
      .filter((shop) => shop.tag === tag)
      .map(({ id }) => shops.get(id) ?? priceIn(merchant, goods, id))
    // Sorted as numbers, since as text "9.50" would rank above "12.00". These two give the range
    // "12.00" to "9.50"; a single shop gives the same price twice.
    const sorted = own.sort((a, b) => Number(b) - Number(a))
    return { pic: channelIcon(tag), price: [sorted[0]!, sorted.at(-1)!] }
  })
  // What single online shops ask for is shown as the highest of their prices; the others are among `ranges`.
  const price = [...shops.values()].sort((a, b) => Number(b) - Number(a))[0]
  const skus = goods.skus.map((sku) => {
    // Stays undefined if the quote names no prices for single shops. The SKU's price is then the
    // one asked for it, or else its present one.
    const inShops = price && (onlinePrice(goods, { price }, sku) / 100).toFixed(2)
    return { id: sku.id, name: sku.name, price: prices.get(sku.id) ?? inShops ?? sku.price }
  })
  const shopArr = storeName(merchant, account)
  const row = { id: goods.id, name: goods.name, thumb: String(goods.thumb), skus, shopArr, is_check }
  return withOrigin({ ...row, rangeSale: ranges, rangeActive: [] }, origin)
}

/** New prices that a chain's stores have asked for, and their approval by the head office. */
export default area(({ goods }) => {
  goods.post('/quote/list/', (call) => {
    needHeadOffice(call)
    const { filter = '0', accountId } = call.fields
    // The state "0" is a text and so counts as true: pending quotes stay, and only those without a
    // state drop out.
    const quotes = controlsOf(call.merchant).quotes.filter(
      ({ account, is_check }) => is_check && (!accountId || String(account.id) === accountId),
    )
    const { has } = found(states.find((state) => String(state.filter) === filter))
    // Counted before the state filter, so each tab keeps its full number whichever one is open.
    const num: GoodsTab[] = states.map((state) => ({
      title: state.title,
      filter: state.filter,
      val: quotes.filter(state.has).length,
    }))
    const { data } = pageOf(quotes.filter(has), call.fields, 20)
    return { data: data.map((quote) => showQuote(call, quote)), num }
  })
  goods.post('/quote/saasAccount/', (call) => {
    needHeadOffice(call)
    const { merchant } = call
    return storesOf(merchant).map((account) => ({ id: account.id, title: storeName(merchant, account) }))
  })
  goods.post('/quote/check/', (call) => {
    needHeadOffice(call)
    const { quotes } = controlsOf(call.merchant)
    // All quotes are found before the first is reviewed. If one of them is no longer pending, the
    // call is refused and none changes.
    const chosen = goodsWith(call, call.fields.goodsId).map((each) =>
      found(
        quotes.find((quote) => quote.goods === each && quote.is_check === '0'),
        '该报价已审核',
      ),
    )
    // Any value other than "1" rejects the quotes.
    const isPassed = call.fields.check === '1'
    for (const quote of chosen) {
      reviewQuote(call.merchant, quote, isPassed)
      note(call, quote.goods, isPassed ? '审核通过' : '审核拒绝')
    }
  })
})
