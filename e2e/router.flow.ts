/*
 * Drives the client in a browser to check its navigation: opening pages, failed loading, unknown
 * addresses, steps back, and what a page keeps or drops when it is left. Each flow opens a page of
 * its own and then moves by taps, by the browser's history or through the client's router, which
 * `routerOf` and `goTo` reach. A move ends later than the call that starts it, so the flows wait
 * for an address or a text before they judge the result.
 */
import { expect } from 'vitest'
import { pause, tapButton } from './finger'
import { flow, goTo, routerOf, superAdmin } from './harness'

/** The time for opening some 200 pages in turn, in milliseconds. */
const EVERY_PAGE = 180_000

flow('every page opens without an error', { timeout: EVERY_PAGE }, async ({ open }) => {
  const page = await open({ as: superAdmin, path: '/pc' })
  await page.getByText('电脑浏览器访问如下网址').waitFor()
  const router = await routerOf(page)
  // Runs inside the page. A route without a name gives an empty string and so an empty array,
  // which flatMap drops: the names 'a' and undefined become ['a'].
  const names = await router.evaluate(({ getRoutes }) =>
    getRoutes().flatMap(({ name }) => String(name ?? '') || []),
  )
  // The exact number keeps the loop below from passing with few or no pages, and has to change
  // together with the routes.
  expect(names).toHaveLength(200)

  const errors: string[] = []
  // Stands outside the loop, as the console handler reads it to tell which page was being opened
  // when an error came.
  let opened = ''
  page.on('console', (message) => {
    if (message.type() === 'error') errors.push(`${opened}: ${message.text()}`)
  })
  // This page asks before it is left, so no other page could be opened after it.
  const last = 'registerShop'
  // evaluate waits for the promise that push returns, so the pages open one after another.
  for (opened of [...names.filter((name) => name !== last), last])
    await router.evaluate(({ push }, name) => push({ name }), opened)
  await page.getByRole('heading', { name: '完善门店信息' }).waitFor()
  expect(errors).toEqual([])
})

flow('a first page that fails to load is asked for again', async ({ open }) => {
  const page = await open({ as: superAdmin, path: '/pc' })
  const text = page.getByText('电脑浏览器访问如下网址')
  await text.waitFor()
  await page.route('**/home-*.js', (route) => route.abort())
  await page.reload()
  await page.getByText('页面加载失败').waitFor()
  // Nothing is tapped or reloaded from here on, so the text can come up only if the client itself
  // asks for the file again.
  await page.unroute('**/home-*.js')
  await text.waitFor()
})

flow('an unknown address leads home', async ({ open }) => {
  const page = await open({ as: superAdmin, path: '/no/such/page' })
  await page.getByText('返回首页').click()
  await page.waitForURL(/#\/$/)
})

flow('the back key leads from the first page after the login page back to it', async ({ open }) => {
  const page = await open({ path: '/login' })
  await page.getByText('忘记密码').click()
  await page.waitForURL(/#\/login\/forget$/)
  await page.evaluate(() => history.back())
  await page.waitForURL(/#\/login$/)
})

flow('a way back that is longer than the visit ends at the order list', async ({ open }) => {
  const page = await open({ as: superAdmin, path: '/setting/delivery/scan' })
  await page.getByText('连接网络').first().tap()
  await page.getByRole('button', { name: '下一步' }).tap()
  await page.getByText('完成').waitFor()
  // It lies where the last tap was.
  await pause(page)
  await page.getByText('完成').tap()
  await page.waitForURL(/#\/$/)
})

flow('a tap on the back icon and an answer in the same moment lead back one page', async ({ open }) => {
  const page = await open({ as: superAdmin, path: '/pc' })
  const back = page.getByRole('button', { name: '返回' })
  await back.waitFor()
  for (const path of ['/about', '/setting/base']) await goTo(page, path)
  // Both clicks run in one call inside the page, so no navigation can come between them. The pages
  // so far are /pc, /about and /setting/base: one step back ends at /about, two would end at /pc.
  await back.evaluate((icon: HTMLElement) => {
    icon.click()
    icon.click()
  })
  await page.waitForURL(/#\/about$/)
  // A later tap has to count again, so the second click may not be dropped by something that
  // lasts.
  await tapButton(page, '返回')
  await page.waitForURL(/#\/pc$/)
})

flow('on the first page, too, the back key closes what is open', async ({ open }) => {
  const page = await open({ as: superAdmin })
  const shops = page.getByPlaceholder('搜索门店名称')
  // Escape does the same as the phone's back key, which has no step back to make on the first page.
  for (let turn = 0; turn < 2; turn++) {
    await page.getByText('全部门店').tap()
    await shops.waitFor()
    await page.keyboard.press('Escape')
    await shops.waitFor({ state: 'hidden' })
  }
})

flow('a page that takes the place of another is given nothing of it', async ({ open, service }) => {
  const page = await open({ path: '/login' })
  const title = page.locator('.qvr-navbar h1')
  await page.getByText('《沃岚隐私政策》').tap()
  await title.getByText('沃岚隐私政策').waitFor()
  // The inner address is encoded, so that its own ?id=56 stays part of the url parameter.
  const help = `/webview?url=${encodeURIComponent(`${service.url}/demo/site/help/page/?id=56`)}`
  await (await routerOf(page)).evaluate(({ replace }, path) => replace(path), help)
  await title.getByText('联系客服').waitFor()
})

flow('who comes back finds the page where it was left', async ({ open }) => {
  const page = await open({
    as: superAdmin,
    path: '/about',
    context: { viewport: { width: 390, height: 300 } },
  })
  const body = page.locator('.qvr-page > main')
  const top = () => body.last().evaluate((element) => element.scrollTop)
  await page.getByText('给我评分').scrollIntoViewIfNeeded()
  const left = await top()
  // Without this, a page that never scrolled would give 0, and the comparison after the way back
  // would prove nothing.
  expect(left).toBeGreaterThan(50)

  const router = await routerOf(page)
  await router.evaluate(({ push }) => push('/pc'))
  await page.getByText('电脑浏览器访问如下网址').waitFor()
  expect(await top()).toBe(0)
  await page.goBack()
  await expect.poll(top).toBe(left)
  await router.evaluate(({ push }) => push('/pc'))
  // A push to /about is a new visit, not a way back, so it has to start at the top although the
  // same page was left scrolled down.
  await router.evaluate(({ push }) => push('/about'))
  expect(await top()).toBe(0)
})

flow('a list that loads anew stands where it was left once its rows are there', async ({ open }) => {
  const context = { viewport: { width: 390, height: 240 } }
  const page = await open({ as: superAdmin, path: '/account/list', context })
  // The delay keeps the rows away for a while after the way back, when the list is too short to be
  // scrolled to its old place.
  await page.route('**/account/index/**', async (route) => {
    await new Promise((resolve) => setTimeout(resolve, 700))
    await route.continue()
  })
  const rows = page.locator('.account-card')
  await rows.last().scrollIntoViewIfNeeded()
  const top = () =>
    page
      .locator('.qvr-page > main')
      .last()
      .evaluate((element) => element.scrollTop)
  const left = await top()
  expect(left).toBeGreaterThan(50)
  await rows.last().tap()
  await page.getByText('员工称呼').waitFor()
  await page.goBack()
  // Shows that the list really is loaded again. With rows that were merely kept, the check below
  // would be too easy.
  await page.getByRole('status', { name: '加载中' }).waitFor()
  await expect.poll(top).toBe(left)
})

flow(
  'who steps back from a page that waits can use the one before, also of the same kind',
  async ({ open, service }) => {
    const page = await open({ as: superAdmin })
    await page.locator('article').first().waitFor()
    const { orders } = service.world.merchants[0]!
    for (const { id } of orders.slice(0, 2)) await goTo(page, `/order/detail?orderId=${id}`)
    // The reply stays out for a minute, so the page is still waiting when the user steps back from
    // the second order to the first.
    service.world.faults.push({ path: '/order/operationLog/', delay: 60_000 })
    await tapButton(page, '更多')
    await page.getByRole('option', { name: '操作记录' }).tap()
    await page.locator('.popup').first().waitFor({ state: 'detached' })
    const mask = page.locator('.loading')
    await mask.waitFor()
    await page.goBack()
    // The mask has to go with the page that asked for it, or it would cover the first order until
    // the reply comes.
    await mask.waitFor({ state: 'detached' })
  },
)
