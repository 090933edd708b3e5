/*
 * Mounts the layer with a parent that keeps its open state, then closes it by a tap on the
 * surrounding element and by the back key.
 */
import { createApp, h, nextTick, shallowRef } from 'vue'
import { expect, test } from 'vitest'
import { leaveTop } from '@/utils/layers'
import DropLayer from './DropLayer.vue'

test('a tap beside the list closes it, and so does the back key; a tap inside leaves it open', async () => {
  const isOpen = shallowRef<boolean | undefined>(false)
  const root = document.createElement('div')
  createApp(() =>
    h(DropLayer, { value: isOpen.value, 'onUpdate:value': (now) => (isOpen.value = now) }, () => h('ul')),
  ).mount(root)
  const list = () => root.querySelector('ul')
  async function open() {
    isOpen.value = true
    await nextTick()
  }
  expect(list()).toBeNull()
  expect(leaveTop()).toBe(false)

  await open()
  list()!.click()
  await nextTick()
  // Also proves that the tap inside closed nothing: with the list gone, this line would throw.
  list()!.parentElement!.click()
  await nextTick()
  expect(list()).toBeNull()

  await open()
  expect(leaveTop()).toBe(true)
  await nextTick()
  expect(list()).toBeNull()
  expect(leaveTop()).toBe(false)
})
