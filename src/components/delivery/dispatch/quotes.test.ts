/*
 * Follows a courier company's entry through a dispatch: its answer is written into it, extras and
 * packages are settled, and the requests for price and dispatch are built from it. The request
 * builders only return a URL and fields, so they are compared as plain objects and nothing is
 * sent. Many results depend on the style: `rowStyle` stands for the page, `columnStyle` for the
 * popup. `takeQuote`, `takeFailure` and the presets change the entry they get, so tests that use
 * them build a new one with `provider`.
 */
import { describe, expect, test, vi } from 'vitest'
import { API_ELEME } from '@/config/settings'
import type { DeliveryQuote, DispatchEntry } from '@/types/delivery'
import { followDay } from '@/utils/currentDay'
import { chosenExtras, presetExtras, presetPackages } from './extras'
import {
  getDeliveryTime,
  pickedTime,
  quoteRequest,
  takeFailure,
  takeQuote,
  type DispatchForm,
} from './quotes'
import { agentRequest, dispatchRequest } from './requests'
import { columnStyle, rowStyle } from './style'

const form: DispatchForm = {
  tip: 3,
  weight: 2,
  remark: '轻放',
  deliveryTime: 0,
  rider: { id: 7 },
}
const provider = (own: Partial<DispatchEntry> = {}): DispatchEntry => ({
  id: 5,
  tag: 'dada',
  name: '达达',
  type: 1,
  ...own,
})

test('a time that was picked before midnight stays on its day, which has another name then', () => {
  vi.useFakeTimers({ now: new Date(2026, 1, 28, 23, 56) })
  // `pickedTime` names days relative to the shared `currentDay`, so `followDay` has to run after
  // each change of the clock.
  followDay()
  const names = ['明天 09:30', '今天 23:59', '今天 立即发单']
  const times = names.map((name) => {
    const [date = '', time = ''] = name.split(' ')
    // The last name has no colon, so no minutes are found and the time becomes 0, which
    // `pickedTime` shows as now on any day.
    return getDeliveryTime({ date, time }, new Date())
  })
  const shown = () => times.map((time) => Object.values(pickedTime(time, '立即发单')).join(' '))
  // "明天" is the 28th plus one; `Date` carries day 29 of this February over to 1 March.
  expect(times[0]).toBe(new Date(2026, 2, 1, 9, 30).getTime() / 1000)
  expect(shown()).toEqual(names)
  vi.setSystemTime(new Date(2026, 2, 1, 0, 2))
  followDay()
  // 23:59 now lies one day before the current day, so its index is -1, no name is found and the
  // date is written out.
  expect(shown()).toEqual(['今天 09:30', '02-28 23:59', '今天 立即发单'])
  vi.useRealTimers()
  // The current day is shared by the whole module, so it is taken again from the real clock for
  // the tests that follow.
  followDay()
})

describe('a provider’s answer', () => {
  // Each row holds the name, the answer, then the entry expected on the page and in the popup.
  // With code 8100 the price of 9 stays known in both, but only the popup keeps the tick. An
  // answer without a price unticks in both, but counts as a failure only in the popup.
  const cases: [string, Partial<DeliveryQuote>, object, object][] = [
    ['a price', { amount: '8.5' }, { amount: 8.5, is_checked: true }, { amount: 8.5, is_checked: true }],
    [
      'a refusal',
      { code: 5011 },
      { message: '计价失败', is_checked: false, isFailed: true },
      { message: '计价失败', is_checked: false, isFailed: true },
    ],
    [
      'a refusal with an amount of 0',
      { code: 5011, amount: 0, message: '超出范围' },
      { amount: undefined, message: '超出范围' },
      { amount: undefined, isFailed: true },
    ],
    [
      'an empty account',
      { amount: 9, code: '8100', message: '余额不足' },
      { code: 8100, is_checked: false, isFailed: true },
      { code: 8100, is_checked: true, isFailed: false },
    ],
    ['no price', {}, { is_checked: false, isFailed: false }, { is_checked: false, isFailed: true }],
  ]
  test.each(cases)('%s', (_name, quote, onPage, inPopup) => {
    const answers = [rowStyle, columnStyle].map((style) => {
      // The entry starts ticked, because a missing price only matters for a ticked company, and
      // each style needs its own entry as `takeQuote` writes into it.
      const entry = provider({ is_checked: true })
      takeQuote(entry, quote, style)
      return entry
    })
    expect(answers).toMatchObject([onPage, inPopup])
  })

  test('own riders may cost nothing; a former failure is forgotten', () => {
    const rider = provider({ tag: 'rider', is_checked: true })
    takeFailure(rider)
    expect(rider).toMatchObject({ is_checked: false, message: '计价失败' })
    // `takeQuote` can keep a tick or remove it, but never sets one, so the tick that the failure
    // removed must be put back first.
    rider.is_checked = true
    // A price of 0 would untick a courier company; the tag "rider" is exempt, and only for that
    // tag is `dispatch_type` taken over.
    takeQuote(rider, { amount: 0, dispatch_type: 1 }, columnStyle)
    expect(rider).toMatchObject({ is_checked: true, isFailed: false, message: '', dispatch_type: 1 })
  })
})

describe('what a dispatch includes', () => {
  // In the entry's own fields 2 presets an extra as on and 1 as off. An own `is_direct` of 1
  // therefore overrules the group "direct".
  test.each([
    ['offered as on', { is_insure: 2 }, { insure: 1 }],
    ['offered as off', { is_insure: 1 }, { insure: 0 }],
    ['by the group', { group_value: 'direct' }, { direct: 1, car: 0 }],
    ['but the provider’s own word counts', { group_value: 'direct', is_direct: 1 }, { direct: 0 }],
  ])('%s', (_rule, own, extras) => {
    const entry = provider(own)
    presetExtras(entry)
    expect(chosenExtras(entry)).toMatchObject(extras)
  })

  test('packages decide once the provider is ticked', () => {
    const service_pkg_list = [{ type: 'is_insure' as const, title: '保价' }]
    const entry = provider({ is_insure: 2, service_pkg_list })
    presetExtras(entry)
    presetPackages(entry)
    // The package now contradicts the preset extra: insurance stays 1 while the entry is unticked
    // and becomes 0 with the tick.
    entry.service_pkg_list![0]!.is_checked = false
    expect(chosenExtras(entry).insure).toBe(1)
    entry.is_checked = true
    expect(chosenExtras(entry).insure).toBe(0)
  })
})

test('an order of the second back end is priced and sent there, without its "e"', () => {
  // Type 4 changes only the path of the price request; the dispatch goes to the usual submit path.
  const entry = provider({ is_car: 2, car: 1, type: 4 })
  const quote = quoteRequest('e42', entry, form, rowStyle)
  expect(quote.url).toBe(`${API_ELEME}/delivery/ckPrice/`)
  expect(quote.fields).toMatchObject({ id: '42', tip: 3, weight: 2, logisticId: 5, car: 1, fromDoor: 0 })
  const sent = dispatchRequest({ orderId: 'e42', entries: [entry], form }, rowStyle)
  expect([sent.url, sent.fields.id]).toEqual([`${API_ELEME}/delivery/submit/`, '42'])
  expect(agentRequest('e42', [entry, provider({ tag: 'uupt' })], form)).toMatchObject({
    url: `${API_ELEME}/agent/submit/`,
    fields: { id: '42', logistic_tag: 'dada,uupt' },
  })
})

describe('the dispatch', () => {
  const insurance = { type: 'is_insure' as const, title: '保价', is_checked: true }
  // `fee` and `amount` differ by one fen, which shows the source of the price: the page sends
  // `fee` as it is, 830, and the popup converts 8.29 yuan to 829.
  const entry = provider({
    amount: 8.29,
    fee: 830,
    preId: 'p1',
    is_checked: true,
    service_pkg_list: [insurance, { ...insurance, type: 'is_cake', is_checked: false }],
  })

  test('of one provider carries its price in fen, and no rider of the merchant', () => {
    const page = dispatchRequest(
      { orderId: '42', entries: [entry], form, resend: true, status: 'expect' },
      rowStyle,
    )
    expect(page.fields).toMatchObject({
      amount: 830,
      preId: 'p1',
      dispatcherId: 0,
      tip: 3,
      resendConfirm: 1,
      currentStatus: 'expect',
    })
    const popup = dispatchRequest({ orderId: '42', entries: [entry], form }, columnStyle).fields
    // Only the ticked package is booked, and its tick also sets `insure` to 1. The packages travel
    // as JSON text.
    expect(popup).toMatchObject({ amount: 829, insure: 1, servicePkgList: JSON.stringify([insurance]) })
    // Without `resend` the fields of a repeated dispatch are left out altogether, not sent as 0.
    expect(popup).not.toHaveProperty('resendConfirm')
  })

  // Riders with a `dispatch_type` above 0 need no chosen rider, so the form's rider 7 is sent only
  // for type 0.
  test.each([
    [0, 7],
    [1, 0],
  ])('of own riders, type %i, names rider %i', (dispatch_type, dispatcherId) => {
    const entries = [provider({ tag: 'rider', dispatch_type })]
    expect(dispatchRequest({ orderId: '42', entries, form }, columnStyle).fields).toMatchObject({
      dispatcherId,
    })
  })

  test('of several providers lists them, in the words of each view', () => {
    const several = { orderId: '42', entries: [entry, provider({ tag: 'uupt', direct: 1 })], form }
    const read = (style: typeof rowStyle) => {
      const { url, fields } = dispatchRequest(several, style) as {
        url: string
        fields: Record<string, unknown>
      }
      expect(url).toBe('/delivery/multiSubmit/')
      expect(fields.delivery_display_mode).toBe(style.mode)
      // The list of companies is sent as JSON text within the fields, so it must be parsed before
      // it can be compared.
      return JSON.parse(String(fields.logistics))
    }
    expect(read(rowStyle)).toMatchObject([
      { tag: 'dada', amount: 830 },
      { tag: 'uupt', direct: 1, fromDoor: 0 },
    ])
    // The popup puts "is_" before the names of the extras, so `from_door` becomes `is_from_door`,
    // where the page sends `fromDoor`.
    expect(read(columnStyle)).toMatchObject([
      { tag: 'dada', amount: 829, is_insure: 1, service_pkg_list: [insurance] },
      { tag: 'uupt', is_direct: 1, is_from_door: 0 },
    ])
  })
})
