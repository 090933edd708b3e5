/*
 * Checks when prices and user actions may change the ticked courier companies. A replaced
 * `$api.call` records the price requests as `questions` and leaves them pending until a test
 * answers or refuses them, so a test decides in which order the replies arrive. `open` starts the
 * pricing and `ask` picks the request to settle. Time is faked as well, which lets the tests step
 * through the two seconds of patience in `useProviders` without waiting. Await an answer before
 * checking its effect, because the ticks change in promise callbacks.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { $api } from '@/api'
import type { DeliveryQuote, DispatchEntry, DispatchSetting } from '@/types/delivery'
import { toast } from '@/utils/toast'
import { columnStyle, rowStyle, type DispatchStyle } from './style'
import { useProviders, type Providers } from './useProviders'

interface Question {
  tag: string
  fields: Record<string, unknown>
  /**
   * The promise returned here is not the price request itself: it ends once the code waiting for
   * the price has had its turn.
   */
  answer: (quote: Partial<DeliveryQuote>) => Promise<unknown>
  fail: () => Promise<unknown>
}
/**
 * Stands in the order of the requests, including repeated ones for the same entry, so its length
 * shows whether a step has asked for a price again.
 */
let questions: Question[]
/**
 * Moving the clock by 0 ms lets pending promise callbacks run but doesn't use up the patience
 * timer.
 */
const settled = () => vi.advanceTimersByTimeAsync(0)

beforeEach(() => {
  // Must come before `open`: a patience timer started on the real clock wouldn't react to the time
  // steps in the tests.
  vi.useFakeTimers()
  questions = []
  vi.spyOn($api, 'call').mockImplementation(
    (_url: string, fields: Record<string, unknown> = {}) =>
      new Promise((resolve, reject) => {
        questions.push({
          tag: String(fields.logisticTag),
          fields,
          // The comma settles the request first and then returns the promise of `settled()`, so
          // one `await` covers both.
          answer: (data) => (resolve({ data }), settled()),
          fail: () => (reject({ message: '服务繁忙' }), settled()),
        })
      }) as never,
  )
})
afterEach(() => void vi.useRealTimers())

const cheapest = { def_checked: 2 }

/**
 * Ids count from 1 in list order, and `own` can override the defaults. The requests go out
 * synchronously, so `questions` is already filled when this returns. `chosen` gives tags in list
 * order, not in the order of the taps.
 */
function open(style: DispatchStyle, setting: DispatchSetting, ...own: Partial<DispatchEntry>[]) {
  const form = { tip: 0, weight: 1, remark: '', deliveryTime: 0, rider: {} }
  const providers = useProviders('42', style, form)
  const items = own.map((entry, index) => ({ id: index + 1, tag: '', name: '', type: 1, ...entry }))
  providers.showAndPrice([{ name: '', value: 'normal', items }], setting)
  const chosen = () => providers.chosen.value.map(({ tag }) => tag)
  return { providers, form, chosen }
}
/**
 * Gives the newest request for a tag. A test that needs an older one has to keep it before the
 * next request goes out.
 */
const ask = (tag: string) => questions.findLast((question) => question.tag === tag)!

test('all are asked at once, and the cheapest is ticked when the last has answered', async () => {
  const { chosen } = open(rowStyle, cheapest, { tag: 'dada' }, { tag: 'uupt' }, { tag: 'gdps' })
  expect(questions.map(({ tag }) => tag)).toEqual(['dada', 'uupt', 'gdps'])
  await ask('gdps').answer({ amount: 9 })
  await ask('dada').fail()
  // Two of three have replied, but the missing price could still be the lowest, so nothing is
  // ticked. A refusal counts as a reply.
  expect(chosen()).toEqual([])
  await ask('uupt').answer({ amount: 8 })
  expect(chosen()).toEqual(['uupt'])
})

test('a provider that keeps silent holds nobody up, and is chosen after all if its price is the lowest', async () => {
  const tags = ['dada', 'uupt', 'gdps', 'fengniao'].map((tag) => ({ tag }))
  const { chosen, providers } = open(rowStyle, cheapest, ...tags)
  const badges = () => providers.entries.value.map(({ label }) => label)
  // The patience starts with the first reply, not with the opening: dada answers at 5000 ms, so
  // the choice falls at 7000 ms, after the steps of 1500 and 500.
  await vi.advanceTimersByTimeAsync(5000)
  await ask('dada').answer({ amount: 9.8 })
  await vi.advanceTimersByTimeAsync(1500)
  await ask('gdps').answer({ amount: 10 })
  await vi.advanceTimersByTimeAsync(500)
  expect([chosen(), badges()]).toEqual([['dada'], ['最便宜', undefined, '', undefined]])
  // uupt was among the late ones, so its 8.3 reopens the choice and beats the 9.8 of dada.
  await ask('uupt').answer({ amount: 8.3 })
  expect([chosen(), badges()]).toEqual([['uupt'], ['', '最便宜', '', undefined]])
  await ask('fengniao').fail()
  expect(providers.current.value?.tag).toBe('uupt')
})

test.each<[string, (providers: Providers, entry: DispatchEntry) => unknown]>([
  ['tapped it', ({ tick }, entry) => (tick(entry), tick(entry))],
  ['switched an extra', ({ switchExtra }, entry) => switchExtra('insure', entry, true)],
  ['ticked a package', ({ togglePackage }, entry) => togglePackage(entry, entry.service_pkg_list![0]!)],
  ['gone on with it', ({ keepChoice }) => keepChoice()],
])('a late price changes no choice once the user has %s', async (_what, act) => {
  // With several allowed, a tap on a ticked entry unticks it. That is why the first case taps
  // twice: dada ends up ticked again.
  const several = { delivery_mode: 2, multi_delivery: 1 }
  const { chosen, providers } = open(columnStyle, several, { tag: 'dada' }, { tag: 'uupt' })
  await ask('dada').answer({ amount: 9.8, service_pkg_list: [{ type: 'is_cake', title: '蛋糕' }] })
  await vi.advanceTimersByTimeAsync(2000)
  expect(chosen()).toEqual(['dada'])
  // Each of the four actions runs `keepChoice`, which empties the list of late entries. The
  // cheaper 8.3 of uupt therefore can't reopen the choice.
  void act(providers, providers.entries.value[0]!)
  await ask('uupt').answer({ amount: 8.3 })
  expect(chosen()).toEqual(['dada'])
})

test('a usual choice that its own package makes dearer is left for a late price, and then all comes to rest', async () => {
  const { chosen, providers } = open(columnStyle, cheapest, { tag: 'dada' }, { tag: 'uupt' })
  const service_pkg_list = [{ type: 'is_cake' as const, title: '蛋糕', is_checked: true }]
  await ask('dada').answer({ amount: 8, service_pkg_list })
  await vi.advanceTimersByTimeAsync(2000)
  // The third request is for dada with its preset package, as the 8 was quoted without it.
  expect([chosen(), questions.length]).toEqual([['dada'], 3])
  await ask('uupt').answer({ amount: 9 })
  expect(chosen()).toEqual(['dada'])
  // At 11 dada loses to uupt at 9. Losing its tick changes its extras, so a fourth request asks
  // for its price anew.
  await ask('dada').answer({ amount: 11 })
  expect([chosen(), questions.length]).toEqual([['uupt'], 4])
  // That request went out after the choice was made, so dada isn't counted as late and its 8 can't
  // win the tick back. Otherwise the two could alternate forever.
  await ask('dada').answer({ amount: 8 })
  expect([chosen(), questions.length]).toEqual([['uupt'], 4])
  expect(providers.isPricing.value).toBe(false)
})

test('while nobody can be called, a slow provider is waited for, own riders or not', async () => {
  const { chosen } = open(rowStyle, cheapest, { tag: 'dada' }, { tag: 'uupt' }, { tag: 'rider' })
  await ask('dada').fail()
  // The rider's 5 is the lowest price, yet it neither gets the tick nor ends the waiting for uupt.
  await ask('rider').answer({ amount: 5, dispatch_type: 0 })
  await vi.advanceTimersByTimeAsync(2000)
  expect(chosen()).toEqual([])
  await ask('uupt').answer({ amount: 8 })
  expect(chosen()).toEqual(['uupt'])
})

test('a standing choice that can’t come makes way, even when its refusal is the last answer', async () => {
  const { chosen } = open(columnStyle, cheapest, { tag: 'uupt' }, { tag: 'dada', is_default: 1 })
  await ask('uupt').answer({ amount: 8 })
  await vi.advanceTimersByTimeAsync(2000)
  expect(chosen()).toEqual(['dada'])
  // dada was kept without a price when the patience ended, so it counts as late and its refusal
  // makes the choice due again.
  await ask('dada').fail()
  expect(chosen()).toEqual(['uupt'])
})

test('whom the staff tick meanwhile is called alone', async () => {
  const setting = { delivery_mode: 2, multi_delivery: 1 }
  const { chosen, providers } = open(columnStyle, setting, { tag: 'dada' }, { tag: 'uupt' })
  await ask('dada').answer({ amount: 9 })
  // The tick comes before the two seconds are over and cancels the automatic choice, so uupt isn't
  // added or preferred at 8.
  providers.tick(providers.entries.value[0]!)
  await ask('uupt').answer({ amount: 8 })
  expect(chosen()).toEqual(['dada'])
})

test('a price for the former tip comes too late', async () => {
  const { providers, form } = open(rowStyle, {}, { tag: 'dada' }, { tag: 'uupt', is_tips: 0 })
  // Kept now, because after `requote` `ask('dada')` finds the request with the new tip.
  const former = ask('dada')
  form.tip = 5
  providers.requote('tips')
  // uupt has `is_tips` 0, so it isn't asked again.
  expect(questions.map(({ tag, fields }) => [tag, fields.tip])).toEqual([
    ['dada', 0],
    ['uupt', 0],
    ['dada', 5],
  ])
  await ask('dada').answer({ amount: 13 })
  await former.answer({ amount: 8 })
  expect(providers.entries.value[0]).toMatchObject({ amount: 13, asked: undefined })
})

test('in the popup a new tip starts the choice anew', async () => {
  const { providers, chosen } = open(columnStyle, cheapest, { tag: 'dada' }, { tag: 'uupt' })
  await ask('dada').answer({ amount: 8 })
  await ask('uupt').answer({ amount: 9 })
  providers.tick(providers.entries.value[1]!)
  // Both entries depend on the tip, so both lose their ticks, including the one the user set by
  // hand.
  providers.requote('tips')
  expect(chosen()).toEqual([])
  await ask('uupt').answer({ amount: 11 })
  await ask('dada').answer({ amount: 10 })
  expect(chosen()).toEqual(['dada'])
})

test('a switch asks the price of all offers of that provider anew that know the extra', async () => {
  const offers = [
    { tag: 'dada', is_insure: 1 },
    { tag: 'dada', is_insure: 1 },
    { tag: 'dada', is_insure: 0 },
    { tag: 'uupt', is_insure: 1 },
  ]
  const { providers } = open(rowStyle, {}, ...offers)
  // Three offers share the tag dada, and `ask` would find only the last of them, so the list
  // itself is walked.
  for (const question of questions) await question.answer({ amount: 8 })
  providers.switchExtra('insure', providers.entries.value[0]!, true)
  // The first four requests come from the opening. Id 3 is left out because it doesn't offer the
  // extra, id 4 because it belongs to another company.
  expect(questions.slice(4).map(({ fields }) => [fields.logisticId, fields.insure])).toEqual([
    [1, 1],
    [2, 1],
  ])
})

test('a package counts once its price is known', async () => {
  const { providers } = open(columnStyle, {}, { tag: 'dada' })
  const packages = [{ type: 'is_insure' as const, title: '保价' }]
  await ask('dada').answer({ amount: 8, service_pkg_list: packages })
  const entry = providers.entries.value[0]!
  // Not awaited: the toggle waits for a price that the test gives only afterwards.
  const toggle = () => void providers.togglePackage(entry, entry.service_pkg_list![0]!)

  toggle()
  // A reply without an amount leaves the former price and the unticked package as they were.
  await ask('dada').answer({ code: 5011 })
  expect(toast.value?.text).toBe('计价失败')
  expect(entry).toMatchObject({ amount: 8, is_checked: true, service_pkg_list: [{ is_checked: false }] })

  toggle()
  expect(ask('dada').fields.insure).toBe(1)
  await ask('dada').answer({ amount: 9, preId: 'p2' })
  expect(entry).toMatchObject({ amount: 9, preId: 'p2', service_pkg_list: [{ is_checked: true }] })
  // One request from the opening and one for each toggle. Taking over the package with its price
  // must not trigger another.
  expect(questions).toHaveLength(3)
})

test('a package that the user had booked goes with its company, which returns without it', async () => {
  const { providers } = open(columnStyle, { multi_delivery: 1 }, { tag: 'dada', is_insure: 2 })
  const packages = [
    { type: 'is_cake' as const, title: '蛋糕' },
    { type: 'is_insure' as const, title: '保价' },
  ]
  await ask('dada').answer({ amount: 8, service_pkg_list: packages })
  const entry = providers.entries.value[0]!
  const booked = () => entry.service_pkg_list!.map(({ is_checked }) => is_checked)
  void providers.togglePackage(entry, entry.service_pkg_list![0]!)
  await ask('dada').answer({ amount: 9 })
  // The second package was ticked by the preset from `is_insure` 2, the first by the user. Only
  // the preset one returns with the company.
  expect(booked()).toEqual([true, true])
  providers.tick(entry)
  expect(booked()).toEqual([false, false])
  providers.tick(entry)
  expect(booked()).toEqual([false, true])
})

test('a late price for the former packages changes nothing once others are confirmed', async () => {
  const { providers } = open(columnStyle, {}, { tag: 'dada' })
  const packages = [{ type: 'is_insure' as const, title: '保价' }]
  await ask('dada').answer({ amount: 8, service_pkg_list: packages })
  const entry = providers.entries.value[0]!
  providers.switchExtra('car', entry, true)
  const former = ask('dada')
  // Confirming brings its own price and `preId`, so the request still open for the car extra is
  // void, and the entry no longer counts as being priced.
  providers.takePackages(entry, [{ ...packages[0]!, is_checked: true }], { amount: 9, preId: 'p2' })
  await former.answer({ amount: 8, preId: 'p1' })
  expect(entry).toMatchObject({ amount: 9, preId: 'p2', asked: undefined })
})

test('those ticked together stand in the order of the taps', () => {
  const { providers } = open(
    columnStyle,
    { multi_delivery: 1 },
    { tag: 'dada' },
    { tag: 'uupt' },
    { tag: 'gdps' },
  )
  // gdps is ticked first, then unticked and ticked again, which moves it to the end.
  for (const at of [2, 0, 1, 2, 2]) providers.tick(providers.entries.value[at]!)
  expect(providers.ticked.value.map(({ tag }) => tag)).toEqual(['dada', 'uupt', 'gdps'])
  // The order so far equals the list order. Moving dada to the end shows that the taps decide.
  providers.tick(providers.entries.value[0]!)
  providers.tick(providers.entries.value[0]!)
  expect(providers.ticked.value.map(({ tag }) => tag)).toEqual(['uupt', 'gdps', 'dada'])
})
