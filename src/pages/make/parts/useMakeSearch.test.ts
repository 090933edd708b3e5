/*
 * Types a search text, lets the watchers run, and checks which kinds of number it could be and
 * what is asked for. Replies are held back where a test needs the text to change while a request
 * is open. What arrives for the former text must neither be shown nor lead to more requests, and
 * the loading state has to end all the same.
 */
import { createPinia, setActivePinia } from 'pinia'
import { effectScope, nextTick } from 'vue'
import { expect, onTestFinished, test, vi } from 'vitest'
import { $api } from '@/api'
import { service } from '@/utils/service'
import { isLoading } from '@/utils/toast'
import { useMakeSearch } from './useMakeSearch'

const ask = vi.spyOn($api, 'callSign')

function open() {
  // The token lets the search be sent without signing in first.
  service.setMakeConfig({ access_token: 'maker' })
  setActivePinia(createPinia())
  const scope = effectScope()
  // Stops the search's watchers even if the test fails.
  onTestFinished(() => scope.stop())
  return scope.run(useMakeSearch)!
}

// Up to six digits may be either number, and the first kind is chosen; a seventh rules out the
// serial number. A leading dash leaves only the serial number, and text with other characters is
// sent without a filter.
test.each([
  ['123456', ['流水号', '订单编号'], 'order_sn'],
  ['1234567', ['订单编号'], 'order_source_id'],
  ['-12', ['流水号'], 'order_sn'],
  ['12束玫瑰', [], undefined],
])('%s can be %j', async (text, names, filter) => {
  ask.mockResolvedValue({ data: { data: [] } })
  const { keyword, kinds, search, orders } = open()
  keyword.value = text
  await nextTick()
  expect(kinds.value.map(({ name }) => name)).toEqual(names)
  search()
  expect(ask.mock.lastCall![1]).toEqual({ page: 1, page_size: 10, keyword: text, filter })
  await vi.waitFor(() => expect(orders.isEmpty).toBe(true))
})

test('orders that come for a text that was changed meanwhile are not shown', async () => {
  let answer!: () => void
  ask.mockReturnValue(
    new Promise((resolve) => {
      // The promise runs its function at once, so `answer` is set before the search is opened.
      answer = () => resolve({ data: { data: [{ order_id: 1, channel_tag: 'mt' }] } } as never)
    }),
  )
  const { keyword, orders, search, select, filter } = open()
  keyword.value = '123'
  await nextTick()
  select('order_source_id')
  keyword.value = '12'
  await nextTick()
  answer()
  await new Promise((resolve) => setTimeout(resolve))
  // The order has arrived, but for "123" while the field says "12".
  expect([orders.rows, isLoading.value]).toEqual([[], false])
  search()
  // The kind chosen for "123" isn't kept for "12", which starts again with the first one.
  expect(filter.value).toBe('order_sn')
})

test('orders that moved up a page are not read again for a text that was changed meanwhile', async () => {
  const page = (first: number) =>
    ({ data: { data: Array.from({ length: 10 }, (_, at) => ({ order_id: first + at })) } }) as never
  const settle = () => new Promise((resolve) => setTimeout(resolve))
  let answer!: (reply: never) => void
  // The reset also forgets the calls of earlier tests, which the count at the end relies on. The
  // second page starts with 12 instead of 11, so a third request follows, and that one is held
  // back.
  ask.mockReset().mockResolvedValueOnce(page(1)).mockResolvedValueOnce(page(12))
  ask.mockReturnValueOnce(new Promise((resolve) => (answer = resolve)))
  const { keyword, orders, search } = open()
  keyword.value = '玫瑰'
  await nextTick()
  search()
  await settle()
  void orders.next()
  await settle()
  keyword.value = '玫'
  await nextTick()
  // Starting with order 2, this reply shows that the orders have moved up, which would normally
  // cause both pages to be read again. As the text has changed, it stays at three requests.
  answer(page(2))
  await settle()
  expect([ask.mock.calls.length, isLoading.value]).toEqual([3, false])
})
