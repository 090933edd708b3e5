/*
 * Plays the picking service in memory and drives `useBatch` through it as a picker would. `orders`
 * holds what is still to be picked, `answer` replies from it, and the tests change it directly to
 * act as a colleague, a cancellation or a new order. What was sent is read back from the calls of
 * the mocked `DAL.call`. Each test starts on a visit to `PK1` with two orders that share one kind
 * of goods.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { DAL } from '@/api/DAL'
import { useFresh } from '@/composables/useFresh'
import { API_PICK } from '@/config/settings'
import type { PickGoods } from '@/types/pick'
import { dialogs } from '@/utils/dialog'
import { popups } from '@/utils/popup'
import { toast } from '@/utils/toast'
import { tickedLines } from './goods'
import { useBatch } from './useBatch'

type Sent = { order_str?: string; pick_sn: string; goods_arr: string }

/** Order ids too long for a JavaScript number. */
const FIRST = '9007199254740993111'
/**
 * Differs from `FIRST` only in its last digit. As numbers, both would round to 9007199254740993024
 * and the two orders couldn't be told apart.
 */
const LAST = '9007199254740993112'
/** The goods still to pick: quantities by order id and goods name. */
let orders: Record<string, Record<string, number>>
const call = vi.spyOn(DAL, 'call')

/**
 * Orders without goods drop out first, so a finished order leaves the tabs by itself. Without
 * `order_str`, or with an empty one, a request concerns all open orders.
 */
function answer(path: string, { order_str, goods_arr = '[]' }: Partial<Sent>) {
  const open = Object.keys(orders).filter((id) => Object.keys(orders[id]!).length)
  const wanted = open.filter((id) => !order_str || id === order_str)
  if (path === '/index/top/') {
    // The tab for all orders is only named while several are open, and `readPages` has to supply
    // it for a single one.
    const all = open.length > 1 ? { 0: '全部订单' } : {}
    return { data: { ...all, ...Object.fromEntries(open.map((id) => [id, id.slice(-2)])) } }
  }
  if (path === '/pick/index/') {
    const names = new Set(wanted.flatMap((id) => Object.keys(orders[id]!)))
    // Adds up the same goods over the wanted orders: 牛奶 is 2 + 1 = 3 on the tab for all, but 2 on
    // the tab of `FIRST`.
    const count = (name: string) => wanted.reduce((sum, id) => sum + (orders[id]![name] ?? 0), 0)
    const goodsArr = [...names].map((name) => ({ goods_id: name, number: count(name) }))
    // Without goods the reply is an empty array, not an object, so `data` can have either form.
    return { data: goodsArr.length ? { default: { goodsArr } } : [] }
  }
  if (path === '/pick/getsubmit/') {
    // Removes the goods by name from each wanted order, whatever quantity was sent.
    for (const { goods_id } of JSON.parse(goods_arr)) for (const id of wanted) delete orders[id]![goods_id]
  }
  return {}
}
const sentTo = (path: string) =>
  call.mock.calls.filter(([url]) => url === API_PICK + path).map(([, sent]) => sent as Sent)

let batch: ReturnType<typeof useBatch>
const goods = () => batch.shown.value?.data
const line = (name: string) =>
  Object.values(goods()!.default!.goodsArr!).find(({ goods_id }) => goods_id === name) as PickGoods
const ticked = () => tickedLines(goods()).map(({ goods_id }) => goods_id)
/**
 * Timers run after all pending promise callbacks, so one turn is enough for the mocked replies,
 * which never wait for a timer.
 */
const settle = () => new Promise<void>((resolve) => setTimeout(resolve))

/**
 * Setting `key` starts the reload without returning its promise, hence the wait.
 */
async function turn(key: string) {
  batch.key.value = key
  await settle()
}

async function confirm() {
  const done = batch.confirm({ hint: '请选择', question: '是否完成拣货？' })
  // The dialog must be answered before `done` is awaited, or the wait would never end. With
  // nothing ticked there may be no dialog to tap.
  dialogs[0]?.buttons.at(-1)!.tap()
  await done
  // `renew` doesn't wait for `open`, so reloading can still be under way when `done` resolves.
  await settle()
}

let page = effectScope()
/**
 * Leaves the former page and enters a new one. The Pinia store stays the same within a test, so
 * `pick.seen` can restore ticks across visits.
 */
async function visit(number: string) {
  page.stop()
  page = effectScope()
  batch = page.run(() => useBatch({ getNumber: () => number }))!
  page.run(() => useFresh(batch.renew))
  await batch.open()
}

beforeEach(async () => {
  document.body.innerHTML = '<div id="app"></div>'
  // A new store for each test, so no ticks are restored from the one before.
  setActivePinia(createPinia())
  orders = { [FIRST]: { 牛奶: 2, 面包: 1 }, [LAST]: { 牛奶: 1, 鸡蛋: 1 } }
  call
    .mockReset()
    .mockImplementation(
      async (url = '', sent) =>
        ({ errno: 1, data: answer(url.replace(API_PICK, ''), sent as Sent) }) as never,
    )
  await visit('PK1')
})

test('ticks stay on their page: while another is shown, when goods are read again, without a network', async () => {
  line('牛奶').is_checked = true
  await turn(FIRST)
  expect(ticked()).toEqual([])
  await turn('0')
  expect(ticked()).toEqual(['牛奶'])

  call.mockRejectedValue({ message: '网络开小差' })
  // The reload before sending fails, so `send` stops before it touches any tick.
  await confirm()
  await batch.open()
  expect([ticked(), toast.value?.text]).toEqual([['牛奶'], '网络开小差'])
})

test('ticks stay when one of two orders is finished, and when another one joins', async () => {
  const { [LAST]: last, ...first } = orders
  // 面包 is only in `FIRST`, so its quantity stays 1 throughout. A tick on 牛奶 would be lost when the
  // other order joins again, as 2 grows to 3.
  line('面包').is_checked = true
  orders = first
  await batch.open()
  expect([batch.pages.data!.length, ticked()]).toEqual([1, ['面包']])
  orders = { ...first, [LAST]: last! }
  await batch.open()
  expect([batch.pages.data!.length, ticked()]).toEqual([3, ['面包']])
})

test('who looks at another page finds the ticks again, but not in the next round', async () => {
  line('牛奶').is_checked = true
  await visit('PK1')
  expect(ticked()).toEqual(['牛奶'])
  // Former tabs are matched by their whole scope, which includes `pick_sn`, so `PK2` finds none.
  await visit('PK2')
  expect(ticked()).toEqual([])
})

test('a number that had nothing to pick is asked again, and not taken for empty before', async () => {
  const all = orders
  orders = {}
  await batch.open()
  expect(batch.isEmpty.value).toBe(true)
  orders = all
  const online = call.getMockImplementation()!
  call.mockImplementation(async (url = '', sent) => {
    // Only the goods fail while the tabs still load. If the former empty list were restored, it
    // would stay and the page would count as empty.
    if (url.endsWith('/pick/index/')) throw { message: '网络开小差' }
    return online(url, sent as never)
  })
  await visit('PK1')
  expect(batch.isEmpty.value).toBe(false)
})

test('what a colleague has picked meanwhile is not confirmed once more', async () => {
  line('牛奶').is_checked = line('面包').is_checked = true
  // 牛奶 disappears from both orders while its tick is still on the screen. One changed line holds
  // back the whole confirmation, 面包 included.
  for (const order of Object.values(orders)) delete order['牛奶']
  await confirm()
  expect([sentTo('/pick/getsubmit/'), ticked()]).toEqual([[], ['面包']])
  expect(toast.value?.text).toBe('商品有变动，请核对后再确认')

  await confirm()
  expect(sentTo('/pick/getsubmit/')).toHaveLength(1)
  expect(ticked()).toEqual([])
})

test('a cancelled order leaves less to confirm: the picker is told first', async () => {
  line('牛奶').is_checked = true
  // 牛奶 falls from 3 to 2. That differs from what the picker saw, so nothing is sent, but the tick
  // stays because the basket holds enough.
  orders[LAST] = {}
  await confirm()
  expect([sentTo('/pick/getsubmit/'), ticked(), batch.pages.data!.length]).toEqual([[], ['牛奶'], 1])

  await confirm()
  expect(JSON.parse(sentTo('/pick/getsubmit/')[0]!.goods_arr)).toMatchObject([{ number: 2 }])
})

test('an order is confirmed under its own key, and the others go on until nothing is left', async () => {
  // This tick is on the tab for all orders. Confirming on another tab drops the goods held here,
  // so it is gone afterwards and has to be set again.
  line('鸡蛋').is_checked = true
  await turn(FIRST)
  expect(batch.canReport.value).toBe(false)
  line('牛奶').is_checked = line('面包').is_checked = true
  await confirm()
  expect(sentTo('/pick/getsubmit/')).toMatchObject([{ order_str: FIRST, pick_sn: 'PK1' }])

  // The only order left is shown under the key of the tab for all orders.
  expect([batch.key.value, batch.canReport.value, ticked()]).toEqual(['0', true, []])
  line('牛奶').is_checked = line('鸡蛋').is_checked = true
  await confirm()
  // The scope of the tab for all orders has an empty `order_str`, and the request must then do
  // without the field.
  expect(sentTo('/pick/getsubmit/')[1]).not.toHaveProperty('order_str')
  expect(batch.isEmpty.value).toBe(true)
})

test('one finished order leaves the others on show', async () => {
  orders[FIRST] = {}
  await turn(FIRST)
  // `isEmpty` looks only at the tab for all orders, so the empty list of one order doesn't end the
  // round.
  expect([goods(), batch.isEmpty.value]).toEqual([[], false])
})

test('once it was confirmed it is not offered again, even if nothing can be read then', async () => {
  line('牛奶').is_checked = true
  const online = call.getMockImplementation()!
  call.mockImplementation(async (url = '', sent) => {
    // Replaces the mock for later calls only. This one still gets its normal answer, so the goods
    // are accepted and the reloads after it fail.
    if (url.endsWith('/pick/getsubmit/')) call.mockRejectedValue({ message: '网络开小差' })
    return online(url, sent as never)
  })
  await confirm()
  // `is_pick` comes from the marks that `send` sets itself, as no reload could have brought it.
  expect([ticked(), line('牛奶').is_pick]).toEqual([[], 1])
})

test('an order that was finished leaves the tabs, even if the answer was lost', async () => {
  await turn(FIRST)
  line('牛奶').is_checked = line('面包').is_checked = true
  const online = call.getMockImplementation()!
  call.mockImplementation(async (url = '', sent) => {
    // The service does its work before the error is thrown: the order is finished, but the client
    // only sees a failure.
    const reply = await online(url, sent as never)
    if (url.endsWith('/pick/getsubmit/')) throw { message: '网络开小差' }
    return reply
  })
  await confirm()
  expect([toast.value?.text, batch.pages.data!.length, ticked()]).toEqual(['网络开小差', 1, []])
})

/** Opens the report for missing goods; `tap` sends it. */
function report() {
  const done = batch.report({ hint: '请选择' })
  const popup = popups.at(-1)!
  const { render, buttons } = popup.options.options!
  // `done` resolves only once the sheet has ended, so callers tap first and await it last.
  const tap = async () => {
    buttons![0]!.cb!()
    await settle()
  }
  return { done, popup, lines: render as PickGoods[], tap }
}

test('a refused report stays open and can be sent again', async () => {
  line('牛奶').is_checked = true
  const { done, popup, lines, tap } = report()
  lines[0]!.out_number = 2
  // The first request after the tap is the reload of the goods, so this failure comes before any
  // report is sent.
  call.mockRejectedValueOnce({ message: '网络开小差' })
  await tap()
  expect([toast.value?.text, popup.isEnded]).toEqual(['网络开小差', false])
  const online = call.getMockImplementation()!
  call.mockImplementation(async (url = '', sent) => {
    if (!url.endsWith('/outgoods/outsubmit/')) return online(url, sent as never)
    // Puts the normal answers back before refusing, so only one report is refused and the third
    // tap succeeds.
    call.mockImplementation(online)
    throw { message: '服务繁忙' }
  })
  await tap()
  expect([toast.value?.text, popup.isEnded]).toEqual(['服务繁忙', false])
  await tap()
  await done
  // Two reports went out, the refused one and the accepted one. The second must still hold the
  // `out_number` that was entered before the first tap.
  const [, { goods_arr }] = sentTo('/outgoods/outsubmit/') as [Sent, Sent]
  expect(JSON.parse(goods_arr)).toMatchObject([{ goods_id: '牛奶', out_number: 2 }])
  expect(ticked()).toEqual([])
})

test('what is unticked after a report was left isn’t in the next one', async () => {
  line('牛奶').is_checked = line('面包').is_checked = true
  const left = report()
  // The form begins with one missing piece of each.
  for (const each of left.lines) each.out_number = 1
  // Ends the sheet without sending. The ticks remain, so 牛奶 has to be unticked by hand.
  left.popup.closed()
  await left.done
  line('牛奶').is_checked = false
  const { done, lines, tap } = report()
  expect(lines.map(({ goods_id }) => goods_id)).toEqual(['面包'])
  await tap()
  await done
})

test('a report of goods that have changed closes unsent, and the next one shows them as they are', async () => {
  line('牛奶').is_checked = true
  const { done, popup, tap } = report()
  // 牛奶 falls from 3 to 2 while the form is open. The form still lists the old quantity, so it
  // closes instead of staying for another try.
  orders[LAST] = {}
  await tap()
  await done
  expect([toast.value?.text, popup.isEnded]).toEqual(['商品有变动，请核对后再确认', true])
  expect(sentTo('/outgoods/outsubmit/')).toEqual([])
  expect(tickedLines(goods())).toMatchObject([{ goods_id: '牛奶', number: 2 }])
})
