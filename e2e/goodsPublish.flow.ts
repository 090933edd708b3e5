/*
 * Follows goods from an import into the catalogue and from there to the shops, with emphasis on
 * sending nothing twice. Most flows call setUp, which takes one goods out of three shops, then
 * submit it through the page and compare two things in the service: how often each shop lists the
 * goods, and how many tasks exist. Delays, a lost reply, hasty taps and visits to an order are put
 * between submission and answer. The screen is waited for first, and the service's state is polled
 * where a task needs time.
 */
import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { catalogueOf, categoryNames, productsOf } from '../demo/goods'
import { tasksOf } from '../demo/goodsTasks'
import { onlineName } from '../demo/shops'
import { centre, comesToRest, drag, pause, tapAgain, tapButton } from './finger'
import { flow, lookAtOrder, loseAnswer, superAdmin, type Service } from './harness'

const tick = (page: Page, name: string) => page.getByRole('checkbox', { name, exact: true }).tap()
const card = (page: Page, name: string) => page.locator('.goods-card', { hasText: name }).first()

/** Takes the first goods of the catalogue out of three shops. */
function setUp({ world }: Service) {
  const merchant = world.merchants[0]!
  // Emptied in place, so that later counts of tasks include just what the flow itself sends.
  tasksOf(merchant).length = 0
  const [goods] = catalogueOf(merchant).goods
  const shops = merchant.channels.slice(0, 3)
  const isGoods = ({ relate_id }: { relate_id: number }) => relate_id === goods!.id
  for (const { id } of shops) {
    const products = productsOf(merchant, id)
    // The goods must be listed in each of these shops: for an index of -1, splice would take out
    // the shop's last product instead.
    products.splice(products.findIndex(isGoods), 1)
    // The goods keeps its own record of shops, which has to agree with the shop's product list.
    goods!.shops.delete(id)
  }
  return {
    merchant,
    goods: goods!,
    names: shops.map((shop) => onlineName(merchant, shop)),
    /** How often each of the three shops lists the goods. */
    sold: () => shops.map(({ id }) => productsOf(merchant, id).filter(isGoods).length),
  }
}

flow('a newcomer is led through the import to a filled catalogue', async ({ open, service }) => {
  const merchant = service.world.merchants[0]!
  Object.assign(catalogueOf(merchant), { goods: [], categories: [], groups: [] })
  tasksOf(merchant).length = 0
  const storage = { goodsCache: null, goodsGuide: null }
  const page = await open({ as: superAdmin, path: '/goods/list', storage })
  await tapButton(page, '立即体验')
  await tapButton(page, '下一步')
  // Nothing is chosen yet, so this first attempt has to be turned down with a message.
  await tapButton(page, '开始导入')
  await page.getByText('至少选择一个').waitFor()
  await page.getByRole('checkbox').first().tap()
  await pause(page)
  await tapButton(page, '开始导入')
  await page.getByText('商品导入中...(15)%').waitFor()
  await page.locator('.guide-overlay').waitFor()
  // The guide shows one picture after another, and each tap moves it on. The pause comes first
  // because a picture that has just appeared may ignore a tap.
  for (let picture = 0; picture < 6; picture++) {
    await pause(page)
    await page.locator('.guide-overlay').tap()
  }
  await page.locator('.goods-card').first().waitFor()
  expect(tasksOf(merchant)).toHaveLength(1)
  await page.reload()
  await page.locator('.goods-card').first().waitFor()
  // A wait for absence succeeds at once if nothing is there, so the goods are awaited first;
  // otherwise it could pass before the page had drawn a guide.
  await page.locator('.guide-overlay').waitFor({ state: 'detached' })
})

flow(
  'what an import fills meanwhile comes whole once the catalogue is pulled down',
  async ({ open, service }) => {
    const merchant = service.world.merchants[0]!
    const catalogue = catalogueOf(merchant)
    Object.assign(catalogue, { goods: [], categories: [], groups: [] })
    const page = await open({ as: superAdmin, path: '/goods/list/import?isSuper=true' })
    await page.getByRole('checkbox').first().tap()
    await tapButton(page, '开始导入')
    await page.getByText('暂无商品,请先导入或创建').waitFor()
    // The page still shows an empty catalogue. Pulling it down makes sense once the service has
    // goods to return.
    await expect.poll(() => catalogue.goods.length).toBeGreaterThan(0)
    await drag(page, { x: 250, y: 300 }, { y: 200 })
    await page.locator('.goods-card').first().waitFor()
    // The digit after the bracket must not be zero: 全部(12) matches, 全部(0) does not.
    await page.getByRole('tab', { name: /^全部\([1-9]/ }).waitFor()
    await page.getByText(catalogue.categories[0]!.name, { exact: true }).waitFor()

    // The import must have finished before the list is cut to three, or it could go on adding
    // goods and the count below would be wrong.
    await expect.poll(() => tasksOf(merchant)[0]!.progress).toBe(100)
    catalogue.goods.length = 3
    await pause(page)
    await drag(page, { x: 250, y: 300 }, { y: 200 })
    await page.getByRole('tab', { name: '全部(3)', exact: true }).waitFor()
  },
)

flow(
  'goods go to the chosen shops and are seen there, however hastily they are sent',
  async ({ open, service }) => {
    const { merchant, goods, names, sold } = setUp(service)
    expect(sold()).toEqual([0, 0, 0])
    const page = await open({ as: superAdmin, path: '/goods/list' })
    await card(page, goods.name).getByRole('button', { name: '同步', exact: true }).tap()
    await tick(page, names[0]!)
    await tick(page, names[1]!)
    await pause(page)
    // The point is measured once, so all three taps hit the same spot even if the page changes
    // after the first.
    await tapAgain(page, await centre(page.getByRole('button', { name: '提交' })), { times: 3, gap: 60 })
    await page.getByText('已提交成功，前往任务中心查看结果？').waitFor()
    await tapButton(page, '取消')
    await card(page, goods.name).waitFor()
    // The third shop was not ticked and stays at 0. A 2 in either of the others would mean that
    // the goods was published twice.
    await expect.poll(sold).toEqual([1, 1, 0])
    expect(tasksOf(merchant)).toHaveLength(1)

    await tapButton(page, '线上商品')
    await page.locator('.shops-title', { hasText: names[0]! }).waitFor()
    const [parent, child] = categoryNames(merchant, goods)
    await tapButton(page, parent!)
    await page.getByRole('tab', { name: child }).tap()
    await card(page, goods.name).waitFor()
  },
)

flow('a lost line publishes nothing twice', async ({ open, service }) => {
  const { merchant, goods, names, sold } = setUp(service)
  const page = await open({ as: superAdmin, path: `/batch/sync/shop?ids=${goods.id}&sync=1` })
  await tick(page, names[2]!)
  // Set up before the tap. The request itself still arrives, as the third shop lists the goods
  // afterwards although the page heard nothing.
  await loseAnswer(page, '/goods/sync/')
  await tapButton(page, '提交')
  await page.getByText('请先核对任务中心').waitFor()
  await tapButton(page, '我知道了')
  await expect.poll(sold).toEqual([0, 0, 1])
  await tapButton(page, '提交')
  await page.getByText('已提交成功，前往任务中心查看结果？').waitFor()
  // The second submission is a task of its own, so two are expected, yet the shop still lists the
  // goods once.
  await expect.poll(() => tasksOf(merchant).map(({ status }) => status)).toEqual([2, 2])
  expect(sold()).toEqual([0, 0, 1])
})

flow('a look at an order costs neither the chosen shops nor a second task', async ({ open, service }) => {
  const { merchant, goods, names, sold } = setUp(service)
  const page = await open({ as: superAdmin, path: '/goods/list' })
  await card(page, goods.name).getByRole('button', { name: '同步', exact: true }).tap()
  await tick(page, names[1]!)
  await lookAtOrder(page, service)
  await page.goBack()
  // The box has to come back ticked, which shows that the choice survived the visit to the order.
  await page.getByRole('checkbox', { name: names[1]!, exact: true, checked: true }).waitFor()
  await pause(page)

  // The reply comes while the user looks at an order.
  service.world.faults.push({ path: '/goods/superSync/', delay: 5000, times: 1 })
  // The reply is 5000 ms away, which leaves time for one step back, answered with a warning, and
  // for a visit to the order.
  await tapButton(page, '提交')
  await page.goBack()
  await page.getByText('正在提交，再按一次返回').waitFor()
  await lookAtOrder(page, service)
  await page.getByRole('alert').getByText('已提交').waitFor()
  await page.goBack()
  await page.getByText('已提交成功，前往任务中心查看结果？').waitFor()
  // Looking at an order closes the question, which is then asked again; "确定" replaces the page of shops.
  await lookAtOrder(page, service)
  await page.getByRole('alertdialog').waitFor({ state: 'detached' })
  await page.goBack()
  await page.getByText('已提交成功，前往任务中心查看结果？').waitFor()
  await pause(page)
  await tapButton(page, '确定')
  await page.waitForURL(/goods\/task/)
  await page.goBack()
  await card(page, goods.name).waitFor()
  await expect.poll(sold).toEqual([0, 1, 0])
  expect(tasksOf(merchant)).toHaveLength(1)
})

flow('what is still on its way is not sent again by a page opened anew', async ({ open, service }) => {
  const { merchant, goods } = setUp(service)
  const page = await open({ as: superAdmin, path: '/goods/list' })
  const publish = card(page, goods.name).getByRole('button', { name: '同步', exact: true })
  // The delay has to outlast both rounds of the loop, so that the second page submits while the
  // first request is still unanswered. It applies to one request; another one would be answered
  // without it and leave a second task.
  service.world.faults.push({ path: '/goods/superSync/', delay: 8000, times: 1 })
  for (let time = 0; time < 2; time++) {
    await comesToRest(page)
    await publish.tap()
    // Nothing is ticked by hand here; the page has to offer a shop that is already chosen, or
    // there would be nothing to submit.
    await page.getByRole('checkbox', { checked: true }).first().waitFor()
    await pause(page)
    await tapButton(page, '提交')
    // In the second round too the page has to show that it is busy, though it was opened after the
    // request had left.
    await page.locator('[aria-busy=true]').waitFor()
    await page.goBack()
    // Only the page whose task it is warns of a step back.
    if (!time) {
      await page.getByText('正在提交，再按一次返回').waitFor()
      await page.goBack()
    }
    await page.waitForURL(/goods\/list$/)
  }
  await page.getByRole('alert').getByText('已提交').waitFor()
  expect(tasksOf(merchant)).toHaveLength(1)
})
