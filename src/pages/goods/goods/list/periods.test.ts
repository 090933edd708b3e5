/*
 * Runs one scenario against two report pages: choose own dates, switch to another period, and
 * check that the tab still carries the dates. Requests and the day picker are replaced, so each
 * page renders without a service or a calendar.
 */
import { createPinia } from 'pinia'
import { createApp, h } from 'vue'
import { createMemoryHistory, createRouter, RouterView } from 'vue-router'
import { expect, onTestFinished, test, vi } from 'vitest'
import { $api } from '@/api'
import balance from './balance.vue'
import Finance from './Finance.vue'

// The fixed days are what the tab must show afterwards: 2024-03-05 and 2024-03-20 become
// `03/05-03/20`.
vi.mock('@/composables/pickers', () => ({ pickDays: async () => ['2024-03-05', '2024-03-20'] }))

test.each([
  ['商户对账', Finance],
  ['待结算', balance],
])(
  '%s: the days that the user has chosen name their tab until the page is left',
  async (_title, component) => {
    vi.spyOn($api, 'call').mockResolvedValue({ data: {} })
    const router = createRouter({ history: createMemoryHistory(), routes: [{ path: '/', component }] })
    await router.push('/')
    const app = createApp(() => h(RouterView)).use(router)
    app.use(createPinia()).mount(document.body)
    onTestFinished(() => app.unmount())

    const tab = (name: string) =>
      vi.waitFor(() => {
        const tabs = [...document.querySelectorAll<HTMLElement>('.period-tabs button')]
        const found = tabs.find(({ textContent }) => textContent.trim() === name)
        expect(found).toBeDefined()
        return found!
      })
    const own = await tab('自定义')
    own.click()
    await tab('03/05-03/20')
    const other = await tab('近7天')
    other.click()
    await vi.waitFor(() => expect(other.matches('.marked')).toBe(true))
    // Looked up again after the switch, since the label must outlast the choice of another period.
    await tab('03/05-03/20')
  },
)
