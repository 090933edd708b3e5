/*
 * Checks which menu entries an account gets and which of them carry a badge. The helpers flatten
 * both groups into one list, so the tests look at flags and badges and not at the grouping. Rights
 * are tested with empty service data, the service's switches with both accounts, and badges with
 * the admin, who sees every entry that depends on rights.
 */
import { expect, test, vi } from 'vitest'
import type { AccountInfo } from '@/types/account'
import type { MenuData } from '@/types/my'
import { menuGroups } from './menu'

// Only the two lists of test ids are replaced; the other settings stay real.
vi.mock('@/config/settings', async (load) => ({
  ...(await load<object>()),
  testMerchantIds: ['77'],
  testAccountIds: ['7'],
}))

const admin: AccountInfo = { id: '1', merchant_id: '10', type: '1', access: '' }
/**
 * Of the rights that the menu asks for, this list holds 11 and 13, which give "report" and
 * "channel".
 */
const clerk: AccountInfo = { id: '2', merchant_id: '10', type: '8', access: '111,13,11' }

const items = (account: AccountInfo, data: MenuData = {}) =>
  menuGroups(account, data).flatMap((group) => group.items)
const flags = (account: AccountInfo, data?: MenuData) => items(account, data).map(({ flag }) => flag)
const always = ['order_query', 'notify', 'pc', 'about', 'logout']

test('rights decide about some entries', () => {
  const byRight = ['report', 'channel', 'shop', 'logistic', 'printer', 'base', 'setting_delivery', 'device']
  // Both sides are sorted, since the order of the entries doesn't matter here.
  expect(flags(admin).sort()).toEqual([...always, ...byRight].sort())
  expect(flags(clerk).sort()).toEqual([...always, 'report', 'channel'].sort())
})

test.each<[string, MenuData, boolean]>([
  ['reviews', { is_open_reviews: '1' }, true],
  ['reviews', { is_open_reviews: 0 }, false],
  ['claim', { is_open_claim: true }, true],
  ['claim', { is_open_claim: false }, false],
  ['claim', { is_open_claim: 1 }, true],
  ['monitor', { task_center: [{ flag: 'other' }] }, false],
  ['monitor', { task_center: [{ flag: 'other' }, { flag: 'monitor' }] }, true],
  ['pro', { wallet: [] }, false],
  ['pro', { wallet: { balance: 0 } }, true],
  ['invite-active', { invite_active: undefined }, false],
  ['decorate', { h5: { b2b_store_decorate: { is_open: 1 } } }, true],
])('the service decides about "%s": %o', (flag, data, isShown) => {
  expect(flags(clerk, data).includes(flag)).toBe(isShown)
  expect(flags(admin, data).includes(flag)).toBe(isShown)
})

// The ids are numbers here and strings in the settings; either a matching merchant or a matching
// account is enough.
test.each([{ merchant_id: 77 }, { id: 7 }])('test accounts have no wallet: %o', (own) => {
  expect(flags({ ...admin, ...own }, { wallet: { balance: 1 } })).not.toContain('pro')
})

test('entries ask for attention until the service calls them settled', () => {
  // Leaves out entries without a badge but keeps an empty text, which stands for a dot.
  const badges = (data: MenuData) =>
    Object.fromEntries(
      items(admin, data).flatMap(({ flag, badge }) => (badge === undefined ? [] : [[flag, badge]])),
    )
  const open: MenuData = { is_open_reviews: 1, wallet: { balance: 1 }, task_center: [{ flag: 'monitor' }] }
  expect(badges({})).toEqual({})
  // "shop" is settled with 1, and "logistic" has no status and thus no badge. "reviews", "pro" and
  // "monitor" get theirs from the default 0.
  expect(badges({ ...open, check_status: { channel: '0', shop: 1, printer: 0 } })).toEqual({
    channel: '待完善',
    printer: '',
    reviews: 'Ai智能',
    pro: '服务费',
    monitor: '未达标',
  })
  const settled = { reviews: 1, pro: 2 }
  expect(badges({ ...open, check_status: settled, task_center: [{ flag: 'monitor', status: 1 }] })).toEqual(
    {},
  )
})
