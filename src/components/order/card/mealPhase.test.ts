/*
 * Checks the sentence that `mealText` gives for an order's preparation, against a fixed clock so
 * that the counts are exact. The cases cover orders with only a deadline, then those with a
 * warning time, then other words for the phases.
 */
import { expect, test } from 'vitest'
import { mealText, type MealTimes } from './mealPhase'

/**
 * In seconds, like the order's times, while `mealText` takes `now` in milliseconds. A deadline of
 * `at + 299` therefore reads 04:59.
 */
const at = 1_700_000_000
const cooking = { preparing: '备餐', ready: '出餐' }
const text = (order: Partial<MealTimes>, words = cooking) =>
  mealText({ meal_status: 0, meal_countdown_time: 0, meal_warning_time: 0, ...order }, at * 1000, words)

test.each([
  ['before its time', { meal_countdown_time: at + 299 }, '备餐中,04:59后可出餐'],
  ['more than an hour before', { meal_countdown_time: at + 3900 }, '备餐中,65:00后可出餐'],
  ['when due', { meal_countdown_time: at }, '备餐中,请及时出餐'],
  ['without a time', {}, '备餐中,请及时出餐'],
  ['reported', { meal_status: 1 }, '已出餐'],
])('plain, %s', (_case, order, shown) => expect(text(order)).toBe(shown))

test.each([
  ['before the warning', 600, 900, 0, '备餐中,10:00后可出餐'],
  ['in the warning', -180, 240, 0, '备餐预警,剩余04:00'],
  ['late', -600, -307, 0, '待出餐,已超时05:07'],
  ['late by hours', -9000, -3907, 0, '待出餐,已超时01:05:07'],
  ['the warning is not before the deadline', -10, -10, 0, '待出餐,已超时00:10'],
  ['reported before the warning', 600, 900, 1, '备餐中,10:00后可出餐'],
  ['reported', -600, 240, 1, '已出餐'],
  ['a status that is a text', -600, -240, 'PENDING', ''],
])('with a warning, %s', (_case, warning, due, meal_status, shown) => {
  // The rows give offsets from now: a `due` of -307 passed 307 seconds ago and reads 05:07.
  const times = { meal_warning_time: at + warning, meal_countdown_time: at + due }
  expect(text({ ...times, meal_status, meal_warning_time_show: 1 })).toBe(shown)
})

test('with a warning but no deadline nothing is late', () => {
  expect(text({ meal_warning_time_show: 1 })).toBe('备餐中,请及时出餐')
})

test('shops that pick goods say so', () => {
  expect(text({ meal_countdown_time: at + 60 }, { preparing: '拣货', ready: '拣货' })).toBe(
    '拣货中,01:00后可拣货',
  )
})
