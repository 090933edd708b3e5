import type { Fields } from '@/api/HttpRequest'
import { orderRoot } from '@/api/orderRoot'
import {
  ORDER_CLAIM_DAMAGE_PROVES,
  ORDER_CLAIM_LOGISTIC_AUTO,
  ORDER_CLAIM_MAP,
  ORDER_CLAIM_ORDER_PROVES,
  ORDER_CLAIM_VALUE_PROVES,
} from '@/lib/const/claim'
import type { ClaimApplication, ClaimChoice, ClaimPayee } from '@/types/claim'
import { listOf, writeJson } from '@/utils/data'

/** A claim with all the fields that the form's inputs need. */
export interface ClaimForm extends ClaimApplication {
  order_id: string
  linkman: string
  contact_phone: string
  apply_claim_amount: string | number
  apply_desc: string
  able_pay_type: ClaimChoice
  pay_info: ClaimPayee
}

interface PayeeField {
  field: keyof ClaimPayee
  label: string
  placeholder: string
  /** The message when the field is empty. */
  missing: string
  type?: string
}

const alipay: PayeeField[] = [
  {
    field: 'pay_account_name',
    label: '真实姓名',
    placeholder: '输入支付宝对应的真实姓名',
    missing: '请填写支付宝姓名',
  },
  { field: 'pay_account_no', label: '支付宝账号', placeholder: '请填写', missing: '请填写支付宝账号' },
]
const bank: PayeeField[] = [
  { field: 'claim_pay_cardholder', label: '户名', placeholder: '请输入', missing: '请填写银行户名' },
  {
    field: 'claim_pay_card_no',
    label: '银行卡号',
    placeholder: '请输入银行卡号',
    missing: '请填写银行卡号',
    type: 'tell',
  },
  { field: 'claim_pay_bank', label: '收款银行', placeholder: '请填写收款银行', missing: '请填写收款银行' },
  {
    field: 'claim_pay_branch_bank',
    label: '开户支行',
    placeholder: '请填写开户支行',
    missing: '请填写开户支行',
  },
  {
    field: 'pay_reserve_phone',
    label: '预留手机号',
    placeholder: '请输入银行预留手机号',
    missing: '请填写预留电话',
    type: 'tell',
  },
]

export const isAlipay = ({ able_pay_type }: ClaimForm) => able_pay_type.value === 'alipay'
/** The fields of the account that gets the money. */
export const payeeFields = (form: ClaimForm) => (isAlipay(form) ? alipay : bank)

const missingProofs = {
  [ORDER_CLAIM_ORDER_PROVES]: '请上传订单截图',
  [ORDER_CLAIM_DAMAGE_PROVES]: '请上传索赔证明',
  [ORDER_CLAIM_VALUE_PROVES]: '请上传物品价值图片',
} as const
const proofNames = Object.keys(missingProofs) as (keyof typeof missingProofs)[]

/** The proofs that are needed for the chosen reason. */
export const proofsOf = ({ logistic_mode, claim_type }: ClaimForm) =>
  ORDER_CLAIM_MAP[logistic_mode || ORDER_CLAIM_LOGISTIC_AUTO]?.[claim_type.value] ?? []

const fillChoice = (given?: Partial<ClaimChoice>): ClaimChoice => ({
  ...given,
  options: listOf(given?.options),
  value: given?.value ?? '',
})

/** Adds missing fields to the service's record, and changes that record itself. */
export function fillClaim(record: Partial<ClaimApplication>, orderId = ''): ClaimForm {
  const { apply_claim_amount: amount, pay_info: payee } = record
  const known = payee?.claim_pay_type === 'bank' ? bank : alipay
  // The record can hold fields of both kinds of account; only those of the stored kind are valid.
  const account = [...alipay, ...bank].map((row) => [
    row.field,
    known.includes(row) ? (payee?.[row.field] ?? '') : '',
  ])
  return Object.assign(record, {
    order_id: record.order_id || orderId,
    logistic_mode: record.logistic_mode ?? ORDER_CLAIM_LOGISTIC_AUTO,
    linkman: record.linkman ?? '',
    contact_phone: record.contact_phone ?? '',
    apply_claim_amount: Number(amount) < 0 ? '' : (amount ?? ''),
    apply_desc: record.apply_desc ?? '',
    claim_type: fillChoice(record.claim_type),
    goods_type: fillChoice(record.goods_type),
    able_pay_type: fillChoice(record.able_pay_type),
    order_proves: listOf(record.order_proves),
    damage_proves: listOf(record.damage_proves),
    value_proves: listOf(record.value_proves),
    pay_info: {
      ...payee,
      ...Object.fromEntries(account),
      claim_pay_bank_account_type: payee?.claim_pay_bank_account_type === 'private' ? 'private' : 'public',
    } as ClaimPayee,
  })
}

/** The message about the first thing that keeps the claim from being sent. */
export function findFault(form: ClaimForm) {
  const checks: [unknown, string][] = [
    [form.linkman, '请输入申请人姓名'],
    [form.contact_phone, '请输入联系电话'],
    [form.goods_type.value, '请选择物品种类'],
    [form.claim_type.value, '请选择申请原因'],
    [form.apply_desc, '申请说明不能为空'],
    [Number(form.apply_claim_amount) > 0, '索赔金额必须大于0'],
    ...proofsOf(form).map(({ value }): [unknown, string] => [form[value].length, missingProofs[value]]),
    ...payeeFields(form).map(({ field, missing }): [unknown, string] => [form.pay_info[field], missing]),
  ]
  return checks.find(([isThere]) => !isThere)?.[1]
}

/** Only the chosen account is sent; the form keeps the other one in case the user switches back. */
function encodePayee(form: ClaimForm) {
  const isOfAlipay = (name: string) => alipay.some(({ field }) => field === name)
  const account = Object.entries(form.pay_info).map(([name, value]) => [
    name,
    isOfAlipay(name) === isAlipay(form) ? value : '',
  ])
  return {
    ...Object.fromEntries(account),
    claim_pay_type: isAlipay(form) ? 'alipay' : 'bank',
    claim_pay_bank_account_type: form.pay_info.claim_pay_bank_account_type,
  }
}

/** The fields of a request can't hold objects. */
const isPlain = (value: unknown) =>
  [value].flat().every((part) => part !== undefined && typeof part !== 'object')

/** The claim as the service expects it: the order id without the "e" of the second back end. */
export function encodeClaim(form: ClaimForm): Fields {
  const plain = Object.entries(form).filter(([field, value]) => field !== 'claim_reason' && isPlain(value))
  // Pictures that still have a `file` were never uploaded: they belong to a reason that is no longer chosen.
  const proofs = proofNames.map((name) => [name, writeJson(form[name].filter(({ file }) => !file))])
  return {
    ...Object.fromEntries([...plain, ...proofs]),
    order_id: orderRoot(form.order_id).orderId,
    claim_type: form.claim_type.value,
    goods_type: form.goods_type.value,
    pay_info: writeJson(encodePayee(form)),
  }
}
