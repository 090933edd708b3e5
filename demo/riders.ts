import dayjs from 'dayjs'
import type { AccountInfo } from '@/types/account'
import { bring } from './deliveryPrices'
import { courierWay, isOnTheRoad } from './deliveryTrail'
import * as life from './orders'
import type { Random } from './random'
import { found, refuse } from './reply'
import { accessShops, seesAll } from './rights'
import { riderPay } from './riderPrices'
import { distance, position } from './seed/places'
import { seedRiders, seedRiderWork, type DemoRider } from './seed/riders'
import type { Fields } from './service'
import { seconds } from './time'
import { sumOf } from './wallets'
import type { Merchant } from './world'

const work = (merchant: Merchant) => merchant.part(seedRiderWork)
const isOn = (merchant: Merchant, field: string) => Number(work(merchant).setting[field]) > 0

const riderWith = (merchant: Merchant, id: unknown) =>
  found(
    merchant.part(seedRiders).find((rider) => String(rider.id) === String(id)),
    '骑手不存在',
  )

/** The riders of some shops. With the setting `shop_type` every rider works for all shops. */
export function ridersOf(merchant: Merchant, shops: (number | string)[]) {
  const ids = shops.map(Number)
  return merchant
    .part(seedRiders)
    .filter((rider) => isOn(merchant, 'shop_type') || rider.shops.some((id) => ids.includes(id)))
}

/** The riders that a staff member may see. */
export const visibleRiders = (merchant: Merchant, account: AccountInfo) =>
  seesAll(merchant, account)
    ? merchant.part(seedRiders)
    : ridersOf(
        merchant,
        accessShops(merchant, account).map(({ id }) => id),
      )

/** All orders that a rider has taken, finished or not. */
const jobsOf = (merchant: Merchant, { id }: DemoRider) =>
  life
    .everyOrder(merchant)
    .flatMap((order) => order.deliveries.map((delivery) => ({ order, delivery })))
    .filter(({ delivery }) => delivery.rider === id)

export const openJobs = (merchant: Merchant, rider: DemoRider) =>
  jobsOf(merchant, rider).filter(({ delivery }) => isOnTheRoad(delivery))

/** What a rider did for one order. */
export const tripsOf = (merchant: Merchant, rider: DemoRider) =>
  jobsOf(merchant, rider).map(({ order, delivery }) => {
    const done = delivery.status === life.ARRIVED ? delivery.tracks.at(-1)!.time : undefined
    return {
      taken: delivery.ctime,
      done,
      isCancelled: delivery.status > life.ARRIVED,
      isLate: !!done && done > order.delivery_time,
      metres: order.delivery_distance,
      /** Fen. */
      pay: done ? delivery.send_fee : 0,
    }
  })
type Trip = ReturnType<typeof tripsOf>[number]

const payFor = (trips: Trip[]) => trips.reduce((sum, { pay }) => sum + pay, 0)

/** What riders were paid outside the app, in fen. */
export const seedPayments = (merchant: Merchant, random: Random) =>
  merchant.part(seedRiders).flatMap((rider) => {
    const time = seconds() - random.int(2, 9) * 24 * 3600
    const amount = payFor(tripsOf(merchant, rider).filter(({ done = time }) => done < time))
    return amount ? [{ rider: rider.id, name: rider.name, time, amount }] : []
  })

/** What the merchant still owes a rider, in fen. */
export function balanceOf(merchant: Merchant, rider: DemoRider) {
  const paid = merchant.part(seedPayments).filter((payment) => payment.rider === rider.id)
  return payFor(tripsOf(merchant, rider)) - sumOf(paid)
}

const share = (part: number, all: number) => (all ? Math.round((part / all) * 100) : 0)

export function sumTrips(trips: Trip[]) {
  const done = trips.filter((trip) => trip.done && !trip.isCancelled)
  const cancelled = trips.filter(({ isCancelled }) => isCancelled)
  return {
    dispatch: trips.length,
    cancel: cancelled.length,
    income: payFor(done) / 100,
    time: new Set(trips.map(({ taken }) => dayjs.unix(taken).format('YYYYMMDD'))).size,
    ontime: share(done.filter(({ isLate }) => !isLate).length, done.length),
    total: done.length,
    distance: Math.round(done.reduce((sum, { metres }) => sum + metres, 0) / 100) / 10,
    take: share(trips.length - cancelled.length, trips.length),
  }
}

/** The highest level whose conditions the rider has met in the last week. */
export function levelOf(merchant: Merchant, rider: DemoRider) {
  const week = tripsOf(merchant, rider).filter(({ taken }) => taken > seconds() - 7 * 24 * 3600)
  const { total, ontime } = sumTrips(week)
  const { levels } = work(merchant)
  return levels.findLast(({ number, percent }) => total >= number && ontime >= percent) ?? levels[0]!
}

/** How many more orders a rider can take. */
export const roomOf = (merchant: Merchant, rider: DemoRider) =>
  Math.max(levelOf(merchant, rider).total - openJobs(merchant, rider).length, 0)

export const isAtWork = (merchant: Merchant, { isOnDuty }: DemoRider) =>
  isOnDuty || !isOn(merchant, 'work_mode')

/** The riders who can take so many orders of a shop, the nearest first. */
export const freeRiders = (merchant: Merchant, shopId: number | string, count = 1) =>
  ridersOf(merchant, [shopId])
    .filter((rider) => isAtWork(merchant, rider) && roomOf(merchant, rider) >= count)
    .sort((a, b) => wayTo(merchant, a, shopId) - wayTo(merchant, b, shopId))

/** A rider with an order is on the way. Without one he is near his shop, and always moves a little. */
export function placeOf(merchant: Merchant, rider: DemoRider) {
  const [job] = openJobs(merchant, rider)
  if (job) return courierWay(merchant, job.order, job.delivery).at
  const shop = merchant.shops.find(({ id }) => rider.shops.includes(Number(id)))
  if (!shop) return
  const angle = rider.id + Date.now() / 600_000
  const radius = 0.002 + (rider.id % 7) * 0.001
  return position(
    shop.gcj02_longitude + radius * Math.cos(angle),
    shop.gcj02_latitude + radius * Math.sin(angle),
  )
}

/** How far a rider is from a shop, by default from his own, in metres. */
export function wayTo(merchant: Merchant, rider: DemoRider, shopId: number | string = rider.shops[0] ?? 0) {
  const shop = merchant.shops.find(({ id }) => String(id) === String(shopId))
  const place = placeOf(merchant, rider)
  return shop && place ? distance(place, shop) : 0
}

/** The rider who gets a shop's orders if none was chosen: the default rider, or the nearest who is free. */
export function takerOf(merchant: Merchant, shopId: number, count = 1) {
  const free = freeRiders(merchant, shopId, count)
  const isDefault = Number(work(merchant).setting.dispatch_type) === 2
  return found((isDefault && free.find((rider) => rider.isDefault)) || free[0], '暂无可接单的骑手')
}

/** Gives a shop's orders, all or none, to one of the merchant's own riders, who comes at once. */
export function sendRider(
  merchant: Merchant,
  orders: life.DemoOrder[],
  riderId = '',
  { weight, remark }: Fields = {},
) {
  const isNamed = Number(riderId) > 0
  if (!isNamed && !isOn(merchant, 'dispatch_type')) throw refuse('请选择配送员')
  const rider = isNamed ? riderWith(merchant, riderId) : takerOf(merchant, orders[0]!.shop_id, orders.length)
  if (!isAtWork(merchant, rider)) throw refuse('该骑手已下岗')
  const room = roomOf(merchant, rider)
  if (!room) throw refuse('该骑手持单已满')
  if (room < orders.length) throw refuse(`该骑手还可派${room}单`)
  const { name, phone } = rider
  const wishes = { remark, weight: Number(weight || 1) }
  for (const order of orders) {
    const pay = riderPay(merchant, order, weight)
    const delivery = life.dispatchOrder(merchant, order, { tag: 'rider', fee: pay, wishes })
    life.acceptDelivery(merchant, order, { name, phone }, delivery)
    delivery.rider = rider.id
    void bring(merchant, order, delivery)
  }
}
