/*
 * Checks where the user ends up after saving a changed order, and that the save touches nothing
 * but the change. The flows open an existing order, rename its customer and save, then follow the
 * way to the couriers and back. They compare the page's address with the live order in the
 * service's world, since a save can succeed there while the page goes astray.
 */
import { expect } from 'vitest'
import { fill, pause, tapButton } from './finger'
import { flow, goTo, lookAtOrder, superAdmin, type Service } from './harness'

/**
 * Picks a confirmed order whose id begins with "e". The object is live, so later reads show what
 * was saved.
 */
const waiting = (service: Service) => {
  const [merchant] = service.world.merchants
  return merchant!.orders.find(
    ({ status, is_picker, delivery_type, id }) =>
      status === 'confirm' && !is_picker && delivery_type === 1 && id[0] === 'e',
  )!
}

flow(
  'a changed order keeps its time, and its couriers are called over the page before',
  async ({ open, service }) => {
    service.world.merchants[0]!.setting.delivery_display_mode = 1
    const order = waiting(service)
    // Taken before the change: the order is altered in place, and a later reading would compare it
    // with itself.
    const { delivery_time, phone, address } = order
    const page = await open({ as: superAdmin })
    await page.getByText('待配送').first().waitFor()
    await goTo(page, `/order/form?orderId=${order.id}`)
    await fill(page, '填写收货人姓名', '周小满')
    await tapButton(page, '保存并发单')
    await page.getByRole('button', { name: '配送下单' }).waitFor()
    expect(page.url()).not.toContain('/order/form')
    expect(order).toMatchObject({ real_name: '周小满', delivery_time, phone, address })
  },
)

flow('a customer who is changed on the way to the couriers leads back to them', async ({ open, service }) => {
  const order = waiting(service)
  const page = await open({ as: superAdmin })
  await page.getByText('待配送').first().waitFor()
  await goTo(page, `/order/delivery?orderId=${order.id}`)
  await page.locator('.delivery-customer .edit').tap()
  await fill(page, '填写收货人姓名', '周小满')
  await tapButton(page, '保存并发单')
  // The couriers' page masks the name, so 周小满 appears as 周**.
  await page.getByText('周**').waitFor()
  await page.goBack()
  await page.getByText('待配送').first().waitFor()
  // One step back from the couriers reaches the list, so neither the form nor a second couriers'
  // page was left in between.
  expect(page.url()).not.toContain('/order/delivery')
})

flow(
  'an order waits while another is looked at, and what was saved meanwhile goes on',
  async ({ open, service }) => {
    const { merchants, faults } = service.world
    merchants[0]!.setting.delivery_display_mode = 1
    const order = waiting(service)
    const page = await open({ as: superAdmin })
    await page.getByText('待配送').first().waitFor()
    await goTo(page, `/order/form?orderId=${order.id}`)
    const name = page.getByPlaceholder('填写收货人姓名')
    await name.fill('周小满')
    await lookAtOrder(page, service)
    await page.goBack()
    await expect.poll(() => name.inputValue()).toBe('周小满')

    await pause(page)
    // The reply is held for 2500 ms so that the user can be on another order's page when it comes.
    faults.push({ path: '/order/edit/', delay: 2500, times: 1 })
    await tapButton(page, '保存并发单')
    await lookAtOrder(page, service)
    await expect.poll(() => order.real_name).toBe('周小满')
    // The order is changed in the world before the page has dealt with the reply. This pause gives
    // a wrong jump time to happen; without it the next check could pass too early.
    await page.waitForTimeout(300)
    expect(page.url()).toContain('/order/detail')
    await page.goBack()
    // The step back leads on to the couriers, not to the form that was saved meanwhile.
    await page.getByRole('button', { name: '配送下单' }).waitFor()
    expect(page.url()).not.toContain('/order/form')
  },
)
