/*
 * Runs the two counters on a fake clock and checks the text they show and the callbacks they fire.
 * `mount` gives a counter its own app, records its callbacks in `events` and puts the app in
 * `apps`, to be unmounted after the test. `pass` and `sleep` then move the clock, after which a
 * test reads `text()` again.
 */
import { createApp, h, nextTick, reactive, type App, type Component } from 'vue'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import CountDown from './CountDown.vue'
import CountUp from './CountUp.vue'

const seconds = (count: number) => count * 1000

const apps: App[] = []

function mount(component: Component, given: Record<string, unknown>) {
  const events: string[] = []
  // Reactive, and spread anew on every render: a test that sets a field of `props` later makes the
  // counter render with it.
  const props = reactive({
    ...given,
    onStartCallBack: () => events.push('start'),
    onEndCallBack: () => events.push('end'),
  }) as Record<string, unknown>
  const root = document.createElement('div')
  const app = createApp(() => h(component, { ...props }))
  app.mount(root)
  apps.push(app)
  return { events, props, text: () => root.textContent }
}

async function pass(time: number) {
  vi.advanceTimersByTime(seconds(time))
  // The timers have run, but Vue changes the page only with the next tick.
  await nextTick()
}

/** Puts the app in the background: time passes, but no timer runs. */
async function sleep(time: number) {
  vi.setSystemTime(Date.now() + seconds(time))
  // In this extra second timers run again, so `sleep(60)` moves the clock by 61 s: 01:29 becomes
  // 00:28.
  await pass(1)
}

beforeEach(() => void vi.useFakeTimers())
afterEach(() => {
  // Comes before the real timers return, so that a counter clears its timer on the clock that
  // started it.
  for (const app of apps.splice(0)) app.unmount()
  vi.useRealTimers()
})

test('a countdown runs to its end, also over a pause in the background', async () => {
  const now = Date.now()
  const { text, events } = mount(CountDown, {
    startTime: now - 1,
    endTime: now + seconds(90),
    secondsTxt: '',
  })
  expect([text(), events]).toEqual(['01:30', ['start']])
  await pass(1)
  expect(text()).toBe('01:29')
  await sleep(60)
  expect(text()).toBe('00:28')
  await pass(27)
  expect(text()).toBe('00:01')
  await pass(1)
  expect([text(), events]).toEqual(['已结束', ['start', 'end']])
  await pass(5)
  expect(events).toHaveLength(2)
})

test('a window to come is counted towards; one slept through has begun and ended', async () => {
  const now = Date.now()
  const times = { startTime: now + seconds(10), endTime: now + seconds(30) }
  const awake = mount(CountDown, times)
  expect([awake.text(), awake.events]).toEqual(['00:10:', []])
  await pass(10)
  expect([awake.text(), awake.events]).toEqual(['00:20:', ['start']])

  const asleep = mount(CountDown, { startTime: Date.now() + seconds(10), endTime: Date.now() + seconds(30) })
  // Both times, 10 s and 30 s away, pass unseen; the timer must then report both, in order.
  await sleep(60)
  expect(asleep.events).toEqual(['start', 'end'])
})

test('a given present counts on from there; only another one starts the countdown anew', async () => {
  const { text, events, props } = mount(CountDown, {
    startTime: 1700000000,
    endTime: 1700000060,
    currentTime: 1700000050,
    secondsTxt: '',
  })
  await pass(3)
  // A new end alone changes nothing yet: 10 s less the 3 passed leave 7. With the next
  // `currentTime` it counts: 80 - 20 = 60 s.
  props.endTime = 1700000080
  await nextTick()
  expect(text()).toBe('00:07')
  props.currentTime = 1700000020
  await nextTick()
  expect(text()).toBe('01:00')
  // One second past the end: the text says so, but no end is reported.
  props.currentTime = 1700000081
  await nextTick()
  expect([text(), events]).toEqual(['已结束', ['start', 'start']])
})

test('a count of the time passed shows all hours and stops where it is told to', async () => {
  const { text } = mount(CountUp, { startTime: Date.now() - seconds(3599), secondsTxt: '' })
  expect(text()).toBe('59:59')
  await pass(1)
  expect(text()).toBe('01:00:00')
  await sleep(24 * 3600)
  expect(text()).toBe('25:00:01')
  expect(mount(CountUp, { startTime: 'never' }).text()).toBe('00:00:')
})

test('all counters share one timer, which ends with the last of them', () => {
  for (let count = 0; count < 3; count++) mount(CountUp, {})
  expect(vi.getTimerCount()).toBe(1)
  // `splice` empties the list, so `afterEach` doesn't unmount these apps again.
  for (const app of apps.splice(0)) app.unmount()
  expect(vi.getTimerCount()).toBe(0)
})
