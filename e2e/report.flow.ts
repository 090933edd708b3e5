/*
 * Sells a handful of orders with known amounts and checks that the report adds them up by day,
 * shop and channel. The orders are made in the service's world before the page opens, after the
 * merchant's own orders are cleared, so each figure can be worked out by hand from the `sell`
 * calls.
 */
import { expect } from 'vitest'
import { seconds } from '../demo/time'
import * as life from '../demo/orders'
import { createRandom } from '../demo/random'
import { newOrder } from '../demo/seed/orders'
import { pause, tapButton, tapText } from './finger'
import { flow, lookAtOrder, superAdmin } from './harness'

flow(
  'a day’s figures are those of its orders, in whatever way they are looked at',
  async ({ open, service }) => {
    const merchant = service.world.merchants[0]!
    merchant.orders.length = 0
    const random = createRandom('report')
    // Amounts are in fen. The time goes to both calls, so that an order is created and received on
    // the same day; left out, it is the moment of the call.
    const sell = (shop: number, channel_tag: string, fen: number, at = seconds()) => {
      const channel = merchant.channels.find(({ shop_id, tag }) => shop_id === shop && tag === channel_tag)!
      const own = { channel_tag, channel_id: channel.id, shop_id: shop, balance_price: fen }
      const order = newOrder(merchant, random, own, at)
      life.receiveOrder(merchant, order, at)
      return order
    }
    sell(301, 'velmora', 8850)
    sell(301, 'eleme', 1250)
    const cancelled = sell(302, 'velmora', 99_900)
    sell(302, 'velmora', 3000)
    sell(301, 'velmora', 70_000, seconds() - 24 * 3600)
    life.requestCancel(merchant, cancelled, { reason: '不想要了' })
    life.agreeCancel(merchant, cancelled)

    const page = await open({ as: superAdmin })
    await page.getByRole('navigation').getByText('数据').tap()
    const figure = (title: string) =>
      page
        .locator('.figures > div', { has: page.getByText(title, { exact: true }) })
        .locator('b')
        .first()
    // 8850 + 1250 + 3000 fen make 131 yuan. The cancelled 99,900 and yesterday's 70,000 are left
    // out.
    await expect.poll(() => figure('商家订单实收').textContent()).toBe('131')
    expect(await figure('有效订单总数').textContent()).toBe('3')
    expect(await figure('已取消订单量').textContent()).toBe('1')
    await pause(page)
    await tapText(page, '门店')
    // Shop 301 has two orders of today, 8850 + 1250 fen, which is 101 yuan.
    await page.getByRole('row', { name: /文三路店.*2.*101/ }).waitFor()
    await tapText(page, '渠道')
    // The share is one of orders, not of money: velmora has 2 of the 3 valid ones, but about 90%
    // of the takings.
    await page.getByText('占比 66.7%').waitFor()
    await pause(page)
    await tapText(page, '综合')
    await pause(page)
    await tapButton(page, '昨日')
    await expect.poll(() => figure('商家订单实收').textContent()).toBe('700')
    await lookAtOrder(page, service)
    await page.goBack()
    // Today's figure would be 131, so 700 shows that the chosen day was kept while an order was
    // looked at.
    await expect.poll(() => figure('商家订单实收').textContent()).toBe('700')
  },
)
