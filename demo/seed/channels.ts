import { CHANNEL_NAME_MAP, CHANNEL_TUANGOU, CHANNEL_XIAOCHENGXU, CONFLICT_FREE } from '@/lib/const/channel'
import type { ChannelTab, OnlineShop, ShopCategory } from '@/types/channel'
import type { ShopDetail } from '@/types/shop'
import { bakeryShops, floristShops } from './shops'

/** An online shop as the service stores it. Replies add the names that belong to its ids. */
export interface DemoShop extends Omit<OnlineShop, 'shop_name' | 'category_name'> {
  id: number
  shop_id: number
  /** Whether the platform has the shop open now. "/channel/refresh/" copies this to `is_online`. */
  is_open: number
}

/** Sales platforms on which shops can be bound. On one of them only Quelvor's staff can bind them. */
export const offeredPlatforms: Omit<ChannelTab, 'num'>[] = Object.entries(CHANNEL_NAME_MAP)
  .filter(([tag]) => tag !== CHANNEL_TUANGOU)
  .map(([tag, name]) => ({ tag, name, type: tag === CHANNEL_XIAOCHENGXU ? 'waiter' : '' }))

/** Kinds of business. */
export const businesses: Record<string, string> = {
  dangao: '蛋糕烘焙',
  xianhua: '鲜花绿植',
  kafei: '咖啡饮品',
  kuaican: '快餐小吃',
  chaoshi: '超市便利',
}

/** The kinds of business with the numbers that sales platforms use. */
export const shopCategories: ShopCategory[] = Object.values(businesses).map((name, index) => ({
  value: index + 1,
  name,
}))

/** How online shops are unbound: 2 on the platform's page, 0 by Quelvor's staff, the others in the client. */
const releaseTypes: Record<string, number> = {
  velmora: 2,
  swiftbuy: 2,
  ridavovov: 2,
  eleme: 2,
  ebai: 2,
  weidian: 2,
  applet: 0,
}

export const onlineShop = (own: Pick<DemoShop, 'id' | 'tag' | 'name'> & Partial<DemoShop>): DemoShop => ({
  source_id: `6${own.id}`,
  source_key: 0,
  shop_id: 0,
  plat_shop_id: 0,
  category_id: 1,
  is_online: 1,
  is_open: 1,
  release_type: releaseTypes[own.tag] ?? 1,
  ...own,
})

const keys = ['velmora', 'swiftbuy', 'eleme', 'tiktok', 'daojia', 'applet', 'doudian', 'tiktoktg']

/** Online shops by platform. `rows` names the merchant's shops there, with what is special about them. */
const onlineShops = (shops: ShopDetail[], rows: Record<string, Record<number, Partial<DemoShop>>>) =>
  Object.entries(rows).flatMap(([tag, own]) =>
    shops
      .filter(({ id }) => own[id])
      .map(({ id, title }) =>
        onlineShop({ id: id * 100 + keys.indexOf(tag), tag, name: title, shop_id: id, ...own[id] }),
      ),
  )

const bakery = onlineShops(bakeryShops, {
  velmora: {
    301: {},
    302: {},
    303: {},
    304: { source_key: CONFLICT_FREE },
    305: { is_online: 0, is_open: 0 },
  },
  eleme: { 301: {}, 302: {}, 303: {} },
  // Shop 303 has opened on the platform since the service last looked.
  swiftbuy: { 301: {}, 303: { is_online: 0 } },
  tiktok: { 302: { source_id: '700101', name: '青禾烘焙·手工生日蛋糕与下午茶（武林广场地铁站负一层店）' } },
  daojia: { 304: { source_id: '364747_12852993' } },
  applet: { 301: {} },
})

/** A dozen online shops, for long lists, and some that the other merchant of the demo will try to bind. */
const florist = [
  ...onlineShops(floristShops, {
    velmora: { 311: {}, 312: {}, 313: {} },
    swiftbuy: { 311: {} },
    applet: { 311: {} },
    tiktok: { 311: { source_id: '700104' } },
    doudian: { 311: { source_id: '700104' } },
    tiktoktg: { 311: { source_id: '700104' } },
    daojia: { 311: { source_id: '364747_12852990' } },
  }),
  ...[
    '静安寺',
    '徐家汇',
    '五角场',
    '陆家嘴',
    '中山公园',
    '虹桥',
    '七宝',
    '莘庄',
    '张江',
    '世纪公园',
    '大宁',
    '真如',
  ].map((place, index) =>
    onlineShop({
      id: 31150 + index,
      tag: 'ebai',
      name: `青禾花坊鲜花速递（${place}站）`,
      shop_id: index % 5 ? 311 + (index % 2) : 0,
    }),
  ),
].map((shop) => ({ ...shop, category_id: 2 }))

/** The online shops with which each merchant begins. */
export const merchantShops: Record<string, DemoShop[]> = { 1001: bakery, 1002: florist }
