/*
 * Drives the board through the real store and request code, down to the API calls, which stay open
 * until a test answers or fails them. This lets a test choose the order of replies, such as one
 * for a former shop arriving after the shop has changed. Each test opens the board in an effect
 * scope of its own, answers the latest request of a kind, and then looks at the lists, the
 * counters or the next request.
 */
import { createPinia, setActivePinia } from 'pinia'
import { effectScope } from 'vue'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { $api } from '@/api'
import type { MakerOrder } from '@/types/make'
import { service } from '@/utils/service'
import { toast } from '@/utils/toast'
import { useBoard } from './useBoard'

/**
 * A request that has been sent but not answered. Both ways of ending it return a promise that
 * resolves once the board has dealt with the reply.
 */
type Call = {
  path: string
  sent: Record<string, unknown>
  answer(data?: object): Promise<void>
  fail(): Promise<void>
}
let calls: Call[]
/**
 * A timer fires only after the promise callbacks that are already queued, and those they queue in
 * turn, so the follow-up requests have been sent by then.
 */
const settle = () => new Promise<void>((resolve) => setTimeout(resolve))

// Requests made through `call` get an empty reply at once and aren't recorded; those through
// `callSign` are left to the tests.
vi.spyOn($api, 'call').mockResolvedValue({ data: {} })
// The recorded path is the two segments before the last one, which is empty if the url ends in a
// slash. The base only serves to parse relative urls.
vi.spyOn($api, 'callSign').mockImplementation(
  (url, sent) =>
    new Promise((resolve, reject) =>
      calls.push({
        path: new URL(url, 'http://make').pathname.split('/').slice(-3, -1).join('/'),
        sent: sent as Call['sent'],
        answer: (data) => (resolve({ data } as never), settle()),
        fail: () => (reject({ message: '服务繁忙' }), settle()),
      }),
    ),
)
/** The latest request whose path ends like this. */
const latest = (path: string) => calls.findLast((call) => call.path.endsWith(path))!

/**
 * The material is in a JSON string within each item, so it has to be parsed before it can be
 * shown. An order without items gives an empty text.
 */
const order = (order_id: number, ...materials: string[]) =>
  ({
    order_id,
    channel_tag: 'mt',
    goods_item: materials.map((material) => ({ goods_extra: JSON.stringify({ material }) })),
  }) as unknown as MakerOrder
const page = (...data: MakerOrder[]) => ({ data, is_last: true })

let scope: ReturnType<typeof effectScope>
/**
 * Outside a component, the scope is what lets `afterEach` stop the board's watchers, so that one
 * test's board doesn't react during the next.
 */
const open = () => (scope = effectScope()).run(useBoard)!

beforeEach(() => {
  calls = []
  setActivePinia(createPinia())
  service.setAccountInfo({ id: '2001' })
  // With a token the first request is for the orders. The sign-in test overwrites this before it
  // opens the board.
  service.setMakeConfig({ isOpen: true, access_token: 'maker' })
  service.setMakeOrderFilterConfig({})
})
afterEach(() => scope.stop())

test('without a sign-in it signs in first, and tries again when that has failed', async () => {
  service.setMakeConfig({ isOpen: true })
  const { lists } = open()
  await latest('login').fail()
  expect([toast.value?.text, lists.wait.isFailed]).toEqual(['服务繁忙', true])

  void lists.wait.reload()
  expect(latest('login').sent).toEqual({ account_id: 2001 })
  await latest('login').answer({ access_token: 'maker', role_type: '1' })
  // The first two calls are the failed sign-in and the repeated one. The orders are asked for
  // although the settings haven't been answered.
  expect(calls.map(({ path }) => path).slice(2)).toEqual(['manager/get_setting', 'maker/order_list'])
  await latest('order_list').answer(page(order(7, '玫瑰', '百合'), order(8)))
  expect(lists.wait.rows.map(({ material_text }) => material_text)).toEqual(['玫瑰,百合', ''])
})

test('nothing of a former shop appears under the name of another, in no tab and no counter', async () => {
  const { lists, tabs, status, selectShop } = open()
  const counts = () => tabs.value.map(({ count }) => count)
  await latest('order_list').answer(page(order(1)))
  await latest('order_status_count').answer({ wait_num: 3, making_num: '0', complete_num: 0 })
  // A zero shows as "--", be it a number or a string.
  expect(counts()).toEqual([3, '--', '--'])

  status.value = 'making'
  await settle()
  await latest('order_list').answer(page())
  void lists.making.renew()
  // The count was asked for when the first page of this tab arrived, the list by `renew`. Both are
  // still open when the shop changes.
  const [old, oldCount] = [latest('order_list'), latest('order_status_count')]
  selectShop({ id: '12', title: '二店' })
  // Cleared counters are undefined rather than "--", which would claim that the new shop has no
  // orders.
  expect([lists.wait.rows, counts()]).toEqual([[], [undefined, undefined, undefined]])
  await oldCount.answer({ wait_num: 9 })
  await old.answer(page(order(2)))
  expect([lists.making.rows, counts()[0]]).toEqual([[], undefined])

  // The late replies have changed nothing, and the newest request is the one for shop 12. When it
  // fails, the list stays empty instead of falling back to the old rows.
  expect(latest('order_list').sent).toMatchObject({ shop_id: 12, status: 'making', page: 1 })
  await latest('order_list').fail()
  expect([lists.making.rows, lists.making.isFailed]).toEqual([[], true])
})

// Paging by number skips an order if an earlier one leaves between two requests: order 11 moves
// from page 2 to page 1, which has already been read.
test('an order that moves up a page while others are begun is not passed over', async () => {
  const { lists } = open()
  const pageFrom = (first: number) => ({
    data: Array.from({ length: 10 }, (_, at) => order(first + at)),
    is_last: false,
  })
  await latest('order_list').answer(pageFrom(1))
  void lists.wait.next()
  // Order 1 has left the list, so order 11 now stands on the first page.
  await latest('order_list').answer(pageFrom(12))
  // A third request follows the two pages. Its reply starts with order 2 instead of 1, whereupon
  // pages 1 and 2 are both asked for again.
  await latest('order_list').answer(pageFrom(2))
  const renewed = calls.filter(({ path }) => path.endsWith('order_list')).slice(-2)
  expect(renewed.map(({ sent }) => sent.page)).toEqual([1, 2])
  // The pages now start with 2 and 12, so together they hold orders 2 to 21 without a gap, order
  // 11 included.
  for (const [at, call] of renewed.entries()) await call.answer(pageFrom(2 + 10 * at))
  expect(lists.wait.rows.map(({ id }) => Number(id))).toEqual(Array.from({ length: 20 }, (_, at) => at + 2))
})

test('each tab keeps its own order on the phone, and an unreadable record is none', async () => {
  // A `sort` that isn't an object is dropped for the default of 1 in each tab, while the stored
  // source still applies. The city isn't a filter of the board and has to survive storing.
  service.setMakeOrderFilterConfig({ sort: '3' as never, source: 'mt', city: '310100' })
  const { filters, selectFilter } = open()
  expect(latest('order_list').sent).toMatchObject({ order: 1, source: 'mt' })
  // The filter panel writes the sort order itself; `selectFilter` then only stores it and asks
  // anew.
  filters.sort.wait = 17
  selectFilter('sort', 17)
  expect(latest('order_list').sent).toMatchObject({ order: 17, source: 'mt' })
  selectFilter('source', '')
  expect(latest('order_list').sent).toMatchObject({ order: 17, source: '' })
  expect(service.getMakeOrderFilterConfig()).toMatchObject({
    sort: { wait: 17, making: '1', complete: '1' },
    source: '',
    city: '310100',
  })
})
