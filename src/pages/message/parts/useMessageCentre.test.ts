import { createPinia } from 'pinia'
import { createApp } from 'vue'
import { expect, test, vi } from 'vitest'
import { $api } from '@/api'
import { service } from '@/utils/service'
import { useMessageCentre } from './useMessageCentre'

const shop = (id: number) => ({ velmora: { name: '外卖', data: [{ id }] } })

test.each([
  ['is there', shop(7), { 7: '滨江店' }],
  ['is one of those that were unbound', shop(8), {}],
  ['was the last one', '', {}],
  ['may be there: no list has come', undefined, { 7: '滨江店' }],
])('chats are listed of a chosen shop, which %s', async (_case, channel, left) => {
  service.setMessageFilterParamsAction({ 7: '滨江店' })
  const asked = vi.fn()
  vi.spyOn($api, 'call').mockImplementation(async (url) => {
    if (!url.endsWith('/app/init/')) return {}
    setTimeout(asked)
    return { data: { channel } }
  })
  const app = createApp({ setup: () => (useMessageCentre(), () => null) })
  app.use(createPinia()).mount(document.createElement('div'))
  await vi.waitFor(() => expect(asked).toHaveBeenCalled())
  expect(service.getMessageFilterParamsAction()).toEqual(left)
  app.unmount()
})
