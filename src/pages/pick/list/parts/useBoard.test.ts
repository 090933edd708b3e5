/*
 * Runs the board without a component, in an effect scope of its own, on fake timers and with
 * `DAL.call` answered from `replies` by path. A test changes `replies`, switches the tab or calls
 * an action, and lets `settle` run the promises before it looks at the lists. Claiming and
 * starting go to the same path, so `sent` gathers both.
 */
import { createPinia, setActivePinia } from 'pinia'
import { effectScope } from 'vue'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { DAL } from '@/api/DAL'
import { API_PICK } from '@/config/settings'
import { service } from '@/utils/service'
import { toast } from '@/utils/toast'
import { useBoard } from './useBoard'

const counters = { will_get_num: { num: 2 }, will_pick_num: { num: '0' }, picking_num: { num: 1 } }
let replies: Record<string, unknown>
const call = vi.spyOn(DAL, 'call')
const sent = () =>
  call.mock.calls.filter(([url]) => url!.endsWith('/index/getSubmit/')).map(([, fields]) => fields)
/**
 * Moves the clock by nothing, but runs the timers that are due and the promises that wait; a later
 * timer stays pending.
 */
const settle = () => vi.advanceTimersByTimeAsync(0)

let scope: ReturnType<typeof effectScope>
async function open() {
  // The scope owns the board's watchers and computed values, so that `afterEach` can stop them.
  // Otherwise the board of one test would go on reacting during the next.
  scope = effectScope()
  const board = scope.run(useBoard)!
  await settle()
  return board
}

beforeEach(() => {
  // The list is read again a moment after a claim: by then, the test may be over.
  vi.useFakeTimers()
  setActivePinia(createPinia())
  // Set anew each time, because starting to pick overwrites the number.
  service.setPickInfo({ pick_sn: 'PK1' })
  replies = {
    '/index/getsummary/': { summary: counters, outTime: 300 },
    '/index/list/': { data: [{ saas_order_id: '11' }, { saas_order_id: '12' }] },
  }
  // The reset has to come first, since it also removes the implementation. It drops the recorded
  // calls and any one-time failure left over. A path that `replies` lacks is answered with
  // undefined data.
  call
    .mockReset()
    .mockImplementation(async (url = '') => ({ errno: 1, data: replies[url.replace(API_PICK, '')] }) as never)
})
afterEach(() => {
  scope.stop()
  vi.useRealTimers()
})

test('tabs follow the counters, and stay when a reply has none', async () => {
  const { tab, tabs, overtime } = await open()
  const shown = () => tabs.value.map(({ title, count }) => `${title} ${count}`)
  // `done_num` has no counter, so its tab is left out, and the '0' that comes as text shows as
  // '--'.
  expect(shown()).toEqual(['待领取 2', '待拣货 --', '拣货中 1'])
  replies['/index/getsummary/'] = {}
  // Switching the tab loads the counters again. The reply has no summary, so the earlier one is
  // kept, along with its limit of 300 seconds.
  tab.value = 'picking_num'
  await settle()
  expect([shown().length, overtime.value]).toEqual([3, 300])

  // Now only one tab has a counter. The tab chosen next isn't among those shown, so the board
  // moves on to the first that is.
  replies['/index/getsummary/'] = { summary: { will_pick_num: { num: 1 } } }
  tab.value = 'will_get_num'
  await settle()
  expect(tab.value).toBe('will_pick_num')
})

test('without counters the tabs have their names at least', async () => {
  replies['/index/getsummary/'] = undefined
  const { tabs } = await open()
  expect(tabs.value.map(({ title }) => title)).toEqual(['待领取', '待拣货', '拣货中', '已完成'])
})

test('a claimed order leaves the list; one that a colleague has claimed says so and is read again', async () => {
  const { lists, claim } = await open()
  const { rows } = lists.will_get_num
  const [first] = rows.value
  await claim(first!)
  // A finger may tap a second time, while the card is still visible.
  await claim(first!)
  // The second call finds the id equal to the last one claimed and no longer in the list, so it
  // returns before sending.
  expect(sent()).toEqual([{ order_str: '11', pick_status: '1' }])
  expect(rows.value.map(({ id }) => id)).toEqual(['12'])

  replies['/index/list/'] = { data: [] }
  // The failure is used up by the very next call, which is the claim. The list that is read after
  // it is answered from `replies` again, now empty.
  call.mockRejectedValueOnce({ message: '订单已被领取' })
  await claim(rows.value[0]!)
  await settle()
  expect([toast.value?.text, rows.value]).toEqual(['订单已被领取', []])
})

test('picking begins under the number that the service gives; without one the former holds', async () => {
  const { tab, lists, startAll, startOne } = await open()
  tab.value = 'will_pick_num'
  await settle()
  const waiting = () => lists.will_pick_num.rows.value.map(({ id }) => id)
  // `replies` has no entry for the submission yet, so no new number arrives and PK1 stays. Only
  // order 11 leaves the list.
  await startOne({ saas_order_id: '11', sn: 1, ctime: 0 })
  expect(waiting()).toEqual(['12'])
  expect([tab.value, service.getPickInfo().pick_sn]).toEqual(['picking_num', 'PK1'])
  replies['/index/getSubmit/'] = { pickSn: 'PK2' }
  // An empty id stands for all orders, in the request as well as in taking them off the list, so
  // 12 goes too.
  await startAll()
  expect(waiting()).toEqual([])
  expect(service.getPickInfo().pick_sn).toBe('PK2')
  expect(sent()).toMatchObject([{ order_str: '11' }, { order_str: '' }])
})

test('all orders that would begin together are there to be counted', async () => {
  const { tab, lists } = await open()
  // Ten orders fill a page, so a further one is asked for; three don't, so the second page is the
  // last: 10 + 3 = 13. The ids are all alike, which shows that this list doesn't merge rows by id.
  const reply = (length: number) => ({ data: Array.from({ length }, () => ({ saas_order_id: '1' })) })
  call.mockImplementation(async (url = '', fields) => {
    const { page } = fields as { page?: number }
    return { errno: 1, data: url.endsWith('/index/list/') ? reply(page === 2 ? 3 : 10) : {} } as never
  })
  tab.value = 'will_pick_num'
  await settle()
  expect(lists.will_pick_num.rows.value).toHaveLength(13)
})

test('an order without an id claims and begins nothing, as that would mean all orders', async () => {
  const { claim, startOne } = await open()
  const order = { saas_order_id: '', sn: 1, ctime: 0 }
  await claim(order)
  await startOne(order)
  expect(sent()).toEqual([])
})
