import type { AccountInfo } from '@/types/account'
import type { Merchant } from '../world'
import { merchantShops } from './channels'
import { seedSetting } from './setting'
import { bakeryShops, floristShops } from './shops'

/** A merchant before `createWorld` adds orders, pushes and the areas' own records. */
export type MerchantSeed = Omit<Merchant, 'orders' | 'part' | 'push'>

const adminAccess =
  '1,4,42,43,44,45,60,7,9,10,8,19,20,21,22,23,24,25,26,27,28,29,30,31,32,34,35,36,37,38,39,40,41,46,47,48,50,51,54,55,56,58,61,62,63,11,12,57,13,14,52,15,16,17,49'

const admin = {
  real_name: '林青禾',
  mobile: '13800000001',
  type: '1',
  type_str: '超级管理员',
  access: adminAccess,
  cancel_account: 1,
}

/** The merchants of one chain. The first is where "demo1" signs in, or "demo" for short. */
export const seedMerchants = (): MerchantSeed[] => [
  {
    name: '青禾烘焙',
    info: { id: '1001', customer_type: 0, category: 'dangao' },
    accounts: [
      staff({ ...admin, id: '2001', merchant_id: '1001', account_name: 'demo1' }),
      staff({
        id: '2002',
        merchant_id: '1001',
        account_name: 'dianzhang',
        real_name: '周若谷',
        mobile: '13800000002',
        type: '3',
        type_str: '普通店长',
        access: '1,4,43,44,45,60,19,23,25,26,32,46,47,48,61,63,11,16',
        shop_id: '301,302',
      }),
      // Few rights: no dispatch, no changes to orders, no money.
      staff({
        id: '2003',
        merchant_id: '1001',
        account_name: 'dianyuan',
        real_name: '陈小满',
        mobile: '13800000003',
        type: '8',
        type_str: '其他角色',
        access: '1,43,44,46',
        shop_id: '301',
        other_access: {
          query_all_shop: 0,
          query_order_fee: 0,
          wallet_query_balance: 0,
          wallet_juhe_recharge: 0,
        },
      }),
    ],
    shops: structuredClone(bakeryShops),
    channels: structuredClone(merchantShops['1001']!),
    setting: seedSetting({ is_eleme: 1 }),
    makeToken: 'make-1001',
  },
  {
    name: '青禾花坊',
    info: { id: '1002', customer_type: 0, category: 'xianhua' },
    accounts: [staff({ ...admin, id: '2011', merchant_id: '1002', account_name: 'demo2' })],
    shops: structuredClone(floristShops),
    channels: structuredClone(merchantShops['1002']!),
    // New orders are confirmed and printed by themselves here, and by hand in the first merchant.
    setting: seedSetting({ is_eleme: 0, simple_show: 1, show_meal_type: 2, auto_order: 1, auto_print: 1 }),
    makeToken: 'make-1002',
  },
]

/** The state of a merchant's sign-up. */
export const seedSignUp = () => ({
  /** The shop that was created in the sign-up. */
  shop_id: 0,
  /** The merchant doesn't want to be reminded of online shops. */
  isChannelLater: false,
})

/** A merchant who has just signed up: without a shop, and in no chain. */
export const newMerchant = (
  id: number,
  { name, mobile }: { name: string; mobile: string },
): MerchantSeed => ({
  name,
  info: { id: String(id), customer_type: 0, category: '' },
  accounts: [
    staff({
      ...admin,
      id: String(id * 2),
      merchant_id: String(id),
      account_name: mobile,
      real_name: name,
      mobile,
      is_chain: 0,
      chain_id: '0',
    }),
  ],
  shops: [],
  channels: [],
  // `quick_delivery` is off, because no courier companies are chosen yet for calls with one tap.
  setting: seedSetting({ is_eleme: 0, quick_delivery: 0 }),
  makeToken: `make-${id}`,
})

const staff = (own: AccountInfo): AccountInfo => ({
  shop_id: '0',
  other_access: { query_all_shop: 1, query_order_fee: 1, wallet_query_balance: 1, wallet_juhe_recharge: 1 },
  is_chain: 1,
  chain_id: '9',
  cancel_account: 0,
  ...own,
})
