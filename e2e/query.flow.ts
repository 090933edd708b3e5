/*
 * Checks the order search, the order query and the order's page against orders placed straight
 * into the demo world. Most flows empty the first merchant's orders, place their own with a chosen
 * age, and then open a page. Later changes go through the functions of `life`, without a tap, so
 * an open page has to pick them up by itself. Serial numbers identify the cards, and lists are
 * compared in page order, newest first. Request listeners are attached once a page has loaded, so
 * they record what happens afterwards.
 */
import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import * as life from '../demo/orders'
import { createRandom } from '../demo/random'
import { newOrder } from '../demo/seed/orders'
import { fill, pause, tapButton as tap } from './finger'
import { flow, goTo, listens, type Service, superAdmin } from './harness'

const random = createRandom('query')
const DAY = 24 * 3600

/** An order that was placed `age` seconds ago. */
function place({ world }: Service, age: number, own: Partial<life.DemoOrder> = {}) {
  const merchant = world.merchants[0]!
  // Order times are in seconds while Date.now() gives milliseconds; an age of 60 means placed a
  // minute ago.
  const at = Math.floor(Date.now() / 1000) - age
  // `own` is spread last so that a flow can override the defaults, as the reservations do with
  // is_subscribe: 1.
  const order = newOrder(merchant, random, { is_subscribe: 0, is_picker: 0, ...own }, at)
  life.receiveOrder(merchant, order, at)
  return order
}

/**
 * Cuts the array in place, so whoever already holds it sees it empty too.
 */
const empty = ({ world }: Service) => void (world.merchants[0]!.orders.length = 0)
const cards = (page: Page) => page.locator('article')
/**
 * Reads what is there at this moment without waiting, which is why the flows mostly poll it.
 */
const serials = (page: Page) => cards(page).locator('.sn').allTextContents()
const card = (page: Page, sn: string) => cards(page).filter({ has: page.getByText(sn, { exact: true }) })

flow(
  'an order of the second back end is found by its number, opened, and still there afterwards',
  async ({ open, service }) => {
    const { id } = place(service, 9 * DAY, { channel_tag: 'eleme', sn: '7001' })
    const page = await open({ as: superAdmin })
    await tap(page, '搜索订单')
    // The keyword is the id without its first 'e', yet the address of the opened page carries the
    // whole id, so the search has to bridge the two.
    await fill(page, '输入关键词', id.replace('e', ''))
    await tap(page, '搜索')
    await card(page, '7001').locator('.card-header').tap()
    await page.waitForURL(new RegExp(`/order/detail\\?orderId=${id}`))
    await page.goBack()
    await card(page, '7001').waitFor()
    expect(await page.getByPlaceholder('输入关键词').inputValue()).toBe(id.replace('e', ''))

    await fill(page, '输入关键词', '没有这样的商品')
    await page.keyboard.press('Enter')
    await page.getByText('目前只支持搜索3个月内的订单').waitFor()
  },
)

flow('a keyword that could mean several things is narrowed down', async ({ open, service }) => {
  empty(service)
  // 1234 is the serial number of this order and the end of the next one's phone number, so both
  // are found until a meaning is chosen.
  place(service, 60, { sn: '1234', phone: '13800000000' })
  place(service, 90, { sn: '55', phone: '13800001234' })
  const page = await open({ as: superAdmin, path: '/order/search' })
  await fill(page, '输入关键词', '1234')
  await tap(page, '搜索')
  await expect.poll(() => serials(page)).toEqual(['1234', '55'])
  await tap(page, '手机尾号')
  await expect.poll(() => serials(page)).toEqual(['55'])
  await tap(page, '订单流水号')
  await expect.poll(() => serials(page)).toEqual(['1234'])
})

flow('a card of the query follows what is done with its order', async ({ open, service }) => {
  empty(service)
  Object.assign(service.world.merchants[0]!.setting, { quick_delivery: 1 })
  const order = place(service, 60, { channel_tag: 'eleme', sn: '7001', wants_photos: false })
  const other = place(service, 30, { channel_tag: 'velmora', sn: '7002' })
  const page = await open({ as: superAdmin, path: '/order/query' })
  const button = (name: string) => card(page, '7001').getByRole('button', { name })
  await button('确认订单').tap()
  // Otherwise the test library may scroll the button under the finger just before the tap, which is then ignored.
  await button('一键下单').scrollIntoViewIfNeeded()
  await pause(page)
  await button('一键下单').tap()
  await button('取消配送').waitFor()
  // `order` is the service's own object, so its status tells what was really done. 7002 stays
  // first because it is 30 seconds younger; handling 7001 doesn't move it.
  expect([order.status, await serials(page)]).toEqual(['delivery', ['7002', '7001']])

  const merchant = service.world.merchants[0]!
  // Nothing is tapped from here on: the card has to follow what happens on the service's side.
  life.confirmOrder(merchant, other)
  life.dispatchOrder(merchant, other, { tag: 'oneself' })
  await card(page, '7002').getByText('商家配送中').waitFor()
})

flow('two phones show the same order alike, whatever a colleague changes', async ({ open, service }) => {
  empty(service)
  const merchant = service.world.merchants[0]!
  const order = place(service, 60, {
    channel_tag: 'velmora',
    sn: '7001',
    phone: '13800000001',
    address: '2 幢 501',
    user_remark: '',
    extra: ['', '', '', '餐具 5 份'],
  })
  // An order has to pass through these steps in turn: it is confirmed, then handed to a courier,
  // and then that delivery fails with the reason both pages must show.
  life.confirmOrder(merchant, order)
  life.dispatchOrder(merchant, order, { tag: 'dada' })
  life.failDelivery(merchant, order, '车辆故障')

  const one = await open({ as: superAdmin, path: '/order/query' })
  // Awaited before the order changes, since each change below is made just once.
  await listens(one)
  const two = await open({ as: superAdmin, path: '/?status=expect' })
  await listens(two)
  const inLists = [one, two].map((page) => card(page, '7001'))
  for (const each of inLists) await each.getByText('车辆故障').waitFor()

  // Read anew on each call of areAlike, so the same comparison serves the lists, then the order's
  // page beside a search result, then the lists again.
  let shown = inLists
  async function areAlike(text: string) {
    // Both pages must have the new text before anything is compared, otherwise one could be read
    // before its update and the other after.
    for (const each of shown) await each.getByText(text).first().waitFor()
    const parts = ['.card-header .hint', '.card-customer .texts > p', '.card-remarks .remark', '.error']
    for (const part of parts) {
      // A part missing on both pages gives two empty lists and counts as alike; missing on one
      // page, it fails.
      const [first, second] = await Promise.all(shown.map((each) => each.locator(part).allInnerTexts()))
      expect(first).toEqual(second)
    }
  }
  const changeTo = (text: string, changes: Partial<life.DemoOrder>) => {
    life.editOrder(merchant, order, changes)
    return areAlike(text)
  }
  life.dispatchOrder(merchant, order, { tag: 'dada' })
  life.acceptDelivery(merchant, order, { name: '李师傅', phone: '13700000003' })
  // The accepted delivery moves the order to another tab of the second page, while the query on
  // the first page keeps it in place.
  await two.getByRole('tab', { name: '待取货' }).tap()
  await areAlike('13700000003')
  await changeTo('不要放花生', { user_remark: '过敏：不要放花生' })
  await changeTo('生日快乐', { extra: ['生日快乐', '', '', ''] })

  await inLists[0]!.locator('.card-header').tap()
  await tap(two, '搜索订单')
  await fill(two, '输入关键词', order.id)
  await tap(two, '搜索')
  shown = [one.locator('.order-detail'), two.locator('.order-card-new')]
  await areAlike('生日快乐')
  // The number is shown masked, with its first three and last four digits: 13900000002 becomes
  // 139****0002.
  await changeTo('139****0002', { phone: '13900000002' })
  await changeTo('云栖小镇', { address: '云栖小镇 7 幢 302' })
  // Hour 37 runs over into the next day: 37 - 24 = 13, so this is tomorrow at 13:20.
  await changeTo('13:20', { delivery_time: Math.floor(new Date().setHours(37, 20, 0, 0) / 1000) })

  await one.goBack()
  await two.goBack()
  await two.getByRole('tab', { name: '待取货' }).tap()
  // The lists were covered while phone, address and time changed, so they have to catch up once
  // they are shown again.
  shown = inLists
  await areAlike('13:20')
})

flow('a number that was uncovered stays until it is corrected', async ({ open, service }) => {
  empty(service)
  const merchant = service.world.merchants[0]!
  const order = place(service, 60, { sn: '7001', phone: '13800000001' })
  const other = place(service, 30, { sn: '7002' })
  const page = await open({ as: superAdmin, path: '/order/query' })
  await listens(page)
  // What is in view may have been read once already.
  const list = page.waitForResponse((response) => response.url().includes('/query/index/'))
  // The wait was set up before this tap and is awaited after it, so even a quick answer isn't
  // missed.
  await tap(page, '今日')
  await list
  const asked: string[] = []
  page.on('request', (request) => request.url().includes('getRealUserInfo') && asked.push(request.url()))
  const shown = card(page, '7001')
  await shown.getByRole('button', { name: '显示顾客信息' }).tap()
  await shown.getByText('13800000001').waitFor()
  // Neither a change to another order nor a new remark on this one may cover the number again or
  // make the page ask for it twice.
  life.confirmOrder(merchant, other)
  await card(page, '7002').getByRole('button', { name: '配送下单' }).waitFor()
  life.editOrder(merchant, order, { user_remark: '不要放花生' })
  await shown.getByText('不要放花生').waitFor()
  expect([await shown.getByText('13800000001').count(), asked.length]).toEqual([1, 1])
  life.editOrder(merchant, order, { phone: '13811110001' })
  // The old and the new number have the same mask, 138****0001. As the old one stood uncovered
  // until now, the return of the mask shows that it was dropped.
  await shown.getByText('138****0001').waitFor()
})

flow(
  'far down, an order is opened and changed, and the list stands where it was',
  async ({ open, service }) => {
    empty(service)
    // Ages 0 to 89 get the serial numbers 100 to 189, so 170 is the 71st card from the top and has
    // to be scrolled to.
    for (let age = 0; age < 90; age++) place(service, age, { channel_tag: 'velmora', sn: `${100 + age}` })
    const page = await open({ as: superAdmin, path: '/order/query' })
    const list = page.locator('.order-query .scroll-view')
    const order = card(page, '170')
    await expect
      .poll(
        async () => {
          // Scrolls a step on each try until the card exists, because rows far down aren't there
          // from the start.
          await list.evaluate((element) => element.scrollBy(0, 700))
          return order.count()
        },
        { timeout: 60_000, interval: 60 },
      )
      .toBe(1)
    await order.scrollIntoViewIfNeeded()
    // Lets scrolling and late layout settle, since the position measured next is compared to
    // within 3 pixels at the end.
    await page.waitForTimeout(500)
    const { y } = (await order.boundingBox())!
    // A handle stays with this very element, while a locator would look for it again at each use.
    const kept = (await list.elementHandle())!
    await order.locator('.card-header').tap()
    await page.locator('.order-detail').getByRole('button', { name: '确认订单' }).tap()
    await page.getByText('订单确认成功').waitFor()
    await page.waitForTimeout(500)
    // Behind the order's page the list draws neither the change nor all rows that were scrolled past.
    expect(await kept.evaluate((element) => element.querySelectorAll('article').length)).toBeLessThan(60)
    await page.goBack()
    // The vanished button shows that the change made on the order's page has reached the list;
    // only then is the position compared.
    await order.getByRole('button', { name: '确认订单' }).waitFor({ state: 'detached' })
    expect(Math.abs((await order.boundingBox())!.y - y)).toBeLessThan(3)
  },
)

flow('an order that was looked up does not wait for the order list beneath it', async ({ open, service }) => {
  empty(service)
  const { id } = place(service, 60, { channel_tag: 'velmora', sn: '7001' })
  const page = await open({ as: superAdmin, path: '/order/query' })
  const lists: string[] = []
  page.on('request', (request) => request.url().includes('/order/list/') && lists.push(request.url()))
  await card(page, '7001').locator('.card-header').tap()
  await page.locator('.order-detail').getByRole('button', { name: '确认订单' }).tap()
  await page.getByText('订单确认成功').waitFor()
  // The order was confirmed without a single request for the order list, and the status is read
  // from the service to show that the change was really saved.
  expect([lists, service.world.merchants[0]!.orders.find((order) => order.id === id)!.status]).toEqual([
    [],
    'confirm',
  ])

  // From the order's page the order list can still be opened.
  await goTo(page, '/')
  await expect.poll(() => lists.length).toBeGreaterThan(0)
})

flow('orders of a chosen period; a calendar that is left changes nothing', async ({ open, service }) => {
  empty(service)
  place(service, 60, { sn: '1' })
  const date = new Date()
  // In January the month becomes -1, which Date turns into December of the year before.
  const month = new Date(date.getFullYear(), date.getMonth() - 1, 1)
  const ageOf = (day: number, hour: number) =>
    (date.getTime() - new Date(month.getFullYear(), month.getMonth(), day, hour).getTime()) / 1000
  // The period will be the 9th to the 12th. Two orders lie just inside it, at 1:00 on the 9th and
  // 23:00 on the 12th, and two just outside, at 23:00 on the 8th and 1:00 on the 13th, so a border
  // that is off by a few hours shows.
  for (const [sn, day, hour] of [
    ['8', 8, 23],
    ['9', 9, 1],
    ['12', 12, 23],
    ['13', 13, 1],
  ] as const)
    place(service, Math.floor(ageOf(day, hour)), { sn })

  const page = await open({ as: superAdmin, path: '/order/query' })
  await expect.poll(() => serials(page)).toEqual(['1'])
  await tap(page, '指定日期')
  await tap(page, '关闭')
  await page.getByRole('dialog').first().waitFor({ state: 'detached' })
  await page.getByRole('button', { name: '今日', pressed: true }).waitFor()
  expect(await serials(page)).toEqual(['1'])

  await tap(page, '指定日期')
  await tap(page, '上个月')
  // Exact, because '9' is also part of '19' and '29'.
  const day = (text: string) =>
    page.getByRole('dialog').getByRole('button', { name: text, exact: true }).tap()
  await day('9')
  await day('12')
  await expect.poll(() => serials(page)).toEqual(['12', '9'])
})

flow('the chosen shops are kept over a restart, a city is not', async ({ open }) => {
  const page = await open({ as: superAdmin, path: '/order/query' })
  // `former` is the present label of the shop button, which changes with the choice, so the caller
  // has to know what is chosen now.
  const choose = async (former: string, ...shops: string[]) => {
    await tap(page, former)
    for (const shop of shops) await page.locator('.shop-pick').getByText(shop).tap()
    await tap(page, '确定')
  }
  const check = async () => {
    await page.getByRole('button', { name: '已选择2家门店' }).waitFor()
    // Without cards the loop below would check nothing and pass.
    await expect.poll(() => cards(page).count()).toBeGreaterThan(1)
    for (const text of await cards(page).allTextContents()) expect(text).toMatch(/文三路店|武林/)
  }
  await choose('全部门店', '青禾烘焙（文三路店）', '青禾烘焙（武林店）')
  await check()
  await page.reload()
  await check()

  await choose('已选择2家门店', '杭州市')
  await page.getByRole('button', { name: '已选择4家门店' }).waitFor()
  await page.reload()
  // After the restart neither the four shops of the city nor the two chosen before it come back.
  await page.getByRole('button', { name: '全部门店' }).waitFor()
})

flow('nothing found and a failed load are two things', async ({ open, service }) => {
  empty(service)
  const fault = { path: '/query/index/', errno: 0, message: '饿了么服务繁忙' }
  // Without `times` the fault isn't limited to one request; the flow ends it by emptying the list,
  // and pushes the same object again later.
  service.world.faults.push(fault)
  const page = await open({ as: superAdmin, path: '/order/query' })
  await page.getByText('饿了么服务繁忙').waitFor()
  await page.getByText('加载失败').waitFor()
  service.world.faults.length = 0
  await tap(page, '重新加载')
  await page.getByText('暂无订单').waitFor()

  service.world.faults.push(fault)
  await tap(page, '昨日')
  await page.getByText('加载失败').waitFor()
  // The empty list was on screen just before, so a failed load has to replace that text and not
  // stand beside it.
  expect(await page.getByText('暂无订单').count()).toBe(0)
})

flow('reservations are counted with their goods', async ({ open, service }) => {
  empty(service)
  // Hour 36 is noon of the next day.
  const tomorrow = Math.floor(new Date().setHours(36, 0, 0, 0) / 1000)
  const goods = (number: number) => [
    { id: 1, goods_name: '海盐可颂', number, thumb: '', thumbnail: '', goods_price: 1000 },
  ]
  place(service, 60, { is_subscribe: 1, delivery_time: tomorrow, goods: goods(2), balance_price: 1250 })
  place(service, 60, { is_subscribe: 1, delivery_time: tomorrow, goods: goods(3), balance_price: 1000 })
  // Not a reservation, so it must stay out of the totals: 2 orders, 1250 + 1000 = 2250 hundredths
  // or 22.5元, and 2 + 3 = 5 pieces. Counting it would give 3 orders and 14 pieces.
  place(service, 60, { goods: goods(9) })
  const page = await open({ as: superAdmin, path: '/order/query' })
  await tap(page, '订单类型')
  await tap(page, '预约单')
  // Nobody picks a day here: choosing reservations has to switch the period to tomorrow by itself.
  await page.getByRole('button', { name: '明日', pressed: true }).waitFor()
  await expect.poll(() => cards(page).count()).toBe(2)
  await tap(page, '数据总览')
  const drawer = page.getByRole('dialog')
  await drawer.getByText('总订单 2 单').waitFor()
  await drawer.getByText('预计收入 22.5元').first().waitFor()
  await drawer.getByRole('tab', { name: '商品汇总' }).tap()
  await drawer.getByText('海盐可颂x 5').waitFor()
})
