import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import * as life from '../demo/orders'
import { createRandom } from '../demo/random'
import { newOrder } from '../demo/seed/orders'
import { pause, tapButton as tap } from './finger'
import { flow, type Service, superAdmin } from './harness'

/** Leaves the merchant one order, whose customer wants to send the goods back. */
function askForReturn({ world }: Service) {
  const merchant = world.merchants[0]!
  merchant.orders.length = 0
  const order = newOrder(merchant, createRandom('refund'), { channel_tag: 'velmora', is_subscribe: 0 })
  life.receiveOrder(merchant, order)
  life.confirmOrder(merchant, order)
  life.requestCancel(merchant, order, { reason: '商品与描述不符', type: 2 })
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
    const order = askForReturn(service)
    const list = await open({ as: superAdmin, path: '/?status=cancel' })
    const detail = await open({ as: superAdmin, path: `/order/detail?orderId=${order.id}` })
    await tap(list, '退款并退货')
    await tap(detail, '同意取消')
    await says(detail, '仅退款')
    await pause(detail)
    await detail.getByText('退款并退货').tap()
    await says(detail, '是否确认')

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
