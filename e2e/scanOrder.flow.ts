import { expect } from 'vitest'
import { choose, logisticShops } from '../demo/autoDispatch'
import * as life from '../demo/orders'
import { createRandom } from '../demo/random'
import { newOrder } from '../demo/seed/orders'
import { filmFlow } from './film'
import { pause, tapButton, tapText } from './finger'
import { superAdmin } from './harness'

// Tickets of the second back end's orders have "04" before the order's number.
const tickets: Parameters<typeof filmFlow>[0] = [
  ['Code128', '990001'],
  ['Code128', '04990002'],
  ['QRCode', '990003'],
]
/** Each ticket is shown for three seconds: long enough to be read, and to see that it is not sent twice. */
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
  // No courier is called before a default courier company is set.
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
  await expect.poll(sent, { timeout: 60_000 }).toEqual([1, 1, 1])
  // The tickets stay in front of the camera.
  await page.getByText('订单正在配送中').waitFor()
  await pause(page)
  expect(sent()).toEqual([1, 1, 1])

  // While an order is being sent, the page can't be left at once; so this waits for a reply.
  await page.waitForResponse((reply) => reply.url().includes('/order/auto'))
  await tapButton(page, '关闭')
  await page.locator('.order-item').first().waitFor()
})
