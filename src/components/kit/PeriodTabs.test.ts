/*
 * Mounts the tabs under a faked clock and records the start of each period they select. Tabs with
 * a `range` follow the calendar day, so a new day makes them select again; a range that the user
 * picked stays as it is.
 */
import { createApp, h, nextTick } from 'vue'
import { expect, onTestFinished, test, vi } from 'vitest'
import { followDay } from '@/utils/currentDay'
import { rangeOf } from './calendar'
import PeriodTabs from './PeriodTabs.vue'

vi.mock('@/composables/pickers', () => ({ pickDays: async () => ['2026-02-01', '2026-02-28'] }))

test('after midnight the marked period is another one, but days that the user has picked stay', async () => {
  vi.useFakeTimers({ now: new Date(2026, 1, 28, 23, 59), toFake: ['Date'] })
  followDay()
  onTestFinished(() => {
    vi.useRealTimers()
    followDay()
  })
  const periods = [
    { name: '今日', range: () => rangeOf('today') },
    { name: '昨日', range: () => rangeOf('yesterday') },
    { name: '自定义' },
  ]
  const days: string[] = []
  const onSelect = ({ start_time }: { start_time: string }) => days.push(start_time)
  const root = document.createElement('div')
  const app = createApp(() => h(PeriodTabs, { periods, onSelect }))
  app.mount(root)
  onTestFinished(() => app.unmount())
  const tap = (at: number) => root.querySelectorAll('button')[at]!.click()
  async function nextMorning() {
    // Eight hours after 23:59 on 28 February it is 07:59 on 1 March, so yesterday moves from the
    // 27th to the 28th.
    vi.setSystemTime(Date.now() + 8 * 3600_000)
    followDay()
    await nextTick()
  }

  tap(1)
  await nextMorning()
  expect(days).toEqual(['2026-02-27', '2026-02-28'])
  tap(2)
  // The mocked picker answers with a promise, so the third selection arrives only after the tap.
  await vi.waitFor(() => expect(days).toHaveLength(3))
  vi.setSystemTime(new Date(2026, 2, 1, 23))
  await nextMorning()
  expect(days).toHaveLength(3)
})
