/*
 * Covers the order list and what can be done with an order: confirming, printing, refunds, calling
 * couriers, tips, pick-up and finishing a delivery. Orders are created and changed directly in the
 * demo service, which plays the customer, the courier or a colleague, while one or two pages act
 * as phones. Results are checked on the cards and on the same order objects in the service. Much
 * of it concerns timing: late replies, pushes, rows that move and repeated taps, so many waits
 * here are part of the test and not padding.
 */
import type { Locator, Page } from 'playwright-core'
import { expect } from 'vitest'
import * as life from '../demo/orders'
import { createRandom } from '../demo/random'
import { newOrder } from '../demo/seed/orders'
import { removeShop } from '../demo/shops'
import { centre, drag, pause, tapAgain, tapButton as tap, tapOnceThere } from './finger'
import { chooseFilter, flow, goTo, listens, type Service, superAdmin } from './harness'

/**
 * Shared by the flows that use `arrive`, so what an order looks like depends on how many were
 * drawn before it. Flows that need certain values pass them in.
 */
const random = createRandom('orders')
const clerk = { username: 'dianyuan', password: 'demo123' }

/** A new order arrives, and the merchant's phones get a push. */
function arrive({ world }: Service, own: Partial<life.DemoOrder> = {}) {
  const merchant = world.merchants[0]!
  // The given fields come last and so replace the defaults, for example `is_picker`.
  const order = newOrder(merchant, random, { is_subscribe: 0, is_picker: 0, ...own })
  life.receiveOrder(merchant, order)
  return order
}

const empty = ({ world }: Service) => void (world.merchants[0]!.orders.length = 0)
/**
 * The name is matched as a part, because a tab also shows its count.
 */
const tab = (page: Page, name: string) => page.getByRole('tab', { name })
const list = (page: Page, name: string) => page.getByRole('tabpanel', { name, exact: true })
/** The shops' serial numbers on the cards that are drawn, from the top. */
const serials = (page: Page, name: string) => list(page, name).locator('article .sn').allTextContents()

flow('photos that come late open on no other page', async ({ open, service }) => {
  empty(service)
  const merchant = service.world.merchants[0]!
  const order = arrive(service, { wants_photos: false })
  life.confirmOrder(merchant, order)
  life.dispatchOrder(merchant, order, { tag: 'dada' })
  life.acceptDelivery(merchant, order, { name: '陈师傅', phone: '13800001111' })
  life.pickUpOrder(merchant, order)
  const page = await open({ as: superAdmin, path: '/?status=delivering' })
  const photos = page.getByRole('button', { name: '查看取/送货照片' })
  await photos.waitFor()
  await pause(page)
  // The photos take two seconds, and the user opens another page meanwhile.
  service.world.faults.push({ path: '/courierPhoto/', delay: 2000, times: 1 })
  const answer = page.waitForResponse((response) => response.url().includes('/courierPhoto/'))
  await photos.tap()
  await page.getByRole('button', { name: '我的', exact: true }).tap()
  await answer
  // A dialog would need a moment to open after the reply, and `count` doesn't wait for one.
  await page.waitForTimeout(300)
  expect(await page.getByRole('dialog').count()).toBe(0)
})

flow('a new order does not move what the user is reading', async ({ open, service }) => {
  const page = await open({ as: superAdmin })
  await listens(page)
  const cards = list(page, '待确认').locator('article')
  await expect.poll(() => cards.count()).toBeGreaterThan(8)
  // The serials before anything new arrives. The fifth serves as the card being read, the first
  // eight must still be drawn at the end.
  const former = await serials(page, '待确认')
  await drag(page, { x: 200, y: 700 }, { y: -500 }, { rests: true })
  await drag(page, { x: 200, y: 700 }, { y: -500 }, { rests: true })

  const read = list(page, '待确认').locator('article', { has: page.getByText(former[4]!, { exact: true }) })
  // The distance of that card from the top of the window. It may change by less than 3 pixels when
  // an order arrives.
  const place = async () => Math.round((await read.boundingBox())!.y)
  const before = await place()
  // Waits until the new order is among the drawn cards before measuring. Otherwise an unchanged
  // place could just mean that nothing has arrived yet.
  async function hold() {
    const { sn } = arrive(service)
    await expect.poll(() => serials(page, '待确认')).toContain(sn)
    await page.waitForTimeout(300)
    expect(Math.abs((await place()) - before)).toBeLessThan(3)
  }
  await hold()
  // iPhones don't keep the rows in sight in place when others come above them.
  await page.addStyleTag({ content: '* { overflow-anchor: none !important }' })
  await hold()
  expect(await serials(page, '待确认')).toEqual(expect.arrayContaining(former.slice(0, 8)))
})

flow(
  'nothing moves under a finger, and a second tap does not hit the next order',
  async ({ open, service }) => {
    empty(service)
    const orders = [arrive(service), arrive(service), arrive(service)]
    const page = await open({ as: superAdmin })
    await listens(page)
    await expect.poll(() => serials(page, '待确认')).toHaveLength(3)

    // The touchscreen of the test library can only tap, so a finger that stays down is sent
    // through the browser's own protocol.
    const touch = await page.context().newCDPSession(page)
    await touch.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [{ x: 4, y: 400 }] })
    // Not of 饿了么: such an order could come last in the list, where new rows appear even under a finger.
    const { sn } = arrive(service, { channel_tag: 'velmora' })
    // The tab already counts four while the list still lacks the new card: the push has come, but
    // the row waits for the finger.
    await tab(page, '待确认').getByText('4').waitFor()
    await page.waitForTimeout(400)
    expect(await serials(page, '待确认')).not.toContain(sn)
    // The touch is cancelled: lifting the finger would tap the card beneath.
    await touch.send('Input.dispatchTouchEvent', { type: 'touchCancel', touchPoints: [] })
    await expect.poll(() => serials(page, '待确认')).toContain(sn)

    const button = page.getByRole('button', { name: '确认订单' }).first()
    // A trial run waits until the button is visible, still and able to take a tap, without tapping
    // it. Only then is its place measured.
    await button.tap({ trial: true })
    // The taps use fixed coordinates. A locator would look for the button again and could not show
    // what a finger hits after the list has moved up.
    const { x, y } = (await button.boundingBox())!
    await page.touchscreen.tap(x + 20, y + 20)
    await expect.poll(() => serials(page, '待确认')).toHaveLength(3)
    await page.touchscreen.tap(x + 20, y + 20)
    await page.waitForTimeout(500)
    // `orders` holds the first three only. The first tap confirmed the fourth, and the second tap,
    // at the same place, must leave the others alone.
    expect(orders.every(({ status }) => status === 'created')).toBe(true)
  },
)

flow(
  'a notice that comes late and moves the list lets no tap hit another button',
  async ({ open, service }) => {
    empty(service)
    const orders = [arrive(service), arrive(service), arrive(service)]
    // Held back for four seconds, so the row with the notice pushes the list down after the cards
    // have been drawn.
    service.world.faults.push({ path: '/message/index/', delay: 4000 })
    const page = await open({ as: superAdmin })
    const button = page.getByRole('button', { name: '确认订单' }).first()
    await button.tap({ trial: true })
    // The edge of the button that has just moved to where the finger was going to tap.
    await tapOnceThere(button, { x: 20, y: 3 }, '.pending-messages')
    await page.waitForTimeout(600)
    // Nothing may be confirmed, not even the order whose button was aimed at.
    expect(orders.every(({ status }) => status === 'created')).toBe(true)
  },
)

/** Replaces the merchant's orders with `count` new ones that wait for a courier, with "一键下单" on their cards. */
function waitForCouriers(service: Service, count: number, own: Partial<life.DemoOrder> = {}) {
  empty(service)
  const merchant = service.world.merchants[0]!
  Object.assign(merchant.setting, { quick_delivery: 1 })
  return Array.from({ length: count }, () => {
    const order = arrive(service, { channel_tag: 'velmora', ...own })
    life.confirmOrder(merchant, order)
    return order
  })
}
/**
 * Counts deliveries over all given orders, so a courier called for the wrong one shows up as well.
 */
const couriersFor = (orders: life.DemoOrder[]) => orders.flatMap(({ deliveries }) => deliveries).length

flow(
  'impatient taps over a slow line call one courier, and none for the next order',
  async ({ open, service }) => {
    const orders = waitForCouriers(service, 4)
    const page = await open({ as: superAdmin, path: '/?status=confirm' })
    await listens(page)
    const quick = page.getByRole('button', { name: '一键下单' })
    await quick.nth(1).waitFor()
    // This row comes above the orders and moves them, and taps that follow at once are ignored.
    await page.getByRole('button', { name: '条待处理消息' }).waitFor()
    await pause(page)
    // Requests to either back end wait 700 ms. Eight taps with gaps of 300 or 450 ms go on well
    // beyond that, so some fall before the reply and some after it.
    await page.route('**/demo/{main,eleme}/**', async (route) => {
      await new Promise((resolve) => setTimeout(resolve, 700))
      await route.continue()
    })
    for (const [at, gap] of [300, 450].entries()) {
      await tapAgain(page, await centre(quick.first()), { times: 8, gap })
      // Of four orders, 3 are left after the first round and 2 after the second, with 1 and then 2
      // couriers called. More would mean that a tap has reached the next order.
      await expect.poll(() => quick.count()).toBe(3 - at)
      expect(couriersFor(orders)).toBe(1 + at)
      await pause(page)
    }
  },
)

flow('a double tap that closes a sheet presses nothing beneath it', async ({ open, service }) => {
  // With short cards and a short sheet the button stays in sight.
  const orders = waitForCouriers(service, 6, { order_tags: [], user_remark: '', extra: ['', '', '', ''] })
  // Keeps the first product of each order, which makes the cards and the sheet short.
  for (const { goods } of orders) goods.splice(1)
  const page = await open({ as: superAdmin, path: '/?status=confirm' })
  // The file with the code of `src/shell` may come late; here it never comes.
  await page.route('**/shell-*.js', () => {})
  // Measured before a sheet is open, because the point is needed later while the button lies
  // beneath the sheet's backdrop.
  const beneath = await centre(page.getByRole('button', { name: '一键下单' }).first())
  const sheet = page.getByRole('dialog')
  // The milliseconds between the two taps, from a quick double tap to a slow second one.
  for (const gap of [80, 300, 600]) {
    await page.locator('.card-goods').first().tap()
    await sheet.getByText('共').waitFor()
    // The sheet's upper edge must lie more than 20 pixels below the point, so that the tap lands
    // outside the sheet and closes it.
    await expect.poll(async () => (await sheet.boundingBox())!.y).toBeGreaterThan(beneath.y + 20)
    await page.waitForTimeout(800)
    await tapOnceThere(page.locator('body'), beneath, '[role="dialog"]', gap)
    await sheet.waitFor({ state: 'detached' })
    await page.waitForTimeout(800)
  }
  expect(couriersFor(orders)).toBe(0)
})

flow('an order that a colleague brings to the customer leaves the list', async ({ open, service }) => {
  empty(service)
  const [order, other] = [arrive(service), arrive(service)]
  const merchant = service.world.merchants[0]!
  for (const each of [order, other]) life.confirmOrder(merchant, each)
  const page = await open({ as: superAdmin, path: '/?status=confirm' })
  await listens(page)
  await expect.poll(() => serials(page, '待配送')).toHaveLength(2)
  life.dispatchOrder(merchant, order, { tag: 'oneself' })
  // An order that the shop delivers itself no longer waits for a courier. The comparison of the
  // whole list also shows that the other one stays.
  await expect.poll(() => serials(page, '待配送')).toEqual([other.sn])
})

flow('an order that moves to another shop leaves the phones of the former one', async ({ open, service }) => {
  empty(service)
  const [moved, other] = [arrive(service, { shop_id: 301 }), arrive(service, { shop_id: 301 })]
  const page = await open({ as: clerk })
  await listens(page)
  await expect.poll(() => serials(page, '待确认')).toHaveLength(2)
  // The clerk sees orders of shop 301 here. After the move to 302 the order has to go from the
  // list, and opening its address directly must not give away the customer's name either.
  life.editOrder(service.world.merchants[0]!, moved, { shop_id: 302 })
  await expect.poll(() => serials(page, '待确认')).toEqual([other.sn])
  await goTo(page, `/order/detail?orderId=${moved.id}`)
  await page.getByText('订单不存在').first().waitFor()
  expect(await page.getByText(moved.real_name).count()).toBe(0)
})

flow('filters, sorting and shops are kept over a restart', async ({ open, service }) => {
  const { orders } = service.world.merchants[0]!
  // A serial can occur more than once, so the search is limited to orders that are still to be
  // confirmed. If none fits, the lookup throws.
  const placedAt = (serial: string) =>
    orders.find(({ sn, status }) => sn === serial && status === 'created')!.ctime
  const page = await open({ as: superAdmin })
  await list(page, '待确认').locator('article').first().waitFor()
  await chooseFilter(page, '饿了么')
  await chooseFilter(page, '最早下单')
  await tap(page, '全部门店')
  await page.getByRole('checkbox', { name: '文三路店' }).tap()
  await page.getByRole('checkbox', { name: '武林店' }).tap()
  await tap(page, '确定')

  const titles = () => list(page, '待确认').locator('article').allTextContents()
  const check = async () => {
    await page.getByRole('button', { name: '已选择2家门店' }).waitFor()
    await expect.poll(async () => (await titles()).length).toBeGreaterThan(0)
    // Each card has to begin with the chosen source and name one of the two chosen shops in
    // full-width brackets.
    for (const text of await titles()) expect(text).toMatch(/^饿.*（(文三路店|武林店)）/)
    // The numbers on the cards begin anew each day.
    const times = (await serials(page, '待确认')).map(placedAt)
    // `toSorted` returns a copy, so the drawn order is compared with the sorted one and not with
    // itself.
    expect(times).toEqual(times.toSorted((a, b) => a - b))
  }
  // The same check runs before and after the reload. The second run proves that the choices were
  // stored and are applied again.
  await check()
  await page.reload()
  await check()
  // The menu opens over the list of shops, which gives way to it.
  await tap(page, '已选择2家门店')
  await page.getByRole('checkbox', { name: '武林店' }).waitFor()
  await tap(page, '更多操作')
  await page.getByRole('menuitem', { name: '筛选订单' }).tap()
  await expect
    .poll(() => page.locator('.pick-cell.marked').allTextContents())
    .toEqual(['默认样式', '最早下单', '饿了么'])
})

flow('an empty list says whether a filter is set', async ({ open, service }) => {
  empty(service)
  const page = await open({ as: superAdmin })
  // Matches both wordings, so the full text has to be compared. Sorting does not count as a
  // filter, but a source or a shop does.
  const text = list(page, '待确认').getByText(/暂无订单/)
  await chooseFilter(page, '最早下单')
  await expect.poll(() => text.innerText()).toBe('暂无订单')
  await chooseFilter(page, '饿了么')
  await expect.poll(() => text.innerText()).toBe('当前筛选下暂无订单')
  await chooseFilter(page, '全部来源')
  await expect.poll(() => text.innerText()).toBe('暂无订单')
  await tap(page, '全部门店')
  await page.getByRole('checkbox', { name: '文三路店' }).tap()
  await tap(page, '确定')
  await expect.poll(() => text.innerText()).toBe('当前筛选下暂无订单')
})

flow(
  'orders show again once another phone has deleted the shop that was chosen',
  async ({ open, service }) => {
    const merchant = service.world.merchants[0]!
    const [chosen, other] = merchant.shops
    const page = await open({
      as: superAdmin,
      storage: { 'orderFilter-1001': { shop_id: String(chosen!.id), shop_num: 1 } },
    })
    await Promise.all([listens(page), list(page, '待确认').locator('article').first().waitFor()])
    removeShop(merchant, chosen!)
    // Belongs to a shop that was not chosen, so it can show only if the choice of the deleted shop
    // is dropped. The reload then checks that the dropped choice does not come back from storage.
    const { sn } = arrive(service, { shop_id: other!.id })
    await expect.poll(() => serials(page, '待确认')).toContain(sn)
    await page.getByRole('button', { name: '全部门店' }).waitFor()
    await page.reload()
    await expect.poll(() => serials(page, '待确认')).toContain(sn)
  },
)

flow('ten orders of both back ends are confirmed at once', async ({ open, service }) => {
  empty(service)
  // Even positions go to one back end and odd ones to the other, five orders each, so one batch
  // needs both.
  const orders = Array.from({ length: 10 }, (_, index) =>
    arrive(service, { channel_tag: index % 2 ? 'eleme' : 'velmora' }),
  )
  // A high screen, so that the test library need not scroll: rows that move without a finger ignore taps.
  const page = await open({ as: superAdmin, context: { viewport: { width: 390, height: 1600 } } })
  await list(page, '待确认').locator('article').first().waitFor()
  await chooseFilter(page, '批量模式')
  await tap(page, '批量确认')
  await page.getByText('至少选择一个订单').waitFor()
  for (const { sn } of orders) await page.getByRole('checkbox', { name: `选择 ${sn} 号订单` }).tap()
  await page.getByText('已选 10 单').waitFor()
  // Begun before the taps, because the message may have gone again by the time they are done.
  const told = page.getByText('订单确认成功').waitFor()
  await tapAgain(page, await centre(page.getByRole('button', { name: '批量确认' })), { times: 3 })
  await told
  expect(orders.map(({ status }) => status)).toEqual(Array(10).fill('confirm'))
  await page.getByText('暂无订单').waitFor()
  await tab(page, '待配送').tap()
  await expect.poll(() => serials(page, '待配送')).toHaveLength(10)
})

flow(
  'who closes a batch while its couriers are being called hears of it first',
  async ({ open, service }) => {
    empty(service)
    // Two shops, so that there are two choices. Both can call 顺丰同城, which not every shop can.
    const orders = [301, 302].map((shop_id) => arrive(service, { status: 'confirm', shop_id }))
    const page = await open({ as: superAdmin, path: '/?status=confirm' })
    await list(page, '待配送').locator('article').first().waitFor()
    await chooseFilter(page, '批量模式')
    for (const { sn } of orders) await page.getByRole('checkbox', { name: `选择 ${sn} 号订单` }).tap()
    await tap(page, '批量发单')
    const sheet = page.getByRole('dialog', { name: '已选择2单' })
    await pause(page)
    // A courier company can be chosen once it has named its price.
    const offers = sheet.getByRole('radio', { name: /顺丰同城.*元/ })
    await expect.poll(() => offers.count()).toBe(2)
    for (const offer of await offers.all()) await offer.tap()
    // The delay keeps the batch under way long enough for the sheet to be closed meanwhile.
    service.world.faults.push({ path: '/delivery/getSendInfo/', delay: 1500, times: 2 })
    await tap(page, '配送下单')
    await page.getByRole('status', { name: '加载中' }).waitFor()
    // The first tap on closing only brings the warning. The batch goes on, and the sheet leaves by
    // itself after the result has been told.
    await sheet.getByRole('button', { name: '关闭' }).tap()
    await page.getByText('正在提交，再按一次返回').waitFor()
    await page.getByText('配送下单成功').waitFor()
    await sheet.waitFor({ state: 'detached' })
    expect(orders.map(({ deliveries }) => deliveries.length)).toEqual([1, 1])
  },
)

flow('a staff member sees only what they may do', async ({ open }) => {
  const page = await open({ as: clerk, path: '/?status=confirm' })
  await list(page, '待配送').locator('article').first().waitFor()
  // Counted only after a card has appeared, since an empty page has no such buttons either.
  expect(await page.getByRole('button', { name: /下单|忽略配送/ }).count()).toBe(0)
  await tap(page, '更多操作')
  await expect
    .poll(() => page.getByRole('menuitem').allTextContents())
    .toEqual([expect.stringContaining('筛选订单')])
  // No name is given: the tap would fail if the menu had more than one entry, which the check
  // above has ruled out.
  await page.getByRole('menuitem').tap()
  await tap(page, '批量模式')
  await tap(page, '批量出餐')
  expect(await page.getByRole('button', { name: /^(批量发单|忽略配送)$/ }).count()).toBe(0)
})

flow(
  'with one back end down the orders of the other show, and the rest follows',
  async ({ open, service }) => {
    empty(service)
    arrive(service, { channel_tag: 'velmora' })
    arrive(service, { channel_tag: 'eleme' })
    service.world.faults.push({ path: '/demo/eleme/', status: 500, message: '服务繁忙' })
    const page = await open({ as: superAdmin })
    const listening = listens(page)
    await page.getByRole('alert').getByText('服务繁忙').waitFor()
    await expect.poll(() => serials(page, '待确认')).toHaveLength(1)
    await page.getByText('饿了么订单暂时无法更新', { exact: true }).waitFor()
    await tap(page, '重试')
    await listening
    // Clearing the list of faults in place brings the back end up again.
    service.world.faults.length = 0
    arrive(service)
    // Three orders: the one that showed from the start, the one that was held back by the failure
    // and the one that has just arrived.
    await expect.poll(() => serials(page, '待确认')).toHaveLength(3)
    await page.getByText('饿了么订单暂时无法更新', { exact: true }).waitFor({ state: 'detached' })
  },
)

flow(
  'orders that could not be had without a network come by themselves when it is back',
  async ({ open }) => {
    const page = await open({ as: superAdmin })
    await listens(page)
    await page.context().setOffline(true)
    await tab(page, '待配送').tap()
    await page.getByText('订单加载失败').waitFor()
    // Nothing is tapped after this. The orders must come because the network is back.
    await page.context().setOffline(false)
    await list(page, '待配送').locator('article').first().waitFor()
  },
)

flow('without its tabs the page says so, and asks again when it is pulled', async ({ open, service }) => {
  service.world.faults.push({ path: '/setting/getOrderTabs/', errno: 0, message: '系统维护中' })
  const page = await open({ as: superAdmin })
  await page.getByText('系统维护中').waitFor()
  await page.getByText('加载失败').waitFor()
  // The service recovers first, so that the pull which follows finds the tabs.
  service.world.faults.length = 0
  await drag(page, { x: 200, y: 300 }, { y: 200 })
  await list(page, '待确认').locator('article').first().waitFor()
})

flow(
  'a merchant without shops is sent to add one; a newer version comes first',
  async ({ open, service }) => {
    service.world.appIndex = { check_merchant_status: { shop: 0, channel: 0 } }
    const page = await open({ as: superAdmin })
    await page.getByText('门店信息还未完善，请继续添加门店').tap()
    await page.waitForURL(/#\/register/)

    // Now both reasons for a message hold at once, and the second page may show only the one about
    // the version.
    service.world.appIndex.version = { version: '6.10.0', content: '优化了订单列表' }
    const other = await open({ as: superAdmin })
    await other.getByText('优化了订单列表').waitFor()
    expect(await other.getByText('门店信息还未完善').count()).toBe(0)
  },
)

/** The controls that this element covers. */
const covered = (thing: Locator) =>
  thing.evaluate((element) => {
    const { left, right, top, bottom } = element.getBoundingClientRect()
    const beneath = new Set<Element>()
    for (let x = left; x < right; x += 10)
      for (let y = top; y < bottom; y += 5) {
        const next = document.elementsFromPoint(x, y).find((each) => !element.contains(each))
        const control = next?.closest('button, a, label, input, [role="tab"], [role="button"]')
        if (control) beneath.add(control)
      }
    // DOM elements can't be handed from the page to the test, so their HTML is returned. When the
    // check fails, it names the covered controls.
    return [...beneath].map(({ outerHTML }) => outerHTML)
  })

flow('a notice that stays for long covers neither tab nor button', async ({ open, service }) => {
  const page = await open({ as: superAdmin })
  await listens(page)
  const warn = () => {
    const { id } = service.world.merchants[0]!.orders[0]!
    service.world.push({ type: 'expect', id, msg: '维墨16号订单配送异常，请及时处理' })
  }
  const notice = page.getByRole('alert').filter({ hasText: '配送异常，请及时处理' })
  await list(page, '待确认').locator('article').first().waitFor()
  // Stretches the animations of the notice to five seconds, so that it lasts through the checks
  // below.
  await page.addStyleTag({ content: '.tips-bar * { animation-duration: 5s !important }' })
  warn()
  await notice.waitFor()
  // A tap soon after the notice has come may have been meant for the button beneath.
  await page.waitForTimeout(600)
  const { x, y } = await centre(notice.getByRole('button').first())
  await page.touchscreen.tap(x, y)
  await pause(page)
  await expect.poll(() => covered(notice)).toEqual([])
  expect(page.url()).not.toContain('/order/detail')
  // The notice covers no control on a page with tabs of its own, either.
  await goTo(page, '/stock/index')
  await page.getByRole('button', { name: '单据' }).waitFor()
  await pause(page)
  await expect.poll(() => covered(notice)).toEqual([])
  // The notice covers neither the search field of a list over the page nor the buttons of a sheet.
  await goTo(page, '/order/form')
  await page.locator('.dispatch-shop').waitFor()
  await pause(page)
  await page.locator('.dispatch-shop').tap()
  await page.getByRole('search').waitFor()
  await pause(page)
  await expect.poll(() => covered(notice)).toEqual([])
  await page.goBack()
  await goTo(page, '/')
  await pause(page)
  await page.getByRole('button', { name: '条待处理消息' }).tap()
  await page.getByRole('dialog').waitFor()
  await pause(page)
  await expect.poll(() => covered(notice)).toEqual([])
  await notice.getByRole('button', { name: '关闭' }).tap()
  await notice.waitFor({ state: 'detached' })
})

/** Whether rows fill the visible part of the list. At its ends there may be room. */
function isFilled(box: Element) {
  // The rows that are drawn at the moment, which may be a small part of the list.
  const rows = [...box.querySelectorAll('.scroll-row')].map((row) => row.getBoundingClientRect())
  const { top, bottom } = box.getBoundingClientRect()
  const isAtEnd = box.scrollHeight - box.scrollTop - box.clientHeight < 50
  // Within 50 pixels of an end, that side passes without a look at the rows. Elsewhere the first
  // row must begin at or above the upper edge of the box, and the last must reach its lower edge.
  return (box.scrollTop < 50 || rows[0]!.top <= top) && (isAtEnd || rows.at(-1)!.bottom >= bottom)
}

flow('a long list draws only what is near, and each order in its turn', async ({ open, service }) => {
  empty(service)
  // Each order is one second younger than the one before. The newest comes first, so serial 69
  // stands at the top and 0 at the bottom.
  const orders = Array.from({ length: 70 }, (_, at) =>
    arrive(service, { sn: String(at), ctime: 1_700_000_000 + at, channel_tag: 'velmora' }),
  )
  const page = await open({ as: superAdmin })
  const box = list(page, '待确认').locator('.scroll-view')
  const cards = box.locator('article')
  await cards.first().waitFor()
  // Collects every serial that was drawn on the way, while `most` keeps the largest number of
  // cards found at one time.
  const seen = new Set<string>()
  let most = 0
  // Each try waits until the view is filled, notes the drawn cards and then scrolls a step
  // further. It ends when the wanted serial was among the cards noted before that step. A positive
  // distance goes down the list, a negative one up.
  const scroll = async (distance: number, until: string) => {
    await expect
      .poll(
        async () => {
          await expect.poll(() => box.evaluate(isFilled)).toBe(true)
          const drawn = await serials(page, '待确认')
          for (const serial of drawn) seen.add(serial)
          most = Math.max(most, await cards.count())
          await box.evaluate((element, by) => element.scrollBy(0, by), distance)
          return drawn.includes(until)
        },
        { timeout: 60_000, interval: 60 },
      )
      .toBe(true)
  }
  await scroll(500, '0')
  // All 70 were drawn at some time, so scrolling has skipped none.
  expect(seen.size).toBe(orders.length)
  expect(most).toBeLessThan(60)

  await scroll(-500, '69')
  // Jumps to a place where no rows are drawn yet.
  await box.evaluate((element) => element.scrollTo(0, element.scrollHeight / 2))
  // Half the height of 70 similar cards is near serial 35, which has to be drawn after the jump.
  await expect.poll(async () => (await serials(page, '待确认')).includes('35')).toBe(true)
  const numbers = (await serials(page, '待确认')).map(Number)
  // Compared as numbers: as texts "9" would come after "10", and the order would look wrong.
  expect(numbers).toEqual(numbers.toSorted((a, b) => b - a))
})

/**
 * Many functions of `life` fit this shape and can be passed as they are. Those that need more
 * arguments are wrapped.
 */
type Step = (merchant: Service['world']['merchants'][0], order: life.DemoOrder) => void

/** Leaves the merchant one order, which has gone through these steps. */
function onlyOrder({ world }: Service, own: Partial<life.DemoOrder>, ...steps: Step[]) {
  const merchant = world.merchants[0]!
  merchant.orders.length = 0
  const common = { is_subscribe: 0, is_picker: 0, user_remark: '', extra: [], wants_photos: false }
  // A fresh generator with a fixed seed on each call, so the order does not depend on which flows
  // ran before. The caller's fields come last and win.
  const order = newOrder(merchant, createRandom('card'), { channel_tag: 'eleme', ...common, ...own })
  life.receiveOrder(merchant, order)
  // The steps run in the order given, which matters: an order is confirmed before it is
  // dispatched, for instance.
  for (const step of steps) step(merchant, order)
  return order
}

async function doubleTap(page: Page, name: string) {
  // The place is measured once, so the second tap lands on the same spot even if the button is
  // gone or locked by then.
  const { x, y } = (await page.getByRole('button', { name }).boundingBox())!
  for (const _tap of [1, 2]) await page.touchscreen.tap(x + 20, y + 20)
}

const says = (page: Page, text: string) => page.getByText(text).first().waitFor()

/** The paths of the POST requests that a page sends to this part of the service. */
function watchCalls(page: Page, part: string) {
  // Returned at once and filled later by the listener, so a caller sees calls made after it has
  // the array. Only requests sent from now on are noted.
  const calls: string[] = []
  page.on('request', (request) => {
    if (request.method() === 'POST' && request.url().includes(part))
      calls.push(new URL(request.url()).pathname)
  })
  return calls
}

flow('a customer’s remark is read as one, and loads nothing', async ({ open, service }) => {
  const picture = '<img src="/demo/static/remark.png">'
  onlyOrder(service, { user_remark: `${picture}<b class="btn btn-primary" style="color: red">花生过敏</b>` })
  const page = await open({ as: superAdmin })
  const remark = page.getByText('花生过敏', { exact: true })
  // The bold text and its colour are kept, while the class is dropped. With it, the remark could
  // take on the look of the page's own buttons.
  expect(await remark.evaluate(({ outerHTML }) => outerHTML)).toBe('<b style="color: red;">花生过敏</b>')
  expect(await page.locator('.card-remarks img').count()).toBe(0)
})

flow('a double tap accepts an order once; another phone sees it', async ({ open, service }) => {
  const order = onlyOrder(service, {})
  const other = await open({ as: superAdmin, path: '/?status=confirm' })
  const page = await open({ as: superAdmin, path: '/?status=created' })
  const calls = watchCalls(page, '/order/work/')
  await doubleTap(page, '确认订单')
  await says(page, '订单确认成功')
  await page.getByText('暂无订单').waitFor()
  expect(order.status).toBe('confirm')
  // Two taps, one request, and it went to the back end that belongs to the order's channel.
  expect(calls).toEqual(['/demo/eleme/order/work/'])
  await other.getByRole('button', { name: '配送下单' }).waitFor()
})

flow('an order that can’t be accepted stays as it was, and says why', async ({ open, service }) => {
  const order = onlyOrder(service, {})
  const page = await open({ as: superAdmin, path: '/?status=created' })
  // Refuses once, so the same button can succeed on the second tap.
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
  // Checked while the question is still open: the double tap has printed one copy, and asking has
  // not yet printed another.
  expect(order.print_num).toBe(1)
  await tap(page, '确定')
  await page.getByRole('button', { name: '再次打印(2)' }).waitFor()
})

flow('a refund is refused with a reason, and another agreed to', async ({ open, service }) => {
  // Used twice: as a step while the order is prepared, and again after the first request has been
  // refused.
  const ask: Step = (merchant, order) =>
    life.requestCancel(merchant, order, { reason: '商品与描述不符', type: 1 })
  const order = onlyOrder(service, {}, life.confirmOrder, ask)
  const page = await open({ as: superAdmin, path: '/?status=cancel' })
  await says(page, '商品与描述不符')
  await tap(page, '拒绝退款')
  // Without a chosen reason the sheet must complain and send nothing.
  await tap(page, '确认')
  await says(page, '请选择原因')
  await page.getByRole('radio').first().tap()
  await tap(page, '确认')
  await says(page, '已拒绝取消申请')
  // The refusal is recorded as status 2 of the request, and the order goes on as confirmed. The
  // later agreement gives status 1.
  expect(order).toMatchObject({ status: 'confirm', cancel: { status: 2 } })

  ask(service.world.merchants[0]!, order)
  await tap(page, '同意退款')
  // The sheet with the reason, which has the same button, may still be sliding out.
  await page.getByRole('alertdialog').getByRole('button', { name: '确认' }).tap()
  await says(page, '已同意取消申请')
  expect(order.cancel.status).toBe(1)
})

flow('a meal is reported when it is due', async ({ open, service }) => {
  const order = onlyOrder(service, {}, life.confirmOrder)
  // Sets the moment when the meal is due, in whole seconds from now: 600 is ten minutes ahead. It
  // changes the order silently, so the page is reloaded after the second call.
  const due = (seconds: number) => (order.meal_countdown_time = Math.floor(Date.now() / 1000) + seconds)
  due(600)
  const page = await open({ as: superAdmin, path: '/?status=confirm' })
  // Forced, because the test library would otherwise wait for the button to be ready, and the tap
  // before the time is the point here.
  await page.getByRole('button', { name: '出餐' }).tap({ force: true })
  await says(page, '未到出餐时间')
  due(2)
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
  // The button 5 is stored as 500, so the service counts tips in hundredths of what is shown.
  expect(life.currentDelivery(order)!.tip).toBe(500)

  await doubleTap(page, '取消配送')
  await says(page, `确认取消当前饿了么#${order.sn}配送吗？`)
  await tap(page, '确定')
  await says(page, '配送全部取消成功')
  // With its delivery called off, the order waits for a courier again and is not cancelled itself.
  expect(order.status).toBe('confirm')
})

flow('an answered reminder leaves its tab, whether or not a push comes', async ({ open, service }) => {
  onlyOrder(service, {}, life.confirmOrder, life.remindOrder)
  // From here on the service tells the page nothing, so the list can only be renewed by the answer
  // to the page's own request.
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
  // Without pushes, only the payment of the tip can bring the list up to date.
  service.world.merchants[0]!.push = () => {}
  const page = await open({ as: superAdmin, path: '/?status=delivery' })
  await says(page, '发起配送')
  // For a moment after the list has appeared, taps that open something are ignored.
  await page.waitForTimeout(600)
  await page.getByText('发起配送').tap()
  // Sought within the record, since the order's own card behind it may have a button of the same
  // name.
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
  // The changed serial is a marker. Once 987 shows, the list has been renewed beneath the open
  // sheet, and the sheet's order is an older copy.
  order.sn = '987'
  merchant.push({ type: 'notify', event: 'delivery', id: order.id, msg: '' })
  await says(page, '987')
  // Silenced only now. The renewal above needed a push, but the tip has to appear without one.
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
    // The sheet of the former attempt may still be closing, and its field and button would be
    // matched too.
    await page.getByRole('dialog').first().waitFor({ state: 'detached' })
    await tap(page, '自提完成')
    await page.getByPlaceholder('请填写自提码').fill(code)
    await tap(page, '确认')
  }
  await collect('0000')
  await says(page, '自提码错误')
  expect(order.status).toBe('confirm')
  // The right code ends the order at once: it goes from confirmed to done without any courier.
  await collect(order.pickup_code!)
  await says(page, '配送下单成功')
  expect(order.status).toBe('done')
})

flow('an order that nobody is called for goes to a rider of the shop', async ({ open, service }) => {
  const order = onlyOrder(service, { shop_id: 301 }, life.confirmOrder)
  const page = await open({ as: superAdmin, path: '/?status=confirm' })
  await tap(page, '忽略配送')
  await tap(page, '自有骑手')
  // Limited to the sheet, because other buttons on the page may bear the same name.
  await page.getByRole('dialog').getByRole('button', { name: '配送下单' }).tap()
  await says(page, '配送下单成功')
  expect(life.currentDelivery(order)).toMatchObject({ logistic_tag: 'rider' })
  await says(page, '暂无订单')
})

flow('who may not dispatch sees no way to it', async ({ open, service }) => {
  onlyOrder(service, { shop_id: 301 }, life.confirmOrder)
  const clerk = { username: 'dianyuan', password: 'demo123' }
  const page = await open({ as: clerk, path: '/?status=confirm' })
  const card = page.locator('.order-item')
  // Makes sure that the card is there before its missing buttons are counted.
  await card.waitFor()
  expect(await card.getByRole('button', { name: /下单|配送/ }).count()).toBe(0)
})

/** Leaves the merchant one order, which the shop delivers itself. */
function ownDelivery({ world }: Service, own: Partial<life.DemoOrder> = {}) {
  const merchant = world.merchants[0]!
  merchant.orders.length = 0
  const order = newOrder(merchant, createRandom('own'), { is_subscribe: 0, is_picker: 0, ...own })
  life.receiveOrder(merchant, order)
  life.confirmOrder(merchant, order)
  // With the shop as its own courier the order goes straight to "delivering", which is the tab
  // these flows open.
  life.dispatchOrder(merchant, order, { tag: 'oneself' })
  return order
}

const onTheWay = '/?status=delivering'

flow('a delivery that is finished by hand reports where the phone is', async ({ open, service }) => {
  const order = ownDelivery(service, { channel_tag: 'eleme' })
  const geolocation = { longitude: 120.1352, latitude: 30.2768 }
  // The browser needs both: a position to report, and the right for the page to ask for it.
  const context = { geolocation, permissions: ['geolocation'] }
  const page = await open({ as: superAdmin, path: onTheWay, context })
  await tap(page, '完成配送')
  await tap(page, '确认完成')
  await page.getByText('订单配送已完成').waitFor()
  expect(order.status).toBe('done')
  // The last entry of the log holds longitude and then latitude, exactly as the phone was set.
  expect(order.log.at(-1)!.text).toBe('完成位置 120.1352,30.2768')
})

flow('without a position nothing is sent, unless the reminder is switched off', async ({ open, service }) => {
  const order = ownDelivery(service)
  // This phone is given neither a position nor the right to ask for one.
  const page = await open({ as: superAdmin, path: onTheWay })
  await tap(page, '完成配送')
  await page.getByRole('alertdialog').getByText('关闭弹窗提醒').tap()
  await tap(page, '确认完成')
  await page.getByText('位置权限未开启').waitFor()
  await tap(page, '暂不开启')
  // The order is unchanged after the notice about the missing right has been put off, so nothing
  // was finished.
  expect(order.status).toBe('delivering')

  await tap(page, '完成配送')
  // The reminder was switched off in the first round, so a plain question takes its place. The
  // delivery then ends with a log entry that names no position.
  await page.getByText('确认完成当前订单配送吗？').waitFor()
  await tap(page, '确定')
  await page.getByText('订单配送已完成').waitFor()
  expect(order.log.at(-1)!.text).toBe('已送达')
})

/** The numbers that a phone dials from now on. */
async function watchDialling(page: Page) {
  const dialled: string[] = []
  // Makes a function of the test callable from inside the page, so the numbers end up in the array
  // here.
  await page.exposeFunction('dialled', (number: string) => dialled.push(number))
  await page.evaluate(() => {
    // Replaces the click of links, so a number is noted down and no dialler is opened. It holds
    // for the page as it is loaded now: after a reload it would have to be set again.
    HTMLAnchorElement.prototype.click = function (this: HTMLAnchorElement) {
      ;(window as unknown as { dialled: (number: string) => void }).dialled(this.href)
    }
  })
  return dialled
}

flow('a customer with several numbers is asked for one, and dialled', async ({ open, service }) => {
  // The underscore parts a number from its extension. The choice shows it as 转 2233, and the link
  // uses a comma, which makes a phone pause before it dials on.
  ownDelivery(service, { phone: '13800001111_2233', backup_phone: '13900002222' })
  const page = await open({ as: superAdmin, path: onTheWay })
  const dialled = await watchDialling(page)
  const call = page.getByRole('button', { name: '联系顾客' })
  await call.waitFor()
  // Cards that have just appeared ignore taps.
  await page.waitForTimeout(500)
  await call.tap()
  await page.getByText('13900002222').waitFor()
  await page.getByText('13800001111 转 2233').tap()
  await expect.poll(() => dialled).toEqual(['tel:13800001111,2233'])
})

flow('a room that a colleague corrects is covered again, not shown as it was', async ({ open, service }) => {
  const merchant = service.world.merchants[0]!
  const order = ownDelivery(service, { address: '3幢502' })
  life.editOrder(merchant, order, { user_remark: '不要辣' })
  const page = await open({ as: superAdmin, path: onTheWay })
  await listens(page)
  await tap(page, '显示顾客信息')
  await page.getByText('3幢502').waitFor()
  // Both fields change in one edit. The remark is always readable, so once it shows, the card has
  // been renewed and the old room must be gone.
  life.editOrder(merchant, order, { address: '3幢602', user_remark: '放前台' })
  await page.getByText('放前台').waitFor()
  expect(await page.getByText('3幢502').count()).toBe(0)
})

flow('an uncovered number that was corrected is dialled as it is now, once', async ({ open, service }) => {
  const merchant = service.world.merchants[0]!
  // No line on the card tells of the change.
  merchant.setting.check_order_edit = 0
  const order = ownDelivery(service, { phone: '13800000001', backup_phone: '' })
  const page = await open({ as: superAdmin, path: onTheWay })
  const dialled = await watchDialling(page)
  await tap(page, '显示顾客信息')
  await page.getByText('13800000001').waitFor()
  // The page has already uncovered the former number. Dialling that one would reach the wrong
  // phone, so the number has to be asked for again.
  life.editOrder(merchant, order, { phone: '13811110001' })
  const asked: string[] = []
  // Notes each question for the real number and holds it back for a second, so that the three taps
  // come while the first is still unanswered.
  await page.route('**/getRealUserInfo/**', async (route) => {
    asked.push(route.request().url())
    await page.waitForTimeout(1000)
    await route.continue()
  })
  // This row comes above the order and moves it.
  await page.getByRole('button', { name: '条待处理消息' }).waitFor()
  await pause(page)
  const call = await centre(page.getByRole('button', { name: '联系顾客' }))
  await tapAgain(page, call, { times: 3 })
  await expect.poll(() => dialled).toEqual(['tel:13811110001'])
  // Three taps must share one question, just as they lead to one call.
  expect(asked).toHaveLength(1)
})
