/*
 * Checks what happens to orders once couriers are called: calling off, tipping, sending several
 * together and returning photos. The flows prepare orders directly in the demo world through
 * confirmed, act on them in the page, and then compare both the page's messages and the same order
 * objects in memory. Because page and test share that world, a test can also change an order or
 * inject a fault between two taps.
 */
import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import * as life from '../demo/orders'
import { createRandom } from '../demo/random'
import { newOrder } from '../demo/seed/orders'
import { flow, superAdmin, type Service } from './harness'

/**
 * All flows of this file draw from this one generator, so the generated orders depend on which
 * flows ran before; the assertions rest on fields that are set explicitly.
 */
const random = createRandom('records')
const merchantOf = ({ world }: Service) => world.merchants[0]!

/** The merchant's only orders, ready to go out. */
function confirmed(service: Service, count: number, own: Partial<life.DemoOrder> = {}) {
  const merchant = merchantOf(service)
  // Empties the existing array in place, so whoever already holds the list sees the change too.
  merchant.orders.length = 0
  return Array.from({ length: count }, () => {
    const order = newOrder(merchant, random, {
      is_subscribe: 0,
      is_picker: 0,
      delivery_distance: 2000,
      ...own,
    })
    life.receiveOrder(merchant, order)
    life.confirmOrder(merchant, order)
    return order
  })
}

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
const sheet = (page: Page, title: string) => page.getByRole('dialog').filter({ hasText: title })

async function openRecords(page: Page) {
  await page.locator('.card-note').first().waitFor()
  // The first half second swallows taps that open something.
  await page.waitForTimeout(600)
  await page.locator('.card-note').first().tap()
  await page.locator('.record-card').first().waitFor()
}

flow('a courier is called off with a reason, and another one takes the order', async ({ open, service }) => {
  const [order] = confirmed(service, 1, { channel_tag: 'eleme' })
  // One order may have several couriers called at once. Both deliveries wait until one of them is
  // called off.
  const first = life.dispatchOrder(merchantOf(service), order!, { tag: 'dada', fee: 780 })
  const second = life.dispatchOrder(merchantOf(service), order!, { tag: 'shunfeng', fee: 920 })
  const page = await open({ as: superAdmin, path: '/?status=delivery' })
  await openRecords(page)
  const records = page.locator('.record-card')
  await records.first().getByRole('button', { name: '取消配送' }).tap()
  await page.getByRole('option', { name: '骑手距离太远' }).tap()
  await page.getByText('取消成功').waitFor()
  // Calling off the first courier must leave the second one waiting, so the order is still out for
  // delivery.
  expect([first.status, second.status]).toEqual([life.CANCELLED, life.WAITING])

  await openRecords(page)
  expect(await records.first().textContent()).toContain('配送已取消')
  // This record asks for a plain confirmation, whereas the first one asked for a reason from a
  // list.
  await records.last().getByRole('button', { name: '取消配送' }).tap()
  await button(page, '确定').tap()
  await page.getByText('操作成功').waitFor()
  // The order falls back to confirm only now, when its last open delivery has been called off.
  expect(order!.status).toBe('confirm')

  await page.getByRole('tab', { name: '待配送' }).tap()
  await button(page, '一键下单').tap()
  await page.getByText('一键下单成功').waitFor()
  // Cancelled deliveries stay in the list and the new call is appended, which gives two entries of
  // 60 and one that waits.
  expect(order!.deliveries.map(({ status }) => status)).toEqual([60, 60, life.WAITING])
})

flow('a tip is added, and the next look shows it', async ({ open, service }) => {
  const [order] = confirmed(service, 1)
  life.dispatchOrder(merchantOf(service), order!, { tag: 'uupt', fee: 890 })
  const page = await open({ as: superAdmin, path: '/?status=delivery' })
  await openRecords(page)
  await page.locator('.record-card').getByRole('button', { name: '加小费' }).tap()
  const tips = sheet(page, '小费多次添加以累计金额为准')
  await tips.getByRole('button', { name: '5', exact: true }).tap()
  await page.waitForTimeout(1500)
  await tips.getByRole('button', { name: '确认' }).tap()
  await page.getByText('小费添加成功').waitFor()
  // Tips are kept in hundredths of a yuan: the 5 tapped in the sheet is 500 here and reads ￥5 on
  // the record.
  expect(order!.deliveries[0]!.tip).toBe(500)
  // The records are opened afresh, so the tip shown has been read after the change.
  await openRecords(page)
  await page.getByText('小费:￥5', { exact: true }).waitFor()
})

/** Ticks the orders and opens the sheet that sends them together. */
async function openBatch(page: Page, orders: life.DemoOrder[]) {
  await page.getByRole('article').first().waitFor()
  await button(page, '更多操作').tap()
  await page.getByRole('menuitem', { name: '筛选订单' }).tap()
  await button(page, '批量模式').tap()
  for (const { sn } of orders) await page.getByRole('checkbox', { name: `选择 ${sn} 号订单` }).tap()
  await button(page, '批量发单').tap()
}

flow(
  'three orders go out at once, each one time; the one that is refused stays',
  async ({ open, service }) => {
    // The first two orders share shop 301 and the third moves to 302. The sheet offers one 顺丰同城
    // row per shop, which is why two radios are expected for three orders.
    const orders = confirmed(service, 3, { channel_tag: 'velmora', shop_id: 301 })
    orders[2]!.shop_id = 302
    const page = await open({ as: superAdmin, path: '/?status=confirm' })
    await openBatch(page, orders)
    const rows = page.getByRole('radio', { name: /顺丰同城.*元/ })
    await expect.poll(() => rows.count()).toBe(2)
    for (const row of await rows.all()) await row.tap()

    // Meanwhile the courier's way has become longer than what was quoted.
    orders[1]!.delivery_distance = 9000
    // The answer is held back for 700 ms so that the later taps fall into the time when the first
    // request is still under way.
    service.world.faults.push({ path: '/delivery/submit/', delay: 700 })
    const send = sheet(page, '已选择3单').getByRole('button', { name: '配送下单' })
    // The position is read once and touched directly. A locator's tap would wait for the button to
    // be ready again and so could not show that repeated taps are ignored.
    const { x, y } = (await send.boundingBox())!
    for (const _tap of [1, 2, 3]) await page.touchscreen.tap(x + 40, y + 20)

    await page.getByText('价格已变化').waitFor()
    await button(page, '我知道了').tap()
    await expect.poll(() => page.getByRole('article').count()).toBe(1)
    // The middle order, whose distance grew, has no delivery and stays in the list. The others
    // have exactly one each, despite three taps.
    expect(orders.map(({ deliveries }) => deliveries.length)).toEqual([1, 0, 1])
    expect(orders.map(({ status }) => status)).toEqual(['delivery', 'confirm', 'delivery'])
  },
)

flow('photos of the goods go to the customer once they are all uploaded', async ({ open, service }) => {
  const [order] = confirmed(service, 1, { wants_photos: true, channel_tag: 'eleme' })
  order!.meal_countdown_time = 0
  const page = await open({ as: superAdmin, path: '/?status=media' })
  await button(page, '实拍返图').waitFor()
  await page.waitForTimeout(600)
  await button(page, '实拍返图').tap()
  await button(page, '添加图片').tap()
  // The listener has to be in place before the tap, or the file chooser's event could pass
  // unheard.
  const chooser = page.waitForEvent('filechooser')
  await page.getByText('从手机相册选择').tap()
  // A screenshot serves as valid PNG content for both photos.
  const buffer = await page.screenshot()
  await (await chooser).setFiles([1, 2].map((n) => ({ name: `${n}.png`, mimeType: 'image/png', buffer })))
  await page.getByText('上传图片 2/6').waitFor()

  // The fault applies to one upload only, so the first attempt fails and the second goes through.
  service.world.faults.push({ path: '/upload/image/', errno: 0, times: 1 })
  await button(page, '返图并上报拣货').tap()
  await page.getByText('上传图片异常,请刷新重试').waitFor()
  // A failed upload must leave the order untouched: neither the photos nor the meal may be
  // reported.
  expect([order!.media_update_times, order!.meal_status]).toEqual([0, 0])
  await button(page, '返图并上报拣货').tap()
  await page.getByText('上报出餐成功').waitFor()
  // Two files after two attempts show that the retry left no extra copy behind.
  expect(service.world.files.size).toBe(2)
  expect(order!.media_images).toHaveLength(2)
  expect([order!.media_update_times, order!.meal_status]).toEqual([1, 1])
})
