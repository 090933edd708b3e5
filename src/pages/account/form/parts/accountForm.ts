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
  real_name: string
  account_name: string
  /** With spaces between groups of digits: "138 0013 8000". */
  mobile: string
  /** Empty: the password stays as it is. */
  password: string
  /** Ids of the shops that the account works for. */
  shops: number[]
}

export const newAccount: AccountInfo = { other_access: { query_order_fee: 1 } }

/** The shops that an account works for. An account without any existing shop works for all shops. */
export function managedShops({ shop_id = '' }: AccountInfo, all: number[]) {
  const own = String(shop_id).split(',').map(Number)
  const managed = all.filter((id) => own.includes(id))
  return managed.length ? managed : all
}

/** The form, filled in from an account. */
export function fillForm(account: AccountInfo, allShops: number[]): AccountForm {
  const own = account.other_access ?? {}
  return {
    ...(Object.fromEntries(switches.map((name) => [name, Number(own[name] ?? 0)])) as Switches),
    type: Number(account.type ?? ACCOUNT_TYPE_ADMIN_SUP),
    real_name: String(account.real_name ?? ''),
    account_name: String(account.account_name ?? ''),
    mobile: groupMobile(account.mobile) ?? '',
    password: '',
    shops: managedShops(account, allShops),
  }
}

/** The first mistake in the form, as a text for the user. A new account needs a password. */
export function findFault(form: AccountForm, { isNew = false, needsShops = false } = {}) {
  const mobile = plainMobile(form.mobile)
  const faults: [boolean, string][] = [
    [needsShops && !form.shops.length, '请选择管辖门店'],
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

interface Staff {
  /** The account as the service has it; without an id for a new account. */
  loaded: AccountInfo
  allShops: number[]
  /** Whether the signed-in user may choose the shops. If not, `shop_id` is sent back unchanged. */
  isAdmin: boolean
}

export function submitFields(form: AccountForm, { loaded, allShops, isAdmin }: Staff) {
  const { shops, mobile, ...fields } = form
  const keepsRole = loaded.id && form.type === Number(loaded.type)
  const chosenShops = shops.length === allShops.length ? 0 : shops.join()
  return {
    ...fields,
    id: loaded.id ?? 0,
    access: String((keepsRole ? loaded.access : ACCOUNT_TYPE_MAP[form.type]?.access) ?? ''),
    mobile: plainMobile(mobile),
    shop_id: isAdmin ? chosenShops : (loaded.shop_id ?? ''),
  }
}
