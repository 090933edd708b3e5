/*
 * Follows a warning from the hub page to the waiting order behind it, dispatches that order there
 * and goes back to see the warning gone. Two confirmed orders of one channel are prepared in the
 * demo service. One is dispatched directly in the service while the page is open, the other
 * through the page.
 */
import { expect } from 'vitest'
import * as life from '../demo/orders'
import { createRandom } from '../demo/random'
import { newOrder } from '../demo/seed/orders'
import { pause, tapButton } from './finger'
import { flow, superAdmin } from './harness'

flow('a warning leads to the order that waits, which is dispatched there', async ({ open, service }) => {
  const merchant = service.world.merchants[0]!
  merchant.orders.length = 0
  merchant.setting.delivery_display_mode = 1
  const own = { channel_tag: 'velmora', is_subscribe: 0, is_picker: 0, wants_photos: false }
  const random = createRandom('monitor')
  const order = newOrder(merchant, random, own)
  // Both orders share a channel, so the two together make a single entry, 未达标(1), while its list
  // counts 待配送(2).
  const second = newOrder(merchant, random, { ...own, channel_id: order.channel_id })
  for (const each of [order, second]) {
    life.receiveOrder(merchant, each)
    life.confirmOrder(merchant, each)
  }

  const page = await open({ as: superAdmin, path: '/my' })
  await tapButton(page, '订单预警 未达标')
  await page.getByText('未达标(1)').waitFor()
  await pause(page)
  await page.getByText(order.channel_name!).tap()
  await page.getByText('待配送(2)').waitFor()
  // A colleague dispatches one of the two orders first.
  life.dispatchOrder(merchant, second, { tag: 'oneself' })
  await page.getByText('待配送(1)').waitFor()
  await pause(page)
  await tapButton(page, '配送下单')
  await page.getByRole('tab', { name: '手动处理' }).tap()
  await pause(page)
  await page.getByRole('checkbox', { name: '自配送', exact: true }).first().tap()
  await pause(page)
  // The button that opened the sheet has the same name, so the last match is taken.
  await page.getByRole('button', { name: '配送下单' }).last().tap()
  await page.getByRole('alertdialog').getByText('确定', { exact: true }).tap()
  await page.getByText('配送下单成功').waitFor()
  expect(order.deliveries).toHaveLength(1)
  await page.getByText('暂无数据').waitFor()
  await page.goBack()
  // Going back must show the new count without a reload.
  await page.getByText('未达标(0)').waitFor()
})
