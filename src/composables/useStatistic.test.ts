/*
 * Mounts a kept-alive page with two cards and counts the views and module reports that result.
 */
import { createPinia } from 'pinia'
import { createApp, h, KeepAlive, onMounted } from 'vue'
import { expect, test, vi } from 'vitest'
import { Statistic } from '@/utils/statistic'
import { usePageStatistic, useStatistic } from './useStatistic'

test('what is shown with a page is reported as a part of its one view', async () => {
  const view = vi.spyOn(Statistic, 'PV')
  const report = vi.spyOn(Statistic, 'MV')
  const card = {
    setup() {
      const { moduleView } = useStatistic('OrderIndex')
      onMounted(() => moduleView({ module: 'OrderItem' }))
      return () => null
    },
  }
  // `KeepAlive` brings both `onBeforeMount` and `onActivated` on the first opening; `isEntered`
  // must let just one through.
  const page = { setup: () => (usePageStatistic('OrderIndex'), () => [h(card), h(card)]) }
  const app = createApp(() => h(KeepAlive, null, h(page)))
  app.use(createPinia()).mount(document.createElement('div'))
  // Reports wait for a paint and a lazy import, so none is there right after mounting.
  await vi.waitFor(() => expect(report).toHaveBeenCalledTimes(2))
  expect(view).toHaveBeenCalledOnce()
  app.unmount()
})
