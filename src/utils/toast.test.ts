/*
 * Drives the toast and the mask by a fake clock and by promises that the tests resolve themselves.
 * Both keep their state in the module, which all tests here share. Only the toast is reset after
 * each test, so a test must itself uncover the screen.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import {
  $loading,
  $toast,
  endLoading,
  isLoading,
  needTicked,
  toast,
  underMask,
  waitingTexts,
  waitingToast,
} from './toast'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => {
  $toast.close()
  vi.useRealTimers()
})

test('each toast stays for its own time, whatever was shown before it', () => {
  $toast('first')
  vi.advanceTimersByTime(1000)
  $toast('second')
  // At 2499 ms in all: the first toast's timer, due at 1500, would have closed the second by now.
  vi.advanceTimersByTime(1499)
  expect(toast.value?.text).toBe('second')
  vi.advanceTimersByTime(1)
  expect(toast.value).toBeUndefined()

  $toast('short')
  $toast.fixed('long')
  vi.advanceTimersByTime(59_999)
  expect(toast.value).toMatchObject({ text: 'long', type: 'fixed' })
  $toast('', 'close')
  expect(toast.value).toBeUndefined()
})

test('whoever taps again after something was done with ticked rows still reads how it went', () => {
  const tap = () => expect(() => needTicked([], '至少选择一个')).toThrow()
  // Marks the next toast as the action's result; with a row ticked, the empty hint is not shown.
  needTicked([1], '')
  $toast('上架成功')
  tap()
  expect(toast.value?.text).toBe('上架成功')
  // After another toast, or once the result has closed, the hint shows again.
  for (const goOn of [() => vi.advanceTimersByTime(1500), () => $toast('加载失败')]) {
    goOn()
    tap()
    expect(toast.value?.text).toBe('至少选择一个')
  }
})

test('the first close takes the mask away, but no waiting text', () => {
  const waiting = waitingToast('数据提交...')
  $loading.open()
  $loading.open()
  // The mask is a flag, not a count, so one close undoes both opens.
  $loading.close()
  $toast.close()
  expect(isLoading.value).toBe(false)
  expect(waitingTexts.size).toBe(1)
  waiting.hide()
  expect(waitingTexts.size).toBe(0)
})

test('nothing can be typed under the mask', async () => {
  const field = document.body.appendChild(document.createElement('input'))
  field.focus()
  // The field loses the focus before the callback is called, so the callback already sees the
  // change.
  const isTyping = await underMask(async () => document.activeElement === field)
  expect(isTyping).toBe(false)
  field.remove()
})

test('what runs under the mask stays covered until its own end, or until its page is left', async () => {
  const answers: (() => void)[] = []
  const send = () => underMask(() => new Promise<void>((resolve) => answers.push(resolve)))
  const [first, second] = [send(), send()]
  $loading.open()
  $loading.close()
  answers[0]!()
  await first
  expect(isLoading.value).toBe(true)
  answers[1]!()
  await second
  expect(isLoading.value).toBe(false)

  const left = send()
  $loading.open()
  endLoading()
  expect(isLoading.value).toBe(false)
  const next = send()
  // The late end of `left` removes only its own key, which `endLoading` has already cleared, so
  // `next` stays covered.
  answers[2]!()
  await left
  expect(isLoading.value).toBe(true)
  answers[3]!()
  await next
})
