/*
 * Browser flows for switching on aggregated delivery. The first prepares an order in the demo
 * world, walks through the dispatch page and then compares the merchant's accounts and the order
 * itself, as the page's actions change those same objects. The second starts from the guide page
 * and judges by what is shown and where the page leads. Both pass through readAgreement before
 * they tick the consent.
 */
import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import * as life from '../demo/orders'
import { createRandom } from '../demo/random'
import { seedWallets } from '../demo/seed/logistics'
import { newOrder } from '../demo/seed/orders'
import { accountsOf } from '../demo/wallets'
import { pause, tapButton, tapText } from './finger'
import { flow, goTo, type Service, superAdmin } from './harness'

/** Leaves the merchant one order, whose shop has no courier company yet. */
function orderWithoutCourier({ world }: Service) {
  const merchant = world.merchants[0]!
  const wallets = merchant.part(seedWallets)
  // Only shop 302 loses its providers, so its account list starts empty while other shops keep
  // theirs.
  wallets.providers = wallets.providers.filter(({ shop_id }) => shop_id !== 302)
  // With the list emptied first, the dispatch button tapped later can only belong to the order
  // received below.
  merchant.orders.length = 0
  merchant.setting.delivery_display_mode = 1
  const own = { shop_id: 302, channel_tag: 'eleme', is_subscribe: 0, is_picker: 0, wants_photos: false }
  const order = newOrder(merchant, createRandom('juhe'), own)
  life.receiveOrder(merchant, order)
  life.confirmOrder(merchant, order)
  return { merchant, order }
}

const provider = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
/**
 * Resolves to the attribute's text, so callers compare with 'false' and not with a boolean.
 */
const isTicked = (page: Page, name: string) => provider(page, name).getAttribute('aria-pressed')

/** Opens the agreement in the client's browser page and comes back. */
async function readAgreement(page: Page) {
  await tapButton(page, '《聚合配送服务协议》')
  // The text sits in an iframe, which locators of the page itself don't reach into.
  await page.frameLocator('iframe').getByText('服务内容').waitFor()
  await pause(page)
  await tapButton(page, '关闭')
}

flow('a shop without couriers gets them from the dispatch, which calls one', async ({ open, service }) => {
  const { merchant, order } = orderWithoutCourier(service)
  const page = await open({ as: superAdmin, path: '/?status=confirm' })
  await tapButton(page, '配送下单')
  await tapText(page, '聚合送')

  // The ticks are kept while the agreement is read.
  await provider(page, '闪送').tap()
  await readAgreement(page)
  await expect.poll(() => isTicked(page, '闪送')).toBe('false')
  await pause(page)
  await tapButton(page, '一键开通')
  await page.getByText('请先阅读并同意勾选').waitFor()
  // The try without consent must stop at the hint: no account may have been opened yet.
  expect(accountsOf(merchant, 302)).toEqual([])
  await page.getByRole('checkbox', { name: '我已阅读并同意' }).tap()
  await tapButton(page, '一键开通')

  const result = page.getByRole('dialog').filter({ hasText: '聚合送开通失败通知' })
  await expect.poll(() => result.getByRole('heading').allTextContents()).toEqual(['滴滴快送', '货拉拉'])
  // The provider unticked before the agreement was read must be left out of the opening.
  expect(accountsOf(merchant, 302).map(({ tag }) => tag)).not.toContain('bingex')
  await pause(page)
  await result.getByRole('button', { name: '关闭' }).tap()
  await page.getByRole('checkbox', { name: '达达秒送' }).first().tap()
  await page.getByRole('dialog').getByRole('button', { name: '配送下单' }).tap()
  await page.getByText('配送下单成功').waitFor()
  // The page's success is checked against the order in the demo world, which now holds a delivery
  // paid from 'juhe'.
  expect(order.deliveries[0]).toMatchObject({ wallet: 'juhe' })
})

flow(
  'the page on aggregated delivery opens what is missing, and then has nothing to do',
  async ({ open }) => {
    const page = await open({ as: superAdmin, path: '/my' })
    await page.getByText('发货门店').waitFor()
    await goTo(page, '/juhe/guide')
    await tapButton(page, '立即开通')
    await readAgreement(page)
    await page.getByRole('checkbox').tap()
    await tapButton(page, '一键开通')
    await page.getByText('开通成功').waitFor()
    await pause(page)
    await tapButton(page, '不需要')
    await page.getByRole('dialog').first().waitFor({ state: 'detached' })
    await pause(page)
    await tapButton(page, '立即开通')
    // With everything opened, the same button leads back to /my and asks for no agreement.
    await page.waitForURL(/\/my/)
  },
)
