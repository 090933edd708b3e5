/*
 * Checks which addresses count as the service's own, and that the login token is added only to
 * those. The first table runs against one set of settings; the second loads `link` anew for each
 * row with another `siteBaseUrl`. The last tests cover how the token joins a query and how a field
 * is read from one.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { getQueryVariable, getUrl, isOwnHost, withLogin } from './link'
import { service } from './service'

const settings = vi.hoisted(() => ({
  API_ROOT: 'https://api.orders.example:8443',
  API_PICK: 'http://pick.orders.example',
  siteBaseUrl: 'https://www.shop.example',
  ownHosts: ['files.store.example'],
}))
vi.mock('@/config/settings', async (original) => ({ ...(await original<object>()), ...settings }))

beforeEach(() => service.setAccountInfo({ token: 'login' }))

test.each([
  ['https://api.orders.example:8443/order/', true],
  ['HTTPS://WWW.SHOP.EXAMPLE/help', true],
  ['https://static.cdn.shop.example/a.png', true],
  ['https://shop.example/', true],
  ['https://files.store.example/a.jpg', true],
  // Without encryption strangers can read the login token: only for servers whose address in the settings begins with
  // "http:".
  ['http://pick.orders.example/', true],
  ['https://pick.orders.example/', true],
  ['http://api.orders.example:8443/order/', false],
  ['http://www.shop.example/help', false],
  ['http://files.store.example/a.jpg', false],
  // A host in the settings stands only for itself: not for other ports or neighbouring hosts.
  ['https://api.orders.example/order/', false],
  ['https://other.store.example/', false],
  ['https://shop.example.evil.test/', false],
  ['https://evilshop.example/', false],
  ['https://www.shop.example@evil.test/', false],
  ['https://evil.test\\@www.shop.example/', false],
  ['https://evil.test/?https://www.shop.example/', false],
  ['https://evil.test#www.shop.example', false],
  ['//www.shop.example/', false],
  ['javascript://www.shop.example/%0aalert(1)', false],
  ['quelvor://www.shop.example/', false],
  ['https://', false],
  ['', false],
])('%s is ours: %s', (address, isOurs) => {
  expect(isOwnHost(address)).toBe(isOurs)
})

test.each([
  ['https://example.com.cn', 'https://api.example.com.cn/', true],
  ['https://example.com.cn', 'https://evil.com.cn/', false],
  ['https://www.example.com.cn', 'https://api.example.com.cn/', true],
  ['https://www.example.com.cn', 'https://evil.com.cn/', false],
  ['https://saas.example.com', 'https://evil.example.com/', false],
  ['https://192.0.2.7', 'https://1.192.0.2.7/', false],
  ['http://www.example.com', 'http://www.example.com/help/', true],
  ['http://www.example.com', 'http://api.example.com/', false],
])('of the site %s, %s is ours: %s', async (siteBaseUrl, address, isOurs) => {
  // A fresh copy of `link` is needed to see the row's `siteBaseUrl`. `vi.doMock` isn't hoisted, so
  // it can use that value, but it affects only later imports.
  vi.resetModules()
  vi.doMock('@/config/settings', async (original) => ({ ...(await original<object>()), siteBaseUrl }))
  expect((await import('./link')).isOwnHost(address)).toBe(isOurs)
})

test('the login token goes behind the address, to own hosts only', () => {
  expect(getUrl('/help/page/?id=56')).toBe('https://www.shop.example/help/page/?id=56&token=login')
  expect(getUrl('/help/')).toBe('https://www.shop.example/help/?token=login')
  expect(withLogin('https://evil.test/')).toBe('https://evil.test/')
})

test('a field of an address, still encoded', () => {
  const address = 'https://a.example/?a=1&&b=&c&id=x%20y==&a=2'
  // Of a repeated field the last value counts. `c` without `=` and a missing field both give an
  // empty string, and `id` is split at the first `=` only, so its `==` stays.
  const fields = ['a', 'b', 'c', 'id', 'none'].map((name) => getQueryVariable(address, name))
  expect(fields).toEqual(['2', '', '', 'x%20y==', ''])
  expect(getQueryVariable('', 'a')).toBe('')
})
