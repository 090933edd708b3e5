/*
 * Checks which numbers of an order are offered, how goods are counted and which number is dialled
 * in the end. The dialling tests replace the request and the dialler, and some fill `masked` by
 * hand as if the order had been unmasked on the screen. That entry decides the path: a single
 * number that was never masked is dialled at once, while others go through a request first.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { $api } from '@/api'
import { countGoods, countGroupGoods } from '@/components/order/goods/goods'
import { phoneText } from '@/utils/phone'
import { platform } from '@/platform'
import { phoneEntries, type PhoneRecord } from './phones'
import { masked, useOrderContact } from './useOrderContact'

// Numbers are turned into text before they are compared, so a booker's 138 isn't listed twice,
// whether it comes as a number or a string. Hints are dropped if either delivery type is 16; in
// the last row only the original one is, and nothing remains.
test.each([
  ['a mobile number', { phone: '13800001111' }, '手机号码 13800001111'],
  ['a virtual number', { phone: '13800001111_2233' }, '虚拟号码 13800001111 转 2233'],
  [
    'all that there are',
    { phone: '138****1111', backup_phone: '139****2222', phone_extend: '137****3333' },
    '手机号码 138****1111, 备用号码 139****2222, 预订人电话 137****3333',
  ],
  ['the booker being the customer', { phone: '138', phone_extend: '138' }, '手机号码 138'],
  ['numbers as such', { phone: 138, phone_extend: '138' }, '手机号码 138'],
  [
    'hints of an extra order',
    { phone: '接单后可见', backup_phone: '返图后可见', phone_extend: '137', delivery_type: 16 },
    '预订人电话 137',
  ],
  ['nothing but a hint', { phone: '返图后可见', delivery_type: 1, origin_delivery_type: 16 }, ''],
])('the numbers of an order with %s', (_name, order, shown) => {
  const entries = phoneEntries({ id: '1', ...order } as PhoneRecord)
  expect(entries.map(({ name, phone }) => `${name} ${phoneText(phone)}`).join(', ')).toBe(shown)
})

test('goods are counted by piece, those of a merged order by line', () => {
  const lines = [{ number: 2 }, { number: '3' }, { number: '' }].map((line) => ({
    goods_name: '',
    thumb: '',
    thumbnail: '',
    ...line,
  }))
  // 2, "3" and an empty text add up to 5: text counts by its value, and an empty one as nothing.
  expect(countGoods({ goods: lines })).toBe(5)
  expect(countGoods({})).toBe(0)
  // Three lines, two lines and an order without goods make 5, whatever the pieces in them.
  expect(countGroupGoods({ 1: { goods: lines }, 2: { goods: lines.slice(1) }, 3: {} })).toBe(5)
})

// The columns after the name are the number in the record, what the service had sent in its place,
// and the number to be dialled. In the last row both are the same plain number, so no request is
// made and the service's 13800000002 never comes into play.
test.each([
  ['masked', '138****0001', undefined, '13800000002'],
  ['unmasked on the screen, and corrected since', '13800000001', '138****0001', '13800000002'],
  ['never masked, though the address was', '13800000001', '13800000001', '13800000001'],
])('a number that is %s is dialled as it is now', async (_what, phone, sent, dialled) => {
  vi.spyOn($api, 'call').mockResolvedValue({ data: { phone: '13800000002' } })
  const dial = vi.spyOn(platform.system, 'dial').mockReturnValue()
  const order = { id: '7', phone } as PhoneRecord
  if (sent) masked.set(order, { phone: sent })
  await useOrderContact().callPhoneWithOrder({ order })
  expect(dial).toHaveBeenLastCalledWith(dialled)
})

test.each([
  ['a line', () => Promise.reject({ message: '网络开小差', isUnsent: true })],
  ['an answer', () => new Promise<never>(() => {})],
])('without %s an unmasked number is dialled, also if its card has gone meanwhile', async (_what, answer) => {
  // The request in the second row never settles, so only the 2000 milliseconds of `PATIENCE` end
  // the wait.
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  vi.spyOn($api, 'call').mockImplementation(answer)
  const dial = vi.spyOn(platform.system, 'dial').mockClear().mockReturnValue()
  const order = { id: '7', phone: '13800000001' } as PhoneRecord
  masked.set(order, { phone: '138****0001' })
  const calling = useOrderContact().callPhoneWithOrder({ order })
  // Masks the record again while the call is waiting. The number must come from the copy made
  // before, or 138****0001 would be dialled.
  Object.assign(order, masked.get(order))
  await vi.advanceTimersByTimeAsync(2000)
  await calling
  expect(dial.mock.calls).toEqual([['13800000001']])
})

test.each([
  ['the customer', { phone: '138****0001' }],
  ['the booker, beside a hint', { phone: '接单后可见', phone_extend: '138****0001', delivery_type: 16 }],
])('the masked number of %s is never dialled, but waits for the service', async (_whose, numbers) => {
  const refusal = { errno: 4, message: '今日查看次数已用完' }
  vi.spyOn($api, 'call').mockRejectedValue(refusal)
  const dial = vi.spyOn(platform.system, 'dial').mockClear().mockReturnValue()
  const order = { id: '7', ...numbers } as PhoneRecord
  // With an asterisk in the record, the request is awaited without time limit or fallback, so the
  // refusal reaches the caller as it is.
  await expect(useOrderContact().callPhoneWithOrder({ order })).rejects.toBe(refusal)
  expect(dial).not.toHaveBeenCalled()
})
