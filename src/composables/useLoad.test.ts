/*
 * Checks under fake timers that a load keeps only the answer to its newest request, whatever the
 * order of the replies, and that a failed one can be repeated.
 */
import { nextTick, ref } from 'vue'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { useLoad } from './useLoad'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test('another record takes the place of the former one, whichever answer comes last', async () => {
  const id = ref(1)
  const answers: Record<number, (text: string) => void> = {}
  const ask = () => new Promise<string>((resolve) => (answers[id.value] = resolve))
  const account = useLoad(ask, () => id.value)
  answers[1]!('first')
  await nextTick()
  expect(account.data).toBe('first')

  id.value = 2
  await nextTick()
  // The watcher has dropped the old data before the new answer, and `isLate` waits for 200 ms,
  // which the next step passes with 300.
  expect([account.data, account.isLate]).toEqual([undefined, false])
  await vi.advanceTimersByTimeAsync(300)
  expect(account.isLate).toBe(true)
  id.value = 3
  await nextTick()
  answers[3]!('third')
  await nextTick()
  // Request 2 is no longer the newest, so this answer is dropped.
  answers[2]!('second')
  await vi.advanceTimersByTimeAsync(300)
  expect([account.data, account.isLate]).toEqual(['third', false])
})

test('after a failure it can be asked for again', async () => {
  const ask = vi.fn().mockRejectedValueOnce({ message: '服务繁忙' }).mockResolvedValue('account')
  const account = useLoad(ask)
  await vi.advanceTimersByTimeAsync(0)
  expect([account.data, account.isFailed]).toEqual([undefined, true])
  await account.load()
  expect([account.data, account.isFailed]).toEqual(['account', false])
})
