/*
 * Lists, edits, binds and unbinds a merchant's online shops. A shop is bound in one of three ways:
 * by form for the platform "other", by picking it from a platform account, or through a binding
 * page that `openBindingPage` opens and "/channel/doAuth/" later fills with the shop's number.
 * `holderOf` tells whether a number is already bound, so the source ids built here must have the
 * form that is stored. Nearly all calls are wrapped in `managing`, which checks the caller's right
 * first.
 */
import type { ChannelAuthInfo, ChannelExist, ChannelTab } from '@/types/channel'
import {
  bindShop,
  holderOf,
  moveShop,
  openBindingPage,
  platformShops,
  unbindShop,
  type BindingPage,
} from '../channelBinding'
import { moveChats } from '../chats'
import { found, pageOf, refuse } from '../reply'
import { needAccess } from '../rights'
import { accountShops, daojiaMerchant, daojiaNewcomer, daojiaShops } from '../seed/accountShops'
import { channelAuth } from '../seed/channelAuth'
import { offeredPlatforms, shopCategories } from '../seed/channels'
import { area, type Call, type Fields } from '../service'
import { onlineName, showOnlineShop } from '../shops'
import type { Merchant } from '../world'

/**
 * Searches only this merchant's shops, and compares ids as text because form fields are strings.
 */
const shopOf = ({ channels }: Merchant, id = '') =>
  found(
    channels.find((shop) => String(shop.id) === id),
    '店铺不存在',
  )

/** Checks the form of an online shop, and returns the settings that staff change with it. */
function settingsOf({ fields, merchant }: Call) {
  const { shop_id, plat_shop_id, category_id = '1' } = fields
  const name = fields.name?.trim()
  if (!name) throw refuse('请输入店铺名称')
  // An absent or unreadable id becomes 0, which stands for no linked shop and skips the check
  // below.
  const [shop, origin, category] = [shop_id, plat_shop_id, category_id].map((id) => Number(id) || 0)
  for (const id of [shop, origin]) {
    if (id && !merchant.shops.some((each) => each.id === id)) throw refuse('关联门店不存在')
  }
  if (!shopCategories.some(({ value }) => value === category)) throw refuse('店铺类型不存在')
  // Only these four fields are returned, so an edit that assigns them can't change a shop's `tag`
  // or `source_id`.
  return { name, shop_id: shop!, plat_shop_id: origin!, category_id: category! }
}

/**
 * Every call that takes a platform from the client and looks it up here accepts only those on
 * offer.
 */
const platformOf = (tag = '') =>
  found(
    offeredPlatforms.find((platform) => platform.tag === tag),
    '暂不支持该平台',
  )

const accountWith = ({ name }: Merchant, id = '') =>
  found(accountShops(name)[id], '账户不存在或未授权，请核对账户ID')

/** Finds a shop by its number in an account of a sales platform. */
function accountShop(merchant: Merchant, { account_id, shop_id }: Fields) {
  // The account is looked up first, so a wrong account and a wrong shop number get different
  // messages.
  const shops = accountWith(merchant, account_id)
  return found(
    shops.find(({ value }) => value === shop_id),
    '该账户下没有此门店，请核对门店ID',
  )
}
/** Finds a shop of JD Daojia, where the merchant's number and the shop's number together name it. */
function daojiaShop({ name }: Merchant, { source_id, source_shop_id }: Fields) {
  // The merchant's number is checked before the shop's, so each mistake has its own message.
  if (source_id !== daojiaMerchant) throw refuse('商家编号不存在，请核对后重试')
  return found(
    daojiaShops(name).find(({ value }) => value === source_shop_id),
    '该商家没有此门店，请核对门店编号',
  )
}

/** The merchant's online shops, and all that binds and unbinds them. */
export default area(({ main }, world) => {
  /** Only for staff with the right to manage online shops. */
  const managing = (answer: (call: Call) => unknown) => (call: Call) => {
    // Runs before the handler, so a caller without right 13 changes nothing.
    needAccess(call.account, 13)
    return answer(call)
  }

  // Not wrapped in `managing`: right 13 isn't needed to read the names.
  main.get('/channel/nameList/', ({ merchant }) =>
    merchant.channels.map((channel) => ({
      value: channel.id,
      name: onlineName(merchant, channel),
      tag: channel.tag,
    })),
  )

  main.post(
    '/channel/getChannelTabs/',
    managing(({ merchant }) =>
      offeredPlatforms.map((platform): ChannelTab => ({
        ...platform,
        num: merchant.channels.filter(({ tag }) => tag === platform.tag).length,
      })),
    ),
  )
  main.post(
    '/channel/getChannelList/',
    managing(({ fields, merchant }) => {
      const { tag, keyword = '' } = fields
      // Without a `tag` all platforms match, and the empty default keyword is part of every name.
      const shops = merchant.channels.filter(
        (shop) => (!tag || shop.tag === tag) && shop.name.includes(keyword),
      )
      // Newest first: users mostly look for the shop that they have just bound.
      const { data, ...page } = pageOf(shops.toReversed(), fields)
      // Only the shops on the requested page are converted; the other fields of the page pass
      // through unchanged.
      return { ...page, data: data.map((shop) => showOnlineShop(merchant, shop)) }
    }),
  )
  main.get(
    '/channel/config/',
    managing(() => ({
      list: Object.fromEntries(offeredPlatforms.map(({ tag, name }) => [tag, { name }])),
      group: [],
      category: shopCategories,
    })),
  )
  main.get(
    '/channel/detail/',
    // Like the real service, sends the empty record `release` as an empty list.
    managing(({ fields, merchant }) => ({
      ...showOnlineShop(merchant, shopOf(merchant, fields.id)),
      release: [],
    })),
  )
  main.post(
    '/channel/refresh/',
    managing(({ fields, merchant }) => {
      const shop = shopOf(merchant, fields.id)
      // After a refresh a shop is online exactly if it is open.
      shop.is_online = shop.is_open
      return { is_online: shop.is_online }
    }),
  )

  main.post(
    '/channel/submit/',
    managing((call) => {
      const { fields, merchant } = call
      if (fields.id) {
        const shop = shopOf(merchant, fields.id)
        Object.assign(shop, settingsOf(call))
        // Comes after the assignment, so that `moveChats` gets the shop with its new `shop_id`.
        moveChats(merchant, shop)
        return {}
      }
      // Only shops of "other" can be created from a form; the other platforms are bound by the
      // calls further down.
      if (fields.channel !== 'other') throw refuse('该平台的店铺需要授权绑定')
      return { id: bindShop(world, merchant, { ...settingsOf(call), tag: 'other', source_id: '' }).id }
    }),
  )
  main.post(
    '/channel/delete/',
    managing(({ fields, merchant }) => {
      const shop = shopOf(merchant, fields.id)
      // `release_type` decides where a shop is unbound: 1 here, 2 on the platform's page, which
      // "/channel/release/" opens. Each call refuses the other's shops.
      if (shop.release_type !== 1) throw refuse('该店铺不能直接解绑')
      unbindShop(merchant, shop)
    }),
  )
  main.post(
    '/channel/release/',
    managing((call) => {
      const shop = shopOf(call.merchant, call.fields.id)
      if (shop.release_type !== 2) throw refuse('该店铺不在平台解绑')
      // The page carries the shop, which is how "/channel/doAuth/" tells it from a page opened to
      // bind a new one.
      return { url: openBindingPage(world, call, { tag: shop.tag, shop }) }
    }),
  )

  main.post(
    '/channel/authInfo/',
    managing((call): ChannelAuthInfo | [] => {
      const { tag, name, type } = platformOf(call.fields.tag)
      // Only Quelvor's own staff can bind shops of such a platform: the client needs no binding details.
      if (type === 'waiter') return []
      // The three flags are taken out and turned into links; what remains in `info` is sent as it
      // is, and its `title`, if any, wins over the default. A platform without an entry gets no
      // links, as spreading undefined adds nothing.
      const { hasPage, hasMarket, help, ...info } = channelAuth[tag] ?? {}
      const site = `${call.origin}/demo/site`
      return {
        name,
        tag,
        title: `绑定${name}店铺，自动同步订单到沃岚`,
        ...info,
        ...(hasPage && { url: openBindingPage(world, call, { tag }) }),
        ...(hasMarket && { extraUrl: `${site}/market/` }),
        ...(help && { helpUrl: site + help }),
      }
    }),
  )
  main.get(
    '/channel/relate/',
    managing((call) => {
      const { tag } = platformOf(call.fields.channel)
      const url = openBindingPage(world, call, { tag, way: call.fields.page })
      // The market page has the same address as the binding page but for this one segment.
      if (tag === 'ebai') return { url, extraUrl: url.replace('/bind/', '/market/') }
      if (tag !== 'weimob') return { url }
      const types = ['微商城', '智慧零售', '微盟外卖']
      // Each shop type gets a binding page of its own, besides the one in `url`.
      return { url, shop_type: types.map((name) => ({ name, url: openBindingPage(world, call, { tag }) })) }
    }),
  )

  // The client sends the shop's number while it opens the platform's page, which then offers only this shop.
  main.get(
    '/channel/doAuth/',
    managing(({ fields, session, merchant }) => {
      const { channel = '', source_id, source_key = '' } = fields
      if (!source_id) throw refuse('请输入门店ID')
      // Matches pages of this login and platform that were opened to bind, not to release.
      // `findLast` takes the newest, because a Map keeps the order of insertion.
      const isIt = (page: BindingPage) => page.session === session && page.tag === channel && !page.shop
      const page = found([...world.bindingPages.values()].findLast(isIt), '授权页面已失效，请重新绑定')
      // The page gets the number before the two checks below, so it holds it even if they refuse.
      Object.assign(page, { source_id, way: source_key })
      if (!platformShops(merchant, channel).some(({ value }) => value === source_id)) {
        throw refuse('门店ID不存在，请核对后重试')
      }
      if (holderOf(world, merchant, channel, source_id)) throw refuse('该门店ID已授权')
    }),
  )
  main.get(
    '/channel/checkChannelExist/',
    managing(({ fields, merchant }): ChannelExist => {
      // Only reports a shop that is already bound, where "/channel/doAuth/" refuses it.
      const holder = holderOf(world, merchant, fields.channel ?? '', fields.source_id ?? '')
      if (!holder) return { status: 0 }
      return { status: 1, channel: { merchant_id: holder.merchant.info.id ?? 0, name: holder.shop.name } }
    }),
  )

  main.post(
    '/channel/getPlatShopList/',
    managing(({ fields, merchant }) => accountWith(merchant, fields.source_id)),
  )
  main.get(
    '/channel/doAuthTikTok/',
    managing(({ fields, merchant }) => {
      // Either field may name the platform; `channel_tag` wins if both are sent.
      const { tag } = platformOf(fields.channel_tag ?? fields.channel)
      // Takes the name from the platform: the name that the client sends can be that of another shop.
      const { name, value } = accountShop(merchant, fields)
      bindShop(world, merchant, { tag, name, source_id: String(value) })
    }),
  )
  main.any(
    '/channel/doUpdateAuth/',
    managing(({ fields, merchant }) => moveShop(world, merchant, fields.channel, fields.source_id)),
  )

  main.get(
    '/channel/checkDaoJiaAuth/',
    managing((call) => {
      const { source_id, source_shop_id } = call.fields
      // Merchant 364747 and shop 12852991 give "364747_12852991". "/channel/doAuthDaojia/" stores
      // the same form; if the two differed, `holderOf` wouldn't find a bound shop.
      const source = `${source_id}_${source_shop_id}`
      // For this merchant number the shop isn't looked up here: code 1 sends the user to a binding
      // page that already holds the shop's number. Of the other codes, 2 means free to bind, 3
      // closed, and 4 held already, which asks for confirmation.
      if (source_id === daojiaNewcomer) {
        return { code: 1, url: openBindingPage(world, call, { tag: 'daojia', source_id: source_shop_id }) }
      }
      const shop = daojiaShop(call.merchant, call.fields)
      if (shop.isClosed) return { code: 3, msg: '该门店已停业，暂不能绑定' }
      const holder = holderOf(world, call.merchant, 'daojia', source)
      return holder
        ? { code: 4, msg: `该门店已授权给商户${holder.merchant.info.id}，确认更新授权关系吗？` }
        : { code: 2 }
    }),
  )
  main.get(
    '/channel/doAuthDaojia/',
    managing(({ fields, merchant }) => {
      const { name, value, isClosed } = daojiaShop(merchant, fields)
      // Tested again because this call can come without the check above having been made.
      if (isClosed) throw refuse('该门店已停业，暂不能绑定')
      // The name comes from the platform's own record, not from the client.
      bindShop(world, merchant, { tag: 'daojia', name, source_id: `${daojiaMerchant}_${value}` })
    }),
  )
})
