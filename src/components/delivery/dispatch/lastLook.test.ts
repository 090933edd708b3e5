import { afterEach, expect, test, vi } from 'vitest'
import { $api } from '@/api'
import { isUnderWay } from '@/components/order/changeOrder'
import { agreeToCall } from './lastLook'

afterEach(() => void vi.useRealTimers())

test('a service that keeps silent about called couriers doesn’t block the order for good', async () => {
  vi.useFakeTimers()
  vi.spyOn($api, 'call').mockImplementation(
    (_path, _fields, _method, controller) =>
      new Promise((_resolve, reject) => controller!.signal.addEventListener('abort', () => reject({}))),
  )
  const asked = agreeToCall({ id: '42' }).catch((failure) => failure)
  await vi.advanceTimersByTimeAsync(20_000)
  expect(isUnderWay('42')).toBe(true)
  await vi.advanceTimersByTimeAsync(20_000)
  expect(await asked).toEqual({ message: '网络开小差' })
  expect(isUnderWay('42')).toBe(false)
})
