/*
 * Clicks through the period chips of the cash page and compares the first two fields of each
 * request, with the clock set to 1 March 2026, 00:30.
 */
import { createApp } from 'vue'
import { afterEach, expect, test, vi } from 'vitest'
import { routerKey, routeLocationKey, type Router } from 'vue-router'
import { $api } from '@/api'
import Cash from './index.vue'

vi.mock('@/composables/pickers', () => ({ pickDays: async () => ['2026-02-03', '2026-02-10'] }))
afterEach(() => void vi.useRealTimers())

test('payments are asked for by period', async () => {
  // Only `Date` is faked, because the loop below waits with a real `setTimeout`.
  vi.useFakeTimers({ now: new Date(2026, 2, 1, 0, 30), toFake: ['Date'] })
  const call = vi.spyOn($api, 'call').mockResolvedValue({ data: { data: [] } })
  const root = document.createElement('div')
  createApp(Cash)
    .provide(routerKey, {} as Router)
    .provide(routeLocationKey, {} as never)
    .mount(root)
  for (const chip of root.querySelectorAll<HTMLElement>('.chip')) {
    chip.click()
    await new Promise((resolve) => setTimeout(resolve))
  }
  const asked = call.mock.calls.map(([, fields]) =>
    Object.values(fields as object)
      .slice(0, 2)
      .join(),
  )
  // Today counts as a day of the range: 23 February to 1 March are seven days, 31 January to 1
  // March thirty.
  expect(asked).toEqual([
    ',',
    '2026-03-01,2026-03-01',
    '2026-02-28,2026-02-28',
    '2026-02-23,2026-03-01',
    '2026-01-31,2026-03-01',
    '2026/02/03,2026/02/10',
  ])
})
