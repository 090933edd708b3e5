/*
 * Checks the parts of an order's page that depend on detail data: the courier map, and the tabs of
 * a merged order. The flows take seeded orders from the demo world, change the courier's data or
 * switch tabs, and compare the texts shown with that data.
 */
import { expect } from 'vitest'
import * as life from '../demo/orders'
import { printingOf } from '../demo/printers'
import { clock, seedPace } from '../demo/time'
import { centre, pause, tapAgain, tapButton } from './finger'
import { flow, superAdmin } from './harness'

flow(
  "an order's map follows its courier, and says when nobody knows where they are",
  async ({ open, service }) => {
    const merchant = service.world.merchants[0]!
    const order = merchant.orders.find(({ status, id }) => status === 'pickup' && !id.startsWith('e'))!
    const delivery = life.currentDelivery(order)!
    // Track times are in seconds, so the millisecond clock is divided by 1000. The last known
    // position now counts as just reported.
    delivery.tracks.at(-1)!.time = Date.now() / 1000
    const page = await open({ as: superAdmin, path: `/order/detail?orderId=${order.id}` })
    const label = page.locator('.detail-map').getByText('距离门店')
    // The distance follows two spaces and has one decimal, as in 1.4公里.
    await expect.poll(() => label.textContent()).toMatch(/^距离门店 {2}1\.\d公里$/)

    merchant.part(seedPace).minute = 1
    await tapButton(page, '刷新骑手位置')
    await expect.poll(() => label.textContent()).toBe('距离门店  0米')
    // For a delivery tagged oneself no position can be had; the map then gives way to a plain one
    // with a single mark.
    delivery.logistic_tag = 'oneself'
    await tapButton(page, '刷新骑手位置')
    await page.getByText('暂时无法获取骑手位置').waitFor()
    expect(await page.locator('.plain-map-mark').count()).toBe(1)
  },
)

flow('each order of a merged one has its time, customer and labels', async ({ open, service }) => {
  const merchant = service.world.merchants[0]!
  const { id, parts } = merchant.orders.find(({ is_group }) => is_group === 1)!
  const second = parts![1]!
  const page = await open({ as: superAdmin, path: `/order/detail?orderId=${id}` })
  const header = page.locator('.order-detail .card-header')
  for (const part of parts!) {
    await page.getByRole('tab', { name: `# ${part.sn}` }).tap()
    // Polling waits until the header belongs to the tapped tab, so the next check can read it
    // once.
    await expect.poll(() => header.textContent()).toContain(clock(part.delivery_time))
    if (part.source_sn) expect(await header.textContent()).toContain(`#${part.source_sn}`)
  }
  await pause(page)
  await page.getByRole('tab', { name: `# ${second.sn}` }).tap()
  await page.locator('.order-detail').getByRole('button', { name: '显示顾客信息' }).tap()
  await page.getByText(second.phone).waitFor()
  await tapAgain(page, await centre(page.getByRole('button', { name: '打印标签' })))
  await page.getByRole('button', { name: '再次打印(1)' }).waitFor()
  // Exactly one label job may exist, and it must name the second order, not the merged one.
  expect(printingOf(merchant).jobs.map(({ kind, order }) => `${kind} ${order}`)).toEqual([
    `label ${second.id}`,
  ])
  await page.getByRole('tab', { name: `# ${parts![0]!.sn}` }).tap()
  // The button reads 打印标签 again because the count of printed labels belongs to each order
  // separately.
  await page.getByRole('button', { name: '打印标签' }).waitFor()
})
