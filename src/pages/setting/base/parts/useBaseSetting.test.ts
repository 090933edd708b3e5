import { createPinia, setActivePinia } from 'pinia'
import { expect, test, vi } from 'vitest'
import { useSettingStore } from '@/store/modules/setting'
import { eventBus } from '@/utils/eventBus'
import { useBaseSetting } from './useBaseSetting'

test.each([
  ['auto_confirm', true],
  ['show_media', true],
  ['show_subscribe', true],
  ['show_delivery_order', false],
  ['simple_show', false],
])('after a change of %s the order list asks for its tabs anew: %s', (field, isAsked) => {
  setActivePinia(createPinia())
  const settings = useSettingStore()
  settings.setOrderTabs([{ value: 'created', title: '待确认' }])
  /** Stands for an order list that hears the event: returns how many old tabs the store still has. */
  const heard = vi.fn(() => settings.orderTabs.length)
  eventBus.$on('refreshOrderTabs', heard)
  useBaseSetting().tellSaved({ type: 'setting', field, val: 1 })
  eventBus.$off('refreshOrderTabs', heard)
  expect(heard.mock.results.map(({ value }) => value)).toEqual(isAsked ? [0] : [])
  expect(settings.orderTabs).toHaveLength(isAsked ? 0 : 1)
})
