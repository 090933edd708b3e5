/*
 * Checks that choosing an address first finds out the map platform, and that the map opens only if
 * one is found.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { useInitStore } from '@/store/modules/init'
import { popups } from '@/utils/popup'
import { isLoading, toast } from '@/utils/toast'
import { useMapAddress } from './useMapAddress'

vi.mock('@/composables/useLink', () => ({ useLink: () => ({ openLink() {} }) }))

beforeEach(() => {
  setActivePinia(createPinia())
  document.body.innerHTML = '<div id="app"></div>'
  toast.value = undefined
  // Empties the shared array in place, because an imported binding can't be assigned.
  popups.length = 0
})

test.each([
  ['the service names none', async () => {}, []],
  ['there is no line', () => Promise.reject({ message: '网络开小差' }), []],
  ['it comes with the second question', undefined, ['right']],
])('a map platform that is not known is asked for first (%s)', async (_how, answer, opened) => {
  const init = useInitStore()
  const ask = vi.spyOn(init, 'initSetting')
  // The case without an answer needs the store of its own run to fill in the platform, so its mock
  // is built here.
  if (answer) ask.mockImplementation(answer)
  else
    ask.mockImplementation(async () => {
      init.mapConfig = { platform: 'plain' }
    })
  const chosen = useMapAddress().mapAddressSelector()
  // Attached before the waits: where no platform is found, the promise rejects during them and
  // would otherwise count as unhandled. Closing the sheet rejects with the same "close".
  const left = expect(chosen).rejects.toBe('close')
  await vi.waitFor(() => expect(toast.value ?? popups[0]).toBeTruthy())
  expect(ask).toHaveBeenCalledExactlyOnceWith(true)
  expect([popups.map(({ options }) => options.position), isLoading.value]).toEqual([opened, false])
  expect(toast.value?.text).toBe(opened.length ? undefined : '网络开小差')
  popups[0]?.closed()
  await left
})
