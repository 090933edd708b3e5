/*
 * Taps fixed points of the screen while the controls there appear, move or go away, and checks
 * which taps count. The tests measure a place with `centre` and then tap the point, because a
 * locator's own tap waits until its element stands still and would hide the timing at issue. So
 * the order matters: measure while the control shows, change the screen, then tap. Outcomes are
 * read from the page or from the orders in `service.world`.
 */
import { expect } from 'vitest'
import { seedTerms } from '../demo/deliveryPrices'
import { currentDelivery, type DemoOrder } from '../demo/orders'
import { centre, pause, tapAgain, tapButton, tapOnceThere } from './finger'
import { flow, routerOf, superAdmin } from './harness'

/** The pauses between these taps are shorter than the one that new controls need before they take taps. */
const rhythm = { times: 8, gap: 500 }

flow('a tab that opens under a tapping finger is chosen without a pause', async ({ open }) => {
  const page = await open({ as: superAdmin, path: '/goods/list' })
  const tab = page.getByRole('tab', { name: '售卖中' })
  // A trial tap waits until the tab could be tapped but doesn't touch it, so the place is measured
  // once the tab stands still.
  await tab.tap({ trial: true })
  const place = await centre(tab)
  const router = await routerOf(page)
  await router.evaluate(({ push }) => push('/about').then(() => {}))
  await pause(page)
  await page.touchscreen.tap(place.x, place.y)
  // `void` lets `evaluate` return without waiting for the navigation, so the taps below begin
  // while the list is still on its way. The push to `/about` above is awaited instead.
  await router.evaluate(({ push }) => void push('/goods/list'))
  await tapAgain(page, place, rhythm)
  expect(await tab.getAttribute('aria-selected')).toBe('true')
})

flow('each line of a form that moves under a tapping finger can be removed', async ({ open }) => {
  const page = await open({ as: superAdmin, path: '/order/form' })
  await tapButton(page, '选择商品')
  for (const at of [0, 1, 2, 3]) await page.getByLabel('增加').nth(at).tap()
  await tapButton(page, '确定')
  const removers = page.getByRole('button', { name: '移除商品', exact: true })
  await expect.poll(() => removers.count()).toBe(4)
  await removers.first().tap({ trial: true })
  await pause(page)
  // The place is measured only once. When a line goes, the next one has to move up under the same
  // point; eight taps for four lines leave some to spare.
  await tapAgain(page, await centre(removers.first()), rhythm)
  expect(await removers.count()).toBe(0)
})

flow('who goes on tapping as a sheet closes stays on the page beneath it', async ({ open, service }) => {
  const merchant = service.world.merchants[0]!
  // Called from an account that has the money for a tip.
  const isPaid = (order: DemoOrder) => currentDelivery(order)?.logistic_tag === 'dada'
  // With a single order in the list, the button names below can't match the buttons of another
  // card.
  merchant.orders = [merchant.orders.find((order) => order.status === 'delivery' && isPaid(order))!]
  const page = await open({ as: superAdmin, path: '/?status=delivery' })
  await tapButton(page, '加小费')
  await tapButton(page, '5')
  await pause(page)
  const confirm = await centre(page.getByRole('button', { name: '确认', exact: true }))
  await tapAgain(page, confirm, { times: 8 })
  // A tap that got through to the list and opened something would have changed the address.
  expect(page.url()).toMatch(/#\/\?status=delivery$/)
  await pause(page)
  for (const name of ['消息', '数据', '订单', '我的']) {
    const tab = page.getByRole('navigation').getByRole('button', { name })
    const place = await centre(tab)
    // A page that is still loading may swallow the first taps.
    const tapOn = () => tapAgain(page, place, { times: 1 }).then(() => tab.getAttribute('aria-current'))
    await expect.poll(tapOn).toBe('page')
  }
})

flow('no button is hit that moves past the finger with its page', async ({ open, service }) => {
  const order = service.world.merchants[0]!.orders.find(({ status }) => status === 'delivery')!
  const page = await open({ as: superAdmin, path: '/?status=delivery' })
  const card = await centre(page.locator('article').first())
  await page.addStyleTag({ content: ':root { --qvr-t: 6s !important }' })
  const router = await routerOf(page)
  await router.evaluate(({ push }, to) => void push(to), `/order/detail?orderId=${order.id}`)
  const button = page.locator('.action-bar').getByRole('button', { name: '取消配送' })
  await button.waitFor()
  // Read while the page is still sliding in. A trial tap before this would wait for the button to
  // stop, and the tap below would no longer meet a moving one.
  const { x, y } = await centre(button)
  await page.touchscreen.tap(x, y)
  // The order list still shows beside the page that slides in.
  await page.touchscreen.tap(20, card.y)
  // Waits until the button stands still without pressing it. Counting the questions earlier could
  // miss one that was yet to come.
  await button.tap({ trial: true })
  expect(await page.getByRole('alertdialog').count()).toBe(0)
})

flow('a question takes no tap as it comes, wherever the finger was', async ({ open, service }) => {
  const merchant = service.world.merchants[0]!
  merchant.orders = [merchant.orders.find(({ status }) => status === 'delivery')!]
  const page = await open({ as: superAdmin, path: '/?status=delivery' })
  const question = page.getByRole('alertdialog')
  const yes = question.getByRole('button', { name: '确定' })
  await tapButton(page, '取消配送')
  // The question is opened a first time just to learn where its 确定 lies; it is then dismissed, so
  // that the second one can be tapped at that place as it comes.
  const place = await centre(yes)
  // The question may have come under the finger.
  await pause(page)
  await tapButton(page, '取消')
  await question.waitFor({ state: 'detached' })
  await pause(page)
  await tapButton(page, '取消配送')
  await tapOnceThere(page.locator('body'), place, '[role="alertdialog"]')
  await pause(page)
  // The early tap must have left the question open. The same tap after a pause then closes it,
  // which shows that the place was right.
  expect(await question.count()).toBe(1)
  await page.touchscreen.tap(place.x, place.y)
  await question.waitFor({ state: 'detached' })
})

for (const [view, delivery_display_mode, wasElsewhere] of [
  ['page', 0, false],
  ['page, the finger was elsewhere', 0, true],
  ['popup', 1, false],
] as const) {
  flow(`no courier is called at a price that has only just come (${view})`, async ({ open, service }) => {
    const merchant = service.world.merchants[0]!
    const order = merchant.orders.find(({ status }) => status === 'confirm')!
    Object.assign(merchant.setting, { delivery_display_mode, hand_checked: 2 })
    merchant.part(seedTerms).ddks!.delay = 0
    const page = await open({ as: superAdmin, path: `/order/detail?orderId=${order.id}` })
    // Holds the resolver of `priced`. The executor of a promise runs at once, so the real function
    // is in place before the route is set up.
    let price = () => {}
    const priced = new Promise<void>((resolve) => (price = resolve))
    // Holds back the price requests until `price()` is called. The promise then stays resolved, so
    // later requests pass straight through.
    await page.route(/delivery.(ckPrice|price)/, (route) => priced.then(() => route.continue()))
    const place = await centre(page.locator('.action-bar').getByRole('button', { name: '配送下单' }))
    await pause(page)
    await page.touchscreen.tap(place.x, place.y)
    await pause(page)
    // Makes the last tap before the price fall somewhere other than on the order button.
    if (wasElsewhere) await page.getByText('计算价格').last().tap()
    price()
    await tapOnceThere(page.locator('body'), place, '.dispatch-bar .names')
    // Gives a wrongly placed order time to arrive; without the wait, the empty list could just
    // mean that it was still on its way.
    await page.waitForTimeout(1000)
    expect(order.deliveries).toEqual([])
    await page.touchscreen.tap(place.x, place.y)
    await expect.poll(() => order.deliveries.length).toBe(1)
  })
}
