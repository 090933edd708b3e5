import { createRandom, type Random } from '../random'
import type { Merchant } from '../world'
import { fullName, mobile } from './people'

export interface DemoRider {
  id: number
  name: string
  phone: string
  shop_id: number
  /** Kilometres to the shop. */
  distance: number
  /** Orders on the way. */
  load: number
}

/** How many orders one rider carries at once. */
export const CAPACITY = 8

/** The merchant's own riders. The last shop has none. */
export const seedRiders = ({ shops }: Merchant, random: Random): DemoRider[] =>
  shops.slice(0, -1).flatMap((shop) =>
    Array.from({ length: random.int(3, 6) }, (_, index) => ({
      id: shop.id * 100 + index,
      name: fullName(random),
      phone: mobile(random),
      shop_id: shop.id,
      distance: random.int(1, 42) / 10,
      load: random.int(0, CAPACITY - 1),
    })),
  )

/** Whom the merchant called without a provider before. */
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

/** Couriers of a provider near a shop; the same ones at every call. */
export function couriersOf(tag: string, shopId: string) {
  const random = createRandom(`${tag}${shopId}`)
  return Array.from({ length: 7 }, () => ({
    id: random.digits(6),
    name: fullName(random),
    phone: mobile(random),
  }))
}
