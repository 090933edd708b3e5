/*
 * Mounts the claim search in a bare app and checks which requests it makes as the keyword is
 * typed, paused over and deleted.
 */
import { createApp } from 'vue'
import { createMemoryHistory, createRouter } from 'vue-router'
import { expect, test, vi } from 'vitest'
import { $api } from '@/api'
import { followed } from '@/composables/listChanges'
import { toast } from '@/utils/toast'
import { useClaimSearch } from './useClaimSearch'

const call = vi.spyOn($api, 'call').mockResolvedValue({ data: [] })
const asked = () => call.mock.calls.map(([, fields]) => fields)

test('one search for each pause in typing, and none without a keyword', async () => {
  const router = createRouter({ history: createMemoryHistory(), routes: [{ path: '/', component: {} }] })
  // The user has come from a form that is still being sent.
  const filed = followed(() => new Promise((resolve) => setTimeout(resolve)))
  let page!: ReturnType<typeof useClaimSearch>
  const setup = () => {
    page = useClaimSearch()
    return () => null
  }
  createApp({ setup }).use(router).mount(document.createElement('div'))
  await filed
  await new Promise((resolve) => setTimeout(resolve))
  expect(asked()).toEqual([])

  // Faked only from here on, because the waits above need real timers to end.
  vi.useFakeTimers()
  for (const typed of ['8', '88']) {
    page.keyword.value = typed
    await vi.advanceTimersByTimeAsync(200)
  }
  // 200 ms in the loop and 100 here make a pause of 300 after '88'. '8' stood for only 200 before
  // it was replaced, so it is never searched for.
  await vi.advanceTimersByTimeAsync(100)
  expect(asked()).toEqual([{ page: 1, keyword: '88' }])

  page.keyword.value = ''
  await vi.advanceTimersByTimeAsync(300)
  expect(toast.value?.text).toBe('请输入搜索内容')
  expect(page.hasSearched.value).toBe(false)
  // Still the one request for '88'.
  expect(asked()).toHaveLength(1)
})
