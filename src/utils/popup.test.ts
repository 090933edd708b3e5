/*
 * Checks how popups open, end and leave the shared list `popups`, and when their end also removes
 * the loading mask. Each test starts with a fresh body that holds only the place "app", and ends
 * its popups afterwards, because the list outlives a test.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { endPopups, Popup, popups } from './popup'
import { $loading, endLoading, isCovered, isLoading, waitingToast } from './toast'

const content = { render: () => null }
const open = (options: Partial<Parameters<typeof Popup.new>[0]> = {}) => {
  const popup = Popup.new({ component: content, ...options })
  popup.show()
  return popup
}

beforeEach(() => {
  vi.useFakeTimers()
  document.body.innerHTML = '<div id="app"></div>'
})
afterEach(() => {
  endPopups()
  // A popup that ends while shown stays in the list for the 300 ms of its slide. The fake timers
  // must run before the real clock returns, or it would still be there in the next test.
  vi.runAllTimers()
  vi.useRealTimers()
})

test('only `closed` reports the end, and an ended popup stays ended', () => {
  const onClosed = vi.fn()
  // `destroy` clears the timer of `autoClose`, so running all timers later can't call `onClosed`.
  const popup = open({ onClosed, autoClose: true })
  popup.destroy()
  popup.destroy()
  popup.closed()
  popup.show()
  vi.runAllTimers()
  expect(onClosed).not.toHaveBeenCalled()
  expect(popups).toHaveLength(0)

  open({ onClosed }).closed()
  expect(onClosed).toHaveBeenCalledOnce()
})

test('closes by itself after the seconds given as text', () => {
  const onClosed = vi.fn()
  open({ autoClose: true, duration: '3', onClosed })
  vi.advanceTimersByTime(2999)
  expect(onClosed).not.toHaveBeenCalled()
  vi.advanceTimersByTime(1)
  expect(onClosed).toHaveBeenCalledOnce()
})

test('a popup of a page needs its place there and ends with it, without `onClosed`', () => {
  expect(() => open({ id: 'page-popup' })).toThrow('page-popup')
  // The place is looked up before the popup joins the list, so a failed creation leaves nothing
  // behind.
  expect(popups).toHaveLength(0)

  const onClosed = vi.fn()
  document.body.insertAdjacentHTML('beforeend', '<div id="page-popup"></div>')
  open({ id: 'page-popup', onClosed })
  open()
  endPopups(document.getElementById('page-popup'))
  vi.runAllTimers()
  expect(popups.map((popup) => popup.container.id)).toEqual(['app'])
  expect(onClosed).not.toHaveBeenCalled()
})

test('what opens while a drawer slides away belongs to the page beneath', () => {
  // Both places share the id. The inner one comes later in the document and would be chosen, but
  // it lies in a closing popup and is skipped.
  document.body.innerHTML +=
    '<div id="page-popup"><div class="popup-leave-active"><div id="page-popup"></div></div></div>'
  open({ id: 'page-popup' })
  expect(popups[0]!.container).toBe(document.getElementById('page-popup'))
})

test('a content that cannot be loaded closes the popup', async () => {
  vi.stubGlobal('reportError', vi.fn())
  const onClosed = vi.fn()
  open({ component: () => Promise.reject(new Error('offline')), onClosed })
  // Also lets the rejected promise settle, after which the popup reports the error and closes
  // itself.
  await vi.runAllTimersAsync()
  expect(onClosed).toHaveBeenCalledOnce()
  vi.unstubAllGlobals()
})

test.each([
  { which: 'a sheet', given: {}, isUncovered: true },
  { which: 'a banner', given: { position: 'notify-top' }, isUncovered: false },
  { which: 'a notice of the service', given: { stays: true }, isUncovered: false },
  { which: 'a sheet behind another page', given: { id: 'page-popup' as const }, isUncovered: false },
])('the loading mask ends with $which: $isUncovered', ({ given, isUncovered }) => {
  // `innerHTML +=` builds the whole body anew, so it must come before `open`, which keeps a
  // reference to its place.
  document.body.innerHTML += '<div id="page-popup"></div>'
  const popup = open(given)
  // Matters only for the last row, whose popup is then no longer on show.
  document.querySelector('#page-popup')!.remove()
  $loading.open()
  const waiting = waitingToast('数据提交...')
  popup.closed()
  expect([isLoading.value, isCovered.value]).toEqual([!isUncovered, !isUncovered])
  // Where the mask stayed, it is removed here, so that the next row starts without one.
  waiting.hide()
  endLoading()
})
