import { createPinia, setActivePinia } from 'pinia'
import { expect, test, vi } from 'vitest'
import { $api } from '@/api'
import { API_ELEME } from '@/config/settings'
import { useCancelRequest } from './useCancelRequest'

test.each([
  ['7', '12', ''],
  ['e7', '13', API_ELEME],
  ['7', 'e14', API_ELEME],
])('request %s of order %s is agreed to after a look at the order', async (id, order_id, root) => {
  setActivePinia(createPinia())
  const call = vi
    .spyOn($api, 'call')
    .mockReset()
    .mockResolvedValue({ data: { id: order_id } })
  const close = vi.fn()
  const item = { id, order_id, source_cancel_id: 'r7', ctime: '', title: '' }
  await useCancelRequest(close).agreeCancel({ status: 3, item })
  expect(call.mock.calls.map(([url, fields]) => [url, fields])).toEqual([
    [root ? `${root}/order/order/` : '/order/detail/', { id: order_id.replace('e', '') }],
    [`${root}/cancel/submit/`, { id, status: 3, refund_id: 'r7' }],
  ])
  expect(close).toHaveBeenCalledOnce()
})
