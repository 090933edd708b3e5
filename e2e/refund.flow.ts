/*
 * Checks that agreeing to a cancelled order counts for the very request the user saw. `ask` puts
 * one order with an open request into the service's world and returns the live object, so the
 * flows read `cancel_status` straight from it while the pages act on it. In these flows it is 0
 * while a request is open, 20 once a return is agreed and 10 once the money is released.
 */
import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import * as life from '../demo/orders'
import { createRandom } from '../demo/random'
import { newOrder } from '../demo/seed/orders'
import { pause, tapButton as tap } from './finger'
import { flow, type Service, superAdmin } from './harness'

/** Leaves the merchant one order, whose customer wants to cancel (`type` 0) or to send the goods back (2). */
function ask({ world }: Service, type: 0 | 2) {
  const merchant = world.merchants[0]!
  merchant.orders.length = 0
  const order = newOrder(merchant, createRandom('refund'), { channel_tag: 'velmora', is_subscribe: 0 })
  // The request comes last because it is made on an order that was received and confirmed.
  life.receiveOrder(merchant, order)
  life.confirmOrder(merchant, order)
  life.requestCancel(merchant, order, { reason: '商品与描述不符', type })
  return order
}

const says = (page: Page, text: string) => page.getByText(text).first().waitFor()
const agree = async (page: Page) => {
  await pause(page)
  await page.getByRole('alertdialog').getByRole('button', { name: '确认' }).tap()
}

flow(
  'two phones agree to a return, and no money goes before the goods are back',
  async ({ open, service }) => {
    const order = ask(service, 2)
    const list = await open({ as: superAdmin, path: '/?status=cancel' })
    const detail = await open({ as: superAdmin, path: `/order/detail?orderId=${order.id}` })
    await tap(list, '退款并退货')
    await tap(detail, '同意取消')
    await says(detail, '仅退款')
    await pause(detail)
    await detail.getByText('退款并退货').tap()
    await says(detail, '是否确认')

    // Both phones have their question open before either confirms. The list wins and moves the
    // status to 20; the detail page must then be turned down and leave it there.
    await agree(list)
    await says(list, '已同意取消申请')
    expect(order.cancel_status).toBe(20)
    await agree(detail)
    await says(detail, '该申请已有变化，请核对后再处理')
    expect(order.cancel_status).toBe(20)

    // The goods are back: now the money may go.
    await tap(list, '同意退款')
    await agree(list)
    await expect.poll(() => order.cancel_status).toBe(10)
  },
)

flow('a tap before the whole order is there counts for the request on show', async ({ open, service }) => {
  const order = ask(service, 0)
  const merchant = service.world.merchants[0]!
  const page = await open({ as: superAdmin, path: '/?status=cancel' })
  // The promise's callback runs at once, so `answer` already is the real `resolve` before the
  // route below can be used.
  let answer = () => {}
  const isAnswered = new Promise<void>((resolve) => (answer = resolve))
  await page.route('**/order/detail/**', async (route) => {
    await isAnswered
    await route.continue()
  })
  await page.getByRole('article').getByRole('button').first().tap()
  await page.waitForURL(/order\/detail/)
  await pause(page)
  await page.getByRole('contentinfo').getByRole('button', { name: '同意取消' }).tap()
  // While the detail is held back, the request on show is refused and another one takes its place.
  // The agreement was meant for the first, so the status has to stay 0.
  life.refuseCancel(merchant, order, '已制作')
  life.requestCancel(merchant, order, { reason: '不想要了' })
  answer()
  await says(page, '是否确认')
  await agree(page)
  await says(page, '该申请已有变化，请核对后再处理')
  expect(order.cancel_status).toBe(0)
})
