/*
 * These flows sort goods into print zones, print plans and label printers, and check both the page
 * and the demo world behind it. Small helpers find rows, tabs and cards by a part of their text,
 * so the flows read as a user's steps. Many of them delay, fail or lose an answer on purpose,
 * because the risk lies in replies that arrive after the user has moved on. Such faults are pushed
 * before the tap that sends the request.
 */
import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { sortingOf } from '../demo/channelGoods'
import { printingOf } from '../demo/printers'
import { centre, comesToRest, drag, fill, tapButton, tapText as tap } from './finger'
import { flow, goTo, loseAnswer, superAdmin, type Service } from './harness'

/**
 * `hasText` matches a part of the text, so a name must be long enough to mean one row: "10寸" does
 * only after a search has narrowed the list.
 */
const row = (page: Page, name: string) => page.locator('.goods-row').filter({ hasText: name })
/**
 * The name matches in part as well, so "冷藏柜" finds the tab whatever number follows it.
 */
const tab = (page: Page, name: string) => page.getByRole('tab', { name })
const card = (page: Page, name: string) => page.locator('.item-card').filter({ hasText: name })
const says = (page: Page, text: string) => page.getByRole('alert').getByText(text).waitFor()
const choose = (page: Page, name: string) => page.getByRole('radio', { name }).tap()

async function chooseShop(page: Page, name: string) {
  await page.locator('.channel').tap()
  await page.locator('.channel-rows button').filter({ hasText: name }).first().tap()
}

/** Opens the search and waits until the former page, which shows the same goods, has slid out. */
async function openSearch(page: Page) {
  await tapButton(page, '搜索')
  await page.locator('.side-tabs').waitFor({ state: 'detached' })
}

/** How many goods a zone holds, by online shop. */
const inZone = ({ world }: Service, name: string) => {
  const { shops, zones } = sortingOf(world.merchants[0]!)
  const zone = zones.find((each) => each.name === name)!.id
  // Shops without goods in the zone are dropped below, so a result such as { 30202: 1 } also says
  // that no other shop has any.
  const filled = [...shops].map(([shop, goods]) => [shop, goods.filter((each) => each.zone === zone).length])
  return Object.fromEntries(filled.filter(([, count]) => count))
}

flow('goods move to another print zone, and their order is kept', async ({ open, service }) => {
  const page = await open({ as: superAdmin, path: '/goods/group' })
  // The number in a tab is its count of goods, which falls from 8 to 7 once one has moved.
  await tab(page, '冷藏柜 8').tap()
  await row(page, '黑森林生日蛋糕 8寸').tap()
  await tapButton(page, '已选 1 个商品，设置分区')
  await choose(page, '二楼仓库最里面靠窗的常温货架')
  await tap(page, '保存')
  await tab(page, '冷藏柜 7').waitFor()
  expect(await row(page, '黑森林生日蛋糕 8寸').count()).toBe(0)

  // A goods found by name moves to another zone, which the page behind the search then shows.
  await openSearch(page)
  await fill(page, '输入关键词', '小熊')
  await tapButton(page, '搜索')
  await expect.poll(() => page.locator('.goods-row').count()).toBe(2)
  await row(page, '10寸').tap()
  await tapButton(page, '已选 1 个商品，设置分区')
  await choose(page, '打包台')
  await tap(page, '保存')
  // Saving closes the search by itself, which brings back the page behind it.
  await page.getByPlaceholder('输入关键词').waitFor({ state: 'detached' })
  await row(page, '小熊数字蛋糕（可定制祝福语） 10寸双层').filter({ hasText: '分区：打包台' }).waitFor()

  await comesToRest(page)
  // The reply to the first drag comes late and must not undo the second drag.
  service.world.faults.push({ path: '/sortGoodsGroupSkus/', delay: 1500, times: 1 })
  // The locator is looked up again for each drag, since the row has moved after the first one.
  const grip = row(page, '草莓云朵奶油蛋糕 8寸').locator('.drag-handle')
  await drag(page, await centre(grip), { y: 65 }, { rests: true })
  // Each drag moves the row down one place, so it ends up third. Had the late reply put back the
  // first order, it would be second.
  await drag(page, await centre(grip), { y: 65 }, { rests: true })
  await says(page, '渠道商品排序成功')
  await page.getByRole('alert').first().waitFor({ state: 'detached' })
  // After a reload the order comes from the server, so it shows what was really saved.
  await page.reload()
  await tab(page, '冷藏柜').tap()
  const first = async () => (await page.locator('.goods-row p').allTextContents()).slice(0, 3)
  await expect.poll(first).toEqual(['草莓云朵奶油蛋糕 10寸双层', '芒果千层蛋糕 8寸', '草莓云朵奶油蛋糕 8寸'])
})

flow('goods are dragged on into the page that comes meanwhile', async ({ open, service }) => {
  const { shops, zones } = sortingOf(service.world.merchants[0]!)
  const { id } = zones.find(({ name }) => name === '冷藏柜')!
  // With all goods in one zone, its list is longer than the 20 that load first.
  for (const goods of [...shops.values()].flat()) goods.zone = id
  const page = await open({ as: superAdmin, path: '/goods/group' })
  await tab(page, '冷藏柜').tap()
  const names = page.locator('.goods-row p')
  const first = (await names.first().textContent())!
  await expect.poll(() => page.locator('.drag-handle').count()).toBe(20)
  const grip = await centre(page.locator('.drag-handle').first())
  const place = async () => (await names.allTextContents()).indexOf(first)
  // The finger stays near the lower edge until the row is past index 25. That place exists only
  // after the next goods have loaded during the drag.
  await drag(page, grip, { y: 740 - grip.y }, { until: async () => (await place()) > 25 })
  await says(page, '渠道商品排序成功')
  expect(await place()).toBeGreaterThan(20)
})

flow('goods ticked in one shop are never bound in another', async ({ open, service }) => {
  const page = await open({ as: superAdmin, path: '/goods/group' })
  await row(page, '芒果千层蛋糕 6寸').tap()
  // The delay keeps the new shop loading while the search is opened.
  service.world.faults.push({ path: '/plans/category/', delay: 800, times: 1 })
  await chooseShop(page, '武林店·饿了么')
  // A search that is opened while the new shop is still loading finds the new shop's goods.
  await openSearch(page)
  await row(page, '芒果千层蛋糕 6寸').tap()
  await tapButton(page, '已选 1 个商品，设置分区')
  await choose(page, '收银台旁')
  await tap(page, '保存')
  await page.getByPlaceholder('输入关键词').waitFor({ state: 'detached' })
  expect(inZone(service, '收银台旁')).toEqual({ 30202: 1 })

  // The former shop's goods are gone even if those of the next shop fail to load.
  await page.getByText('全选').tap()
  // This fault has no `times`, so loading keeps failing until the list of faults is emptied.
  service.world.faults.push({ path: '/plans/category/', status: 500 })
  await chooseShop(page, '滨江店·维墨')
  await page.getByRole('button', { name: '重新加载' }).waitFor()
  expect(await page.locator('.goods-row').count()).toBe(0)
  // The tick of "全选" must not outlive the change of shop either, so nothing is left to save.
  expect(await page.getByRole('button', { name: '已选 0 个商品，设置分区' }).isDisabled()).toBe(true)
  service.world.faults.length = 0
  await tapButton(page, '重新加载')
  await row(page, '芒果千层蛋糕 6寸').waitFor()
})

flow(
  'what a page was loading when it was left neither opens nor covers anything',
  async ({ open, service }) => {
    const page = await open({ as: superAdmin, path: '/my' })
    await page.getByRole('button', { name: '我的', exact: true }).waitFor()
    const mask = page.getByRole('status', { name: '加载中' })
    /** Leaves the page while it waits for `path`, and looks at what the answer does to the next one. */
    async function leave(path: string) {
      await mask.waitFor()
      // The wait for the answer begins before the page is left, or a quick answer could be missed.
      const answered = page.waitForResponse((response) => response.url().includes(path))
      await tapButton(page, '返回')
      await page.waitForURL(/my$/)
      await answered
      // A dialog or mask might appear shortly after the answer, so the check gives it half a
      // second.
      await page.waitForTimeout(500)
      expect([await mask.count(), await page.getByRole('dialog').count()]).toEqual([0, 0])
    }
    for (const [place, choice, path] of [
      ['/goods/group', '设置分区', '/getGoodsGroupMap/'],
      ['/goods/plan', '设置打印方案', '/printer/plan/'],
    ] as const) {
      await goTo(page, place)
      await row(page, '芒果千层蛋糕 6寸').tap()
      // 2.5 seconds leave time to go back before the answer arrives.
      service.world.faults.push({ path, delay: 2500, times: 1 })
      await tapButton(page, `已选 1 个商品，${choice}`)
      await leave(path)
    }
    // Here it is the page's own first load that is left, not a choice opened from it.
    service.world.faults.push({ path: '/plans/category/', delay: 2500, times: 1 })
    service.world.faults.push({ path: '/goodsRelate/', delay: 2500 })
    await goTo(page, '/goods/group')
    await leave('/plans/category/')
  },
)

flow('a print zone is deleted only after a question', async ({ open, service }) => {
  const page = await open({ as: superAdmin, path: '/goods/group' })
  await tapButton(page, '全部分组')
  await tap(page, '管理分区')
  // The names are read from the world at each call, so they show what was saved and not what the
  // page claims.
  const names = () => sortingOf(service.world.merchants[0]!).zones.map(({ name }) => name)
  // Without an answer the user is told to look at the zones before adding this one again.
  await tapButton(page, '添加分区')
  await fill(page, '输入分区名称', '水吧')
  await loseAnswer(page, '/goodsgroup/addGroup/')
  await tapButton(page, '保存')
  await page.getByText('请先核对分区列表').waitFor()
  await tapButton(page, '我知道了')
  await comesToRest(page)
  await page.goBack()
  // The form has to be closed before a card in the list behind it is tapped.
  await page.getByRole('dialog').first().waitFor({ state: 'detached' })
  await card(page, '打包台').tap()
  await fill(page, '输入分区名称', '取餐台')
  await tapButton(page, '保存')
  await page.getByRole('dialog').first().waitFor({ state: 'detached' })
  await card(page, '取餐台').tap()
  await tapButton(page, '删除')
  await tapButton(page, '取消')
  await page.getByRole('alertdialog').waitFor({ state: 'detached' })
  // "取消" has left the zone in place, so it is the later "确定" that deletes it.
  expect(names()).toContain('取餐台')
  await tapButton(page, '删除')
  await tapButton(page, '确定')
  await says(page, '删除分区成功')
  expect(await card(page, '取餐台').count()).toBe(0)
  // "水吧" is there exactly once although its answer was lost, and "打包台" is gone because it was
  // renamed before it was deleted.
  expect(names()).toEqual(['冷藏柜', '常温架', '二楼仓库最里面靠窗的常温货架', '收银台旁', '水吧'])
})

flow('a label printer keeps the goods that are not on show', async ({ open, service }) => {
  const [printer] = printingOf(service.world.merchants[0]!).labels
  // The links come as a list of objects keyed by shop. They are merged into one object that leads
  // from a shop to the ids of its goods.
  const linked = () => Object.fromEntries(printer!.goods!.goods!.flatMap((shop) => Object.entries(shop)))
  // The ids are noted before anything is saved, as the basis for what must remain.
  const drinks = linked()['30100']!
  const page = await open({ as: superAdmin, path: `/printer/label/goods?id=${printer!.id}&tplId=71` })
  await row(page, '芒果千层蛋糕 6寸').tap()
  await tapButton(page, '饮品')
  await page.getByText('已选 12 个商品').waitFor()
  // This one and the one found by the search below are already linked, so tapping them takes them
  // off.
  await row(page, '桂花拿铁 热').tap()
  await tapButton(page, '搜索')
  await fill(page, '输入关键词', '冷萃')
  await page.getByRole('button', { name: '搜索', exact: true }).last().tap()
  await page.getByRole('dialog').locator('.goods-row').first().tap()
  await page.getByRole('dialog').getByRole('button', { name: '返回' }).tap()

  await chooseShop(page, '武林店·饿了么')
  await row(page, '芒果千层蛋糕 8寸').tap()
  // The count covers the shop on show, but saving must also send the changes made in the former
  // shop.
  await tapButton(page, '已选 1 个商品，保存')
  await says(page, '修改关联商品成功')
  const { 30100: first, ...others } = linked()
  const left = drinks.filter((id) => !['730100039', '730100042'].includes(String(id)))
  // One id is added, two are removed, and the linked drinks that were never tapped stay. Sorting
  // makes the order of the ticks irrelevant.
  expect(first!.toSorted()).toEqual(['730100003', ...left])
  expect(others).toEqual({ 30202: ['730202004'] })
})

flow('a print plan takes goods; one that did not load is not saved as another', async ({ open, service }) => {
  const page = await open({ as: superAdmin, path: '/goods/plan' })
  await tapButton(page, '全部分组')
  await tap(page, '管理打印方案')
  await tapButton(page, '添加')
  await fill(page, '请输入方案名称', '冷饮窗口')
  await tap(page, '请选择关联打印机')
  await page.getByRole('option').first().tap()
  await page.getByRole('dialog').first().waitFor({ state: 'detached' })
  // Without an answer the user is told to look at the plans before adding this one again.
  await loseAnswer(page, '/printer/planSubmit/')
  await tapButton(page, '保存')
  await page.getByText('请先核对打印方案列表').waitFor()
  await tapButton(page, '我知道了')
  await comesToRest(page)
  await page.goBack()
  // The card shows that the plan was created although the page never got the answer.
  await card(page, '冷饮窗口').waitFor()

  service.world.faults.push({ path: '/printer/planInfo/', status: 500 })
  await card(page, '冷饮窗口').tap()
  await page.getByRole('button', { name: '重新加载' }).waitFor()
  // A plan that failed to load offers neither saving nor deleting, so an empty form cannot
  // overwrite it.
  expect(await page.getByText(/保存|删除/).count()).toBe(0)
  await page.goBack()
  await card(page, '冷饮窗口').waitFor()
  await page.goBack()

  await tab(page, '冷饮窗口').tap()
  await row(page, '海盐可颂 单只').tap()
  await tapButton(page, '已选 1 个商品，设置打印方案')
  await choose(page, '冷饮窗口')
  await tapButton(page, '保存')
  // The tab now counts one item, and the row names its plan, so both views have followed the
  // change.
  await tab(page, '冷饮窗口 1').waitFor()
  await row(page, '海盐可颂 单只').filter({ hasText: '打印方案：冷饮窗口' }).waitFor()
})
