/*
 * Runs `useConversations` on a stubbed chat store and records whether the loading mask is up at
 * the moment the service's list is synced.
 */
import { createPinia } from 'pinia'
import { createApp } from 'vue'
import { createMemoryHistory, createRouter } from 'vue-router'
import { expect, test, vi } from 'vitest'
import { changePage } from '@/utils/layers'
import { endLoading, isLoading } from '@/utils/toast'
import { useConversations } from './useConversations'

const chats = vi.hoisted(() => ({
  isStored: true,
  isBehind: true,
  // The mask needs an empty list as well as `isBehind`, so no rows are ever returned.
  getUserList: async () => ({ rows: [], isLast: true }),
  syncUserList: vi.fn(async () => false),
}))
vi.mock('../data/msgCenter', () => ({ getMsg: async () => chats }))

test('the first conversations load under a mask, but cover no page that was opened meanwhile', async () => {
  const router = createRouter({ history: createMemoryHistory(), routes: [{ path: '/', component: {} }] })
  const app = createApp({}).use(createPinia()).use(router)
  const covered: boolean[] = []
  // The mask has to be looked at during the sync, as it may be gone once `restart` resolves.
  chats.syncUserList.mockImplementation(async () => {
    covered.push(isLoading.value)
    return false
  })
  changePage({ key: 'message', isBrowser: false })
  const { restart } = app.runWithContext(() => useConversations(() => ({ msgType: 'im', flag: 'all' })))
  await restart()
  const late = restart()
  // The second restart is still waiting for its rows here, so it finds another page on show when
  // it syncs.
  changePage({ key: 'order', isBrowser: false })
  endLoading()
  await late
  expect(covered).toEqual([true, false])
})
