/*
 * Runs `useDispatch` in a tiny app without a view, against a service whose answers the tests give
 * by hand. `open` sets the order's data and mounts the dispatch; requests for prices, submits and
 * cancellations then wait in `calls` until a test answers or refuses them. What the user would see
 * is read from `isLoading`, `toast`, `dialogs` and `popups`, which are shared by the whole module
 * and therefore reset before each test. Most tests run for the page and the popup, since the two
 * styles follow different rules.
 */
import { createApp } from 'vue'
import { createPinia } from 'pinia'
import { createMemoryHistory, createRouter } from 'vue-router'
import { afterAll, beforeEach, expect, test, vi } from 'vitest'
import { $api } from '@/api'
import { goOnWith } from '@/components/order/changeOrder'
import { useAccountStore } from '@/store/modules/account'
import type { DispatchEntry } from '@/types/delivery'
import { dialogs } from '@/utils/dialog'
import { endPopups, Popup, popups } from '@/utils/popup'
import { Statistic } from '@/utils/statistic'
import { wait } from '@/utils/timing'
import { isLoading, toast } from '@/utils/toast'
import { prepareContext } from './context'
import { chosenExtras } from './extras'
import { columnStyle, rowStyle, type DispatchStyle } from './style'
import { appoint } from './useAppointedCourier'
import { useDispatch, type Dispatch } from './useDispatch'
import { useRunningDeliveries } from './useRunningDeliveries'

/**
 * A request that the test settles. `answer` and `refuse` resolve after the dispatch has had time
 * to react, so a test can check the outcome right after awaiting them.
 */
interface Call {
  path: string
  tag: unknown
  isOver: boolean
  answer: (data: object) => Promise<unknown>
  refuse: (failure: object) => Promise<unknown>
}
let calls: Call[]
/**
 * The order as the service knows it. Replacing it after `open` plays a change by a colleague,
 * which the dispatch sees when it looks again.
 */
let context: object
/** Couriers whom a colleague has called meanwhile. */
let called: object[]
/** What the service's answers about the order wait for. */
let isReady: Promise<unknown>
/**
 * A timer fires after all pending promise steps, so chains of awaits have run by then. It needs
 * the real clock.
 */
const settled = () => new Promise((resolve) => setTimeout(resolve))

vi.spyOn($api, 'call').mockImplementation(
  (url, fields = {}, _method, controller) =>
    new Promise((resolve, reject) => {
      // The urls end with a slash: '/delivery/submit/' splits into '', 'delivery', 'submit' and
      // '', so the last but one part is the name.
      const path = url.split('/').at(-2)!
      // Reads `context` and `called` when the answer is given, not when it is asked for, so a test
      // can still change them while `isReady` is pending.
      const answerContext = () => resolve({ data: { ...context, wait_take_logistic: called } })
      if (path === 'getSendInfo') return void isReady.then(answerContext)
      // Answered at once and not listed in `calls`, as is the order's data above.
      if (path === 'dispatch') return resolve({ data: [{ id: 5 }] })
      const { logisticTag: tag } = fields as { logisticTag?: unknown }
      const end = (settle: () => void) => {
        call.isOver = true
        settle()
        return settled()
      }
      const call: Call = {
        path,
        tag,
        isOver: false,
        answer: (data) => end(() => resolve({ data })),
        refuse: (failure) => end(() => reject(failure)),
      }
      // An aborted request counts as over. Without this, `waiting` would go on listing prices that
      // nobody wants any more.
      controller?.signal.addEventListener('abort', () => call.refuse({}))
      calls.push(call)
    }),
)
/**
 * Undefined if there was no such request, despite the `!`; some tests check just that.
 */
const last = (path: string) => calls.findLast((call) => call.path === path)!
/** The companies whose prices are being requested. */
const waiting = () => calls.filter(({ path, isOver }) => path !== 'submit' && !isOver).map(({ tag }) => tag)

beforeEach(() => {
  document.body.innerHTML = '<div id="app"></div>'
  endPopups()
  dialogs.length = 0
  toast.value = undefined
  calls = []
  called = []
  isReady = Promise.resolve()
  goOnWith('42')
})
// Modules that are imported on demand may still be loading after the last test; they need the test
// environment until they are done.
afterAll(() => vi.dynamicImportSettled())

/**
 * Ids start at 1, as 0 belongs to `picker`. Type 1 means that a price is requested, which type 0
 * doesn't.
 */
const entry = (tag: string, at: number) => ({ tag, id: at + 1, name: tag, type: 1 })
/** A way to deliver without a courier company. */
const picker = { tag: 'picker', id: 0, name: '顾客自提', type: 0 }

async function open(style: DispatchStyle, tags: string[], own: object = {}, page = '') {
  const items = tags.map((tag, at) => (tag === picker.tag ? picker : entry(tag, at)))
  // The popup gets its companies in groups, the page as a flat list.
  context = { ...own, logistic: style.mode ? [{ name: '', value: 'normal', items }] : items }
  let dispatch: Dispatch
  const setup = () => {
    useAccountStore().setAccountDetail({ id: 1, type: 1 } as never)
    dispatch = useDispatch(style, { orderId: '42', page, onSent() {} })
    return () => null
  }
  const router = createRouter({ history: createMemoryHistory(), routes: [{ path: '/', component: {} }] })
  const app = createApp({ setup }).use(createPinia()).use(router)
  app.mount(document.createElement('div'))
  // By now the order's data has arrived and the prices have been requested.
  await settled()
  return { dispatch: dispatch!, close: () => app.unmount() }
}

test.each([
  ['a courier company of the page', rowStyle, 'dada', {}],
  ['a courier company of the popup', columnStyle, 'dada', {}],
  ['a rider', columnStyle, 'rider', {}],
  ['an intermediary', rowStyle, 'dada', { agent_delivery: 1 }],
])('while %s is being called, nothing on show can be changed', async (_who, style, tag, own) => {
  const { dispatch } = await open(style, [tag], own)
  // Serves both kinds of price request: 'amount' is answered with a list of quotes, the others
  // with a single one. With `dispatch_type` 0 the merchant's rider doesn't take orders himself, so
  // one must be picked.
  const quote = { logistic: 'dada', name: '达达秒送', amount: 8, dispatch_type: 0 }
  await calls[0]!.answer(calls[0]!.path === 'amount' ? [quote] : quote)
  // Appears after the dispatch was loaded, so the submit finds him and asks before calling
  // another.
  called = [{ id: 1, name: '蜂鸟配送' }]
  void dispatch.doSubmit()
  await settled()
  // While the user picks a rider, nothing is covered yet; that starts when the sheet's button is
  // tapped.
  if (tag === 'rider') {
    expect(isLoading.value).toBe(false)
    const { events, options } = popups.at(-1)!.options
    events!.selected!({ id: 5 } as never)
    options!.buttons![0]!.cb!()
    await settled()
  }
  // The question comes up while the rest is still covered. Its last button says yes.
  expect([dialogs.length, isLoading.value]).toEqual([1, true])
  dialogs[0]!.buttons.at(-1)!.tap()
  await settled()
  expect(isLoading.value).toBe(true)

  await last('submit').refuse({ errno: 8182, message: '请查看' })
  expect(isLoading.value).toBe(false)
})

test('while the companies are loaded anew, nobody can be ticked: the answer would undo it', async () => {
  const { dispatch } = await open(columnStyle, ['dada', 'uupt'])
  let answer = () => {}
  // Set after `open`, so it holds up the second load and not the first.
  isReady = new Promise<void>((resolve) => (answer = resolve))
  void dispatch.load()
  expect(isLoading.value).toBe(true)
  answer()
  await settled()
  // Each tag is listed once: the requests of the first load were ended, or both companies would
  // appear twice.
  expect([isLoading.value, waiting()]).toEqual([false, ['dada', 'uupt']])
})

test('an impatient tap asks for no price anew', async () => {
  const { dispatch } = await open(rowStyle, ['dada', 'uupt'])
  // A copy, because `calls` itself would grow with a new request and still equal itself.
  const asked = [...calls]
  await dispatch.doSubmit()
  await settled()
  expect([toast.value?.text, calls]).toEqual(['请选择配送', asked])
})

test('while couriers are being called no price is waited for; after a refusal the missing ones are', async () => {
  const { dispatch, close } = await open(rowStyle, ['dada', 'uupt', 'gdps'])
  // The last price request is that of 'gdps'. With it failed and 'dada' at 8, 'dada' is chosen as
  // the first with a price, although 'uupt' is still open.
  await last('price').refuse({ message: '服务繁忙' })
  await calls[0]!.answer({ amount: 8 })
  expect([waiting(), dispatch.chosen]).toMatchObject([['uupt'], [{ tag: 'dada' }]])
  void dispatch.doSubmit()
  await settled()
  expect(waiting()).toEqual([])
  // A reply can be a refusal although the request succeeded. Then 'uupt' is requested again, but
  // 'gdps' keeps its failure.
  await last('submit').answer({ code: 1, error_tips: '附近骑手较少' })
  expect(waiting()).toEqual(['uupt'])
  await last('price').answer({ amount: 5 })
  expect(dispatch.entries).toMatchObject([{ amount: 8 }, { amount: 5 }, { message: '计价失败' }])

  // A new tip can change every price, so those already known and the failed one are requested as
  // well.
  dispatch.requote('tips')
  expect(waiting()).toEqual(['dada', 'uupt', 'gdps'])
  await last('price').answer({ amount: 7 })
  await calls.findLast(({ tag }) => tag === 'dada')!.answer({ amount: 8 })
  void dispatch.doSubmit()
  await settled()
  // The refusal now reaches a dispatch that is gone: it neither asks again for the missing price
  // of 'uupt' nor shows a message.
  close()
  await last('submit').refuse({ errno: 5 })
  expect(waiting()).toEqual([])
  expect(toast.value).toBeUndefined()
})

test('prices end with the dispatch that has asked for them, also if it never opened', async () => {
  // An intermediary's prices come by one request of another kind, which must end as well.
  for (const isAgent of [0, 1]) {
    const { close } = await open(columnStyle, ['dada'], { agent_delivery: isAgent })
    expect(waiting()).toHaveLength(1)
    close()
    expect(waiting()).toEqual([])
  }
  context = { logistic: [{ name: '', value: 'normal', items: [entry('dada', 0)] }] }

  await prepareContext('42', columnStyle)
  expect(waiting()).toEqual(['dada'])
  // Preparing the same order again replaces the first request instead of adding one.
  await prepareContext('42', columnStyle)
  expect(waiting()).toEqual(['dada'])
  const opened = await open(columnStyle, ['dada'])
  // Opening takes over the prepared price: two requests from the loop and two from preparing make
  // 4, and `open` adds none.
  expect([waiting(), calls.length]).toEqual([['dada'], 4])
  opened.close()

  // Nobody opens this one. Its request still waits after 1000 ms and has been ended by 2000 ms.
  vi.useFakeTimers()
  void prepareContext('42', columnStyle)
  await vi.advanceTimersByTimeAsync(1000)
  expect(waiting()).toEqual(['dada'])
  await vi.advanceTimersByTimeAsync(1000)
  vi.useRealTimers()
  expect(waiting()).toEqual([])
})

// The last column gives the total of reports after the first prices and after the new tip: the
// page reports once, the popup again for the new prices, an intermediary not at all.
test.each([
  ['the page', rowStyle, {}, [1, 1]],
  ['the popup', columnStyle, {}, [1, 2]],
  ['an intermediary', rowStyle, { agent_delivery: 1 }, [0, 0]],
])('statistics: %s has all prices, at first and after a new tip', async (page, style, own, times) => {
  const views = vi.spyOn(Statistic, 'MV')
  async function counted() {
    const quote = { logistic: 'dada', amount: 8 }
    // The filter makes a list of its own, so requests that arise while these are answered are left
    // alone.
    for (const call of calls.filter(({ isOver }) => !isOver)) {
      await call.answer(call.path === 'amount' ? [quote] : quote)
    }
    // Reports are sent after the next paint.
    await wait(100)
    // The spy may still hold the calls of earlier rows; the page's name tells them apart.
    return views.mock.calls.filter(([view]) => view.page === page && view.module === 'DeliverySendInfo')
      .length
  }
  const { dispatch, close } = await open(style, ['dada', 'uupt'], own, page)
  const atFirst = await counted()
  dispatch.openTip()
  // Plays the user who picks a tip of 2 in the popup.
  popups.at(-1)!.options.events!.selected!({ amount: 2 } as never)
  await settled()
  expect([atFirst, await counted()]).toEqual(times)
  close()
})

test.each([rowStyle, columnStyle])(
  'after a no to the question about a way without an account, the button of $name calls couriers again',
  async (style) => {
    const { dispatch } = await open(style, [picker.tag])
    dispatch.tapProvider(dispatch.entries[0]!)
    void dispatch.doSubmit()
    await settled()
    // The first button says no, after which the submit button must be back at its usual text.
    dialogs[0]!.buttons[0]!.tap()
    await settled()
    expect(dispatch.submitStr).toBe('发起配送')
  },
)

/** Opens the dispatch in a popup. `leave` closes both, as the user does. */
async function openInPopup(own: object = {}) {
  const popup = Popup.new({ component: { render: () => null } })
  popup.show()
  const { dispatch, close } = await open(columnStyle, ['dada'], own)
  return { dispatch, leave: () => (popup.closed(), close()) }
}

test('a courier is called off though the dispatch was closed, which then loads and covers nothing', async () => {
  const courier = { id: 7, name: '达达秒送' }
  // Counts how often the order's data was requested.
  const looks = () => vi.mocked($api.call).mock.calls.filter(([url]) => url.endsWith('/getSendInfo/')).length
  // In the second run the courier accepts between the user's yes and the service's answer.
  for (const hasAccepted of [false, true]) {
    calls = []
    called = [courier]
    const { dispatch, leave } = await openInPopup()
    const { onDeliveryCancel } = useRunningDeliveries(dispatch)
    let answer = () => {}
    // Holds up the look at the order that precedes the cancellation, so the user can leave in
    // between.
    isReady = new Promise<void>((resolve) => (answer = resolve))
    const cancelling = onDeliveryCancel(courier as never)
    dialogs[0]!.buttons.at(-1)!.tap()
    await settled()
    expect(isLoading.value).toBe(true)
    leave()
    // He is then in both lists of the answer, as `called` still has him; that he has accepted must
    // prevail.
    if (hasAccepted) context = { wait_pickup_logistic: [courier] }
    const before = looks()
    answer()
    await settled()
    const cancel = last('cancel')
    // No cancellation may be sent once he has accepted. In both runs the cover is gone, though the
    // dispatch it belonged to was closed.
    expect([!cancel, isLoading.value, dialogs.length]).toEqual([hasAccepted, false, 0])
    await cancel?.answer({})
    await cancelling
    const told = hasAccepted ? '“达达秒送”已接单，配送未取消' : '达达秒送配送取消成功'
    // An unchanged count shows that the closed dispatch didn't load the order again.
    expect([toast.value?.text, looks()]).toEqual([told, before])
  }
})

test.each([8100, 8101])(
  'who has closed the dispatch is told of refusal %i, and asked nothing',
  async (errno) => {
    for (const isLeft of [false, true]) {
      toast.value = undefined
      const { dispatch, leave } = await openInPopup()
      await calls.at(-1)!.answer({ amount: 8 })
      void dispatch.doSubmit()
      await settled()
      if (isLeft) leave()
      await last('submit').refuse({ errno, message: '余额不足' })
      // A dialog with several buttons is a question; one with a single button merely tells
      // something.
      const isAsked = dialogs.some(({ buttons }) => buttons.length > 1)
      // Whoever is still there is asked; whoever has left gets a toast or a plain message, but
      // never silence.
      expect([isAsked, !!toast.value || dialogs.length > 0]).toEqual([!isLeft, true])
      dialogs.length = 0
      if (!isLeft) leave()
    }
  },
)

test.each([
  ['the page', rowStyle, {}],
  ['the popup', columnStyle, {}],
  ['an intermediary', rowStyle, { agent_delivery: 1 }],
])('an order that a colleague has changed goes out once %s shows how', async (_who, style, own) => {
  const former = { shop_id: 302, map_address: '华清嘉园***' }
  const { dispatch, close } = await open(style, ['dada'], { ...former, ...own })
  const answerPrice = () => {
    // The order's data isn't in `calls`, so the last request that isn't a submit is one for
    // prices.
    const call = calls.findLast(({ path }) => path !== 'submit')!
    return call.answer(call.path === 'amount' ? [{ logistic: 'dada', amount: 8 }] : { amount: 8 })
  }
  await answerPrice()
  dispatch.form.tip = 3
  // The eye beside the customer's data.
  Object.assign(dispatch.deliveryDetail, { map_address: '华清嘉园7号楼1203' })
  // The shop changes behind the user's back, so the next submit must stop and show it.
  context = { ...context, shop_id: 301 }
  void dispatch.doSubmit()
  await settled()
  await answerPrice()
  expect([last('submit'), toast.value?.text]).toEqual([undefined, '发货门店已修改，请核对后再发单'])
  // The masked address is back, as the data was loaded anew, while the tip that the user has
  // entered stays.
  expect([dispatch.deliveryDetail, dispatch.form, isLoading.value]).toMatchObject([
    { ...former, shop_id: 301 },
    { tip: 3 },
    false,
  ])

  // Even if the service always tells the order otherwise before a call, the user can send it.
  context = { ...context, map_address: '北京市华清嘉园***' }
  void dispatch.doSubmit()
  await settled()
  await last('submit').answer({})
  expect(toast.value?.text).toBe('配送下单成功')
  close()
})

const address = { address: '1203' }
const shop = { shop_id: 301 }
/**
 * The companies keep their tags but get other ids, 2 becoming 12 for 'sf', so a choice that was
 * remembered by id would be lost.
 */
const accounts = (each: DispatchEntry) => ({ ...each, id: Number(each.id) + 10 })
const uninsured = (each: DispatchEntry) => ({ ...each, is_insure: 0 })
/**
 * Type 4 still gets a price but can't be called, as the shop has no account there.
 */
const unopened = (each: DispatchEntry) => (each.tag === 'sf' ? { ...each, type: 4 } : each)
const isSame = (each: DispatchEntry) => each

// The expected values are the chosen tag, its insurance and its courier's name. Another address
// keeps all three; another shop drops the courier, and with him what the new shop doesn't offer.
// Undefined means that nobody is chosen.
test.each([
  ['address, page', rowStyle, address, isSame, ['sf', 1, '赵师傅'], '收货地址已修改，请核对后再发单'],
  ['address, popup', columnStyle, address, isSame, ['sf', 1, '赵师傅'], '收货地址已修改，请核对后再发单'],
  ['shop, page', rowStyle, shop, accounts, ['sf', 1, undefined], '发货门店已修改，请重新选择配送员'],
  ['shop, popup', columnStyle, shop, accounts, ['sf', 1, undefined], '发货门店已修改，请重新选择配送员'],
  [
    'shop without insurance, page',
    rowStyle,
    shop,
    uninsured,
    ['sf', 0, undefined],
    '发货门店已修改，请重新选择增值服务、配送员',
  ],
  ['shop without insurance, popup', columnStyle, shop, uninsured, ['sf', 0, undefined], 'sf的增值服务已变化'],
  // Nobody else is ticked: a hurried tap would call him.
  ['shop without the company', columnStyle, shop, unopened, undefined, '发货门店已修改，请重新选择配送'],
] as const)(
  'what was chosen outlasts a move of the order, or the note tells what to choose again: another %s',
  async (_what, style, moved, offer, expected, note) => {
    const { dispatch, close } = await open(style, ['dada', 'sf', 'uu'], { shop_id: 302, address: '1202' })
    const items = ['dada', 'sf', 'uu'].map(entry).map(offer)
    let service_pkg_list = [{ type: 'is_insure', title: '保价' }]
    // Answers may lead to further requests, hence the loop until none is waiting.
    async function answerPrices() {
      while (waiting().length) {
        // Copied for each round, so what the dispatch writes into the packages doesn't turn up in
        // the next answers.
        const quote = structuredClone({ amount: 8, service_pkg_list })
        await Promise.all(calls.filter(({ isOver }) => !isOver).map(({ answer }) => answer(quote)))
      }
    }
    await answerPrices()
    // The usual choice would be 'dada', the first with a price. If 'sf' is still ticked at the
    // end, the user's own choice has lasted.
    const chosen = dispatch.entries[1]!
    dispatch.tick(chosen)
    // The popup offers insurance as a package that comes with the price, the page as a switch of
    // the entry.
    if (style.mode) void dispatch.togglePackage(chosen, chosen.service_pkg_list![0]!)
    else dispatch.switchExtra('insure', chosen, true)
    await answerPrices()
    appoint(chosen, { id: 7, name: '赵师傅' })

    context = { ...context, ...moved, logistic: style.mode ? [{ name: '', value: 'normal', items }] : items }
    // The popup reads the offer from here, the page from `is_insure`, so both must lose it.
    if (offer === uninsured) service_pkg_list = []
    void dispatch.doSubmit()
    // The note about the move comes before the new prices. These can replace it: one popup row
    // ends with a note that no longer says '已修改'.
    await vi.waitFor(() => expect(toast.value?.text).toMatch('已修改'))
    await answerPrices()
    const [now] = dispatch.chosen
    expect(now && [now.tag, chosenExtras(now).insure, now.appointName]).toEqual(expected)
    expect([toast.value!.text, dispatch.isDisabled]).toEqual([expect.stringMatching(note), false])
    const asked = vi.mocked($api.call).mock.calls.findLast(([, fields]) => fields?.logisticTag === now?.tag)
    // The new price must have been requested with the extra that is now on show. Without a chosen
    // entry, `now?.tag` would match requests that have no tag at all.
    if (now) expect(asked![1]!.insure).toBe(expected![1])
    close()
  },
)

test('the riders’ sheet doesn’t send the choice for an order that has changed', async () => {
  const { dispatch, close } = await open(columnStyle, ['dada', 'rider'], { shop_id: 302 })
  await Promise.all(calls.map(({ answer }) => answer({ amount: 8, dispatch_type: 0 })))
  dispatch.tapProvider(dispatch.entries[1]!)
  // Changes before the submit, but the sheet opens all the same; the change stops the order when
  // the sheet's button is tapped.
  context = { ...context, shop_id: 301 }
  void dispatch.doSubmit()
  await settled()
  const sheet = popups.at(-1)!
  sheet.options.events!.selected!({ id: 5 } as never)
  sheet.options.options!.buttons![0]!.cb!()
  await settled()
  expect([sheet.isEnded, isLoading.value, last('submit')]).toEqual([true, false, undefined])

  // The rider belongs to the former shop.
  await Promise.all(
    calls.filter(({ isOver }) => !isOver).map(({ answer }) => answer({ amount: 8, dispatch_type: 0 })),
  )
  void dispatch.doSubmit()
  await settled()
  // The second sheet is for the new shop and starts without a rider, though one was picked in the
  // first.
  expect(popups.at(-1)!.options.options).toMatchObject({ shopId: 301 })
  expect(popups.at(-1)!.options.options!.rider).toEqual({})
  close()
})
