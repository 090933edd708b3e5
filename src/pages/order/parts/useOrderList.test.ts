/*
 * Tests the order list against two back ends whose replies the tests send by hand. The mocked
 * `$api.call` puts each request into `waiting`, where it stays open until a test resolves or
 * rejects it, so replies can come late, in any order or not at all. `take` removes one request
 * from that queue, and `answer` serves a page from both back ends. Before each test a new store,
 * filter and list are made, but the queue is shared by the module, so a test that must see only
 * its own requests empties it first.
 */
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { nextTick, reactive } from 'vue'
import { useSettingStore } from '@/store/modules/setting'
import { wait } from '@/utils/timing'
import { isLoading, toast } from '@/utils/toast'
import { isChanging, orderChanged } from '@/components/order/changeOrder'
import type { OrderQuery } from '@/components/order/list/useOrderFilter'
import { useOrderList } from './useOrderList'

/**
 * A request together with the functions that settle its promise: the test decides when the reply
 * comes and whether it is a failure.
 */
interface Call {
  url: string
  query: Record<string, unknown>
  resolve: (reply: object) => void
  reject: (failure: object) => void
}

/** Requests that wait for an answer. */
let waiting: Call[] = []

// Vitest moves this call above the imports, so the factory must not read `waiting` itself. Only
// `call` does, and that runs once the module is set up.
vi.mock('@/api', () => ({
  $api: {
    call: (url: string, query: Call['query']) =>
      new Promise((resolve, reject) => waiting.push({ url, query, resolve, reject })),
  },
}))

/** Takes the oldest waiting request of this kind and page. */
async function take(kind: 'main' | 'eleme' | 'notify', page?: number) {
  // "notify" is tested first, so that the counters of both back ends count as this kind and are
  // never mistaken for order requests.
  const is = ({ url, query }: Call) =>
    (url.includes('/notify/') ? 'notify' : url.includes('/eleme/') ? 'eleme' : 'main') === kind &&
    (page === undefined || query.page === page)
  // Requests may be sent some promise steps later, so this waits for one. It also serves as a
  // check: the test fails if no such request comes.
  await vi.waitFor(() => expect(waiting.some(is)).toBe(true))
  return waiting.splice(waiting.findIndex(is), 1)[0]!
}

/**
 * A timer fires after the promise callbacks that are already queued, so a reply has passed through
 * the load before the next check. Under fake timers it wouldn't fire; those tests advance the time
 * by 0 instead.
 */
const settle = () => new Promise((resolve) => setTimeout(resolve))

/** Orders by id, the newest first: "9 8 7". */
const orders = (text: string, fields = {}) => ({
  data: text
    .split(' ')
    .filter(Boolean)
    .map((id) => ({ id, ctime: Number(id.replace('e', '')), ...fields })),
})
/**
 * A full page of 10: `tens(90)` holds 90 to 81, `tens(80, 'e')` holds e80 to e71. A full page
 * means that the list doesn't end there, while `orders('80 79')` ends it if the other back end
 * sends few as well.
 */
const tens = (from: number, prefix = '') =>
  orders(Array.from({ length: 10 }, (_, at) => `${prefix}${from - at}`).join(' '))
const offline = { message: '服务繁忙' }

let filters: OrderQuery
let list: ReturnType<typeof useOrderList>
const heard = () => toast.value?.text
const shown = () => list.current.value!.rows.map(({ id }) => id).join(' ')

/**
 * Answers the oldest open request of each back end for this page. A test that wants to hold back
 * earlier requests has to `take` them before.
 */
async function answer(main: object, eleme: object, page = 1) {
  ;(await take('main', page)).resolve(main)
  ;(await take('eleme', page)).resolve(eleme)
  await settle()
}

beforeEach(async () => {
  waiting = []
  // The toast belongs to its module, so the text of the former test would still be there.
  toast.value = undefined
  setActivePinia(createPinia())
  // With `is_eleme` set, each load asks both back ends; tests that need only one set it to 0.
  useSettingStore().setSetting({ is_eleme: 1, simple_show: 0 })
  filters = reactive({
    source: '',
    city: '',
    shop_id: '',
    dispatch: '',
    sort: { created: '1' },
  })
  list = useOrderList(filters)
  // Not awaited, as the requests of the first tab stay open until the test answers them.
  void list.initTabs([
    { value: 'created', title: '待确认' },
    { value: 'confirm', title: '待配送' },
  ])
  await nextTick()
})

test('the first page comes from both back ends in one order, under the mask when it takes long', async () => {
  // Nothing is answered until the mask is there: it opens only after a load has taken 200 ms.
  await vi.waitFor(() => expect(isLoading.value).toBe(true))
  const main = await take('main')
  expect(main.query).toMatchObject({ status: 'created', count: 10, page: 1, last_index: 0, order: '1' })
  ;(await take('eleme')).resolve(orders('e8 e3'))
  main.resolve(orders('9 5'))
  await settle()
  // The second back end answered first, yet the rows follow the times 9, 8, 5 and 3, which
  // `orders` takes from the ids.
  expect(shown()).toBe('9 e8 5 e3')
  // The last page holds 2 + 2 orders, fewer than 10, so no further page follows.
  expect(list.current.value).toMatchObject({ isEnded: true, isLoaded: true, missing: '' })
  expect(isLoading.value).toBe(false)
})

test('the filter by courier, which only one tab offers, hides no orders elsewhere', async () => {
  filters.dispatch = 2
  // Drops the requests that the list made during the set-up, so that `take` finds those of the new
  // tabs.
  waiting = []
  void list.initTabs([
    { value: 'delivery', title: '待接单' },
    { value: 'created', title: '待确认' },
  ])
  expect((await take('main')).query).toMatchObject({ status: 'delivery', dispatch_status: 2 })
  expect(list.current.value!.isFiltered).toBe(true)
  list.currentStatus.value = 'created'
  expect((await take('main')).query).toMatchObject({ status: 'created', dispatch_status: 0 })
  expect(list.current.value!.isFiltered).toBe(false)
})

test('further pages follow one at a time, and a page that failed is asked for again', async () => {
  await answer(tens(90), orders('e85'))
  void list.current.value!.next()
  // Has no effect, because the first call is still bringing a page: below, only one request for
  // page 2 is left to each back end.
  void list.current.value!.next()
  ;(await take('main', 2)).reject(offline)
  ;(await take('eleme', 2)).reject(offline)
  await settle()
  // Counting only requests with a page leaves out those for the counters, which have none.
  expect(waiting.filter(({ query }) => query.page)).toHaveLength(0)
  expect(list.current.value!.isEnded).toBe(false)
  // As both back ends failed, the depth is still 1, and so page 2 is asked for again. Its 2 orders
  // join the 11 of page 1.
  void list.current.value!.next()
  await answer(orders('80 79'), orders(''), 2)
  expect(list.current.value!.rows).toHaveLength(13)
  expect(list.current.value).toMatchObject({ isEnded: true, isLoaded: true, missing: '' })
})

describe('a late reply', () => {
  test('lands in the tab that it was asked for', async () => {
    // Both are taken out of the queue now; otherwise `answer` would serve them instead of those
    // for "confirm".
    const main = await take('main')
    const eleme = await take('eleme')
    list.currentStatus.value = 'confirm'
    await nextTick()
    await answer(orders('4'), orders(''))
    main.resolve(orders('9'))
    eleme.resolve(orders(''))
    await settle()
    expect(shown()).toBe('4')
    expect(list.tabs.value[0]!.rows).toHaveLength(1)
  })

  test('to a former filter is dropped, with its counters', async () => {
    const [main, eleme] = [await take('main'), await take('eleme')]
    const counters = [await take('notify'), await take('notify')]
    filters.source = 'eleme'
    // Starting over raises the number of the oldest valid request above those still on their way,
    // so their replies are ignored whenever they come.
    void list.restart()
    ;(await take('eleme')).resolve(orders('e3'))
    ;(await take('notify')).resolve({ data: { count: { created: 1 }, total: 1 } })
    await settle()
    main.resolve(orders('9'))
    eleme.resolve(orders('e9'))
    for (const late of counters) late.resolve({ data: { count: { created: 50 }, total: 50 } })
    await settle()
    expect(shown()).toBe('e3')
    expect(list.notifyOrder.value.created).toBe(1)
  })
})

describe('one back end down', () => {
  test('the other one shows, and the user hears what is missing', async () => {
    ;(await take('eleme')).reject(offline)
    ;(await take('main')).resolve(orders('9 5'))
    await settle()
    expect(shown()).toBe('9 5')
    // One answer is enough to show orders, but the tab counts as loaded only when every back end
    // asked has sent its pages.
    expect(list.current.value).toMatchObject({ missing: '饿了么订单', isLoaded: false })
    expect(heard()).toBe('服务繁忙\n饿了么订单暂时无法更新')
  })

  test('its orders on screen stay, and the next renewal is silent', async () => {
    await answer(orders('9 5'), orders('e7'))
    // The first failure is told. The second finds `isTold` set and stays silent, though `missing`
    // still names the orders.
    for (const text of ['服务繁忙\n饿了么订单暂时无法更新', undefined]) {
      toast.value = undefined
      list.orderChanged('created')
      ;(await take('eleme')).reject(offline)
      ;(await take('main')).resolve(orders('10 9'))
      await settle()
      // The page of the main back end is replaced, so 5 is gone, while e7 stays because its back
      // end sent nothing new.
      expect(shown()).toBe('10 9 e7')
      expect(heard()).toBe(text)
    }
  })

  test('the user who asks once more hears that it failed again', async () => {
    await answer(orders('9'), orders(''))
    // After the failed `renew` the user has been told, so another `renew` would be silent. `retry`
    // resets that first, and the same text appears twice.
    for (const ask of [() => list.current.value!.renew(), () => list.current.value!.retry()]) {
      toast.value = undefined
      void ask()
      ;(await take('main')).resolve(orders('9'))
      ;(await take('eleme')).reject(offline)
      await settle()
      expect(heard()).toBe('服务繁忙\n饿了么订单暂时无法更新')
    }
  })

  test('a further page that one of them owes comes when the user asks once more', async () => {
    await answer(tens(90), tens(80, 'e'))
    void list.current.value!.next()
    ;(await take('main', 2)).resolve(orders('50'))
    ;(await take('eleme', 2)).reject(offline)
    await settle()
    expect(list.current.value!.missing).toBe('饿了么订单')
    void list.current.value!.retry()
    // `retry` only renews the page in sight, which is page 1. Once the failed back end has
    // answered that, `catchUp` notices that its page 2 never came and asks for it.
    await answer(tens(90), tens(80, 'e'))
    await answer(orders('50'), orders('e40'), 2)
    expect(shown().endsWith(' 50 e40')).toBe(true)
    expect(list.current.value!.missing).toBe('')
  })

  test('a further page that one of them owes comes once it answers again, and not with each news before', async () => {
    await answer(tens(90), tens(80, 'e'))
    void list.current.value!.next()
    ;(await take('main', 2)).resolve(tens(70))
    ;(await take('eleme', 2)).reject(offline)
    await settle()
    list.orderChanged('created')
    ;(await take('main', 1)).resolve(tens(90))
    ;(await take('eleme', 1)).reject(offline)
    await settle()
    // The back end that failed hasn't answered the newest request, so `catchUp` leaves it alone:
    // its missing page 2 causes no requests while it is down.
    expect(waiting.some(({ query }) => query.page)).toBe(false)
    void list.current.value!.next()
    await answer(orders('50'), orders(''), 3)
    // Page 3 was the first sign of life. Now pages 1 and 2 are loaded together: page 1 of this
    // back end is older than the news, and its page 2 never came.
    await answer(tens(90), tens(80, 'e'))
    await answer(tens(70), orders('e60'), 2)
    expect(shown().endsWith(' 61 e60 50')).toBe(true)
    expect(list.current.value).toMatchObject({ isEnded: true, isLoaded: true, missing: '' })
  })

  test('the other one’s old orders are still brought up to date when they come on show', async () => {
    await answer(tens(90), orders(''))
    void list.current.value!.next()
    await answer(orders('80'), orders(''), 2)
    list.orderChanged('created')
    for (const page of [1, 2]) {
      ;(await take('main', page)).resolve(page === 1 ? tens(90) : orders('79'))
      ;(await take('eleme', page)).reject(offline)
      await settle()
      // The first look brings page 2 into sight, which is older than the news, so it is requested
      // for the sake of the back end that works. The second look finds both pages renewed and asks
      // for nothing.
      list.current.value!.look('81', shown().split(' ').at(-1)!)
    }
    expect(shown()).toMatch(/ 81 79$/)
    expect(waiting.some(({ query }) => query.page)).toBe(false)
  })

  test('when it does not answer at all, the other one shows after a while, and it is added when it comes', async () => {
    // Set before the list is pulled down, so that the waiting time of this load runs on the fake
    // clock.
    vi.useFakeTimers()
    try {
      void list.onPullingDown()
      const mains = waiting.filter(({ url }) => url.endsWith('/order/list/'))
      const elemes = waiting.filter(({ url }) => url.endsWith('/order/index/'))
      // The requests of the set-up are still open and come first in the queue; the last one
      // belongs to this load.
      mains.at(-1)!.resolve(orders('9'))
      await vi.advanceTimersByTimeAsync(2900)
      expect(shown()).toBe('')
      // Now 3.1 seconds have passed since the first answer. The load stops waiting for the second
      // one and shows what it has.
      await vi.advanceTimersByTimeAsync(200)
      expect(shown()).toBe('9')
      elemes.at(-1)!.resolve(orders('e10'))
      await vi.advanceTimersByTimeAsync(0)
      expect(shown()).toBe('e10 9')
      expect(list.current.value!.missing).toBe('')
    } finally {
      // In `finally`, as a failed check would otherwise leave the fake clock to the tests that
      // follow.
      vi.useRealTimers()
    }
  })
})

describe('a back end that is slower than news come', () => {
  /** Requests of one kind that nobody has answered, the oldest first. */
  const open = (path: string) => waiting.filter(({ url }) => url.endsWith(path))
  const pass = (time: number) => vi.advanceTimersByTimeAsync(time)
  beforeEach(async () => {
    await answer(orders('9'), orders('e8'))
    // The counters are still unanswered. Without them, the first entry of each kind belongs to the
    // test.
    waiting = []
    vi.useFakeTimers()
  })
  afterEach(() => vi.useRealTimers())

  test('is heard each time, and called behind until the news pause', async () => {
    list.orderChanged('created')
    for (let push = 1; push < 4; push++) {
      open('/order/list/').at(-1)!.resolve(orders('9'))
      // The load still waits for the slow back end, so this only notes that one more renewal is
      // due. It starts once the load gives up waiting.
      list.orderChanged('created')
      await pass(3100)
      // Nobody removes requests from the queue here, so it holds 2 of the slow back end after the
      // first round, 3 after the second and 4 after the third.
      expect(open('/order/index/')).toHaveLength(push + 1)
      expect(list.current.value!.missing).toBe('饿了么订单')
      // The last but one belongs to the load before the running one. Its orders are newer than
      // those on show and are taken, but `missing` waits for the newer request.
      open('/order/index/')
        .at(-2)!
        .resolve(orders(`e${10 + push}`))
      await pass(0)
      expect(shown()).toBe(`e${10 + push} 9`)
      expect(list.current.value!.missing).toBe('饿了么订单')
    }
    open('/order/list/').at(-1)!.resolve(orders('9'))
    open('/order/index/').at(-1)!.resolve(orders('e20'))
    await pass(0)
    expect(shown()).toBe('e20 9')
    expect(list.current.value).toMatchObject({ missing: '', isLoaded: true })
  })

  test('still brings its first page when the user has scrolled on', async () => {
    void list.onPullingDown()
    open('/order/list/').at(-1)!.resolve(tens(90))
    await pass(3100)
    void list.current.value!.next()
    open('/order/index/')[0]!.resolve(orders('e95'))
    await pass(0)
    // Loading a page beyond the known ones doesn't count as a renewal, so the late first page
    // still completes the newest one and clears `missing`. With 10 + 1 orders on that page, the
    // list goes on.
    expect(list.current.value).toMatchObject({ missing: '', isEnded: false })
    open('/order/list/').at(-1)!.resolve(orders('80'))
    open('/order/index/').at(-1)!.resolve(orders(''))
    await pass(0)
    expect(shown()).toMatch(/^e95 90 .* 81 80$/)
    expect(list.current.value).toMatchObject({ missing: '', isLoaded: true, isEnded: true })
  })

  test('does not count as up to date when its late answer is older than the news', async () => {
    void list.onPullingDown()
    open('/order/list/').at(-1)!.resolve(orders('9'))
    await pass(3100)
    list.currentStatus.value = 'confirm'
    await nextTick()
    list.orderChanged('created')
    open('/order/index/')[0]!.resolve(orders('e8'))
    await pass(0)
    // Both back ends have answered by now, but the request was sent before the news. If it counted
    // as loaded, opening the tab wouldn't renew it.
    expect(list.tabs.value[0]!.isLoaded).toBe(false)
  })

  test('keeps its counters while it takes its time', async () => {
    const counters = (created: number) => ({ data: { count: { created }, total: created } })
    void list.getOrderNotify()
    // The two back ends report 1 and 2, which add up to 3.
    for (const [at, call] of open('/notify/index/').entries()) call.resolve(counters(at + 1))
    await pass(0)
    expect(list.notifyOrder.value.created).toBe(3)
    waiting = []
    void list.getOrderNotify()
    open('/notify/index/')[0]!.resolve(counters(5))
    await pass(3100)
    // The silent back end keeps its former 2, which is added to the new 5.
    expect(list.notifyOrder.value.created).toBe(7)
  })
})

test('on a slow line nothing is called missing, and news do not start the list over', async () => {
  vi.useFakeTimers()
  try {
    void list.onPullingDown()
    const mains = waiting.filter(({ url }) => url.endsWith('/order/list/'))
    await vi.advanceTimersByTimeAsync(5000)
    // The wait for a slow back end starts with the first answer. Without one, 5 seconds aren't
    // enough to call orders missing.
    expect(list.current.value).toMatchObject({ isAnswered: false, missing: '' })
    list.orderChanged('created')
    mains.at(-1)!.resolve(orders('9'))
    // The other back end may answer right after the first.
    await vi.advanceTimersByTimeAsync(2900)
    expect(list.current.value).toMatchObject({ isAnswered: false, missing: '' })
    await vi.advanceTimersByTimeAsync(200)
    expect(shown()).toBe('9')

    void list.restart()
    await vi.advanceTimersByTimeAsync(16_000)
    // After 16 seconds without any answer the load has given up. As both back ends are missing,
    // the text names the orders as a whole.
    expect(list.current.value).toMatchObject({ isAnswered: true, missing: '订单' })
  } finally {
    vi.useRealTimers()
  }
})

test('counters whose answer got lost are asked for once more', async () => {
  useSettingStore().setSetting({ is_eleme: 0, simple_show: 0 })
  waiting = []
  void list.getOrderNotify()
  ;(await take('notify')).reject(offline)
  // The request must be repeated by itself, and later than this wait, since the queue is emptied
  // before it is looked for.
  await wait(500)
  // Lists from earlier tests may have requested their counters meanwhile.
  waiting = []
  ;(await take('notify')).resolve({ data: { count: { created: 4 }, total: 4 } })
  await settle()
  expect(list.notifyOrder.value.created).toBe(4)
})

test('a merchant who leaves the second back end sees nothing of it any more', async () => {
  await answer(orders('9'), orders('e8'))
  const counters = { data: { count: { created: 1 }, total: 1 } }
  // The order requests are answered, so only those for the counters are left, one for each back
  // end: 1 + 1 makes 2.
  for (const call of waiting) call.resolve(counters)
  await settle()
  expect(list.notifyOrder.value.created).toBe(2)
  useSettingStore().setSetting({ is_eleme: 0, simple_show: 0 })
  waiting = []
  void list.onPullingDown()
  ;(await take('main')).resolve(orders('9'))
  ;(await take('notify')).resolve(counters)
  await settle()
  expect(shown()).toBe('9')
  // The count of the back end that was left must not be kept as if it were merely silent: that
  // would make 2.
  expect(list.notifyOrder.value.created).toBe(1)
})

test('when the settings come late, the orders of the second back end follow by themselves', async () => {
  useSettingStore().setSetting({})
  await answer(orders('9'), orders('e8'))
  void list.restart()
  ;(await take('main')).resolve(orders('9'))
  await settle()
  expect(shown()).toBe('9')
  // The changed setting alone has to start the load, as the test calls nothing on the list after
  // this.
  useSettingStore().setSetting({ is_eleme: 1, simple_show: 0 })
  await answer(orders('9'), orders('e8'))
  expect(shown()).toBe('9 e8')
})

describe('after a push', () => {
  // Leaves two pages: 90 to 81 with e85, then 80 and 79. Only page 1 is in sight until a test
  // calls `look`.
  beforeEach(async () => {
    await answer(tens(90), orders('e85'))
    void list.current.value!.next()
    await answer(orders('80 79'), orders(''), 2)
  })

  test('what is in sight is renewed without the mask; ticks and unchanged records stay', async () => {
    const [first, second] = list.current.value!.rows
    first!.is_checked = true
    second!.is_checked = true
    list.orderChanged('created')
    expect(isLoading.value).toBe(false)
    await answer(tens(91), orders('e85'))
    // The new 91 pushes 81 off the full page 91 to 82. It stays on show until page 2, which is out
    // of sight and not asked for, is loaded again.
    const before = '91 90 89 88 87 86 85 e85 84 83 82 81'
    expect(shown()).toBe(`${before} 80 79`)
    expect(waiting.some(({ query }) => query.page)).toBe(false)

    list.current.value!.look('82', '80')
    await answer(orders('81 80', { sn: 'new' }), orders(''), 2)
    expect(shown()).toBe(`${before} 80`)
    list.current.value!.look('82', '80')
    expect(waiting.some(({ query }) => query.page)).toBe(false)
    const { rows } = list.current.value!
    // Compared by identity: the unchanged order 90 is still the same object, now in second place,
    // and so keeps its tick.
    expect(rows[1]).toBe(first)
    expect(rows.filter((order) => order.is_checked)).toEqual([first, second])
  })

  test('other cards show the same orders at once, with nothing ticked', async () => {
    const before = shown()
    list.current.value!.rows[0]!.is_checked = true
    list.redraw()
    // Nothing is awaited in between, so the rows must come from what the tab already holds.
    expect(shown()).toBe(before)
    expect(list.current.value!.rows.some((order) => order.is_checked)).toBe(false)
  })

  test('news during a renewal lead to one more, however many', async () => {
    list.orderChanged('created')
    // Held back so that the five pushes arrive while this renewal is running. They set one flag,
    // so a single load follows, however many there are.
    const before = [await take('main', 1), await take('eleme', 1)]
    for (let push = 0; push < 5; push++) list.orderChanged('created')
    for (const call of before) call.resolve(orders(''))
    await answer(orders('99'), orders(''))
    // Only page 1 was in sight and loaded again; 80 and 79 of page 2 stay as they were.
    expect(shown()).toBe('99 80 79')
    expect(waiting.filter(({ query }) => query.page)).toHaveLength(0)
  })

  test('news while the list comes under the mask do not keep it covered', async () => {
    void list.onPullingDown()
    await vi.waitFor(() => expect(isLoading.value).toBe(true))
    list.orderChanged('created')
    await answer(orders('91'), orders(''))
    expect(shown()).toBe('91')
    // The load caused by the news is already running, but the mask belongs only to the load that
    // the user started.
    expect(isLoading.value).toBe(false)
    await answer(orders('92 91'), orders(''))
    expect(shown()).toBe('92 91')
  })

  test('a list that the order does not concern is left alone, and the other one reloads when it opens', async () => {
    list.currentStatus.value = 'confirm'
    await nextTick()
    await answer(orders('4'), orders(''))
    list.orderChanged('remind')
    expect(waiting.some(({ query }) => query.page)).toBe(false)
    list.orderChanged('created')
    expect(waiting.some(({ query }) => query.page)).toBe(false)
    list.currentStatus.value = 'created'
    await nextTick()
    // The hidden tab was only marked as out of date. As it was answered before, opening it renews
    // its orders without a mask.
    expect(await take('main', 1)).toMatchObject({ query: { status: 'created' } })
    expect(isLoading.value).toBe(false)
  })

  test('with automatic reloading off the list waits for the user', async () => {
    useSettingStore().getSettingConfig.auto_refresh = '0'
    // Marks the requests of this test: those made earlier, or by lists of former tests, carry no
    // such city.
    filters.city = '杭州市'
    for (let push = 0; push < 5; push++) list.orderChanged('created')
    const asked = () => waiting.filter(({ query }) => query.city === filters.city).map(({ url }) => url)
    await vi.waitFor(() => expect(asked()).not.toEqual([]))
    // Five pushes lead to one counter request for each back end, and to none for orders.
    expect(asked()).toEqual([expect.stringMatching('/notify/'), expect.stringMatching('/notify/')])
    void list.onPullingDown()
    await answer(orders('91'), orders(''))
    expect(shown()).toBe('91')
  })
})

test('news that are on their way hold up no further page, and are called once more when others follow', async () => {
  await answer(tens(90), orders(''))
  list.orderChanged('created')
  const before = [await take('main', 1), await take('eleme', 1)]
  list.orderChanged('created')
  // A renewal doesn't block this, as only a load that adds a page or starts the list again does.
  void list.current.value!.next()
  await answer(orders('80'), orders(''), 2)
  for (const call of before) call.resolve(tens(91))
  // The second push came during the first renewal, so page 1 is asked for once more. The older
  // reply arrives before this one and doesn't replace it.
  await answer(tens(92), orders(''))
  expect(shown()).toBe('92 91 90 89 88 87 86 85 84 83 80')
  expect(list.current.value).toMatchObject({ isEnded: true, isLoaded: true, missing: '' })
})

// In the first two cases one row has left the list, so the page of the other decides. In the third
// the ends are swapped, and the lower and the higher page are sorted out: pages 1 and 2 are in
// sight.
test.each([
  ['80', 'gone'],
  ['gone', '80'],
  ['80', '90'],
])('rows on show may be older than the list: from %s to %s', async (first, last) => {
  await answer(tens(90), orders(''))
  void list.current.value!.next()
  await answer(orders('80'), orders(''), 2)
  list.current.value!.look(first, last)
  list.orderChanged('created')
  // This is the check itself: the renewal must include page 2, or the wait for its request fails.
  await take('main', 2)
})

test('after a push an old page is asked for also when it comes on show between two new ones', async () => {
  await answer(tens(90), orders(''))
  for (const page of [2, 3]) {
    void list.current.value!.next()
    // Page 2 holds 80 to 71 and page 3 holds 70 to 61.
    await answer(tens(100 - page * 10), orders(''), page)
  }
  list.orderChanged('created')
  await answer(tens(90), orders(''))
  list.current.value!.look('70', '61')
  await answer(tens(70), orders(''), 3)
  // Pages 1 to 3 are in sight now, but 1 and 3 are newer than the push, so only page 2 is
  // requested.
  list.current.value!.look('81', '70')
  await answer(tens(80), orders(''), 2)
  expect(waiting.some(({ query }) => query.page)).toBe(false)
})

test('an order that was changed takes no other change until its own page has come', async () => {
  await answer(tens(90), orders(''))
  orderChanged('90')
  list.refresh()
  void list.current.value!.next()
  // Page 2 is answered first. It says nothing about order 90 on page 1, which still shows its old
  // state and so must stay locked until page 1 has come.
  for (const page of [2, 1]) {
    await answer(tens(100 - page * 10), orders(''), page)
    list.current.value!.shown()
    expect(isChanging('90')).toBe(page === 2)
  }
})

test('an order that is the first of its page shows though that page was empty', async () => {
  await answer(tens(90), orders(''))
  void list.current.value!.next()
  await answer(orders(''), orders(''), 2)
  list.orderChanged('created')
  await answer(tens(90), orders(''))
  // 81 is the last row, so the last page counts as in sight too, although it has no row to look
  // at. It is older than the push and is loaded again.
  list.current.value!.look('82', '81')
  await answer(orders('80'), orders(''), 2)
  expect(shown()).toMatch(/ 81 80$/)
})

test('a list that was started over gets no further page from before', async () => {
  await answer(tens(90), orders(''))
  void list.current.value!.next()
  await answer(tens(80), orders(''), 2)
  list.current.value!.look('81', '80')
  list.orderChanged('created')
  // With both pages in sight, the renewal asks each back end for pages 1 and 2. All four are held
  // back until the list has started over.
  const late = [await take('main', 1), await take('main', 2), await take('eleme', 1), await take('eleme', 2)]
  void list.onPullingDown()
  await answer(orders('90'), orders(''))
  for (const call of late) call.resolve(call.url.includes('eleme') ? orders('') : tens(80))
  await settle()
  // The new list is one page deep, so the late page 2 has no place in it, and page 1 already comes
  // from a newer request.
  expect(shown()).toBe('90')
})

test('orders that new ones have pushed onto a page that nobody asked for come up to date once they are in sight', async () => {
  await answer(tens(90), orders(''))
  list.orderChanged('created')
  await answer(tens(91), orders(''))
  // 81 was pushed onto a second page that was never requested, so looking at it makes that page
  // due.
  const look = () => list.current.value!.look('82', '81')
  look()
  for (const kind of ['main', 'eleme'] as const) (await take(kind, 2)).reject(offline)
  await settle()
  // Neither back end has answered the newest request, so looking again sends nothing. Otherwise
  // each scroll would repeat the failed request.
  look()
  expect(waiting.some(({ query }) => query.page)).toBe(false)
  void list.current.value!.retry()
  await answer(tens(91), orders(''))
  await answer(orders('80'), orders(''), 2)
  // The real page 2 has only 80, so 81, kept from the old first page, goes.
  expect(shown()).toMatch(/ 82 80$/)
  expect(list.current.value!.isEnded).toBe(true)
})

test('a list doesn’t end where one back end has further orders but failed to send its last page again', async () => {
  await answer(tens(90), tens(80, 'e'))
  void list.current.value!.next()
  await answer(orders('50'), tens(70, 'e'), 2)
  list.current.value!.look('e70', '50')
  // Page 2 alone is in sight. It is renewed in two halves: the second back end answers now, the
  // main one only after `retry`.
  list.orderChanged('created')
  ;(await take('main', 2)).reject(offline)
  ;(await take('eleme', 2)).resolve(tens(70, 'e'))
  await settle()
  void list.current.value!.retry()
  ;(await take('main', 2)).resolve(orders('50'))
  ;(await take('eleme', 2)).reject(offline)
  await settle()
  list.current.value!.look('90', '89')
  await answer(tens(90), tens(80, 'e'))
  list.current.value!.look('e70', '50')
  expect(waiting.some(({ query }) => query.page)).toBe(false)
  // The last page has 1 order from the main back end and 10 from the other, whose latest request
  // for it failed. Together they make 11, so further orders may follow.
  expect(list.current.value).toMatchObject({ isEnded: false, missing: '' })
})
