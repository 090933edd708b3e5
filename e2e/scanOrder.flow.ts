import { expect } from 'vitest'
import { choose, logisticShops } from '../demo/autoDispatch'
import * as life from '../demo/orders'
import { createRandom } from '../demo/random'
import { newOrder } from '../demo/seed/orders'
import { filmFlow } from './film'
import { pause, tapButton, tapText } from './finger'
import { superAdmin } from './harness'

// The second back end's tickets carry its digits before the number.
const tickets: Parameters<typeof filmFlow>[0] = [
  ['Code128', '990001'],
  ['Code128', '04990002'],
  ['QRCode', '990003'],
]
/** Each is held up for three seconds: only then is it read for sure, and can be left alone while it stays. */
const FRAMES = 15
const flow = filmFlow(tickets.flatMap((ticket) => Array.from({ length: FRAMES }, () => ticket)))

flow('three tickets in front of the camera are dispatched, each once', async ({ open, service }) => {
  const merchant = service.world.merchants[0]!
  const random = createRandom('scan')
  const orders = ['990001', 'e990002', '990003'].map((id) => {
    const channel_tag = id.startsWith('e') ? 'eleme' : 'velmora'
    const order = newOrder(merchant, random, { id, channel_tag, is_subscribe: 0, is_picker: 0 })
    life.receiveOrder(merchant, order)
    life.confirmOrder(merchant, order)
    return order
  })
  const sent = () => orders.map(({ deliveries }) => deliveries.length)

  const page = await open({ as: superAdmin, path: '/?status=confirm' })
  await tapButton(page, '更多操作')
  await pause(page)
  await tapText(page, '扫码发单')
  await page.getByText('异常', { exact: true }).waitFor()
  await pause(page)
  await tapButton(page, '开始使用')
  // Nobody is called while it isn't said who.
  const setting = page.getByText('点击设置默认配送', { exact: true })
  await setting.waitFor()
  expect(sent()).toEqual([0, 0, 0])
  expect(merchant.setting.print_barcode_own).toBe(1)

  const providers = logisticShops(merchant).flatMap(({ logistic }) => logistic)
  choose(
    merchant,
    'is_default',
    providers.filter(({ tag }) => tag === 'oneself').map(({ id }) => Number(id)),
  )
  await expect.poll(sent, { timeout: 25_000 }).toEqual([1, 1, 1])
  // They stay in view.
  await page.getByText('订单正在配送中').waitFor()
  await pause(page)
  expect(sent()).toEqual([1, 1, 1])

  // While one is being sent, whoever leaves is asked to wait.
  await page.waitForResponse((reply) => reply.url().includes('/order/auto'))
  await tapButton(page, '关闭')
  await page.locator('.order-item').first().waitFor()
})
