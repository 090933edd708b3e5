/*
 * Checks that a deletion starts from the list the service holds at that moment, by means of a fake
 * service that keeps its remarks in a local array.
 */
import { createPinia, setActivePinia } from 'pinia'
import { expect, test, vi } from 'vitest'
import { $api } from '@/api'
import { useRemarkStore } from './remark'

test('deleting remarks leaves the others as they are by then', async () => {
  setActivePinia(createPinia())
  let stored = ['平放', '新的', '轻放', '平放']
  vi.spyOn($api, 'call').mockImplementation(async (url: string, fields?: object) => {
    if (url === '/delivery/saveRemark/') stored = (fields as { remarks: string }).remarks.split(',')
    return { errno: 1, data: stored }
  })
  // A colleague has deleted one of them already.
  await useRemarkStore().deleteRemarks(['平放', '到店报尾号'])
  // Each name given takes out one copy, the first, so the second 平放 stays; 到店报尾号 isn't in the list
  // and is skipped.
  expect(stored).toEqual(['新的', '轻放', '平放'])
})
