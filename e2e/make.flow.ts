/*
 * Drives the kitchen board in a browser while holding the very objects that the demo service works
 * on. A flow prepares the first merchant and the kitchen's state, then opens a page through the
 * hub, taps as staff would, and reads the outcome both from the page and from those objects. The
 * kitchen is opened in the state before a page is. Money is typed in yuan on the page and kept in
 * hundredths in the state.
 */
import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { assign, complete, makeOrders, showMake } from '../demo/make'
import { seedMake } from '../demo/seed/make'
import { fill, pause, tapButton, tapText } from './finger'
import { flow, superAdmin, type OpenOptions, type Service } from './harness'

const maker = { username: 'dianzhang', password: 'demo123' }
/**
 * Serves as an assertion: the wait rejects if the text never becomes visible. The match is exact
 * because one message may contain another, as 当前筛选下暂无订单 contains 暂无订单.
 */
const says = (page: Page, text: string) => page.getByText(text, { exact: true }).first().waitFor()
/**
 * Looks at visible articles, so a card in a tab that is hidden isn't taken for the one on the
 * screen. The number matches as a substring, and the first hit counts.
 */
const card = (page: Page, sn: string) =>
  page
    .locator('article:visible')
    .filter({ hasText: `#${sn}` })
    .first()

/**
 * Hands out the objects themselves, not copies. The flows write to them to prepare a case and read
 * them after the taps, so a copy made here would leave those checks looking at old values.
 */
const kitchenOf = ({ world }: Service) => {
  const merchant = world.merchants[0]!
  return { merchant, master: merchant.accounts[0]!, state: merchant.part(seedMake) }
}

/**
 * Needs at least one visible order and would time out on an empty board.
 */
async function boardIsThere(page: Page) {
  await page.waitForURL(/make\/index/)
  await page.locator('article:visible').first().waitFor()
  await pause(page)
}

/** Opens the kitchen's orders from the page "我的", as staff do. */
async function openBoard(open: (options: OpenOptions) => Promise<Page>, as = superAdmin) {
  // Each call opens a page of its own, so two accounts can work side by side in one flow.
  const page = await open({ as, path: '/my' })
  await tapText(page, '制作助手')
  await boardIsThere(page)
  return page
}

/**
 * Ends on the list of pay modes with none of them opened. The caller chooses which 去设置 to tap.
 */
async function openPayModes(page: Page) {
  await tapButton(page, '更多操作')
  await pause(page)
  await tapText(page, '系统设置')
  await page.getByText('绩效模式', { exact: true }).waitFor()
  await pause(page)
  await tapText(page, '绩效模式')
  await pause(page)
}

/**
 * An order or the notice of an empty list both end the wait, so this also works for a tab without
 * orders. The search stays within the panel of that title, since the former panel may still hold
 * cards.
 */
async function openTab(page: Page, title: string) {
  await page.getByRole('tab', { name: title }).tap()
  await page.getByRole('tabpanel', { name: title }).locator('article, .data-empty').first().waitFor()
  await pause(page)
}

flow(
  'the master hands an order to a maker, who photographs and finishes it and calls a courier; pay is deducted once',
  async ({ open, service }) => {
    const { merchant, master, state } = kitchenOf(service)
    state.isOpen = true
    merchant.setting.quick_delivery = 1
    // An order that can be delivered and that both makers may take. It becomes the newest.
    const order = makeOrders(merchant, master, { status: 'wait' }).find(
      ({ status, shop_id, balance_price }) =>
        status === 'confirm' && shop_id === 301 && balance_price < 80_000,
    )!
    // Date.now() counts milliseconds, but ctime is kept in whole seconds.
    order.ctime = Math.floor(Date.now() / 1000)
    const { order_sn: sn } = showMake(merchant, order)

    const office = await openBoard(open)
    await card(office, sn).getByRole('button', { name: '指派接单' }).tap()
    await office.getByText('周若谷').waitFor()
    await pause(office)
    await office.getByText('周若谷').tap()
    await tapButton(office, '确认指派')
    await says(office, '指派成功')

    const kitchen = await openBoard(open, maker)
    // The office page stays open on its own tab meanwhile and is taken up again for the deduction.
    await openTab(kitchen, '制作中')
    await card(kitchen, sn).getByRole('button', { name: '完成', exact: true }).tap()
    await says(kitchen, '成品图上报0/6')
    await pause(kitchen)
    // The card behind the popup has a button of the same name, hence the search within the popup.
    // Without a photo this first attempt has to be refused.
    await kitchen.locator('.popup').getByRole('button', { name: '完成', exact: true }).tap()
    await says(kitchen, '请上传图片')
    await kitchen.getByRole('button', { name: '添加图片' }).tap()
    await pause(kitchen)
    // The wait starts before the tap that opens the chooser and is awaited after it. Awaiting it
    // here would block for ever, and starting it after the tap could miss the event.
    const chooser = kitchen.waitForEvent('filechooser')
    await tapText(kitchen, '从手机相册选择')
    await (await chooser).setFiles('src/assets/emoji/emoji_0.png')
    await says(kitchen, '成品图上报1/6')
    await pause(kitchen)
    await kitchen.locator('.popup').getByRole('button', { name: '完成', exact: true }).tap()
    await says(kitchen, '制作上报完成')
    expect(state.jobs.get(order.id)?.photos).toHaveLength(1)

    await openTab(kitchen, '已完成')
    await card(kitchen, sn).getByRole('button', { name: '一键配送下单' }).tap()
    await says(kitchen, '一键下单成功')
    expect(order.deliveries).toHaveLength(1)

    await openTab(office, '已完成')
    await card(office, sn).getByRole('button', { name: '扣款' }).tap()
    await office.getByText('订单绩效金额：5元').waitFor()
    await pause(office)
    // The order earns 5 yuan, so 5.01 is the smallest amount with two decimals that is too high.
    await fill(office, '请输入扣款金额', '5.01')
    await tapButton(office, '确认')
    await says(office, '扣款金额不能大于绩效金额')
    await fill(office, '请输入扣款金额', '1.5')
    await tapButton(office, '确认')
    await says(office, '扣款成功')
    await card(office, sn).getByRole('button', { name: '已扣款' }).waitFor()
    // In hundredths: 5 yuan are 500 and the accepted 1.5 yuan are 150. The refused 5.01 has left
    // nothing behind.
    expect(state.jobs.get(order.id)).toMatchObject({ pay: 500, deducted: 150 })
  },
)

flow('an empty board says whether a filter is set', async ({ open, service }) => {
  const { merchant, state } = kitchenOf(service)
  state.isOpen = true
  // Empties the array in place, so whoever else holds it sees no orders either.
  merchant.orders.length = 0
  // openBoard can't be used here, because it waits for an order.
  const page = await open({ as: superAdmin, path: '/my' })
  await tapText(page, '制作助手')
  await says(page, '暂无订单')
  await page.locator('.shops-title').tap()
  await pause(page)
  await tapButton(page, '文三路店 文三数码城')
  await says(page, '当前筛选下暂无订单')
})

flow('what a finished order earns is changed, and counts from the next one on', async ({ open, service }) => {
  const { merchant, state } = kitchenOf(service)
  state.isOpen = true
  const page = await openBoard(open)
  // The menu opens even while the list of shops is open.
  await tapText(page, '全部门店')
  await pause(page)
  await openPayModes(page)
  await page.getByRole('button', { name: '去设置' }).first().tap()
  await says(page, '统一计费')
  await pause(page)
  // The third decimal tests the rounding: 1234.567 becomes 1234.57 and is kept as 123457.
  await page.locator('input:visible').fill('1234.567')
  await page.getByRole('button', { name: '确认', exact: true }).last().tap()
  await pause(page)
  await tapButton(page, '确认')
  await says(page, '绩效模式设置成功')
  // Rule 2 has to keep its 5, as only the first mode was edited.
  expect(state.rules).toMatchObject({ 1: { all: 123_457 }, 2: { all: 5 } })

  await tapText(page, '数据统计')
  const total = page.locator('dl > div').filter({ hasText: '总绩效金额' }).locator('b')
  // The check below is relative to this total, so what was earned earlier doesn't matter.
  const before = Number(await total.textContent())
  const account = merchant.accounts[1]!
  // The order is made, assigned and finished in the service, without a tap on the page, and so
  // earns by the rule that was just saved.
  const [order] = makeOrders(merchant, account, { status: 'wait' })
  assign(merchant, order!, account)
  complete(merchant, account, order!.id, ['/photo.jpg'])
  // The page took no part in finishing the order. Switching to another day and back brings the new
  // total.
  await tapText(page, '昨日')
  await tapText(page, '今日')
  await expect.poll(async () => Number(await total.textContent())).toBeCloseTo(before + 1234.57)
})

flow('levels and pay keep what a colleague changes while they are open', async ({ open, service }) => {
  const { state } = kitchenOf(service)
  state.isOpen = true
  const [first, second] = state.levels
  const page = await openBoard(open)
  await openPayModes(page)
  await page
    .getByRole('radio', { name: /按固定金额计费/ })
    .getByText('去设置')
    .tap()
  await pause(page)
  await tapText(page, '按等级')
  await page.locator('input:visible').first().fill('4.5')
  await page.getByRole('button', { name: '确认', exact: true }).last().tap()
  await pause(page)
  // Plays the colleague: the page was opened before this change and still holds the old amount for
  // the second level.
  state.rules[1]!.levels[second!.id] = 900
  await tapButton(page, '确认')
  await says(page, '绩效模式设置成功')
  // 4.5 yuan become 450, and the colleague's 900 survives because saving must not write back the
  // amount that the page had loaded.
  expect(state.rules[1]!.levels).toEqual({ [first!.id]: 450, [second!.id]: 900 })

  await tapText(page, '等级管理')
  const level = page.locator('article').nth(1)
  await pause(page)
  await level.getByRole('button', { name: '编辑' }).tap()
  await pause(page)
  await level.getByLabel('可持单数').fill('7')
  // The service moves staff to the level with which they are saved.
  const moved = second!.staff.splice(0)
  first!.staff.push(...moved)
  // By now the first level holds its own staff followed by those moved, so shift() takes one of
  // its original members. That needs the first level to have had somebody before.
  second!.staff.push(first!.staff.shift()!)
  Object.assign(second!, { name: '裱花师', dearest: 90_000 })
  // The staff are copied as well. With a shared array, a wrong change on saving would alter the
  // expectation too and go unnoticed.
  const now = { ...second, staff: [...second!.staff], most: 7 }
  await level.getByRole('button', { name: '保存' }).tap()
  await says(page, '编辑成功')
  expect(second).toEqual(now)
  // Had the page sent back the staff it loaded, these people would have returned to the second
  // level. The first level may hold others besides them.
  expect(first!.staff).toEqual(expect.arrayContaining(moved))
})

flow('a sign-in that has expired leads back to the hub and is renewed there', async ({ open, service }) => {
  kitchenOf(service).state.isOpen = true
  const page = await openBoard(open)
  // Forgets the sign-in on the service while the page goes on using its old one, so the next
  // request is refused.
  service.world.makeSessions.clear()
  await page.getByRole('tab', { name: '制作中' }).tap()
  await says(page, '登录状态失效，请重新登录')
  await page.waitForURL(/#\/my$/)
  await pause(page)
  await tapText(page, '制作助手')
  await boardIsThere(page)

  // A refused request makes the board load its orders again, but not if the board has been left by then.
  service.world.makeSessions.clear()
  await page.getByRole('button', { name: '指派接单' }).first().tap()
  await page.waitForURL(/#\/my$/)
  await pause(page)
  // A board that loaded its orders again after being left would have signed in anew, and a session
  // would be here.
  expect(service.world.makeSessions.size).toBe(0)
  await tapText(page, '制作助手')
  await boardIsThere(page)

  // A page opened from the board leads to 我的, too. The back key then opens the board, which signs in by itself.
  await openPayModes(page)
  service.world.makeSessions.clear()
  await tapButton(page, '确认')
  await page.waitForURL(/#\/my$/)
  await page.goBack()
  await boardIsThere(page)
  // Exactly one: several requests of the returning board must not each create a session.
  expect(service.world.makeSessions.size).toBe(1)
})
