/*
 * Mounts the report page for two types of account and checks that one sees the data after a single
 * request, while the other is told that it has no access and asks nothing.
 */
import { createPinia } from 'pinia'
import { createApp } from 'vue'
import { createMemoryHistory, createRouter } from 'vue-router'
import { expect, test, vi } from 'vitest'
import { $api } from '@/api'
import { service } from '@/utils/service'
import Report from './index.vue'

const router = createRouter({ history: createMemoryHistory(), routes: [{ path: '/', component: Report }] })

test.each([
  ['1', 1, '员工拣货数据'],
  [2, 0, '暂无权限'],
])('an account of type %s asks %s times', async (type, times, text) => {
  // The type is set before mounting, so the page finds it from the start. It comes as text or as a
  // number.
  service.setAccountInfo({ ...service.getAccountInfo(), type })
  const data = { data: { userData: { 3: { user_name: '林' } } } }
  // The reset clears the calls of the previous case, which would otherwise be counted in this one.
  const call = vi.spyOn($api, 'call').mockReset().mockResolvedValue({ data })
  const root = document.createElement('div')
  createApp(Report).use(createPinia()).use(router).mount(root)
  await vi.waitFor(() => expect(root.textContent).toContain(text))
  expect(call).toHaveBeenCalledTimes(times)
})
