import {
  INVOICE_STATUS_APPLYING as APPLYING,
  INVOICE_STATUS_FAIL as FAILED,
  INVOICE_STATUS_INVOICED as INVOICED,
  INVOICE_STATUS_NULLIFY as VOID,
  INVOICE_STATUS_REVOKE as WITHDRAWN,
  INVOICE_STATUS_VOID_BEGIN as VOIDING,
  INVOICE_STATUS_VOID_FAIL as VOID_FAILED,
  INVOICE_TITLE_TYPE_ELECTRONIC_SPECIAL as COMPANY,
  INVOICE_TITLE_TYPE_PLAIN as PERSON,
  INVOICE_TYPE_ELECTRONIC_PLAIN as PLAIN,
  INVOICE_TYPE_ELECTRONIC_SPECIAL as ELECTRONIC_SPECIAL,
  INVOICE_TYPE_PLAIN as PAPER,
  INVOICE_TYPE_SPECIAL as SPECIAL,
} from '@/lib/const/invoice'
import type { InvoiceChoice, InvoiceKind } from '@/types/invoice'
import { seconds } from '../time'
import type { Merchant } from '../world'
import { companyName } from './logistics'

/** What the merchant fills in. Fields that were left empty are null. */
export interface InvoiceForm {
  title: string
  company_tax_no: string | null
  bank: string | null
  bank_no: string | null
  company_address: string | null
  company_tel: string | null
  email: string | null
  receiver_name: string | null
  phone: string | null
  receiver_address: string | null
}

export interface DemoInvoice extends InvoiceForm {
  id: number
  /** Unix seconds. */
  ctime: number
  status: number
  type: number
  title_type: number
  /** Fen. */
  amount: number
  /** Unix seconds within the first day that the invoice covers; `to`: within the last one. */
  from: number
  to: number
  /** Too old to be voided. */
  isFinal?: boolean
  fail_msg?: string
  reason?: string
}

const HOUR = 3600
const DAY = 24 * HOUR

export const noDetails: InvoiceForm = {
  title: '',
  company_tax_no: null,
  bank: null,
  bank_no: null,
  company_address: null,
  company_tel: null,
  email: null,
  receiver_name: null,
  phone: null,
  receiver_address: null,
}

const company = (name: string): InvoiceForm => ({
  ...noDetails,
  title: `${companyName(name)}西湖区文三路第一分公司`,
  company_tax_no: '91330106MA1K4Q7X3B',
  email: 'caiwu@qinghe.com.cn',
})
const bankDetails = {
  bank: '中国工商银行股份有限公司杭州市西湖区高新技术开发区支行',
  bank_no: '1001234509876543210',
  company_address: '浙江省杭州市西湖区文三路398号文三数码城4幢12层1203室',
  company_tel: '0571-50801234',
}
const receiver = {
  receiver_name: '林青禾',
  phone: '13800000001',
  receiver_address: '杭州市西湖区文三路398号4幢12层',
}

/** The merchant's invoices, the newest first, and the times at which it asked to void one. */
export function seedInvoices({ name, shops }: Merchant): { invoices: DemoInvoice[]; voidRequests: number[] } {
  if (!shops.length) return { invoices: [], voidRequests: [] }
  const now = seconds()
  const firm = company(name)
  const firmWithBank = { ...firm, ...bankDetails }
  const person = { ...noDetails, title: '林青禾', email: 'lin.qinghe@qinghe.com.cn', phone: '13800000001' }
  const onPaper = { ...firm, ...receiver, email: null }

  /** An invoice: hours since the application, state, kind, made out to a company or a person, amount in fen. */
  type Row = [number, number, number, number, number, InvoiceForm, Partial<DemoInvoice>?]
  const rows: Row[] = [
    [2, APPLYING, PLAIN, COMPANY, 4_680, firm],
    [26, VOIDING, PLAIN, COMPANY, 3_520, firm, { reason: '发票抬头有误' }],
    [
      50,
      FAILED,
      SPECIAL,
      COMPANY,
      12_800,
      firmWithBank,
      { fail_msg: '公司税号与抬头名称不一致，请核对后重新申请' },
    ],
    [73, INVOICED, PLAIN, PERSON, 2_050, person],
    [99, VOID_FAILED, SPECIAL, COMPANY, 3_016, firmWithBank, { reason: '发票已认证抵扣，不能作废' }],
    [122, INVOICED, SPECIAL, COMPANY, 5_208, firmWithBank],
    [148, WITHDRAWN, PLAIN, COMPANY, 8_800, firm],
    [170, VOID, PLAIN, COMPANY, 6_600, firm, { reason: '开票金额有误' }],
    [196, INVOICED, PAPER, COMPANY, 1_990, onPaper, { isFinal: true }],
    [219, FAILED, ELECTRONIC_SPECIAL, COMPANY, 7_700, firmWithBank, { reason: '电子专票额度已用完' }],
    [243, INVOICED, PLAIN, COMPANY, 2_400, firm, { isFinal: true }],
    [290, INVOICED, PLAIN, PERSON, 1_234, person, { isFinal: true }],
  ]
  const invoices = rows.map(([hours, status, type, title_type, amount, form, own], index): DemoInvoice => {
    const ctime = now - hours * HOUR
    const time = { ctime, from: ctime - 12 * DAY, to: ctime - 2 * DAY }
    return { ...form, ...time, id: 8_100 - index, status, type, title_type, amount, ...own }
  })
  return { invoices, voidRequests: [25, 98, 169].map((hours) => now - hours * HOUR) }
}

/** The kinds of invoice to apply for. For one of them the service has no invoice numbers left. */
export const seedKinds = () =>
  [
    {
      title: '电子普通发票',
      value: String(PLAIN),
      allow_title_types: ['0', '1'],
      max_value: '10000',
      stock: 860,
    },
    { title: '专用发票', value: String(SPECIAL), allow_title_types: ['1'], max_value: '50000', stock: 35 },
    {
      title: '电子专用发票',
      value: String(ELECTRONIC_SPECIAL),
      allow_title_types: ['1'],
      max_value: '',
      stock: 0,
    },
  ] satisfies InvoiceKind[]

/** Old invoices can be of this kind, but nobody can apply for it any more. */
export const paperKind: InvoiceKind = {
  title: '纸质普通发票',
  value: String(PAPER),
  allow_title_types: ['0', '1'],
}

export const titleTypes: InvoiceChoice[] = [
  { title: '个人', value: String(PERSON) },
  { title: '公司', value: String(COMPANY) },
]

/** With code 99 the merchant types a reason. */
export const invoiceReasons: Record<string, Record<string, string>> = {
  repeal: { 1: '发票抬头有误', 2: '开票金额有误', 3: '发票类型有误', 4: '重复开票', 99: '其他原因' },
  resend: { 1: '未收到邮件', 2: '邮箱填写有误', 3: '邮件已删除', 99: '其他原因' },
}
