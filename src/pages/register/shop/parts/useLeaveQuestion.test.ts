/*
 * Mounts a page that does nothing but call useLeaveQuestion and tries the ways out of it. The
 * routes are real ones in memory, so the guard, the back layer and the clean-up on leaving run as
 * they do in the app. The tests share isSending and the list of dialogs, so each has to leave them
 * as it found them.
 */
import { createApp, h, ref } from 'vue'
import { createMemoryHistory, createRouter, RouterView, type RouteLocationRaw } from 'vue-router'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { dialogs } from '@/utils/dialog'
import { leaveTop } from '@/utils/layers'
import { service } from '@/utils/service'
import { toast } from '@/utils/toast'
import { useLeaveQuestion } from './useLeaveQuestion'

const isSending = ref(false)
const step = {
  setup() {
    useLeaveQuestion(isSending)
    return () => h('p')
  },
}
const names = ['orderIndex', 'registerShop', 'registerChannel', 'webview', 'login', 'my']
/**
 * The order list sits at '/', the path that the question opens after a skip.
 */
const routes = names.map((name) => ({
  path: name === 'orderIndex' ? '/' : `/${name}`,
  name,
  component: name === 'registerShop' ? step : { render: () => h('p') },
}))

let end: () => void
let router: ReturnType<typeof createRouter>
const at = () => router.currentRoute.value.name
const answer = (text: string) => dialogs[0]!.buttons.find((button) => button.text === text)!.tap()

beforeEach(async () => {
  // Without a login the guard lets the user go anywhere, and the question would not come up.
  service.setAccountInfo({ token: 'a' })
  router = createRouter({ history: createMemoryHistory(), routes })
  // Gives the history an entry before the shop step, so that a step back has somewhere to go.
  await router.push('/my')
  await router.push('/registerShop')
  const app = createApp({ render: () => h(RouterView) }).use(router)
  app.mount(document.createElement('div'))
  end = () => app.unmount()
})
afterEach(() => {
  // Unmounts first, which removes the guard and the layer, and then checks that no dialog is left
  // for the next test.
  end()
  expect(dialogs).toEqual([])
})

test.each<[string, RouteLocationRaw]>([
  ['the next step', { name: 'registerChannel', query: { refer: 'next_step' } }],
  ['customer service', '/webview'],
])('%s is open', async (_name, place) => {
  await router.push(place)
  expect(at()).not.toBe('registerShop')
})

test('a login that has expired leads out', async () => {
  service.setAccountInfo({})
  await router.replace('/login')
  expect(at()).toBe('login')
})

test.each<[string, () => unknown]>([
  ['a step back', () => router.back()],
  ['the back key, also on the first page,', leaveTop],
  ['the next step without a shop', () => router.push('/registerChannel')],
  ['the login page', () => router.push('/login')],
  ['any other page', () => router.push('/my')],
])('%s asks first, and leads to the order list', async (_name, leave) => {
  void leave()
  await vi.waitFor(() => expect(dialogs).toHaveLength(1))
  // A second attempt while the question is open is stopped too, but must not open a second dialog.
  void router.push('/my')
  await vi.waitFor(() => expect(at()).toBe('registerShop'))
  expect(dialogs).toHaveLength(1)
  answer('取消')
  await vi.waitFor(() => expect(dialogs).toHaveLength(0))
  expect(at()).toBe('registerShop')

  // After a cancel the next attempt asks again, and only the confirmation leads out, to the order
  // list whatever the target was.
  void leave()
  await vi.waitFor(() => expect(dialogs).toHaveLength(1))
  answer('确认跳过')
  await vi.waitFor(() => expect(at()).toBe('orderIndex'))
})

test('who steps back while the shop is being sent is first told that', async () => {
  isSending.value = true
  // The first attempt during the sending only shows the toast; the second one asks.
  leaveTop()
  expect([toast.value?.text, dialogs]).toEqual(['正在提交，再按一次返回', []])
  leaveTop()
  expect(dialogs).toHaveLength(1)
  answer('取消')
  isSending.value = false
})
