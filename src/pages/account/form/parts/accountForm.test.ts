/*
 * Checks the path of an account through the form: filled in, changed, then encoded for sending or
 * searched for its first mistake. One stored manager is the base of most cases, and each case
 * changes a few of its fields.
 */
import { expect, test } from 'vitest'
import type { AccountInfo } from '@/types/account'
import { fillForm, findFault, newAccount, submitFields, type AccountForm } from './accountForm'

/**
 * The type is a text and three of the four switches are missing, so sending it also shows the
 * conversion: '3' becomes 3, and a missing switch becomes 0.
 */
const manager: AccountInfo = {
  id: '7',
  type: '3',
  access: '1,44,99',
  shop_id: '302,301',
  real_name: '周若谷',
  account_name: 'zhou1',
  mobile: '13800000002',
  other_access: { wallet_query_balance: 1 },
}
const send = (loaded: AccountInfo, change: Partial<AccountForm> = {}) =>
  submitFields({ ...fillForm(loaded), ...change })

test('an unchanged account goes back as it came', () => {
  expect(send(manager)).toEqual({
    type: 3,
    access: '1,44,99',
    shop_id: '302,301',
    real_name: '周若谷',
    account_name: 'zhou1',
    mobile: '13800000002',
    password: '',
    query_all_shop: 0,
    query_order_fee: 0,
    wallet_query_balance: 1,
    wallet_juhe_recharge: 0,
  })
})

// `toMatchObject` compares only the fields that are named in a row.
test.each([
  [
    'a new account is a super admin of all shops',
    send(newAccount),
    { type: 1, shop_id: '0', query_order_fee: 1 },
  ],
  ['a name of digits is a text', send({ ...manager, real_name: 520 as never }), { real_name: '520' }],
  ['whose shops are gone isn’t given others', send({ ...manager, shop_id: '999' }), { shop_id: '999' }],
])('%s', (_rule, fields, expected) => expect(fields).toMatchObject(expected))

test.each([
  [{ shop_id: '' }, '请选择管辖门店'],
  [{ real_name: '' }, '请输入员工称呼'],
  [{ account_name: '' }, '请输入登录账号'],
  [{ account_name: '12345' }, '登录账号格式不正确(仅支持5-20位字母或数字字母组合)'],
  [{ account_name: '周若谷abc' }, '登录账号格式不正确(仅支持5-20位字母或数字字母组合)'],
  [{ account_name: 'abcde' }, undefined],
  [{ mobile: '' }, '请输入手机号'],
  [{ mobile: '238 0000 0002' }, '手机号码格式不正确'],
  [{ mobile: '138 0000 000' }, '手机号码格式不正确'],
  [{ password: '' }, '请输入密码'],
])('%o: %s', (change, fault) => {
  // The stored account never fills in a password, so one is set here; otherwise 'abcde', a valid
  // name of the shortest length, would be reported for its empty password.
  const form = { ...fillForm(manager), password: 'secret', ...change }
  expect(findFault(form, { isNew: true })).toBe(fault)
})
