/*
 * Runs `useExpectTime` on a real store with a clock that stands at `NOW` until a test moves it.
 * `open` puts times into the record and has them read, then a test moves the clock, resets the
 * time or answers the faked picker. The results are the text on show and the times that would be
 * saved.
 */
import { createPinia } from 'pinia'
import { createApp, nextTick } from 'vue'
import { createMemoryHistory, createRouter } from 'vue-router'
import { beforeEach, expect, test, vi } from 'vitest'
import { useOrderFormStore } from '@/store/modules/orderForm'
import type { OrderFormRecord } from '@/types/orderForm'
import { followDay } from '@/utils/currentDay'
import { useExpectTime } from './useExpectTime'

/**
 * `vi.mock` is moved above the imports, so its factory can only use what is hoisted as well.
 * Opening the picker replaces `answer` with the resolver of that opening.
 */
const picker = vi.hoisted(() => ({ answer: (_picked: object) => {} }))
vi.mock('@/components/delivery/pickers/useDeliveryPickers', () => ({
  useDeliveryPickers: () => ({
    openDeliveryTimeSelector: () => new Promise((resolve) => (picker.answer = resolve)),
  }),
}))

/**
 * In seconds, like the times of the record. The faked clock takes milliseconds, hence the factor
 * 1000.
 */
const NOW = 1_800_000_000
beforeEach(() => void vi.useFakeTimers({ now: NOW * 1000 }))

/**
 * The app is never mounted; its context suffices to provide store and router. Every call has its
 * own store, so several forms can exist side by side. The record must be filled before
 * `initDeliveryTime` reads it.
 */
function open(record: Partial<OrderFormRecord>, isNew = true) {
  const router = createRouter({ history: createMemoryHistory(), routes: [] })
  const app = createApp({}).use(createPinia()).use(router)
  return app.runWithContext(() => {
    const form = useOrderFormStore()
    Object.assign(form.getForm, record)
    const time = useExpectTime({ isNew })
    time.initDeliveryTime()
    return { ...time, form, timesToSend: () => time.timesToSend(form.getForm) }
  })
}
const late = { delivery_time: NOW - 600, delivery_end: NOW - 60 }
const atOnce = { delivery_time: NOW, delivery_end: NOW + 3600 }

test('a stored order keeps its times, even past ones, until somebody chooses', () => {
  const { timeText, timesToSend, resetTime } = open({ id: 'e88', ...late }, false)
  expect([timeText.value, timesToSend()]).toEqual(['立即送达', late])
  // Even the reset counts as a choice, so the stored times no longer apply.
  resetTime()
  expect(timesToSend()).toEqual(atOnce)
})

test('a new order that is taken up again keeps a time that is still to come', () => {
  const picked = { delivery_time: NOW + 7200, delivery_end: NOW + 10_800 }
  expect(open(picked).timesToSend()).toEqual(picked)
  expect(open(late).timesToSend()).toEqual(atOnce)
})

test('a time that has passed since it was promised means now, also in a new order made from an old one', () => {
  const { timesToSend } = open({ delivery_time: NOW + 600, delivery_end: NOW + 4200 })
  vi.setSystemTime((NOW + 900) * 1000)
  // After 900 seconds the start, at 600, has passed and moves to the present. The end, at 4200, is
  // still to come and stays.
  expect(timesToSend()).toEqual({ delivery_time: NOW + 900, delivery_end: NOW + 4200 })
  vi.setSystemTime(NOW * 1000)
  // The id alone doesn't protect the old times: `isNew` decides.
  expect(open({ id: 'e88', ...late }).timesToSend()).toEqual(atOnce)
})

test('after midnight the form names the day of a time anew, and no time that has passed', async () => {
  // Hours from 24 on roll over into the next day, so `at(24 + 8)` is 08:00 tomorrow in local time.
  const at = (hours: number, minutes = 0) => new Date(NOW * 1000).setHours(hours, minutes, 0, 0) / 1000
  vi.setSystemTime(at(23, 40) * 1000)
  followDay()
  const forms = [at(23, 50), at(24 + 8)].map((delivery_time) => open({ delivery_time, delivery_end: 0 }))
  const shown = () => forms.map(({ timeText }) => timeText.value)
  expect(shown()).toEqual(['今天 23:50', expect.stringMatching(/^\d\d-\d\d 08:00$/)])
  vi.setSystemTime(at(24, 1) * 1000)
  followDay()
  // The clock isn't reactive. The texts follow from the watcher on `currentDay`, which runs by the
  // next tick.
  await nextTick()
  expect(shown()).toEqual(['立即送达', '今天 08:00'])
})

test('a time of today that is confirmed after midnight is not a day late', async () => {
  vi.setSystemTime(new Date(NOW * 1000).setHours(23, 40))
  const { pickTime, timeText } = open({})
  // Not awaited yet: the picker opens at 23:40 and is answered 30 minutes later, at 00:10. Counted
  // from the opening, 23:50 is 20 minutes ago; counted from the answer, it would lie almost a day
  // ahead.
  const picking = pickTime()
  vi.advanceTimersByTime(1_800_000)
  picker.answer({ date: '今天', time: '23:50' })
  await picking
  expect(timeText.value).toBe('立即送达')
})
