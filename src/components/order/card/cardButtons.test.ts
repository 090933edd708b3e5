/*
 * Checks which footer buttons an order gets by turning the whole row into one string, so a change
 * in text, sequence, highlight or dimming fails a case. The tables vary the tab and order fields
 * first, then the staff's rights, then the chosen shortcut. The handlers behind the buttons are
 * not run here.
 */
import { expect, test } from 'vitest'
import { ORDER_CARD_CUSTOM_ACTIONS } from '@/lib/const/orderCardAction'
import type { Order } from '@/types/order'
import { cardButtons, type CardRights } from './cardButtons'

/**
 * The starting rights of each case, without quick dispatch or a shortcut, so that a row names only
 * what differs.
 */
const all: CardRights = { canDispatch: true, canIgnore: true, isQuick: false }
const { ignore, edit, delivery_oneself, none } = ORDER_CARD_CUSTOM_ACTIONS

/** Texts of the buttons: the primary ones in brackets, dimmed ones with "-". */
function buttons(tab: string, order: object, rights: Partial<CardRights> = {}) {
  // `order` is spread last, so a row can replace `status`. The audit, remind and meal rows need
  // that, because those tabs are not statuses themselves.
  const record = { status: tab, delivery: {}, is_group: 0, ...order } as Order
  return cardButtons(record, tab, { ...all, ...rights })
    .map(({ text, mark = '', rest = '', type, isDim }) => {
      const whole = `${isDim ? '-' : ''}${text}${mark}${rest}`
      // Both 'primary' and 'success' give brackets, which is why 确认接单 and 确认订单 look alike in the
      // expected texts.
      return type ? `[${whole}]` : whole
    })
    .join(' ')
}

const extra = { delivery_type: 16 }
/**
 * `is_group` 2 and `pid` 0 are both needed to reach the appointment counter, which then reads 3/4
 * in place of the buttons for the status.
 */
const group = { is_group: 2, pid: 0, order_group: { appointment_num: 3, total_num: 4 } }

// Some flags are given as texts, such as '2' or '0', because the code has to treat them like the
// numbers.
test.each([
  ['created', {}, '打印小票 [确认订单]'],
  ['created', { print_num: '2' }, '再次打印(2) [确认订单]'],
  ['created', { ...extra, is_subscribe: 1 }, '[确认接单]'],
  ['created', { flower_cabinet: { storage_code: '6' } }, '[确认接单]'],
  ['confirm', { is_picker: 1 }, '[自提完成]'],
  ['confirm', {}, '[配送下单]'],
  ['confirm', { ...extra, is_subscribe: 1 }, '取消订单 [配送下单]'],
  ['confirm', group, '剩余次数：3/4'],
  ['delivery', {}, '取消配送 [再次配送]'],
  ['delivery', { is_tips: 1 }, '取消配送 加小费 [再次配送]'],
  ['delivery', { is_tips: 1, has_tip: 1, is_diff_tip: 1 }, '取消配送 追加小费 [再次配送]'],
  ['delivery', { is_tips: 1, has_tip: 1, tip: 5 }, '取消配送 已加5元小费 [再次配送]'],
  ['pickup', {}, '取消配送 联系骑手'],
  ['delivering', {}, '取消配送 联系骑手'],
  ['delivering', { delivery: { logistic_tag: 'oneself' } }, '取消配送 [完成配送]'],
  ['expect', {}, '忽略配送 [再次配送]'],
  ['done', {}, ''],
  ['cancel', { after_service_type: 0, cancel_status: 0 }, '同意取消 [拒绝取消]'],
  ['cancel', { after_service_type: 1, cancel_status: '0' }, '同意退款 [拒绝退款]'],
  ['cancel', { after_service_type: 2, cancel_status: 0 }, '仅退款 退款并退货 [拒绝申请]'],
  ['cancel', { after_service_type: 2, cancel_status: 20 }, '同意退款 [拒绝退货]'],
  ['cancel', { after_service_type: 0, cancel_status: 20 }, ''],
  ['cancel', { after_service_type: 1, cancel_status: 10 }, ''],
  ['audit', { status: 'confirm', is_audit: 0 }, '同意 [拒绝]'],
  ['audit', { status: 'confirm', is_audit: 1 }, ''],
  ['remind', { status: 'delivering' }, ''],
  ['meal', { status: 'confirm', cancel_disabled: 1 }, '-取消配送 [配送下单]'],
  ['meal', { status: 'delivery', send_disabled: '1' }, '取消配送 [-配送下单]'],
])('tab %s, %j: %s', (tab, order, expected) => expect(buttons(tab, order)).toBe(expected))

test.each([
  ['confirm', { canDispatch: false, isQuick: true }, ''],
  ['confirm', { isQuick: true }, '配送下单 [一键下单]'],
  ['expect', { canDispatch: false }, '忽略配送'],
  ['expect', { canIgnore: false }, '[再次配送]'],
  ['meal', { canDispatch: false }, '取消配送'],
])('tab %s for staff with %j: %s', (tab, rights, expected) => expect(buttons(tab, {}, rights)).toBe(expected))

test.each([
  [ignore, {}, '忽略配送 [配送下单]'],
  [none, {}, '[配送下单]'],
  [edit, { is_group: 1 }, '-修改订单 [配送下单]'],
  [delivery_oneself, {}, '自配送 [配送下单]'],
  [delivery_oneself, { is_open_rider: 1 }, '[配送下单]'],
])('the chosen shortcut $name on %j', (shortcut, order, expected) => {
  expect(buttons('confirm', order, { shortcut })).toBe(expected)
})

test('an extra order has no quick dispatch: its photos come first', () => {
  // The order counts as extra, so `isQuick` adds no second button and the plain dispatch keeps the
  // highlight.
  expect(buttons('confirm', extra, { isQuick: true })).toBe('[配送下单]')
})
