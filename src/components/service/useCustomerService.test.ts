/*
 * Checks where `contactService` leads: to the channel in the browser page, to another app, to the
 * help page or to the caller's own default. The composable runs once in the context of a bare app,
 * which supplies the router and the store, and all tests share its `contactService`. Spies on the
 * router, the API and the platform record the way taken.
 */
import { createApp } from 'vue'
import { createPinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { createRouter, createMemoryHistory } from 'vue-router'
import { $api } from '@/api'
import { Config } from '@/config'
import { siteBaseUrl } from '@/config/settings'
import { platform } from '@/platform'
import { changePage } from '@/utils/layers'
import { service } from '@/utils/service'
import { useCustomerService } from './useCustomerService'

// Hands the page and its values through as a plain object, so that the tests can compare what
// `router.push` was given.
vi.mock('@/composables/pageInput', () => ({
  pageInput: (page: string, values: object) => ({ page, ...values }),
}))

const router = createRouter({ history: createMemoryHistory(), routes: [{ path: '/', component: {} }] })
const { contactService } = createApp({}).use(createPinia()).use(router).runWithContext(useCustomerService)
const open = vi.spyOn(router, 'push').mockResolvedValue(undefined)
const ask = vi.spyOn($api, 'call')
const openOutside = vi.spyOn(platform.system, 'open')
const help = { page: '/webview', url: `${siteBaseUrl}/help/page/?id=56&token=a%26b` }

beforeEach(() => {
  vi.clearAllMocks()
  service.setAccountInfo({ token: 'a%26b' })
  // Set again before each test, because the iOS tests switch it off and `Config` is shared.
  Config.device.isAndroid = true
})

test('who is served inside the app gets the channel, anyone else the help page or a call', async () => {
  await contactService('my', { customer_type: '1' })
  // `URLSearchParams` encodes the token's percent sign once more, so "a%26b" becomes "a%2526b"
  // here, but not in the address of the help page.
  const url = `${siteBaseUrl}/customer/appProgram/?scene=app&refer=my&token=a%2526b`
  expect(open).toHaveBeenLastCalledWith({ page: '/webview', url, title: '沃岚' })

  service.setMerchantInfo({ customer_type: 0 })
  await contactService('my')
  expect(open).toHaveBeenLastCalledWith(help)

  const call = vi.fn()
  // Without a `customer_type`, `Number(undefined)` is NaN and not 1, so the default runs and gets
  // the phone number.
  await contactService('register', { customer: { phone: '400' } }, call)
  expect(call).toHaveBeenCalledWith('400')
})

test('on iOS another app opens the channel; when that fails the default way is left', async () => {
  Config.device.isAndroid = false
  ask.mockResolvedValue({ data: { link: 'https://chat.example' } })
  openOutside.mockResolvedValueOnce(undefined)
  await contactService('my', { customer_type: 1 })
  expect(openOutside).toHaveBeenCalledWith('https://chat.example')
  expect(open).not.toHaveBeenCalled()

  openOutside.mockRejectedValueOnce(new Error())
  // The error is caught inside `contactService`, and since the user is still on the same view, the
  // help page opens.
  await contactService('my', { customer_type: 1 })
  expect(open).toHaveBeenCalledWith(help)
})

test.each([
  ['comes', () => Promise.resolve({ data: { link: 'https://chat.example' } })],
  ['fails', () => Promise.reject({ message: '网络开小差' })],
])('who has gone on before the channel %s is led nowhere', async (_how, answer) => {
  Config.device.isAndroid = false
  ask.mockImplementation(answer)
  const asked = contactService('my', { customer_type: 1 })
  // The key differs from row to row; with the same key the second row would not leave the page it
  // starts on.
  changePage({ key: `order ${_how}`, isBrowser: false })
  await asked
  expect([openOutside.mock.calls, open.mock.calls]).toEqual([[], []])
})
