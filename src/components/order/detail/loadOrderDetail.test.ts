/*
 * Checks which back end, id and query a request gets for an order id or a ticket barcode, and that
 * a reply without an id is rejected. The API call is replaced, so nothing is sent.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { $api } from '@/api'
import { API_ELEME } from '@/config/settings'
import { loadOrderDetail } from './loadOrderDetail'

const call = vi.spyOn($api, 'call')
// `void` keeps the hook from returning the mock, which Vitest would take for a cleanup function
// and call.
beforeEach(() => void call.mockReset().mockResolvedValue({ data: { id: 'e7' } }))

test.each([
  [{ orderId: 7 }, '/order/detail/', { id: '7' }],
  [{ orderId: 'e7' }, `${API_ELEME}/order/order/`, { id: '7' }],
  [{ barcode: '1207' }, '/order/detail/', { id: '', barcode: '1207' }],
  [{ barcode: '0407' }, `${API_ELEME}/order/order/`, { id: '', barcode: '0407' }],
  [{ barcode: '00207' }, `${API_ELEME}/order/order/`, { id: '', barcode: '00207' }],
  [{ barcode: '00007' }, '/order/detail/', { id: '', barcode: '00007' }],
])('an order is asked for where it lives: %o', async (address, url, query) => {
  await loadOrderDetail(address)
  // `toEqual` ignores keys that are undefined, so the absent barcode needn't be listed for ids.
  expect(call.mock.calls).toEqual([[url, query, 'get']])
})

test('a reply without an order fails', async () => {
  call.mockResolvedValue({ data: {} })
  await expect(loadOrderDetail({ orderId: '7' })).rejects.toMatchObject({ message: '订单不存在' })
})
