/*
 * Runs `useCustomerInfo` without a component: a shallow ref stands for the card's record, an
 * effect scope for the card's life, and a spy on `$api.call` for the service. The tests tap the
 * eye, replace the record or send bus events, then check what is on show and how often the service
 * was asked. `tap` moves a mocked clock on and waits for the answers; tests about late answers
 * call `getUserInfo` themselves, to act while the request is still open.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { effectScope, nextTick, shallowRef, type EffectScope } from 'vue'
import { $api } from '@/api'
import { eventBus } from '@/utils/eventBus'
import { useCustomerInfo } from './useCustomerInfo'
import type { Customer } from '@/components/order/contact/useOrderContact'

vi.mock('@/composables/useStatistic', () => ({ useStatistic: () => ({ moduleClick: vi.fn() }) }))

const masked = { phone: '138****0001', real_name: '周**', address: '文华苑***' }
const real = { phone: '13800000001', real_name: '周若谷' }
const call = vi.spyOn($api, 'call')
const record = shallowRef<Customer>({})
let scope: EffectScope
let eye: ReturnType<typeof useCustomerInfo>
/**
 * Not set back between tests: the tap limit belongs to the module and outlives each scope, so a
 * clock that went back could make it swallow a tap.
 */
let now = 0

async function tap() {
  // A step of 1,000,000 ms is far beyond the limit of one tap in 500 ms.
  vi.spyOn(performance, 'now').mockReturnValue((now += 1_000_000))
  eye.getUserInfo({ scene: 'order_list_privacy' })
  // Passes at once if the service wasn't asked at all, as `every` is true for an empty list; a tap
  // that only covers the data needs this.
  await vi.waitFor(() =>
    expect(call.mock.settledResults.every(({ type }) => type !== 'incomplete')).toBe(true),
  )
  await nextTick()
}

beforeEach(() => {
  call.mockReset().mockResolvedValue({ data: real })
  // A fresh copy, because the composable writes the unmasked data into the record itself.
  record.value = { ...masked }
  // The composable's watcher and its `onScopeDispose` need an active scope; stopping it plays the
  // part of the card going away.
  scope = effectScope()
  eye = scope.run(() => useCustomerInfo(() => record.value, { orderId: 'e7', page: 'OrderIndex' }))!
})
afterEach(() => scope.stop())

test('the eye shows the real data and puts the masked ones back, asking once', async () => {
  await tap()
  expect(record.value).toEqual({ ...masked, ...real })
  await tap()
  expect(record.value).toEqual(masked)
  await tap()
  expect([record.value.phone, eye.isShowPhone.value]).toEqual([real.phone, true])
  // The third tap used the data already loaded. Order "e7" is asked for under the path of the
  // second back end, with the "e" taken off.
  expect(call).toHaveBeenCalledExactlyOnceWith(
    expect.stringContaining('/eleme/order/getRealUserInfo/'),
    { id: '7', scene: 'order_list_privacy' },
    'get',
  )
})

test('an answer that comes when the card has gone leaves the record masked', async () => {
  let answer!: (reply: object) => void
  call.mockReturnValueOnce(new Promise((resolve) => (answer = resolve)))
  vi.spyOn(performance, 'now').mockReturnValue((now += 1_000_000))
  eye.getUserInfo()
  scope.stop()
  answer({ data: real })
  // A timer runs after all pending promise steps, so by then a late answer would have been
  // written.
  await new Promise((resolve) => setTimeout(resolve))
  expect(record.value).toEqual(masked)
})

/**
 * What is renewed, fields of the former record, fields of the new one. The second case has no mask
 * marks to compare: `unencrypted_phone` is there and equals the number on show.
 */
const renewals: [string, object, object][] = [
  ['another courier', {}, { delivery: { id: 6 } }],
  ['the same unmasked number', { phone_extend: '' }, { phone_extend: [], unencrypted_phone: '13800000001' }],
]
test.each(renewals)(
  'a record that is renewed with %s stays unmasked; covered and uncovered again, it is asked for anew',
  async (_what, former, now) => {
    record.value = { ...masked, ...former }
    await tap()
    record.value = { ...masked, ...now }
    await nextTick()
    expect([record.value.phone, eye.isShowPhone.value]).toEqual([real.phone, true])
    record.value = { ...masked, ...now, real_name: '周**' }
    await nextTick()
    await tap()
    expect(record.value).toEqual({ ...masked, ...now })
    // This tap only covered the data. As the record had been replaced, it also dropped the loaded
    // ones, so the next tap asks again.
    expect(call).toHaveBeenCalledOnce()
    call.mockResolvedValue({ data: { ...real, phone: '13811110001' } })
    await tap()
    expect(record.value.phone).toBe('13811110001')
  },
)

test('data that were covered when the record was renewed are asked for anew', async () => {
  await tap()
  await tap()
  record.value = { ...masked }
  await nextTick()
  call.mockResolvedValue({ data: { ...real, phone: '13811110001' } })
  await tap()
  expect(record.value.phone).toBe('13811110001')
})

/**
 * The last column tells whether the event puts the data in doubt. Order "7" is not "e7": the same
 * digits in the other back end are another order.
 */
const events: [string, () => void, boolean][] = [
  ['an order was changed', () => eventBus.$emit('refreshOrder', 'edit'), true],
  ['events were missed', () => eventBus.$emit('refreshOrder'), true],
  ['this order was changed here', () => eventBus.$emit('resetOrder', { id: 'e7' }), true],
  ['several orders were changed here', () => eventBus.$emit('resetOrder'), true],
  ['the app was away', () => eventBus.$emit('appResume'), true],
  ['a courier has come', () => eventBus.$emit('refreshOrder', 'pickup'), false],
  ['another order was changed here', () => eventBus.$emit('resetOrder', { id: '7' }), false],
]
const unmasked: object = { unencrypted_phone: real.phone }
test.each(events)('once %s, a number stays on show, but may be in doubt', async (_what, tell, isInDoubt) => {
  await tap()
  tell()
  // Doubt empties the data handed to other pages at once, while the number on the screen stays.
  expect([record.value.phone, eye.onSubtleOrderInfo.value]).toEqual([real.phone, isInDoubt ? {} : real])
  await tap()
  await tap()
  // Covering and uncovering asks a second time only if the loaded data were in doubt.
  expect(call).toHaveBeenCalledTimes(isInDoubt ? 2 : 1)
  tell()
  // This record brings the number itself, and it matches, so it stays on show even in doubt.
  record.value = { ...masked, ...unmasked }
  await nextTick()
  expect(record.value.phone).toBe(real.phone)
  record.value = { ...masked }
  await nextTick()
  // Without that field, doubt decides: the data in doubt are not carried over to the new record.
  expect(record.value.phone).toBe(isInDoubt ? masked.phone : real.phone)
})

const edited = () => eventBus.$emit('refreshOrder', 'edit')
/**
 * What is new, the changed fields and, where the record shows nothing, the event that tells of it.
 * The corrected number 13811110001 would be masked as 138****0001 too, so only `unencrypted_phone`
 * gives it away.
 */
const corrections: [string, object, (() => void)?][] = [
  ['another name', { real_name: '李**' }],
  ['masked digits corrected', { unencrypted_phone: '13811110001' }],
  ['a place further away', { delivery_distance: 3000 }],
  ['a note on the card that it was changed', { monitor_remind: { content: '订单内容已修改' } }],
  ['nothing that shows the edit', {}, edited],
  ['another order', { id: 'e8' }],
]
test.each(corrections)(
  'a record that is renewed with %s is masked, also if the answer comes late',
  async (_what, news, tell = () => {}) => {
    await tap()
    tell()
    record.value = { ...masked, ...news }
    await nextTick()
    expect(record.value).toEqual({ ...masked, ...news })
    expect([eye.isShowPhone.value, eye.onSubtleOrderInfo.value]).toEqual([false, {}])

    record.value = { ...masked }
    await nextTick()
    let answer!: (reply: object) => void
    call.mockReturnValueOnce(new Promise((resolve) => (answer = resolve)))
    vi.spyOn(performance, 'now').mockReturnValue((now += 1_000_000))
    eye.getUserInfo()
    // Comes after the request has begun, since `reveal` clears the doubt when it starts.
    tell()
    record.value = { ...masked, ...news }
    answer({ data: real })
    await new Promise((resolve) => setTimeout(resolve))
    expect(record.value).toEqual({ ...masked, ...news })
  },
)
