/*
 * Drives the goods and balance pages in a browser as a finger would, and checks both what they
 * show and what the demo service then holds. A flow opens one or more pages under an account,
 * works on goods cards through the helpers at the top, waits for the page's message, and often
 * reads the catalogue in `service.world` afterwards. The pages of a flow and the test share that
 * world, so a change made straight in it looks to a page like another user's. Entries in
 * `world.faults` delay, refuse or lose a path's answers and have to be pushed before the step that
 * sends the request.
 */
import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { catalogueOf, lockGoods, priceIn } from '../demo/goods'
import { everyOrder } from '../demo/orders'
import { seconds, stamp } from '../demo/time'
import { centre, fill, pause, tapButton } from './finger'
import { flow, goTo, lookAtOrder, loseAnswer, routerOf, superAdmin, type Service } from './harness'

/**
 * The accounts differ in what they may do. A price from `store` waits until the head office passes
 * it, `clerk` can neither begin goods nor open the shops' earnings, and the goods of `florist`
 * belong to the second merchant, hence the 1 given to `goodsNamed` in that flow.
 */
const store = { username: 'dianzhang', password: 'demo123' }
const clerk = { username: 'dianyuan', password: 'demo123' }
const florist = { username: 'demo2', password: 'demo123' }

/**
 * `hasText` looks for a part of the card's text, so "海盐可颂" also finds "海盐可颂（今晚特惠）". If several
 * cards match, the first on the page is taken.
 */
const card = (page: Page, name: string) => page.locator('.goods-card').filter({ hasText: name }).first()
/**
 * The exact name keeps a short label from matching a longer one. This doesn't wait for sliding
 * pages as `tapButton` does, so callers pause first if something has just appeared.
 */
const act = (page: Page, name: string, button: string) =>
  card(page, name).getByRole('button', { name: button, exact: true }).tap()

/**
 * Compares the whole name, unlike `card`, and searches the catalogue anew at each call. The `!`
 * only quiets the compiler: goods that are gone give undefined, and the flows that merge or delete
 * rely on that.
 */
const goodsNamed = ({ world }: Service, name: string, merchant = 0) =>
  catalogueOf(world.merchants[merchant]!).goods.find((goods) => goods.name === name)!

/** What a goods costs in the online shops that sell it. */
const shopPrices = (service: Service, name: string) => {
  // Gives one price per shop that sells the goods. The flows put the result in a Set, which
  // shrinks to one entry if the shops agree; goods without shops would give an empty set and fail
  // the comparison.
  const merchant = service.world.merchants[0]!
  const goods = goodsNamed(service, name)
  return [...goods.shops].map((shop) => priceIn(merchant, goods, shop))
}

/**
 * Needs "改价" to be within reach on the card. On a store's card it lies behind "更多", which has to
 * be tapped first.
 */
async function changePrice(page: Page, name: string, price: string) {
  await act(page, name, '改价')
  // Goods with several SKUs have several fields, and this changes the first alone: with 21, the
  // prices of "桂花拿铁" become 21, 19, 19.
  const field = page.locator('.price-change input').first()
  await field.fill(price)
  // The sheet has just opened under the finger, and "确定" would ignore a tap that comes too soon.
  await pause(page)
  await tapButton(page, '确定')
}

async function search(page: Page, keyword: string) {
  await fill(page, '搜索商品名称/编码', keyword)
  // The former page, whose search button has the same name, may still be sliding out.
  await page.getByRole('button', { name: '搜索', exact: true }).last().tap()
}

flow(
  "a price holds in all online shops at once, a store's once the head office has passed it",
  async ({ open, service }) => {
    const office = await open({ as: superAdmin, path: '/goods/list' })
    // Holds back the list's next two answers by 600 ms, so that a price seen right after the
    // message hardly comes from a list that was read again.
    service.world.faults.push({ path: '/goods/list/', delay: 600, times: 2 })
    await changePrice(office, '海盐可颂', '21.50')
    await office.getByText('改价提交成功').waitFor()
    // Reads the card once, without waiting, because the new price has to be there together with
    // the message. A retrying check would also pass if the price came later with the list.
    expect(await card(office, '海盐可颂').innerText()).toContain('21.50')
    await expect.poll(() => new Set(shopPrices(service, '海盐可颂'))).toEqual(new Set(['21.50']))
    await card(office, '海盐可颂').getByText('21.50').waitFor()

    const phone = await open({ as: store, path: '/goods/list' })
    const more = card(phone, '海盐可颂').getByRole('button', { name: '更多' })
    const { x } = await centre(more)
    await more.tap()
    // The buttons that "更多" opens appear beside the finger, not under it.
    expect((await centre(more)).x).toBe(x)
    await pause(phone)
    await changePrice(phone, '海盐可颂', '23')
    await phone.getByText('改价提交成功').waitFor()
    // The store was told that its price is submitted, yet the shops still sell at the head
    // office's 21.50.
    expect(new Set(shopPrices(service, '海盐可颂'))).toEqual(new Set(['21.50']))
    // While its new price is being reviewed, the goods can't be edited.
    await pause(phone)
    await card(phone, '海盐可颂').getByRole('heading').tap()
    await phone.getByText('不可编辑').waitFor()

    await office.locator('.tools').getByText('门店管理').tap()
    const quote = office.locator('.quote-card').filter({ hasText: '海盐可颂' })
    await quote.getByRole('button', { name: '通过' }).tap()
    await office.getByText('操作成功').waitFor()
    // The quote leaves the list once it is passed. The shops then have the store's price, which
    // was typed as 23 and is kept with two decimals as 23.00.
    await quote.waitFor({ state: 'detached' })
    expect(new Set(shopPrices(service, '海盐可颂'))).toEqual(new Set(['23.00']))
  },
)

flow('a locked goods keeps its price, and the sheet what was typed', async ({ open, service }) => {
  const page = await open({ as: store, path: '/goods/list' })
  await act(page, '海盐可颂', '更多')
  await pause(page)
  await act(page, '海盐可颂', '改价')
  const field = page.locator('.price-change input').first()
  await field.fill('99')
  // Locks the goods while the sheet is already open, so the page can't know of it and the refusal
  // has to come from the service. Before the sheet opened, the lock might have shown on the card.
  lockGoods(service.world.merchants[0]!, '2002', goodsNamed(service, '海盐可颂'))
  await pause(page)
  await tapButton(page, '确定')
  await page.getByText('已被总部锁定').waitFor()
  // The refused sheet stays open with its 99, while the shops keep the 15.00 they had.
  expect(await field.inputValue()).toBe('99')
  expect(new Set(shopPrices(service, '海盐可颂'))).toEqual(new Set(['15.00']))
})

flow(
  'a chart comes however late after a tap behind "更多", but not over another page',
  async ({ open, service }) => {
    const page = await open({ as: store, path: '/my' })
    // Starting at "/my" gives the list a page to go back to, which the second half of the flow
    // needs.
    await page.getByRole('button', { name: '我的', exact: true }).waitFor()
    await goTo(page, '/goods/list')
    const chart = page.getByRole('dialog')
    async function ask() {
      await act(page, '海盐可颂', '更多')
      await pause(page)
      // Pushed right before the tap that asks for the chart, and good for one answer, so each call
      // of `ask` gets its own delay of 1.5 seconds.
      service.world.faults.push({ path: '/goods/detail/', delay: 1500, times: 1 })
      await act(page, '海盐可颂', '价格趋势')
    }
    await ask()
    await chart.getByText('价格趋势').waitFor()
    await tapButton(page, '关闭')
    await chart.waitFor({ state: 'detached' })
    await pause(page)

    // A response is noticed only from this call on, so the promise is made before the tap and
    // awaited after the page has been left.
    const answered = page.waitForResponse(/goods\/detail/)
    await ask()
    await tapButton(page, '返回')
    await page.waitForURL(/my$/)
    await answered
    // `count()` doesn't wait. The pause gives a chart that wrongly opens after the late answer the
    // time to appear, without which the zero would prove little.
    await pause(page)
    expect(await chart.count()).toBe(0)
  },
)

flow('who changes one price takes back none that a colleague has changed', async ({ open, service }) => {
  // One number per SKU, in the catalogue's order, so that the checks below show which of the
  // prices moved.
  const prices = () => goodsNamed(service, '桂花拿铁').skus.map(({ price }) => Number(price))
  const page = await open({ as: superAdmin, path: '/goods/list' })
  await act(page, '桂花拿铁', '改价')
  // This sheet was opened before the colleague's change and still holds the old first price. Only
  // its second field is touched.
  await page.getByLabel('改价后').nth(1).fill('23')
  const colleague = await open({ as: superAdmin, path: '/goods/list' })
  await changePrice(colleague, '桂花拿铁', '21')
  await colleague.getByText('改价提交成功').waitFor()

  // Confirming reads the goods' detail again, and here that fails once. Nothing may be saved then:
  // the prices stay at 21, 19, 19, with the colleague's 21 in place.
  service.world.faults.push({ path: '/goods/detail/', errno: 5, times: 1 })
  await tapButton(page, '确定')
  await page.getByText('服务繁忙').waitFor()
  expect(prices()).toEqual([21, 19, 19])
  await pause(page)
  await tapButton(page, '确定')
  await page.getByText('改价提交成功').waitFor()
  // The second try sends the 23 and leaves the rest as the service has it. Had the sheet sent its
  // own old values, the first price would have lost the 21.
  expect(prices()).toEqual([21, 23, 19])
})

flow('goods are found, taken off the shelf and merged with their like', async ({ open, service }) => {
  const page = await open({ as: florist, path: '/goods/search' })
  await search(page, '百合')
  await act(page, '香水百合 6枝', '下架')
  await pause(page)
  await tapButton(page, '确定')
  await card(page, '香水百合 6枝').getByText('已下架').waitFor()
  // A `sale_status` of 0 is off the shelf, 1 is on it.
  expect(goodsNamed(service, '香水百合 6枝', 1).sale_status).toBe(0)

  await search(page, '郁金香花束 20枝')
  // The first name is contained in the second, so `card` could match both and takes the one that
  // stands first. The checkbox is found by the longer name, which fits one goods.
  const [main, like] = ['白郁金香花束 20枝', '白郁金香花束 20枝（外卖专享）']
  await act(page, main!, '合并')
  await page.getByRole('checkbox', { name: `选择${like}` }).tap()
  await tapButton(page, '确认')
  await pause(page)
  await tapButton(page, '确定')
  await page.getByText('合并相似商品成功').waitFor()
  // The goods that was ticked is gone from the catalogue, and its SKU now stands beside that of
  // the goods it was merged into, which makes two.
  expect(goodsNamed(service, like!, 1)).toBeUndefined()
  expect(goodsNamed(service, main!, 1).skus).toHaveLength(2)
  // The search still shows its results.
  await page.waitForURL(/goods\/search/)
  await card(page, main!).waitFor()
})

flow('a search that the user comes back to shows what was saved since', async ({ open }) => {
  const page = await open({ as: superAdmin, path: '/goods/search' })
  await search(page, '可颂')
  await card(page, '海盐可颂').getByRole('heading').tap()
  const name = page.getByPlaceholder('建议综合平台的规范输入商品名称')
  // The form gets its values after it has opened. Filling in the new name before that could see it
  // overwritten by the loaded one.
  await expect.poll(() => name.inputValue()).toBe('海盐可颂')
  await name.fill('海盐可颂（今晚特惠）')
  await pause(page)
  await tapButton(page, '保存')
  await page.waitForURL(/goods\/list/)
  await page.goBack()
  // Waits for the whole new name, as the old one would also match a card that was read before the
  // change.
  await card(page, '海盐可颂（今晚特惠）').waitFor()
})

flow('many goods are changed at once, and none of another tab', async ({ open, service }) => {
  const page = await open({ as: superAdmin, path: '/goods/list/multi' })
  await card(page, '海盐可颂').waitFor()
  // Nothing is ticked yet, so the page answers with a hint instead of asking for confirmation.
  await tapButton(page, '删除')
  await page.getByText('至少选择一个商品').waitFor()
  for (const name of ['海盐可颂', '桂花拿铁']) await page.getByRole('checkbox', { name: `选择${name}` }).tap()
  await tapButton(page, '下架')
  await pause(page)
  await tapButton(page, '确定')
  await page.getByText('下架成功').waitFor()
  // The third goods was not ticked and serves as the control: it has to stay on the shelf.
  const off = ['海盐可颂', '桂花拿铁', '蒜香法棍'].map((name) => goodsNamed(service, name).sale_status)
  expect(off).toEqual([0, 0, 1])

  // If the next tab's goods fail to load, "选择全部" ticks none of the former tab's goods.
  service.world.faults.push({ path: '/goods/list/', lost: true, times: 1 })
  await page.getByRole('tab', { name: /已下架/ }).tap()
  await page.getByText('网络开小差').waitFor()
  await page.getByText('选择全部').tap()
  await page.getByText('暂无可选商品').waitFor()
})

flow('a store without rights can begin no goods, and opens no page of the head office', async ({ open }) => {
  const page = await open({ as: clerk, path: '/goods/list' })
  // `count()` answers at once, so the page has to be loaded first. On an empty page the missing
  // "门店管理" would mean nothing.
  await card(page, '海盐可颂').waitFor()
  expect(await page.locator('.tools').getByText('门店管理').count()).toBe(0)
  await tapButton(page, '新建商品')
  await page.getByText('该门店不能创建商品').waitFor()
  const quotes = await open({ as: clerk, path: '/goods/storeGoods' })
  await quotes.getByText('暂无权限').waitFor()
  // The page with the shops' earnings is closed, too: this account may not see amounts.
  await pause(page)
  await page.locator('.tools').getByText('商户对账').tap()
  await page.getByText('暂无权限').waitFor()
})

flow('rights that were lost on the way are asked for again', async ({ open, service }) => {
  // Pushed before the page opens, because the rights are asked for while it loads. With `times: 1`
  // the next request gets through, and the button has to lead to one.
  service.world.faults.push({ path: '/quote/power/', lost: true, times: 1 })
  const page = await open({ as: superAdmin, path: '/goods/list' })
  await card(page, '海盐可颂').waitFor()
  await pause(page)
  await tapButton(page, '新建商品')
  await page.getByRole('dialog').getByText('新建商品').waitFor()
})

flow("a period's total never stands under another", async ({ open, service }) => {
  const page = await open({ as: superAdmin, path: '/balance?type=0' })
  const price = page.locator('.bill-total .price')
  // Until the total has arrived, the element may hold nothing but "¥". The filter makes
  // `textContent` wait for a digit.
  const all = await price.filter({ hasText: /\d/ }).textContent()
  service.world.faults.push({ path: '/order/list/', lost: true, times: 1 })
  await tapButton(page, '近7天')
  await page.getByText('网络开小差').waitFor()
  // With the answer for seven days lost, the sign stands alone: the total of the former period
  // must not remain under the new one.
  expect(await price.textContent()).toBe('¥')
  await tapButton(page, '全部')
  await expect.poll(() => price.textContent()).toBe(all)
})

flow('bills add up to their total, also if a day is settled meanwhile', async ({ open, service }) => {
  // The date of three days ago, which is the first ten characters of the stamp. Orders are matched
  // to the day by the same beginning.
  const day = stamp(seconds() - 3 * 24 * 3600).slice(0, 10)
  const orders = everyOrder(service.world.merchants[0]!).filter(
    ({ ctime, status }) => status === 'done' && stamp(ctime).startsWith(day),
  )
  // Makes the day's finished orders unfinished before the page opens, so the bills that are read
  // first don't count them.
  for (const order of orders) order.status = 'delivery'
  const page = await open({ as: superAdmin, path: '/balance?type=1' })
  await page.locator('.bill').first().waitFor()
  // Set up after the first bills are drawn. The page's next request for orders then finishes the
  // day's orders before it reaches the service, so the later part of the list is read from changed
  // data.
  await page.route('**/order/list/', (route) => {
    for (const order of orders) order.status = 'done'
    return route.continue()
  })
  const list = page.locator('.steady-rows')
  const scroll = () => list.evaluate((box) => box.scrollBy(0, 1000))
  // Scrolls at each try, since a further part of the list is loaded when its end comes near, until
  // the closing line appears.
  await expect.poll(() => scroll().then(() => list.getByText('没有更多了').count())).toBe(1)
  // High enough for all bills to be drawn.
  await page.setViewportSize({ width: 390, height: 5000 })
  const read = async () => {
    const bills = await page.locator('.bill').allTextContents()
    // Takes the amount after the plus sign and adds in whole fen, as 12.30 becomes 1230, so that
    // fractions can't drift apart over many bills. A bill without a plus makes the sum NaN, which
    // equals no amount.
    const sum = bills.reduce((fen, text) => fen + Math.round(Number(text.split('+')[1]) * 100), 0)
    const total = await page.locator('.bill-total .price').textContent()
    // The first bill has to be that of the day settled meanwhile, which shows that the list was
    // brought up to date and not merely added up.
    return { first: bills[0]?.includes(day), isSum: total === `¥${(sum / 100).toFixed(2)}` }
  }
  await expect.poll(read).toEqual({ first: true, isSum: true })
})

flow('who works down the catalogue keeps the place', async ({ open, service }) => {
  const page = await open({ as: superAdmin, path: '/goods/list' })
  // The 31st goods, which is looked for once the second page of the list has been asked for.
  const { name } = catalogueOf(service.world.merchants[0]!).goods[30]!
  const asked: string[] = []
  page.on('request', (request) => {
    // Notes the page number of each list request from its form data. `endsWith` leaves out longer
    // paths below the same one.
    if (request.url().endsWith('/goods/list/')) asked.push(request.postData()!.match(/page=(\d+)/)![1]!)
  })
  await card(page, '海盐可颂').waitFor()
  await page.locator('.steady-rows').evaluate((box) => box.scrollTo(0, 9999))
  await expect.poll(() => asked).toContain('2')
  await card(page, name).scrollIntoViewIfNeeded()
  await pause(page)
  await act(page, name, '下架')
  await pause(page)
  await tapButton(page, '确定')
  await page.getByText('下架成功').waitFor()
  await card(page, name).getByText('已下架').waitFor()
  await pause(page)
  // `isVisible` doesn't wait, so the pause before it lets the list settle. If the change had
  // thrown the list back to its top, the card would no longer be drawn.
  expect(await card(page, name).isVisible()).toBe(true)
})

flow('a change that is answered late shows on the list that was gone back to', async ({ open, service }) => {
  const page = await open({ as: superAdmin, path: '/goods/list' })
  await card(page, '海盐可颂').waitFor()
  for (const [path, name] of [
    ['/goods/list', '海盐可颂'],
    ['/goods/list/multi', '桂花拿铁'],
  ] as const) {
    if (path !== '/goods/list') await goTo(page, path)
    await pause(page)
    await tapButton(page, '搜索')
    await pause(page)
    await search(page, name)
    // The answer takes 1.5 seconds, and the user goes back without waiting for it. The change then
    // has to reach a list that isn't the page it was made on.
    service.world.faults.push({ path: '/goods/status/', delay: 1500, times: 1 })
    await act(page, name, '下架')
    await pause(page)
    await tapButton(page, '确定')
    await page.goBack()
    // Compares the whole hash, because "#/goods/list" is also the beginning of
    // "#/goods/list/multi".
    await page.waitForURL((url) => url.hash === `#${path}`)
    await card(page, name).getByText('已下架').waitFor()
  }
})

flow('a price whose answer was lost shows once its sheet is left', async ({ open }) => {
  const page = await open({ as: superAdmin, path: '/goods/list' })
  // Set up before the price is sent. The service takes the 21.50, but the page hears nothing of it
  // and reports a network failure, so leaving the sheet has to bring the real price.
  await loseAnswer(page, '/goods/price/')
  await changePrice(page, '海盐可颂', '21.50')
  await page.getByText('网络开小差').waitFor()
  await tapButton(page, '关闭')
  await card(page, '海盐可颂').getByText('21.50').waitFor()
})

flow("no other shop group's goods stand under a group's name", async ({ open, service }) => {
  const page = await open({ as: superAdmin, path: '/goods/list' })
  await card(page, '海盐可颂').waitFor()
  await page.locator('.shops-title').tap()
  await pause(page)
  // Pushed after the first list has loaded, so that it hits the request for the chosen group. The
  // title changes although its goods don't come, and the former cards have to go.
  service.world.faults.push({ path: '/goods/list/', lost: true, times: 1 })
  await page.getByRole('button', { name: '西湖商圈' }).tap()
  await page.getByText('网络开小差').waitFor()
  await page.locator('.shops-title').getByText('西湖商圈').waitFor()
  expect(await page.locator('.goods-card').count()).toBe(0)
})

flow('what is typed and ticked waits while an order is looked at', async ({ open, service }) => {
  const page = await open({ as: superAdmin, path: '/goods/list' })
  await act(page, '海盐可颂', '改价')
  const field = page.locator('.price-change input').first()
  await field.fill('21.50')
  await lookAtOrder(page, service)
  await page.goBack()
  await field.waitFor()
  expect(await field.inputValue()).toBe('21.50')

  // Uses the page's own router, so nothing is loaded anew, and `replace` puts the new page in
  // place of the goods list in the history.
  await (await routerOf(page)).evaluate(({ replace }) => replace('/goods/storeGoods/multi'))
  const tick = page.locator('.quote-card').getByRole('checkbox').first()
  await tick.tap()
  await lookAtOrder(page, service)
  await page.goBack()
  await tick.waitFor()
  expect(await tick.getAttribute('aria-checked')).toBe('true')
})

flow('a search that is opened anew begins anew', async ({ open }) => {
  const page = await open({ as: superAdmin, path: '/goods/search?iscopy=true' })
  await search(page, '可颂')
  await act(page, '海盐可颂', '复制创建')
  await page.waitForURL(/goods\/form/)
  // Leaves the form by replacing it, not by going back to the search. The search opened next is
  // therefore a new one.
  await (await routerOf(page)).evaluate(({ replace }) => replace('/goods/list'))
  await card(page, '海盐可颂').waitFor()
  await page.getByRole('button', { name: '搜索' }).tap()
  await page.getByText('请输入商品名称进行搜索').waitFor()
  await search(page, '可颂')
  // The first search was opened for copying and offered "复制创建". "合并" shows that the new one hasn't
  // kept that mode.
  await card(page, '海盐可颂').getByRole('button', { name: '合并' }).waitFor()
})

flow(
  'a catalogue that was opened without a line is whole once it is loaded again',
  async ({ open, service }) => {
    // Without `times` the fault stays until the list of faults is emptied below, so no retry in
    // between can succeed.
    service.world.faults.push({ path: '/demo/goods/', lost: true })
    const page = await open({ as: superAdmin, path: '/goods/list' })
    const again = page.locator('.steady-rows').getByRole('button', { name: '重新加载' })
    await again.waitFor()
    service.world.faults.length = 0
    await pause(page)
    await again.tap()
    // Cards, tabs, categories and shop groups are waited for one by one, as a reload could bring
    // back the goods and leave the rest of the page empty.
    await card(page, '海盐可颂').getByRole('button', { name: '改价' }).waitFor()
    await page.getByRole('tab', { name: /已下架/ }).waitFor()
    await page.getByRole('button', { name: '生日蛋糕', exact: true }).waitFor()
    await page.locator('.shops-title').getByText('全部门店').waitFor()
  },
)

flow(
  'what another phone has deleted leaves the list, and the rest stays ticked',
  async ({ open, service }) => {
    const page = await open({ as: superAdmin, path: '/goods/list/multi' })
    for (const name of ['海盐可颂', '桂花拿铁'])
      await page.getByRole('checkbox', { name: `选择${name}` }).tap()
    const { goods } = catalogueOf(service.world.merchants[0]!)
    // Deletes the goods straight from the service's catalogue, so the page still shows it and has
    // it ticked.
    goods.splice(goods.indexOf(goodsNamed(service, '海盐可颂')), 1)
    // The first deletion is refused because one of the two goods no longer exists, and its card
    // goes. The second is confirmed without ticking anything again, so it works only if "桂花拿铁"
    // stayed ticked.
    for (const answer of ['商品不存在', '删除成功']) {
      await pause(page)
      await tapButton(page, '删除')
      await pause(page)
      await tapButton(page, '确定')
      await page.getByText(answer).waitFor()
      await card(page, '海盐可颂').waitFor({ state: 'detached' })
    }
    expect(goodsNamed(service, '桂花拿铁')).toBeUndefined()
  },
)

flow('a list that is read again after its page was left covers no other page', async ({ open, service }) => {
  const page = await open({ as: superAdmin, path: '/my' })
  await page.getByRole('button', { name: '我的', exact: true }).waitFor()
  const mask = page.getByRole('status', { name: '加载中' })
  // Leaves the list in two ways: back to the page before it, and on to an order.
  for (const isLeft of [true, false]) {
    await goTo(page, '/goods/list/multi')
    await page.getByRole('checkbox', { name: '选择海盐可颂' }).tap()
    await pause(page)
    service.world.faults.push({ path: '/goods/status/', delay: 3000, times: 1 })
    const answered = page.waitForResponse(/goods\/status/)
    await tapButton(page, '上架')
    if (isLeft) await page.goBack()
    else await lookAtOrder(page, service)
    // Pushed after the list has loaded and been left, so it slows the reading that follows the
    // late answer. A loading mask would then stay up for three seconds.
    service.world.faults.push({ path: '/goods/list/', delay: 3000 })
    await answered
    // Long enough for a mask to appear and well within those three seconds, so a count of zero
    // isn't just a mask that has already gone.
    await page.waitForTimeout(400)
    expect(await mask.count()).toBe(0)
    service.world.faults.length = 0
  }
})
