/*
 * Answers requests about a chain's brands and merchants, and gathers the data of the merchant's
 * own page. The chain routes depend on the account: outside a chain both lists come back empty.
 * The page data joins set-up state, wallet balance and feature flags, several of which turn on
 * whether the merchant's category is 'xianhua'. Its banners link to the picture route registered
 * here, so the two have to agree on path and encoding. The balance list is limited by the
 * account's rights and the shops it can access.
 */
import type { DeliveryAccounts, MenuData } from '@/types/my'
import { isOnTarget } from '../monitor'
import { picture } from '../picture'
import { pageOf } from '../reply'
import { accessShops, maySeeBills } from '../rights'
import { isJuhe, providers, seedWallets } from '../seed/logistics'
import { seedMake } from '../seed/make'
import { cities } from '../seed/places'
import { area } from '../service'
import { setUpOf } from '../shops'
import { accountsOf, balanceOf, yuan } from '../wallets'

const brands = [
  { id: '91', name: '青禾烘焙' },
  { id: '92', name: '青禾花坊' },
  { id: '93', name: '青禾茶饮' },
]

/** Merchants of the chain that run on another system. They are listed, but staff have no account to switch to. */
const others = [
  {
    merchant_id: '1003',
    merchant_name: '青禾烘焙（嘉兴南湖月河历史街区旗舰体验店及城市配送中心）',
    address: '浙江省嘉兴市南湖区中基路12号',
    brand: '青禾烘焙',
  },
]

/** The merchants of the chain, and what a merchant sees on the page "我的". */
export default area(({ main, static: files }, world) => {
  main.post('/merchant/getChainBrandNames/', ({ account }) => (account.is_chain ? brands : []))

  main.post('/merchant/getChainMerchantList/', ({ fields, account }) => {
    const { keyword = '', brand_id } = fields
    // Rows carry a brand name and no id, so the id is translated first: '92' becomes 青禾花坊. A
    // missing or unknown id gives undefined, which the filter below takes as no brand restriction.
    const brand = brands.find(({ id }) => id === brand_id)?.name
    if (!account.is_chain) return pageOf([], fields)
    // A merchant belongs to the chain that its first account names, so every merchant in the world
    // needs at least one account, or this line throws.
    const chain = world.merchants.filter(({ accounts }) => accounts[0]!.chain_id === account.chain_id)
    // Only the first shop supplies the address, and a merchant without shops gets an empty one.
    // The merchant's name doubles as its brand, so a brand filter keeps it only when the two names
    // are identical.
    const own = chain.map(({ name, info, shops: [shop] }) => ({
      merchant_id: info.id,
      merchant_name: name,
      address: shop ? `${cities[shop.city]?.name ?? ''}${shop.address_detail}` : '',
      brand: name,
    }))
    // Name and address are searched as one joined text. The default empty keyword is contained in
    // every text and so filters nothing out.
    const merchants = [...own, ...others].filter(
      (merchant) =>
        (!brand || merchant.brand === brand) && (merchant.merchant_name + merchant.address).includes(keyword),
    )
    return pageOf(merchants, fields)
  })
  files.file('/banner/:text', ({ context }) =>
    picture({ text: context.req.param('text')!, width: 710, height: 180 }),
  )

  main.post('/merchant/menuData/', (call): MenuData => {
    const { merchant, origin } = call
    const site = `${origin}/demo/site`
    const isFlorist = merchant.info.category === 'xianhua'
    // The text becomes one path segment of the picture route, so it must be encoded: a raw slash
    // or question mark in it would change which path is requested.
    const banner = (id: number, text: string, url: string) => ({
      id,
      thumb: `${origin}/demo/static/banner/${encodeURIComponent(text)}`,
      url,
    })
    return {
      check_status: setUpOf(merchant),
      wallet: { balance: yuan(balanceOf(merchant, merchant.part(seedWallets).product)) },
      banners: [
        banner(1, '打印机限时优惠，最高省 200 元', '/printer/buy'),
        banner(2, '高峰不积压：看看同行怎么做', `${site}/help/topic/`),
      ],
      customer_type: merchant.info.customer_type,
      task_center: [{ flag: 'monitor', link: '/monitor/channel', status: isOnTarget(call) ? 1 : 0 }],
      invite_register: { show: 1, url: `${site}/help/page/?id=invite` },
      invite_active: { show: isFlorist ? 0 : 1, name: '', url: `${site}/help/page/?id=invite` },
      privacy_mobile_auth: { is_show: 1, path: `${site}/help/page/?id=number` },
      h5: { b2b_store_decorate: { is_open: isFlorist ? 1 : 0, url: `${site}/decorate/` } },
      is_open_rider: 1,
      is_open_stock: isFlorist ? 0 : 1,
      is_open_product: 1,
      is_open_reviews: 1,
      is_open_claim: true,
      is_show_make: isFlorist ? 0 : 1,
      is_open_make: merchant.part(seedMake).isOpen ? 1 : 0,
    }
  })

  /** Staff who may not see the merchant's balances get an empty record. */
  main.post('/merchant/getLogisticAccount/', ({ merchant, account }): DeliveryAccounts => {
    if (!maySeeBills(account)) return {}
    // An account may reach several shops, so one company can turn up here once per shop. The step
    // below walks the providers and takes the first match for each, so provider order decides the
    // sequence and shop order decides which account is shown.
    const accounts = accessShops(merchant, account).flatMap(({ id }) => accountsOf(merchant, id))
    // Each company once. Where Quelvor books the couriers (聚合送), the company has no balance of its own.
    const shown = providers.flatMap(
      ({ tag }) => accounts.find((each) => each.tag === tag && !isJuhe(each)) ?? [],
    )
    // The two fixed entries have no id or shop_id. At most four companies follow them, so the list
    // never exceeds six entries.
    return {
      recharge_guide: 1,
      balance: [
        { tag: 'juhe', tag_name: '聚合送', badge: '推荐' },
        { tag: 'pps', tag_name: '品牌配送' },
        ...shown.slice(0, 4).map(({ id, shop_id, tag, name }) => ({ id, shop_id, tag, tag_name: name })),
      ],
    }
  })
})
