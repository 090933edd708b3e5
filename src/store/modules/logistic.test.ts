/*
 * Checks that `getLogisticShops` turns a missing, empty-text or empty-record `logistic` into an
 * empty array.
 */
import { createPinia, setActivePinia } from 'pinia'
import { expect, test, vi } from 'vitest'
import { $api } from '@/api'
import { useLogisticStore } from './logistic'

test.each([undefined, '', {}])('a shop without providers may come with %j for them', async (logistic) => {
  setActivePinia(createPinia())
  // The cast lets the mock return replies that contradict the declared types.
  vi.spyOn($api, 'call').mockResolvedValue({ data: [{ name: '文三路店', logistic }] } as never)
  expect(await useLogisticStore().getLogisticShops()).toEqual([{ name: '文三路店', logistic: [] }])
})
