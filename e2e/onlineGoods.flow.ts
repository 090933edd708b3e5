/*
 * Exercises the list of goods that a shop sells online: loading in pages, changing shops,
 * searching, taking goods off the shelf, deleting them and replacing pictures. Many flows slow
 * down or refuse replies of the demo service, so that answers arrive after the user has moved on.
 * Results are read twice, from the cards on the page and from the service's own products, which
 * `goodsOf` returns as a live array that the flows also edit.
 */
import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { catalogueOf, productsOf } from '../demo/goods'
import { centre, fill, pause, tapAgain, tapButton } from './finger'
import { flow, lookAtOrder, superAdmin, type Service } from './harness'

/**
 * The text is matched as a part: "0号蛋糕" also finds "10号蛋糕", which is why many callers take the
 * first match, and "号蛋糕" finds all generated goods at once.
 */
const card = (page: Page, name: string) => page.locator('.goods-card').filter({ hasText: name })
const says = (page: Page, text: string) => page.getByRole('alert').getByText(text).waitFor()
const footButton = (page: Page, name: string) =>
  page.locator('.tick-bar').getByRole('button', { name, exact: true })

const FIRST_SHOP = 30100
const goodsOf = ({ world }: Service, shop = FIRST_SHOP) => productsOf(world.merchants[0]!, shop)

/** Adds more goods than one reply holds, in a category that is listed first. */
function fillShop(service: Service, count: number) {
  const goods = goodsOf(service)
  // Copies of the first product with their own id, source and name, numbered from 0. They are put
  // in front of the shop's goods in the same order, so index 1 is "1号蛋糕".
  const more = Array.from({ length: count }, (_, at) => ({
    ...goods[0]!,
    id: 9_000_000 + at,
    source_id: `s${at}`,
    name: `${at}号蛋糕`,
    category: ['每日新品'],
  }))
  goods.unshift(...more)
  catalogueOf(service.world.merchants[0]!).categories.unshift({ id: 999, name: '每日新品', child: [] })
}

async function chooseShop(page: Page, name: string) {
  await page.locator('.shops-title').tap()
  await page.locator('.drop-list').getByRole('button', { name, exact: true }).first().tap()
}

flow(
  'a shop changed while its goods are coming shows and changes its own goods only',
  async ({ open, service }) => {
    fillShop(service, 900)
    const page = await open({ as: superAdmin, path: '/goods/onlineGoods' })
    await card(page, '0号蛋糕').first().waitFor()
    // Choosing the same shop once more loads its goods again.
    goodsOf(service)[1]!.name = '刚上新的慕斯'
    await chooseShop(page, '文三路店·维墨')
    await card(page, '刚上新的慕斯').waitFor()
    await pause(page)

    // Page 3 completes the 900 goods, and its reply is awaited before everything is selected. The
    // wait is set up before the tap, or a quick reply could be missed.
    const isLast = page.waitForResponse((reply) => !!reply.request().postData()?.includes('page=3'))
    await tapButton(page, '每日新品')
    await isLast
    await pause(page)
    await page.getByRole('checkbox', { name: /选择全部/ }).tap()
    await page.getByText('已选900商品').waitFor()

    // The second page of the category's goods comes late.
    await tapButton(page, '生日蛋糕')
    await card(page, '草莓云朵奶油蛋糕').waitFor()
    // Both delayed replies take a second. The first page of the category is waited for, and the
    // shop is changed while the next one is still on its way.
    service.world.faults.push({ path: '/product/list/', delay: 1000, times: 2 })
    await tapButton(page, '每日新品')
    await card(page, '0号蛋糕').first().waitFor()
    await chooseShop(page, '武林店·维墨')
    await card(page, '0号蛋糕').first().waitFor({ state: 'detached' })
    await page.locator('.goods-card').first().waitFor()
    // Longer than the delay of 1000 ms, so the late page of the former shop has arrived by now and
    // would show if it were let in.
    await page.waitForTimeout(1300)
    expect(await card(page, '号蛋糕').count()).toBe(0)

    // If the next shop's categories fail to load, no goods of the former shop can be changed.
    service.world.faults.push({ path: '/product/category/', status: 500, times: 1 })
    await chooseShop(page, '文三路店·饿了么')
    await page.getByRole('button', { name: '重新加载' }).waitFor()
    expect(await page.locator('.goods-card').count()).toBe(0)
    await page.getByRole('alert').waitFor({ state: 'hidden' })
    // With no goods on the page, the answer that at least one must be selected shows that no
    // selection of the former shop is left.
    await footButton(page, '下架').tap()
    await says(page, '至少选择一个商品')
    await tapButton(page, '重新加载')
    await page.locator('.goods-card').first().waitFor()

    // For a shop without goods, "刷新" asks again whether there are any.
    const products = goodsOf(service, service.world.merchants[0]!.channels[1]!.id)
    // Empties the live array in place and keeps its products, which are put back below while the
    // page shows the empty shop.
    const all = products.splice(0)
    await pause(page)
    await chooseShop(page, '武林店·维墨')
    await page.getByText('暂无商品，请先添加').waitFor()
    products.push(...all)
    await footButton(page, '刷新').tap()
    await page.locator('.goods-card').first().waitFor()
  },
)

flow('goods are taken off the shelf by search', async ({ open, service }) => {
  const page = await open({ as: superAdmin, path: '/goods/onlineGoods' })
  await card(page, '草莓云朵奶油蛋糕').waitFor()
  await tapButton(page, '搜索')
  await page.getByText('请输入商品名称进行搜索').waitFor()
  await fill(page, '搜索商品名称/编码', '草莓云朵奶油蛋糕')
  // The button that opened the search has the same name, so the last one is tapped.
  await page.getByRole('button', { name: '搜索', exact: true }).last().tap()
  const found = card(page, '草莓云朵奶油蛋糕').last()
  await found.getByRole('button', { name: '下架' }).tap()
  await tapButton(page, '确定')
  await says(page, '下架成功')
  await found.getByText('已下架').waitFor()
  await found.getByRole('button', { name: '上架' }).waitFor()
  // Despite its name this returns the number of the sale status, where 0 is off the shelf. Without
  // an argument it looks in the first shop. The pair [0, 1] means that the other shop still sells
  // the product.
  const isOff = (shop?: number) =>
    goodsOf(service, shop).find(({ name }) => name === '草莓云朵奶油蛋糕')!.sale_status
  expect([isOff(), isOff(30101)]).toEqual([0, 1])

  // The list beneath was loaded before the change and has to show it too once the search is
  // closed.
  await page.goBack()
  await page.getByPlaceholder('搜索商品名称/编码').waitFor({ state: 'detached' })
  await card(page, '草莓云朵奶油蛋糕').getByText('已下架').waitFor()
})

flow('what was found goes on coming while one of the goods is open', async ({ open, service }) => {
  fillShop(service, 900)
  const page = await open({ as: superAdmin, path: '/goods/onlineGoods' })
  await card(page, '0号蛋糕').first().waitFor()
  await tapButton(page, '搜索')
  await fill(page, '搜索商品名称/编码', '号蛋糕')
  const isLast = page.waitForResponse((reply) => /page=3/.test(reply.request().postData() ?? ''))
  // Each of the three pages is held back for 900 ms, so the editor is opened long before the last
  // one. The reply to page 3 shows that leaving the results does not stop the loading.
  service.world.faults.push({ path: '/product/list/', delay: 900, times: 3 })
  await page.getByRole('button', { name: '搜索', exact: true }).last().tap()
  await card(page, '0号蛋糕').last().getByRole('button', { name: '编辑' }).tap()
  await page.getByRole('heading', { name: '编辑商品' }).waitFor()
  await isLast
})

flow(
  'several goods leave the shelf at once, and the platform only after a question',
  async ({ open, service }) => {
    const page = await open({ as: superAdmin, path: '/goods/onlineGoods' })
    const names = ['小熊数字蛋糕（可定制祝福语）', '草莓云朵奶油蛋糕']
    // Reads the service and not the page. A product that is no longer there counts as "gone",
    // which tells deletion from a status of 0.
    const states = () =>
      names.map((name) => goodsOf(service).find((each) => each.name === name)?.sale_status ?? 'gone')
    const tick = async () => {
      for (const name of names) await page.getByRole('checkbox', { name: `选择${name}`, exact: true }).tap()
    }
    await tick()
    await footButton(page, '下架').tap()
    await says(page, '下架成功')
    await page.getByText('已选0商品').waitFor()
    expect(states()).toEqual([0, 0])

    await pause(page)
    // The selection was emptied by the successful change, so the goods have to be ticked again.
    await tick()
    await footButton(page, '删除').tap()
    await tapButton(page, '取消')
    await page.getByRole('alertdialog').waitFor({ state: 'detached' })
    expect(states()).toEqual([0, 0])
    await footButton(page, '删除').tap()
    await tapButton(page, '确定')
    await says(page, '删除成功')
    expect(states()).toEqual(['gone', 'gone'])
    await card(page, names[0]!).waitFor({ state: 'detached' })
  },
)

flow('a refused picture shows the old one again', async ({ open }) => {
  // This account lacks the right to change pictures, and the refusal comes from the service after
  // the file has been chosen.
  const page = await open({ as: { username: 'dianyuan', password: 'demo123' }, path: '/goods/onlineGoods' })
  const picture = card(page, '草莓云朵奶油蛋糕').locator('.goods-picture img')
  const before = await picture.getAttribute('src')
  // A screenshot serves as a real PNG, so no picture file is needed beside the tests.
  const file = { name: 'new.png', mimeType: 'image/png', buffer: await page.screenshot() }
  await card(page, '草莓云朵奶油蛋糕').locator('input[type=file]').setInputFiles(file)
  await says(page, '总部未开放该权限')
  expect(await picture.getAttribute('src')).toBe(before)
})

flow(
  'hasty taps change each goods once, also on a slow line and by who goes on',
  async ({ open, service }) => {
    const page = await open({ as: superAdmin, path: '/goods/onlineGoods' })
    const names = ['小熊数字蛋糕（可定制祝福语）', '草莓云朵奶油蛋糕', '草莓云朵蛋糕']
    const [first, second, third] = names.map((name) => goodsOf(service).find((each) => each.name === name)!)
    const button = (name: string) => card(page, name).getByRole('button', { name: '下架' })
    await button(names[0]!).waitFor()
    await pause(page)
    // The point is measured once and tapped four times, 110 ms apart. After the change the card
    // offers 上架 instead, and a late tap that counted would put the product back on sale.
    await tapAgain(page, await centre(button(names[0]!)), { times: 4, gap: 110 })
    await card(page, names[0]!).getByText('已下架').waitFor()
    expect(first!.sale_status).toBe(0)

    service.world.faults.push({ path: '/product/status/', delay: 900, times: 2 })
    await button(names[1]!).tap()
    await button(names[2]!).tap()
    // Leaves the category while both changes are still held back. They have to be completed all
    // the same.
    await tapButton(page, '饮品')
    await says(page, '下架成功')
    await expect.poll(() => [second!.sale_status, third!.sale_status]).toEqual([0, 0])

    const own = page.locator('.goods-card').first()
    const name = await own.locator('h2').innerText()
    // Looks the product up by name on each call, so the comparison below sees the picture the
    // service holds at that moment.
    const shown = () => goodsOf(service).find((each) => each.name === name)!.thumb
    const before = shown()
    service.world.faults.push({ path: '/upload/image/', delay: 2000, times: 1 })
    const file = { name: 'new.png', mimeType: 'image/png', buffer: await page.screenshot() }
    await own.locator('input[type=file]').setInputFiles(file)
    // The upload takes two seconds and the page is left meanwhile. The product must still get its
    // new picture.
    await lookAtOrder(page, service)
    await expect.poll(shown).not.toBe(before)
  },
)
