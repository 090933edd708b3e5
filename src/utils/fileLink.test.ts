/*
 * Checks which addresses get the login token from `withFileLogin`: files of the service do, while
 * its commands, unencrypted addresses and other hosts don't. The hosts come from fixed settings,
 * and each row of the table goes through both expectations.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { withFileLogin } from './fileLink'
import { withLogin } from './link'
import { service } from './service'

/**
 * `vi.mock` is moved above the imports, so the values that its factory reads must be hoisted too.
 */
const settings = vi.hoisted(() => ({
  API_ROOT: 'https://api.orders.example:8443',
  API_IM: 'https://im.orders.example',
  API_UPLOAD: 'https://orders.example/upload/',
  STATIC_ROOT: 'https://static.orders.example',
  siteBaseUrl: 'https://www.shop.example',
  ownHosts: ['files.store.example'],
}))
vi.mock('@/config/settings', async (original) => ({ ...(await original<object>()), ...settings }))

beforeEach(() => service.setAccountInfo({ token: 'login' }))

// The URL parser resolves `..`, also as `%2e%2E`, and turns a backslash into a slash, so
// `/upload/../im/clearMsg/` is judged as `/im/clearMsg/`. It leaves `%2F` and `%69` as they are;
// the check of encoded characters refuses these, but lets `%2B` and `%40` through.
test.each([
  ['https://im.orders.example/upload/a.jpg', true],
  ['https://im.orders.example/files/%E8%9B%8B%E7%B3%95%20%281%29.jpg?size=2', true],
  ['https://im.orders.example/files/a%2Bb%402x.jpg', true],
  ['https://orders.example/upload/a.jpg', true],
  ['https://static.orders.example/a.jpg', true],
  ['https://files.store.example/a.amr', true],
  // Commands that the service would carry out for the staff member.
  ['https://api.orders.example:8443/login/out/?uuid=&v=6.8.9', false],
  ['https://www.shop.example/login/out/', false],
  ['https://im.orders.example/App/SendMsg/?data={}', false],
  ['https://im.orders.example/app/init/', false],
  ['https://im.orders.example/im/clearMsg/', false],
  ['https://im.orders.example/upload/../im/clearMsg/', false],
  ['https://im.orders.example/upload/%2e%2E/im/clearMsg/', false],
  ['https://im.orders.example/upload/..%2Fim/clearMsg/', false],
  ['https://im.orders.example/%69m/clearMsg/', false],
  ['https://im.orders.example\\im/clearMsg/', false],
  ['https://im.orders.example//im/clearMsg/', false],
  ['https://im.orders.example/im', false],
  ['https://orders.example/upload/../account/delete/', false],
  ['https://orders.example/uploads/a.jpg', false],
  // Not encrypted, or on another host: strangers could read the login token.
  ['http://im.orders.example/upload/a.jpg', false],
  ['https://evil.test/upload/a.jpg', false],
])('a picture at %s is the service’s own: %s', (address, isOurs) => {
  expect(withFileLogin(address)).toBe(isOurs ? withLogin(address) : address)
  // The expectation above would hold too if `withLogin` added nothing.
  expect(withFileLogin(address).includes('token=login')).toBe(isOurs)
})
