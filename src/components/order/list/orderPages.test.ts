/*
 * Pins down the rules by which order lists are sorted, joined and kept up to date. Orders are
 * reduced to an id and the few fields that a rule looks at, and `ids` turns a page into a short
 * text, so that results read as sequences such as `1 e1 2`. The tests go from the choice of back
 * ends through sorting and joining pages to replacing a page, renewing a single order, adding up
 * counters, and finding the tabs that an event makes stale.
 */
import { describe, expect, test } from 'vitest'
import type { Order } from '@/types/order'
import {
  backEndsOf,
  isStale,
  joinPages,
  orderBy,
  readOrder,
  renewOrder,
  statusMachine,
  takePage,
  sumCounters,
} from './orderPages'

const order = (id: string, fields: Partial<Order> = {}) => ({ id, ...fields }) as Order
const ids = (orders: Order[]) => orders.map(({ id }) => id).join(' ')

test.each([
  ['eleme', 1, ['eleme']],
  ['eleme', 0, ['eleme']],
  ['velmora', 1, ['main']],
  ['', '1', ['main', 'eleme']],
  ['', 0, ['main']],
  ['', undefined, ['main']],
])('source "%s" with is_eleme %s asks %s', (source, isEleme, backEnds) => {
  // A chosen source decides alone. The flag matters only without one, and counts as the text `'1'`
  // too.
  expect(backEndsOf(source, isEleme)).toEqual(backEnds)
})

test.each([
  ['1', 'b a c'],
  [6, 'c a b'],
  [4, 'a c b'],
  [16, 'b c a'],
  [undefined, 'c b a'],
])('sort code %s', (code, sorted) => {
  const orders = [
    order('a', { ctime: 2, delivery_ctime: 0, balance_price: 900, order_time: 1 }),
    order('b', { ctime: 3, delivery_ctime: 9, balance_price: 100, order_time: 2 }),
    order('c', { delivery_ctime: 5, balance_price: '800' as unknown as number, order_time: 3 }),
  ]
  // Code 1 gives the `ctime` 3, 2, none, and code 6 the reverse, so an order without `ctime` ranks
  // as the oldest. Without a code the result follows `order_time`: 3, 2, 1.
  expect(ids(orders.sort(orderBy(code)))).toBe(sorted)
})

test('pages of both back ends: each sorted by itself, no order twice, a page that did not come leaves no gap', () => {
  const at = (id: string, ctime: number) => order(id, { ctime })
  const page = (...orders: Order[]) => ({ orders, of: 1 })
  const main = [page(at('1', 9), at('2', 5)), page(at('2', 5), at('3', 4)), page(at('4', 1))]
  const eleme = [page(at('e1', 7))]
  // Leaves a hole at index 1, as when that page failed to load.
  eleme[2] = page(at('e2', 8))
  // The repeated 2 is dropped. `e2` (8) is newer than `e1` (7) but stays on the third page, as
  // orders don't move between pages.
  expect(joinPages({ main, eleme }, 1).map(ids)).toEqual(['1 e1 2', '3', 'e2 4'])
})

describe('one page of three comes anew', () => {
  // `ctime` equals the id, so a higher number is a newer order.
  const page = (text: string, of = 1) => ({
    orders: text.split(' ').map((id) => order(id, { ctime: Number(id) })),
    of,
  })
  // The cases share these pages, so `takePage` must not change them.
  const known = [page('90 80'), page('70 60'), page('50 40')]
  const take = (at: number, text: string, { isFull = true, changed = 1 } = {}) => {
    const { orders } = text ? page(text) : { orders: [] }
    // Hides the imported `isStale`. The known pages have `of` 1, so they are stale with `changed`
    // 1 but not with 0.
    const isStale = (each?: { of: number }) => !each || each.of <= changed
    return takePage(known, { at, orders, of: 2, isFull, sort: orderBy(1), isStale }).map((each) =>
      ids(each.orders),
    )
  }

  // Orders that the new page lacks move by their time: 80 is older than 90 and goes to the next
  // page, 70 is newer than 60 and goes to the one before. 60 lies between 70 and 50, where the new
  // page would have to hold it, so it is gone.
  test.each([
    ['a new order above pushed the last one down', 0, '95 90', ['95 90', '80 70 60', '50 40']],
    ['one above is gone: the first moved up', 1, '60 50', ['90 80 70', '60 50', '50 40']],
    ['one of its own is gone', 1, '70 50', ['90 80', '70 50', '50 40']],
    ['it is empty now', 1, '', ['90 80 70 60', '', '50 40']],
    ['beyond the last page that was asked for', 2, '60 50', ['90 80', '70 60', '60 50', '40']],
  ])('%s', (_name, at, text, expected) => expect(take(at, text)).toEqual(expected))

  test('what no page holds is gone', () => {
    // After a page that isn't full nothing can follow, so 40 has nowhere to go.
    expect(take(2, '60 50', { isFull: false })).toEqual(['90 80', '70 60', '60 50'])
    // The page before isn't stale and doesn't hold 70, so 70 is not put there.
    expect(take(1, '60 50', { changed: 0 })).toEqual(['90 80', '60 50', '50 40'])
  })
})

describe('a renewed order', () => {
  // The tick and the phone are added after `readOrder`, so they aren't part of what the service
  // sent.
  const first = () =>
    Object.assign(readOrder(order('7', { sn: '12' })), { is_checked: true, phone: '13800001234' })

  test('keeps its record, with what the card wrote into it, while the service sends the same', () => {
    const known = first()
    expect(renewOrder(readOrder(order('7', { sn: '12' })), known)).toBe(known)
  })

  test('is a new record, still ticked, when the service has changed it', () => {
    const renewed = renewOrder(readOrder(order('7', { sn: '12', status: 'confirm' })), first())
    expect(renewed).toMatchObject({ status: 'confirm', is_checked: true })
    // Unlike the tick, the phone is not carried over to the new record.
    expect(renewed.phone).toBeUndefined()
  })
})

test('what is off stays off as a text', () => {
  const sent = { is_again_delivery_limit: '0', is_tips: '1', media_btn_show: true } as object
  // The text `'0'` would count as true in a condition, so it must become the number 0. A real
  // boolean stays.
  expect(readOrder(order('7', sent))).toMatchObject({
    is_again_delivery_limit: 0,
    is_tips: 1,
    media_btn_show: true,
  })
})

test('counters of both back ends are added; texts count, unknown names do not', () => {
  const sum = sumCounters([
    { count: { created: '3', done: 8 }, total: 10 },
    { count: { created: 2, card: 1 }, total: '4' },
  ])
  // `'3'` and 2 must give 5, where joining them as text would give `'32'`. A counter that neither
  // sends is 0.
  expect(sum).toMatchObject({ created: 5, card: 1, cancel: 0, total: 14 })
  expect(sum).not.toHaveProperty('done')
})

test('which tabs an order event makes stale', () => {
  expect(statusMachine('done')).toEqual(['confirm', 'delivering', 'expect'])
  expect(statusMachine('delete', 'pickup')).toEqual(['pickup'])
  expect(statusMachine('meal')).toEqual([])

  const tabs = ['created', 'confirm', 'pickup', 'subscribe', 'cancel']
  const stale = (...event: [string?, string?]) => tabs.filter((tab) => isStale(tab, ...event)).join(' ')
  // `subscribe` turns stale with each event tried on these tabs, even where another tab is named.
  expect(stale('created')).toBe('created subscribe')
  expect(stale('confirm', 'pickup')).toBe('created confirm pickup subscribe')
  // The shop delivers the order itself, so it comes straight from "confirm".
  expect(stale('delivering')).toBe('confirm pickup subscribe')
  expect(stale('delete', 'cancel')).toBe('subscribe cancel')
  // A reminder must be answered, whatever the courier does.
  expect(isStale('remind', 'pickup')).toBe(true)
  // After the delivery a reminder needs no answer any more.
  expect(isStale('remind', 'done')).toBe(true)
  // The event doesn't say under which tab the order was.
  expect(stale('delete')).toBe(tabs.join(' '))
  // Unlike `delete`, `rollback` makes all these tabs stale even if it names one.
  expect(stale('rollback', 'pickup')).toBe(tabs.join(' '))
})
