/*
 * Picks goods for an order through a stack of popups: the picker, its search, the choice of shop
 * and the form for a typed-in goods. openPicker brings a page to that point, and the helpers then
 * act on the topmost popup, since the ones below stay in the document. The flows check that picks
 * from different places add up, that leaving asks before it discards them, and that a failed
 * search can be repeated. The order form counts as reached when no popup is left.
 */
import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { fill, tapButton, tapText } from './finger'
import { flow, goTo, superAdmin, type OpenOptions } from './harness'

/** The topmost popup. */
const top = (page: Page) => page.locator('.popup:not(.popup-leave-active)').last()
/**
 * Limited to the topmost popup, because a popup beneath can hold a card with the same name.
 */
const goods = (page: Page, name: string) => top(page).locator('.goods-card').filter({ hasText: name }).first()
const add = (page: Page, name: string) => goods(page, name).getByLabel('增加').first().tap()
const says = (page: Page, text: string) => page.getByText(text, { exact: true }).waitFor()
const lines = (page: Page) => page.locator('.goods-row .name').allTextContents()
const isForm = (page: Page) => page.locator('.popup').first().waitFor({ state: 'detached' })

/** Opens the choice of goods after the order list, so that the back key has a page to return to. */
async function openPicker(open: (options: OpenOptions) => Promise<Page>) {
  const page = await open({ as: superAdmin })
  await page.locator('article').first().waitFor()
  await goTo(page, '/order/form')
  await page.getByRole('button', { name: '选择商品' }).tap()
  await goods(page, '草莓云朵奶油蛋糕').waitFor()
  return page
}

/**
 * The title changes once the shop has been taken over; without this wait, the next tap could still
 * hit the goods of the previous shop.
 */
async function chooseSource(page: Page, name: string) {
  await page.locator('.shops-title').tap()
  await tapButton(page, name)
  await page.locator('.shops-title', { hasText: name }).waitFor()
}

flow('goods of several shops, found and typed-in ones make one order', async ({ open }) => {
  const page = await openPicker(open)
  await add(page, '芒果千层蛋糕')
  await chooseSource(page, '文三路店·饿了么')
  await tapButton(page, '饮品')
  await add(page, '桂花拿铁')

  await tapButton(page, '搜索商品名称')
  await fill(page, '搜索商品名称', '可颂')
  await add(page, '海盐可颂')
  // Leaving the search with the phone's back key keeps the chosen goods, too.
  await page.goBack()
  // One goods came from the first shop, one from 文三路店·饿了么 and one from the search, so the total
  // spans all three.
  await says(page, '已选 3 个商品，共 172.00 元')

  await tapButton(page, '添加新品')
  await fill(page, '请输入商品名称', '手写贺卡')
  await fill(page, '请输入商品价格', '19.99')
  await tapButton(page, '保存')
  await says(page, '请上传商品图片')
  await top(page).getByLabel('添加图片').tap()
  // The wait is set up before the tap that opens the chooser, or its event could be missed.
  const chooser = page.waitForEvent('filechooser')
  await tapText(page, '从手机相册选择')
  // A screenshot serves as a genuine PNG, so no picture has to be kept beside the tests.
  const buffer = await page.screenshot()
  await (await chooser).setFiles({ name: 'card.png', mimeType: 'image/png', buffer })
  await top(page).getByLabel('查看图片 1').waitFor()
  await tapButton(page, '保存')
  await isForm(page)
  expect(await lines(page)).toEqual(['芒果千层蛋糕 6寸', '桂花拿铁 热', '海盐可颂 单只', '手写贺卡'])

  await tapText(page, '手写贺卡')
  await fill(page, '请输入商品名称', '打印贺卡')
  // The name was changed but not saved, so the step back raises a question. Cancelling it must
  // leave 打印贺卡 in the field for the save that follows.
  await page.goBack()
  await says(page, '修改未保存，确定要离开吗？')
  await tapButton(page, '取消')
  await tapButton(page, '保存')
  await isForm(page)
  expect((await lines(page)).at(-1)).toBe('打印贺卡')
  await page.locator('.goods-row', { hasText: '19.99元' }).waitFor()
})

flow('picks are not lost without a question, whichever way the picker is left', async ({ open }) => {
  const page = await openPicker(open)
  await add(page, '芒果千层蛋糕')
  // The phone's back key and the icon must ask the same question. Cancelling keeps the pick, so
  // the second round starts from the same state.
  for (const leave of [() => page.goBack(), () => top(page).getByLabel('返回').tap()]) {
    await leave()
    await says(page, '您已选择商品，确定返回吗？')
    await tapButton(page, '取消')
    await page.getByRole('alertdialog').waitFor({ state: 'detached' })
  }
  await page.locator('.shops-title').tap()
  // With the choice of shops open, the back key closes just that; the picker stays, as the next
  // tap in it shows.
  await page.goBack()
  await goods(page, '芒果千层蛋糕').getByLabel('减少').tap()
  // The one pick is gone, so this step leaves without a question.
  await page.goBack()
  await isForm(page)
  expect(await lines(page)).toEqual([])
})

flow('a search that gets no answer says so, and can be tried again', async ({ open }) => {
  const page = await openPicker(open)
  await tapButton(page, '搜索商品名称')
  await fill(page, '搜索商品名称', '没有的蛋糕')
  await says(page, '暂无数据')
  // An aborted request must read differently from an empty result, which was 暂无数据 above. The route
  // is removed before the retry, which would otherwise fail again.
  await page.route('**/product/search/', (route) => route.abort())
  await fill(page, '搜索商品名称', '芒果')
  await says(page, '加载失败')
  await page.unroute('**/product/search/')
  await tapButton(page, '重新加载')
  await goods(page, '芒果千层蛋糕').waitFor()
})
