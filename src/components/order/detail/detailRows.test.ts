/*
 * Checks the texts of the income, order and delivery rows. Each record holds just the fields that
 * its case needs, and `read` joins label and text, so one comparison covers which rows appear,
 * their order and their wording.
 */
import { expect, test } from 'vitest'
import type { OrderDetail } from '@/types/orderDetail'
import type { DetailRow } from '@/components/kit/DetailRows.vue'
import { deliveryRows, incomeRows, orderRows } from './detailRows'

const read = (rows: DetailRow[]) => rows.map(({ label, text }) => `${label} ${text}`)
const order = (own: object) => own as OrderDetail

test('amounts of 0 are left out, but for what was paid and what is left', () => {
  // Amounts come in hundredths: 12800 reads 128 and 350 reads -3.5. `balance_price` is missing,
  // yet its row shows 0.
  expect(read(incomeRows(order({ fee: { user_fee: 0, coupon_fee: 350 }, total_price: 12_800 })))).toEqual([
    '订单原价 128',
    '顾客实付 0',
    '活动补贴 -3.5',
    '商家实收 0',
  ])
})

/**
 * Months count from 0, so 2 is March. The time is local, which keeps 18:05 the same in every time
 * zone.
 */
const time = new Date(2026, 2, 7, 18, 5).getTime() / 1000
// A gap of 30 seconds counts as at once, while one of exactly 60 doesn't.
test.each([
  ['at once', { order_time: 1000, delivery_time: 1030 }, '立即送达'],
  ['later', { order_time: 1000, delivery_time: 1060, delivery_time_format: '今天 12:30' }, '今天 12:30'],
  ['picked up', { is_picker: 1, picker_time: 0 }, '到店自提'],
  ['picked up at a time', { is_picker: 1, picker_time: time }, '到店自提 · 预计18:05自提'],
])('when the customer expects an order: %s', (_name, own, text) => {
  expect(read(orderRows(order(own)))).toEqual([`期望送达 ${text}`])
})

test('a delivery tells what is known of it', () => {
  const delivery = { id: 7, logistic_name: '闪送', send_fee: 1600, tip: '0', delivery_phone: '137' }
  // The tip of '0' is dropped, and so is the finishing time, since the status isn't "done".
  expect(read(deliveryRows(order({ delivery, finished_time: '18:40' })))).toEqual([
    '配送方式 闪送',
    '配送费用 16',
    '骑手电话 137',
  ])
  expect(read(deliveryRows(order({ delivery, status: 'done', finished_time: '18:40' }))).at(-1)).toBe(
    '完成时间 18:40',
  )
  expect(deliveryRows(order({ delivery: {} }))).toEqual([])
})
