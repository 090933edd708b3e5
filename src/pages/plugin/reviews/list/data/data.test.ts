/*
 * Mounts the page with the review figures and compares its visible text with what the service
 * answered. `answers` holds one function for each kind of request, and a test replaces one before
 * it presses a button. The chart is reduced to its values and unit, and the day picker returns two
 * fixed days. Most steps wait, because the blocks load on their own and at different times.
 */
import { createPinia } from 'pinia'
import { createApp, h, type App } from 'vue'
import { createMemoryHistory, createRouter, RouterView } from 'vue-router'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { $api } from '@/api'
import Data from './index.vue'
import { periods } from './parts/useReviewStats'

vi.mock('@/components/kit/LineChart.vue', () => ({
  __esModule: true,
  default: { props: ['labels', 'values', 'unit'], template: '<i>{{ values }}{{ unit }}</i>' },
}))

vi.mock('@/composables/pickers', () => ({ pickDays: async () => ['2024-03-05', '2024-03-20'] }))

type Query = Record<string, unknown>
/** What the service answers, by the last part of the path. */
let answers: Record<string, (query: Query) => unknown>
const call = vi.spyOn($api, 'call').mockImplementation(async (path, query = {}) => ({
  data: await answers[path.split('/').at(-2)!]!(query as Query),
}))

/**
 * Without white space, a title and its figure from neighbouring elements can be matched as one
 * string.
 */
const text = () => document.body.textContent.replace(/\s/g, '')
const shows = (words: string) => vi.waitFor(() => expect(text()).toContain(words))
const press = (words: string) =>
  vi.waitFor(() => {
    const buttons = [...document.querySelectorAll('button')]
    const found = buttons.find(({ textContent }) => textContent.trim() === words)
    // While the button is missing, this throws and the wait goes on. The click comes last, so it
    // happens once.
    expect(found).toBeDefined()
    found!.click()
  })

let app: App
async function open() {
  const router = createRouter({ history: createMemoryHistory(), routes: [{ path: '/', component: Data }] })
  // The route is settled before mounting, so the page is there at the first render.
  await router.push('/')
  app = createApp(() => h(RouterView)).use(router)
  app.use(createPinia()).mount(document.body)
}

beforeEach(() => {
  call.mockClear()
  answers = {
    // The figure carries the id of the shop asked for: 0.5 for all shops, 7.5 for shop 7. A figure
    // under the wrong shop can thus be recognised.
    summary: ({ channel_id }) => [{ title: '平均星级分', value: `${String(channel_id)}.5`, basis: -0.2 }],
    report: () => '[["03-01",4.5]]',
    top: () => [[{ name: '好吃', value: 250 }], [{ name: '洒了', value: 3 }]],
    reviewChannel: () => [
      { name: '全部店铺', value: 0 },
      { name: '武林店', value: 7 },
    ],
  }
})
afterEach(() => {
  vi.useRealTimers()
  // The test of the periods mounts nothing, so `app` may still be undefined.
  app?.unmount()
})

test.each([
  ['2026-03-31', ['2026-03-29 2026-03-30', '2026-03-01 2026-03-31', '2026-02-01 2026-02-28']],
  ['2026-01-01', ['2025-12-30 2025-12-31', '2026-01-01 2026-01-31', '2025-12-01 2025-12-31']],
])('periods on %s', (day, expected) => {
  vi.setSystemTime(`${day}T08:00:00`)
  // The period that users choose themselves has no `range` and is skipped. On 31 March the first
  // range runs from the 29th to the 30th, and the last one is the whole of February; on 1 January
  // both reach back into the old year.
  const ranges = periods.flatMap(({ range }) => (range ? [Object.values(range()).join(' ')] : []))
  expect(ranges).toEqual(expected)
})

test('no figure is invented, and none stays under the name of another shop', async () => {
  await open()
  // Before the reply there is a dash, not a zero, which could be taken for a real figure.
  await shows('平均星级分--')
  await shows('平均星级分0.5与昨日同比0.2')

  // The next request fails, so nothing new can cover up the old figure: it has to be removed by
  // the change of shop itself.
  answers.summary = () => Promise.reject({ message: '网络开小差' })
  await press('全部店铺')
  await press('武林店')
  await shows('平均星级分--')
  expect(text()).not.toContain('与昨日同比')
  expect(text()).not.toContain('0.5')

  // This answer has no `basis`, and a figure without one is shown all the same.
  answers.summary = () => [{ title: '平均星级分', value: 4 }]
  await press('重新加载')
  await shows('平均星级分4')
})

test('a tab of the trend asks for that alone', async () => {
  await open()
  await shows('好吃250')
  // Forgets the requests of the first load, so that only those caused by the two tabs are counted.
  call.mockClear()
  answers.report = ({ type }) => [['03-01', type === 'bad_number' ? 2 : 0]]
  await press('新增差评数')
  // Waits for the trend's request before the next press, which fixes the order of the calls
  // compared below.
  await vi.waitFor(() => expect(call).toHaveBeenCalledTimes(1))
  await press('反向')
  await shows('洒了3')
  // The measure concerns the trend alone and the direction the tags alone; the summary isn't asked
  // for again by either.
  expect(call.mock.calls.map(([path]) => path)).toEqual(['/reviews/report/', '/reviews/top/'])
})

test('days that the user has chosen name their tab while they are on show', async () => {
  await open()
  await press('自定义')
  // Also serves as the wait until the tab bears the chosen days.
  await press('03/05-03/20')
  const days = { start_time: '2024-03-05', end_time: '2024-03-20' }
  expect(call).toHaveBeenCalledWith('/reviews/summary/', { channel_id: 0, ...days }, 'get')
  await press('本月')
  // With another period on show, the tab has its general name again.
  await shows('自定义')
})
