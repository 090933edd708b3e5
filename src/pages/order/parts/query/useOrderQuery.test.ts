/*
 * Mounts a small app with Pinia around the composable, and answers the configuration request with
 * groups of which only one has fields.
 */
import { createPinia } from 'pinia'
import { createApp } from 'vue'
import { expect, test, vi } from 'vitest'
import { $api } from '@/api'
import { useOrderQuery } from './useOrderQuery'

test('a filter for which there is nothing to choose takes no others with it', async () => {
  const filters = { filter_type: { label: '订单类型', items: '' }, date_type: '', filter_logistic: undefined }
  vi.spyOn($api, 'call').mockImplementation((url) =>
    Promise.resolve({ data: url === '/query/config/' ? { filters } : {} } as never),
  )
  let query!: ReturnType<typeof useOrderQuery>
  const setup = () => void (query = useOrderQuery())
  createApp({ setup, render: () => null })
    .use(createPinia())
    .mount(document.createElement('div'))
  // The group with a label stays and gets a list for its `items`; the other two are left out.
  await vi.waitFor(() =>
    expect(query.filterMap.value).toEqual({ filter_type: { label: '订单类型', items: [], isShow: true } }),
  )
})
