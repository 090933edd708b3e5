/*
 * Runs the list of found orders inside a mounted page and checks the order of its rows and which
 * orders are read again, and when. `answers` feeds the list requests, `statuses` and `more` shape
 * each record, `line` holds back readings of single orders and `read` logs them. The tests act as
 * the page would: they load pages, report the rows in view with `look`, report drawn rows with
 * `shown`, and send news over the event bus. Each test sets `answers` before it loads.
 */
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createApp, h, KeepAlive, nextTick, ref, type App } from 'vue'
import { changeOrder, goOnWith } from '@/components/order/changeOrder'
import { useSettingStore } from '@/store/modules/setting'
import { eventBus } from '@/utils/eventBus'
import { toast } from '@/utils/toast'
import { useFoundOrders } from './useFoundOrders'

/** The answers of each path, page by page. "9 e7": ids of orders, also used as times; "!...": a failure. */
let answers: Record<string, string[]>
let statuses: Record<string, string>
/** What else the service tells of each order. */
let more: object
/** Readings of single orders wait for this. Each is noted in `read`. */
let line: Promise<unknown>
let read: string[]
/**
 * Both "85" and "e85" get the time 85. `more` is spread last, so it can also replace the fields
 * above it.
 */
const record = (id: string) => ({
  id,
  ctime: Number(id.replace('e', '')),
  status: statuses[id] ?? 'created',
  remind: '',
  ...more,
})

vi.mock('@/api', async (load) => ({
  ...(await load<object>()),
  $api: {
    call: async (url: string, { page = 1, id = '' }: { page?: number; id?: string }) => {
      if (url.includes('/order/detail/')) {
        read.push(id)
        // Waits for the promise that `line` holds at this moment; one assigned later delays later
        // readings only. The record is built after the wait, so it has the status at the time of
        // the answer.
        await line
        // An order's own page gets more than a list.
        return { data: { ...record(id), remind: [], shop_name: '文三路店' } }
      }
      const answer = answers[url]![page - 1] ?? ''
      if (answer.startsWith('!')) throw { errno: 0, message: answer.slice(1) }
      // Splitting an empty answer gives one empty text, which would otherwise become an order
      // without an id.
      return { data: answer.split(' ').filter(Boolean).map(record) }
    },
  },
}))

let app: App
/**
 * Turning this off deactivates the page but keeps its state, as `KeepAlive` holds it; turning it
 * on activates the same page again.
 */
const isHere = ref(true)
let orders: ReturnType<typeof useFoundOrders>
const ids = () => orders.rows.map(({ id }) => id).join(' ')
/**
 * Ten orders fill a page, so the list doesn't count as ended: `ten(90)` gives 90 down to 81.
 */
const ten = (from: number) => Array.from({ length: 10 }, (_, at) => from - at).join(' ')

function open(isEleme: 0 | 1) {
  useSettingStore().setSetting({ is_eleme: isEleme, simple_show: 0 })
  const page = {
    setup() {
      orders = useFoundOrders({ main: '/main', eleme: '/eleme' }, () => ({ sort: 1 }))
      return () => null
    },
  }
  app = createApp(() => h(KeepAlive, () => (isHere.value ? h(page) : undefined)))
  app.mount(document.createElement('div'))
}

beforeEach(() => {
  setActivePinia(createPinia())
  toast.value = undefined
  statuses = {}
  more = {}
  line = Promise.resolve()
  read = []
  isHere.value = true
})
afterEach(() => app.unmount())

test('orders of both back ends stand in one order; those that the user has passed are put in order', async () => {
  answers = { '/main': [ten(90), ten(80), '70'], '/eleme': ['e85 e20', '', ''] }
  open(1)
  await orders.reload()
  expect(ids()).toBe('90 89 88 87 86 85 e85 84 83 82 81 e20')
  await orders.next()
  // With 79 in view first, the 13 rows above it may be sorted when the next page comes: 80 moves
  // before e20, while 79 and the rows below it stay.
  orders.look('79', '78')
  await orders.next()
  expect(ids()).toBe('90 89 88 87 86 85 e85 84 83 82 81 80 e20 79 78 77 76 75 74 73 72 71 70')
  expect(orders.isEnded).toBe(true)
})

test('without the second back end the service’s own order stays', async () => {
  answers = { '/main': ['3 9 5'] }
  open(0)
  await orders.reload()
  expect([ids(), orders.isEnded]).toEqual(['3 9 5', true])
})

test('when one back end fails, nothing of that page is added', async () => {
  answers = { '/main': [ten(90), ten(80)], '/eleme': ['', '!饿了么服务繁忙'] }
  open(1)
  await orders.reload()
  await orders.next()
  expect([orders.rows.length, orders.isEnded, toast.value?.text]).toEqual([10, false, '饿了么服务繁忙'])
  // The failed page must be asked for again. Its ten orders from the main back end had arrived,
  // but were dropped along with the failure.
  answers['/eleme']![1] = ''
  await orders.next()
  expect(orders.rows).toHaveLength(20)
})

test('an order that was changed is read anew in its place, and takes the next change once it is on show', async () => {
  answers = { '/main': ['9 8 7'] }
  open(0)
  await orders.reload()
  const confirm = () => changeOrder('8', async () => void (statuses[8] = 'confirm'))
  expect(await confirm()).toBe(true)
  await vi.waitFor(() => expect(orders.rows[1]!.status).toBe('confirm'))
  expect(ids()).toBe('9 8 7')
  // The new record is in the list, but `shown` hasn't been called since, so the order can't be
  // changed again yet.
  expect(await confirm()).toBe(false)
  await vi.waitFor(async () => {
    orders.shown()
    expect(await confirm()).toBe(true)
  })
  goOnWith('8')
})

test('what a refused tap had to do with is read anew', async () => {
  answers = { '/main': ['6 5 4'] }
  open(0)
  await orders.reload()
  orders.look('6', '5')
  // Order 4 is cancelled as well, but the tap was about 5: its row must keep the old status.
  statuses = { 5: 'cancel', 4: 'cancel' }
  await expect(
    changeOrder('5', () => Promise.reject({ errno: 0, message: '订单已取消' })),
  ).rejects.toBeTruthy()
  await vi.waitFor(() =>
    expect(orders.rows.map(({ status }) => status)).toEqual(['created', 'cancel', 'created']),
  )
})

test('the orders in view follow their couriers: news during a reading lead to one more', async () => {
  answers = { '/main': ['6 5 4'] }
  open(0)
  await orders.reload()
  orders.look('6', '5')
  const shown = () => orders.rows.map(({ status }) => status).join(' ')
  eventBus.$emit('refreshOrder', 'created')
  let answer = (_reply?: unknown) => {}
  line = new Promise((resolve) => (answer = resolve))
  for (const status of ['delivery', 'pickup', 'delivering']) {
    eventBus.$emit('refreshOrder', status)
    await nextTick()
  }
  expect(read.join(' ')).toBe('6 5')
  // The held readings of 6 and 5 will already bring this status. Order 4 is out of view, so its
  // row stays as it was.
  statuses = { 6: 'delivering', 4: 'delivering' }
  answer()
  await vi.waitFor(() => expect(shown()).toBe('delivering created created'))
  await new Promise((resolve) => setTimeout(resolve, 50))
  // One reading for the first news and one for the two that came meanwhile.
  expect(read.join(' ')).toBe('6 5 6 5')

  const [first] = orders.rows
  line = Promise.reject({ errno: 0, message: '服务繁忙' })
  eventBus.$emit('refreshOrder', 'done')
  await new Promise((resolve) => setTimeout(resolve, 20))
  // Failed readings raise the log from four to six and show no message. An order counts as asked
  // for when its reading starts, so a failure isn't repeated in a loop.
  expect([read.length, toast.value]).toEqual([6, undefined])

  isHere.value = false
  await nextTick()
  line = Promise.resolve()
  statuses[5] = 'done'
  isHere.value = true
  await vi.waitFor(() => expect(shown()).toBe('delivering done created'))
  expect(orders.rows[0], 'an order without news keeps its card').toBe(first)

  // What was out of view at the time of the news is read once it comes into view.
  read = []
  // Order 5 was read on coming back, after the latest news; 4 was last asked for with the list,
  // before it.
  orders.look('5', '4')
  await vi.waitFor(() => expect(shown()).toBe('delivering done delivering'))
  expect(read).toEqual(['4'])

  // Without news, coming back is no reason to read what is out of view.
  isHere.value = false
  await nextTick()
  isHere.value = true
  await vi.waitFor(() => expect(read.join(' ')).toBe('4 5 4'))
  // Order 6 has been read since the latest news, so bringing it into view needs no request.
  orders.look('6', '6')
  await new Promise((resolve) => setTimeout(resolve, 20))
  expect(read.join(' ')).toBe('4 5 4')
})

test('what is new about an order shows, and what no longer holds is gone', async () => {
  answers = { '/main': ['3'] }
  more = { goods_total: 2, error: { tips: '车辆故障' } }
  open(0)
  await orders.reload()
  orders.look('3', '3')
  // From here on an order's own page lacks `goods_total`, so the list's value stays, whereas
  // `error` is present as undefined and replaces the old one.
  more = { user_remark: '不要放花生', error: undefined }
  eventBus.$emit('refreshOrder', 'edit')
  await vi.waitFor(() => expect(orders.rows[0]).toMatchObject({ goods_total: 2, ...more }))
})

test('behind another page nothing is read after news, and once on coming back', async () => {
  answers = { '/main': ['6 5 4'] }
  open(0)
  await orders.reload()
  orders.look('6', '5')
  isHere.value = false
  await nextTick()
  for (const status of ['delivery', 'pickup']) {
    statuses[5] = statuses[4] = status
    eventBus.$emit('refreshOrder', status)
    await new Promise((resolve) => setTimeout(resolve, 5))
  }
  expect(read).toEqual([])
  isHere.value = true
  await nextTick()
  // The return has already asked for both orders, so reporting them in view must not read them
  // twice.
  orders.look('6', '5')
  await vi.waitFor(() => expect(orders.rows[1]!.status).toBe('pickup'))
  await new Promise((resolve) => setTimeout(resolve, 20))
  expect(read).toEqual(['6', '5'])
  orders.look('5', '4')
  await vi.waitFor(() => expect(orders.rows[2]!.status).toBe('pickup'))
})

test('a slow reading of others’ news neither holds up nor undoes an own change', async () => {
  answers = { '/main': ['3'] }
  open(0)
  await orders.reload()
  orders.look('3', '3')
  let answer = (_reply?: unknown) => {}
  line = new Promise((resolve) => (answer = resolve))
  eventBus.$emit('refreshOrder', 'edit')
  await vi.waitFor(() => expect(read).toEqual(['3']))
  // The first reading keeps waiting for the former promise, so the one after the own change
  // overtakes it.
  line = Promise.resolve()
  await changeOrder('3', async () => void (statuses[3] = 'confirm'))
  await vi.waitFor(() => expect(orders.rows[0]!.status).toBe('confirm'))
  // Makes the late answer differ from the row: if it were taken, the row would fall back to
  // `created`.
  statuses[3] = 'created'
  answer()
  await new Promise((resolve) => setTimeout(resolve))
  expect(orders.rows[0]!.status).toBe('confirm')
  goOnWith('3')
})
