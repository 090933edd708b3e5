/*
 * Takes open pages over midnight and checks what they show and request on the new day. Two clocks
 * have to move together: the date in the test process, which the demo service shares, and the
 * clock inside the page. A flow starts in the evening with `startAt`, does its work, jumps with
 * `sleepUntil`, and then looks at labels, requests or rows. Real time is restored after each flow,
 * since the times are computed from the current date.
 */
import type { Page } from 'playwright-core'
import { afterEach, expect, vi } from 'vitest'
import * as life from '../demo/orders'
import { createRandom } from '../demo/random'
import { newOrder } from '../demo/seed/orders'
import { stamp } from '../demo/time'
import { pause, tapButton, tapText } from './finger'
import { flow, goTo, superAdmin, type OpenOptions, type Service } from './harness'

/** A time of the evening before midnight, or of the next morning, in milliseconds. */
const at = (hours: number, minutes = 0) => new Date().setHours(hours, minutes, 0, 0)

/** Leaves the merchant one order, which is due at eight in the morning. */
function onlyOrder({ world }: Service, dueAt: number) {
  const merchant = world.merchants[0]!
  // The array is emptied in place, so whoever else holds it sees the change too.
  merchant.orders.length = 0
  const own = { channel_tag: 'eleme', is_subscribe: 1, is_picker: 0, wants_photos: false }
  const order = newOrder(merchant, createRandom('midnight'), own)
  // The argument is in milliseconds while the order keeps seconds, hence the division by 1000.
  Object.assign(order, { shop_id: 302, delivery_time: dueAt / 1000 })
  life.receiveOrder(merchant, order)
  life.confirmOrder(merchant, order)
  return merchant
}

/** Moves the clocks of the service and of the phone's page. */
async function startAt(time: number, open: (options: OpenOptions) => Promise<Page>, path: string) {
  // Without fake timers this changes the date alone, so real timeouts and polls in the test go on
  // running.
  vi.setSystemTime(time)
  const page = await open({ as: superAdmin, path })
  await page.clock.install({ time })
  // The reload starts the page's scripts anew under the installed clock. Without it they would
  // keep what they read from the real one.
  await page.reload()
  await page.getByRole('navigation').first().waitFor()
  return page
}
async function sleepUntil(time: number, page: Page) {
  vi.setSystemTime(time)
  // The page's clock has run on since it was installed, so the distance is measured from what it
  // reads now. From shortly after 23:56 to 00:02, for example, it is a little under six minutes.
  // The service is moved first, so that requests set off by the jump already meet the new day.
  await page.clock.fastForward(time - (await page.evaluate(() => Date.now())))
}
afterEach(() => void vi.useRealTimers())

flow(
  'an order for tomorrow is due today after midnight, and its courier comes on the day that was picked',
  async ({ open, service }) => {
    // Both are taken from the real date before any clock is moved, so they belong to the same
    // evening and the morning after it.
    const [evening, morning] = [at(23, 56), at(24 + 8)]
    const merchant = onlyOrder(service, morning)
    Object.assign(merchant.setting, { auto_refresh: 0 })
    const page = await startAt(evening, open, '/?status=subscribe')
    await page.getByText(/明天\s*08:00/).waitFor()

    await tapButton(page, '配送下单')
    await pause(page)
    await tapButton(page, '确定')
    await page.getByText('已选择 达达秒送').waitFor()
    await tapText(page, '立即取货')
    await page.getByRole('option', { name: '明天' }).tap()
    await page.getByRole('option', { name: '08:00' }).tap()
    await page.getByRole('button', { name: '期望取货 明天 08:00' }).waitFor()
    await sleepUntil(at(24, 2), page)
    // The moment that was picked stays the same, but its label changes from tomorrow to today.
    await page.getByRole('button', { name: '期望取货 今天 08:00' }).waitFor()
    await page.getByRole('banner').getByText('今天 08:00').waitFor()

    const call = page.waitForRequest('**/delivery/submit/**')
    await pause(page)
    await tapButton(page, '立即配送')
    // The request has to carry the picked moment itself, in seconds, and not a day and time worked
    // out again after midnight.
    expect(new URLSearchParams((await call).postData()!).get('deliveryTime')).toBe(String(morning / 1000))
    await page
      .getByText(/今天 08:00/)
      .first()
      .waitFor()
  },
)

/** Pages that were open before midnight, and what they ask for after it. */
const pages = [
  ['/?status=created', '/order/list/'],
  ['/order/query', '/query/list/'],
  ['/order/group', '/group/data/'],
  ['/monitor/channel', '/monitor/channelList/'],
  ['/report', '/analyze/summary/'],
  ['/Finance', '/order/today/'],
  ['/pick/report', '/check/index/'],
  ['/message/report', '/report/Merchant/'],
] as const

flow('what was loaded yesterday is loaded again', async ({ open }) => {
  const page = await startAt(at(23, 50), open, '/')
  for (const [path, asked] of pages) {
    await goTo(page, path)
    await page.waitForLoadState('networkidle')
    // The wait begins after the network has gone quiet, so the page's first load can't be taken
    // for the renewed one.
    const request = page.waitForRequest((each) => each.url().includes(asked))
    // `at` counts from the moved date, so each round crosses another midnight: the first goes to
    // 00:02 tomorrow, the second to 00:02 the day after, and so on.
    await sleepUntil(at(24, 2), page)
    await request
  }
})

flow(
  'a list that somebody reads stays where it is, and a phone without a line looks later',
  async ({ open, service }) => {
    // The four times are computed together before the clock moves. Computed later, `at(24, 4)`
    // would land a day too far.
    const [evening, midnight, soon, next] = [at(23, 50), at(24, 2), at(24, 4), at(48, 2)]
    const page = await startAt(evening, open, '/')
    await goTo(page, '/wallet/journal/list')
    await tapButton(page, '三个月')
    const rows = page.locator('.wallet-records .scroll-row')
    const count = () => rows.count()
    await expect.poll(count).toBeGreaterThan(1)
    await pause(page)
    const scroll = async () => {
      await rows.last().scrollIntoViewIfNeeded()
      return count()
    }
    // Each try scrolls the last row into view, which brings more rows, and returns the new count.
    // It ends once more than 20 are there.
    await expect.poll(scroll, { interval: 300 }).toBeGreaterThan(20)
    await page.waitForLoadState('networkidle')
    const top = () => page.locator('.wallet-records .scroll-view').evaluate((box) => box.scrollTop)
    const before = await top()
    // An unchanged position proves something only if the list was scrolled well away from its top.
    expect(before).toBeGreaterThan(100)

    // The page passes midnight without a network, so it can't renew the list then. The wait for
    // the reply starts once the line is back, and two minutes later by the page's clock the
    // request must come.
    await page.context().setOffline(true)
    await sleepUntil(midnight, page)
    await page.context().setOffline(false)
    const answer = page.waitForResponse((each) => each.url().includes('/service/list/'))
    await sleepUntil(soon, page)
    await answer
    await pause(page)
    expect(await top()).toBe(before)

    // Yesterday's rows don't stay under the new period.
    service.world.faults.push({ path: '/service/list/', errno: 0, message: '系统繁忙' })
    await sleepUntil(next, page)
    await page.getByText('加载失败').waitFor()
  },
)

flow('goods that are to be published this evening wait no further day', async ({ open }) => {
  const evening = at(23, 40)
  const page = await startAt(evening, open, '/goods/list')
  await tapButton(page, '批量操作')
  await tapText(page, '批量同步商品')
  await page.getByRole('checkbox').nth(1).tap()
  await tapButton(page, '下一步')
  await page.getByText('选择店铺').waitFor()
  await pause(page)
  await page.getByRole('button', { name: '设置执行时间' }).tap()
  await page.getByRole('option', { name: '23:50' }).tap()
  // The chosen 23:50 is already past when the form is sent at 00:02.
  await sleepUntil(at(24, 2), page)
  const sync = page.waitForRequest(/\/sync\//i)
  await pause(page)
  await tapButton(page, '提交')
  // Cuts the month and day out of the stamp: from a text such as "2030-05-17 23:40" the slice
  // leaves "05-17". The expected value joins it to the time with a non-breaking space, so an
  // ordinary space would not match.
  const day = stamp(evening / 1000).slice(5, 10)
  expect(new URLSearchParams((await sync).postData()!).get('times')).toBe(`${day}\u00a023:50`)
})
