/*
 * Checks that staff who agree to a return can't settle a request that changed while they were
 * being asked. Each case opens one view of the order, taps agree, lets a colleague act while the
 * question is open, and then says yes. The order is new for each test, while the world, the event
 * listener and the lists of dialogs and popups are shared and must be cleared between tests. A
 * last test leaves the request alone and expects the yes to go through.
 */
import { createPinia } from 'pinia'
import { createApp } from 'vue'
import { createMemoryHistory, createRouter } from 'vue-router'
import { afterAll, afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { useCancelRequest } from '@/components/delivery/records/useCancelRequest'
import { askAbout } from '@/components/order/actions/orderRequests'
import { requestButtons, type RequestActions } from '@/components/order/card/cardButtons'
import { useOrderItemActions } from '@/components/order/card/useOrderItemActions'
import { useSearchCardActions } from '@/components/order/card/useSearchCardActions'
import { ordersAsked } from '@/components/order/changeOrder'
import { readOrder } from '@/components/order/list/orderPages'
import { useDetailActions } from '@/pages/order/parts/detail/useDetailActions'
import { useSettingStore } from '@/store/modules/setting'
import type { OrderEvent } from '@/types/delivery'
import type { OrderDetail } from '@/types/orderDetail'
import { dialogs, endDialogs } from '@/utils/dialog'
import { eventBus } from '@/utils/eventBus'
import { endPopups, popups } from '@/utils/popup'
import { toast } from '@/utils/toast'
import { showOrder } from './orderList'
import * as life from './orders'
import { createRandom } from './random'
import { newOrder } from './seed/orders'
import { startDemo } from './testing'
import type { Merchant, World } from './world'

let world: World
let merchant: Merchant
/**
 * Replaced before each test. The tables below are built when the module loads, so their functions
 * must read it when they run, not earlier.
 */
let order: life.DemoOrder
const isTold = vi.fn()
eventBus.$on('resetOrder', isTold)

const askForReturn = () => life.requestCancel(merchant, order, { reason: '商品与描述不符', type: 2 })

beforeAll(async () => {
  world = await startDemo()
  merchant = world.merchants[0]!
})
beforeEach(() => {
  document.body.innerHTML = '<div id="app"></div>'
  order = newOrder(merchant, createRandom(`refund ${merchant.orders.length}`), { channel_tag: 'eleme' })
  life.receiveOrder(merchant, order)
  life.confirmOrder(merchant, order)
  askForReturn()
  // Reset last, so that events sent while the order is set up don't count.
  isTold.mockReset()
})
afterEach(() => {
  // Questions left open would be counted by isAsked in the next test.
  endDialogs()
  endPopups()
  toast.value = undefined
  ordersAsked(true)()
})
// Imports still under way would otherwise resolve after the test environment is gone.
afterAll(() => vi.dynamicImportSettled())

/** Runs a part of the client as a page would, where every refund is asked about once more. */
function onPage<T>(use: () => T): T {
  const routes = [{ path: '/:page(.*)*', name: 'any', component: {} }]
  const app = createApp({}).use(createPinia())
  app.use(createRouter({ history: createMemoryHistory(), routes }))
  // Composables that inject the store or the router find them here without a mounted component.
  return app.runWithContext(() => {
    useSettingStore().setSetting({ is_refund_confirm: '1' })
    return use()
  })
}

const latest = () => readOrder(showOrder(merchant, order))

/** A card on which staff agree that the goods come back. Its list replaces the order's record under a question. */
function onCard(use: typeof useOrderItemActions | typeof useSearchCardActions) {
  const button = requestButtons(latest()).find(({ text }) => text === '退款并退货')!
  const card = {
    get item() {
      return latest()
    },
    status: 'cancel',
    orderInfo: {},
  }
  // The getter above builds the record at each read, so the actions can meet a newer request than
  // the one the button was made from.
  const actions = onPage<RequestActions>(() => use(card))
  return () => button.run!(actions)
}

/** Each shows the order, and returns the tap with which staff agree that the goods come back. */
const views: [name: string, open: () => Promise<() => unknown>][] = [
  ['the card', async () => onCard(useOrderItemActions)],
  ['a found card', async () => onCard(useSearchCardActions)],
  [
    'the order’s page',
    async () => {
      const order = () => latest() as unknown as OrderDetail
      const place = { order, shownId: () => order().id, orderInfo: () => undefined, back() {} }
      return onPage(() => useDetailActions(place)).orderCancelAgree
    },
  ],
  [
    '取消跟踪',
    async () => {
      const events = await askAbout<OrderEvent[]>(order.id, '/cancel/detail/')
      const { agreeCancel } = onPage(() => useCancelRequest(() => {}))
      // The events were loaded once on opening, so the tap hands over that old record even after a
      // colleague has acted.
      return () => agreeCancel({ status: 1, item: events!.at(-1)! })
    },
  ],
]

const isAsked = () =>
  vi.waitFor(() => expect([...dialogs, ...popups.filter(({ isEnded }) => !isEnded)]).toHaveLength(1))

/** Chooses "退款并退货" where that is asked, and says yes to the question. */
async function confirm() {
  // A sheet that was closed is still in the list while it fades away.
  popups.find(({ isEnded }) => !isEnded)?.options.events!.choose!(1 as never)
  // Where a sheet came first, the dialog opens only after its choice, hence the wait.
  await vi.waitFor(() => expect(dialogs).toHaveLength(1))
  dialogs[0]!.buttons.at(-1)!.tap()
}

const changes: [name: string, colleague: () => void][] = [
  ['a colleague has agreed, and the goods are on their way back', () => life.agreeCancel(merchant, order)],
  [
    'a colleague has refused, and the customer asks anew',
    () => {
      // Afterwards a request is open again, but not the one staff said yes to. Checking merely
      // that some request is open would not tell them apart.
      life.refuseCancel(merchant, order, '已制作')
      askForReturn()
    },
  ],
]
/**
 * Four views times two changes make eight cases.
 */
const cases = views.flatMap(([view, open]) =>
  changes.map(([change, colleague]) => ({ view, change, open, colleague })),
)

test.each(cases)('$view: a yes to a return pays nothing once $change', async ({ open, colleague }) => {
  const agree = await open()
  // Not awaited yet: it can't finish before confirm has answered the question.
  const agreeing = agree()
  await isAsked()
  colleague()
  // Read after the colleague's step, so the check below shows that the late yes changed nothing
  // more.
  const stands = order.cancel_status
  await confirm()
  await agreeing
  expect(order.cancel_status).toBe(stands)
  expect(toast.value?.text).toBe('该申请已有变化，请核对后再处理')
  expect(isTold).toHaveBeenCalledWith({ id: order.id, tag: undefined })
})

// The counterpart to the cases above, which would also pass if every yes were turned down.
test.each(views)('%s: a yes to the request on show is sent', async (_view, open) => {
  const agree = await open()
  const agreeing = agree()
  await isAsked()
  await confirm()
  await agreeing
  expect([order.cancel_status, toast.value?.text]).toEqual([20, '已同意取消申请'])
})
