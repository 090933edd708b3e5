/*
 * Checks what riderPay returns under the demo's pay rules. The first test switches the price type
 * and saves a rule through the API, the second changes the stored rule directly. Results are in
 * fen, while rules hold yuan and kilometres as strings.
 */
import { expect, test } from 'vitest'
import { $api } from '@/api'
import type { RiderPriceRule } from '@/types/rider'
import { riderPay } from './riderPrices'
import { seedRiderWork } from './seed/riders'
import { startDemo } from './testing'

test('distances count as they were filled in, by steps or by ranges', async () => {
  const merchant = (await startDemo()).merchants[0]!
  const { setting } = merchant.part(seedRiderWork)
  const payFor = (delivery_distance: number) => riderPay(merchant, { shop_id: 302, delivery_distance })
  expect(payFor(4200)).toBe(700)

  setting.price_type = 2
  const { data: rule } = await $api.call<RiderPriceRule>('/rider/priceDetail/', { id: 1 })
  expect(rule!.out).toEqual([])
  // The stored prices belong to the other price type, so readRule empties `out` and only the base
  // amount is left.
  expect(payFor(4200)).toBe(500)
  const out = [
    { out_distance: '3', out_raise: '6', out_amount: '7' },
    { out_distance: '6', out_raise: '9', out_amount: '10' },
  ]
  const scheme = { id: 1, title: '默认规则', shops: ['0'], is_default: '1' }
  const fields = { content: JSON.stringify({ ...rule, out }), scheme: JSON.stringify(scheme) }
  await $api.call('/rider/submitPrice/', fields)
  // A range includes its start: 6000 already earns 10 yuan.
  expect([2000, 4200, 6000, 12_000].map(payFor)).toEqual([500, 700, 1000, 1000])
})

test('each step of distance and weight adds to those before it', async () => {
  const merchant = (await startDemo()).merchants[0]!
  const [rule] = merchant.part(seedRiderWork).schemes[0]!.rules
  rule!.out = [
    { out_distance: '3', out_raise: '0.2', out_amount: '0.5' },
    { out_distance: '5', out_raise: '1', out_amount: '2' },
  ]
  const payFor = (delivery_distance: number, kilograms?: number) =>
    riderPay(merchant, { shop_id: 302, delivery_distance }, kilograms)
  // For 5100: base 5, ten parts of 200 m at 0.5, and one begun kilometre at 2 make 12 yuan.
  // Passing payFor itself would turn map's index into kilograms.
  expect([3000, 3600, 5000, 5100].map((metres) => payFor(metres))).toEqual([500, 650, 1000, 1200])
  expect(payFor(3000, 6.5)).toBe(600)
})
