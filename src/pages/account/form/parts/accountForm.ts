import { ACCOUNT_TYPE_ADMIN_SUP, ACCOUNT_TYPE_MAP } from '@/lib/const/account'
import type { AccountInfo } from '@/types/account'
import { groupMobile, plainMobile } from '@/utils/mobile'

export const switches = [
  'query_all_shop',
  'query_order_fee',
  'wallet_query_balance',
  'wallet_juhe_recharge',
] as const
type Switches = Record<(typeof switches)[number], number>

export interface AccountForm extends Switches {
  /** Number of the role, a key of `ACCOUNT_TYPE_MAP`. */
  type: number
  /** Ids of rights, with commas between them. */
  access: string
  real_name: string
  account_name: string
  /** With spaces between groups of digits: "138 0013 8000". */
  mobile: string
  /** Empty: the password stays as it is. */
  password: string
  /** "0" for all shops, otherwise their ids with commas between them. Empty if the user has chosen none. */
  shop_id: string
}

export const newAccount: AccountInfo = {
  access: ACCOUNT_TYPE_MAP[ACCOUNT_TYPE_ADMIN_SUP]!.access,
  other_access: { query_order_fee: 1 },
}

/** The form, filled in from an account. */
export function fillForm(account: AccountInfo): AccountForm {
  const own = account.other_access ?? {}
  return {
    ...(Object.fromEntries(switches.map((name) => [name, Number(own[name] ?? 0)])) as Switches),
    type: Number(account.type ?? ACCOUNT_TYPE_ADMIN_SUP),
    access: String(account.access ?? ''),
    real_name: String(account.real_name ?? ''),
    account_name: String(account.account_name ?? ''),
    mobile: groupMobile(account.mobile) ?? '',
    password: '',
    shop_id: String(account.shop_id || '0'),
  }
}

/** The first mistake in the form, as a text for the user. A new account needs a password. */
export function findFault(form: AccountForm, { isNew = false } = {}) {
  const mobile = plainMobile(form.mobile)
  const faults: [boolean, string][] = [
    [!form.shop_id, '请选择管辖门店'],
    [!form.real_name, '请输入员工称呼'],
    [!form.account_name, '请输入登录账号'],
    [
      !/^(?!\d+$)[A-Za-z\d]{5,20}$/.test(form.account_name),
      '登录账号格式不正确(仅支持5-20位字母或数字字母组合)',
    ],
    [!mobile, '请输入手机号'],
    [!/^1\d{10}$/.test(mobile), '手机号码格式不正确'],
    [isNew && !form.password, '请输入密码'],
  ]
  return faults.find(([isWrong]) => isWrong)?.[1]
}

/** The account as it is sent. */
export const submitFields = (form: AccountForm) => ({ ...form, mobile: plainMobile(form.mobile) })
