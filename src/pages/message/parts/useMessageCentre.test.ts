/*
 * Checks how the remembered choice of shops is reconciled with the shops that the service reports.
 * Each test stores shop 7 first, because the composable reads the choice during setup, then mounts
 * it in an empty component and answers `/app/init/`. The result is read back from `service`, so
 * the tests cover what is stored on the phone.
 */
import { createPinia } from 'pinia'
import { createApp } from 'vue'
import { expect, test, vi } from 'vitest'
import { $api } from '@/api'
import { eventBus } from '@/utils/eventBus'
import { service } from '@/utils/service'
import { wait } from '@/utils/timing'
import { toast } from '@/utils/toast'
import { useMessageCentre } from './useMessageCentre'

const shop = (id: number) => ({ velmora: { name: '外卖', data: [{ id }] } })

// `left` is the choice expected afterwards: shop 7 stays if it is listed or if the reply has no
// `channel` at all.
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
    // The timer fires after the promise callbacks of this reply, so the choice has already been
    // filtered when `asked` is seen.
    setTimeout(asked)
    return { data: { channel } }
  })
  const app = createApp({ setup: () => (useMessageCentre(), () => null) })
  app.use(createPinia()).mount(document.createElement('div'))
  await vi.waitFor(() => expect(asked).toHaveBeenCalled())
  expect(service.getMessageFilterParamsAction()).toEqual(left)
  app.unmount()
})

test('a shop that was unbound while the app slept hides no chats; a failure is not told', async () => {
  service.setMessageFilterParamsAction({ 7: '滨江店' })
  let answer = async () => ({ data: { channel: shop(7) as object } })
  const call = vi.spyOn($api, 'call').mockImplementation(async (url) => {
    return url.endsWith('/app/init/') ? answer() : {}
  })
  const count = () => call.mock.calls.filter(([url]) => url.endsWith('/app/init/')).length
  // Spying again on a method that is already spied on can return the same spy, whose earlier calls
  // would spoil `count`.
  call.mockClear()
  const app = createApp({ setup: () => (useMessageCentre(), () => null) })
  app.use(createPinia()).mount(document.createElement('div'))
  await vi.waitFor(() => expect(count()).toBe(1))

  answer = () => Promise.reject({ message: '服务繁忙' })
  eventBus.$emit('appResume')
  await vi.waitFor(() => expect(count()).toBe(2))
  // Lets the rejection run its course before the next resume asks again.
  await wait(0)
  answer = async () => ({ data: { channel: shop(8) } })
  eventBus.$emit('appResume')
  await vi.waitFor(() => expect(service.getMessageFilterParamsAction()).toEqual({}))
  expect(toast.value).toBeUndefined()
  app.unmount()
})
