import type { DetailRow } from '@/components/kit/DetailRows.vue'
import { withPoint } from '@/components/kit/stepper'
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
  /** The field's name in messages to the user. */
  name: string
  /** Invoices of these kinds need the field if they are made out to one of `titleTypes`: person or company. */
  kinds: number[]
  titleTypes: number[]
  /** Texts and limits of the field's row in the form. */
  row?: { label: string; placeholder: string; maxLength?: number; type?: string }
}

const always = { kinds: [PLAIN, SPECIAL], titleTypes: [PERSON, COMPANY] }
const ofCompany = { kinds: [PLAIN, SPECIAL], titleTypes: [COMPANY] }
const ofSpecial = { kinds: [SPECIAL], titleTypes: [COMPANY] }

/** The fields of the form, and which invoices need them. Other kinds of invoice need none. */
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

/** Whether the field is needed for this kind of invoice, made out to a person or to a company (`title_type`). */
export function isAsked(field: string, { type, title_type }: InvoiceRecord) {
  if (!Object.hasOwn(formTpl, field)) return false
  const { kinds, titleTypes } = formTpl[field]!
  return kinds.includes(Number(type || 0)) && titleTypes.includes(Number(title_type || 0))
}

/** The record as the form edits and returns it: with all its fields, and an empty text for missing values. */
export function fillForm(loaded: InvoiceRecord): InvoiceRecord {
  const form: InvoiceRecord = { ...loaded, module: 'juhe' }
  // What is typed would stand behind a 0.
  if (!Number(form.amount)) form.amount = ''
  for (const field of ['receiver_name', 'phone', 'receiver_address', 'title']) form[field] ??= ''
  return Object.fromEntries(Object.entries(form).map(([field, value]) => [field, value ?? '']))
}

export const kindOf = ({ types = [] }: InvoiceConfig, type: unknown) =>
  types.find(({ value }) => String(value) === String(type || 0))

/** To whom this kind of invoice can be made out (抬头类型); for a kind that isn't offered, all choices. */
export function filterTitleTypes(config: InvoiceConfig, type: unknown) {
  const { title_types = [] } = config
  const kind = kindOf(config, type)
  if (!kind) return title_types
  const allowed = listOf(kind.allow_title_types).map(String)
  return title_types.filter(({ value }) => allowed.includes(String(value)))
}

/** The 抬头类型 of the loaded record if this kind of invoice allows it, else the first allowed one. */
export function titleTypeFor(config: InvoiceConfig, type: unknown, loaded: unknown) {
  const allowed = filterTitleTypes(config, type)
  return (allowed.find(({ value }) => Number(value) === Number(loaded)) ?? allowed[0])?.value ?? ''
}

/** The first number in the typed text, with two decimals at most. */
export const typedAmount = (text: string) => /\d+(\.\d{0,2})?/.exec(withPoint(text))?.[0] ?? ''

/** Yuan that can still be invoiced. After a refund the service can send less than 0. */
export const openTotal = ({ able_total_amount: total }: InvoiceRecord) => (Number(total) < 0 ? 0 : total || 0)

/** Limits an amount to what one invoice may hold and to what is still open. `fault` names the limit. */
export function limitAmount(amount: string, maxValue: string | number, maxAmount: string | number) {
  let fault = ''
  if (Number(amount) > Number(maxValue)) {
    amount = String(maxValue)
    fault = `单张开票最大金额${maxValue}元`
  }
  if (Number(amount) > Number(maxAmount)) {
    // If nothing can be invoiced, the field is emptied.
    amount = Number(maxAmount) ? String(maxAmount) : ''
    fault = `可开票总额度为${maxAmount}元`
  }
  return { amount, fault }
}

const monthAndDay = (date = '') => dateFormat(new Date(date.replaceAll('-', '/')), 'MM/dd')

/** The days whose spending can be invoiced. */
export const periodText = ({ start_date, end_date }: InvoiceRecord) =>
  (start_date === end_date ? '' : `${monthAndDay(start_date)} - `) + monthAndDay(end_date)

/** What the merchant confirms before the invoice is applied for. */
export function summaryOf(form: InvoiceRecord): DetailRow[] {
  const { type, amount, email, company_tax_no, title } = form
  const rows: DetailRow[] = [
    { label: '发票类型:', text: INVOICE_TYPE_ARR[String(type)] },
    { label: '开票金额:', text: `${amount}元` },
    { label: '接收邮箱:', text: email },
  ]
  if (Number(type) !== SPECIAL) {
    if (company_tax_no) rows.push({ label: '税号:', text: company_tax_no })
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
