/*
 * Lists, creates, changes and deletes a merchant's shops, and tells which couriers and sales
 * channels are bound to them. Changing, syncing and deleting look the shop up among those the
 * account may access, so the id of any other shop is answered as if it didn't exist.
 */
import { found, pageOf } from '../reply'
import { accessShops, needAccess } from '../rights'
import { isJuhe } from '../seed/logistics'
import { area, type Call } from '../service'
import { changeShop, cityAt, createShop, removeShop, shopWith } from '../shops'
import { accountsOf } from '../wallets'

/** The right to open the shops page, and with it to change shops. */
const SHOPS = 14

/** For these courier companies the merchant must change the pickup address in their own apps. */
const withOwnAddress = ['shunfeng', 'bingex']

/**
 * Builds a filter from a comma-separated list: 3,5 keeps those two shops, while an empty list or
 * one with 0 in it keeps all of them.
 */
const named = (ids = '') => {
  const list = ids.split(',').filter(Boolean)
  return ({ id }: { id: number }) => !list.length || list.includes('0') || list.includes(String(id))
}

const shopOfCall = ({ merchant, account }: Call, id = '') =>
  found(
    accessShops(merchant, account).find((shop) => String(shop.id) === id),
    '门店不存在',
  )

export default area(({ main }, world) => {
  main.any('/shop/list/', ({ fields, merchant }) => merchant.shops.filter(named(fields.shop_ids)))

  main.post('/shop/pageList/', ({ fields, merchant, account }) => {
    const { keyword = '', city = '' } = fields
    const shops = accessShops(merchant, account).filter(
      (shop) => shop.title.includes(keyword) && (!city || shop.city === city),
    )
    return pageOf(shops, fields)
  })

  main.post('/shop/getAccessShops/', ({ fields, merchant, account }) =>
    accessShops(merchant, account).filter(named(fields.shop_ids)),
  )

  main.get('/shop/detail/', ({ fields, merchant }) => shopWith(merchant, fields.id))

  main.post('/shop/submit/', (call) => {
    const { fields, merchant, account } = call
    needAccess(account, SHOPS)
    // A missing, zero or non-numeric id means a new shop.
    if (!Number(fields.id)) {
      createShop(world, merchant, fields)
      return {}
    }
    const shop = shopOfCall(call, fields.id)
    // Must run before the city is compared, as that check is about the new address. The change
    // stands even if the answer lists couriers that can't collect there.
    changeShop(merchant, shop, fields)
    // With aggregated delivery the shop stays registered in its former city, and couriers are booked there.
    const isElsewhere = cityAt(shop) !== shop.city
    const refused = accountsOf(merchant, shop.id).filter((each) => isElsewhere && isJuhe(each))
    return {
      data: refused.map(({ tag, name }) => ({ tag, name, msg: '新地址不在门店所在城市，无法上门取货' })),
    }
  })

  // Changes nothing itself: it names the companies where the merchant still has to enter the
  // address by hand.
  main.post('/shop/sync/', (call) =>
    accountsOf(call.merchant, shopOfCall(call, call.fields.id).id)
      .filter((each) => !isJuhe(each) && withOwnAddress.includes(each.tag))
      .map(({ tag, name }) => ({ tag, name })),
  )

  main.post('/shop/isBindChannelOrLogistic/', (call) => {
    const { id } = shopOfCall(call, call.fields.shop_id)
    return {
      bind_channel: Number(call.merchant.channels.some(({ shop_id }) => shop_id === id)),
      bind_logistic: Number(accountsOf(call.merchant, id).length > 0),
    }
  })

  main.post('/shop/delete/', (call) => {
    needAccess(call.account, SHOPS)
    removeShop(call.merchant, shopOfCall(call, call.fields.id))
  })
})
