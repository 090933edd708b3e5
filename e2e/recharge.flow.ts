/*
 * Fills courier accounts on the payment page shown in a frame and checks that the new balance
 * reaches the cards, the tile on the user's page and the dispatching of an order. A payment runs
 * in a fixed order: open the recharge, choose or accept an amount, pay inside the frame, close the
 * browser page, then read the balance again. The demo world holds balances in hundredths, while
 * the pages show whole units with decimals.
 */
import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import * as life from '../demo/orders'
import { createRandom } from '../demo/random'
import { newOrder } from '../demo/seed/orders'
import { accountOf, setBalance } from '../demo/wallets'
import { pause, tapButton } from './finger'
import { flow, superAdmin } from './harness'

const path = '/outer/logistic_recharge'
const card = (page: Page, name: string) => page.getByRole('article').filter({ hasText: name }).first()
/**
 * Waits for the card but not for its figure: a balance still being read can come out as 0, so
 * callers poll when they need the real one.
 */
const balance = async (page: Page, name: string) => Number(await card(page, name).locator('b').textContent())
/** Closes the browser page, not the sheet before it, which may still be sliding out. */
const leaveBrowser = (page: Page) => page.locator('.qvr-navbar').getByLabel('关闭').tap()
/**
 * With this stored, the notice that the first flow confirms by 继续充值 doesn't come up.
 */
const accepted = { logisticRecharge: { recharge_tips: 1 } }

/** Pays on the courier company's page and closes the page. */
async function pay(page: Page) {
  // The payment page is a document of its own, so its buttons are found through the frame and not
  // from the outer page.
  const cashier = page.frameLocator('iframe')
  await cashier.getByRole('button', { name: '确认支付' }).tap()
  // The page may be closed only after the success is shown, otherwise the payment could be cut
  // off.
  await cashier.getByText('支付成功').first().waitFor()
  await leaveBrowser(page)
}

flow(
  'an account is filled on its provider’s page, and the card tells what it holds then',
  async ({ open }) => {
    const page = await open({ as: superAdmin, path })
    const recharge = (name: string) => card(page, name).getByRole('button', { name: '去充值' })
    // The figure has to have arrived before it is remembered; a 0 read too early would make the
    // expected sum wrong.
    await expect.poll(() => balance(page, '达达秒送')).toBeGreaterThan(0)
    const before = await balance(page, '达达秒送')
    await recharge('达达秒送').tap()
    await tapButton(page, '继续充值')
    await tapButton(page, '500')
    await tapButton(page, '确认')
    await pay(page)
    await expect.poll(() => balance(page, '达达秒送')).toBe(before + 500)

    // A courier company with a price list shows no notice first, and a typed amount is paid unchanged.
    const former = await balance(page, '顺丰同城')
    await recharge('顺丰同城').tap()
    await page.getByPlaceholder('其他金额').fill('66.6')
    await tapButton(page, '确认')
    await pay(page)
    // Adding 66.6 to a decimal number can leave a tiny rounding error, so equality would be too
    // strict.
    await expect.poll(() => balance(page, '顺丰同城')).toBeCloseTo(former + 66.6)
  },
)

flow('the provider who lacked money takes the order after the recharge', async ({ open, service }) => {
  const merchant = service.world.merchants[0]!
  merchant.orders.length = 0
  const order = newOrder(merchant, createRandom('recharge'), { channel_tag: 'eleme', shop_id: 302 })
  life.receiveOrder(merchant, order)
  life.confirmOrder(merchant, order)
  // 320 hundredths are shown as 3.2, too little for the delivery; the recharge adds 100, which
  // gives 103.2.
  setBalance(merchant, accountOf(merchant, order.shop_id, 'jdps')!.wallet, 320)
  const page = await open({ as: superAdmin, path: '/?status=confirm', storage: accepted })
  const provider = page.getByRole('checkbox', { name: '京东配送' })
  await tapButton(page, '配送下单')
  await provider.getByText('元').waitFor()
  await provider.tap()
  await page.getByText('京东配送余额不足').waitFor()
  await tapButton(page, '去充值')
  await expect.poll(() => balance(page, '京东配送')).toBe(3.2)
  // The dialog has a button with the same label as the card, so it must be gone before the next
  // tap.
  await page.getByRole('alertdialog').waitFor({ state: 'detached' })
  await tapButton(page, '去充值')
  await pay(page)
  await expect.poll(() => balance(page, '京东配送')).toBe(103.2)

  await pause(page)
  await tapButton(page, '返回')
  await provider.getByText('元').waitFor()
  // The provider is chosen again after the return, and this time no lack of money stops it.
  await provider.tap()
  await page.getByText('已选择 京东配送').waitFor()
  await tapButton(page, '立即配送')
  await page.getByText('配送下单成功').waitFor()
  // An array is matched with its length, so this also shows that exactly one delivery was made.
  expect(order.deliveries).toMatchObject([{ logistic_tag: 'jdps' }])
})

flow('while a balance is read after a payment, nobody sees the former one', async ({ open, service }) => {
  const page = await open({ as: superAdmin, path: '/my', storage: accepted })
  const tile = page.getByRole('button', { name: '达达秒送余额' })
  await tile.getByText('195.00').waitFor()
  await tile.tap()
  await tapButton(page, '去充值')
  await tapButton(page, '确认')
  // Pushed after the first balance was read and before the payment, so the reading that follows
  // the payment is the slow one.
  service.world.faults.push({ path: '/logisticService/getBalance/', delay: 1500 })
  await pay(page)
  await card(page, '达达秒送').waitFor()
  // Read at once and not polled: while the new balance is on its way, the card must not show the
  // former 195.
  expect(await balance(page, '达达秒送')).toBe(0)
  await expect.poll(() => balance(page, '达达秒送')).toBe(295)

  await tapButton(page, '返回')
  await tile.waitFor()
  // Checked before waiting for the new figure, since the former one might show just for a moment
  // on the return.
  expect(await tile.textContent()).not.toContain('195.00')
  await tile.getByText('295.00').waitFor()
})

flow('accounts are found by provider and shop, and tell how money comes back', async ({ open, service }) => {
  const page = await open({ as: superAdmin, path: `${path}?logistic_tag=dada` })
  const shops = service.world.merchants[0]!.shops.map(({ title }) => title)
  await card(page, '达达秒送').getByText(shops[0]!).tap()
  await page.getByRole('option', { name: shops[1]! }).tap()
  await card(page, '达达秒送').getByText(shops[1]!).waitFor()
  expect(await page.getByRole('article').count()).toBe(1)

  await tapButton(page, '达达秒送')
  await page.getByPlaceholder('输入配送方名称进行搜索').fill('顺')
  // 闪送 doesn't contain the typed character, so its disappearance shows that the search has been
  // applied.
  await page.getByRole('button', { name: '闪送', exact: true }).waitFor({ state: 'detached' })
  await tapButton(page, '顺丰同城')
  await card(page, '顺丰同城').waitFor()
  await tapButton(page, '全部门店')
  await tapButton(page, shops[1]!)
  await card(page, shops[1]!).waitFor()
  expect(await page.getByRole('article').count()).toBe(1)

  await tapButton(page, '退款说明')
  await tapButton(page, '去退款')
  await page.frameLocator('iframe').getByText('商家端中办理').waitFor()
  await leaveBrowser(page)
  // The same card is still there after the refund page was closed, so the chosen provider and shop
  // were kept.
  await card(page, shops[1]!).waitFor()
})
