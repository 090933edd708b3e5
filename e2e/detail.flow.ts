/*
 * Checks an order's own page: sending it again, taking it back, copying, deleting, editing merged
 * orders, and what the page does while loading or when the order is gone. Most flows reduce the
 * demo merchant to one order with onlyOrder, which replays life-cycle steps until the order has
 * the wanted status. The page is then worked by touch, and both its texts and the order object are
 * compared. Since the world can change under an open page, some flows first wait with listens
 * until the phone receives pushes.
 */
import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import * as life from '../demo/orders'
import { printingOf } from '../demo/printers'
import { createRandom } from '../demo/random'
import { newOrder } from '../demo/seed/orders'
import { drag, pause, tapButton as tap } from './finger'
import { flow, goTo, listens, lookAtOrder, loseAnswer, type Service, superAdmin } from './harness'

/**
 * One move in an order's life. Steps run in the order given, each building on the status the
 * former one left.
 */
type Step = (merchant: Service['world']['merchants'][0], order: life.DemoOrder) => unknown

const courier = { name: '陈师傅', phone: '13800001111' }
const called: Step = (merchant, order) => life.dispatchOrder(merchant, order, { tag: 'dada' })
const accepted: Step = (merchant, order) => life.acceptDelivery(merchant, order, courier)

/** Leaves the merchant one order, which has gone through these steps. */
function onlyOrder({ world }: Service, own: Partial<life.DemoOrder>, ...steps: Step[]) {
  const merchant = world.merchants[0]!
  merchant.orders.length = 0
  // The caller's own fields are spread after these, so a flow can override any of them.
  const usual = { channel_tag: 'velmora', is_subscribe: 0, is_picker: 0, wants_photos: false }
  const order = newOrder(merchant, createRandom('detail'), { ...usual, ...own })
  life.receiveOrder(merchant, order)
  // Confirming comes first for every order, so the steps passed in start from a confirmed one.
  for (const step of [life.confirmOrder, ...steps]) step(merchant, order)
  return { merchant, order }
}

/**
 * Takes the first match, since the same text may appear in several places and a strict locator
 * would fail.
 */
const says = (page: Page, text: string) => page.getByText(text).first().waitFor()
/**
 * The order's state is the page's heading; an exact name keeps 已取消 or 待配送 from matching a longer
 * title.
 */
const stands = (page: Page, state: string) =>
  page.getByRole('heading', { name: state, exact: true }).waitFor()
const card = (page: Page) => page.locator('.order-item .card-header')

async function chooseMore(page: Page, name: string) {
  await tap(page, '更多')
  // The former sheet, which has the same options, may still be sliding out.
  await page.getByRole('option', { name }).last().tap()
}

/** Calls the usual courier company from the dispatch page, which then leads back to the order. */
async function callUsual(page: Page) {
  // The dispatch page has chosen a company by itself once this text appears, so the button can be
  // used without ticking one.
  await says(page, '已选择')
  await pause(page)
  await tap(page, '立即配送')
  await says(page, '配送下单成功')
  await stands(page, '待接单')
}

flow('an order from the list is sent again, printed and refunded on its page', async ({ open, service }) => {
  const { merchant, order } = onlyOrder(service, { shop_id: 301 }, called, accepted)
  const page = await open({ as: superAdmin, path: '/?status=pickup' })
  // The customer's cancel request below is made in the world, so the phone has to be listening
  // before the page can learn of it.
  await listens(page)
  await card(page).tap()
  await stands(page, '待取货')
  await says(page, courier.name)

  await tap(page, '再次配送')
  // The extra question comes because a courier has already accepted this order.
  await says(page, '当前订单已有配送员接单，确认再次发起配送?')
  await tap(page, '确定')
  // A courier company can be ticked only once its price is known.
  await says(page, '已选择')
  await pause(page)
  await page.getByRole('checkbox', { name: '顺丰同城', exact: true }).first().tap()
  await says(page, '已选择 顺丰同城')
  await tap(page, '立即配送')
  await says(page, '配送下单成功')
  await stands(page, '待接单')
  // Sending again adds a second delivery and keeps the first.
  expect(order.deliveries.map(({ logistic_tag }) => logistic_tag)).toEqual(['dada', 'shunfeng'])

  await tap(page, '打印小票')
  await says(page, '成功发送打印任务')
  await page.getByRole('button', { name: '再次打印(1)' }).waitFor()
  // The job is read from the demo printer, which proves more than the success message does.
  expect(printingOf(merchant).jobs.at(-1)).toMatchObject({ kind: 'ticket', order: order.id })

  // No tap follows this change; the page has to show the new state on its own.
  life.requestCancel(merchant, order, { reason: '等待时间太长' })
  await stands(page, '申请取消')
  await says(page, '等待时间太长')
  await pause(page)
  await tap(page, '同意取消')
  await tap(page, '确认')
  await says(page, '已同意取消申请')
  await stands(page, '已取消')
  expect(order.cancel.status).toBe(1)
  await tap(page, '返回')
  // The way back must lead to the same tab, pickup, which is empty now that the order is
  // cancelled.
  await page.waitForURL(/#\/\?status=pickup$/)
  await says(page, '暂无订单')
})

flow('an order of the second back end is taken back, and its log says so', async ({ open, service }) => {
  const { order } = onlyOrder(service, { channel_tag: 'eleme' }, called)
  const page = await open({ as: superAdmin, path: '/?status=delivery' })
  await card(page).tap()
  await stands(page, '待接单')
  await chooseMore(page, '撤回订单')
  await says(page, '是否将该订单撤回待配送状态？')
  // With the answer held for three seconds, the button's busy state lasts long enough to be
  // polled.
  service.world.faults.push({ path: '/order/rollback/', delay: 3000, times: 1 })
  await tap(page, '确定')
  // Runs inside the browser and reads the name of the animation that the style sheet gives a busy
  // button.
  const blinks = (button: Element) => getComputedStyle(button).animationName
  await expect
    .poll(() => page.getByRole('button', { name: '更多', exact: true }).evaluate(blinks))
    .toBe('busy')
  await says(page, '订单撤消成功')
  await stands(page, '待配送')
  // Taking the order back also cancels the courier who had been called.
  expect(order).toMatchObject({ status: 'confirm', deliveries: [{ status: life.CANCELLED }] })
  await chooseMore(page, '操作记录')
  await expect.poll(() => page.locator('.order-events h3').first().textContent()).toBe('已撤回')
})

flow('a question about an order ends when a notice opens another one', async ({ open, service }) => {
  const { merchant, order } = onlyOrder(service, {}, called)
  const page = await open({ as: superAdmin, path: `/order/detail?orderId=${order.id}` })
  await listens(page)
  await chooseMore(page, '撤回订单')
  const question = page.getByRole('alertdialog')
  await question.getByText('是否将该订单撤回待配送状态？').waitFor()
  // The other order goes to the front of the list, so orders[0] below is the one that the notice
  // opens.
  merchant.orders.unshift(
    newOrder(merchant, createRandom('other'), { channel_tag: 'velmora', is_subscribe: 0 }),
  )
  await lookAtOrder(page, service)
  await page.waitForURL(`**orderId=${merchant.orders[0]!.id}`)
  await question.waitFor({ state: 'detached' })
  // The question vanished unanswered, which must not count as a yes: the order is still out for
  // delivery.
  expect(order.status).toBe('delivery')
})

flow('a deleted order leaves its page and the list', async ({ open, service }) => {
  const { order } = onlyOrder(service, {})
  const page = await open({ as: superAdmin, path: '/?status=confirm' })
  await card(page).tap()
  await chooseMore(page, '删除订单')
  await says(page, '是否确认删除该订单?')
  // Opening the question alone must not delete anything yet.
  expect(order.status).toBe('confirm')
  await tap(page, '仅删除')
  await says(page, '订单删除成功')
  await page.waitForURL(/#\/\?status=confirm$/)
  await says(page, '暂无订单')
  expect(order.status).toBe('delete')
})

const old: Step = (merchant, order) => {
  for (const step of [called, accepted, life.pickUpOrder, life.finishOrder]) step(merchant, order)
  // ctime counts seconds, so this takes off 777,600 of them. Nine days is past the seven-day limit
  // for sending an order again.
  order.ctime -= 9 * 24 * 3600
}

flow('an old order goes out as a new one', async ({ open, service }) => {
  const { merchant, order } = onlyOrder(service, { shop_id: 301 }, old)
  const page = await open({ as: superAdmin, path: '/?status=cancel' })
  await says(page, '暂无订单')
  // A finished order is not in this tab, so the page is opened by its path, with the empty list
  // left behind it as the place to return to.
  await goTo(page, `/order/detail?orderId=${order.id}`)
  await tap(page, '再次配送')
  await says(page, '订单已超出7天，不支持原订单继续呼叫配送')
  await tap(page, '复制并配送')
  await says(page, '订单复制成功')
  await says(page, '已选择 达达秒送')
  await page.goBack()
  await stands(page, '待配送')
  // The copy was already offered for dispatch once and left by going back; it must still be
  // possible to send it from its own page.
  await tap(page, '配送下单')
  await callUsual(page)
  await tap(page, '返回')
  await page.waitForURL(/#\/\?status=cancel$/)
  expect(merchant.orders).toHaveLength(2)
  // The copy stands at the front of the merchant's list, before the order it was made from.
  const [copy] = merchant.orders
  expect(copy).toMatchObject({
    status: 'delivery',
    phone: order.phone,
    address: order.address,
    goods: order.goods,
  })
  // The old order keeps its status and its single delivery; the new courier belongs to the copy.
  expect(order).toMatchObject({ status: 'done', deliveries: { length: 1 } })
})

flow(
  'a copy whose answer is lost is looked for, and made again only on purpose',
  async ({ open, service }) => {
    const { merchant, order } = onlyOrder(service, { shop_id: 301 }, old)
    const page = await open({ as: superAdmin, path: `/order/detail?orderId=${order.id}` })
    const copy = async () => {
      await pause(page)
      await tap(page, '再次配送')
      await tap(page, '创建新订单')
    }
    // The request gets through but its answer does not, so the copy exists while the page cannot
    // know it.
    await loseAnswer(page, '/order/copy/')
    await copy()
    await says(page, '请先核对订单列表')
    await tap(page, '我知道了')
    // Cancelling leaves two orders, the original and the copy whose answer was lost. Only 再次复制
    // makes a third.
    for (const [answer, orders] of [
      ['取消', 2],
      ['再次复制', 3],
    ] as const) {
      await copy()
      await says(page, '新订单可能已在订单列表中')
      await pause(page)
      await tap(page, answer)
      await expect.poll(() => merchant.orders.length).toBe(orders)
    }
    await says(page, '订单复制成功')
    // After a copy with a known result the warning is gone, so this one goes straight through and
    // makes four.
    await copy()
    await expect.poll(() => merchant.orders.length).toBe(4)
  },
)

flow(
  'a merged order has one courier, also after a change of one of its orders',
  async ({ open, service }) => {
    const merged = service.world.merchants[0]!.orders.find(({ is_group }) => is_group === 1)!
    const [, second] = merged.parts!
    // With a greeting card or a remark, the button for it takes the place of "修改订单".
    for (const order of [merged, second!]) Object.assign(order, { extra: [], user_remark: '' })
    const page = await open({ as: superAdmin, path: `/order/detail?orderId=${merged.id}` })
    const tab = page.getByRole('tab', { name: `# ${second!.sn}` })
    // The second order is chosen on purpose: the change and the dispatch start from a part, not
    // from the merged order.
    await tab.tap()
    await tap(page, '修改订单')
    await tap(page, '保存并发单')
    await callUsual(page)
    // After editing and dispatching, the page returns to the tab that was open before.
    expect(await tab.getAttribute('aria-selected')).toBe('true')
    // The courier is recorded on the merged order alone; a delivery on the part would mean that
    // two were called.
    expect([merged.deliveries.length, second!.deliveries.length]).toEqual([1, 0])
  },
)

flow(
  'while an order loads, its ticket is printed; what else was tapped opens nowhere else',
  async ({ open, service }) => {
    const { order } = onlyOrder(service, {})
    const page = await open({ as: superAdmin, path: '/?status=confirm' })
    await listens(page)
    await card(page).waitFor()
    const refusal = { errno: 1, message: '系统繁忙' }
    // In the first round the order loads late but well, in the second it is refused after the same
    // delay. A tap made during loading must lead nowhere in both.
    for (const fault of [
      { delay: 4000, times: 1 },
      { ...refusal, delay: 4000, times: 2 },
    ]) {
      service.world.faults.push({ path: '/order/detail/', ...fault })
      await card(page).tap()
      const button = (name: string) => page.locator('.order-detail').getByRole('button', { name })
      await button('配送下单').waitFor()
      // The order's card was just there, under the same finger.
      await pause(page)
      // Printing is tried in the first round alone, where the order does arrive in the end.
      if (fault.times === 1) {
        await button('打印小票').tap()
        await says(page, '开始打印小票')
      }
      // The tap comes before the order is there, and the user leaves at once, so the dispatch page
      // must not open over the list later.
      await button('配送下单').tap()
      await page.goBack()
      const told = page.getByText(`#${order.sn}“配送下单”未执行`)
      await told.waitFor()
      // The message has to vanish before the next round, or that round would find this one and
      // pass too early.
      await told.waitFor({ state: 'detached' })
      expect(page.url()).toMatch(/#\/\?status=confirm$/)
    }
  },
)

flow('an order that is gone says so', async ({ open, service }) => {
  const { order } = onlyOrder(service, {})
  const page = await open({ as: superAdmin, path: '/?status=confirm' })
  // Once the phone listens for pushes, only the user's tap loads the order again.
  await listens(page)
  await card(page).waitFor()
  // The order leaves the world without a push, so the card stays on the screen and can still be
  // tapped.
  service.world.merchants[0]!.orders.length = 0
  await card(page).tap()
  await page.locator('.data-empty').getByText('订单不存在').waitFor()
  // With the order back in the world, the reload button alone must bring the page to life.
  service.world.merchants[0]!.orders.push(order)
  await tap(page, '重新加载')
  await stands(page, '待配送')
})

flow('the map grows when the page is pulled down, and shrinks again', async ({ open, service }) => {
  const { order } = onlyOrder(service, {}, called, accepted)
  const page = await open({ as: superAdmin, path: `/order/detail?orderId=${order.id}` })
  await page.getByRole('button', { name: '刷新骑手位置' }).waitFor()
  const height = async () => (await page.locator('.detail-map').boundingBox())!.height
  // The starting height is the measure for both later comparisons.
  const small = await height()
  await drag(page, { x: 200, y: 400 }, { y: 120 })
  // A pull of 120 pixels is too short and the map falls back to its size; 180 is enough to enlarge
  // it by more than 150.
  expect(await height()).toBe(small)
  await drag(page, { x: 200, y: 400 }, { y: 180 })
  expect(await height()).toBeGreaterThan(small + 150)
  // Starts low on the screen, at 740, because the enlarged map now covers more of the upper part.
  await drag(page, { x: 200, y: 740 }, { y: -60 })
  expect(await height()).toBe(small)
})
