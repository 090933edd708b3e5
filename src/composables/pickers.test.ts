/*
 * Opens pickers in a mounted popup host and works them with clicks and `leaveTop`. One step back
 * has to lead to the picker's former view, and from its first view out of the sheet, with 'close'
 * as the reason.
 */
import { createApp } from 'vue'
import { createMemoryHistory, createRouter } from 'vue-router'
import { afterEach, expect, test, vi } from 'vitest'
import PopupHost from '@/components/hosts/PopupHost.vue'
import { leaveTop } from '@/utils/layers'
import { pickDays, pickTimeRange } from './pickers'
// Imported here because loading these on a busy machine takes longer than the tests wait.
import '@/components/kit/QvrCalendar.vue'
import '@/components/kit/WheelPicker.vue'

document.body.innerHTML = '<div id="app"></div><div id="root"></div>'
const routes = [{ path: '/', component: {} }]
createApp(PopupHost)
  .use(createRouter({ history: createMemoryHistory(), routes }))
  .mount('#root')
// Waits until the sheet is gone, as the next test's selectors search the same document and could
// find the old one.
afterEach(() => vi.waitFor(() => expect(document.querySelector('.popup')).toBeNull()))

const shows = (text: string) => vi.waitFor(() => expect(document.body.textContent).toContain(text))
const tap = (selector: string) => document.querySelector<HTMLElement>(selector)!.click()

test('the back key leads from the second wheels to the first, and then out', async () => {
  // Catching at once turns the rejection into a value, so it isn't reported as unhandled while the
  // steps run.
  const answer = pickTimeRange({ steps: [{ title: '开始营业' }, { title: '结束营业' }] }).catch((how) => how)
  await shows('开始营业')
  tap('.van-picker__confirm')
  await shows('结束营业')
  leaveTop()
  await shows('开始营业')
  leaveTop()
  await expect(answer).resolves.toBe('close')
})

test('the back key leads from the years to the days, and then out', async () => {
  const answer = pickDays().catch((how) => how)
  await shows('请选择开始日期')
  tap('.month')
  // Only the days are shown as a table. Its absence proves that the years are open before the step
  // back.
  await vi.waitFor(() => expect(document.querySelector('table')).toBeNull())
  leaveTop()
  await vi.waitFor(() => expect(document.querySelector('table')).not.toBeNull())
  leaveTop()
  await expect(answer).resolves.toBe('close')
})
