/*
 * Checks which actions an order offers, under which names and in which order, for different
 * statuses, rights and entry pages. Each case merges a few order fields into neutral defaults,
 * runs `getOrderActions` and compares the names as one string. A last test covers the shortcuts on
 * order cards.
 */
import { expect, test } from 'vitest'
import type { AccountInfo } from '@/types/account'
import type { Order } from '@/types/order'
import { getOrderActions } from './order'
import { getOrderCardCustomActions } from './orderCardAction'

const admin: AccountInfo = { type: '1' }
/**
 * `access` is a comma-separated list of right numbers. The case with `clerk('44')` also shows that
 * 44 must not pass for right 4, as a plain substring search would let it.
 */
const clerk = (access: string): AccountInfo => ({ type: '8', access })
const none = { cancel_status: 0, print_num: 0, meal_status: 0 }

/**
 * `more` supplies the print setting and the entry page; left out, both are undefined, so no card
 * is printed and rollback isn't restricted.
 */
const offered = (
  order: Partial<Order>,
  account = admin,
  more: { entry?: string; print_card?: number } = {},
) =>
  getOrderActions({ ...none, ...order } as Order, {
    account,
    setting: { print_card: more.print_card },
    mealTypeText: '拣货',
    entry: more.entry,
  })
    .map(({ name }) => name)
    .join(' ')

// The first two items of a case fill the test title; the rest are passed on as the arguments of
// `offered`.
test.each<[string, string, ...Parameters<typeof offered>]>([
  ['a new order', '确认订单 打印小票 修改订单 撤回订单 删除订单 操作记录', { status: 'created' }],
  [
    'one printed before, with a remark',
    '确认订单 再次打印(2) 打印贺卡 修改订单 撤回订单 删除订单 售后理赔 操作记录',
    { status: 'created', print_num: 2, user_remark: '少糖', able_claim: 1 },
    admin,
    { print_card: 1 },
  ],
  [
    'one to collect',
    '自提完成 打印小票 操作记录',
    { status: 'confirm', is_picker: 1 },
    clerk('4'),
    { entry: 'order_query' },
  ],
  [
    'one to dispatch',
    '配送下单 打印小票 拣货 撤回订单 操作记录',
    { status: 'confirm', meal_btn_show: 1 },
    clerk('4'),
  ],
  [
    'the same for who may not dispatch',
    '打印小票 已拣货 撤回订单 操作记录',
    { status: 'confirm', meal_btn_show: 1, meal_status: 1 },
    clerk('44'),
  ],
  [
    'one that its shop brings',
    '取消配送 完成配送 打印小票 撤回订单 操作记录',
    { status: 'delivering', delivery: { logistic_tag: 'oneself' } },
    clerk('4'),
  ],
  [
    'one whose goods come back',
    '取消配送 再次配送 物品送回 打印小票 撤回订单 操作记录',
    { status: 'delivering', delivery: { logistic_tag: 'dada', status: 53 } },
    clerk('4'),
  ],
  [
    'one on its way, of whose delivery nothing is known',
    '取消配送 再次配送 打印小票 撤回订单 操作记录',
    { status: 'delivering' },
    clerk('4'),
  ],
  [
    'a cancel request',
    '同意取消 拒绝取消 配送跟踪 打印小票 撤回订单 操作记录',
    { status: 'cancel' },
    clerk(''),
  ],
  [
    'an answered one',
    '配送跟踪 打印小票 撤回订单 操作记录',
    { status: 'cancel', cancel_status: 20 },
    clerk(''),
  ],
  [
    'a finished one',
    '打印小票 撤回订单 操作记录 帮我取货',
    { status: 'done' },
    { ...clerk('60'), is_show_take_goods: 1 },
  ],
  ['a deleted one', '撤回订单 操作记录', { status: 'delete' }],
  ['a reminder', '', { status: 'remind' }],
])('%s offers: %s', (_order, names, ...given) => {
  // Comparing the joined string checks the order of the actions too, not just which ones are
  // present.
  expect(offered(...given)).toBe(names)
})

test('a staff member chooses among the shortcuts that its rights cover', () => {
  // `none` stays available beside the two shortcuts that these rights open.
  expect(Object.keys(getOrderCardCustomActions(clerk('44,45')))).toEqual(['edit', 'print', 'none'])
  expect(Object.keys(getOrderCardCustomActions(admin))).toHaveLength(5)
})
