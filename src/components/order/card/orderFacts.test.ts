/*
 * Pins down what is derived from an order for display and for deciding what staff can do, such as
 * prices, phone lines and whether a meal can be reported. The tables put the limits next to each
 * other and mix numbers with numeric texts, since both have to give the same result.
 */
import { describe, expect, test } from 'vitest'
import type { Order } from '@/types/order'
import {
  balancePrice,
  deliveryDistance,
  enableDining,
  extras,
  isPhoneText,
  isSomeTime,
  orderLabel,
  secretPhone,
} from './orderFacts'

/**
 * Lets a case give only the fields that matter to it; the others are undefined.
 */
const order = (own: object) => own as Order

// A hundred fen make one yuan, so 1 reads 0.01. Large amounts get no thousands separator.
test.each([
  [1200, '12.00'],
  ['1250', '12.50'],
  [1, '0.01'],
  [1_288_850, '12888.50'],
])('%s fen read %s', (fen, text) => expect(balancePrice(fen)).toBe(text))

// The unit changes above 1000, not at it, and kilometres are rounded to one decimal: 2560 reads
// 2.6km.
test.each([
  [850, '850m'],
  [1000, '1000m'],
  [1001, '1.0km'],
  ['2560', '2.6km'],
])('%s metres read %s', (metres, text) => expect(deliveryDistance(metres)).toBe(text))

test.each([
  ['the same number, masked', '13812346021', '138****6021', ''],
  ['another number', '13812346021', '150****5678', '150****5678'],
  ['a virtual number with extension', '15012345678_8012', '138****6021', '138****6021'],
  ['none', '13812346021', undefined, ''],
  ['numbers as such', 13812346021, 13912345678, '13912345678'],
])('second phone line: %s', (_case, phone, secret_phone, shown) => {
  // The second line stays empty if the secret number is just the first one with its middle masked,
  // as it would tell staff nothing new.
  expect(secretPhone(order({ phone, secret_phone }))).toBe(shown)
})

describe('what the customer wants written', () => {
  const texts = (extra: string[], print_card: number | string) =>
    extras({ extra }, { print_card }).map(
      ({ label, isPrintable }) => `${label}${isPrintable ? ' 可打印' : ''}`,
    )

  // The position in `extra` decides the label, and empty texts are skipped. With card printing on,
  // the greeting is printable only while there is no card text; otherwise the card is.
  test.each([
    [['生日快乐'], 1, ['蛋糕祝语 可打印']],
    [['生日快乐', '爱你'], '1', ['蛋糕祝语', '贺卡 可打印']],
    [['生日快乐', '', '数字 3'], 0, ['蛋糕祝语', '蜡烛']],
    [['', '', '', '餐具'], 1, ['配件']],
  ])('%j with card printing %s', (extra, print_card, expected) => {
    expect(texts(extra, print_card)).toEqual(expected)
  })
})

// The clock stands at 200,000 ms, which is 200 s: a time of 100 has passed and 300 has not. A time
// of 0 counts as due.
test.each([
  ['due', { meal_countdown_time: 100, meal_status: 0 }, true],
  ['not due yet', { meal_countdown_time: 300, meal_status: 0 }, false],
  ['without a time', { meal_countdown_time: 0, meal_status: '0' }, true],
  ['reported', { meal_countdown_time: 0, meal_status: 1 }, false],
  ['a status that is a text', { meal_countdown_time: 0, meal_status: 'PENDING' }, false],
])('a meal can be reported: %s', (_case, times, can) => expect(enableDining(times, 200_000)).toBe(can))

// In the last row the approved photos outweigh the status `created`, which alone would give true.
test.each([
  ['ordinary', { delivery_type: 1, status: 'created' }, false],
  ['new', { delivery_type: 16, status: 'created' }, true],
  ['accepted', { delivery_type: 16, status: 'confirm' }, false],
  ['photos wait', { delivery_type: 16, status: 'confirm', order_transfer: { is_order_media: 1 } }, true],
  [
    'photos approved',
    {
      delivery_type: 16,
      status: 'created',
      order_transfer: { is_order_media: 1, media_confirm_status: '2' },
    },
    false,
  ],
])('the number is named as the receiver’s: %s', (_case, own, isNamed) => {
  expect(isPhoneText(order(own))).toBe(isNamed)
})

test('an order is called by its platform, or as entered by hand', () => {
  expect(orderLabel({ is_hand: 0, channel_tag: 'eleme', sn: '12' })).toBe('饿了么#12')
  // An unknown platform leaves just the number, without a placeholder name.
  expect(orderLabel({ is_hand: 0, channel_tag: 'unknown', sn: '12' })).toBe('#12')
  expect(orderLabel({ is_hand: 1, channel_tag: 'eleme', sn: '12' })).toBe('手工订单#12')
  expect(orderLabel(order({ is_hand: 1 }))).toBe('手工订单#')
})

// Either the time type or a collected order is enough for one line in the confirm tab, while the
// delivery tab needs neither.
test.each([
  ['created', 0, 0, false],
  ['confirm', '1', 0, true],
  ['confirm', 0, 1, true],
  ['delivery', 0, 0, true],
])('tab %s, times %s, collected %s: header in one line %s', (tab, type, is_picker, isFlat) => {
  expect(isSomeTime(order({ is_picker }), tab, { list_delivery_time_type: type })).toBe(isFlat)
})
