/*
 * Plays a merchant's evening at the group delivery map in a real browser: choosing orders, merging
 * them into one route, sending them, and looking up where one goes. Each flow starts with
 * `waitOnMap`, which rebuilds the orders of the first merchant in the demo service, and then opens
 * a page that reads them. The order objects stay in the test's hands, so a flow can change or
 * dispatch one behind the page's back and compare it afterwards. On the page an order is found by
 * its `sn`, through `mark`, while `way` stands for the button that tells the route and the number
 * of orders.
 */
import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import * as life from '../demo/orders'
import { createRandom } from '../demo/random'
import { newOrder } from '../demo/seed/orders'
import { position } from '../demo/seed/places'
import { pause, tapButton as tap } from './finger'
import { flow, goTo, type Service, superAdmin } from './harness'

const random = createRandom('group')

/** Replaces the merchant's orders with `count` new ones, far enough apart on the map to be tapped. */
function waitOnMap({ world }: Service, count: number) {
  const merchant = world.merchants[0]!
  // Emptied in place, so whatever else holds this array sees the change as well.
  merchant.orders.length = 0
  const shop = merchant.shops[0]!
  return Array.from({ length: count }, (_, at) => {
    // Later orders are nearer: index 0 is 3000 away, index 1 is 2900, index 2 is 2800. The
    // expected route and the "2.9 公里" further down depend on this. They stand in rows of three, so
    // index 4 lies one step of 0.01 east and one north of the shop.
    const order = newOrder(merchant, random, {
      channel_tag: at % 2 ? 'eleme' : 'velmora',
      shop_id: shop.id,
      is_subscribe: 0,
      is_picker: 0,
      order_tags: [],
      delivery_distance: 3000 - at * 100,
      ...position(shop.gcj02_longitude + (at % 3) * 0.01, shop.gcj02_latitude + Math.floor(at / 3) * 0.01),
    })
    life.receiveOrder(merchant, order)
    life.confirmOrder(merchant, order)
    return order
  })
}

/**
 * Without `exact` the name would match as a substring, and `#7` would also find `#70`.
 */
const mark = (page: Page, { sn }: life.DemoOrder) =>
  page.getByRole('checkbox', { name: `#${sn}`, exact: true })
/**
 * Resolves to the attribute's text, so compare with 'true' and 'false' as strings, not with
 * booleans.
 */
const isChosen = (page: Page, order: life.DemoOrder) => mark(page, order).getAttribute('aria-checked')
const way = (page: Page) => page.getByRole('button', { name: /^起点/ })

flow(
  'orders of both back ends are merged on the map, and stand in the list as sent',
  async ({ open, service }) => {
    const [first, second, third] = waitOnMap(service, 3) as [life.DemoOrder, life.DemoOrder, life.DemoOrder]
    const page = await open({ as: superAdmin, path: '/?status=confirm' })
    await tap(page, '更多操作')
    await page.getByRole('menuitem', { name: '地图拼单' }).tap()

    // Tapped in the order of 3000, 2800 and 2900, so neither the order of taps nor its reverse
    // gives the expected route of 2800, 2900, 3000.
    await mark(page, first).tap()
    await mark(page, third).tap()
    await mark(page, second).tap()
    // The route begins with the nearest order, not with the one that was tapped first.
    await expect
      .poll(() => way(page).textContent())
      .toContain(`起点 > #${third.sn} > #${second.sn} > #${first.sn}`)
    await way(page).tap()
    await tap(page, `移除 ${third.sn} 号订单`)
    await expect.poll(() => way(page).textContent()).toContain('共 2 单')
    expect(await isChosen(page, third)).toBe('false')

    await tap(page, '立即配送')
    await page.getByText('一取多投下单成功').waitFor()
    // The sent order must vanish first; checked earlier, the third would be visible merely because
    // the map had not been refreshed yet.
    await expect.poll(() => mark(page, first).count()).toBe(0)
    expect(await mark(page, third).isVisible()).toBe(true)
    await tap(page, '关闭')
    await page.getByRole('tab', { name: '待接单' }).tap()
    const sent = page.getByRole('tabpanel', { name: '待接单', exact: true }).locator('article .sn')
    // Both sides are sorted, since this is about which orders were sent and not about their place
    // in the list.
    await expect.poll(async () => (await sent.allTextContents()).sort()).toEqual([first.sn, second.sn].sort())
    expect([first, second, third].map(({ deliveries }) => deliveries.length)).toEqual([1, 1, 0])
  },
)

flow('an order that a colleague has sent meanwhile can’t be merged', async ({ open, service }) => {
  const [first, second] = waitOnMap(service, 2) as [life.DemoOrder, life.DemoOrder]
  const page = await open({ as: superAdmin, path: '/order/group' })
  await mark(page, first).tap()
  await way(page).waitFor()
  // Dispatched in the service alone, after the page has drawn both marks, so the second can still
  // be tapped although it no longer waits.
  life.dispatchOrder(service.world.merchants[0]!, second, { tag: 'oneself' })
  await mark(page, second).tap()
  await page.getByText(`${second.sn}号订单已不在待配送，请刷新后重新选择`).waitFor()
  await way(page).waitFor({ state: 'detached' })

  await tap(page, '重新加载')
  await expect.poll(() => mark(page, second).count()).toBe(0)
  // Reloading drops the order that has gone but keeps the earlier choice, hence a route of one.
  await expect.poll(() => isChosen(page, first)).toBe('true')
  await expect.poll(() => way(page).textContent()).toContain('共 1 单')
})

flow('who leaves while couriers are called is warned once', async ({ open, service }) => {
  const [order] = waitOnMap(service, 1) as [life.DemoOrder]
  const page = await open({ as: superAdmin, path: '/my' })
  await page.getByRole('button', { name: '我的', exact: true }).waitFor()
  // Going on from `/my` within the running client leaves an entry in the history for the second
  // step back to return to.
  await goTo(page, '/order/group')
  await mark(page, order).tap()
  await way(page).waitFor()
  await pause(page)
  // The four seconds must outlast both steps back; had the answer come sooner, there would be
  // nothing left to warn about.
  service.world.faults.push({ path: '/group/sends/', delay: 4000, times: 1, errno: 0, message: '暂无骑手' })
  await tap(page, '立即配送')
  await page.goBack()
  await page.getByText('正在提交，再按一次返回').waitFor()
  await page.goBack()
  await page.waitForURL(/#\/my$/)
  await page.getByText(`#${order.sn}未发单：暂无骑手`).waitFor()
})

flow('the eleventh order stays out, and half a number selects nothing', async ({ open, service }) => {
  const orders = waitOnMap(service, 11)
  const page = await open({ as: superAdmin, path: '/order/group' })
  // The second number begins with the first one.
  const [one, ten] = [orders[0]!, orders[9]!]
  ;[one.sn, ten.sn] = ['7', '70']
  // The numbers were changed in the service after the page was opened, so the orders have to be
  // fetched again before a mark is called `#70`.
  await tap(page, '刷新')
  await mark(page, ten).waitFor()
  // Typed key by key, so that the field holds "7" for a moment, which is the whole number of
  // another order.
  await page.getByPlaceholder('请输入单号搜索').pressSequentially('70', { delay: 100 })
  await expect.poll(() => isChosen(page, ten)).toBe('true')
  expect(await isChosen(page, one)).toBe('false')

  // Indexes 0 to 8 join index 9, which the search has chosen: ten in all. Index 10 is then the one
  // too many.
  for (const order of orders.slice(0, 9)) {
    await mark(page, order).tap()
    await expect.poll(() => isChosen(page, order)).toBe('true')
  }
  await expect.poll(() => way(page).textContent()).toContain('共 10 单')
  await mark(page, orders[10]!).tap()
  await page.getByText('最多可拼十单').waitFor()
  expect(await isChosen(page, orders[10]!)).toBe('false')
})

flow('the map shows where an order goes, and says when nobody knows', async ({ open, service }) => {
  const [order, other] = waitOnMap(service, 2) as [life.DemoOrder, life.DemoOrder]
  const page = await open({ as: superAdmin, path: `/order/map?orderId=${other.id}` })
  await page.getByText('距离门店 2.9 公里').waitFor()
  // A browser can't open map apps, so the client opens their web pages.
  const asked = page.context().waitForEvent('request', (request) => request.url().includes('maps.apple.com'))
  // The wait for the request was set up before these taps, so a request that leaves at once is not
  // missed.
  await tap(page, '导航')
  await page.getByText('苹果地图').tap()
  expect((await asked).url()).toContain(`daddr=${other.gcj02_latitude},${other.gcj02_longitude}`)

  // Coordinates of 0 and 0 count as no position, not as a point on the map.
  Object.assign(order, { gcj02_longitude: 0, gcj02_latitude: 0 })
  await page.goto(`${service.url}/#/order/map?orderId=${order.id}`)
  await page.getByText('该订单没有位置信息').waitFor()
})
