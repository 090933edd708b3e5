/*
 * Covers the history of invoices and the detail pages behind it: withdrawing, voiding, sending
 * again, and what is shown when something fails. A card changes its state during a flow, so it
 * can't be followed by that state; the flows read its time with `timeOf` while the state is known
 * and find the same card again with `cardOf`. Slow, refused and lost answers come from faults
 * queued in the demo service, which have to be in place before the request they are meant for.
 */
import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { seedInvoices } from '../demo/seed/invoices'
import { fill, pause, tapButton as tap, tapText } from './finger'
import { flow, lookAtOrder, superAdmin } from './harness'

const openHistory = { as: superAdmin, path: '/invoice/list' }
/** The card of the newest invoice in this state. */
const card = (page: Page, state: string) =>
  page
    .locator('article')
    .filter({ has: page.locator('header').getByText(state, { exact: true }) })
    .first()
const timeOf = async (page: Page, state: string) => (await card(page, state).locator('time').textContent())!
/**
 * Relies on the time being unique in the history; if two cards showed the same one, a tap would
 * fail for matching both.
 */
const cardOf = (page: Page, time: string) => page.locator('article').filter({ hasText: time })

flow('an application is withdrawn once the merchant is sure', async ({ open }) => {
  const page = await open(openHistory)
  const time = await timeOf(page, '申请中')
  // A locator is looked up anew at each use, so the same constant shows the buttons before and
  // after the withdrawal. The tap also needs there to be exactly one.
  const buttons = cardOf(page, time).locator('footer button')
  await buttons.tap()
  await tap(page, '取消')
  // Cancelling closes the question and must leave the application as it was, with its button still
  // there.
  await page.getByRole('alertdialog').waitFor({ state: 'detached' })
  expect(await buttons.allTextContents()).toEqual(['撤销申请'])
  await buttons.tap()
  await tap(page, '确定')
  await cardOf(page, time).getByText('已撤销').waitFor()
  expect(await buttons.count()).toBe(0)

  await cardOf(page, time).locator('.body').tap()
  await page.getByText('caiwu@qinghe.com.cn').waitFor()
  expect(await page.getByRole('button', { name: '撤销', exact: true }).count()).toBe(0)
})

flow('withdrawn on its detail, an application reads so in the history', async ({ open }) => {
  const page = await open(openHistory)
  const time = await timeOf(page, '申请中')
  await cardOf(page, time).locator('.body').tap()
  await tap(page, '撤销')
  await tap(page, '确定')
  // Found without a step back: after the withdrawal the detail page returns to the history by
  // itself, and the card there must not show its old state.
  await cardOf(page, time).getByText('已撤销').waitFor()
})

flow('an invoice whose void request is withdrawn can be voided again', async ({ open }) => {
  const page = await open(openHistory)
  const time = await timeOf(page, '作废中')
  await tap(page, '撤销作废')
  await cardOf(page, time).getByText('已开票').waitFor()
  await page.getByText('撤销成功').waitFor({ state: 'detached' })
  // With the void request gone the card offers what an issued invoice offers, and nothing else.
  expect(await cardOf(page, time).locator('footer button').allTextContents()).toEqual(['申请作废'])
  await cardOf(page, time).getByRole('button', { name: '申请作废' }).tap()
  await page.waitForURL(/invoice\/form\?invoice_id=\d+&type=repeal/)
})

flow('a failed invoice says why, and customer service is at hand', async ({ open }) => {
  const page = await open(openHistory)
  await card(page, '开票失败').locator('.failed').tap()
  const dialog = page.getByRole('alertdialog')
  await dialog.getByText('公司税号与抬头名称不一致').waitFor()
  await tap(page, '确定')
  await dialog.waitFor({ state: 'detached' })
  await tap(page, '作废失败')
  await dialog.getByText('发票已认证抵扣').waitFor()
  await tap(page, '联系客服')
  await page.waitForURL(/webview/)
})

flow('an invoice is sent again to another address', async ({ open, service }) => {
  const page = await open(openHistory)
  await card(page, '已开票').locator('.body').tap()
  // Waits for the history to leave the screen, so the next taps meet the detail page.
  await page.locator('article').first().waitFor({ state: 'detached' })
  await tap(page, '重发发票')
  await tap(page, '提交')
  await page.getByText('重发原因不能为空').waitFor()
  await fill(page, '用于向您发送电子发票', 'New.Box@shop.cn')
  await tapText(page, '其他原因')
  await fill(page, '请输入原因', '换了邮箱')
  // Leaves the filled form for an order and comes back. Nothing is typed again before it is
  // submitted, so the entries must have survived.
  await lookAtOrder(page, service)
  await page.goBack()
  await pause(page)
  await tap(page, '提交')
  await page.getByRole('alertdialog').getByText('New.Box@shop.cn').waitFor()
  await tap(page, '确认')
  await page.waitForURL(/invoice\/detail/)
  // With `exact` upper and lower case count too. An address turned into small letters would pass
  // at the question above, but not here.
  await page.getByText('New.Box@shop.cn', { exact: true }).waitFor()
})

flow('what was issued meanwhile is not shown as withdrawn', async ({ open, service }) => {
  const page = await open(openHistory)
  const time = await timeOf(page, '申请中')
  // Changed after the page has read the history, so the card still offers the withdrawal. This
  // takes the first seeded invoice to be the card whose time was noted.
  service.world.merchants[0]!.part(seedInvoices).invoices[0]!.status = 10
  await tap(page, '撤销申请')
  await tap(page, '确定')
  await page.getByText('撤销失败').waitFor()
  // After the refusal the card shows the state in the service, not the one the user had asked for.
  await cardOf(page, time).getByText('已开票').waitFor()
})

flow('a history that could not be read can be asked for again', async ({ open, service }) => {
  // Queued before the page opens and good for one request, so the first reading is lost and the
  // second succeeds.
  service.world.faults.push({ path: '/fapiao/getlist/', lost: true, times: 1 })
  const page = await open(openHistory)
  await tap(page, '重新加载')
  await card(page, '申请中').waitFor()
})

flow('of an invoice that can’t be read nothing is guessed', async ({ open }) => {
  // The path names no invoice at all; the page must say so and offer no buttons.
  const page = await open({ as: superAdmin, path: '/invoice/detail' })
  await page.getByText('发票不存在').waitFor()
  await page.getByText('请联系客服查询').waitFor()
  expect(await page.locator('footer').count()).toBe(0)
})

flow('what becomes of an invoice is asked and told on its own page', async ({ open, service }) => {
  // With `errno` 0 the request is refused with the message; without one it is carried out, just
  // five seconds late. Those seconds let the user get to another page before the answer.
  const slowDown = (path: string, errno?: number) =>
    service.world.faults.push({ path, errno, message: '发票已认证抵扣', delay: 5000, times: 1 })
  const page = await open(openHistory)
  const question = page.getByRole('alertdialog')
  const time = await timeOf(page, '已开票')
  await cardOf(page, time).getByRole('button', { name: '申请作废' }).tap()
  await tap(page, '开票金额有误')
  // Ends on the order's page with the request still under way, so what follows is seen from there.
  const voidIt = async () => {
    await tap(page, '提交')
    await pause(page)
    await tap(page, '确定作废')
    await lookAtOrder(page, service)
  }
  slowDown('/fapiao/repeal/', 0)
  await voidIt()
  // A refusal interrupts the user even on the order's page, with a single button to close it.
  await question.getByText('发票已认证抵扣').waitFor()
  await pause(page)
  expect(await question.getByRole('button').count()).toBe(1)
  await question.getByRole('button').tap()
  // Back on the form the reason is still chosen, which is why `voidIt` can run again without
  // setting it.
  await page.goBack()
  await pause(page)

  slowDown('/fapiao/repeal/')
  await voidIt()
  await page.getByRole('alert').getByText('作废申请提交成功').waitFor()
  // Success is merely announced here; the dialog that leads on to the history appears after the
  // return to the form.
  expect(await question.count()).toBe(0)
  await page.goBack()
  await question.getByText('作废申请提交成功').waitFor()
  await pause(page)
  await question.getByRole('button').tap()
  await page.waitForURL(/invoice\/list/)

  const applied = await timeOf(page, '申请中')
  await cardOf(page, applied).locator('.body').tap()
  slowDown('/fapiao/retract/')
  await tap(page, '撤销')
  await tap(page, '确定')
  await question.waitFor({ state: 'detached' })
  // One step back during the request brings a warning and does not leave. When the late answer
  // arrives, the detail page goes to the history on its own, without a second step.
  await page.goBack()
  await page.getByText('正在提交，再按一次返回').waitFor()
  await cardOf(page, applied).getByText('已撤销').waitFor()
})
