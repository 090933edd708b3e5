/*
 * Drives the app in a browser through moments when an answer or a piece of code arrives after the
 * user has already gone on, and checks that nothing is sent twice or reported wrongly. Lateness
 * comes in two forms: a fault pushed into the demo world delays one request, while a browser route
 * holds back script files. Either has to be in place before the tap that sets off the request, but
 * after the page has loaded what it needs itself. The flows also read and change the demo world's
 * data directly, so they can count what a tap has really made.
 */
import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { catalogueOf, controlsOf } from '../demo/goods'
import { tasksOf } from '../demo/goodsTasks'
import { makeOrders, showMake } from '../demo/make'
import { seedInvoices } from '../demo/seed/invoices'
import { seedMake } from '../demo/seed/make'
import { seconds } from '../demo/time'
import { centre, fill, pause, tapAgain, tapButton, tapText } from './finger'
import { flow, goTo, superAdmin, type Service } from './harness'

/** Delays the next request of this path until the user has gone on. */
const slowDown = ({ world }: Service, path: string) => world.faults.push({ path, delay: 4000, times: 1 })

flow('who steps back before an answer finds the list as it has become', async ({ open, service }) => {
  const page = await open({ as: superAdmin, path: '/account/list' })
  await tapText(page, '周若谷')
  await fill(page, '请填写员工称呼', '周小谷')
  // Queued right before the tap that uses it up. The 4000 ms leave time for both steps back and
  // for a look at the old list.
  slowDown(service, '/account/submit/')
  await tapButton(page, '保存')
  await page.goBack()
  await page.getByText('正在提交，再按一次返回').waitFor()
  await page.goBack()
  // The old name has to be seen before the new one. That order shows that the list first stood as
  // it was and then took up the late answer without a reload or a tap.
  await page.getByText('周若谷').waitFor()
  await page.getByText('周小谷').waitFor()

  await page.goto(`${service.url}/#/logistic?shop_id=302`)
  await tapButton(page, '达达秒送')
  await page.getByRole('switch').waitFor()
  await pause(page)
  slowDown(service, '/settingSubmit/')
  await page.getByRole('switch').tap()
  await page.goBack()
  // The same pair of waits as for the name: the tile is first still on, then gets the class "off"
  // when the delayed answer has come.
  await page.locator('.tile:not(.off)', { hasText: '达达秒送' }).waitFor()
  await page.locator('.tile.off', { hasText: '达达秒送' }).waitFor()
})

flow(
  'an order that was handed to a maker is not offered again, though the sheet was left before',
  async ({ open, service }) => {
    const merchant = service.world.merchants[0]!
    const master = merchant.accounts[0]!
    const state = merchant.part(seedMake)
    state.isOpen = true
    // The first match is taken and asserted to exist, so the seeded orders must hold a confirmed
    // one of shop 301 with a balance price below 80,000; otherwise the next statement throws.
    const order = makeOrders(merchant, master, { status: 'wait' }).find(
      ({ status, shop_id, balance_price }) =>
        status === 'confirm' && shop_id === 301 && balance_price < 80_000,
    )!
    // Whole seconds, not milliseconds: 1,700,000,000,999 ms becomes 1,700,000,000.
    order.ctime = Math.floor(Date.now() / 1000)
    const page = await open({ as: superAdmin, path: '/my' })
    await tapText(page, '制作助手')
    // A locator is looked up anew at each use, so this one constant finds the card before the
    // sheet opens, after it was left, and notices when the card goes.
    const card = page.locator('article:visible', { hasText: `#${showMake(merchant, order).order_sn}` })
    await card.waitFor()
    await pause(page)
    await card.getByRole('button', { name: '指派接单' }).tap()
    await page.getByText('周若谷').waitFor()
    await pause(page)
    slowDown(service, '/assign_order/')
    await tapButton(page, '确认指派')
    await page.goBack()
    await page.getByText('正在提交，再按一次返回').waitFor()
    await page.goBack()
    // Once the sheet is gone the card must still be there, as the assignment is unanswered. Then
    // it has to vanish by itself when the answer comes; a list that waited for a tap would fail at
    // the last wait.
    await page.getByRole('dialog').first().waitFor({ state: 'detached' })
    await card.waitFor()
    await card.waitFor({ state: 'detached' })
  },
)

/** Holds up all code that isn't loaded yet. The returned function lets it come; what was asked before may fail. */
async function holdCode(page: Page) {
  // The empty function only gives the variable a type and a first value. A promise runs its
  // executor at once, so the real resolver has replaced it before the next statement.
  let settle = (_fails: boolean) => {}
  let isHeld = true
  const outcome = new Promise<boolean>((resolve) => (settle = resolve))
  // The flag is read when a file is asked for. A file asked for during the hold waits for the
  // outcome: true aborts it, false lets it through. A file asked for after the release goes
  // straight on, so a retry succeeds even after a release with "fails".
  await page.route('**/assets/*.js', async (route) =>
    isHeld && (await outcome) ? route.abort() : route.continue(),
  )
  // Called without an argument it lets the waiting files come. If it is never called, they stay
  // pending.
  return ({ fails = false } = {}) => {
    isHeld = false
    settle(fails)
  }
}

flow('a new goods item is saved once, however late the list comes', async ({ open, service }) => {
  const { goods } = catalogueOf(service.world.merchants[0]!)
  // Filters afresh at each call, so the count is that of the moment.
  const made = () => goods.filter(({ name }) => name === '栗子蒙布朗')
  const page = await open({ as: superAdmin, path: '/goods/list' })
  await page.locator('.goods-card').first().waitFor()
  await goTo(page, `/goods/form?id=${goods[0]!.id}&iscopy=1`)
  // The list's code has to load anew.
  await page.reload()
  await fill(page, '建议综合平台的规范输入商品名称', '栗子蒙布朗')
  await page.locator('input[type=file]').setInputFiles('src/assets/emoji/emoji_1.png')
  await page.locator('.thumbnail').waitFor()
  await pause(page)
  // Held only now, when the form is filled and the thumbnail shows; held earlier, the reload could
  // not have brought up the form.
  const settle = await holdCode(page)
  // The point is measured once, before the first tap. The four taps then go to the same place at
  // gaps of 1100 ms, which spreads them over about 3.3 seconds while the list's code is still on
  // hold.
  const save = await centre(page.getByRole('button', { name: '保存', exact: true }))
  await tapAgain(page, save, { times: 4, gap: 1100 })
  expect(made()).toHaveLength(1)
  // With the list's code aborted the user is still on the form and saves again. This has to lead
  // on to the list without adding a second item, which the last count checks.
  settle({ fails: true })
  await page.getByText('页面加载失败').waitFor()
  await tapButton(page, '保存')
  await page.locator('.goods-card', { hasText: '栗子蒙布朗' }).first().waitFor()
  expect(made()).toHaveLength(1)
})

flow('an import starts once, however late the next page comes', async ({ open, service }) => {
  const merchant = service.world.merchants[0]!
  // Empties the array in place, so the counts below start from zero.
  tasksOf(merchant).length = 0
  const page = await open({ as: superAdmin, path: '/goods/list/import?guideImport=1' })
  await page.getByRole('checkbox').first().tap()
  await pause(page)
  const settle = await holdCode(page)
  // Seven taps at 300 ms cover about 1.8 seconds, all of them while the next page can't load.
  await tapAgain(page, await centre(page.getByRole('button', { name: '开始导入' })), { times: 7, gap: 300 })
  expect(tasksOf(merchant)).toHaveLength(1)
  // Here the held files are let through. The task count is taken again afterwards, since a tap
  // that was kept waiting could still start a second import.
  settle()
  await page.getByText('商品导入中').waitFor()
  expect(tasksOf(merchant)).toHaveLength(1)
})

flow.for(['key', 'icon'])(
  'who has saved is told so while the next page still loads, and can step back by the %s',
  async (way, { open, service }) => {
    const [rule] = controlsOf(service.world.merchants[0]!).rules
    const page = await open({ as: superAdmin, path: '/' })
    const order = page.getByRole('article').first()
    await order.waitFor()
    // The two visits lay a history of orders, list and edit page. After saving, one step back from
    // the list that is still loading has to end at the orders.
    await goTo(page, '/goods/strategy')
    await goTo(page, `/goods/strategy/edit?id=${rule!.id}`)
    // The list's code has to load anew.
    await page.reload()
    await page.getByText('价格区间').waitFor()
    await pause(page)
    // The release function is dropped on purpose of the check: the code stays on hold to the end,
    // so the sign can't go because the list has come, only because the user stepped back.
    await holdCode(page)
    await tapButton(page, '保存')
    const sign = page.getByText('已提交，页面加载中')
    await sign.waitFor()
    await (way === 'key' ? page.goBack() : tapButton(page, '返回'))
    await order.waitFor()
    await sign.waitFor({ state: 'detached' })
  },
)

flow('an invoice that could not be voided does not count as submitted', async ({ open, service }) => {
  const { invoices, voidRequests } = service.world.merchants[0]!.part(seedInvoices)
  const invoice = invoices.find(({ status, company_tel }) => status === 10 && company_tel)!
  // Five equal stamps of the present time use up the allowed number of voidings, so the service
  // refuses the next one.
  voidRequests.push(...Array<number>(5).fill(seconds()))
  const page = await open({ as: superAdmin, path: '/invoice/list' })
  await page.locator('article').first().waitFor()
  await goTo(page, `/invoice/form?type=repeal&invoice_id=${invoice.id}`)
  // The list's code has to load anew.
  await page.reload()
  await tapButton(page, '开票金额有误')
  const settle = await holdCode(page)
  await tapButton(page, '提交')
  const refusal = page.getByRole('alertdialog', { name: '作废次数已耗尽' })
  await pause(page)
  await refusal.getByRole('button', { name: '返回' }).tap()
  await refusal.waitFor({ state: 'detached' })
  // The refusal must not be remembered as a success. If it were, the second tap would merely try
  // to lead on, as it does for saved goods; instead the same refusal has to appear again.
  settle({ fails: true })
  await page.getByText('页面加载失败').waitFor()
  await tapButton(page, '提交')
  await refusal.waitFor()
})

flow('a request that is never answered leaves the ways out open', async ({ open, service }) => {
  const page = await open({ as: superAdmin, path: '/my' })
  // A minute stands for "never": the waits below have to be met long before such an answer
  // arrives.
  const never = (path: string) => service.world.faults.push({ path, delay: 60_000, times: 1 })
  const mask = page.getByRole('status', { name: '加载中' })
  await page.getByRole('button', { name: '我的', exact: true }).waitFor()

  await goTo(page, '/goods/category')
  await tapButton(page, '新建一级分类')
  await fill(page, '请输入分类名称', '伴手礼')
  await pause(page)
  never('/category/submit/')
  await tapButton(page, '保存')
  await mask.waitFor()
  await tapButton(page, '关闭')
  // While something is being submitted, the first tap on close just warns and the mask stays; the
  // second one leaves and takes the mask away.
  await page.getByText('正在提交，再按一次返回').waitFor()
  expect(await mask.isVisible()).toBe(true)
  await tapButton(page, '关闭')
  await mask.waitFor({ state: 'detached' })
  await tapButton(page, '返回')
  await page.waitForURL(/#\/my$/)

  // Set before the page opens, because the list is asked for on arrival. A list that is merely
  // being read needs no warning, so a single step back is enough.
  never('/claim/list/')
  await goTo(page, '/claim/list')
  await mask.waitFor()
  await pause(page)
  await tapButton(page, '返回')
  await page.waitForURL(/#\/my$/)
  await mask.waitFor({ state: 'detached' })

  await page.getByRole('button', { name: '订单', exact: true }).tap()
  await page.locator('article').first().waitFor()
  // Set after the first orders are on show, so the fault meets the request of the next tab. The
  // bar at the bottom must still take taps while the mask is up.
  never('/order/list/')
  await page.getByRole('tab', { name: /配送中/ }).tap()
  await mask.waitFor()
  await page.getByRole('button', { name: '我的', exact: true }).tap()
  await page.waitForURL(/#\/my$/)
  await mask.waitFor({ state: 'detached' })
})
