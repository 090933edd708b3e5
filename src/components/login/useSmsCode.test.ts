/*
 * Checks the button that requests a code by text message: its countdown, refusals and the captcha.
 * `show` runs `useSmsCode` in an effect scope of its own, so that a field can go and come back
 * without a component. Waiting times outlive such a scope, which is why each test uses mobile
 * numbers of its own.
 */
import { effectScope, reactive } from 'vue'
import { beforeEach, expect, test, vi } from 'vitest'
import { $api } from '@/api'
import { changePage } from '@/utils/layers'
import { popups } from '@/utils/popup'
import { useSmsCode } from './useSmsCode'

const call = vi.spyOn($api, 'call')
/** Uses the button as a page does; `leave` stands for leaving the page. */
function show(given: { mobile: string; tag: string }) {
  // Reactive, because a test changes the number while the button is in use.
  const request = reactive(given)
  const scope = effectScope()
  const button = scope.run(() => useSmsCode(request, { getCode() {}, login() {} }))!
  return { request, ...button, leave: () => scope.stop() }
}

beforeEach(() => {
  vi.useFakeTimers()
  call.mockReset().mockResolvedValue({ data: 1 })
  // Vitest runs a function returned from `beforeEach` as the cleanup after the test.
  return () => vi.useRealTimers()
})

test('a minute between two codes goes on while the field is away, for this number and purpose', async () => {
  const first = show({ mobile: '13800000001', tag: 'login' })
  await first.sendCode()
  vi.advanceTimersByTime(20_000)
  first.leave()

  const forget = show({ mobile: '13800000001', tag: 'forget' })
  expect(forget.canSend.value).toBe(true)
  vi.advanceTimersByTime(10_000)
  forget.leave()

  const second = show({ mobile: '', tag: 'login' })
  expect(second.smsTips.value).toBe('获取验证码')
  second.request.mobile = '13800000001'
  // 20 seconds passed before the first field was left and 10 more with the other purpose, so 60 -
  // 30 = 30 remain.
  expect(second.smsTips.value).toBe('30秒后获取')
  await second.sendCode()
  // The second `sendCode` fell within the wait and made no request.
  expect(call).toHaveBeenCalledOnce()

  second.request.mobile = '13800000002'
  await second.sendCode()
  expect(second.smsTips.value).toBe('60秒后获取')
  second.request.mobile = '13800000001'
  // The first number had 30 seconds left, so 31 end its wait, while the second number's 60 seconds
  // run separately.
  vi.advanceTimersByTime(31_000)
  expect(second.smsTips.value).toBe('重新获取')
})

test.each([6001, 6002])('a refusal (%i) lets nobody wait', async (data) => {
  call.mockResolvedValue({ data })
  const { sendCode, canSend } = show({ mobile: '13800000003', tag: 'login' })
  await sendCode()
  expect(canSend.value).toBe(true)
})

test('who has left the page is shown no captcha', async () => {
  document.body.innerHTML = '<div id="app"></div>'
  call.mockImplementation(async () => {
    // The page changes while the request is still on its way, so its failure arrives after the
    // user has left.
    changePage({ key: 'next', isBrowser: false })
    throw { errno: 1002 }
  })
  await show({ mobile: '13800000004', tag: 'login' }).sendCode()
  expect(popups).toEqual([])
  // The same failure without a change of page does open the captcha, which shows that the empty
  // list above is due to the leaving.
  call.mockRejectedValue({ errno: 1002 })
  await show({ mobile: '13800000004', tag: 'login' }).sendCode()
  expect(popups).toHaveLength(1)
})
