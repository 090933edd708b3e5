/*
 * Answers the first request of the riders' report with one rider, refuses the later ones and
 * counts the sections after each step.
 */
import { createApp } from 'vue'
import { expect, test, vi } from 'vitest'
import { routerKey, routeLocationKey, type Router } from 'vue-router'
import { $api } from '@/api'
import Report from './index.vue'

test('figures outlast a failure, but never stand under another period', async () => {
  const call = vi.spyOn($api, 'call').mockResolvedValueOnce({ data: [{ name: '小王' }] })
  call.mockRejectedValue({ message: '网络开小差' })
  const root = document.createElement('div')
  createApp(Report)
    .provide(routerKey, {} as Router)
    .provide(routeLocationKey, {} as never)
    .mount(root)
  const [today, yesterday] = root.querySelectorAll<HTMLElement>('.chip')
  const shown = []
  for (const tap of [() => {}, () => today!.click(), () => yesterday!.click()]) {
    tap()
    await new Promise((resolve) => setTimeout(resolve))
    shown.push(root.querySelectorAll('section').length)
  }
  // The failed reload of today keeps its section. Yesterday has no figures yet, so after its
  // failure nothing is shown.
  expect(shown).toEqual([1, 1, 0])
  expect(call).toHaveBeenCalledTimes(3)
})
