/*
 * Takes a new merchant from an account to a shop, then to the lists of online shops and couriers.
 * The first two routes are open, and registering signs the new account in. `completeShop` stores
 * the shop's id in the sign-up record, and the two list routes go through `stepShop`, so they need
 * a shop to work on. Each step saves its own result as it goes.
 */
import type { ChannelTab, OnlineShop } from '@/types/channel'
import { entryOf } from '../logisticBinding'
import { refuse } from '../reply'
import { needAccess } from '../rights'
import { businesses, offeredPlatforms } from '../seed/channels'
import { providers } from '../seed/logistics'
import { seedSignUp } from '../seed/merchants'
import { area, type Call } from '../service'
import { signIn, smsCode } from '../session'
import { createShop, shopOf, shopWith, showOnlineShop } from '../shops'

/** The shop that a step of the sign-up is about. */
const stepShop = ({ fields, merchant }: Call) => shopWith(merchant, fields.shop_id, '请先完善门店信息')

/** New merchants sign up: an account, a shop, its online shops and its couriers. */
export default area(({ main }, world) => {
  main.open.post('/register/index/', () => ({
    categorys: businesses,
    customer_type: 0,
    customer: { phone: '4008001234' },
    advert: {},
  }))

  main.open.post('/register/registerBase/', ({ fields }) => {
    const { merchant_name = '', mobile = '', code, cid, device } = fields
    // Trimmed before the check, so a name of spaces counts as empty.
    const name = merchant_name.trim()
    if (!name) throw refuse('店铺名称不能为空')
    if (!/^1\d{10}$/.test(mobile)) throw refuse('手机号格式不正确')
    if (code !== smsCode) throw refuse('验证码错误')
    // Searches the accounts of all merchants, because a mobile number may belong to one account in
    // the whole world.
    const isTaken = world.merchants.some(({ accounts }) => accounts.some((each) => each.mobile === mobile))
    if (isTaken) throw refuse('手机号已注册', 1001)
    const { accounts } = world.addMerchant({ name, mobile })
    // The spread comes last, so a `cid` inside the `device` JSON would replace the one from the
    // field. Without `device` the empty object adds nothing.
    return signIn(world, accounts[0]!, { cid, ...JSON.parse(device || '{}') })
  })

  main.post('/register/completeShop/', ({ fields, merchant, account }) => {
    needAccess(account, 14)
    const { merchant_name = '', category = '', map_address = '', address = '', mobile } = fields
    if (!businesses[category]) throw refuse('请选择经营类型')
    // The raw fields are spread first so that the keys below win. The names shift on the way: the
    // client's `map_address` becomes `address`, and its `address` becomes `address_detail`.
    // Swapping the order would put the detail where the main address belongs.
    const form = {
      ...fields,
      title: merchant_name,
      mobile: mobile || String(account.mobile),
      // Left empty: the form sends the city's name, but a shop has its code.
      city: '',
      address: map_address,
      address_detail: address,
    }
    const signUp = merchant.part(seedSignUp)
    const former = merchant.shops.find(({ id }) => id === signUp.shop_id)
    // A client that got no answer sends the same shop again, which must not create a second one.
    const shop = former ? Object.assign(former, shopOf(form)) : createShop(world, merchant, form)
    // Stored so that a repeated call finds this shop as `former` and updates it in place.
    signUp.shop_id = shop.id
    merchant.info.category = category
    return shop
  })

  main.post('/register/getChannelList/', (call) => {
    const { merchant } = call
    const shop = stepShop(call)
    // Each platform carries the online shops with its own tag whose `shop_id` is 0 or the id of
    // this shop. Those linked to another shop are left out, and a platform without a match keeps
    // an empty list.
    return offeredPlatforms.map((platform): ChannelTab & { list: OnlineShop[] } => ({
      ...platform,
      list: merchant.channels
        .filter(({ tag, shop_id }) => tag === platform.tag && [0, shop.id].includes(shop_id))
        .map((each) => showOnlineShop(merchant, each)),
    }))
  })

  main.post('/register/ignoreStatus/', ({ merchant }) => {
    merchant.part(seedSignUp).isChannelLater = true
    return {}
  })

  main.post('/register/getLogisticList/', (call) => {
    const { id } = stepShop(call)
    // The double negation turns a missing `isLocal` into false; a plain comparison would drop such
    // providers from both lists.
    const entries = (isLocal: boolean) =>
      providers
        .filter((provider) => !!provider.isLocal === isLocal)
        .map((provider) => entryOf(call, id, provider))
    return { city: entries(false), other: entries(true) }
  })

  // Nothing is left to store here, as the earlier steps have saved their data.
  main.post('/register/submit/', () => ({}))
})
