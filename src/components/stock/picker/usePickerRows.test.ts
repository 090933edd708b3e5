import { createPinia } from 'pinia'
import { createApp, shallowRef, type ShallowRef } from 'vue'
import { expect, test, vi } from 'vitest'
import { $api } from '@/api'
import type { CostCardGoods } from '@/types/stock'
import { usePickerRows } from './usePickerRows'

vi.spyOn($api, 'call').mockResolvedValue({ data: [] })

function open(related: ShallowRef<CostCardGoods[]>) {
  let picker!: ReturnType<typeof usePickerRows>
  const setup = () => {
    picker = usePickerRows({ source: 'object', input: {}, related: () => related.value, clear() {} })
    return () => null
  }
  createApp({ setup }).use(createPinia()).mount(document.createElement('div'))
  return picker
}

test('an item that is taken off, as in a search, is no longer listed under "已关联的"', async () => {
  const related = shallowRef([{ id: 1 }, { id: 2 }] as CostCardGoods[])
  const { byCategory, renew } = open(related)
  const listed = () => byCategory.rows.value.map(({ id }) => id)
  await vi.waitFor(() => expect(listed()).toEqual([1, 2]))

  related.value = related.value.slice(1)
  expect(listed()).toEqual([2])
  // The list is read again on the way back from the page on which the last one is taken off.
  const renewed = renew()
  related.value = []
  await renewed
  expect([listed(), byCategory.isEmpty.value]).toEqual([[], true])
})
