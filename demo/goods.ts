import dayjs from 'dayjs'
import type { GoodsForm, GoodsItem, GoodsSku, QuotePower, StoreAuth, StoreRight } from '@/types/goods'
import { logos } from '@/icons/logos'
import { isSuperAdmin } from '@/utils/access'
import { toFen } from '@/utils/money'
import { withOrigin } from './files'
import { found, refuse } from './reply'
import {
  firstSku,
  newGoods,
  newSku,
  seedCatalogue,
  UNFILED,
  type DemoGoods,
  type DemoProduct,
} from './seed/goodsCatalogue'
import { shopGoods } from './seed/channelGoods'
import { seedSetUp } from './seed/goodsControls'
import type { Call } from './service'
import { onlineName } from './shops'
import { seconds, stamp } from './time'
import type { Merchant } from './world'

type Caller = Pick<Call, 'merchant' | 'account'>

export const catalogueOf = (merchant: Merchant) => merchant.part(seedCatalogue)

// Rights

const rights: StoreRight[] = [
  'power_pic',
  'power_name',
  'power_price',
  'power_act',
  'power_skus',
  'power_goods',
  'power_del',
]
const all = (flag: number): StoreAuth => Object.fromEntries(rights.map((right) => [right, flag]))

/** The rights that the head office takes from its stores, by account id: 1 stands for forbidden. */
const seedChainStop = ({ accounts }: Merchant) =>
  new Map(accounts.map(({ id, type }) => [String(id), all(Number(type) === 8 ? 1 : 0)]))
const chainStopOf = (merchant: Merchant) => merchant.part(seedChainStop)

/** The first merchant is a chain: its administrator is the head office, the other accounts are stores. */
export const isChain = ({ info }: Merchant) => info.id === '1001'
export const isHeadOffice = ({ merchant, account }: Caller) => isChain(merchant) && isSuperAdmin(account)

export function powerOf({ merchant, account }: Caller): QuotePower {
  const isSuper = isHeadOffice({ merchant, account })
  const isStore = isChain(merchant) && !isSuper
  return {
    isSuper: isSuper ? '1' : '0',
    isSuperPrice: isStore,
    isShowGroup: catalogueOf(merchant).groups.length > 0,
    isStandardProdCreated: isChain(merchant),
    ...(isStore && { chainStop: chainStopOf(merchant).get(String(account.id)) ?? all(0) }),
  }
}

/** The accounts of the head office's stores. */
export const storesOf = ({ accounts }: Merchant) => accounts.filter((account) => !isSuperAdmin(account))

export function needRight(caller: Caller, right: StoreRight) {
  if (Number(powerOf(caller).chainStop?.[right])) throw refuse('总部未开放该权限')
}

export function needHeadOffice(caller: Caller) {
  if (!isHeadOffice(caller)) throw refuse('仅总部账号可以操作')
}

// Goods

/** The goods that a call names by their ids, with commas between them. */
export function goodsWith(
  { merchant }: Pick<Call, 'merchant'>,
  ids = '',
  among = catalogueOf(merchant).goods,
) {
  if (!ids) throw refuse('请选择商品')
  return ids.split(',').map((id) =>
    found(
      among.find((each) => String(each.id) === id),
      '商品不存在',
    ),
  )
}

/** Ids of the categories in which a goods stands. */
export const categoryIds = ({ category_id }: DemoGoods) =>
  (String(category_id) || String(UNFILED.id)).split(',')

/** Shops of the group in which an account works. */
export function shopsInGroup({ merchant, account }: Caller) {
  const { groups, groupOf } = catalogueOf(merchant)
  const group = groups.find(({ id }) => id === groupOf.get(String(account.id))) ?? groups[0]
  if (!group || group.isMain) return merchant.channels
  return merchant.channels.filter(({ id, tag }) =>
    group.type === '1' ? group.tags.includes(tag) : group.channels.includes(id),
  )
}

const lowestPrice = ({ skus }: Pick<DemoGoods, 'skus'>) => {
  const prices = skus.filter(({ status }) => Number(status) === 1).map(({ price }) => Number(price))
  return (prices.length ? Math.min(...prices) : 0).toFixed(2)
}

const stockOf = ({ skus }: DemoGoods) => skus.reduce((sum, { stock }) => sum + Number(stock), 0)

/** A goods as lists show it. */
export function showGoods(call: Call, goods: DemoGoods): GoodsItem {
  const { id, name, thumb, sale_status, status, price_status, sell_out, shops, skus } = goods
  const numbers = new Map<string, number>()
  for (const shop of shopsInGroup(call))
    if (shops.has(shop.id)) numbers.set(shop.tag, (numbers.get(shop.tag) ?? 0) + 1)
  const row = {
    id,
    name,
    thumb: String(thumb),
    price: lowestPrice(goods),
    sale_status,
    status,
    price_status,
    sell_out: sell_out || skus.every(({ stock }) => stock === 0) ? 1 : 0,
    isLock: isLocked(call, goods) ? 1 : 0,
    main_goods_id: '0',
    relate_id: '',
    channelDetail: [...numbers].map(([tag, num]) => ({ icon: channelIcon(tag), num })),
  }
  return withOrigin(row, call.origin)
}

export const channelIcon = (tag: string) => `/demo/static/logo/${logos[tag]?.[0] ?? '店'}`

/** Notes what was done to a goods, for its history. */
export function note({ merchant, account }: Caller, { id }: DemoGoods, status_name: string) {
  const { log } = catalogueOf(merchant)
  const entry = { account_mobile: String(account.mobile), status_name, time: stamp(seconds()) }
  log.set(id, [entry, ...(log.get(id) ?? [])])
}

/** A SKU as it is stored. Each platform on which it has an activity price runs an activity, which can be ended by its id. */
export function storedSku(sku: GoodsSku, id: number, known: GoodsSku['act_source_id'] = {}) {
  const running = Object.entries(sku.act_price).filter(([, each]) => Number(each?.price) > 0)
  const act_source_id = Object.fromEntries(running.map(([tag]) => [tag, known[tag] ?? [`55${id}`]]))
  return { ...sku, id, act_source_id }
}

/** Adds a goods to the catalogue. Its SKUs get ids and `origin_price`, which the form for price changes begins with. */
export function addGoods(merchant: Merchant, own: Partial<DemoGoods> & Pick<GoodsForm, 'name' | 'skus'>) {
  const state = catalogueOf(merchant)
  const id = state.nextId++
  const skus = own.skus.map((sku, at) => storedSku({ ...sku, origin_price: sku.price }, firstSku(id) + at))
  const goods = newGoods({ ...own, id, skus, since: seconds() })
  state.goods.unshift(goods)
  return goods
}

/** Removes goods from the catalogue, and stores' new prices for them. Online shops keep selling the goods. */
export function removeGoods(merchant: Merchant, gone: DemoGoods[]) {
  const state = catalogueOf(merchant)
  const controls = controlsOf(merchant)
  state.goods = state.goods.filter((goods) => !gone.includes(goods))
  state.deleted.push(...gone)
  controls.quotes = controls.quotes.filter(({ goods }) => !gone.includes(goods))
  for (const products of state.products.values())
    for (const product of products) if (gone.some(({ id }) => id === product.relate_id)) product.relate_id = 0
}

// Online shops

export const shopWithId = (merchant: Merchant, id = '', among = merchant.channels) =>
  found(
    among.find((shop) => String(shop.id) === id),
    '店铺不存在',
  )

/** The name of the first category that a goods is in. If that is a subcategory, its parent's name comes before it. */
export function categoryNames(merchant: Merchant, goods: DemoGoods) {
  const [own] = categoryIds(goods)
  const names = catalogueOf(merchant).categories.flatMap((parent) => {
    const child = parent.child.find((each) => String(each.id) === own)
    return child ? [parent.name, child.name] : String(parent.id) === own ? [parent.name] : []
  })
  return names.length ? names : [UNFILED.name]
}

const productFrom = (merchant: Merchant, goods: DemoGoods, shop: number): DemoProduct => {
  const id = catalogueOf(merchant).nextProduct++
  return {
    id,
    source_id: `8${shop}${id}`,
    name: goods.name,
    thumb: String(goods.thumb),
    price: platformPrice(merchant, goods, shop),
    stock: stockOf(goods),
    sale_status: goods.sale_status,
    relate_id: goods.id,
    listed: goods.id,
    category: categoryNames(merchant, goods),
  }
}

/** What an online shop sells: goods of the catalogue, and some that only the platform knows. */
export function productsOf(merchant: Merchant, shop: number) {
  const { products, goods, firstMade } = catalogueOf(merchant)
  const known = products.get(shop)
  if (known) return known
  // The catalogue of a new merchant is empty at first, so the shop's goods are still to be imported.
  const isNew = goods.every(({ id }) => id >= firstMade)
  const ownOnly = shopGoods(merchant, shop)
    .filter(({ own }) => isNew || !own)
    .map((each) => ({
      id: each.id,
      source_id: each.source_id,
      name: each.name,
      thumb: each.thumb,
      price: (each.price / 100).toFixed(2),
      stock: 20,
      sale_status: 1,
      relate_id: 0,
      listed: 0,
      category: [isNew ? each.category : '平台自建商品'],
    }))
  const list = [
    ...goods.filter(({ shops }) => shops.has(shop)).map((each) => productFrom(merchant, each, shop)),
    ...ownOnly,
  ]
  products.set(shop, list)
  return list
}

const productIn = (merchant: Merchant, goods: DemoGoods, shop: number) =>
  productsOf(merchant, shop).find(({ relate_id }) => relate_id === goods.id)

/** Puts goods into online shops, or updates them there, as they are in the catalogue now. */
export function publish(merchant: Merchant, goods: DemoGoods[], shops: number[]) {
  for (const shop of shops) {
    for (const each of goods) {
      const fresh = productFrom(merchant, each, shop)
      const known = productIn(merchant, each, shop)
      if (known) {
        const { id, source_id, listed } = known
        Object.assign(known, fresh, { id, source_id, listed })
      } else productsOf(merchant, shop).unshift(fresh)
      each.shops.add(shop)
      each.status = '1'
    }
  }
}

/** Creates a goods in the catalogue from a product of an online shop. */
export function download(merchant: Merchant, shop: number, product: DemoProduct) {
  const { thumb, name, price, category } = product
  const state = catalogueOf(merchant)
  let place = state.categories.find((each) => each.name === category[0])
  if (!place) {
    place = { id: state.nextCategory++, name: category[0]!, child: [] }
    state.categories.push(place)
  }
  const goods = addGoods(merchant, {
    name,
    thumb,
    photos: [{ url: thumb }],
    category_id: place.id === UNFILED.id ? '' : String(place.id),
    status: '-5',
    skus: [newSku(0, '', Number(price))],
  })
  goods.shops.add(shop)
  product.relate_id = goods.id
  return goods
}

/** Imports a product into the catalogue. What several shops sell under one name becomes one goods. */
export function takeOver(merchant: Merchant, shop: number, product: DemoProduct) {
  const same = catalogueOf(merchant).goods.find(
    ({ name, shops }) => name === product.name && !shops.has(shop),
  )
  if (!same) return download(merchant, shop, product)
  same.shops.add(shop)
  product.relate_id = same.id
  return same
}

/** Changes something in all online shops that sell a goods. */
function changeProducts(
  merchant: Merchant,
  goods: DemoGoods,
  change: (shop: number) => Partial<DemoProduct>,
) {
  for (const shop of goods.shops) {
    const product = productIn(merchant, goods, shop)
    if (product) Object.assign(product, change(shop))
  }
}

/** Renames a goods everywhere: like a new price, a new name holds in all online shops at once. */
export function rename(merchant: Merchant, goods: DemoGoods, name: string) {
  goods.name = name
  changeProducts(merchant, goods, () => ({ name }))
}

export function setShelf(merchant: Merchant, goods: DemoGoods, sale_status: number) {
  goods.sale_status = sale_status
  changeProducts(merchant, goods, () => ({ sale_status }))
}

/** Sets a SKU's stock, in the online shops too. */
export function setStock(
  merchant: Merchant,
  goods: DemoGoods,
  sku: DemoGoods['skus'][number],
  stock: DemoGoods['skus'][number]['stock'],
) {
  sku.stock = stock
  changeProducts(merchant, goods, () => ({ stock: stockOf(goods) }))
}

export const showProduct = (call: Call, product: DemoProduct) => {
  const { category: _category, listed: _listed, ...row } = product
  return withOrigin({ ...row, relate_id: row.relate_id || '' }, call.origin)
}

export const showShop = (merchant: Merchant, shop: Merchant['channels'][number]) => ({
  id: shop.id,
  name: onlineName(merchant, shop),
  original_tag: shop.tag,
})

// Prices

/** New prices that a store has asked for and that the head office must approve. */
export interface DemoQuote {
  goods: DemoGoods
  account: Call['account']
  /** Yuan, by SKU id. */
  prices: Map<number, string>
  /** Prices of the cheapest SKU in single online shops: yuan by shop id. They change none in the catalogue. */
  shops: Map<number, string>
  /** "0": waits for approval; "1": approved; "2": refused; empty: the store keeps it back for now. */
  is_check: string
}

export interface DemoRule {
  id: number
  tags: string[]
  channel_ids: string[]
  category_ids: string[]
  goods_ids: string[]
  from_price?: string
  to_price?: string
  rate?: string
  price?: string
}

export interface DemoExemption {
  id: number
  account_id: string
  oper_account_name: string
  update_date: string
}

export interface DemoLock {
  id: number
  account_ids: string[]
  category_ids: string[]
  goods_ids: string[]
  channel_ids: string[]
  start_time: string
  end_time: string
}

/** How a chain's head office controls the prices of its stores. */
function seedControls(merchant: Merchant) {
  const stores = storesOf(merchant)
  const { goods: all, categories } = catalogueOf(merchant)
  const goods = isChain(merchant) ? all.filter((_, at) => at % 50 === 49) : []
  const festive = categories.find(({ name }) => name === '节日礼盒')
  const { rules, locks, exempt } = seedSetUp(
    isChain(merchant) ? all.filter(({ category_id }) => category_id === String(festive?.id)) : [],
  )
  return {
    /** 1: new prices of stores wait for the head office's approval. */
    is_open: 1,
    /** Accounts whose new prices need no approval. */
    exempt,
    quotes: goods.slice(0, 26).map((each, at): DemoQuote => {
      const account = stores[at % stores.length]!
      each.price_status = at < 23 ? '1' : '3'
      note({ merchant, account }, each, '提交审核')
      return {
        goods: each,
        account,
        prices: new Map(each.skus.map(({ id, price }) => [id, (Number(price) + 2).toFixed(2)])),
        shops: new Map(),
        is_check: at < 23 ? '0' : '2',
      }
    }),
    rules,
    /** The last digit of prices. 0: stays; 1: becomes 9; 2: becomes 0; 3: is rounded up. */
    cents: 0,
    locks,
    nextId: 10,
  }
}
export const controlsOf = (merchant: Merchant) => merchant.part(seedControls)

/** Whether a price rule or lock applies to `id`. If no `ids` were chosen for it, it applies to everything. */
export const holds = (ids: string[], id: unknown) => !ids.length || ids.includes(String(id))
export const isIn = (ids: string[], goods: DemoGoods) =>
  !ids.length || categoryIds(goods).some((id) => ids.includes(id))

/** Whether the head office has locked a goods for this account. */
export function isLocked({ merchant, account }: Caller, goods: DemoGoods) {
  if (!isChain(merchant)) return false
  const today = stamp(seconds()).slice(0, 10)
  return controlsOf(merchant).locks.some(
    (lock) =>
      lock.account_ids.includes(String(account.id)) &&
      isIn(lock.category_ids, goods) &&
      holds(lock.goods_ids, goods.id) &&
      (!lock.start_time || lock.start_time <= today) &&
      (!lock.end_time || lock.end_time >= today),
  )
}

/** Locks a goods for an account, without an end date. */
export const lockGoods = (merchant: Merchant, accountId: string, { id }: Pick<GoodsItem, 'id'>) =>
  controlsOf(merchant).locks.push({
    id: 99,
    account_ids: [accountId],
    category_ids: [],
    goods_ids: [String(id)],
    channel_ids: [],
    start_time: '',
    end_time: '',
  })

export function needUnlocked(caller: Caller, goods: DemoGoods) {
  if (isLocked(caller, goods)) throw refuse(`“${goods.name}”已被总部锁定`)
}

/** For tasks: the goods may have been deleted before the task got to it. */
export function needPresent({ merchant }: Pick<Call, 'merchant'>, goods: DemoGoods) {
  if (!catalogueOf(merchant).goods.includes(goods)) throw refuse(`“${goods.name}”已删除`)
}

function treatCents(yuan: number, cents: number) {
  const fen = toFen(yuan)
  const jiao = Math.floor(fen / 10) * 10
  const treated = [fen, jiao + 9, jiao, Math.ceil(fen / 10) * 10][cents] ?? fen
  return (treated / 100).toFixed(2)
}

/** What a goods costs in an online shop: the head office's price rules can raise it there. */
function platformPrice(merchant: Merchant, goods: DemoGoods, shop: number) {
  const price = Number(lowestPrice(goods))
  if (!isChain(merchant)) return price.toFixed(2)
  const { rules, cents } = controlsOf(merchant)
  const tag = merchant.channels.find(({ id }) => id === shop)?.tag
  const rule = rules.find(
    ({ tags, channel_ids, category_ids, goods_ids, from_price, to_price }) =>
      holds(tags, tag) &&
      holds(channel_ids, shop) &&
      isIn(category_ids, goods) &&
      holds(goods_ids, goods.id) &&
      price >= Number(from_price || 0) &&
      price <= Number(to_price || Infinity),
  )
  return treatCents(price * (1 + Number(rule?.rate || 0) / 100) + Number(rule?.price || 0), cents)
}

/** Changes the price rules, and the prices that follow from them. Other prices stay: a shop can have one of its own. */
export function reprice(merchant: Merchant, change: () => void) {
  const prices = catalogueOf(merchant).goods.flatMap((goods) =>
    [...goods.shops].map((shop) => ({ goods, shop, former: platformPrice(merchant, goods, shop) })),
  )
  change()
  for (const { goods, shop, former } of prices) {
    const price = platformPrice(merchant, goods, shop)
    const product = price === former ? undefined : productIn(merchant, goods, shop)
    if (product) product.price = price
  }
}

/** What a SKU has cost at the end of each of the last days, with the days. The first prices of seeded goods are made up. */
export function priceTrend(merchant: Merchant, skuId: number) {
  const { goods, formerPrices } = catalogueOf(merchant)
  const own = found(
    goods.find(({ skus }) => skus.some(({ id }) => id === skuId)),
    '规格不存在',
  )
  const { price } = own.skus.find(({ id }) => id === skuId)!
  const former = formerPrices.get(skuId) ?? []
  const ends = Array.from({ length: 14 }, (_, at) =>
    dayjs()
      .subtract(13 - at, 'day')
      .endOf('day')
      .unix(),
  )
  const rows = ends.map((end, at) => {
    const known = Number(former.find(({ until }) => until > end)?.price ?? price)
    const extra = own.since || at > 7 ? 0 : ((skuId + (at >> 2)) % 3) * 2
    return { end, day: stamp(end).slice(5, 10), price: known + extra }
  })
  const shown = rows.filter(({ end }) => end >= (own.since ?? 0))
  return [shown.map((row) => row.price), shown.map(({ day }) => day)]
}

/** What a SKU costs in an online shop, in fen. Lists of products only have the price of the cheapest. */
export const onlinePrice = (goods: DemoGoods, product: Pick<DemoProduct, 'price'>, { price }: GoodsSku) =>
  toFen(product.price) + toFen(price) - toFen(lowestPrice(goods))

/** What a goods costs in an online shop at present. */
export const priceIn = (merchant: Merchant, goods: DemoGoods, shop: number) =>
  productIn(merchant, goods, shop)?.price ?? platformPrice(merchant, goods, shop)

function setPrices(merchant: Merchant, goods: DemoGoods, prices: Map<number, string>) {
  const { formerPrices } = catalogueOf(merchant)
  const lowest = lowestPrice(goods)
  for (const sku of goods.skus) {
    const price = prices.get(sku.id)
    if (!price) continue
    const former = { price: sku.price, until: seconds() }
    formerPrices.set(sku.id, [...(formerPrices.get(sku.id) ?? []), former])
    Object.assign(sku, { price, origin_price: price })
  }
  // Online shops have the price of the cheapest SKU. If that stays, so does a price of a shop's own.
  if (lowestPrice(goods) === lowest) return
  changeProducts(merchant, goods, (shop) => ({ price: platformPrice(merchant, goods, shop) }))
}

/** Changes a goods' prices at once, or sends a store's new prices to the head office for approval. */
export function askForPrices(caller: Caller, goods: DemoGoods, prices: Map<number, string>) {
  const { merchant, account } = caller
  needUnlocked(caller, goods)
  needRight(caller, 'power_price')
  for (const price of prices.values()) if (!(Number(price) > 0)) throw refuse('请填写正确的价格')
  note(caller, goods, '改价')
  if (!mustAsk(caller)) return setPrices(merchant, goods, prices)
  handToOffice(merchant, { goods, account, prices, shops: new Map(), is_check: '0' })
}

/** Sends new prices to the head office, with those for the same goods that it hasn't answered yet. */
function handToOffice(merchant: Merchant, quote: DemoQuote) {
  const { quotes } = controlsOf(merchant)
  const { goods, prices, shops } = quote
  const former = openQuote(merchant, goods)
  if (former) quotes.splice(quotes.indexOf(former), 1)
  if (former && former.is_check !== '2') {
    // The sheet for new prices sends those of all SKUs. Only what was asked for belongs on the quote's card.
    const isOld = (id: number, price: string) =>
      !former.prices.has(id) && goods.skus.some((sku) => sku.id === id && Number(sku.price) === Number(price))
    quote.prices = new Map([...former.prices, ...[...prices].filter(([id, price]) => !isOld(id, price))])
    // A new price of the cheapest SKU is one for all online shops.
    const skus = goods.skus.map((sku) => ({ ...sku, price: prices.get(sku.id) ?? sku.price }))
    if (lowestPrice({ skus }) === lowestPrice(goods)) quote.shops = new Map([...former.shops, ...shops])
  }
  quotes.unshift(quote)
  goods.price_status = '1'
}

/** The newest request for a goods, unless it was approved. */
const openQuote = (merchant: Merchant, goods: DemoGoods) =>
  controlsOf(merchant).quotes.find((each) => each.goods === goods && each.is_check !== '1')

/** Sends a store's prices to the head office, after the store kept them back or they were refused. */
export function handIn(caller: Caller, goods: DemoGoods) {
  const quote = openQuote(caller.merchant, goods)
  if (!quote) return
  quote.is_check = '0'
  goods.price_status = '1'
  note(caller, goods, '提交审核')
}

/** A store will hand in its prices later. Until then the head office doesn't see new ones. */
export function keepBack({ merchant }: Caller, goods: DemoGoods) {
  const quote = openQuote(merchant, goods)
  if (!quote) return
  if (quote.is_check === '0') quote.is_check = ''
  goods.price_status = '4'
}

/**
 * A goods' SKUs as an account may change their prices: to a store, `origin_price` is the price that it has asked for,
 * so that a change of another SKU doesn't withdraw it.
 */
export function skusFor(caller: Caller, goods: DemoGoods) {
  const quote = mustAsk(caller) ? openQuote(caller.merchant, goods) : undefined
  const asked = quote?.is_check === '2' ? undefined : quote?.prices
  return goods.skus.map((sku) => ({ ...sku, origin_price: asked?.get(sku.id) ?? sku.origin_price }))
}

/** A store asks for a new price in one online shop. A price that waits for approval can't be changed. */
export function askForShopPrice(caller: Caller, goods: DemoGoods, shop: number, price: string) {
  const { merchant, account } = caller
  const waiting = openQuote(merchant, goods)
  if (waiting?.is_check !== '0') {
    note(caller, goods, '改价')
    const shops = new Map([[shop, price]])
    return handToOffice(merchant, { goods, account, prices: new Map(), shops, is_check: '0' })
  }
  if (waiting.account !== account || !waiting.shops.size || waiting.shops.has(shop))
    throw refuse(`“${goods.name}”的价格正在审核`)
  waiting.shops.set(shop, price)
}

export function mustAsk({ merchant, account }: Caller) {
  if (!isChain(merchant) || isSuperAdmin(account)) return false
  const { is_open, exempt } = controlsOf(merchant)
  return !!is_open && !exempt.some(({ account_id }) => account_id === String(account.id))
}

/** The head office approves a store's new prices, or refuses them. */
export function reviewQuote(merchant: Merchant, quote: DemoQuote, isPassed: boolean) {
  const { goods, prices, shops } = quote
  quote.is_check = isPassed ? '1' : '2'
  goods.price_status = isPassed ? '' : '3'
  if (!isPassed) return
  setPrices(merchant, goods, prices)
  changeProducts(merchant, goods, (shop) => (shops.has(shop) ? { price: shops.get(shop) } : {}))
}
