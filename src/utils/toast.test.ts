import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { $loading, $toast, isLoading, needTicked, toast, waitingTexts, waitingToast } from './toast'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => {
  $toast.close()
  vi.useRealTimers()
})

test('each toast stays for its own time, whatever was shown before it', () => {
  $toast('first')
  vi.advanceTimersByTime(1000)
  $toast('second')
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
  $loading.close()
  $toast.close()
  expect(isLoading.value).toBe(false)
  expect(waitingTexts.size).toBe(1)
  waiting.hide()
  expect(waitingTexts.size).toBe(0)
})
