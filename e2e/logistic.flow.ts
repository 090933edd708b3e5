/*
 * Changes the courier settings of one shop in the browser and checks that the dispatch page
 * follows them. The first two flows reduce the merchant to a single confirmed order, so the
 * dispatch button they tap belongs to that order, and then compare the companies offered for it.
 * Faults pushed into the demo world make single requests fail or come late, to see what the
 * settings pages show then.
 */
import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import * as life from '../demo/orders'
import { createRandom } from '../demo/random'
import { newOrder } from '../demo/seed/orders'
import { accountsOf } from '../demo/wallets'
import { centre, comesToRest, drag, pause, tapButton, tapText } from './finger'
import { flow, goTo, lookAtOrder, type Service, superAdmin } from './harness'

const SHOP = 302

/** Leaves the merchant one order, which waits for a courier. */
function onlyOrder({ world }: Service) {
  const merchant = world.merchants[0]!
  merchant.orders.length = 0
  const own = { channel_tag: 'eleme', is_subscribe: 0, is_picker: 0, wants_photos: false }
  const order = newOrder(merchant, createRandom('providers'), own)
  // Set before the order is received and confirmed, so both steps already work on the right shop.
  Object.assign(order, { shop_id: SHOP, delivery_distance: 2400 })
  life.receiveOrder(merchant, order)
  life.confirmOrder(merchant, order)
  return merchant
}

/** The courier companies that the dispatch page offers. */
async function offered(page: Page) {
  await goTo(page, '/?status=confirm')
  await tapButton(page, '配送下单')
  // Reading the names below does not wait, so this checkbox serves as the sign that the offers
  // have come. The company must therefore be switched on whenever this is called.
  await page.getByRole('checkbox', { name: '高德配送' }).waitFor()
  const names = await page.getByRole('checkbox').evaluateAll((all) => all.map((each) => each.ariaLabel))
  return names
}

const openSettings = async (page: Page, name: string) => {
  await tapButton(page, name)
  await page.getByText(`${name}设置`).waitFor()
}

flow('a provider that is switched off has no price in the next dispatch', async ({ open, service }) => {
  const merchant = onlyOrder(service)
  const page = await open({ as: superAdmin, path: `/logistic?shop_id=${SHOP}` })
  await openSettings(page, '达达秒送')
  service.world.faults.push({ path: '/settingSubmit/', errno: 0, message: '配送平台繁忙', times: 1 })
  const status = page.getByRole('switch')
  await status.tap()
  await page.getByText('配送平台繁忙').waitFor()
  // Polled, as the switch may show the new state until the refusal has arrived. The fault is spent
  // by then, so the next tap succeeds.
  await expect.poll(() => status.getAttribute('aria-checked')).toBe('true')
  await status.tap()
  await page.getByText('设置成功').waitFor()
  await pause(page)
  await tapButton(page, '返回')
  await page.locator('.off', { hasText: '达达秒送' }).waitFor()
  expect(await offered(page)).not.toContain('达达秒送')

  // The last courier company that is on can't be switched off.
  for (const account of accountsOf(merchant, SHOP)) account.status = account.tag === 'gdps' ? 1 : 0
  // The states were changed directly in the demo world, so the page is opened again to show them.
  await page.goto(`${service.url}/#/logistic?shop_id=${SHOP}`)
  await openSettings(page, '高德配送')
  await status.tap()
  await page.getByText('请至少保留一家启用的配送').waitFor()
  await expect.poll(() => status.getAttribute('aria-checked')).toBe('true')
})

flow('the merchant’s own order of providers shows in the next dispatch', async ({ open, service }) => {
  onlyOrder(service)
  const page = await open({ as: superAdmin, path: `/logistic?shop_id=${SHOP}` })
  await tapButton(page, '调整顺序')
  const own = page.getByRole('button', { name: '自定义' })
  await own.waitFor()
  await pause(page)
  await own.tap()
  const rows = page.locator('.qvr-cell')
  await rows.filter({ hasText: '蜂鸟配送' }).waitFor()
  // Both points are measured next; rows that were still moving would make them stale.
  await comesToRest(page)
  const from = await centre(rows.filter({ hasText: '蜂鸟配送' }).locator('.drag-handle'))
  const to = await centre(rows.first())
  // The distance from the handle to the middle of the first row, and 12 pixels beyond it. From y
  // 500 to y 200 that is -312, so the row is dropped above the middle and becomes the first.
  await drag(page, from, { y: to.y - from.y - 12 }, { rests: true })
  await expect.poll(() => rows.first().textContent()).toContain('蜂鸟配送')
  await tapButton(page, '保存设置')
  await page.getByText('保存成功').waitFor()
  await expect.poll(() => page.locator('.tile').first().textContent()).toContain('蜂鸟配送')
  expect((await offered(page)).slice(0, 2)).toEqual(['蜂鸟配送', '达达秒送'])
})

flow('what was left is asked no more, and says what is not saved', async ({ open, service }) => {
  const slowDown = (path: string) => service.world.faults.push({ path, delay: 4000, times: 1 })
  const warning = () => page.getByText('正在提交，再按一次返回').waitFor()
  const page = await open({ as: superAdmin, path: '/my' })
  await page.getByRole('button', { name: '我的', exact: true }).waitFor()
  slowDown('/shop/list/')
  await goTo(page, `/logistic?shop_id=${SHOP}`)
  await lookAtOrder(page, service)
  // Outlasts the delayed shop list, so its answer falls due while the user is looking at the
  // order.
  await page.waitForTimeout(4000)
  await page.goBack()

  await openSettings(page, '顺丰同城')
  await tapText(page, '增值服务')
  await tapText(page, '专人直送')
  slowDown('/ckSubmit/')
  await tapButton(page, '确认')
  await page.goBack()
  await warning()
  // Left for good before the answer, the change is reported as not saved.
  await page.goBack()
  await page.getByText('设置未保存，请重新操作').waitFor()
  expect(await page.getByRole('alertdialog').count()).toBe(0)

  await tapButton(page, '返回')
  await tapButton(page, '调整顺序')
  await page.getByRole('button', { name: '自定义' }).waitFor()
  await pause(page)
  slowDown('/setSortSetting/')
  await tapButton(page, '保存设置')
  await page.goBack()
  await warning()
  // Here the user steps back just once. The page stays until the answer comes, then reports
  // success and gives way to the list.
  await page.getByText('保存成功').waitFor()
  await page.getByText('已绑定配送').waitFor()
})
