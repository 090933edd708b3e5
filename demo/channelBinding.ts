import {
  CHANNEL_DAOJIA,
  CHANNEL_DOUDIAN,
  CHANNEL_ELEME,
  CHANNEL_TIKTOK,
  CHANNEL_TIKTOKTG,
  CONFLICT_FREE,
} from '@/lib/const/channel'
import type { PlatformShop } from '@/types/channel'
import { sortingOf } from './channelGoods'
import { printingOf } from './printers'
import { found, refuse } from './reply'
import { newShops, sharedShops } from './seed/accountShops'
import { businesses, merchantShops, onlineShop, type DemoShop } from './seed/channels'
import { shopGoods } from './seed/channelGoods'
import type { Call } from './service'
import { tellOfSettings } from './setting'
import { unboundOf } from './shops'
import type { Merchant, Session, World } from './world'

/** A binding page of a sales platform or courier company. Its address has a ticket, so no login is needed. */
export interface BindingPage {
  session: Session
  merchant: Merchant
  /** The tag of the sales platform or courier company. */
  tag: string
  /** The service's number for the way to bind the shop. */
  way: string
  /** The shop's number on the platform, if the client has sent it. */
  source_id?: string
  /** The merchant's shop, if the page is that of a courier company. */
  shop_id?: number
  /** The online shop to unbind. */
  shop?: DemoShop
  /** The merchant's first answer: the shop's name, and what was chosen. Later answers change nothing. */
  done?: { name: string; answer: string }
}

/** Creates a binding page and returns its address. */
export function openBindingPage(
  world: World,
  { session, merchant, origin }: Call,
  page: Pick<BindingPage, 'tag'> & Partial<BindingPage>,
) {
  const ticket = crypto.randomUUID()
  world.bindingPages.set(ticket, { way: '', ...page, session, merchant })
  return `${origin}/demo/site/bind/?ticket=${ticket}`
}

/** Who has bound the shop that the merchant finds under this number on a sales platform. */
export function holderOf({ merchants }: World, asking: Merchant, tag: string, source_id: string) {
  for (const merchant of sharedShops.includes(source_id) ? merchants : [asking]) {
    const shop = merchant.channels.find((each) => each.tag === tag && each.source_id === source_id)
    if (shop) return { merchant, shop }
  }
}

/** The shops that the merchant has had on a platform from the start. They exist there, bound or not. */
const firstShops = ({ info }: Merchant, platform: string) =>
  (merchantShops[String(info.id)] ?? []).filter(({ tag }) => tag === platform)

/** The merchant's shops on a platform, bound or not. */
export function platformShops(merchant: Merchant, tag: string): PlatformShop[] {
  return [
    ...firstShops(merchant, tag).map((shop) => ({ name: shop.name, value: shop.source_id })),
    ...newShops(merchant.name),
  ]
}

/** Ways to bind a shop whose orders another system takes as well. */
const besideOthers = ['16', '272']

/** Binds an online shop: from now on its orders come in. */
export function bindShop(
  world: World,
  merchant: Merchant,
  { way = '', ...own }: Pick<DemoShop, 'tag' | 'name'> & Partial<DemoShop> & { way?: string },
) {
  if (own.source_id && holderOf(world, merchant, own.tag, own.source_id)) throw refuse('该门店ID已授权')
  const former = firstShops(merchant, own.tag).find(({ source_id }) => source_id === own.source_id)
  const shop = onlineShop({
    shop_id: former?.shop_id ?? 0,
    category_id: Object.keys(businesses).indexOf(merchant.info.category ?? '') + 1,
    source_key: besideOthers.includes(way) ? CONFLICT_FREE : 0,
    ...own,
    id: world.nextShopId++,
  })
  const count = merchant.channels.push(shop)
  if (count === 1) merchant.push({ type: 'update_menu' })
  // From now on the client also asks the second back end, which has the orders of 饿了么.
  if (own.tag === CHANNEL_ELEME && !Number(merchant.setting.is_eleme)) {
    merchant.setting.is_eleme = 1
    tellOfSettings(merchant)
  }
  const goods = shopGoods(merchant, shop.id).map((each) => ({ ...each, zone: 0, plan: 0 }))
  sortingOf(merchant).shops.set(shop.id, goods)
  return shop
}

/** Unbinds an online shop. Its orders stay, but no new ones come. */
export function unbindShop(merchant: Merchant, shop: DemoShop) {
  merchant.channels = merchant.channels.filter((each) => each !== shop)
  unboundOf(merchant).push(shop)
  sortingOf(merchant).shops.delete(shop.id)
  for (const { goods } of printingOf(merchant).labels) {
    if (goods?.goods) goods.goods = goods.goods.filter((links) => !(shop.id in links))
  }
}

/** Platforms whose shops can change merchants in the client. For others the platform's own page decides. */
const movable = [CHANNEL_TIKTOK, CHANNEL_DOUDIAN, CHANNEL_TIKTOKTG, CHANNEL_DAOJIA]

/** Takes an online shop from the merchant that has bound it, and gives it to this one. */
export function moveShop(world: World, merchant: Merchant, tag = '', source_id = '') {
  if (!movable.includes(tag)) throw refuse('该平台不支持更改授权')
  const { merchant: former, shop } = found(holderOf(world, merchant, tag, source_id), '该门店还没有授权')
  if (former === merchant) return
  unbindShop(former, shop)
  bindShop(world, merchant, { tag, source_id, name: shop.name })
}
