/*
 * Covers the pure functions behind picking several orders together: how tabs are made from the
 * service's titles, and which ticks survive when goods are read again. `keepMarks` takes the new
 * goods first and the old ones second, and `tickedLines` shows what is left to send.
 */
import { expect, test } from 'vitest'
import type { PickBatchOrders, PickGoods } from '@/types/pick'
import { keepMarks, readPages, tickedLines } from './goods'

test('one page for all orders comes first, however the service names it; the keys keep all their digits', () => {
  // JavaScript lists small integer keys first in ascending order, so `0` precedes `88` although it
  // is written later. The long key is no array index and keeps its place after them.
  expect(readPages({ 88: '12', 0: '全部订单', '90071992547409931': 7 })).toEqual([
    { key: '0', title: '全部订单' },
    { key: '88', title: '#12' },
    { key: '90071992547409931', title: '#7' },
  ])
  // Fewer than two entries always give the one tab for all orders, so even order `88` loses its
  // own key here.
  for (const orders of [undefined, {}, { 88: '12' }, { all: '全部订单' } as PickBatchOrders]) {
    expect(readPages(orders)).toEqual([{ key: '0', title: '全部订单' }])
  }
})

const goods = (...goodsArr: PickGoods[]) => ({ default: { goodsArr } })
const milk: PickGoods = { goods_id: 1, sku_code: 'L', number: '2' }

test.each([
  ['is still to be picked', {}, true],
  ['was picked by a colleague', { is_pick: '1' }, false],
  ['is wanted by one more order', { number: 3 }, false],
  ['is wanted by one order less', { number: 1 }, true],
  ['is another size', { sku_code: 'S' }, false],
])('goods that are read again: a tick on what %s', (_, news, stays) => {
  // The old quantity is 2: with 3 wanted the basket holds too little and the tick goes, with 1 it
  // holds enough.
  const next = keepMarks(goods({ ...milk, ...news }), goods({ ...milk, is_checked: true }))
  expect(tickedLines(next)).toHaveLength(stays ? 1 : 0)
})

test('a tick also stays when some of the same goods are picked already', () => {
  // Both lines share one key. If picked lines weren't skipped, the second one, without a tick,
  // would replace the first in the map of old lines.
  const twice = (first: PickGoods) => goods(first, { ...milk, is_pick: 1 })
  expect(tickedLines(keepMarks(twice({ ...milk }), twice({ ...milk, is_checked: true })))).toHaveLength(1)
})

test('what was picked is neither confirmed nor reported', () => {
  const lines = goods({ ...milk, is_checked: true }, { ...milk, is_checked: true, is_pick: 1 }, milk)
  expect(tickedLines(lines)).toEqual([lines.default.goodsArr[0]])
})
