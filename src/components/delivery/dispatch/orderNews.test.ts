/*
 * Checks when a newly fetched answer stops a dispatch because its order has moved. Every test
 * calls `show` before `check`, since `check` compares only with answers that were shown or already
 * told.
 */
import { expect, test } from 'vitest'
import { ORDER_CHANGED, orderNews } from './orderNews'

/**
 * Local noon, in seconds: an hour more stays on the same calendar day, while 24 hours more is the
 * next day.
 */
const noon = new Date(2026, 4, 1, 12).getTime() / 1000
const HOUR = 60 * 60
const order = {
  shop_id: 302,
  address: '中关村大街27号',
  map_address: '华清嘉园***',
  delivery_distance: 2400,
  is_subscribe: 0,
  delivery_time: noon,
}
const none = (value: unknown) => Object.fromEntries(Object.keys(order).map((field) => [field, value]))

/** Whether a call is stopped if the dispatch shows one answer and the service gives the other. */
function isNews(shown: object, now: object) {
  const news = orderNews()
  news.show(shown)
  try {
    news.check(now)
  } catch (reason) {
    return reason === ORDER_CHANGED
  }
  return false
}

// Distances count as changed beyond 500 metres: 2400 to 2460 differs by 60 and passes, 2400 to
// 4100 differs by 1700 and doesn't.
test.each([
  ['another shop', { shop_id: 301 }, true],
  ['another place', { map_address: '知春路***' }, true],
  ['another house', { address: '中关村大街72号' }, true],
  ['the same masked address, but farther away', { delivery_distance: 4100 }, true],
  ['a reservation', { is_subscribe: 1 }, true],
  ['tomorrow', { delivery_time: noon + 24 * HOUR }, true],
  ['a later hour', { delivery_time: noon + HOUR }, false],
  ['a distance that was measured anew', { delivery_distance: 2460 }, false],
  ['numbers as texts', { shop_id: '302', is_subscribe: '0', delivery_time: `${noon}` }, false],
  ['the time in words', { delivery_time: '立即送达' }, false],
  ['no such fields', none(undefined), false],
  ['empty fields', none(''), false],
  ['fields without value', none(null), false],
])('%s: is the order another one? %#', (_what, change, isChanged) => {
  const changed = { ...order, ...change }
  // Both directions are tried, because a field that is empty on either side must not count as a
  // difference.
  expect([isNews(order, changed), isNews(changed, order)]).toEqual([isChanged, isChanged])
})

test('if the service always tells an order otherwise before a call, the second tap calls', () => {
  const news = orderNews()
  const other = { ...order, address: '北京市海淀区中关村大街27号' }
  news.show(order)
  expect(() => news.check(other)).toThrow()
  // Showing again makes the answer that was just told a known one, so the next `check` accepts it,
  // though still not another shop.
  news.show(order)
  news.check(other)
  expect(() => news.check({ ...other, shop_id: 301 })).toThrow()
})
