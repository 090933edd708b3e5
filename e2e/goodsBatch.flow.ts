/*
 * Tries the jobs that change many goods at once, and the ways to begin a new one: by barcode, as a
 * copy or from the library. The batch jobs are filled in on a form, confirmed and carried out by
 * the service as tasks, so the flows compare the catalogue and `tasksOf` with what the page says.
 * Several of them make an answer fail, come late or get lost, or tap a button repeatedly, to show
 * that a job is neither sent twice nor forgotten. `service.world` is changed directly to prepare
 * goods, locks and pace.
 */
import dayjs from 'dayjs'
import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { catalogueOf, lockGoods, priceIn, productsOf } from '../demo/goods'
import { tasksOf } from '../demo/goodsTasks'
import { onlineName } from '../demo/shops'
import { seedPace } from '../demo/time'
import { filmFlow } from './film'
import { centre, comesToRest, pause, tapAgain, tapButton, tapText } from './finger'
import { flow, goTo, lookAtOrder, loseAnswer, superAdmin, type Service } from './harness'

/**
 * Wants the checkbox's whole name, such as "选择海盐可颂" for a goods or the online name of a shop.
 */
const tick = (page: Page, name: string) => page.getByRole('checkbox', { name, exact: true }).tap()
const card = (page: Page, name: string) => page.locator('.goods-card', { hasText: name }).first()
const submitted = (page: Page) => page.getByText('已提交成功，前往任务中心查看结果？').waitFor()
const merchantOf = ({ world }: Service) => world.merchants[0]!

/** Taps "选择全部" and scrolls until `count` goods are loaded and ticked. */
async function tickMany(page: Page, count: number) {
  // Goods have to be there before "选择全部" is tapped. Those that are loaded later by scrolling have
  // to be ticked as well, or the number shown would never reach `count`.
  await page.locator('.goods-card').first().waitFor()
  await page.getByRole('checkbox', { name: '选择全部' }).tap()
  await expect
    .poll(async () => {
      await page.locator('.steady-rows').evaluate((box) => box.scrollTo(0, box.scrollHeight))
      return page.locator('.count b').textContent()
    })
    .toBe(String(count))
}

flow(
  'fifty goods go to three shops when their time has come, and a locked one is named',
  async ({ open, service }) => {
    const merchant = merchantOf(service)
    const state = catalogueOf(merchant)
    // Leaves the catalogue fifty goods, which no shop sells yet.
    state.goods = state.goods.slice(0, 50)
    const shops = merchant.channels.slice(0, 3)
    // Which shop sells what is kept twice, in the goods' `shops` and in the products of each
    // channel. Both are emptied, so that the counts below start at zero.
    for (const goods of state.goods) goods.shops.clear()
    for (const { id } of merchant.channels) state.products.set(id, [])
    const [locked] = state.goods
    const sold = () => shops.map(({ id }) => productsOf(merchant, id).length)

    const page = await open({ as: superAdmin, path: '/goods/list' })
    await tapButton(page, '批量操作')
    await tapText(page, '批量同步商品')
    await tickMany(page, 50)
    await tapButton(page, '下一步')
    for (const shop of shops) await tick(page, onlineName(merchant, shop))
    await page.getByRole('button', { name: '设置执行时间' }).tap()
    await page
      .getByRole('option', { name: /^\d\d-\d\d$/ })
      .first()
      .tap()
    await page.getByRole('option', { name: '09:05' }).tap()
    await pause(page)
    // Until 9:05 tomorrow twelve seconds pass, whatever time it is.
    const due = dayjs().startOf('day').add(33, 'hours').add(5, 'minutes')
    // Milliseconds per minute. At 21:05, for example, 720 minutes remain, so a minute lasts about
    // 16.7 ms and the wait 12 seconds. The divisor can't be zero, as 9:05 tomorrow is more than
    // nine hours away.
    merchant.part(seedPace).minute = 12_000 / due.diff(dayjs(), 'minutes')
    const { length } = tasksOf(merchant)
    // Three taps within a fraction of a second may create one task, which the length taken before
    // is compared with. The centre is measured first because `tapAgain` taps a place, not a
    // button.
    await tapAgain(page, await centre(page.getByRole('button', { name: '提交' })), { times: 3, gap: 60 })
    await submitted(page)
    expect(sold()).toEqual([0, 0, 0])
    await pause(page)
    await tapButton(page, '确定')
    const task = page.locator('.task-card').first()
    await task.getByText('50个商品同步到3家店铺').waitFor()
    await task.getByText('执行中').waitFor()
    expect(tasksOf(merchant)).toHaveLength(length + 1)

    // Locked after the task was submitted and before it is due, so the form couldn't leave the
    // goods out. The task goes on without it: 49 of 50 reach each shop.
    lockGoods(merchant, '2001', locked!)
    await expect.poll(sold, { timeout: 40_000 }).toEqual([49, 49, 49])
    // After a reload the page knows nothing of its own, so the result has to come from the
    // service.
    await page.reload()
    await task.getByText('失败').waitFor()
    await pause(page)
    await task.getByRole('button', { name: '查看详细' }).tap()
    await page.getByText(`1项失败：“${locked!.name}”已被总部锁定`).waitFor()
    // Going back closes the details but stays in the task centre.
    await page.goBack()
    await page.getByText('1项失败').waitFor({ state: 'detached' })
    await page.waitForURL(/goods\/task/)
  },
)

flow('prices change in the shops of one group only, and once', async ({ open, service }) => {
  const merchant = merchantOf(service)
  const { goods, groups, groupOf } = catalogueOf(merchant)
  const own = goods.find(({ name }) => name === '海盐可颂')!
  const prices = () => merchant.channels.map(({ id }) => priceIn(merchant, own, id))
  // Kept from before the change, because the expected prices are worked out from them.
  const before = prices()
  const { id, channels } = groups[1]!
  groupOf.set('2001', id)

  const page = await open({ as: superAdmin, path: '/batch/updatePrice/form' })
  await tapText(page, '改价方式')
  await pause(page)
  await tapText(page, '百分比')
  await pause(page)
  await page.getByPlaceholder('输入幅度').fill('10')
  await tapText(page, '改价范围')
  await pause(page)
  await page.getByRole('option', { name: '指定店铺' }).tap()
  await page.getByText('（价格设定：涨价｜百分比｜10%）').waitFor()
  await pause(page)
  const platforms = page.locator('.card').first().getByRole('checkbox')
  // Ticks the platforms of the first card one after another, so the selection there doesn't narrow
  // the change. `all()` doesn't wait for elements, so the page has to be drawn by now.
  for (const platform of await platforms.all()) await platform.tap()
  await pause(page)
  await tapButton(page, '提交')
  await pause(page)
  await tapAgain(page, await centre(page.getByRole('button', { name: '确认', exact: true })), {
    times: 3,
    gap: 60,
  })
  await submitted(page)
  // A shop in the group goes from 15.00 to 16.50, the others keep what they had. If the three taps
  // had sent the change twice, it would be 18.15.
  const expected = merchant.channels.map((shop, at) =>
    channels.includes(shop.id) ? (Number(before[at]) * 1.1).toFixed(2) : before[at],
  )
  await expect.poll(prices).toEqual(expected)
  // The task list has to agree with the prices: one task for the 10%, however often the button was
  // tapped.
  expect(tasksOf(merchant).filter(({ description }) => description.endsWith('涨价10%'))).toHaveLength(1)
})

flow('goods that are chosen for new prices outlast a look at an order', async ({ open, service }) => {
  const page = await open({ as: superAdmin, path: '/goods/batch' })
  await tapText(page, '批量更新价格')
  await pause(page)
  await page.getByPlaceholder('输入幅度').fill('5')
  await tapText(page, '改价范围')
  await pause(page)
  await tapText(page, '指定商品')
  await pause(page)
  await tick(page, '选择海盐可颂')
  await lookAtOrder(page, service)
  await page.goBack()
  await page.getByText('（价格设定：1个商品｜涨价｜固定金额｜5元）').waitFor()
  await pause(page)
  await tapButton(page, '下一步')
  await page.getByText('选择平台（价格设定：1个商品｜涨价｜固定金额｜5元）').waitFor()
  // Looks at an order a second time, now from the step where platforms are chosen, which has to
  // keep the goods as well.
  await lookAtOrder(page, service)
  await page.goBack()
  await pause(page)
  await page.getByRole('checkbox').first().tap()
  await pause(page)
  await tapButton(page, '提交')
  await page.getByText('指定商品').waitFor()

  // The next price change starts without ticked goods, even if the list fails to load.
  service.world.faults.push({ path: '/goods/list/', errno: 0, message: '系统繁忙', times: 1 })
  await tapText(page, '改价范围')
  await pause(page)
  await page.getByRole('option', { name: '指定商品' }).tap()
  await page.getByText('系统繁忙').waitFor()
  await page.getByText('（价格设定：0个商品｜').waitFor()
  await page.goBack()

  // A form that was left with the back icon is empty when it is opened again.
  await pause(page)
  await tapButton(page, '返回')
  await tapText(page, '批量更新价格')
  await page.getByText('选择范围').waitFor()
  expect(await page.getByPlaceholder('输入幅度').inputValue()).toBe('')
})

/** Fills in that one platform's shops raise all prices by 5 yuan, without sending it. */
async function fillInPrices(page: Page) {
  await page.getByPlaceholder('输入幅度').fill('5')
  await tapText(page, '改价范围')
  await pause(page)
  await tapText(page, '指定店铺')
  await pause(page)
  await page.getByRole('checkbox').first().tap()
  await pause(page)
  // "提交" doesn't send anything yet but brings up the question with "确认". The pause after it lets
  // callers tap that at once.
  await tapButton(page, '提交')
  await pause(page)
}

flow('a refused price change can be sent again as it was', async ({ open, service }) => {
  const page = await open({ as: superAdmin, path: '/goods/batch' })
  await tapText(page, '批量更新价格')
  await pause(page)
  await fillInPrices(page)
  service.world.faults.push({
    path: '/goods/syncPrice/',
    errno: 0,
    message: '系统繁忙',
    delay: 2500,
    times: 1,
  })
  await tapButton(page, '确认')
  // The answer takes 2.5 seconds, so this tap falls in the time of sending. It brings up a warning
  // instead of leaving the form.
  await tapButton(page, '返回')
  await page.getByText('正在提交，再按一次返回').waitFor()
  await page.getByText('系统繁忙').waitFor()
  await pause(page)
  // The fault is used up after one answer. Nothing is filled in again, so the form must have kept
  // its values through the refusal.
  await tapButton(page, '确认')
  await submitted(page)
  await pause(page)
  await tapButton(page, '确定')
  await page.locator('.task-card').first().getByText('批量改价').waitFor()
  await page.goBack()
  await page.getByText('选择范围').waitFor()
})

flow('a price change that got no answer is looked for while its form waits', async ({ open, service }) => {
  const tasks = tasksOf(merchantOf(service))
  // Emptied in place, so that `tasks` remains the service's own list and its length tells how many
  // price changes arrived.
  tasks.length = 0
  const page = await open({ as: superAdmin, path: '/goods/batch' })
  await tapText(page, '批量更新价格')
  await pause(page)
  await fillInPrices(page)
  // Sends the form, gets no answer, visits the task centre and comes back to the question whether
  // the change was found there. The caller gives the answer.
  const look = async () => {
    await tapButton(page, '确认')
    await page.getByText('请先核对任务中心').waitFor()
    await tapButton(page, '去核对')
    await page.waitForURL(/goods\/task/)
    // The task centre may still be sliding in when the address has changed, so going back waits
    // for it.
    await comesToRest(page)
    await page.goBack()
    await page.getByText('刚才提交的内容找到了吗？').waitFor()
  }
  // The first one doesn't reach the service, the second one does.
  await page.route('**/goods/syncPrice/**', (route) => route.abort(), { times: 1 })
  await look()
  await tapButton(page, '没找到')
  await page.getByText('指定店铺').waitFor()
  // After "没找到" the form still holds its 5 for another try. No task exists, since the request was
  // stopped in the browser.
  expect([await page.getByPlaceholder('输入幅度').inputValue(), tasks.length]).toEqual(['5', 0])
  await loseAnswer(page, '/goods/syncPrice/')
  await look()
  await tapButton(page, '已找到')
  await tapText(page, '批量更新价格')
  await page.getByText('选择范围').waitFor()
  // After "已找到" the form begins empty, and the one task shows that the second request did arrive
  // although its answer was lost.
  expect([await page.getByPlaceholder('输入幅度').inputValue(), tasks.length]).toEqual(['', 1])
})

/**
 * The same number has to come back as the `upc` of the new goods at the end of the flow.
 */
const scan = filmFlow([['EAN13', '6901234567892']])
scan('a barcode becomes a goods that can be completed', async ({ open, service }) => {
  const { goods } = catalogueOf(merchantOf(service))
  const page = await open({ as: superAdmin, path: '/goods/list' })
  await card(page, '海盐可颂').waitFor()
  const scanNew = async () => {
    await tapButton(page, '新建商品')
    await pause(page)
    await tapText(page, '扫码新建')
  }
  // After a lost reply the user is asked to check the list, not to create the goods by hand: it may be there.
  service.world.faults.push({ path: '/goods/createUpc/', lost: true, times: 1 })
  await scanNew()
  await page.getByText('请先核对商品列表').waitFor()
  await pause(page)
  await tapButton(page, '我知道了')
  await pause(page)
  // A reply that comes while the user looks at an order still opens the form. Otherwise they would scan again, and
  // add the goods twice.
  service.world.faults.push({ path: '/goods/createUpc/', delay: 2500, times: 1 })
  const answered = page.waitForResponse(/createUpc/)
  await scanNew()
  await page.waitForRequest(/createUpc/)
  await lookAtOrder(page, service)
  // The answer has to arrive while the order is still on show, so it is awaited before going back.
  await answered
  await page.goBack()
  await page.waitForURL(/goods\/form/)
  await expect.poll(() => page.getByRole('textbox').first().inputValue()).toBe('乐芝士饼干')
  // New goods stand first in the catalogue. `toMatchObject` ignores fields that aren't named here,
  // but the goods must have exactly one SKU.
  expect(goods[0]).toMatchObject({ name: '乐芝士饼干', skus: [{ name: '108克', upc: '6901234567892' }] })
})

flow('a new goods begins as a copy, or in the library', async ({ open, service }) => {
  const merchant = merchantOf(service)
  const page = await open({ as: superAdmin, path: '/goods/copyBuild' })
  const count = catalogueOf(merchant).goods.length
  await card(page, '海盐可颂').getByRole('button', { name: '复制创建' }).tap()
  await page.waitForURL(/goods\/form/)
  await page.getByText('+添加规格').waitFor()
  expect(await page.getByRole('textbox').first().inputValue()).toBe('')
  // A copy isn't in the catalogue until it is saved: the form is open with an empty name, and the
  // number of goods is as before.
  expect(catalogueOf(merchant).goods).toHaveLength(count)

  await goTo(page, '/goods/standardShop')
  await page.getByRole('tab', { name: '酒水饮料' }).tap()
  await page.locator('.standard-card', { hasText: '山泉矿泉水' }).getByRole('button').tap()
  await page.waitForURL(/goods\/form/)
  // Goods chosen from the library are in the catalogue as soon as the form opens, unlike a copy.
  // It is polled, as the address may change first.
  await expect.poll(() => catalogueOf(merchant).goods[0]!.name).toBe('山泉矿泉水')
  await page.goBack()
  await pause(page)
  // Back in the library, the tab chosen before has to be selected still.
  await page.getByRole('tab', { name: '酒水饮料', selected: true }).waitFor()
  await page.getByRole('button', { name: '搜索', exact: true }).tap()
  await page.getByPlaceholder('搜索商品名称/编码').fill('白桃')
  // Starts the search from the keyboard, without the button.
  await page.keyboard.press('Enter')
  await page.locator('.standard-card', { hasText: '白桃乌龙茶' }).waitFor()
})
