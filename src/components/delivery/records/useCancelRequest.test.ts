/*
 * Gives both answers to a customer's cancel request and compares the exact requests sent. Each
 * case runs with the "e" prefix on neither id, on the request's id only, or on the order's id
 * only, because either one decides the back end.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, describe, expect, test, vi } from 'vitest'
import { $api } from '@/api'
import { ordersAsked } from '@/components/order/changeOrder'
import { API_ELEME } from '@/config/settings'
import { popups } from '@/utils/popup'
import { useCancelRequest } from './useCancelRequest'

const call = vi.spyOn($api, 'call')
const close = vi.fn()

beforeEach(() => {
  document.body.innerHTML = '<div id="app"></div>'
  setActivePinia(createPinia())
  close.mockReset()
  for (const isEleme of [true, false]) ordersAsked(isEleme)()
})

describe.each([
  ['7', '12', ''],
  ['e7', '13', API_ELEME],
  ['7', 'e14', API_ELEME],
])('request %s of order %s', (id, order_id, root) => {
  const item = { id, order_id, source_cancel_id: 'r7', ctime: '', title: '' }
  // The back end gets the bare number: "e14" is sent as "14".
  const order = order_id.replace('e', '')
  beforeEach(() => void call.mockReset().mockResolvedValue({ data: { id: order_id } }))

  test('is agreed to after a look at the order', async () => {
    await useCancelRequest(close).agreeCancel({ status: 3, item })
    // The whole list is compared, so the order counts too: the order is looked up first, and the
    // agreement is submitted after it.
    expect(call.mock.calls.map(([url, fields]) => [url, fields])).toEqual([
      [root ? `${root}/order/order/` : '/order/detail/', { id: order }],
      [`${root}/cancel/submit/`, { id, status: 3, refund_id: 'r7' }],
    ])
    expect(close).toHaveBeenCalledOnce()
  })

  test('is refused on the same back end', async () => {
    // The promise is awaited only at the end, since it stays open until the popup is answered. The
    // popup is read on the next line, so it has to open without waiting for anything.
    const refused = useCancelRequest(close).agreeRefuse({ item, flag: 'cancel' })
    const { events, options } = popups.at(-1)!.options
    events!.checked!({ name: '已制作', value: 4 } as never)
    options!.buttons!.at(-1)!.cb!()
    await refused
    const refusal = { id: order, status: 2, type: 4, content: '已制作' }
    expect(call.mock.calls).toEqual([[`${root}/cancel/submit/`, refusal]])
    expect(close).toHaveBeenCalledOnce()
  })
})
