/*
 * Checks that an order which changes behind the user's back isn't dispatched before the user has
 * been told. `onlyOrder` cuts the demo back end down to one order and returns functions that act
 * on it as a colleague would, without the browser. A flow opens a dispatch, lets the colleague
 * act, calls `send`, and then looks for a question, a notice or the message of success. The order
 * is the back end's own object, so its `deliveries` show at once how many couriers were really
 * called. `onlyOrder` has to run before the page is opened, as the page loads what it left.
 */
import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import * as life from '../demo/orders'
import { createRandom } from '../demo/random'
import { newOrder } from '../demo/seed/orders'
import { pause, tapButton as tap, tapText } from './finger'
import { flow, goTo, superAdmin, type Service } from './harness'

type Open = (options: object) => Promise<Page>

/**
 * Makes the dispatch open as a popup. Some flows compare with this very object to name the view,
 * so a copy with the same content would count as the page.
 */
const POPUP = { delivery_display_mode: 1 }

/** Leaves the merchant one order, which waits for a courier. This phone gets no pushes, as on a poor line. */
function onlyOrder({ world }: Service, setting: object = {}) {
  const merchant = world.merchants[0]!
  // Emptied in place, so that whoever holds this array sees the change, too.
  merchant.orders.length = 0
  Object.assign(merchant.setting, setting)
  const own = { channel_tag: 'eleme', is_subscribe: 0, is_picker: 0, wants_photos: false, shop_id: 302 }
  const order = newOrder(merchant, createRandom('second courier'), { ...own, delivery_distance: 2400 })
  life.receiveOrder(merchant, order)
  life.confirmOrder(merchant, order)
  // Without pushes, the page can learn of the colleague's doings only by asking the service
  // itself, which is what these flows are about.
  world.faults.push({ path: '/demo/push', status: 503 })
  return {
    order,
    // Adds a delivery to the order directly, so the page on the screen doesn't take part in it.
    colleague: (tag: string) => void life.dispatchOrder(merchant, order, { tag }),
    accept: () => life.acceptDelivery(merchant, order, { name: '赵师傅', phone: '13700001234' }),
    move: (changes: Partial<life.DemoOrder>) => life.editOrder(merchant, order, changes),
  }
}

const openList = (open: Open, status: string) => open({ as: superAdmin, path: `/?status=${status}` })
const isReady = (page: Page) => page.locator('.dispatch-bar .names').waitFor()
const question = (page: Page, name: string) =>
  page.getByText(`当前订单已发“${name}”，确认再次发单么？`, { exact: true })

/** Taps the button that calls the ticked courier company. */
async function send(page: Page) {
  // Returns right after the tap. The caller has to wait for what follows, which may be a question,
  // a notice or a success.
  await isReady(page)
  await pause(page)
  await page.locator('.dispatch-bar').getByRole('button').tap()
}

/**
 * Returns once the dispatch is loaded, so whatever the colleague does next comes after the state
 * that the page has read.
 */
async function openDispatch(open: Open) {
  const page = await openList(open, 'confirm')
  await tap(page, '配送下单')
  await isReady(page)
  return page
}

/**
 * One way to reach a dispatch that knows less than the back end. `go` returns with the dispatch
 * open or about to open, and the loop below sends it. The ways that use the order form need `id`;
 * the others leave it out.
 */
interface Way {
  name: string
  setting?: object
  /** Opens a dispatch, and has the colleague call a courier at the worst moment. */
  go: (open: Open, colleague: () => void, id: string) => Promise<Page>
}

const ways: Way[] = [
  {
    name: 'a dispatch page that is reloaded',
    async go(open, colleague) {
      const page = await openDispatch(open)
      colleague()
      await page.reload()
      return page
    },
  },
  {
    name: 'a look at another page and back',
    async go(open, colleague) {
      const page = await openDispatch(open)
      await goTo(page, '/pc')
      await page.getByText('电脑浏览器访问如下网址').waitFor()
      colleague()
      await page.goBack()
      return page
    },
  },
  {
    name: 'the switch from popup to page',
    setting: { ...POPUP, show_vertical_quick: 0 },
    async go(open, colleague) {
      const page = await openDispatch(open)
      colleague()
      await tap(page, '左右滑动')
      // The address tells that the page has taken over; until then, `send` could still find the
      // popup's bar.
      await page.waitForURL(/order\/delivery/)
      return page
    },
  },
  {
    name: 'the switch from page to popup',
    async go(open, colleague) {
      const page = await openDispatch(open)
      colleague()
      await tap(page, '去切换')
      await page.getByRole('dialog').waitFor()
      return page
    },
  },
  {
    name: 'the tab 出餐 with an old card',
    async go(open, colleague) {
      const page = await openList(open, 'meal')
      // The card has to be loaded before the colleague acts, so that it still shows an order
      // without a courier.
      await page.getByRole('button', { name: '配送下单' }).waitFor()
      colleague()
      await tap(page, '配送下单')
      return page
    },
  },
  {
    name: '订单预警 with an old card',
    setting: POPUP,
    // The same old card, reached through the list of warnings instead of a tab.
    async go(open, colleague) {
      const page = await open({ as: superAdmin, path: '/my' })
      await tap(page, '订单预警 未达标')
      await page.getByText('未达标(1)').waitFor()
      await pause(page)
      await page.locator('.shop-card').first().tap()
      await page.getByRole('button', { name: '配送下单' }).waitFor()
      colleague()
      await tap(page, '配送下单')
      return page
    },
  },
  ...[{}, POPUP].map((setting) => ({
    name: `保存并发单 of an order that was sent meanwhile, in the ${setting === POPUP ? 'popup' : 'page'}`,
    setting,
    async go(open: Open, colleague: () => void, id: string) {
      const page = await openList(open, 'confirm')
      await page.getByRole('article').waitFor()
      await goTo(page, `/order/form?orderId=${id}`)
      await page.getByRole('button', { name: '保存并发单' }).waitFor()
      // The form is already open, so it was filled from the order as it stood before the courier
      // was called.
      colleague()
      await tap(page, '保存并发单')
      return page
    },
  })),
]

for (const { name, setting, go } of ways) {
  flow(`no second courier without a question: ${name}`, async ({ open, service }) => {
    const { order, colleague } = onlyOrder(service, setting)
    const page = await go(open, () => colleague('uupt'), order.id)
    await send(page)
    await question(page, 'UU跑腿').waitFor()
    // The one delivery is the colleague's. The question has to hold the second one back until it
    // is answered.
    expect(order.deliveries).toHaveLength(1)
  })
}

flow(
  'who was in plain sight when the dispatch opened isn’t asked about, who came later is',
  async ({ open, service }) => {
    const { order, colleague } = onlyOrder(service)
    // Both are called before the list is opened, so the user can see them on the card and needn't
    // be asked about them.
    colleague('uupt')
    colleague('fengniao')
    const page = await openList(open, 'delivery')
    await tap(page, '再次配送')
    await isReady(page)
    colleague('shunfeng')
    await page.reload()
    await send(page)
    // The text is matched in full, so it may name the third courier alone and not the two that
    // were known.
    await question(page, '顺丰同城').waitFor()
    await tap(page, '取消')
    // Takes the third courier away again. The order goes from three deliveries to the two known
    // ones, so the next dispatch passes without a question and makes three.
    order.deliveries.pop()
    await page.reload()
    await send(page)
    await page.getByText('配送下单成功').waitFor()
    expect(order.deliveries).toHaveLength(3)
  },
)

for (const setting of [{}, POPUP]) {
  const view = setting === POPUP ? 'popup' : 'page'
  flow(
    `who was told of the courier before changing an order isn’t asked again: ${view}`,
    async ({ open, service }) => {
      const { order, colleague } = onlyOrder(service, setting)
      colleague('uupt')
      const page = await open({ as: superAdmin, path: `/order/detail?orderId=${order.id}` })
      await tap(page, '更多')
      await tapText(page, '修改订单')
      // Here the user is told of the courier. Having agreed, he isn't asked again at `send`, and
      // his own courier makes the second delivery.
      await page.getByText(/^订单已发配送/).waitFor()
      await tap(page, '确定')
      await tap(page, '保存并发单')
      await send(page)
      await page.getByText('配送下单成功').waitFor()
      expect(order.deliveries).toHaveLength(2)
    },
  )
}

flow(
  'who has accepted is named before he is called off, though the card shows only the second courier',
  async ({ open, service }) => {
    const { order, colleague, accept } = onlyOrder(service)
    colleague('uupt')
    accept()
    const page = await openList(open, 'pickup')
    await page.getByText('赵师傅').waitFor()
    await pause(page)
    await page.getByRole('article').locator('.card-header').tap()
    await tap(page, '再次配送')
    await page.getByText('当前订单已有配送员接单，确认再次发起配送?').waitFor()
    await tap(page, '确定')
    await send(page)
    await page.getByText('配送下单成功').waitFor()
    await tap(page, '返回')
    // This tab shows the order for its second courier, who is still waiting; the first one, who
    // has accepted, is what the question below has to bring up.
    await page.getByRole('tab', { name: '待接单' }).tap()
    await page.getByRole('button', { name: '发起配送 等待骑手接单' }).waitFor()
    await tap(page, '取消配送')
    await page.getByText(/^确认取消当前.+配送吗？$/).waitFor()
    await tap(page, '确定')
    await page.getByText('当前订单已有“UU跑腿”接单，确认一并取消么？').waitFor()
    await tap(page, '取消')
    // The last answer was no, so both deliveries must stand as they were.
    expect(order.deliveries.map(({ status }) => status)).toEqual([life.ACCEPTED, life.WAITING])
  },
)

const elsewhere = { map_address: '知春路大厦', address: '知春路大厦', delivery_distance: 5200 }

// Each row holds the view, words for the flow's name, the field that the notice has to name, the
// settings and the change. The change is a function because tomorrow is reckoned from the order's
// own time, in seconds: 24 * 60 * 60 adds 86400.
flow.for([
  ['page', 'another place', '收货地址', {}, () => elsewhere],
  ['popup', 'tomorrow', '送达时间', POPUP, (time: number) => ({ delivery_time: time + 24 * 60 * 60 })],
  ['popup', 'another shop', '发货门店', POPUP, () => ({ shop_id: 301 })],
] as const)(
  'no courier goes out from the %s for an order that a colleague has moved to %s, until the user has seen it',
  async ([view, , moved, setting, changes], { open, service }) => {
    const { order, move } = onlyOrder(service, { ...setting, encrypt_user_info: 1 })
    const page = await openDispatch(open)
    if (view === 'page') {
      await page.locator('.delivery-customer').getByLabel('显示顾客信息').tap()
      await page.getByText(order.phone).waitFor()
    }
    // The tip is chosen before the order changes. It has to outlast the notice: 2元 arrives as 200
    // in the delivery at the end.
    await page.getByText('小费').first().tap()
    await tap(page, '2元')
    move(changes(order.delivery_time))
    await send(page)
    await page.getByText(`${moved}已修改，请核对后再发单`).waitFor()
    expect(order.deliveries).toEqual([])
    if (view === 'page') await page.locator('.delivery-customer').getByText(elsewhere.address).waitFor()
    // Nothing was reloaded, so the page itself has taken in the change, and the second try goes
    // through.
    await send(page)
    await page.getByText('配送下单成功').waitFor()
    expect(order.deliveries).toMatchObject([{ tip: 200 }])
  },
)

flow.for([
  ['an address', {}, elsewhere],
  ['a shop', { hand_mode: 2 }, { shop_id: 301 }],
] as const)(
  'the company and its insurance stay chosen when a colleague changes %s, at the price on show',
  async ([, setting, changes], { open, service }) => {
    const { order, move } = onlyOrder(service, { ...POPUP, ...setting })
    const page = await openDispatch(open)
    if ('hand_mode' in setting) await page.getByRole('checkbox', { name: '达达秒送', exact: true }).tap()
    await page.getByRole('checkbox', { name: '顺丰同城', exact: true }).first().tap()
    await tapText(page, '去选择')
    await page.getByRole('checkbox', { name: /^保价/ }).tap()
    await tap(page, '确认选择')
    await page.getByText('已选服务：保价').waitFor()
    move(changes)
    await send(page)
    // Matches a part of the notice, as the field before it differs between the two rows.
    await page.getByText('已修改，请核对后再发单').waitFor()
    await page.getByText('已选服务：保价').waitFor()
    // Read after the notice, so it is the price for the changed order. The fee is kept in
    // hundredths, and rounding is needed: 19.99 * 100 gives slightly less than 1999.
    const price = Number(await page.locator('.dispatch-bar b').textContent())
    await send(page)
    await page.getByText('配送下单成功').waitFor()
    expect(order.deliveries).toMatchObject([
      {
        logistic_tag: 'shunfeng',
        send_fee: Math.round(price * 100),
        wishes: { services: [{ title: '保价' }] },
      },
    ])
  },
)

flow('what the user himself does to an order stops no repeated dispatch', async ({ open, service }) => {
  const { order, colleague } = onlyOrder(service, { encrypt_user_info: 1 })
  colleague('uupt')
  const page = await open({ as: superAdmin, path: `/order/detail?orderId=${order.id}` })
  await tap(page, '显示顾客信息')
  await page.getByText(order.phone).waitFor()
  await tap(page, '再次配送')
  await isReady(page)
  const customer = page.locator('.delivery-customer')
  await customer.locator('b').tap()
  await page.getByPlaceholder('楼号、单元、门牌号等').fill('知春路大厦')
  await tap(page, '保存订单')
  await customer.getByText('知春路大厦').waitFor()
  // The phone number has to be asked for again after saving. The new address is checked once more
  // after that, as showing the number must not bring back the old one.
  await customer.getByLabel('显示顾客信息').tap()
  await customer.getByText(order.phone).waitFor()
  await customer.getByText('知春路大厦').waitFor()
  await send(page)
  await page.getByText('配送下单成功').waitFor()
  expect(order.deliveries).toHaveLength(2)
})
