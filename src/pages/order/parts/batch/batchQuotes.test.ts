/*
 * Checks how the rows of a quote are matched to the orders asked for, and how one row becomes a
 * dispatch request.
 */
import { expect, test } from 'vitest'
import { API_ELEME } from '@/config/settings'
import { batchRequest, quotedOrders } from './batchQuotes'

/**
 * The rows are in reverse order and mix numbers with strings, so neither position nor strict
 * equality of ids would find them.
 */
const rows = [
  { order_id: 13, amount: 9.2, preId: 'b' },
  { order_id: 'e12', amount: '0.29', preId: 'a' },
]

test.each([
  ['each order gets its own row, with or without the "e"', ['e12', 'e13'], rows, ['a', 'b']],
  ['an order without a price makes the quote useless', ['e12', 'e14'], rows, undefined],
  ['so does an empty quote', ['e12'], '' as never, undefined],
])('%s', (_rule, ids, orders, expected) => {
  expect(quotedOrders(ids, { total_fee: 0, orders })?.map(({ preId }) => preId)).toEqual(expected)
})

// In floating point 0.29 * 100 is 28.999999999999996, so cutting off the decimals would send 28.
test('yuan become whole fen, and the id loses its "e" on its own back end', () => {
  const provider = { id: 7, tag: 'dada', name: '达达秒送' }
  const common = { logisticId: 7, logisticTag: 'dada', isNotify: false, sendMode: 'batch' }
  expect(batchRequest('e12', provider, rows[1]!)).toEqual({
    url: `${API_ELEME}/delivery/submit/`,
    fields: { id: '12', amount: 29, preId: 'a', ...common },
  })
  expect(batchRequest('12', provider, { order_id: 12, amount: 8 })).toEqual({
    url: '/delivery/submit/',
    fields: { id: '12', amount: 800, preId: '', ...common },
  })
})
