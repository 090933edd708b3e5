/*
 * Drives a merchant's order list by touch in a real browser and checks the outcome both in the
 * page's text and, in most flows, in the order object itself. The flows share one pattern:
 * `onlyOrder` leaves the first merchant with a single order in the needed state, and only then is
 * a page opened on a status tab. The service works on that same object, so a flow can read it or
 * change it midway. Some flows silence the merchant's `push`, so that what appears can't depend on
 * it.
 */
import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import * as life from '../demo/orders'
import { createRandom } from '../demo/random'
import { newOrder } from '../demo/seed/orders'
import { flow, listens, superAdmin, type Service } from './harness'

/**
 * Has the shape of the `life` functions, so `life.confirmOrder` can be passed as it is; those that
 * need more arguments are wrapped.
 */
type Step = (merchant: Service['world']['merchants'][0], order: life.DemoOrder) => void

/** The merchant's only order, after these steps. */
function onlyOrder({ world }: Service, own: Partial<life.DemoOrder>, ...steps: Step[]) {
  const merchant = world.merchants[0]!
  // Other orders would break the flows: `tap` fails when two buttons share a name, and '暂无订单'
  // needs an empty tab.
  merchant.orders.length = 0
  const common = { is_subscribe: 0, is_picker: 0, user_remark: '', extra: [], wants_photos: false }
  // `own` is spread last and wins: `is_picker: 1` in the pickup flow replaces the 0 from `common`.
  const order = newOrder(merchant, createRandom('card'), { channel_tag: 'eleme', ...common, ...own })
  life.receiveOrder(merchant, order)
  for (const step of steps) step(merchant, order)
  return order
}

/**
 * Without `exact`, names match by substring, so '确认' would also find '确认订单', and Playwright
 * refuses to tap an ambiguous match.
 */
const tap = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).tap()
/**
 * Taps bare coordinates, because a locator would look the button up again and wait until it could
 * be tapped. The second tap lands on the same spot whatever the first one changed. The button must
 * be visible and more than 20 pixels wide and high.
 */
async function doubleTap(page: Page, name: string) {
  const { x, y } = (await page.getByRole('button', { name }).boundingBox())!
  for (const _tap of [1, 2]) await page.touchscreen.tap(x + 20, y + 20)
}

/**
 * Works as an assertion: it rejects on timeout if the text never becomes visible.
 */
const says = (page: Page, text: string) => page.getByText(text).first().waitFor()

/** The paths of what a page sends, beside its reports. */
function watchCalls(page: Page, part: string) {
  // The returned array keeps filling, so start watching before the tap and read it after the page
  // has settled.
  const calls: string[] = []
  page.on('request', (request) => {
    if (request.method() === 'POST' && request.url().includes(part))
      calls.push(new URL(request.url()).pathname)
  })
  return calls
}

flow('a double tap accepts an order once; another phone sees it', async ({ open, service }) => {
  const order = onlyOrder(service, {})
  // Opened before the order is accepted and never reloaded, so the order has to reach this tab by
  // itself.
  const other = await open({ as: superAdmin, path: '/?status=confirm' })
  const page = await open({ as: superAdmin, path: '/?status=created' })
  const calls = watchCalls(page, '/order/work/')
  await doubleTap(page, '确认订单')
  await says(page, '订单确认成功')
  await page.getByText('暂无订单').waitFor()
  expect(order.status).toBe('confirm')
  expect(calls).toEqual(['/demo/eleme/order/work/'])
  await other.getByRole('button', { name: '配送下单' }).waitFor()
})

flow('an order that can’t be accepted stays as it was, and says why', async ({ open, service }) => {
  const order = onlyOrder(service, {})
  const page = await open({ as: superAdmin, path: '/?status=created' })
  service.world.faults.push({ path: '/order/work/', errno: 0, message: '平台繁忙，请稍后再试', times: 1 })
  await tap(page, '确认订单')
  await says(page, '平台繁忙，请稍后再试')
  expect(order.status).toBe('created')
  await tap(page, '确认订单')
  await says(page, '订单确认成功')
})

flow('a double tap prints one ticket; a second copy is asked for', async ({ open, service }) => {
  const order = onlyOrder(service, { shop_id: 301 })
  const page = await open({ as: superAdmin, path: '/?status=created' })
  await doubleTap(page, '打印小票')
  await says(page, '成功发送打印任务')
  await page.reload()
  await tap(page, '再次打印(1)')
  await says(page, '该订单已打印，是否重复打印？')
  // Read while the question is still open: asking alone must not print.
  expect(order.print_num).toBe(1)
  await tap(page, '确定')
  await page.getByRole('button', { name: '再次打印(2)' }).waitFor()
})

flow('a refund is refused with a reason, and another agreed to', async ({ open, service }) => {
  const ask: Step = (merchant, order) =>
    life.requestCancel(merchant, order, { reason: '商品与描述不符', type: 1 })
  const order = onlyOrder(service, {}, life.confirmOrder, ask)
  const page = await open({ as: superAdmin, path: '/?status=cancel' })
  await says(page, '商品与描述不符')
  await tap(page, '拒绝退款')
  // Confirming with no reason chosen must be turned back, with the dialog left open for the
  // choice.
  await tap(page, '确认')
  await says(page, '请选择原因')
  await page.getByRole('radio').first().tap()
  await tap(page, '确认')
  await says(page, '已拒绝取消申请')
  expect(order).toMatchObject({ status: 'confirm', cancel: { status: 2 } })

  // Asked again while the page stays open; the refusal put the order back to 'confirm', so a new
  // request can follow.
  ask(service.world.merchants[0]!, order)
  await tap(page, '同意退款')
  await tap(page, '确认')
  await says(page, '已同意取消申请')
  expect(order.cancel.status).toBe(1)
})

flow('a meal is reported when it is due', async ({ open, service }) => {
  const order = onlyOrder(service, {}, life.confirmOrder)
  // Unix time in whole seconds: at 1700000000900 ms, `due(600)` gives 1700000600.
  const due = (seconds: number) => (order.meal_countdown_time = Math.floor(Date.now() / 1000) + seconds)
  due(600)
  const page = await open({ as: superAdmin, path: '/?status=confirm' })
  // `force` skips Playwright's checks that the button can be tapped, so the early tap is really
  // made.
  await page.getByRole('button', { name: '出餐' }).tap({ force: true })
  await says(page, '未到出餐时间')
  due(2)
  // The time was set directly on the order, with no push, so the page has to load it anew.
  await page.reload()
  await says(page, '备餐中,请及时出餐')
  await tap(page, '出餐')
  await says(page, '上报出餐成功')
  await page.getByRole('button', { name: '已出餐' }).waitFor()
  expect(order.meal_status).toBe(1)
})

flow('couriers are called with one tap, get a tip, and are called off', async ({ open, service }) => {
  const order = onlyOrder(service, {}, life.confirmOrder)
  const page = await open({ as: superAdmin, path: '/?status=confirm' })
  await tap(page, '一键下单')
  await says(page, '一键下单成功')
  await page.getByRole('tab', { name: '待接单' }).tap()
  await tap(page, '加小费')
  await page.waitForTimeout(1600)
  await page.getByRole('button', { name: '5', exact: true }).tap()
  await tap(page, '确认')
  await says(page, '小费添加成功')
  await page.getByRole('button', { name: '追加小费' }).waitFor()
  // The chosen 5 is stored as 500, a hundred times the figure on the button.
  expect(life.currentDelivery(order)!.tip).toBe(500)

  await doubleTap(page, '取消配送')
  await says(page, `确认取消当前饿了么#${order.sn}配送吗？`)
  // Also guards the double tap: two open dialogs would offer two '确定' buttons and fail here.
  await tap(page, '确定')
  await says(page, '配送全部取消成功')
  expect(order.status).toBe('confirm')
})

flow('an answered reminder leaves its tab, whether or not a push comes', async ({ open, service }) => {
  onlyOrder(service, {}, life.confirmOrder, life.remindOrder)
  service.world.merchants[0]!.push = () => {}
  const page = await open({ as: superAdmin, path: '/?status=remind' })
  await tap(page, '回复催单')
  await tap(page, '确认')
  await says(page, '催单回复成功')
  await says(page, '暂无订单')
})

const called: Step = (merchant, order) => life.dispatchOrder(merchant, order, { tag: 'dada' })

flow('a tip that was paid among the deliveries shows on the card', async ({ open, service }) => {
  onlyOrder(service, {}, life.confirmOrder, called)
  // Nothing else may bring the list up to date.
  service.world.merchants[0]!.push = () => {}
  const page = await open({ as: superAdmin, path: '/?status=delivery' })
  await says(page, '发起配送')
  // The first half second swallows taps that open something.
  await page.waitForTimeout(600)
  await page.getByText('发起配送').tap()
  // Limited to the record card, since the order card has a button of the same name.
  await page.locator('.record-card').getByRole('button', { name: '加小费' }).tap()
  await page.waitForTimeout(1600)
  await tap(page, '5')
  await tap(page, '确认')
  await says(page, '小费添加成功')
  await page.getByRole('button', { name: '追加小费' }).waitFor()
})

flow('a tip shows though the list was renewed while it was chosen', async ({ open, service }) => {
  const order = onlyOrder(service, {}, life.confirmOrder, called)
  const merchant = service.world.merchants[0]!
  const page = await open({ as: superAdmin, path: '/?status=delivery' })
  await listens(page)
  await tap(page, '加小费')
  await page.waitForTimeout(1600)
  // Serves as a marker: once '987' shows, the list has been renewed with the tip still unchosen.
  order.sn = '987'
  merchant.push({ type: 'notify', event: 'delivery', id: order.id, msg: '' })
  await says(page, '987')
  // Silenced only after that renewal, so the new tip must show without a push.
  merchant.push = () => {}
  await page.getByRole('button', { name: '5', exact: true }).tap()
  await tap(page, '确认')
  await says(page, '小费添加成功')
  await page.getByRole('button', { name: '追加小费' }).waitFor()
})

flow('a customer collects an order with a code', async ({ open, service }) => {
  const order = onlyOrder(service, { is_picker: 1, need_pickup_code: 1 }, life.confirmOrder)
  const page = await open({ as: superAdmin, path: '/?status=confirm' })
  async function collect(code: string) {
    // Waits for the dialog of the previous try to go; on the first call there is none and it
    // passes at once.
    await page.getByRole('dialog').waitFor({ state: 'detached' })
    await tap(page, '自提完成')
    await page.getByPlaceholder('请填写自提码').fill(code)
    await tap(page, '确认')
  }
  // Holds only while the order's own code isn't '0000'.
  await collect('0000')
  await says(page, '自提码错误')
  expect(order.status).toBe('confirm')
  await collect(order.pickup_code!)
  await says(page, '配送下单成功')
  expect(order.status).toBe('done')
})

flow('an order that nobody is called for goes to a rider of the shop', async ({ open, service }) => {
  const order = onlyOrder(service, { shop_id: 301 }, life.confirmOrder)
  const page = await open({ as: superAdmin, path: '/?status=confirm' })
  await tap(page, '忽略配送')
  await tap(page, '自有骑手')
  await page.getByRole('dialog').getByRole('button', { name: '配送下单' }).tap()
  await says(page, '配送下单成功')
  expect(life.currentDelivery(order)).toMatchObject({ logistic_tag: 'rider' })
  await says(page, '暂无订单')
})

flow('who may not dispatch sees no way to it', async ({ open, service }) => {
  onlyOrder(service, { shop_id: 301 }, life.confirmOrder)
  const clerk = { username: 'dianyuan', password: 'demo123' }
  const page = await open({ as: clerk, path: '/?status=confirm' })
  // `count()` doesn't wait, so on a page still loading it would give 0 and prove nothing.
  await page.locator('.order-item').waitFor()
  expect(await page.getByRole('button', { name: /下单|配送/ }).count()).toBe(0)
})
