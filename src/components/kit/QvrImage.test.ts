/*
 * Lets an image fail and checks when its address is asked for again: at once for a new address, or
 * on the window's `online` event for the same one. Both image components go through the same
 * steps.
 */
import { createApp, h, nextTick, ref } from 'vue'
import { expect, test, vi } from 'vitest'
import MsgAvatar from '@/components/message/MsgAvatar.vue'
import QvrImage from './QvrImage.vue'

/**
 * The spy still calls through, so listeners are really registered and the `online` event below
 * reaches them.
 */
const listen = vi.spyOn(window, 'addEventListener')
const isWaiting = () => listen.mock.calls.some(([type]) => type === 'online')

test.each([
  ['a picture', (src: string) => h(QvrImage, { src })],
  ['the picture of a customer', (avatar: string) => h(MsgAvatar, { avatar, name: '王先生' })],
])('%s that failed to load is asked for again once the line is back', async (_name, draw) => {
  listen.mockClear()
  const address = ref('https://files/1.png')
  const root = document.createElement('div')
  const app = createApp(() => draw(address.value))
  app.mount(root)
  const shown = () => root.querySelector('img')?.getAttribute('src')
  async function fail() {
    root.querySelector('img')!.dispatchEvent(new Event('error'))
    await nextTick()
    expect(shown()).not.toBe(address.value)
  }
  // No component listens for the line to return before a picture has failed.
  expect(isWaiting()).toBe(false)

  await fail()
  address.value = 'https://files/2.png'
  await nextTick()
  expect(shown()).toBe(address.value)

  await fail()
  window.dispatchEvent(new Event('online'))
  await nextTick()
  expect(shown()).toBe(address.value)
})
