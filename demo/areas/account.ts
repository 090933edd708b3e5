/*
 * Keeps a merchant's staff accounts: lists, reads, saves and deletes them, and shows or ends the
 * logins of the caller. The accounts sit in `merchant.accounts`, while passwords (by account id)
 * and sessions (by token) sit in `world`. A save first checks the caller's rights, then that login
 * name and mobile are free, then finds or creates the account, fills it in and sends two pushes.
 */
import { ACCOUNT_TYPE_MAP } from '@/lib/const/account'
import type { AccountInfo } from '@/types/account'
import { isSuperAdmin } from '@/utils/access'
import { watermark } from '../picture'
import { found, refuse } from '../reply'
import { area, type Call } from '../service'
import { devicesOf, endSessions } from '../session'

const ADMIN_ONLY = '仅管理员能添加和修改其他账号'
/** With this error code the client shows the message in a dialog instead of a toast. */
const TAKEN = 1002
/**
 * `readRights` stores these as numbers in `other_access`; a field that is absent or not numeric
 * becomes 0.
 */
const switches = ['query_all_shop', 'query_order_fee', 'wallet_query_balance', 'wallet_juhe_recharge']

export default area(({ main }, world) => {
  // Ids are compared as text because form fields are strings. Only the caller's own merchant is
  // searched.
  const accountOf = ({ merchant, fields }: Call) =>
    found(
      merchant.accounts.find(({ id }) => String(id) === fields.id),
      '账号不存在',
    )

  main.get('/account/index/', ({ merchant }) => ({
    data: merchant.accounts.map((account) => ({ ...account, type_name: account.type_str })),
    total: merchant.accounts.length,
  }))

  // Without an id, or with 0, the reply is the caller's own account.
  main.get('/account/detail/', (call) => (Number(call.fields.id) ? accountOf(call) : call.account))

  // Login names must be unique across all merchants, mobiles only within this one. The account
  // being edited is skipped by its id, so saving it unchanged doesn't clash with itself.
  function checkUnique({ merchant, fields }: Call) {
    const isOther = ({ id }: AccountInfo) => String(id) !== fields.id
    const all = world.merchants.flatMap(({ accounts }) => accounts)
    if (all.some((each) => isOther(each) && each.account_name === fields.account_name))
      throw refuse(`登录账号“${fields.account_name}”已被使用，请更换`, TAKEN)
    if (merchant.accounts.some((each) => isOther(each) && each.mobile === fields.mobile))
      throw refuse(`手机号 ${fields.mobile} 已绑定其他账号，请更换`, TAKEN)
  }

  /** Only a super admin may change a role, rights and shops. */
  const readRights = ({ fields }: Call): AccountInfo => ({
    type: fields.type,
    type_str: found(ACCOUNT_TYPE_MAP[Number(fields.type)], '账号角色不存在').name,
    access: fields.access,
    shop_id: fields.shop_id,
    other_access: Object.fromEntries(switches.map((name) => [name, Number(fields[name]) || 0])),
  })

  main.post('/account/submit/', (call) => {
    const { fields, account: caller, merchant } = call
    // This also keeps other staff from creating accounts, since a new one has no id that could
    // equal the caller's.
    if (!isSuperAdmin(caller) && String(caller.id) !== fields.id) throw refuse(ADMIN_ONLY)
    checkUnique(call)

    let account: AccountInfo
    if (Number(fields.id)) {
      account = accountOf(call)
    } else {
      account = {
        id: String(world.nextAccountId++),
        merchant_id: merchant.info.id,
        is_chain: 0,
        cancel_account: 0,
      }
      merchant.accounts.push(account)
    }
    const { account_name, real_name, mobile, password } = fields
    // For a caller who isn't a super admin the last argument is `false`, which `Object.assign`
    // ignores: role, rights and shops stay as they were.
    Object.assign(account, { account_name, real_name, mobile }, isSuperAdmin(caller) && readRights(call))
    // An empty password keeps the old one, so a form can be saved without retyping it.
    if (password) world.passwords.set(String(account.id), password)
    merchant.push({ type: 'update_account' })
    // Whether the account sees amounts is among the settings.
    merchant.push({ type: 'update_account_setting' })
    return {}
  })

  main.post('/account/delete/', (call) => {
    const { account: caller, merchant } = call
    const account = accountOf(call)
    // The caller's own account can go only if `cancel_account` is set on it, even for a super
    // admin; other accounts need a super admin.
    if (account === caller ? !caller.cancel_account : !isSuperAdmin(caller))
      throw refuse('您没有删除账号的权限')
    merchant.accounts.splice(merchant.accounts.indexOf(account), 1)
    endSessions(world, account, call.session)
    return {}
  })

  main.post('/account/deviceHistory/', ({ session }) => devicesOf(world, session))

  main.post('/account/loginOutDevice/', ({ account, session }) => {
    endSessions(world, account, session)
    return {}
  })

  main.post('/account/customer/', () => ({ name: '沃岚客服', phone: import.meta.env.VITE_SERVICE_PHONE }))

  main.file('/account/watermark/', ({ fields }) => {
    // The session is looked up from the `token` field. With an unknown token the text is empty;
    // otherwise the name is followed by the mobile's last four digits, 1234 for 13700001234.
    const account = world.sessions.get(fields.token ?? '')?.account
    return watermark(account ? `${account.real_name} ${account.mobile?.slice(-4)}` : '')
  })
})
