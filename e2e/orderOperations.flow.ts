import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import * as life from '../demo/orders'
import { createRandom } from '../demo/random'
import { newOrder } from '../demo/seed/orders'
import { flow, superAdmin, type Service } from './harness'

/** The merchant's only order, on its way with the shop's own people. */
function ownDelivery({ world }: Service, own: Partial<life.DemoOrder> = {}) {
  const merchant = world.merchants[0]!
  merchant.orders.length = 0
  const order = newOrder(merchant, createRandom('own'), { is_subscribe: 0, is_picker: 0, ...own })
  life.receiveOrder(merchant, order)
  life.confirmOrder(merchant, order)
  life.dispatchOrder(merchant, order, { tag: 'oneself' })
  return order
}

const tap = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).tap()
const path = '/?status=delivering'

flow('a delivery that is finished by hand reports where the phone is', async ({ open, service }) => {
  const order = ownDelivery(service, { channel_tag: 'eleme' })
  const geolocation = { longitude: 120.1352, latitude: 30.2768 }
  // Both parts are needed: the position itself and the permission to read it.
  const context = { geolocation, permissions: ['geolocation'] }
  const page = await open({ as: superAdmin, path, context })
  await tap(page, '完成配送')
  await tap(page, '确认完成')
  await page.getByText('订单配送已完成').waitFor()
  expect(order.status).toBe('done')
  // Longitude comes first in the log, as in 120.1352,30.2768.
  expect(order.log.at(-1)!.text).toBe('完成位置 120.1352,30.2768')
})

flow('without a position nothing is sent, unless the reminder is switched off', async ({ open, service }) => {
  const order = ownDelivery(service)
  const page = await open({ as: superAdmin, path })
  await tap(page, '完成配送')
  // The reminder is switched off in the same dialog that then fails for want of a position. This
  // first attempt must leave the order as it was.
  await page.getByRole('alertdialog').getByText('关闭弹窗提醒').tap()
  await tap(page, '确认完成')
  await page.getByText('位置权限未开启').waitFor()
  await tap(page, '暂不开启')
  expect(order.status).toBe('delivering')

  // Now a plain question replaces the reminder, and the delivery is finished without a position:
  // the log says 已送达 instead of naming a place.
  await tap(page, '完成配送')
  await page.getByText('确认完成当前订单配送吗？').waitFor()
  await tap(page, '确定')
  await page.getByText('订单配送已完成').waitFor()
  expect(order.log.at(-1)!.text).toBe('已送达')
})

flow('a customer with several numbers is asked for one, and dialled', async ({ open, service }) => {
  ownDelivery(service, { phone: '13800001111_2233', backup_phone: '13900002222' })
  const page = await open({ as: superAdmin, path })
  const dialled: string[] = []
  // Lets the page call into the test, so each number lands in the array here. It has to exist
  // before the replaced click below can use it.
  await page.exposeFunction('dialled', (number: string) => dialled.push(number))
  await page.evaluate(() => {
    // Records the link's address instead of following it, as a browser on a computer can't dial.
    // It must be a `function`, because an arrow function would not get the link as `this`.
    HTMLAnchorElement.prototype.click = function (this: HTMLAnchorElement) {
      ;(window as unknown as { dialled: (number: string) => void }).dialled(this.href)
    }
  })
  const call = page.getByRole('button', { name: '联系顾客' })
  await call.waitFor()
  // Cards that have just come heed no tap yet.
  await page.waitForTimeout(500)
  await call.tap()
  await page.getByText('13900002222').waitFor()
  await page.getByText('13800001111 转 2233').tap()
  // The extension passes through three forms: stored as `13800001111_2233`, shown with 转, and
  // dialled with a comma, which is a pause in a `tel:` link.
  await expect.poll(() => dialled).toEqual(['tel:13800001111,2233'])
})
