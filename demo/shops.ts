import { CHANNEL_NAME_MAP } from '@/lib/const/channel'
import type { OnlineShop } from '@/types/channel'
import type { ShopDetail } from '@/types/shop'
import { releaseProvider } from './logisticBinding'
import { found, refuse } from './reply'
import { accessShops, seesAll } from './rights'
import { shopCategories, type DemoShop } from './seed/channels'
import { currentDelivery, everyOrder, UNDERWAY, WAITING, wholeOf, type DemoOrder } from './orders'
import { seedWallets } from './seed/logistics'
import { seedSignUp } from './seed/merchants'
import { cities, distance, places, position, type Position } from './seed/places'
import type { Fields } from './service'
import { accountsOf } from './wallets'
import type { Merchant, Session, World } from './world'

/** The online shops of a staff member. Those without a fixed shop are for staff who see all shops. */
export function ownOnlineShops({ merchant, account }: Pick<Session, 'merchant' | 'account'>) {
  const own = accessShops(merchant, account).map(({ id }) => id)
  return merchant.channels.filter(({ shop_id }) => seesAll(merchant, account) || own.includes(shop_id))
}

export const shopWith = ({ shops }: Merchant, id?: string | number, missing = '门店不存在') =>
  found(
    shops.find((shop) => String(shop.id) === String(id)),
    missing,
  )

/** An online shop's name with its platform. If it is called like its shop, the shop's short name is taken. */
export const onlineName = ({ shops }: Merchant, { shop_id, tag, name }: DemoShop) =>
  `${shops.find(({ id, title }) => id === shop_id && title === name)?.title_simple ?? name}·${CHANNEL_NAME_MAP[tag]}`

const seedUnbound = (): DemoShop[] => []
/** Online shops that were unbound: running tasks may still name them. */
export const unboundOf = (merchant: Merchant) => merchant.part(seedUnbound)

/** An online shop as the client gets it. */
export function showOnlineShop({ shops }: Merchant, { is_open: _open, ...shop }: DemoShop): OnlineShop {
  return {
    ...shop,
    shop_name: shop.shop_id ? (shops.find(({ id }) => id === shop.shop_id)?.title ?? '') : '自动分单',
    category_name: shopCategories.find(({ value }) => value === shop.category_id)?.name ?? '',
  }
}

/** How far a merchant has been set up: 0 stands for an open step. When a step is done, a push tells the phones. */
export const setUpOf = (merchant: Merchant) => ({
  shop: merchant.shops.length,
  channel: merchant.channels.length || Number(merchant.part(seedSignUp).isChannelLater),
  logistic: merchant.part(seedWallets).providers.length,
})

const positionOf = (fields: Fields): Position => {
  const [lng, lat] = [Number(fields.gcj02_longitude), Number(fields.gcj02_latitude)]
  if (fields.use_gcj02 === '1') return position(lng, lat)
  const [longitude, latitude] = [Number(fields.longitude), Number(fields.latitude)]
  return { longitude, latitude, gcj02_longitude: longitude - 0.0065, gcj02_latitude: latitude - 0.006 }
}

/** The code of the city in which a point lies. */
export function cityAt(point: Position) {
  const [nearest] = places.toSorted((a, b) => distance(a, point) - distance(b, point))
  return Object.values(cities).find(({ name }) => name === nearest!.city)!.code
}

/** Reads the form of a shop, or refuses it. */
export function shopOf(fields: Fields): Omit<ShopDetail, 'id'> {
  const { title = '', mobile = '', city = '', address = '', address_detail = '' } = fields
  if (!title.trim()) throw refuse('请输入门店名称')
  const place = positionOf(fields)
  if (!address || !(place.longitude > 1) || !(place.latitude > 1)) throw refuse('请选择门店地址')
  return {
    title,
    // "青禾烘焙（武林店）" is "武林店" for short.
    title_simple: /（(.+)）$/.exec(title)?.[1] ?? title,
    mobile,
    city: city || cityAt(place),
    address,
    address_detail,
    use_gcj02: fields.use_gcj02 === '1' ? 1 : 0,
    ...place,
  }
}

export function createShop(world: World, merchant: Merchant, fields: Fields) {
  const shop: ShopDetail = { ...shopOf(fields), id: world.nextPlaceId++ }
  const count = merchant.shops.push(shop)
  if (count === 1) merchant.push({ type: 'update_menu' })
  return shop
}

const ordersOf = (merchant: Merchant, { id }: ShopDetail) =>
  everyOrder(merchant).filter(({ shop_id }) => shop_id === id)

/** Orders leave from this shop now. The way of those that have already left stays, as riders' reports count it. */
function sendFrom(merchant: Merchant, shop: ShopDetail, orders: DemoOrder[]) {
  for (const order of orders) {
    order.shop_id = shop.id
    const { status = WAITING } = currentDelivery(wholeOf(merchant, order)) ?? {}
    if (!order.is_picker && status < UNDERWAY) order.delivery_distance = distance(shop, order as Position)
  }
}

/** Changes a shop. The form has no field for the short name, so the shop keeps its own until it is renamed. */
export function changeShop(merchant: Merchant, shop: ShopDetail, fields: Fields) {
  const { title_simple, ...own } = shopOf(fields)
  if (own.title !== shop.title) shop.title_simple = title_simple
  Object.assign(shop, own)
  sendFrom(merchant, shop, ordersOf(merchant, shop))
  // The phones read the orders again: these name their shop, and how far it is.
  merchant.push({ type: 'notify', event: 'edit', msg: '' })
}

/** Deletes a shop. Its orders go to the shop that is nearest to it, with the couriers who were called for them. */
export function removeShop(merchant: Merchant, shop: ShopDetail) {
  const others = merchant.shops.filter((each) => each !== shop)
  const [nearest] = others.toSorted((a, b) => distance(a, shop) - distance(b, shop))
  const orders = ordersOf(merchant, shop)
  const channels = merchant.channels.filter((channel) => channel.shop_id === shop.id)
  if (!nearest && merchant.orders.length + merchant.channels.length) {
    throw refuse('还有订单或线上店铺，请先添加其他门店')
  }
  if (nearest) sendFrom(merchant, nearest, orders)
  for (const channel of channels) channel.shop_id = 0
  for (const account of accountsOf(merchant, shop.id)) releaseProvider(merchant, account)
  merchant.shops = others
  // The phones read again which shops they have, and the orders that went to another one.
  merchant.push({ type: 'update_account' })
  merchant.push({ type: 'notify', event: 'edit', msg: '' })
  if (!others.length) merchant.push({ type: 'update_menu' })
}
