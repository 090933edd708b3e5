import type { MapFields } from '@/store/modules/init'
import type { ShopDetail } from '@/types/shop'
import { readMobile } from '@/utils/mobile'

export const newShop: ShopDetail = {
  id: 0,
  city: '',
  title: '',
  mobile: '',
  address_detail: '',
  address: '',
  use_gcj02: 0,
  longitude: 0,
  latitude: 0,
  gcj02_longitude: 0,
  gcj02_latitude: 0,
}

/** The fields of a shop that the form sends back. The service sends null for missing values. */
export const fillForm = (shop: Partial<ShopDetail>) =>
  Object.fromEntries(
    Object.entries(newShop).map(([field, blank]) => [field, shop[field as keyof ShopDetail] ?? blank]),
  ) as unknown as ShopDetail

const mobile = /^1[3-9]\d{9}$/
/**
 * Four numbers in a row at most. With more, a long pasted text could be split in so many ways that the check
 * would take very long.
 */
const landline = /^(0\d{2,3}-)?([2-9]\d{6,7}){1,4}(-\d{1,6})?$/

/** Reads a phone number in whatever form it was typed or copied. Landlines get a dash after the area code. */
export const shopNumber = (text: string) =>
  readMobile(text) ??
  text
    .normalize('NFKC')
    .replace(/[\s\p{Cf}()]/gu, '')
    .replace(/^(\+|00)86-?0?/, '0')
    .replace(/^(010|02\d|0[3-9]\d\d)-?/, '$1-')

/** Fields that depend on each other: where the shop is. */
export const place = [
  'city',
  'address',
  'address_detail',
  'use_gcj02',
  'longitude',
  'latitude',
  'gcj02_longitude',
  'gcj02_latitude',
] satisfies (keyof ShopDetail)[]

/** The message about the first thing that keeps a shop from being saved. */
export function findFault(shop: ShopDetail, { longitude, latitude }: MapFields) {
  if (!shop.title) return '门店名称不能为空'
  if (!mobile.test(shop.mobile) && !landline.test(shop.mobile)) return '手机号格式不正确'
  const hasPoint = [longitude, latitude].every((field) => Number(shop[field as 'longitude']))
  if (!shop.address || !hasPoint) return '请选择店铺地址'
}

/** Whether the shop's place has changed, so that couriers have to go elsewhere. */
export const hasMoved = (shop: ShopDetail, former: ShopDetail, { longitude, latitude }: MapFields) =>
  shop.address !== former.address ||
  shop.address_detail !== former.address_detail ||
  [longitude, latitude].some(
    (field) => Number(shop[field as 'longitude']) !== Number(former[field as 'longitude']),
  )
