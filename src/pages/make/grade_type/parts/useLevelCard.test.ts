/*
 * Runs the state of a level's card against a real store and real popups, with the staff list and
 * the service replies made up here. The tests confirm a popup by calling its `confirm` handler,
 * then look at the form or at what was sent. They cover linking staff that only turn up on
 * reloading, and saving over a colleague's changes.
 */
import { createPinia, setActivePinia } from 'pinia'
import { ref } from 'vue'
import { expect, test, vi } from 'vitest'
import type { Load } from '@/composables/useLoad'
import { useMakeStore } from '@/store/modules/make'
import type { MakerLevel, MakerStaff } from '@/types/make'
import { popups } from '@/utils/popup'
import { toast } from '@/utils/toast'
import { useLevelCard } from './useLevelCard'

// Automocked, `useRouter` returns undefined here. That is enough as long as no test gets to the
// push to the account list.
vi.mock('vue-router')

test('who links staff that were added meanwhile can save them', async () => {
  setActivePinia(createPinia())
  document.body.innerHTML = '<div id="page-popup"></div>'
  // An empty list, unlike missing data, makes `canLink` true even though the card isn't being
  // edited.
  const staff: Load<MakerStaff[]> = {
    data: [],
    isFailed: false,
    isLate: false,
    // `linkStaff` loads again when the list is empty. As this fills it, the picker opens instead
    // of the offer to add staff.
    async load() {
      staff.data = [{ account_id: 7, account_name: 'a', real_name: 'b' }]
    },
  }
  const level = { id: 3, name: '学徒', order_number: 0, amount: 0 }
  const isEditing = ref(false)
  const { form, canLink, linkStaff } = useLevelCard({ level, isEditing, staff }, () => {})
  expect(canLink.value).toBe(true)

  const linked = linkStaff()
  // The picker opens only after the reload has been awaited, so the popup isn't there yet when
  // `linkStaff` returns its promise.
  await vi.waitFor(() => expect(popups).toHaveLength(1))
  popups[0]!.options.events!.confirm!([7] as never)
  await linked
  expect([form.members, isEditing.value]).toEqual([[7], true])
})

test('a level is saved with what a colleague has changed meanwhile, unless it was changed here too', async () => {
  setActivePinia(createPinia())
  const level = { id: 3, name: '学徒', order_number: 2, amount: 5000, account_list: [{ account_id: 7 }] }
  // What the service holds at the time of saving. `update` reads it afresh, so reassigning it
  // plays the colleague.
  let now: MakerLevel[] = [level]
  const update = vi.fn(async (_level: object) => [])
  Object.assign(useMakeStore(), { makeGetLevelList: async () => ({ data: now }), makeUpdateLevel: update })
  // The ids are strings here but a number in the level, so confirming "7" must not pass for a
  // change from 7.
  const staff = { data: [{ account_id: '7' }, { account_id: '8' }] } as Load<MakerStaff[]>
  const { form, linkStaff, save } = useLevelCard({ level, isEditing: ref(true), staff }, () => {})

  // Who only looks at the staff hasn't changed them.
  const linked = linkStaff()
  await vi.waitFor(() => expect(popups).toHaveLength(1))
  popups[0]!.options.events!.confirm!(['7'] as never)
  await linked
  form.order_number = '3'
  // Every field differs from what the card was opened with. Only the order number was also changed
  // here, so 3 wins over 9 and the rest comes from this record.
  now = [{ ...level, name: '助手', order_number: 9, amount: 6000, account_list: [{ account_id: 8 }] }]
  await save()
  const saved = { level_id: 3, name: '助手', order_number: 3, amount: 6000, account_ids: '8' }
  expect(update).toHaveBeenCalledWith(saved)

  // With the level gone, `update` throws before anything is sent, so the count of calls stays at
  // 1.
  now = []
  await save()
  expect([update.mock.calls.length, toast.value?.text]).toEqual([1, '等级不存在'])
})
