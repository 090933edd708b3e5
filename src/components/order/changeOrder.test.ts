import { beforeEach, expect, test, vi } from 'vitest'
import { changeOrder } from './changeOrder'

beforeEach(() => void vi.useFakeTimers())

test('a second tap acts no more than one, during the request and right after it', async () => {
  const send = vi.fn(async () => {})
  expect(await Promise.all([changeOrder('1', 'confirm', send), changeOrder('1', 'confirm', send)])).toEqual([
    true,
    false,
  ])
  expect(await changeOrder('1', 'confirm', send)).toBe(false)
  expect(await changeOrder('e1', 'confirm', send)).toBe(true)
  expect(await changeOrder('1', 'dispatch', send)).toBe(true)
  vi.advanceTimersByTime(1000)
  expect(await changeOrder('1', 'confirm', send)).toBe(true)
  expect(send).toHaveBeenCalledTimes(4)
})

test('what failed can be tried again at once', async () => {
  await expect(changeOrder('2', 'confirm', () => Promise.reject(new Error('no')))).rejects.toThrow('no')
  expect(await changeOrder('2', 'confirm', async () => false)).toBe(false)
  expect(await changeOrder('2', 'confirm', async () => true)).toBe(true)
})
