/*
 * Follows a level from its stored record into the form and back into the fields that are sent.
 * Amounts pass through yuan on the way and have to come out as the same number of fen.
 */
import { expect, test } from 'vitest'
import { levelFields, readLevel, typedOver } from './fields'

/**
 * One id is a number and the other a string; the form keeps both as they are and joins them to
 * "7,8".
 */
const stored = { id: 3, name: '裱花', account_list: [{ account_id: 7 }, { account_id: '8' }] }

// Only the middle case turns its zeros into "不限制", because of `disable_del`, and that word is read
// back as 0.
test.each([
  ['with parts of a yuan', { order_number: '3', amount: 1250 }, { order_number: 3, amount: 1250 }],
  [
    'that everybody begins with',
    { order_number: '0', amount: 0, disable_del: 1 },
    { order_number: 0, amount: 0 },
  ],
  ['without limits', { order_number: 0, amount: '0' }, { order_number: 0, amount: 0 }],
])('a level %s is saved as it was stored', (_kind, limits, sent) =>
  expect(levelFields(readLevel({ ...stored, ...limits }))).toEqual({
    name: '裱花',
    account_ids: '7,8',
    ...sent,
  }),
)

// Both fields get the same text. For "12.5" parseInt stops at the point and gives 12 orders, while
// the amount becomes 1250 fen. Text that doesn't start with a number gives null rather than 0,
// which would lift the limit.
test.each([
  ['', null, null],
  ['不限', null, null],
  ['12.5', 12, 1250],
  ['0.29元', 0, 29],
])('typed as a limit, "%s" is %s orders or %s fen', (typed, order_number, amount) =>
  expect(levelFields({ ...readLevel(), order_number: typed, amount: typed })).toMatchObject({
    order_number,
    amount,
  }),
)

// Only the exact word counts as no limit, so a field left with "不限" has to end up empty. The whole
// word coming back unchanged must be kept.
test.each([
  ['behind the word', '不限制1', '1'],
  ['within it', '不2限制', '2'],
  ['once a part of it is deleted', '不限', ''],
  ['by nobody, as the service has no limit', '不限制', '不限制'],
])('a number typed %s takes its place', (_where, typed, limit) =>
  expect(typedOver('不限制', typed)).toBe(limit),
)
