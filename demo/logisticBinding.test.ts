/*
 * Checks the ways in which a shop gets an account with a courier company: on the provider's page,
 * by sharing another shop's account, and by forms with or without a code. Requests go through the
 * client's API, mostly by `post`, while the outcome is often read from the merchant's own data
 * with `accountOf`. Each test starts with a new demo world, so bindings don't carry over.
 */
import { beforeEach, describe, expect, test } from 'vitest'
import { $api } from '@/api'
import type { AuthInfo, LogisticDetail, MainShop } from '@/types/logistic'
import type { RechargeAccount } from '@/types/wallet'
import { listOf } from '@/utils/data'
import { seedWallets } from './seed/logistics'
import { startDemo } from './testing'
import { accountOf, balanceOf } from './wallets'
import type { Merchant } from './world'

/** This shop has no account with Dada. The merchant's other shops share one there. */
const SHOP = 304
let merchant: Merchant

beforeEach(async () => {
  merchant = (await startDemo()).merchants[0]!
})

/**
 * `fields` comes last, so a test can name another shop than the usual one.
 */
const post = async <T>(path: string, fields: Record<string, string | number>) =>
  (await $api.call<T>(`/logistic/${path}/`, { shop_id: SHOP, ...fields })).data!
const isBound = (tag: string) => !!accountOf(merchant, SHOP, tag)

describe('on the provider’s page', () => {
  // Asks for the ways to bind and returns the address of the provider's page, which carries the
  // ticket for this binding.
  const open = async (tag: string) => {
    const { auth_mode } = await post<AuthInfo>('authInfo', { tag, is_rebind: 'false' })
    return auth_mode!.find((mode) => mode.tag === 'auth_with_url')!.auth_url!
  }

  test('the account is bound when the merchant agrees, and only once', async () => {
    const url = await open('dada')
    // Looking at the page names the shop but binds nothing yet.
    expect(await (await fetch(url)).text()).toContain('青禾烘焙（丰潭路店）')
    expect(isBound('dada')).toBe(false)

    // The address to agree at differs in its path and keeps the same ticket.
    const agree = url.replace('/bind/?', '/bind/provider/?')
    const reached = (await fetch(agree)).headers.get('location')
    // The id is made by `bindingId`: 304 * 100, plus 0 for the place of `dada` in the list of
    // providers, with nothing added for a first binding.
    expect(reached).toMatch(/logistic_id=30400&.*\/logistic\/success$/)
    const { id, wallet } = accountOf(merchant, SHOP, 'dada')!
    expect(balanceOf(merchant, wallet)).toBeGreaterThan(0)
    // Repeats the used ticket. A second binding would replace the account and give it a new id.
    await fetch(agree)
    expect(accountOf(merchant, SHOP, 'dada')!.id).toBe(id)
  })

  test('a page without a ticket binds nothing', async () => {
    const url = await open('dada')
    const reply = await fetch(url.replace(/bind.*/, 'bind/provider/?ticket=x'))
    expect(await reply.text()).toContain('页面已失效')
    expect(isBound('dada')).toBe(false)
  })
})

test('an account of another shop is shared, with its money', async () => {
  const { data: shops } = await $api.call<MainShop[]>('/logistic/mainShops/', { channel: 'dada' }, 'get')
  expect(shops!.map(({ id }) => id)).toContain(301)
  // The shop has no account of its own to share, so naming itself as the owner is refused.
  await expect(post('openSubAccount', { main_id: SHOP, channel: 'dada' })).rejects.toMatchObject({ errno: 0 })
  await post('openSubAccount', { main_id: 301, channel: 'dada' })
  expect(accountOf(merchant, SHOP, 'dada')).toMatchObject({ id: accountOf(merchant, 301, 'dada')!.id })
})

test('a shop that wants to share an account isn’t offered its own', async () => {
  // The request for shops to share with doesn't say who asks, so `authInfo` for the shop has to
  // come first. `is_share` must agree with the length of the list, 0 going with an empty one.
  const offered = async (shop_id: number, tag: string) => {
    const { is_share } = await post<AuthInfo>('authInfo', { tag, shop_id })
    const { data } = await $api.call<MainShop[]>('/logistic/mainShops/', { channel: tag }, 'get')
    expect(listOf(data)).toHaveLength(Number(is_share))
    return listOf(data).map(({ id }) => id)
  }
  const others = await offered(302, 'shunfeng')
  expect(others).toContain(301)
  expect(others).not.toContain(302)
  // All shops that have an account with Dada share the same one.
  expect(await offered(302, 'dada')).toEqual([])
  // The shop without an account is offered what shop 302 was not, since 302 already uses that
  // account.
  expect(await offered(SHOP, 'dada')).toContain(302)
})

test.each([
  [
    'registerSubmit',
    'dada',
    { is_agree: 'true', contact_phone: '13712345678' },
    { account_mobile: '137****5678' },
  ],
  ['check', 'keloop', { username: '13900001111', password: 'test' }, { account_mobile: '139****1111' }],
  ['check', 'wukong', { username: 'qinghe' }, { account_name: 'qinghe' }],
  ['open', 'fuwu', {}, { account_mobile: '139****1648' }],
])('after %s the account with %s shows with what it was opened', async (path, tag, fields, shown) => {
  await post(path, { tag, ...fields })
  const { data } = await $api.call<{ data: RechargeAccount[] }>('/logisticService/getRechargeList/', {
    page: 1,
    logistic_tag: tag,
    shop_id: SHOP,
  })
  // Exactly one account may be listed. Phone numbers show their first three and last four digits,
  // a login name appears in full, and without a login the shop's own phone number is used.
  expect(data!.data).toMatchObject([shown])
})

test.each([
  ['open', 'fuwu', {}, { tag: 'keloop' }],
  ['check', 'wukong', { username: '13900001111' }, { username: '1' }],
  ['check', 'keloop', { username: '13900001111', password: 't' }, { password: '' }],
  ['check', 'kuaipao', { code: 'dev', username: 'key-1', password: 's' }, { code: '' }],
  ['submit', 'kuaidao', { field1: '77' }, { field1: 'x' }],
])('%s binds %s', async (path, tag, fields, wrong) => {
  const { data } = await $api.call<LogisticDetail>(
    '/logistic/detail/',
    { shop_id: SHOP, id: 0, logistic: tag },
    'get',
  )
  expect(data).toMatchObject({ tag })
  // `wrong` overrides one field of an otherwise good request. The shop must still be unbound
  // afterwards, so that the success below is due to the right fields.
  await expect(post(path, { tag, ...fields, ...wrong })).rejects.toBeTruthy()
  expect(isBound(tag)).toBe(false)
  await post(path, { tag, ...fields })
  expect(isBound(tag)).toBe(true)
})

test.each([
  ['bindSubmit', 'fengniao', { merchant_no: '7', mobile: '13900001111', code: '123456' }],
  ['check', 'uupt', { username: '13900001111', password: '123456' }],
])('%s binds %s with a code that was sent', async (path, tag, fields) => {
  const wallets = merchant.part(seedWallets)
  // Removes the company's accounts from all shops, so the binding found at the end must be a new
  // one.
  wallets.providers = wallets.providers.filter((account) => account.tag !== tag)
  // The code looks right, but none has been requested yet. The same fields are accepted once `sms`
  // has been called.
  await expect(post(path, { tag, ...fields })).rejects.toMatchObject({ message: '请先获取验证码' })
  expect(await post('sms', { tag, mobile: '13900001111' })).toBe(1)
  await post(path, { tag, ...fields })
  expect(isBound(tag)).toBe(true)
})
