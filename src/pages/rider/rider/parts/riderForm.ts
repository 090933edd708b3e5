import type { OwnRider, RiderSetting } from '@/types/rider'
import { partsOf } from '@/utils/data'

/** What the merchant's settings let its staff do with riders. */
export const readRules = (setting: RiderSetting) => ({
  canChange: !!Number(setting.is_show_rider_operate),
  /** Riders can be sent on and off duty. */
  hasDuty: Number(setting.work_mode) > 0,
  /** Each rider works for certain shops. */
  hasShops: Number(setting.shop_type) <= 0,
  hasDefault: Number(setting.dispatch_type) === 2,
})

/** What is typed and chosen about a rider. */
export interface RiderForm {
  name: string
  phone: string
  shopIds: (string | number)[]
  isDefault: boolean
}

export const readRider = ({ name, phone, shop_ids, is_default }: Partial<OwnRider>): RiderForm => ({
  name: name ?? '',
  phone: phone ?? '',
  shopIds: partsOf(shop_ids),
  isDefault: Number(is_default) > 0,
})

export const riderFields = ({ name, phone, shopIds, isDefault }: RiderForm) => ({
  name,
  phone,
  shop_ids: shopIds.join(',') || 0,
  is_default: isDefault ? 1 : 0,
})

/** The message about what is missing or wrong; undefined if the rider can be saved. */
export function findFault({ name, phone, shopIds }: RiderForm, hasShops: boolean) {
  if (!name) return '请输入骑手姓名'
  if (!phone) return '请输入骑手手机号'
  if (!/^1[3-9]\d{9}$/.test(phone)) return '请输入正确的骑手手机号'
  if (hasShops && !shopIds.length) return '请输入关联门店'
}
