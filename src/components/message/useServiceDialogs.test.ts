/*
 * Checks which service dialogs open, one simulated start of the app at a time. The dialogs wait on
 * fake timers, and `shown` moves the clock before it reads the popups' options.
 */
import { createApp } from 'vue'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createMemoryHistory, createRouter } from 'vue-router'
import { service } from '@/utils/service'

const router = createRouter({ history: createMemoryHistory(), routes: [{ path: '/', component: {} }] })

/** One run of the app: gives its dialogs, and the options of those on screen. */
async function startRun() {
  // Makes the imports below load afresh, so `isSlotTaken` is false again as after a real start.
  // `popups` must come from the same fresh load, or it would not be the list that the dialogs
  // fill.
  vi.resetModules()
  const { popups } = await import('@/utils/popup')
  const { useServiceDialogs } = await import('./useServiceDialogs')
  const dialogs = createApp({}).use(router).runWithContext(useServiceDialogs)
  const shown = () => {
    vi.advanceTimersByTime(1000)
    return popups.map(({ options }) => options.options)
  }
  return { ...dialogs, shown }
}

beforeEach(() => {
  vi.useFakeTimers()
  vi.spyOn(console, 'info').mockReturnValue()
  window.localStorage.clear()
  document.body.innerHTML = '<div id="app"></div>'
  service.setAccountInfo({ token: 'first' })
})
afterEach(() => {
  vi.useRealTimers()
  // The dialogs shown may still be loading their components.
  return vi.dynamicImportSettled()
})

// Ids are compared as numbers: as strings, `'10'` would come before `'9'`.
test.each([
  [0, { id: 7 }, true],
  [7, { id: 7 }, false],
  ['9', { id: '10' }, true],
  [0, {}, false],
])('after notice %o, notice %o is shown: %s', async (closed, notice, isShown) => {
  service.setNotifyDialogById(closed)
  const { notifyDialogNew, shown } = await startRun()
  notifyDialogNew(notice)
  expect(shown()).toEqual(isShown ? [{ dialogInfo: notice }] : [])
})

test('a run of the app shows one popup; the others wait for the next', async () => {
  const first = await startRun()
  // All three fall due after the same pause, in the order of the calls, so the advert takes the
  // slot.
  first.advert({ id: 1, thumb: 'a.jpg' })
  first.notifyDialogNew({ id: 2 })
  first.score({ title: 'APP评分' })
  expect(first.shown()).toEqual([{ info: { id: 1, thumb: 'a.jpg' } }])
  const next = await startRun()
  next.notifyDialogNew({ id: 2 })
  expect(next.shown()).toEqual([{ dialogInfo: { id: 2 } }])
})

test('a notice for one login does not open in another', async () => {
  const { notifyDialogNew, agreementDialog, shown } = await startRun()
  notifyDialogNew({ id: 2 })
  agreementDialog({ id: 3 })
  // Both dialogs are already waiting; `later` finds another token than at the call and drops them.
  service.setAccountInfo({ token: 'second' })
  expect(shown()).toEqual([])
})
