/*
 * Checks that no courier is called or called off behind the staff's back when an order changes
 * between what a page shows and the last tap. Helpers such as `card`, `detail`, `batch` and
 * `merge` run parts of the client on what is shown at that moment; `colleague` and `accepted` then
 * change the order in the demo world directly. `sendLate` puts such a change just before the last
 * step of a `Way`, and the tests read the question that follows and the couriers left. World and
 * merchant are shared by the whole run, while the orders are renewed for each test.
 */
import { createPinia } from 'pinia'
import { createApp, nextTick, ref } from 'vue'
import { createMemoryHistory, createRouter } from 'vue-router'
import { afterAll, afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { $api } from '@/api'
import { knownFrom } from '@/components/delivery/dispatch/knownCouriers'
import { columnStyle, rowStyle, type DispatchStyle } from '@/components/delivery/dispatch/style'
import { useDispatch } from '@/components/delivery/dispatch/useDispatch'
import { orderLabel } from '@/components/order/card/orderFacts'
import { useOrderItemActions } from '@/components/order/card/useOrderItemActions'
import { readOrder } from '@/components/order/list/orderPages'
import { usePending } from '@/components/message/pending/usePending'
import { useOrderBatch } from '@/pages/order/parts/batch/useOrderBatch'
import { useBatchDelivery } from '@/pages/order/parts/batch/useBatchDelivery'
import { useDetailActions } from '@/pages/order/parts/detail/useDetailActions'
import { useMerge } from '@/pages/order/parts/group/useMerge'
import { useAccountStore } from '@/store/modules/account'
import { useAppStore } from '@/store/modules/app'
import type { AppMessage } from '@/types/app'
import type { BatchSendGroup } from '@/types/delivery'
import type { MapOrder } from '@/types/group'
import type { Order } from '@/types/order'
import type { OrderDetail } from '@/types/orderDetail'
import { dialogs, endDialogs } from '@/utils/dialog'
import { changePage } from '@/utils/layers'
import { endPopups, popups } from '@/utils/popup'
import { service } from '@/utils/service'
import { isLoading, toast } from '@/utils/toast'
import { seedTerms } from './deliveryPrices'
import { showOrder } from './orderList'
import * as life from './orders'
import { createRandom } from './random'
import { newOrder } from './seed/orders'
import { seedMessages } from './seed/messages'
import { seedRiderWork } from './seed/riders'
import { startDemo } from './testing'
import type { Merchant, World } from './world'

let world: World
let merchant: Merchant
let order: life.DemoOrder

/** An order that waits for a courier. Shop 302 has riders of its own. */
function waiting(own: Partial<life.DemoOrder> = {}) {
  const plain = { channel_tag: 'eleme', is_subscribe: 0, is_picker: 0, shop_id: 302, delivery_distance: 2000 }
  // The random source is seeded with the number of orders so far, so several orders made in one
  // test differ and yet come out alike on each run.
  const made = newOrder(merchant, createRandom(`order ${merchant.orders.length}`), { ...plain, ...own })
  life.receiveOrder(merchant, made)
  life.confirmOrder(merchant, made)
  return made
}

beforeAll(async () => {
  world = await startDemo()
  merchant = world.merchants[0]!
  merchant.part(seedRiderWork).setting.dispatch_type = 1
  for (const terms of Object.values(merchant.part(seedTerms))) terms.delay = 0
})
beforeEach(() => {
  document.body.innerHTML = '<div id="app"></div>'
  // Empties the same array before `waiting` adds the test's own order, so that order starts as the
  // merchant's sole one.
  merchant.orders.length = 0
  order = waiting()
})
// Dialogs, popups and the toast are module state; one left open would be found by `tap` or `asked`
// in the next test.
afterEach(() => {
  endDialogs()
  endPopups()
  toast.value = undefined
})
afterAll(() => vi.dynamicImportSettled())

/** Runs a part of the client as a page would. */
function onPage<T>(use: () => T): T {
  const routes = [{ path: '/:page(.*)*', name: 'any', component: {} }]
  const router = createRouter({ history: createMemoryHistory(), routes })
  let used: T
  const setup = () => {
    // The account has to be in the store before `use` runs, as the part may read it while it is
    // set up. Each call gets a store and router of its own.
    useAccountStore().setAccountDetail({ ...service.getAccountInfo(), id: 1, type: 1 } as never)
    used = use()
    return () => null
  }
  createApp({ setup }).use(createPinia()).use(router).mount(document.createElement('div'))
  return used!
}

/** The order as the list shows it now. */
const shown = (each = order) => readOrder(showOrder(merchant, each))
const card = (status: string = order.status) =>
  onPage(() => useOrderItemActions({ item: shown(), status, orderInfo: {} }))
const detail = () => {
  // Read once and kept, so whatever happens to the order after `detail()` is unknown to this page.
  // Tests choose what the page knows by what they do before and after the call.
  const item = shown() as unknown as OrderDetail
  const place = { order: () => item, shownId: () => item.id, orderInfo: () => undefined, back() {} }
  return onPage(() => useDetailActions(place))
}

/** Taps a button of the open dialog or sheet, as soon as the button is there. */
async function tap(text: string) {
  // The button is merely looked up inside `waitFor`, which retries on failure, and pressed outside
  // it; otherwise an error from the press itself would lead to another press.
  const run = await vi.waitFor(() => {
    // A sheet that was closed is still in the list while it fades away.
    const sheets = popups.filter(({ isEnded }) => !isEnded)
    const found =
      dialogs.flatMap(({ buttons }) => buttons).find((each) => each.text === text)?.tap ??
      sheets.flatMap(({ options }) => options.options?.buttons ?? []).find((each) => each.text === text)?.cb
    expect(found, `a button ${text}`).toBeTruthy()
    return found!
  })
  run()
}

async function openDispatch(style: DispatchStyle) {
  // `known` holds the couriers shown at this moment, against which a later submit can tell who has
  // been called since.
  const known = ref(knownFrom(shown()))
  const dispatch = onPage(() => useDispatch(style, { orderId: order.id, known, onSent() {} }))
  // The last price too: it may not come when the test has ended.
  await vi.waitFor(() => expect([dispatch.chosen.length, dispatch.isPricing]).toEqual([1, false]))
  return dispatch
}

async function batch(orders: life.DemoOrder[]) {
  const ids = orders.map(({ id }) => id)
  const { data = [] } = await $api.call<BatchSendGroup[]>('/delivery/getsOrderSendInfo/', { ids })
  const sheet = onPage(() => useBatchDelivery(data, orders.map(shown), () => {}))
  await vi.waitFor(() => expect(sheet.groups[0]!.rows[0]!.orders).toBeTruthy())
  // Ticks the first provider of the first group, without which there would be nobody to send to;
  // for the orders of these tests that is dada.
  sheet.toggleItemCheck(sheet.groups[0]!, sheet.groups[0]!.rows[0]!)
  return sheet
}

const ticked = (...orders: life.DemoOrder[]) => {
  const rows = orders.map((each): Order => ({ ...shown(each), is_checked: true }))
  return onPage(() => useOrderBatch({ rows: () => rows, reload() {} }))
}

async function merge(orders = [order]) {
  const place = () => ({ shopId: order.shop_id, baseUrl: '' })
  const group = onPage(() => useMerge({ place, onSent() {}, onLost() {} }))
  for (const each of orders) group.toggle(shown(each) as unknown as MapOrder)
  await vi.waitFor(() => expect(group.canSubmit).toBe(true))
  return group
}

async function message() {
  const asked = { id: '77', event: 'dispatchConfirm', object_id: order.id, logistic_tag: 'dada' }
  // The message goes to the service as well as to the store, since the answer is given to the
  // service under the same id.
  merchant.part(seedMessages).push(asked as AppMessage & { id: string })
  return onPage(() => {
    useAppStore().setMessage([asked])
    return { agree: () => usePending().answer(asked, 1) }
  })
}

/** A way to call couriers or call them off: `open` returns the function that does it, `taps` answer its questions. */
type Way = [name: string, open: () => Promise<() => unknown>, ...taps: string[]]

/** Goes this way up to its last step, and takes that only after `colleague` has changed the order. */
async function sendLate([, open, ...taps]: Way, colleague: () => unknown) {
  const send = await open()
  // The rest pattern has made a new array, so taking off the last tap leaves the shared table as
  // it is and a `Way` can be walked again.
  const last = taps.pop()
  // With taps, the action starts now and is halted at its last question. Without any, as for the
  // dispatch page, this stays undefined and the action starts below, after the colleague's change.
  // For "自配送", "确认" the first is tapped here, then the colleague acts, then "确认" is tapped.
  const sending = last && send()
  for (const text of taps) await tap(text)
  if (last) await vi.waitFor(() => expect(dialogs.length + popups.length).toBeGreaterThan(0))
  await colleague()
  if (last) await tap(last)
  // Not awaited, because the action may be held by a question that the calling test has yet to
  // answer. The rejection is swallowed, as a question that is turned down may end the action that
  // way.
  void Promise.resolve(sending ?? send()).catch(() => {})
}

const asked = (text: string) => vi.waitFor(() => expect(dialogs.at(-1)?.title).toBe(text))
/**
 * For checks that something does not happen: a wrong request gets 50 ms to show its effect. Passed
 * to `sendLate` as the colleague, it is a pause in which nobody touches the order.
 */
const settled = () => new Promise((resolve) => setTimeout(resolve, 50))
const couriers = (each = order) => each.deliveries.map(({ logistic_tag: tag, status }) => [tag, status])
const colleague = (tag = 'fengniao') => life.dispatchOrder(merchant, order, { tag })
const waits = (tag: string) => [tag, life.WAITING]
const rider = { name: '赵师傅', phone: '13700001234' }

/**
 * What stands before the inner function runs ahead of the colleague's change and fixes what the
 * client knows; the function that is returned is the tap that comes too late.
 */
const calls: Way[] = [
  ['the dispatch page', async () => (await openDispatch(rowStyle)).doSubmit],
  ['the dispatch popup', async () => (await openDispatch(columnStyle)).doSubmit],
  [
    '"一键下单"',
    async () => {
      const { deliveryOrder } = card()
      return () => deliveryOrder({ tag: 'quick' })
    },
  ],
  ['the card’s own "自配送"', async () => card().deliveryOneself],
  ['"忽略配送" with an own rider', async () => card().ignore, '自有骑手'],
  [
    '"忽略配送" with a rider’s details',
    async () => {
      // A new shop has no riders of its own, so staff type who delivers the order.
      merchant.shops.push({ ...merchant.shops[0]!, id: 401 })
      order.shop_id = 401
      return card().ignore
    },
    '自配送',
    '确认',
  ],
  ['"删除订单" with a rider’s details', async () => detail().orderDelete, '前往自配送', '确认'],
  ['a batch', async () => (await batch([order])).doSubmit],
  ['several orders in one go', async () => (await merge()).doSubmit],
  ['"同意" in the message centre', async () => (await message()).agree],
]

test.each(calls)('%s calls nobody beside a colleague’s courier unasked', async (...way) => {
  await sendLate(way, colleague)
  await asked('当前订单已发“蜂鸟配送”，确认再次发单么？')
  await tap('取消')
  await settled()
  expect(couriers()).toEqual([waits('fengniao')])
})

/**
 * The order of these entries matters: `fromCard`, `fromBatch` and `fromPage` are picked from it by
 * position further down.
 */
const cancels: Way[] = [
  ['"取消配送"', async () => card().cancelDelivery, '确定'],
  ['"取消配送" on the order’s page', async () => detail().orderDeliveryCancelAll, '确定'],
  ['"取消配送" of a batch', async () => () => ticked(order).run('cancelDelivery'), '确定'],
  ['"撤回订单"', async () => detail().orderRollback, '确定'],
  ['"删除订单"', async () => detail().orderDelete, '仅删除'],
]

test.each(cancels)('%s calls off those who were there, and others only if asked', async (...way) => {
  colleague('dada')
  colleague('uupt')
  await sendLate(way, async () => {
    // Requests begun along with the first question can finish here, so the newcomer really arrives
    // after them and has to be found by the look that follows the last tap.
    await settled()
    colleague()
  })
  await nextTick()
  expect(isLoading.value).toBe(true)
  await asked('当前订单已发“蜂鸟配送”，确认一并取消么？')
  await tap('取消')
  await settled()
  // A no to the second question stops the whole cancelling: dada and uupt keep waiting too,
  // although the first question was agreed to.
  expect(couriers()).toEqual([waits('dada'), waits('uupt'), waits('fengniao')])

  // The same way once more with no change in between: the three are known by now, so they are
  // called off without a second question.
  await sendLate(way, () => {})
  await vi.waitFor(() => expect(couriers().every(([, status]) => status === life.CANCELLED)).toBe(true))
  expect(dialogs).toEqual([])
})

test.each(cancels)(
  '%s names a courier who accepts while it is asked: now he may cost money',
  async (...way) => {
    colleague('dada')
    await sendLate(way, async () => {
      await settled()
      life.acceptDelivery(merchant, order, rider)
    })
    await asked('当前订单已有“达达秒送”接单，确认一并取消么？')
    // While the question stands nothing has been cancelled yet; the courier keeps the order until
    // the answer is given.
    expect(couriers()).toEqual([['dada', life.ACCEPTED]])
    await tap('确定')
    await vi.waitFor(() => expect(couriers()).toEqual([['dada', life.CANCELLED]]))
    expect(dialogs).toEqual([])
  },
)

/**
 * The argument `colleague(tag)` runs first, so the delivery is made and then accepted. Passing it
 * on ties the rider to this very delivery, even when others wait beside it.
 */
const accepted = (tag = 'dada') => life.acceptDelivery(merchant, order, rider, colleague(tag))
/**
 * The second entry, "取消配送" on the order's page, is left out: it names the couriers in its first
 * question and has its own table, `onTheWay`.
 */
const [fromCard, , fromBatch, ...fromPage] = cancels as [Way, Way, Way, Way, Way]
const fromMeal: Way = ['"取消配送" under 出餐', async () => card('meal').cancelDelivery, '确定']

test.each([fromCard, fromBatch, fromMeal, ...fromPage])(
  '%s names who has accepted, if only one who was called after him is on show',
  async (...way) => {
    accepted()
    // The later call takes the place of the accepted courier on show, so the client must look
    // beyond the courier it displays to find dada.
    colleague()
    await sendLate(way, settled)
    await asked('当前订单已有“达达秒送”接单，确认一并取消么？')
    expect(couriers()).toEqual([['dada', life.ACCEPTED], waits('fengniao')])
    await tap('确定')
    await vi.waitFor(() => expect(couriers().every(([, status]) => status === life.CANCELLED)).toBe(true))
    expect(dialogs).toEqual([])
  },
)

test.each([fromCard, ...fromPage])('%s asks no more about who is on show', async (...way) => {
  accepted()
  await sendLate(way, settled)
  await vi.waitFor(() => expect(couriers()).toEqual([['dada', life.CANCELLED]]))
  expect(dialogs).toEqual([])
})

test.each([fromBatch, fromMeal])('%s names who has accepted, as no courier is on show', async (...way) => {
  accepted()
  await sendLate(way, settled)
  await asked('当前订单已有“达达秒送”接单，确认一并取消么？')
})

test.each([fromBatch, fromMeal])('%s tells of a courier without a name, too', async (...way) => {
  // For an order of an intermediary, the service lists only who was called.
  order.channel_tag = 'daojia'
  accepted()
  order.deliveries[0]!.logistic_name = ''
  await sendLate(way, settled)
  await asked('当前订单已有配送员接单，确认一并取消么？')
})

test('who carries the goods is named, though his own company was called once more', async () => {
  accepted()
  life.pickUpOrder(merchant, order)
  // This leaves two deliveries of dada, one under way and a newer one waiting; the newer must not
  // hide the one that carries the goods.
  colleague('dada')
  await sendLate(fromCard, settled)
  await asked('当前订单已有“达达秒送”接单，确认一并取消么？')
})

test('all who have accepted are named, whoever else is called off with them', async () => {
  // Taken before anybody is called, so this page knows of no courier. Of the three that follow,
  // fengniao still waits and is not named, while "自配送" counts as accepted as soon as it is
  // dispatched.
  const { orderRollback } = detail()
  accepted()
  colleague('oneself')
  colleague()
  void orderRollback()
  await tap('确定')
  await asked('当前订单已有“达达秒送”、“自配送”接单，确认一并取消么？')
})

test('who has accepted only after the order’s page was drawn is named too', async () => {
  colleague('dada')
  const seen = shown() as unknown as OrderDetail
  life.acceptDelivery(merchant, order, rider)
  // The page made here would already know of the acceptance, so the earlier state is passed in as
  // the one that was drawn.
  void detail().orderRollback(seen)
  await tap('确定')
  await asked('当前订单已有“达达秒送”接单，确认一并取消么？')
})

test('of a batch, those whose courier has accepted are named together, and a no spares only them', async () => {
  const orders = [order, waiting(), waiting()]
  for (const each of orders) life.dispatchOrder(merchant, each, { tag: 'dada' })
  for (const each of orders.slice(1)) life.acceptDelivery(merchant, each, rider)
  void ticked(...orders).run('cancelDelivery')
  await tap('确定')
  await asked(`${orders.slice(1).map(orderLabel).join('、')}已有“达达秒送”接单，确认一并取消么？`)
  await tap('取消')
  await vi.waitFor(() => expect(toast.value?.text).toBe('配送取消成功'))
  // The no applies to the two orders that were named. The first, whose courier had not accepted,
  // is cancelled all the same and goes back to `confirm`.
  expect(orders.map(({ status }) => status)).toEqual(['confirm', 'pickup', 'pickup'])
})

const named = (names: string) => `当前订单已有${names}接单，确定将取消所有配送么?`

/** What happens before and after the order's page was loaded, and how "取消配送" asks then. */
const onTheWay: [name: string, before: () => unknown, after: () => unknown, question: string][] = [
  ['nobody yet', () => colleague('dada'), () => {}, '确定将取消所有未接单的配送么?'],
  ['a courier on his way to the shop', accepted, () => {}, named('“达达秒送”')],
  [
    'one who carries the goods',
    () => [accepted(), life.pickUpOrder(merchant, order)],
    () => {},
    named('“达达秒送”'),
  ],
  ['one beside whom another was called', accepted, colleague, named('“达达秒送”')],
  ['one whom the page doesn’t show yet', () => colleague('dada'), () => accepted('uupt'), named('“UU跑腿”')],
  [
    'one of whom only the page tells',
    accepted,
    () => world.faults.push({ path: '/delivery/getSendInfo/', lost: true, times: 1 }),
    named('“达达秒送”'),
  ],
]

test.each(onTheWay)('"取消配送" on the order’s page names who has accepted: %s', async (...row) => {
  const [, before, after, question] = row
  before()
  const { orderDeliveryCancelAll } = detail()
  after()
  void orderDeliveryCancelAll()
  // Set in the same turn as the tap, before any answer can have come, and taken away again once
  // the question is there.
  expect(isLoading.value).toBe(true)
  await asked(question)
  expect(isLoading.value).toBe(false)
  await tap('确定')
  await vi.waitFor(() => expect(toast.value?.text).toBe('配送全部取消成功'))
  // The first question has named the couriers already, so the yes is enough and no second dialog
  // may be left.
  expect([order.status, [...dialogs]]).toEqual(['confirm', []])
})

test('"取消配送" asks nothing over another page', async () => {
  accepted()
  const cancelling = detail().orderDeliveryCancelAll()
  // The page changes while the look at the couriers is still under way. The action has to end with
  // `close` instead of opening a dialog over a page that has nothing to do with it.
  changePage({ key: 'another', isBrowser: false })
  await expect(cancelling).rejects.toBe('close')
  expect([...dialogs]).toEqual([])
})

test('who was shown isn’t asked about, unless the same provider is called again', async () => {
  colleague('dada')
  const dispatch = await openDispatch(rowStyle)
  const choose = (tag: string) => dispatch.tick(dispatch.entries.find((each) => each.tag === tag)!)
  choose('dada')
  void dispatch.doSubmit()
  await asked('当前订单已发“达达秒送”，确认再次发单么？')
  await tap('取消')
  await settled()
  choose('fengniao')
  // Can be awaited without a tap, as dada was on show from the start and fengniao is a different
  // provider, so no question holds it up.
  await dispatch.doSubmit()
  expect([couriers(), [...dialogs]]).toEqual([[waits('dada'), waits('fengniao')], []])
})

test('who was called off is asked about once a colleague calls him again', async () => {
  colleague('dada')
  const dispatch = await openDispatch(columnStyle)
  life.cancelDeliveries(merchant, order)
  // Loading again makes the cancelled state the known one. The next call to dada is therefore
  // news, though the same provider had been on show when the page was opened.
  await dispatch.load()
  colleague('dada')
  dispatch.tick(dispatch.entries.find(({ tag }) => tag === 'fengniao')!)
  // A new choice needs its price first; a submit before that would meet a disabled button.
  await vi.waitFor(() => expect(dispatch.isDisabled).toBe(false))
  void dispatch.doSubmit()
  await asked('当前订单已发“达达秒送”，确认再次发单么？')
})

test('who delivers a finished order himself instead of deleting it isn’t asked about what its page shows', async () => {
  colleague('oneself')
  life.finishOrder(merchant, order)
  void detail().orderDelete()
  await tap('前往自配送')
  await tap('确认')
  await vi.waitFor(() => expect(toast.value?.text).toBe('发单成功'))
  expect([...dialogs]).toEqual([])
})

test('an order of an intermediary tells by its status that own people or a colleague have taken it', async () => {
  order.channel_tag = 'daojia'
  const { doSubmit } = await openDispatch(columnStyle)
  // The question here gives a status instead of a name, "已发配送" and later "已完成". Both submits come
  // from the same page, so the status is read anew at each.
  colleague('oneself')
  void doSubmit()
  await asked('当前订单已发配送，确认再次发单么？')
  await tap('取消')
  await settled()
  life.finishOrder(merchant, order)
  void doSubmit()
  await asked('当前订单已完成，确认再次发单么？')
  expect(couriers()).toEqual([['oneself', life.ARRIVED]])
})

test('whoever is called while the question stands is asked about too', async () => {
  const { deliveryOrder } = card()
  colleague('uupt')
  void deliveryOrder({ tag: 'quick' })
  await asked('当前订单已发“UU跑腿”，确认再次发单么？')
  // The yes to uupt covers uupt alone. Another look follows it and finds fengniao, so a second
  // question comes before anything is sent.
  colleague()
  await tap('确定')
  await asked('当前订单已发“蜂鸟配送”，确认再次发单么？')
  await tap('确定')
  await vi.waitFor(() => expect(couriers().length).toBeGreaterThan(2))
})

test('of a batch the question names the orders, and the others go out', async () => {
  const others = [waiting(), waiting()]
  const orders = [order, ...others]
  const sheet = await batch(orders)
  // Three orders in three states: the first has a waiting courier, the second is finished and the
  // third is untouched. The question names the first two, and after the no only the third goes to
  // dada.
  colleague()
  life.dispatchOrder(merchant, others[0]!, { tag: 'oneself' })
  life.finishOrder(merchant, others[0]!)
  void sheet.doSubmit()
  const [first, second] = orders.map(orderLabel)
  await asked(`${first}已发“蜂鸟配送”，${second}已完成，确认再次发单么？`)
  await tap('取消')
  await vi.waitFor(() => expect(toast.value?.text).toBe('配送下单成功'))
  expect(orders.map(couriers)).toEqual([[waits('fengniao')], [['oneself', life.ARRIVED]], [waits('dada')]])
})

test('of a group the others wait for their new price, and the user is told', async () => {
  const others = [waiting(), waiting()]
  const group = await merge([order, ...others])
  colleague()
  void group.doSubmit()
  await asked(`${orderLabel(order)}已发“蜂鸟配送”，确认再次发单么？`)
  await tap('取消')
  await vi.waitFor(() => expect(toast.value?.text).toBe('其余订单重新计价后，请再次下单'))
  // The refused order is dropped from the group. The price was made for three orders and no longer
  // fits two, so nothing is sent until the new one is there and the user submits again.
  expect(group.selectedIds).toEqual(others.map(({ id }) => id))
  await vi.waitFor(() => expect(group.canSubmit).toBe(true))
  await group.doSubmit()
  expect(others.map(couriers)).toEqual([[waits('dada')], [waits('dada')]])
})

test('without an answer to the last look nobody is called, and the user is told', async () => {
  const { deliveryOneself, deliveryOrder } = card()
  for (const call of [deliveryOneself, () => deliveryOrder({ tag: 'quick' })]) {
    toast.value = undefined
    // Pushed anew in each round, because `times: 1` is used up by the look of the round before.
    world.faults.push({ path: '/delivery/getSendInfo/', lost: true, times: 1 })
    await Promise.resolve(call()).catch(() => {})
    expect([toast.value, couriers(), [...dialogs]]).toMatchObject([{ text: '网络开小差' }, [], []])
  }
})

test('impatient taps call one courier and ask nothing', async () => {
  const { deliveryOrder } = card()
  const taps = [0, 1, 2].map(() => deliveryOrder({ tag: 'quick' }))
  await Promise.all(taps)
  // The first three taps overlap, while this one comes after they have settled. Blocking taps
  // during a running call would not be enough here: the card must also know that its own call has
  // gone out.
  await deliveryOrder({ tag: 'quick' })
  expect([couriers().length, [...dialogs]]).toEqual([1, []])
})

test('a dispatch that waits for the merchant is off once the order has moved on', async () => {
  const { agree } = await message()
  colleague()
  void agree()
  // Even a yes calls nobody: the message stood for an order still waiting, and with the
  // colleague's courier that has passed.
  await tap('确定')
  await vi.waitFor(() => expect(toast.value?.text).toBe('该发单已处理'))
  expect(couriers()).toEqual([waits('fengniao')])
})
