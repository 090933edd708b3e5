/*
 * Runs `callChat` in an app that is never mounted, with a store and an in-memory router, and
 * checks the request, the event for the chat pages and the final route. One mocked conversation
 * feeds both the event and the query.
 */
import { createPinia } from 'pinia'
import { createApp } from 'vue'
import { createMemoryHistory, createRouter } from 'vue-router'
import { expect, test, vi } from 'vitest'
import { $api } from '@/api'
import { API_IM } from '@/config/settings'
import type { OrderDetail } from '@/types/orderDetail'
import { eventBus } from '@/utils/eventBus'
import { useOrderChat } from './useOrderChat'

const chat = { id: 5, real_name: '周女士', channel_tag: 'eleme', last_msg_id: 9 }
const call = vi.spyOn($api, 'call').mockResolvedValue({ data: chat })

test('the chat pages hear of the conversation before the chat opens', async () => {
  const router = createRouter({
    history: createMemoryHistory(),
    routes: [{ path: '/message/im', name: 'messageIm', component: {} }],
  })
  const heard = vi.fn()
  eventBus.$on('page_message_receive_im_msg', heard)
  // `useRouter` injects the router, which needs the context of an app.
  const { callChat } = createApp({}).use(createPinia()).use(router).runWithContext(useOrderChat)
  const merged = { id: '6', channel_tag: 'eleme', call_im_button: { is_show: 1 } } as OrderDetail

  await callChat({ id: 'e7' }, merged)
  expect(call.mock.calls[0]).toEqual([`${API_IM}/App/CallIM/`, { id: '7', channel_tag: 'eleme' }])
  expect(heard).toHaveBeenCalledWith(expect.objectContaining({ id: 5, name: chat.real_name }))
  // The router turns query values into text, so 5 becomes "5". The missing gender falls back to 0,
  // and `name` to `real_name`.
  expect(router.currentRoute.value.query).toMatchObject({
    user_id: '5',
    name: '周女士',
    msg_id: '9',
    gender: '0',
    order_id: 'e7',
    session_id: '',
  })
})
