import { createPinia, setActivePinia } from 'pinia'
import { ref } from 'vue'
import { expect, test, vi } from 'vitest'
import type { Load } from '@/composables/useLoad'
import type { MakerStaff } from '@/types/make'
import { popups } from '@/utils/popup'
import { useLevelCard } from './useLevelCard'

vi.mock('vue-router')

test('who links staff that were added meanwhile can save them', async () => {
  setActivePinia(createPinia())
  document.body.innerHTML = '<div id="page-popup"></div>'
  const staff: Load<MakerStaff[]> = {
    data: [],
    isFailed: false,
    isLate: false,
    async load() {
      staff.data = [{ account_id: 7, account_name: 'a', real_name: 'b' }]
    },
  }
  const level = { id: 3, name: '学徒', order_number: 0, amount: 0 }
  const isEditing = ref(false)
  const { form, canLink, linkStaff } = useLevelCard({ level, isEditing, staff }, () => {})
  expect(canLink.value).toBe(true)

  const linked = linkStaff()
  await vi.waitFor(() => expect(popups).toHaveLength(1))
  popups[0]!.options.events!.confirm!([7] as never)
  await linked
  expect([form.members, isEditing.value]).toEqual([[7], true])
})
