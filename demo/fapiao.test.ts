/*
 * Tests invoices through the real API client against a demo service that starts anew for each
 * test. The helpers build on one another: `apply` submits the draft that the service itself
 * offers, and `open` reads from that draft how much may still be invoiced. Most tests compare this
 * amount before and after a step. Some reach into the merchant's state directly, to set stock,
 * pace or charges that no call here could set.
 */
import { createPinia } from 'pinia'
import { createApp } from 'vue'
import { createMemoryHistory, createRouter } from 'vue-router'
import { beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest'
import { $api } from '@/api'
import FormPage from '@/pages/invoice/form/parts/FormPage.vue'
import type { InvoiceConfig, InvoiceRecord } from '@/types/invoice'
import { invoicesOf } from './invoices'
import { seedKinds } from './seed/invoices'
import { seedWallets } from './seed/logistics'
import { signIn, startDemo } from './testing'
import { seconds, seedPace } from './time'
import type { Merchant } from './world'

let merchant: Merchant

beforeEach(async () => {
  merchant = (await startDemo()).merchants[0]!
})

const post = async <T = InvoiceRecord>(path: string, fields: Record<string, unknown> = {}) =>
  (await $api.call<T>(`/fapiao/${path}/`, { module: 'juhe', ...fields })).data!
/**
 * Only the first page, so `rowIn` finds no invoice further back.
 */
const rows = async () => (await post<{ data: InvoiceRecord[] }>('getlist', { page: 1 })).data
/**
 * Replies carry the status as a string such as "10", hence the conversion. The first match counts,
 * and the seed must hold one, or the caller fails on undefined.
 */
const rowIn = async (status: number) => (await rows()).find((row) => Number(row.status) === status)!
const draft = () => post('getSubmitTplData', { invoice_id: 0 })
const open = async () => Number((await draft()).able_total_amount)
/**
 * The draft is complete enough to be accepted as it is. `own` comes last, so a test replaces just
 * the fields that it is about.
 */
const apply = async (own: Partial<InvoiceRecord> = {}) =>
  post('submit', { ...(await draft()), amount: '100.10', ...own })

const wrongTitle = { reason: '发票抬头有误', reason_code: '1' }
const notReceived = { reason: '未收到邮件', reason_code: '1' }

test('what is applied for is no longer open, and comes back when the application is withdrawn', async () => {
  const before = await open()
  await apply()
  // Subtracting 100.1 may leave a rounding error, so this comparison is approximate. After the
  // withdrawal the very same amount must be back, and `toBe` fits.
  expect(await open()).toBeCloseTo(before - 100.1)
  const [row] = await rows()
  expect(row).toMatchObject({ amount: '100.10', status_tag: '申请中', option: [{ flag: 'retract' }] })
  await post('retract', { invoice_id: row!.id })
  expect(await open()).toBe(before)
  await expect(post('retract', { invoice_id: row!.id })).rejects.toMatchObject({
    message: '发票已处理，不能撤销申请',
  })
})

test('an invoice is issued, voided, and its amount applied for again', async () => {
  // Issuing and voiding happen some time after the reply. This pace lets them finish within the
  // time that `expect.poll` waits.
  merchant.part(seedPace).minute = 0
  const before = await open()
  await apply({ amount: before })
  await expect.poll(async () => (await rows())[0]!.status).toBe('10')
  // The whole open amount is taken, so even 0.01 more is too much.
  await expect(apply({ amount: '0.01' })).rejects.toMatchObject({ message: expect.stringContaining('超过') })

  const { id } = (await rows())[0]!
  // Read before the request to void, which uses up one of the remaining times.
  const { repeal_leave_num } = await draft()
  await post('repeal', { invoice_id: id, ...wrongTitle })
  await expect.poll(async () => (await rows())[0]!.status).toBe('99')
  expect(await draft()).toMatchObject({
    able_total_amount: before.toFixed(2),
    repeal_leave_num: Number(repeal_leave_num) - 1,
  })
  // Needs no `expect`: a refusal would reject and fail the test.
  await apply({ amount: before })
})

test('charges of the last two days are not open yet', async () => {
  const before = await open()
  const { charges } = merchant.part(seedWallets).juhe
  // One charge on either side of the 48 hours. Amounts are in hundredths: the charge of 49 hours
  // ago has 4900 and adds 49 to the open amount, while the 4700 of 47 hours ago must not count
  // yet.
  for (const hours of [47, 49]) {
    charges.push({ time: seconds() - hours * 3600, amount: hours * 100, type: 'delivery', text: '' })
  }
  expect(await open()).toBeCloseTo(before + 49)
})

describe('an application is refused', () => {
  // Each row spoils one thing in a valid draft and names a part of the expected message. 10000.01
  // breaks the limit for a single invoice, whereas 9999 keeps within it and fails only because
  // less than that is open. Type 2 can't be applied for, though the list holds older invoices of
  // that type.
  test.each<[Partial<InvoiceRecord>, string]>([
    [{ amount: '' }, '开票金额'],
    [{ amount: '0.00' }, '开票金额'],
    [{ amount: '-5' }, '开票金额'],
    [{ amount: '1.005' }, '开票金额'],
    [{ amount: '10000.01' }, '单张开票最大金额10000元'],
    [{ amount: '9999' }, '超过可开总额'],
    [{ type: 3 }, '数量不足'],
    [{ type: 2 }, '发票类型不存在'],
    [{ type: 1, title_type: 0 }, '抬头类型'],
    [{ type: 1, bank_no: '' }, '开户行'],
    [{ company_tax_no: '' }, '公司税号'],
    [{ title: ' ' }, '抬头名称'],
    [{ email: 'caiwu' }, '电子邮箱'],
  ])('%j', async (own, message) => {
    const before = await open()
    await expect(apply(own)).rejects.toMatchObject({ message: expect.stringContaining(message) })
    // A refused application must not reserve any of the amount.
    expect(await open()).toBe(before)
  })

  test('once the last number of its kind is taken', async () => {
    // The draft's type is the first kind, so the first application takes its last number and the
    // second finds none.
    merchant.part(seedKinds)[0]!.stock = 1
    await apply({ amount: '1' })
    await expect(apply({ amount: '1' })).rejects.toMatchObject({
      message: '电子普通发票数量不足，暂时无法开票',
    })
  })
})

test('a personal header carries no company’s number', async () => {
  // The draft comes with a company's tax number, which is sent along here. The service has to drop
  // it for a personal header.
  await apply({ title_type: 0, title: '林青禾' })
  const { id } = (await rows())[0]!
  expect(await post('getDetail', { invoice_id: id })).toMatchObject({
    title: '林青禾',
    company_tax_no: undefined,
  })
})

test('void requests run out, and a withdrawn one leaves the invoice valid', async () => {
  const { id } = await rowIn(10)
  const before = await open()
  // The count is read once, at the start. Each round asks for voiding and withdraws it, which
  // restores the invoice but not the used-up request, so after `left` rounds none remains.
  for (let left = Number((await draft()).repeal_leave_num); left > 0; left--) {
    await post('repeal', { invoice_id: id, ...wrongTitle })
    await post('cancelRepeal', { invoice_id: id })
  }
  expect((await rows()).find((row) => row.id === id)!.status).toBe('10')
  expect(await open()).toBe(before)
  await expect(post('repeal', { invoice_id: id, ...wrongTitle })).rejects.toMatchObject({
    message: '本月作废次数已用完',
  })
})

describe('what an invoice doesn’t allow is refused', () => {
  // The number is the status of the invoice to try. A reason must fit its code: "随便" fails with
  // code 1, although that code is fine with its own text. Code 99 takes free text, but not a
  // blank.
  test.each([
    ['repeal', 0, wrongTitle, '当前状态'],
    ['repeal', 10, { reason: '', reason_code: '' }, '原因'],
    ['repeal', 10, { reason: ' ', reason_code: '99' }, '原因'],
    ['repeal', 10, { reason: '随便', reason_code: '1' }, '原因'],
    ['cancelRepeal', 10, {}, '不能撤销'],
    ['resend', 30, { email: 'a@b.cn', ...notReceived }, '当前状态'],
    ['resend', 10, { email: 'a@', ...notReceived }, '电子邮箱'],
    ['resend', 10, { email: 'a@b.cn' }, '原因'],
  ])('%s in state %i with %j', async (path, status, fields, message) => {
    const { id } = await rowIn(status)
    await expect(post(path, { invoice_id: id, ...fields })).rejects.toMatchObject({
      message: expect.stringContaining(message),
    })
    // The invoice still leads those of its status, so the refused call hasn't moved it to another.
    expect((await rowIn(status)).id).toBe(id)
  })

  test('an old one can’t be voided, nor a paper one sent by e-mail', async () => {
    // The second page holds older invoices, whose term for voiding is over.
    const { data } = await post<{ data: InvoiceRecord[] }>('getlist', { page: 2 })
    await expect(post('repeal', { invoice_id: data[0]!.id, ...wrongTitle })).rejects.toMatchObject({
      message: '发票已超过可作废期限',
    })
    const paper = (await rows()).find(({ type }) => type === 2)!
    await expect(
      post('resend', { invoice_id: paper.id, email: 'a@b.cn', ...notReceived }),
    ).rejects.toMatchObject({ message: expect.stringContaining('纸质发票') })
  })
})

test('a resent invoice keeps its new address', async () => {
  const { id } = await rowIn(10)
  // Code 99 allows a reason in one's own words. The capitals in the address must survive.
  await post('resend', { invoice_id: id, email: 'New@Shop.cn', reason: '换了邮箱', reason_code: '99' })
  expect(await post('getDetail', { invoice_id: id })).toMatchObject({ email: 'New@Shop.cn' })
})

test('who may not pay into the wallet sees no invoices', async () => {
  await signIn('dianyuan')
  await expect(post<InvoiceConfig>('getConfig', { type: 'open' })).rejects.toMatchObject({
    message: '您没有该操作的权限',
  })
  await expect(rows()).rejects.toMatchObject({ message: '您没有该操作的权限' })
})

test('the form asks for a company’s number that the service knows of, but has never been told', async () => {
  const last = invoicesOf(merchant).find(({ title_type }) => title_type)!
  // Null stands for a number that the service has a field for but no value. The form must still
  // show the field, or nobody could fill it in.
  last.company_tax_no = null
  const router = createRouter({ history: createMemoryHistory(), routes: [{ path: '/', component: {} }] })
  const page = document.createElement('div')
  const app = createApp(FormPage, { input: {} }).use(createPinia()).use(router)
  app.mount(page)
  onTestFinished(() => app.unmount())
  // The form loads its data after mounting, so its first label has to be awaited. Once that is
  // there, the tax number's label must be there too.
  await vi.waitFor(() => expect(page.textContent).toContain('抬头名称'))
  expect(page.textContent).toContain('公司税号')
})
