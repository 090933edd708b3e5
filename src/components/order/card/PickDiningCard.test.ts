/*
 * Mounts the card with a late order and checks that it sets `meal_warning_time` back to 0, for the
 * first record and for one that replaces it.
 */
import { createPinia } from 'pinia'
import { createApp, h, nextTick, shallowReactive, shallowRef } from 'vue'
import { expect, test } from 'vitest'
import type { Order } from '@/types/order'
import PickDiningCard from './PickDiningCard.vue'

test('an order that is late stops to warn, also after it was loaded again', async () => {
  // Each load gives a new object whose warning is 1 again, so a card that handled only its first
  // record would fail.
  const load = () => {
    const times = { meal_status: 0, meal_warning_time: 1, meal_countdown_time: 2, meal_warning_time_show: 1 }
    return shallowReactive({ id: '7', ...times } as Order)
  }
  const item = shallowRef(load())
  const app = createApp(() => h(PickDiningCard, { item: item.value })).use(createPinia())
  app.mount(document.createElement('div'))
  expect(item.value.meal_warning_time).toBe(0)
  item.value = load()
  await nextTick()
  expect(item.value.meal_warning_time).toBe(0)
  app.unmount()
})
