/*
 * Runs `startShell` inside a bare app with its own stores and router, and checks what it leaves
 * running: the tap listener for iPhones, the watcher of the icon script, and the look at the day
 * each minute.
 */
import { createPinia } from 'pinia'
import { createApp, nextTick } from 'vue'
import { expect, onTestFinished, test, vi } from 'vitest'
import { createMemoryHistory, createRouter } from 'vue-router'
import { Config } from '@/config'
import { useInitStore } from '@/store/modules/init'
import { currentDay, followDay } from '@/utils/currentDay'
import { eventBus } from '@/utils/eventBus'
import { player } from '@/utils/player'
import { startShell } from './start'

function start() {
  vi.stubGlobal('EventSource', class {})
  const router = createRouter({ history: createMemoryHistory(), routes: [{ path: '/', component: {} }] })
  createApp({}).use(createPinia()).use(router).runWithContext(startShell)
}

test('the first tap lets an iPhone speak; others need none', () => {
  vi.stubGlobal('fetch', async () => Response.json({ errno: 1, data: {} }))
  const unlock = vi.spyOn(player, 'unlock').mockReturnValue()
  const tapTwice = () => {
    document.body.click()
    document.body.click()
  }
  start()
  tapTwice()
  expect(unlock).not.toHaveBeenCalled()
  Config.device.isIOS = true
  // The listener is only added if the device is an iPhone at the start, so the shell is started
  // again after the switch.
  start()
  tapTwice()
  expect(unlock).toHaveBeenCalledOnce()
  Config.device.isIOS = false
})

test('a lost icon script is asked for again with the next start-up data', async () => {
  const src = `${location.origin}/icons.js`
  const asked = vi.fn(async (address: string) => {
    if (address !== src) return Response.json({ errno: 1, data: {} })
    throw new TypeError('Failed to fetch')
  })
  vi.stubGlobal('fetch', asked)
  const times = () => asked.mock.calls.filter(([address]) => address === src).length

  start()
  const init = useInitStore()
  init.iconScript = src
  await vi.waitFor(() => expect(times()).toBe(1))
  await vi.waitFor(() => expect(init.iconScript).toBe(''))
  // The watcher must first see the empty address. Set back in the same tick, the address would
  // equal the old one, and nothing would be loaded.
  await nextTick()
  init.iconScript = src
  await vi.waitFor(() => expect(times()).toBe(2))
})

test('a phone whose clock is ahead asks for a new day only when the service has it, too', () => {
  vi.stubGlobal('fetch', async () => Response.json({ errno: 1, data: {} }))
  vi.useFakeTimers({ now: new Date(2026, 2, 1, 23, 59, 30), toFake: ['Date', 'setInterval'] })
  // The real clock comes back first, so that `followDay` returns the shared day to the real one.
  onTestFinished(() => {
    vi.useRealTimers()
    followDay()
  })
  followDay()
  const evening = currentDay.value
  start()
  // It is now 00:01:30. The looks at 00:00:30 and 00:01:30 came before 00:02, so they changed
  // nothing. The one at 00:02:30 does.
  vi.advanceTimersByTime(120_000)
  eventBus.$emit('appResume')
  expect(currentDay.value).toBe(evening)
  vi.advanceTimersByTime(60_000)
  expect(currentDay.value).toBe(new Date(2026, 2, 2).getTime())
})
