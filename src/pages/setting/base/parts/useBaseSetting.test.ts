/*
 * Checks two effects of the basic settings on fresh Pinia stores: which changes empty the stored
 * tabs and send the order list for new ones, and how a printing choice is found out after its save
 * got no answer. The mocked sheet saves the value 1 at once, so `choose` gives back what the save
 * gives.
 */
import { createPinia, setActivePinia } from 'pinia'
import { expect, test, vi } from 'vitest'
import { $api } from '@/api'
import { useSettingStore } from '@/store/modules/setting'
import { eventBus } from '@/utils/eventBus'
import { orderRows, type ChoiceRow } from './rows'
import { useBaseSetting } from './useBaseSetting'

/** The user picks the first choice of the sheet. */
vi.mock('@/composables/pickers', () => ({
  openSelector: ({ save }: { save: (choice: object) => Promise<boolean> }) => save({ value: 1 }),
}))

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
  // The listener runs during the emit, so a result of 0 shows that the tabs were emptied before
  // the event went out. An empty list means that there was no event.
  expect(heard.mock.results.map(({ value }) => value)).toEqual(isAsked ? [0] : [])
  expect(settings.orderTabs).toHaveLength(isAsked ? 0 : 1)
})

test('a choice for printing whose answer got lost shows once the line is back', async () => {
  setActivePinia(createPinia())
  const call = vi.spyOn($api, 'call').mockRejectedValue({ message: '网络开小差' })
  const row = orderRows.find(({ field }) => field === 'order_print_confirm') as ChoiceRow
  const { choose, valueOf } = useBaseSetting()
  expect(await choose(row)).toBe(false)
  call.mockResolvedValue({ errno: 1, data: { printer: { order_print_confirm: 1 } } })
  // The lost save has left a query waiting; the event of the returning line makes it ask again.
  window.dispatchEvent(new Event('online'))
  await vi.waitFor(() => expect(valueOf(row.field)).toBe(1))
})
