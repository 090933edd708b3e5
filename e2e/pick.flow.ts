/*
 * Takes orders through picking: claimed, started, ticked off by goods and confirmed, with a look
 * at colleagues and swipes in between. threeOrders sets the scene before the page opens and
 * returns the live orders and jobs. The flows work in the page, while claim, start and direct
 * changes to a job play the part of another phone. The results are read from both sides.
 */
import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import * as life from '../demo/orders'
import { claim, pickId, start } from '../demo/pick'
import { createRandom } from '../demo/random'
import { newOrder } from '../demo/seed/orders'
import { seedPick } from '../demo/seed/pick'
import { centre, drag, pause, tapButton, tapText } from './finger'
import { flow, superAdmin, type Service } from './harness'

const colleague = { username: 'dianzhang', password: 'demo123' }
const says = (page: Page, text: string) => page.getByText(text, { exact: true }).first().waitFor()
/**
 * The title may be part of the name, so a tab is still found when its label holds more, such as a
 * number.
 */
const tab = (page: Page, title: string) => page.getByRole('tab', { name: title })
/**
 * Limited to visible cards, because the panels of other tabs can stay in the page with the same
 * goods.
 */
const goods = (page: Page, name: string) =>
  page.locator('.list-card article:visible').filter({ hasText: name }).first()
const waiting = (page: Page) => page.locator('.list-item:visible')

const cake = { goods_name: '草莓蛋糕', goods_price: 6800, sku_attributes: [] }
const tea = { goods_name: '柠檬茶', goods_price: 1200, sku_attributes: [] }
const candles = { goods_name: '生日蜡烛', goods_price: 300, sku_attributes: [] }

/** Leaves the merchant three orders, which have goods in common. */
function threeOrders({ world }: Service) {
  const merchant = world.merchants[0]!
  merchant.orders.length = 0
  merchant.part(seedPick).jobs.clear()
  const lines = [[cake, tea], [tea], [cake, candles]]
  const orders = lines.map((own, index) => {
    const order = newOrder(merchant, createRandom(`pick${index}`), {
      is_subscribe: 0,
      is_picker: 0,
      shop_id: 301,
    })
    // Every line starts from the order's first generated goods, which supplies the remaining
    // fields. The id joins the order's and the line's place, from "00" to "21", so equal goods in
    // different orders stay distinct.
    order.goods = own.map((line, at) => ({
      ...order.goods[0]!,
      ...line,
      id: `${index}${at}`,
      number: at + 1,
    }))
    life.receiveOrder(merchant, order)
    life.confirmOrder(merchant, order)
    return order
  })
  return { merchant, account: merchant.accounts[0]!, orders, jobs: merchant.part(seedPick).jobs }
}

async function openList(page: Page) {
  await tapText(page, '拣货')
  await page.getByText('拣货助手').waitFor()
  await pause(page)
}

flow('three orders are picked in one round, and one goods is missing', async ({ open, service }) => {
  const { orders, jobs } = threeOrders(service)
  const page = await open({ as: superAdmin })
  await openList(page)
  await tab(page, '待领取').waitFor()
  // Counts down 3, 2, 1. Waiting for the count before each tap makes sure that `first()` is not
  // the card claimed just before.
  for (let left = 3; left; left--) {
    await expect.poll(() => waiting(page).count()).toBe(left)
    await pause(page)
    await waiting(page).first().getByRole('button', { name: '领取' }).tap()
    await says(page, '订单领取成功')
  }
  await pause(page)
  await tab(page, '待拣货').tap()
  await page.getByText('共3单').waitFor()
  await pause(page)
  await tapButton(page, '开始拣货')

  // The teas of two orders, 2 and 1, are shown as one card.
  await goods(page, tea.goods_name).getByText('x3').waitFor()
  await pause(page)
  await goods(page, candles.goods_name).getByRole('checkbox').tap()
  await tapButton(page, '缺货上报')
  await page.getByRole('dialog').getByText('应拣 2 件').waitFor()
  await pause(page)
  // One tap brings the missing number to 2, all that is due, so the candles later count as wholly
  // missing.
  await page.getByRole('dialog').getByRole('button', { name: '增加' }).tap()
  await tapButton(page, '确认')
  await goods(page, candles.goods_name).getByText('此商品缺2个').waitFor()

  // Neither a push nor a look at one of the orders takes the ticks away.
  await pause(page)
  await goods(page, cake.goods_name).getByRole('checkbox').tap()
  await goods(page, tea.goods_name).getByRole('checkbox').tap()
  service.world.merchants[0]!.push({ type: 'update_picker_order' })
  await tab(page, `#${orders[1]!.sn}`).tap()
  await pause(page)
  await tab(page, '全部订单').tap()
  await pause(page)
  await tapButton(page, '确认拣货')
  await says(page, '是否完成拣货？')
  await pause(page)
  await tapButton(page, '确认')
  await page.getByRole('tabpanel', { name: '拣货中' }).getByText('暂无订单').waitFor()
  // An order without a job gives undefined here, which fails the check like an unfinished one.
  expect(orders.every(({ id }) => jobs.get(id)?.done)).toBe(true)

  await tab(page, '已完成').tap()
  await page
    .locator('article:visible')
    .filter({ hasText: candles.goods_name })
    .getByText('全部缺货')
    .waitFor()
})

flow('a colleague who was faster keeps an order, and picks nothing twice', async ({ open, service }) => {
  const { merchant, account, orders, jobs } = threeOrders(service)
  const [first, second] = orders as [life.DemoOrder, life.DemoOrder]
  const page = await open({ as: colleague })
  await openList(page)
  await expect.poll(() => waiting(page).count()).toBe(3)
  await pause(page)
  // Claimed behind the page's back, after it has loaded three orders. The page still offers the
  // first one, so the tap runs into the refusal.
  claim(merchant, account, pickId(first))
  await waiting(page)
    .filter({ hasText: `#${first.sn}` })
    .getByRole('button', { name: '领取' })
    .tap()
  await page.getByText('订单已被').waitFor()
  await expect.poll(() => waiting(page).count()).toBe(2)
  expect(jobs.get(first.id)?.picker).toBe(account)

  // Two phones of one picker: what one has confirmed, the other can't confirm again.
  const self = merchant.accounts.find(({ account_name }) => account_name === colleague.username)!
  // Claiming comes before starting: the round that opens in the page is made of what this picker
  // holds by then.
  claim(merchant, self, pickId(second))
  start(merchant, self)
  await pause(page)
  await tab(page, '拣货中').tap()
  await goods(page, tea.goods_name).waitFor()
  await pause(page)
  await goods(page, tea.goods_name).getByRole('checkbox').tap()
  // Marks the tea as picked in the service alone, as a second phone would. The page still shows it
  // as open, so its confirmation has to be turned down.
  jobs.get(second.id)!.picked.add(tea.goods_name)
  await tapButton(page, '确认拣货')
  await pause(page)
  await tapButton(page, '确认')
  await says(page, '商品有变动，请核对后再确认')
})

flow('swipes between the orders of a round stay within it', async ({ open, service }) => {
  const { merchant, account, orders } = threeOrders(service)
  for (const order of orders) claim(merchant, account, pickId(order))
  start(merchant, account)
  const page = await open({ as: superAdmin })
  await openList(page)
  await tab(page, '拣货中').tap()
  await goods(page, tea.goods_name).waitFor()

  const round = page.getByRole('tabpanel', { name: '拣货中' })
  // Read from the page, since the swipes follow the order of the tabs on show, which need not be
  // that of the array.
  const numbers = await round.getByRole('tab', { name: '#' }).allInnerTexts()
  const bar = await centre(tab(page, '全部订单'))
  // Drags, waits for the movement to settle, then compares all chosen tabs. Exactly two may be
  // chosen: the outer 拣货中 and the inner `shown`, so a swipe that leaves the round fails as well.
  async function swipe(from: { x: number; y: number }, x: number, shown?: string) {
    await drag(page, from, { x })
    await page.waitForTimeout(600)
    const chosen = await page.getByRole('tab', { selected: true }).allInnerTexts()
    expect(chosen).toEqual([expect.stringContaining('拣货中'), shown])
  }
  // At the first tab a swipe to the right has nowhere to go. It is tried on the goods, at height
  // 500, and on the bar of tabs.
  for (const y of [500, bar.y]) await swipe({ x: 40, y }, 330, '全部订单')
  expect(numbers).toHaveLength(orders.length)
  for (const number of numbers) await swipe({ x: 350, y: 500 }, -250, number)
  // The loop above ended on the last order; two more swipes to the left must stay there and not
  // move on to 已完成.
  for (const y of [500, bar.y]) await swipe({ x: 350, y }, -330, numbers.at(-1))
})
