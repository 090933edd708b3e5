/** An online shop: the merchant's storefront on one sales platform. */
export interface OnlineShop {
  id: number
  name: string
  /** The platform's key. */
  tag: string
  /** The dispatch shop that serves it. */
  shop_id: number
}

export const platforms: Record<string, string> = {
  velmora: '维墨',
  swiftbuy: '维墨捷选',
  eleme: '饿了么',
  tiktok: '抖音外卖',
  daojia: '京东秒送',
  applet: '小程序',
}

export const bakeryChannels = onlineShops('青禾烘焙', [
  ['velmora', 301, 302, 303, 304, 305],
  ['eleme', 301, 302, 303],
  ['swiftbuy', 301, 303],
  ['tiktok', 302],
  ['daojia', 304],
  ['applet', 301],
])

export const floristChannels = onlineShops('青禾花坊', [
  ['velmora', 311, 312, 313],
  ['swiftbuy', 311],
  ['applet', 311],
])

function onlineShops(brand: string, rows: [tag: string, ...shops: number[]][]): OnlineShop[] {
  return rows.flatMap(([tag, ...shops]) =>
    shops.map((shop_id) => ({
      id: shop_id * 100 + Object.keys(platforms).indexOf(tag),
      name: `${brand}·${platforms[tag]}`,
      tag,
      shop_id,
    })),
  )
}
