import type { DetailRow } from '@/components/kit/DetailRows.vue'
import {
  INVOICE_TITLE_TYPE_ELECTRONIC_SPECIAL as COMPANY,
  INVOICE_TITLE_TYPE_PLAIN as PERSON,
  INVOICE_TYPE_ARR,
  INVOICE_TYPE_ELECTRONIC_PLAIN as PLAIN,
  INVOICE_TYPE_SPECIAL as SPECIAL,
} from '@/lib/const/invoice'
import type { InvoiceConfig, InvoiceRecord } from '@/types/invoice'
import { listOf } from '@/utils/data'
import { dateFormat } from '@/utils/date'

interface FieldRule {
  /** As the messages call it. */
  name: string
  /** Kinds and header types that ask for it. */
  kinds: number[]
  titleTypes: number[]
  /** How its row looks. */
  row?: { label: string; placeholder: string; maxLength?: number; type?: string }
}

const always = { kinds: [PLAIN, SPECIAL], titleTypes: [PERSON, COMPANY] }
const ofCompany = { kinds: [PLAIN, SPECIAL], titleTypes: [COMPANY] }
const ofSpecial = { kinds: [SPECIAL], titleTypes: [COMPANY] }

/** What is asked for. Other kinds of invoice ask for nothing. */
export const formTpl: Record<string, FieldRule> = {
  amount: { name: '发票金额', ...always },
  title: {
    name: '抬头名称',
    ...always,
    row: { label: '抬头名称', placeholder: '请填写抬头名称', maxLength: 30 },
  },
  company_tax_no: {
    name: '公司税号',
    ...ofCompany,
    row: { label: '公司税号', placeholder: '请填写纳税人识别号' },
  },
  bank: {
    name: '开户行',
    ...ofSpecial,
    row: { label: '公司开户行', placeholder: '请填写公司开户行', maxLength: 30 },
  },
  bank_no: {
    name: '银行账号',
    ...ofSpecial,
    row: { label: '开户行卡号', placeholder: '请填写开户行卡号', maxLength: 30, type: 'tell' },
  },
  company_address: {
    name: '公司地址',
    ...ofSpecial,
    row: { label: '公司地址', placeholder: '请填写公司地址', maxLength: 50 },
  },
  company_tel: {
    name: '公司电话',
    ...ofSpecial,
    row: { label: '公司电话', placeholder: '请填写公司电话', type: 'tell' },
  },
  email: {
    name: '电子邮箱',
    ...always,
    row: { label: '电子邮箱', placeholder: '用于向您发送电子发票', maxLength: 50 },
  },
  reason: { name: '作废原因', ...always },
}

export const companyFields = ['company_tax_no', 'bank', 'bank_no', 'company_address', 'company_tel']

/** Whether this kind of invoice, with this header, asks for the field. */
export function isAsked(field: string, { type, title_type }: InvoiceRecord) {
  if (!Object.hasOwn(formTpl, field)) return false
  const { kinds, titleTypes } = formTpl[field]!
  return kinds.includes(Number(type || 0)) && titleTypes.includes(Number(title_type || 0))
}

/** The record as the form edits it and sends it back: whole, and with a text for whatever is empty. */
export function fillForm(loaded: InvoiceRecord): InvoiceRecord {
  const form: InvoiceRecord = { ...loaded, module: 'juhe' }
  for (const field of ['receiver_name', 'phone', 'receiver_address', 'amount', 'title']) form[field] ??= ''
  return Object.fromEntries(Object.entries(form).map(([field, value]) => [field, value ?? '']))
}

export const kindOf = ({ types = [] }: InvoiceConfig, type: unknown) =>
  types.find(({ value }) => String(value) === String(type || 0))

/** Header types that a kind of invoice allows; all of them for a kind that isn't offered. */
export function filterTitleTypes(config: InvoiceConfig, type: unknown) {
  const { title_types = [] } = config
  const kind = kindOf(config, type)
  if (!kind) return title_types
  const allowed = listOf(kind.allow_title_types).map(String)
  return title_types.filter(({ value }) => allowed.includes(String(value)))
}

/** The header type of the loaded record as far as the kind allows it. */
export function titleTypeFor(config: InvoiceConfig, type: unknown, loaded: unknown) {
  const allowed = filterTitleTypes(config, type)
  return (allowed.find(({ value }) => Number(value) === Number(loaded)) ?? allowed[0])?.value ?? ''
}

/** What was typed as an amount, up to the first sign that doesn't belong to it. */
export const typedAmount = (text: string) => /\d+(\.\d{0,2})?/.exec(text)?.[0] ?? ''

/** Yuan that can still be invoiced. A refund can leave less than nothing. */
export const openTotal = ({ able_total_amount: total }: InvoiceRecord) => (Number(total) < 0 ? 0 : total || 0)

/** Keeps an amount within what one invoice may hold and what is open at all, and tells which limit has cut it. */
export function limitAmount(amount: string, maxValue: string | number, maxAmount: string | number) {
  let fault = ''
  if (Number(amount) > Number(maxValue)) {
    amount = String(maxValue)
    fault = `单张开票最大金额${maxValue}元`
  }
  if (Number(amount) > Number(maxAmount)) {
    // With nothing open the amount is as good as not typed.
    amount = Number(maxAmount) ? String(maxAmount) : ''
    fault = `可开票总额度为${maxAmount}元`
  }
  return { amount, fault }
}

const monthAndDay = (date = '') => dateFormat(new Date(date.replaceAll('-', '/')), 'MM/dd')

/** The days whose spending is open for invoices. */
export const periodText = ({ start_date, end_date }: InvoiceRecord) =>
  (start_date === end_date ? '' : `${monthAndDay(start_date)} - `) + monthAndDay(end_date)

/** What the merchant confirms before the invoice is applied for. */
export function summaryOf(form: InvoiceRecord): DetailRow[] {
  const { type, title_type, amount, email, company_tax_no, title } = form
  const rows: DetailRow[] = [
    { label: '发票类型:', text: INVOICE_TYPE_ARR[String(type)] },
    { label: '开票金额:', text: `${amount}元` },
    { label: '接收邮箱:', text: email },
  ]
  if (Number(type) !== SPECIAL) {
    // Still in the record, but no longer on the form
    const isPersonal = String(title_type) === String(PERSON)
    if (company_tax_no && !isPersonal) rows.push({ label: '税号:', text: company_tax_no })
    return [...rows, { label: '抬头:', text: title }]
  }
  return [
    ...rows,
    { label: '公司税号：', text: company_tax_no },
    { label: '公司抬头：', text: title },
    { label: '公司开户行：', text: form.bank },
    { label: '开户行卡号：', text: form.bank_no },
    { label: '公司地址：', text: form.company_address },
    { label: '公司电话：', text: form.company_tel },
  ]
}
