/*
 * Mounts a card with two buttons, adds a third in front of them, and clicks the element that was
 * last before the change. The click must still report the action that the element stood for then.
 */
import { createApp, h, nextTick, shallowRef } from 'vue'
import { expect, test, vi } from 'vitest'
import type { DeliveryRecord } from '@/types/delivery'
import RecordCard from './RecordCard.vue'

test('a button that joins the others does not take the place of one under a finger', async () => {
  const cancel = { text: '取消配送', callback: 'cancelDelivery' }
  const tip = { text: '加小费', callback: 'addTip' }
  const appoint = { text: '追加配送员', callback: 'bindAppoint' }
  const record = { id: '1', logistic_tag: 'dada', logistic_name: '达达' } as DeliveryRecord
  const actions = shallowRef([cancel, tip])
  const onHandle = vi.fn()
  const root = document.createElement('div')
  createApp(() => h(RecordCard, { record, number: 1, actions: actions.value, onHandle })).mount(root)

  const touched = [...root.querySelectorAll<HTMLElement>('footer button')].at(-1)!
  // The old actions each move up one index, so 加小费 goes from 1 to 2. If buttons were matched by
  // index, the touched one would now stand for 取消配送.
  actions.value = [appoint, cancel, tip]
  await nextTick()
  touched.click()
  expect(onHandle).toHaveBeenCalledExactlyOnceWith(tip)
})
