/*
 * Checks the life of scan boxes in a demo world: binding by label, joining a network, and what a
 * scanned ticket sets off. Every test gets a new world, so boxes bound or settings changed in one
 * don't reach the next.
 */
import { beforeEach, expect, test } from 'vitest'
import {
  bindBox,
  boxLabels,
  boxOf,
  connectBox,
  deleteBox,
  listBoxes,
  readTicket,
  setBoxes,
} from './scanBoxes'
import { createWorld, type Merchant, type World } from './world'

let world: World
let bakery: Merchant
let florist: Merchant
const label = (code: string) => [code, boxLabels[code]] as const

beforeEach(() => {
  world = createWorld()
  ;[bakery, florist] = world.merchants as [Merchant, Merchant]
})

test('a label binds one box to one merchant, until that deletes it', () => {
  expect(() => bindBox(world, bakery, 'SB26010004', 'k3v9qa71')).toThrow('二维码无效')
  // Plain objects inherit a `constructor` key, so the lookup in boxLabels does find a value here.
  // The missing secret is what gets this refused.
  expect(() => bindBox(world, bakery, 'constructor', undefined)).toThrow('二维码无效')
  bindBox(world, bakery, ...label('SB26010004'))
  expect(() => bindBox(world, bakery, ...label('SB26010004'))).toThrow('已绑定')
  expect(() => bindBox(world, florist, ...label('SB26010004'))).toThrow('其他商户')
  const { id } = listBoxes(bakery).at(-1)!
  deleteBox(bakery, boxOf(bakery, String(id)))
  bindBox(world, florist, ...label('SB26010004'))
  // Still 0, because a newly bound box joins its network 3 seconds later.
  expect(listBoxes(florist).at(-1)).toMatchObject({ machine_code: 'SB26010004', wifi_network: 0 })
})

test('a box that does not answer takes no network', () => {
  setBoxes(bakery, 'silent')
  expect(() => connectBox(boxOf(bakery, '7001'))).toThrow('没有响应')
  // Silencing also clears joinsAt, so box 7001, which began online, counts as offline too.
  expect(listBoxes(bakery).map(({ wifi_network }) => wifi_network)).toEqual([0, 0])
  setBoxes(bakery, 'online')
  expect(listBoxes(bakery).map(({ wifi_network }) => wifi_network)).toEqual([1, 1])
})

test.each([
  [1, 1, 0],
  [2, 0, 1],
  [3, 1, 1],
])(
  'a ticket that is read: with setting %i the meal is ready %i times, couriers are called %i times',
  (scan_box_type, meals, calls) => {
    // readTicket needs a box online, which the bakery has from its seed.
    const order = bakery.orders.find(({ status, meal_status }) => status === 'confirm' && !meal_status)!
    order.meal_countdown_time = 0
    bakery.setting.scan_box_type = scan_box_type
    readTicket(bakery, order)
    expect([order.meal_status, order.deliveries.length]).toEqual([meals, calls])
  },
)
