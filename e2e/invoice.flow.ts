/*
 * Takes the invoice form through applying and voiding, including refusals, lost answers and
 * interruptions half-way. The flows prepare the demo service by changing the seeded invoices of
 * its first merchant or by queueing a fault, then work the page through its visible Chinese texts,
 * so a new wording there needs a change here. Much of it turns on the total that may still be
 * invoiced: an application lowers it, a void gives it back, and `openTotal` reads it off the form.
 */
import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { seedInvoices } from '../demo/seed/invoices'
import { seconds, seedPace } from '../demo/time'
import { fill, pause, tapButton as tap, tapText } from './finger'
import { flow, goTo, lookAtOrder, loseAnswer, superAdmin } from './harness'

const amount = (page: Page) => page.getByPlaceholder('输入金额')
/**
 * The text may stand on the page more than once, and waiting on several matches would be an error,
 * hence `first`.
 */
const says = (page: Page, text: string) => page.getByText(text).first().waitFor()
/**
 * Reads what is shown at this moment and does not wait for a later figure. A thousands separator
 * in the text would make it NaN.
 */
const openTotal = async (page: Page) => Number(await page.locator('.card-title em').innerText())
const newest = (page: Page) => page.locator('article').first()
/**
 * Picks the dialog by its question, so a button of the same name elsewhere on the page is not
 * tapped by mistake.
 */
const answer = (page: Page, question: string, name: string) =>
  page.getByRole('alertdialog').filter({ hasText: question }).getByRole('button', { name }).tap()
const chooseOption = async (page: Page, row: string, option: string) => {
  await page.getByRole('button', { name: row }).tap()
  await page.getByRole('option', { name: option, exact: true }).tap()
  // The sheet of options has to be gone before the caller goes on to the fields beneath it.
  await page.getByRole('dialog').first().waitFor({ state: 'detached' })
}

async function openForm(page: Page) {
  await tap(page, '更多')
  await tapText(page, '申请开票')
}

async function applyFor(page: Page, yuan: string) {
  await amount(page).fill(yuan)
  await tap(page, '提交')
  // The question shows the amount as a number, not as typed: "120." is awaited as "120元".
  await page
    .getByRole('alertdialog')
    .getByText(`${Number(yuan)}元`)
    .waitFor()
  await tap(page, '确认')
  await says(page, '申请成功')
}

flow('an invoice is applied for, voided and applied for again', async ({ open, service }) => {
  service.world.merchants[0]!.part(seedPace).minute = 1
  const page = await open({ as: superAdmin, path: '/wallet/juhe' })
  await openForm(page)
  const before = await openTotal(page)
  // The field was left after the decimal point.
  await applyFor(page, '120.')
  await answer(page, '申请成功', '返回')
  await page.waitForURL(/wallet\/juhe/)
  await openForm(page)
  // Compared to within half a hundredth, because subtracting decimals may leave a tiny remainder.
  expect(await openTotal(page)).toBeCloseTo(before - 120)

  await page.goto(`${service.url}/#/invoice/list`)
  await newest(page).getByText('120.00').waitFor()
  await pause(page)
  await newest(page).getByRole('button', { name: '申请作废' }).tap()
  await says(page, '作废发票时不可修改金额')
  // Sent without a reason at first, to see the refusal; the free text field belongs to "其他原因" and
  // is filled after that choice.
  await tap(page, '提交')
  await says(page, '作废原因不能为空')
  await tapText(page, '其他原因')
  await fill(page, '请输入原因', '客户换了抬头')
  await tap(page, '提交')
  await tap(page, '确定作废')
  await answer(page, '作废申请提交成功', '返回')
  await newest(page).getByText('已作废').waitFor()

  await page.goto(`${service.url}/#/invoice/form`)
  await says(page, '可开总额')
  // The voided 120 is open again, so the total is back where it began.
  expect(await openTotal(page)).toBeCloseTo(before)
  await applyFor(page, '120')
  await answer(page, '申请成功', '开票历史')
  await newest(page).getByText('120.00').waitFor()
  // The voided invoice is also one of 120.00, so the amount alone would not prove that the new one
  // stands on top.
  expect(await newest(page).getByText('已作废').count()).toBe(0)
})

flow('what may have been taken is not applied for twice', async ({ open, service }) => {
  const page = await open({ as: superAdmin, path: '/invoice/form' })
  const total = await openTotal(page)
  // Stops after the confirmation without waiting for an outcome, since the two calls below end
  // differently.
  const apply = async (yuan: number) => {
    await amount(page).fill(String(yuan))
    await tap(page, '提交')
    await tap(page, '确认')
  }
  // The service carries out the request but the page never hears of it. The form must then count
  // the amount as spent: the total falls to 0 and the field is emptied.
  await loseAnswer(page, '/fapiao/submit/')
  await apply(total)
  await says(page, '请先核对开票历史')
  await tap(page, '我知道了')
  expect(await openTotal(page)).toBe(0)
  expect(await amount(page).inputValue()).toBe('')

  // A colleague applies first: after the refusal the form shows the amount left and keeps all other fields.
  const [taken] = service.world.merchants[0]!.part(seedInvoices).invoices
  // In this state the invoice no longer uses up the total, so the reloaded form has room for the
  // 100 below.
  taken!.status = 70
  await page.reload()
  await fill(page, '请填写抬头名称', '青禾花坊')
  await amount(page).fill('100')
  // Done while the form is open, so the page still goes by the old total. The invoice counts
  // again, for 5000 less than before; amounts are kept in hundredths, which leaves 50.00 and makes
  // 100 too much.
  Object.assign(taken!, { status: 0, amount: taken!.amount - 5000 })
  await apply(100)
  await says(page, '开票金额超过可开总额')
  await tap(page, '返回修改')
  expect(await amount(page).inputValue()).toBe('50.00')
  expect(await page.getByPlaceholder('请填写抬头名称').inputValue()).toBe('青禾花坊')
})

flow('customer service can be asked half-way, and no form stands for another', async ({ open }) => {
  const page = await open({ as: superAdmin, path: '/invoice/list' })
  const voidFormOf = async (yuan: string) => {
    const invoice = page.locator('article').filter({ hasText: yuan })
    await invoice.getByRole('button', { name: '申请作废' }).tap()
    // Waits for the form to carry this very amount, which tells it from a form that was opened for
    // another invoice.
    await page
      .getByPlaceholder('输入金额')
      .and(page.locator(`[value="${yuan}"]`))
      .waitFor()
  }
  await voidFormOf('20.50')
  await tapText(page, '其他原因')
  await fill(page, '请输入原因', '客户换了抬头')
  await tap(page, '联系客服')
  await page.waitForURL(/webview/)
  await page.goBack()
  await page.waitForURL(/invoice\/form/)
  expect(await page.getByPlaceholder('请输入原因').inputValue()).toBe('客户换了抬头')

  await tap(page, '联系客服')
  await page.waitForURL(/webview/)
  // Goes forward to the list instead of back through the half-filled form, so that form is left
  // behind without being finished.
  await goTo(page, '/invoice/list')
  await page.locator('article').first().waitFor()
  await voidFormOf('52.08')
  // The field for a reason appears once "其他原因" is chosen, so its absence shows that the choice
  // made for 20.50 has not carried over to 52.08.
  expect(await page.getByPlaceholder('请输入原因').count()).toBe(0)
})

flow('the amount stays what it may be while it is typed', async ({ open }) => {
  const page = await open({ as: superAdmin, path: '/invoice/form' })
  // The letter is dropped and the third decimal is cut off, which leaves 12.34.
  await amount(page).pressSequentially('a12.345')
  expect(await amount(page).inputValue()).toBe('12.34')
  await tap(page, '清空')
  await tap(page, '提交')
  await says(page, '发票金额不能为空')
  // Above the limit every further digit is taken back, even if the amount already is the limit.
  const total = String(await openTotal(page))
  // Put in at one stroke, this must exceed the seeded total, or there would be no limit to meet.
  await amount(page).fill('99999')
  await says(page, `可开票总额度为${total}元`)
  await amount(page).press('9')
  expect(await amount(page).inputValue()).toBe(total)
})

flow('each kind of invoice asks for its own details', async ({ open }) => {
  const page = await open({ as: superAdmin, path: '/invoice/form' })
  await chooseOption(page, '抬头类型', '个人')
  expect(await page.getByText('公司税号').count()).toBe(0)
  await chooseOption(page, '发票类型', '专用发票')
  await says(page, '单张开票最大金额50000元')
  await amount(page).fill('1')
  await fill(page, '请填写公司开户行', '工商银行')
  await fill(page, '请填写开户行卡号', '6222-02')
  await tap(page, '提交')
  await says(page, '银行账号格式不正确')
  await chooseOption(page, '发票类型', '电子专用发票')
  await says(page, '当前电子发票数量不足无法开票')
  await tap(page, '知道了')
  expect(await page.getByPlaceholder('请填写公司开户行').count()).toBe(0)
  // The account number refused above no longer matters, because its field is not part of this kind
  // of invoice; the form gets as far as the question.
  await tap(page, '提交')
  await tap(page, '确认')
  await tap(page, '返回修改')
  expect(await amount(page).inputValue()).toBe('1')
})

flow(
  'what was issued never stands in the way of a void request, only the month does',
  async ({ open, service }) => {
    const { invoices, voidRequests } = service.world.merchants[0]!.part(seedInvoices)
    const invoice = invoices.find(({ status, company_tel }) => status === 10 && company_tel)!
    // A telephone entry without a single digit must not be what stops the request.
    invoice.company_tel = '总机转财务'
    // Five requests stamped with the present time use up the month's allowance, so the next one is
    // refused.
    voidRequests.push(...Array<number>(5).fill(seconds()))
    const page = await open({ as: superAdmin, path: `/invoice/form?type=repeal&invoice_id=${invoice.id}` })
    await tap(page, '开票金额有误')
    await tap(page, '提交')
    await answer(page, '作废次数已耗尽', '联系客服')
    await page.waitForURL(/webview/)
    expect(invoice.status).toBe(10)
  },
)

flow('a form without its record says why, and sends nothing', async ({ open }) => {
  const page = await open({ as: superAdmin, path: '/invoice/form?type=repeal&invoice_id=1' })
  // `count` does not wait, so the message has to be there first; on a page still loading, a
  // missing button would prove nothing.
  await page.locator('main').getByText('发票不存在').waitFor()
  expect(await page.getByRole('button', { name: '提交' }).count()).toBe(0)
})

flow(
  'an invoice waits while an order is looked at, and is not applied for twice',
  async ({ open, service }) => {
    const page = await open({ as: superAdmin, path: '/wallet/juhe' })
    await openForm(page)
    await amount(page).fill('120')
    await lookAtOrder(page, service)
    await page.goBack()
    await expect.poll(() => amount(page).inputValue()).toBe('120')

    await pause(page)
    // The delay keeps the answer back until the user has moved on to the order.
    service.world.faults.push({ path: '/fapiao/submit/', delay: 2500, times: 1 })
    await tap(page, '提交')
    await pause(page)
    await tap(page, '确认')
    await lookAtOrder(page, service)
    await page.getByRole('alert').getByText('申请成功').waitFor()
    // The outcome is told in passing, and the user stays on the order. The dialog with its way
    // back to the wallet waits on the form.
    expect(page.url()).toContain('/order/detail')
    await page.goBack()
    await pause(page)
    await answer(page, '申请成功', '返回')
    await page.waitForURL(/wallet\/juhe/)
  },
)
