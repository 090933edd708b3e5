/*
 * Drives the pages on which a merchant's online shops are listed, changed, bound and unbound, and
 * follows the effect on the order form and the order list. Cards are found by a text on them and
 * tabs by their full name with the count, so a changed count shows that the list is up to date.
 * Some flows also read or alter the first merchant's `channels` in the service, in place of
 * another phone. Faults and waits for requests are set up before the step that they concern.
 */
import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { drag, fill, tapButton, tapText as tap } from './finger'
import { flow, goTo, listens, superAdmin } from './harness'

/**
 * A merchant with twelve shops on one platform, enough for a list that grows while it is scrolled.
 */
const florist = { username: 'demo2', password: 'demo123' }
/**
 * Matches a part of the card's text, so a state such as 营业中 finds cards as well as a shop's name
 * does.
 */
const card = (page: Page, name: string) => page.locator('.channel-card').filter({ hasText: name })
const tab = (page: Page, name: string) => page.getByRole('tab', { name, exact: true })

flow('online shops stand under their platform, with the state that it tells', async ({ open }) => {
  const page = await open({ as: superAdmin, path: '/channel' })
  await page.getByText('绑定新店铺后，新订单才会展示哦~').waitFor()
  await tab(page, '维墨捷选 (2)').tap()
  // Tapping the state asks the platform again. Afterwards both cards are open, so the 休息中 shown
  // before was out of date.
  await card(page, '休息中').getByRole('button', { name: '休息中' }).tap()
  await page.getByText('渠道刷新成功').waitFor()
  await expect.poll(() => card(page, '营业中').count()).toBe(2)
  await tapButton(page, '关闭提示')
  // Both the refreshed state and the closed hint must outlast a reload. The cards are awaited
  // first, since the count of hints is read at once.
  await page.reload()
  await expect.poll(() => card(page, '营业中').count()).toBe(2)
  expect(await page.getByText('绑定新店铺后').count()).toBe(0)
})

flow('among many online shops one is found by its name', async ({ open }) => {
  const page = await open({ as: florist, path: '/channel?tag=ebai' })
  await expect.poll(() => card(page, '鲜花速递').count()).toBe(10)
  // Ten cards are shown at first, and the last two come with scrolling.
  await drag(page, { x: 190, y: 600 }, { y: -500 }, { rests: true })
  await expect.poll(() => card(page, '鲜花速递').count()).toBe(12)
  await tapButton(page, '搜索')
  await fill(page, '输入店铺名称', '七宝')
  const found = page.getByRole('dialog').locator('.channel-card')
  await expect.poll(() => found.count()).toBe(1)
  await found.tap()
  await expect.poll(() => page.getByLabel('店铺名称').inputValue()).toContain('七宝')
})

flow('an online shop is changed, and unbound only when that is meant', async ({ open, service }) => {
  const page = await open({ as: superAdmin, path: '/channel?tag=tiktok' })
  await card(page, '手工生日蛋糕').tap()
  await fill(page, '请输入店铺名称', '青禾抖音店')
  await tap(page, '店铺类型')
  await tap(page, '咖啡饮品')
  await tap(page, '关联门店')
  await tap(page, '自动分单')
  await tapButton(page, '保 存')
  await page.getByText('保存成功！').waitFor()
  await card(page, '青禾抖音店').getByText('分类：咖啡饮品').waitFor()

  // Answers the question and waits until it is gone, so that it can't cover the next tap.
  const unbind = async (answer: string) => {
    await tapButton(page, '删除')
    const question = page.getByRole('alertdialog').filter({ hasText: '确定解绑当前店铺?' })
    await question.getByText(answer, { exact: true }).tap()
    await question.waitFor({ state: 'detached' })
  }
  await card(page, '青禾抖音店').tap()
  await unbind('取消')
  // A function, because it is asked before and after the unbinding. Cancelling leaves the form
  // open, so the second attempt begins there without tapping the card again.
  const isBound = () => service.world.merchants[0]!.channels.some(({ tag }) => tag === 'tiktok')
  expect(isBound()).toBe(true)
  await unbind('确定')
  await page.getByText('解绑成功').waitFor()
  await page.getByText('暂无数据').waitFor()
  await tab(page, '抖音外卖').waitFor()
  expect(isBound()).toBe(false)
})

flow.for([
  ['eleme', '饿了么 (3)', '饿了么 (2)'],
  // This platform's page doesn't close by itself once the shop is unbound.
  ['swiftbuy', '维墨捷选 (2)', '维墨捷选 (1)'],
] as const)('a shop of %s is unbound on the platform', async ([tag, before, after], { open }) => {
  const page = await open({ as: superAdmin, path: `/channel?tag=${tag}` })
  const title = (text: string) => page.locator('.qvr-navbar').getByText(text).waitFor()
  // Goes from the list to the platform's own page, which is in an iframe, and gives the answer
  // there.
  const platform = async (answer: string) => {
    await card(page, '文三路店').tap()
    await tapButton(page, '删除')
    await tapButton(page, '确定')
    await page.frameLocator('iframe').getByText(answer).tap()
  }
  // A refusal must leave the count as it was, such as 饿了么 (3), and the same shop can then be tried
  // again.
  await platform('暂不同意')
  await title('未授权')
  await tapButton(page, '关闭')
  await tab(page, before).waitFor()

  await platform('确认解除')
  if (tag === 'eleme') await page.getByText('解绑成功').waitFor()
  else {
    await title('解绑成功')
    await tapButton(page, '关闭')
  }
  // The new count shows that the list was renewed, so the card can be counted without waiting.
  await tab(page, after).waitFor()
  expect(await card(page, '文三路店').count()).toBe(0)
})

flow('whoever did not wait for a shop to be unbound sees it go from the list', async ({ open, service }) => {
  const page = await open({ as: superAdmin, path: '/channel?tag=daojia' })
  await card(page, '丰潭路店').tap()
  // The delay leaves time to go back twice: the first time warns, the second leaves. The list
  // still counts the shop then, and must drop it when the answer comes.
  service.world.faults.push({ path: '/channel/delete/', delay: 1500 })
  await tapButton(page, '删除')
  await tapButton(page, '确定')
  await page.goBack()
  await page.getByText('正在提交，再按一次返回').waitFor()
  await page.goBack()
  await tab(page, '京东秒送 (1)').waitFor()
  await page.getByText('解绑成功').waitFor()
  await tab(page, '京东秒送').waitFor()
  await page.getByText('暂无数据').waitFor()
})

flow('orders are made with the online shops as they are now', async ({ open, service }) => {
  const page = await open({ as: superAdmin })
  // The app has started with the old name by now, so the order form must not rely on what was
  // loaded then.
  await page.locator('article').first().waitFor()
  await goTo(page, '/channel')
  await card(page, '文三路店').tap()
  await fill(page, '请输入店铺名称', '青禾旗舰店')
  await tapButton(page, '保 存')
  await card(page, '青禾旗舰店').waitFor()
  await goTo(page, '/order/form')
  await page.getByText('青禾旗舰店·维墨').waitFor()
  const shelf = page.locator('.shops-title')
  await tapButton(page, '选择商品')
  await shelf.getByText('青禾旗舰店·维墨').waitFor()

  // Another phone unbinds the shop.
  await page.goBack()
  // Takes away the first shop without telling the page, which has to load the shops again to offer
  // 武林店 instead.
  service.world.merchants[0]!.channels.shift()
  await tapButton(page, '选择商品')
  await tapButton(page, '重新加载')
  await shelf.getByText('武林店·维墨').waitFor()
})

flow('a shop that is bound on another phone is offered here, too', async ({ open, service }) => {
  const page = await open({ as: superAdmin, path: '/my' })
  // The page must be listening before the message is pushed, or it would be missed.
  await listens(page)
  const asked = page.waitForRequest((request) => request.postData()?.includes('_q=order_config') ?? false)
  service.world.merchants[0]!.push({ type: 'channel_bind_success' })
  await asked
})

flow('a platform without shops no longer narrows the order list', async ({ open, service }) => {
  // Done before the page opens with a stored filter for this platform. If the filter still
  // applied, orders from other sources would stay hidden.
  service.world.merchants[0]!.channels = service.world.merchants[0]!.channels.filter(
    ({ tag }) => tag !== 'tiktok',
  )
  const page = await open({ as: superAdmin, storage: { 'orderFilter-1001': { source: 'tiktok' } } })
  await page.locator('article').filter({ hasNotText: '抖音外卖' }).first().waitFor()
})
