import type { AccountInfo } from '@/types/account'
import type { Merchant } from '../world'
import { bakeryChannels, floristChannels } from './channels'
import { seedSetting } from './setting'
import { bakeryShops, floristShops } from './shops'

/** What `createWorld` completes with orders, pushes and the areas' own records. */
export type MerchantSeed = Omit<Merchant, 'orders' | 'part' | 'push'>

const allAccess =
  '1,4,42,43,44,45,60,7,9,10,8,19,20,21,22,23,24,25,26,27,28,29,30,31,32,34,35,36,37,38,39,40,41,46,47,48,50,51,54,55,56,58,61,62,63,11,12,57,13,14,52,15,16,17,49'
const shopAccess = '1,4,43,44,45,60,19,23,25,26,32,46,47,48,61,63,11,16'
const clerkAccess = '1,43,44,60,46'

/** The merchants of one chain. The first is where "demo" signs in. */
export function seedMerchants(): MerchantSeed[] {
  const bakery = { id: '1001', name: '青禾烘焙', customer_type: 0, category: 'dangao' }
  const florist = { id: '1002', name: '青禾花坊', customer_type: 0, category: 'xianhua' }
  return [
    {
      info: bakery,
      accounts: [
        staff(bakery.id, 1, 'demo', '林青禾', '13800000001', '1', '超级管理员', allAccess),
        staff(bakery.id, 2, 'dianzhang', '周若谷', '13800000002', '3', '普通店长', shopAccess, '301,302'),
        staff(bakery.id, 3, 'dianyuan', '陈小满', '13800000003', '8', '其他角色', clerkAccess, '301'),
      ],
      shops: structuredClone(bakeryShops),
      channels: structuredClone(bakeryChannels),
      setting: seedSetting({ is_eleme: 1 }),
      makeToken: 'make-1001',
    },
    {
      info: florist,
      accounts: [staff(florist.id, 11, 'demo2', '林青禾', '13800000001', '1', '超级管理员', allAccess)],
      shops: structuredClone(floristShops),
      channels: structuredClone(floristChannels),
      setting: seedSetting({ is_eleme: 0, simple_show: 1, show_meal_type: 2 }),
      makeToken: 'make-1002',
    },
  ]
}

function staff(
  merchant: string,
  number: number,
  account_name: string,
  real_name: string,
  mobile: string,
  type: string,
  type_str: string,
  access: string,
  shop_id = '0',
): AccountInfo {
  return {
    id: String(2000 + number),
    merchant_id: merchant,
    type,
    type_str,
    account_name,
    real_name,
    mobile,
    shop_id,
    access,
    other_access: { query_all_shop: 1, query_order_fee: 1, wallet_query_balance: 1, wallet_juhe_recharge: 1 },
    is_chain: 1,
    chain_id: '9',
    cancel_account: type === '1' ? 1 : 0,
  }
}
