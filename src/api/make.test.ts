/*
 * Runs `ApiMake.callSign` against requests refused with status 401 by a stub of `$api.callSign`,
 * and reads the outcome from the stored sign-in, the toast and `leaveMaking`. No clock is faked,
 * so a test in which the sign-in ends really waits the 900 ms of its toast.
 */
import { expect, test, vi } from 'vitest'
import { service } from '@/utils/service'
import { $toast, toast } from '@/utils/toast'
import { $api, http } from '.'
import { ApiMake } from './make'

test('calls that an expired sign-in refuses together leave the page once, and all wait for that', async () => {
  service.setMakeConfig({ isOpen: true, access_token: 'old' })
  vi.spyOn($api, 'callSign').mockRejectedValue({ response: { status: 401 } })
  // Set only when `leaveMaking` runs, so `leave()` must come after the wait for that call.
  let leave!: () => void
  const leaveMaking = vi.fn(() => new Promise<void>((resolve) => (leave = resolve)))
  http.setSession({ leaveMaking })

  const settled = vi.fn()
  const calls = ['/maker/order_list/', '/manager/stats/'].map((path) => ApiMake.callSign(path).catch(settled))
  await vi.waitFor(() => expect(service.getMakeConfig()).toEqual({}))
  // `leaveMaking` follows 900 ms after the sign-in is emptied, too close to the 1000 ms that
  // `waitFor` allows by default.
  await vi.waitFor(() => expect(leaveMaking).toHaveBeenCalled(), 2000)
  expect(settled).not.toHaveBeenCalled()
  leave()
  await Promise.all(calls)
  expect(leaveMaking).toHaveBeenCalledOnce()
  expect(settled.mock.calls).toEqual([[{}], [{}]])
})

test('a late reply to a former sign-in does not end the new one', async () => {
  service.setMakeConfig({ isOpen: true, access_token: 'old' })
  let refuse!: (reply: unknown) => void
  vi.spyOn($api, 'callSign').mockReturnValue(new Promise((_resolve, reject) => (refuse = reject)))
  const leaveMaking = vi.fn(async () => {})
  http.setSession({ leaveMaking })

  const call = ApiMake.callSign('/maker/order_list/')
  // `callSign` has already read `old`, so the refusal finds another token and leaves this one
  // alone.
  service.setMakeConfig({ isOpen: true, access_token: 'new' })
  refuse({ response: { status: 401 } })
  await expect(call).rejects.toEqual({})
  expect(service.getMakeConfig()).toEqual({ isOpen: true, access_token: 'new' })
  expect(leaveMaking).not.toHaveBeenCalled()
})

test('a warning that comes meanwhile stays', async () => {
  service.setMakeConfig({ access_token: 'old' })
  vi.spyOn($api, 'callSign').mockRejectedValue({ response: { status: 401 } })
  const call = ApiMake.callSign('/maker/order_list/')
  await vi.waitFor(() => expect(toast.value?.text).toContain('登录状态失效'))
  $toast.fixed('预约单即将到时')
  // Fails only after the 900 ms, when `leave` would have closed the toast.
  await expect(call).rejects.toEqual({})
  expect(toast.value?.text).toBe('预约单即将到时')
})
