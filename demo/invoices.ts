/*
 * Keeps a demo merchant's invoices and carries out what can be asked about them: applying,
 * voiding, withdrawing either request and sending again. The status of an invoice decides what is
 * possible; `optionsOf` offers it, and the operations check it again by the same rules. Each
 * operation makes its checks before it changes the invoice, so a refusal leaves it as it was.
 * Applications and requests to void get a waiting status first, and `become` settles them later.
 * Amounts are in fen.
 */
import {
  INVOICE_STATUS_APPLYING as APPLYING,
  INVOICE_STATUS_FAIL as FAILED,
  INVOICE_STATUS_INVOICED as INVOICED,
  INVOICE_STATUS_NULLIFY as VOID,
  INVOICE_STATUS_REVOKE as WITHDRAWN,
  INVOICE_STATUS_VOID_BEGIN as VOIDING,
  INVOICE_STATUS_VOID_FAIL as VOID_FAILED,
  INVOICE_TITLE_TYPE_ELECTRONIC_SPECIAL as COMPANY,
  INVOICE_TYPE_PLAIN as PAPER,
  INVOICE_TYPE_SPECIAL as SPECIAL,
} from '@/lib/const/invoice'
import type { InvoiceOption } from '@/types/invoice'
import dayjs from 'dayjs'
import { found, refuse } from './reply'
import {
  type DemoInvoice,
  invoiceReasons,
  noDetails,
  seedInvoices,
  seedKinds,
  titleTypes,
} from './seed/invoices'
import { seedWallets } from './seed/logistics'
import type { Fields } from './service'
import { seconds, wait } from './time'
import { chargesOf, fenOf, sumOf } from './wallets'
import type { Merchant } from './world'

/** How many times a month a merchant may ask to void an invoice. */
export const VOID_CHANCES = 5
/** Seconds for which a charge can still be refunded, so that it can't be invoiced yet. */
const SETTLING = 48 * 3600

const isPaper = ({ type }: DemoInvoice) => type === PAPER
/**
 * An invoice that could not be voided is still valid, so it can be sent again or, unless it is
 * final, be voided in another attempt.
 */
const isIssued = ({ status }: DemoInvoice) => [INVOICED, VOID_FAILED].includes(status)
const isVoidable = (invoice: DemoInvoice) => isIssued(invoice) && !invoice.isFinal

export const invoicesOf = (merchant: Merchant) => merchant.part(seedInvoices).invoices

/**
 * Ids are compared as text because the fields of a request are strings. A missing `invoice_id`
 * matches nothing and is refused like an unknown one.
 */
export const invoiceOf = (merchant: Merchant, { invoice_id }: Fields) =>
  found(
    invoicesOf(merchant).find(({ id }) => String(id) === invoice_id),
    '发票不存在',
  )

/** What can still be invoiced, in fen, and its period. Negative if an invoiced delivery was refunded. */
export function openForInvoices(merchant: Merchant) {
  const until = seconds() - SETTLING
  const charges = chargesOf(merchant, merchant.part(seedWallets).juhe).filter(({ time }) => time < until)
  // Failed, withdrawn and voided invoices free their amount again; those still waiting for an
  // answer keep it. With charges of 50000 fen, an issued invoice of 20000 and a withdrawn one of
  // 10000, 30000 remain open.
  const taken = invoicesOf(merchant).filter(({ status }) => ![FAILED, WITHDRAWN, VOID].includes(status))
  // The last charge gives the start of the period, which relies on `chargesOf` listing the newest
  // first. Without charges the period is empty, from `until` to `until`.
  return { amount: sumOf(charges) - sumOf(taken), from: charges.at(-1)?.time ?? until, to: until }
}

export function voidChancesLeft(merchant: Merchant) {
  const month = dayjs().startOf('month').unix()
  // Counts requests, not voided invoices: one that was withdrawn has still used up a chance. Two
  // requests this month leave 3 of 5.
  const asked = merchant.part(seedInvoices).voidRequests.filter((time) => time >= month)
  return Math.max(VOID_CHANCES - asked.length, 0)
}

/** What the merchant can do with an invoice. For "nothing" the service sends an empty list, "" or null. */
export function optionsOf(invoice: DemoInvoice): InvoiceOption[] | '' | undefined {
  const resend = { flag: 'resend', flag_text: '重发发票' }
  const repeal = { flag: 'repeal', flag_text: '申请作废' }
  if (isIssued(invoice)) {
    // Can be an empty list, for a paper invoice that is final.
    return [...(isPaper(invoice) ? [] : [resend]), ...(isVoidable(invoice) ? [repeal] : [])]
  }
  const others: Record<number, InvoiceOption[] | ''> = {
    [APPLYING]: [{ flag: 'retract', flag_text: '撤销申请' }],
    [FAILED]: [
      { flag: 'checkDetail', flag_text: '查看详情' },
      { flag: 'open', flag_text: '重新申请' },
    ],
    [VOIDING]: [{ flag: 'cancelRepeal', flag_text: '撤销作废' }],
    [WITHDRAWN]: '',
  }
  // A voided invoice has no entry above, so the result is undefined.
  return others[invoice.status]
}

/** The reason given, which must be one of those offered. */
function reasonFor(operation: string, { reason = '', reason_code = '' }: Fields) {
  // The code must be among those offered for the operation, 99 included. With 99 the merchant's
  // own words are accepted; with another code the text has to equal the one offered.
  const offered = invoiceReasons[operation]?.[reason_code]
  const isOwn = reason_code === '99'
  if (!offered || !reason.trim() || (!isOwn && reason !== offered)) throw refuse('请选择原因')
  if (reason.length > 50) throw refuse('原因最多50个字')
  return reason
}

function emailOf({ email = '' }: Fields) {
  // Removes spaces inside the address too, not just around it.
  const address = email.replace(/\s/g, '')
  if (!/^[^@]+@[^@]+\.[^@]+$/.test(address)) throw refuse('电子邮箱格式不正确')
  return address
}

const needed = {
  title: '抬头名称',
  company_tax_no: '公司税号',
  bank: '公司开户行',
  bank_no: '开户行卡号',
  company_address: '公司地址',
  company_tel: '公司电话',
}

/** Stores an application for an invoice. The limits that the form shows hold here too. */
export function applyForInvoice(merchant: Merchant, fields: Fields) {
  const kind = found(
    merchant.part(seedKinds).find(({ value }) => value === fields.type),
    '发票类型不存在',
  )
  const header = found(
    titleTypes.find(({ value }) => value === fields.title_type && kind.allow_title_types.includes(value)),
    `${kind.title}不支持该抬头类型`,
  )
  if (kind.stock <= 0) throw refuse(`${kind.title}数量不足，暂时无法开票`)

  const amount = fenOf(fields.amount)
  if (!amount) throw refuse('请填写正确的开票金额')
  // The limit is in yuan and `amount` in fen. With the default of 10000 yuan, 1000000 fen pass and
  // 1000001 are refused.
  const limit = Number(kind.max_value || 10_000)
  if (amount > limit * 100) throw refuse(`单张开票最大金额${limit}元`)
  const open = openForInvoices(merchant)
  if (amount > open.amount) throw refuse('开票金额超过可开总额，请修改后重新提交')

  const isCompany = Number(header.value) === COMPANY
  const isSpecial = Number(kind.value) === SPECIAL
  // Starts from a copy of the blank details, so fields that are skipped below keep their blank
  // value and the shared object isn't changed.
  const form = { ...noDetails, email: emailOf(fields) }
  // A title for a person needs the name alone, a company's ordinary invoice also the tax number,
  // and a company's special invoice all six fields. The first one missing is named in the refusal.
  for (const [field, name] of Object.entries(needed) as [keyof typeof needed, string][]) {
    // Drops details that don't appear on this kind of invoice.
    if (field !== 'title' && !(isCompany && (isSpecial || field === 'company_tax_no'))) continue
    const value = fields[field]?.trim()
    if (!value) throw refuse(`请填写${name}`)
    form[field] = value
  }

  // The new id is one above the highest so far, and 8001 if there are no invoices yet.
  const invoices = invoicesOf(merchant)
  const invoice: DemoInvoice = {
    ...form,
    id: Math.max(...invoices.map(({ id }) => id), 8_000) + 1,
    ctime: seconds(),
    status: APPLYING,
    type: Number(kind.value),
    title_type: Number(header.value),
    amount,
    from: open.from,
    to: open.to,
  }
  invoices.unshift(invoice)
  kind.stock -= 1
  // Not awaited, so the request is answered while the invoice is still being applied for.
  void become(merchant, invoice, INVOICED)
}

/** The tax office answers after a while, unless the request was withdrawn. */
async function become(merchant: Merchant, invoice: DemoInvoice, status: number) {
  // Remembers the status at the time of the call, so callers have to set the waiting status first.
  // If a withdrawal changes it during the wait, the late answer is dropped.
  const { status: before } = invoice
  await wait(merchant, 3)
  if (invoice.status === before) invoice.status = status
}

export function withdrawApplication(invoice: DemoInvoice) {
  if (invoice.status !== APPLYING) throw refuse('发票已处理，不能撤销申请')
  invoice.status = WITHDRAWN
}

export function requestVoid(merchant: Merchant, invoice: DemoInvoice, fields: Fields) {
  if (!isIssued(invoice)) throw refuse('当前状态不能申请作废')
  if (!isVoidable(invoice)) throw refuse('发票已超过可作废期限')
  if (!voidChancesLeft(merchant)) throw refuse('本月作废次数已用完')
  invoice.reason = reasonFor('repeal', fields)
  invoice.status = VOIDING
  // Reached only after the reason was accepted, so a refused request costs no chance.
  merchant.part(seedInvoices).voidRequests.push(seconds())
  void become(merchant, invoice, VOID)
}

export function withdrawVoidRequest(invoice: DemoInvoice) {
  if (invoice.status !== VOIDING) throw refuse('作废申请已处理，不能撤销')
  // The request stays in `voidRequests`, and the pending `become` finds another status than it
  // remembers and does nothing.
  invoice.status = INVOICED
}

export function resendInvoice(invoice: DemoInvoice, fields: Fields) {
  if (!isIssued(invoice)) throw refuse('当前状态不能重发发票')
  if (isPaper(invoice)) throw refuse('纸质发票不能通过邮件重发，请联系客服')
  const email = emailOf(fields)
  // Called for its checks alone. The new address is stored only after they pass.
  reasonFor('resend', fields)
  invoice.email = email
}
