import { createPinia } from 'pinia'
import { createApp, nextTick } from 'vue'
import { expect, test, vi } from 'vitest'
import { createMemoryHistory, createRouter } from 'vue-router'
import { useInitStore } from '@/store/modules/init'
import { startShell } from './start'

test('a lost icon script is asked for again with the next start-up data', async () => {
  const src = `${location.origin}/icons.js`
  const asked = vi.fn(async (address: string) => {
    if (address !== src) return Response.json({ errno: 1, data: {} })
    throw new TypeError('Failed to fetch')
  })
  vi.stubGlobal('fetch', asked)
  vi.stubGlobal('EventSource', class {})
  const times = () => asked.mock.calls.filter(([address]) => address === src).length

  const router = createRouter({ history: createMemoryHistory(), routes: [{ path: '/', component: {} }] })
  createApp({}).use(createPinia()).use(router).runWithContext(startShell)
  const init = useInitStore()
  init.iconScript = src
  await vi.waitFor(() => expect(times()).toBe(1))
  await vi.waitFor(() => expect(init.iconScript).toBe(''))
  await nextTick()
  init.iconScript = src
  await vi.waitFor(() => expect(times()).toBe(2))
})
