import type { DistanceStep, RiderPriceRule, RiderSetting, WeightStep } from '@/types/rider'
import { createRandom, type Random } from '../random'
import type { Merchant } from '../world'
import { fullName, mobile } from './people'

export interface DemoRider {
  id: number
  name: string
  phone: string
  shops: number[]
  isDefault: boolean
  isOnDuty: boolean
  /** Until this time the platform checks the rider's identity. Unix seconds. */
  checkedAt: number
}

/** The merchant's own riders. The last shop has none. */
export const seedRiders = ({ shops }: Merchant, random: Random): DemoRider[] =>
  shops.slice(0, -1).flatMap((shop, at) =>
    Array.from({ length: random.int(3, 6) }, (_, index) => ({
      id: shop.id * 100 + index,
      name: fullName(random),
      phone: mobile(random),
      shops: index === 2 ? shops.slice(at, at + 2).map(({ id }) => id) : [shop.id],
      isDefault: !at && !index,
      isOnDuty: index !== 3,
      checkedAt: 0,
    })),
  )

interface DemoLevelRule {
  id: number
  name: string
  /** What a rider needs for the level: so many orders within a week, and so many percent of them on time. */
  number: number
  percent: number
  /** How many orders the rider may have at once. */
  total: number
}

export interface DemoRule extends Omit<RiderPriceRule, 'id'> {
  id: number
  /** The price type for which the distances were filled in: the other type reads them differently. */
  price_type: number | string
}

export interface DemoScheme {
  id: number
  title: string
  /** Shop ids. The default scheme applies to all shops that are in no other. */
  shops: number[]
  isDefault: boolean
  rules: DemoRule[]
}

const distanceStep = (out_distance: number, out_raise: number, out_amount: number): DistanceStep => ({
  out_distance,
  out_raise,
  out_amount,
})
const weightStep: WeightStep = { out_weight: 5, out_weight_raise: 1, out_weight_amount: 0.5 }

const rule = (id: number, own: Partial<DemoRule>): DemoRule => ({
  id,
  start_time: '',
  end_time: '',
  base_distance: 3,
  base_amount: 5,
  out: [distanceStep(3, 1, 1)],
  weight: [weightStep],
  weather_amount: 2,
  holiday_amount: 0,
  is_default: 0,
  price_type: 1,
  ...own,
})

/** How riders work and are paid. */
export function seedRiderWork(merchant: Merchant) {
  const setting: RiderSetting = {
    is_show_rider_operate: 1,
    dispatch_type: 0,
    work_mode: 1,
    shop_type: 0,
    take_time: 10,
    price_type: 1,
    is_bad_weather: 0,
    is_holiday: 0,
  }
  const levels: DemoLevelRule[] = [
    { id: 1, name: '新手骑手', number: 0, percent: 0, total: 5 },
    { id: 2, name: '银牌骑手', number: 3, percent: 80, total: 8 },
    { id: 3, name: '金牌骑手', number: 6, percent: 90, total: 10 },
  ]

  const [first] = merchant.shops
  const schemes: DemoScheme[] = [
    { id: 1, title: '默认规则', shops: [], isDefault: true, rules: [rule(1, { is_default: 1 })] },
  ]
  if (first) {
    const rules = [
      rule(2, { start_time: '08:00', end_time: '20:00', base_amount: 6 }),
      rule(3, { start_time: '20:00', end_time: '23:00', base_amount: 8, out: [distanceStep(3, 1, 1.5)] }),
    ]
    schemes.push({
      id: 2,
      title: `${first.title_simple}专用`,
      shops: [Number(first.id)],
      isDefault: false,
      rules,
    })
  }

  return { setting, levels, schemes, nextId: 10, nextRider: 90_001 }
}

/** People who have already delivered for a shop without a courier company: staff can choose them again. */
export const seedFrequentRiders = ({ shops }: Merchant, random: Random) =>
  shops.slice(0, -1).flatMap((shop) =>
    Array.from({ length: 4 }, (_, index) => ({
      id: shop.id * 10 + index,
      shop_id: shop.id,
      name: fullName(random),
      phone: mobile(random),
      user_id: index ? shop.id * 10 + index : 0,
    })),
  )

/** Couriers of a courier company near a shop: the same people at every call. */
export function couriersOf(tag: string, shopId: string) {
  const random = createRandom(`${tag}${shopId}`)
  return Array.from({ length: 7 }, () => ({
    id: random.digits(6),
    name: fullName(random),
    phone: mobile(random),
  }))
}
