/*
 * Follows riders through the demo back end, from being added and priced to being sent out, paid
 * and deleted. Requests go through `$api`, while `merchant.part` and the order objects give direct
 * access to the state behind them, both to prepare a case and to check what a response doesn't
 * show. Deliveries move on by themselves after they are submitted, so a test either waits for the
 * arrival or acts while the rider is still busy.
 */
import { expect, test } from 'vitest'
import { $api } from '@/api'
import type { Fields } from '@/api/HttpRequest'
import type { RiderPriceRow, RiderPriceRule, RiderSetting, RiderSettingGroup } from '@/types/rider'
import { listOf } from '@/utils/data'
import { currentDelivery } from './orders'
import { balanceOf } from './riders'
import { seedRiders, seedRiderWork } from './seed/riders'
import { startDemo } from './testing'
import { seedPace } from './time'

const post = async <T>(path: string, fields: Fields = {}) =>
  (await $api.call<T>(`/rider/${path}/`, fields)).data!

async function start() {
  const world = await startDemo()
  const merchant = world.merchants[0]!
  const order = merchant.orders.find(({ status, shop_id }) => status === 'confirm' && shop_id === 302)!
  // The fee depends on the distance, so it is fixed at 4.2 km for the sum below to be known.
  Object.assign(order, { delivery_distance: 4200 })
  return { merchant, order }
}

test('a new rider brings an order and is paid what the scheme of its shop says, once', async () => {
  const { merchant, order } = await start()
  const form = { id: 0, name: '钱多多', phone: '13800138000', shop_ids: '302', is_default: 0 }
  await post('submit', form)
  await expect(post('submit', form)).rejects.toMatchObject({ message: '该手机号已被其他骑手使用' })

  // The hours span the day and the surcharges are empty or zero, so the fee comes from the
  // distance alone: 4 for the base and 3 × 1.5 beyond it, 8.5 in all.
  const content: Partial<RiderPriceRule> = {
    id: '0',
    start_time: '00:00',
    end_time: '23:59',
    base_distance: '2',
    base_amount: '4',
    out: [{ out_distance: '2', out_raise: '1', out_amount: '1.5' }],
    weight: [],
    weather_amount: 0,
    holiday_amount: 0,
  }
  const scheme = { id: '', title: '武林', shops: ['302'], is_default: '0' }
  const send = (own: object) =>
    post<number>('submitPrice', { content: JSON.stringify(content), scheme: JSON.stringify(own) })
  // A shop can belong to one scheme only, and 301 has one already.
  await expect(send({ ...scheme, shops: ['301'] })).rejects.toMatchObject({
    message: '所选门店已有其他计价规则',
  })
  const id = await send(scheme)
  expect(await post<{ data: RiderPriceRow[] }>('price', { scheme_id: id })).toMatchObject({
    data: [{ content: { base_amount: '4' } }],
  })

  // The pace must be set before the delivery is submitted, as the poll below gives up after a
  // short time.
  merchant.part(seedPace).minute = 1
  const [rider] = await post<{ id: number }[]>('dispatch', {
    shop_id: 302,
    order_id: order.id,
    keyword: '钱多',
  })
  const fields = { id: order.id, logisticTag: 'rider', dispatcherId: rider!.id }
  await $api.call('/delivery/submit/', fields)
  await expect.poll(() => currentDelivery(order)?.track).toBe('已送达')
  const own = merchant.part(seedRiders).find((each) => each.id === rider!.id)!
  // 4.2 km: the first two are in the base price, and three more have begun.
  expect(balanceOf(merchant, own)).toBe(850)
  await expect(post('delete', { id: own.id })).rejects.toMatchObject({ message: '该骑手还有余额未结算' })

  // The amount is sent as 8.5, while the balance is kept in hundredths as 850. Settling it all
  // brings the balance to zero, so the same request fails the second time and the rider can then
  // be deleted.
  await post('balanceSubmit', { id: own.id, amount: '8.5' })
  await expect(post('balanceSubmit', { id: own.id, amount: '8.5' })).rejects.toMatchObject({
    message: '结算金额不能大于当前余额',
  })
  await post('delete', { id: own.id })
  // The record of the payment outlives the rider, name included.
  expect(await post('cash')).toMatchObject({ data: [{ name: '钱多多', amount: 850 }] })
})

test('who is on the way is followed, and can neither leave nor be sent away', async () => {
  const { merchant, order } = await start()
  // The pace is left as seeded here, so that the order is still on its way during the checks.
  const [rider] = await post<{ id: number }[]>('dispatch', { shop_id: 302, order_id: order.id })
  const { id } = rider!
  await $api.call('/delivery/submit/', { id: order.id, logisticTag: 'rider', dispatcherId: id })
  expect(await post('getTotal', { id })).toBe(1)
  for (const path of ['delete', 'workStatus']) {
    await expect(post(path, { id })).rejects.toMatchObject({ message: '该骑手还有订单未完成' })
  }
  // Arrays must match in length too, so this also proves that nobody else is busy.
  expect(await post('list', { flag: 'busy' })).toMatchObject([{ id, total: 1 }])
  const trail = $api.call('/delivery/trail/', { id: currentDelivery(order)!.id }, 'get')
  expect(await trail).toMatchObject({ data: { is_dispatch: 0 } })
  const fee = $api.call('/delivery/getOrderDeliveryFeeDetail/', { id: currentDelivery(order)!.id }, 'get')
  expect(await fee).toMatchObject({ data: { discount_fee: 0, service_pkg: [] } })
  expect(merchant.part(seedRiders).some((each) => each.id === id)).toBe(true)
})

test('several orders go with a rider who has room for all, or not at all', async () => {
  const { merchant, order } = await start()
  const other = merchant.orders.find((each) => each !== order && each.status === 'confirm')!
  Object.assign(other, { shop_id: 302, is_picker: 0 })
  order.is_picker = 0
  const ids = `${order.id},${other.id}`
  const [rider] = await post<{ id: number }[]>('dispatch', { shop_id: 302, order_id: ids })
  // The rider was chosen while there was room for both orders. With the limit lowered afterwards,
  // sending has to check the room again and can't rely on the earlier offer.
  for (const level of merchant.part(seedRiderWork).levels) level.total = 1
  // With nobody to offer, the answer is an empty object and not an empty list.
  expect(await post('dispatch', { shop_id: 302, order_id: ids })).toEqual({})
  const fields = { ids, shopId: 302, logistic_tag: 'rider', rider_id: rider!.id }
  await expect($api.call('/group/sends/', fields)).rejects.toMatchObject({ message: '该骑手还可派1单' })
  // One order would have fitted, yet neither may have gone out.
  expect([order, other].map(({ deliveries }) => deliveries.length)).toEqual([0, 0])
})

test('each setting starts at a value that its sheet offers', async () => {
  await start()
  const setting = await post<RiderSetting>('setting')
  const groups = await post<RiderSettingGroup[]>('settingTpl')
  const rows = groups.flatMap(({ settings }) => listOf(settings))
  for (const { field, options } of rows) {
    // `toContain` compares strictly, so a setting of 1 wouldn't match an option '1'. Rows without
    // options are free input and have nothing to compare with.
    if (options) expect(listOf(options).map(({ value }) => value)).toContain(setting[field])
  }
})
