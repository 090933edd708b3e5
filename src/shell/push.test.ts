/*
 * Sends payloads through `usePush` and checks what they cause: events on the bus, spoken texts,
 * the toast, stored settings and the current route. Stores and router are real but made anew for
 * each test, while the network and the player are replaced. `receive` empties the spies first, so
 * its result covers a single push.
 */
import { createPinia } from 'pinia'
import { createApp } from 'vue'
import { beforeEach, expect, test, vi } from 'vitest'
import { createMemoryHistory, createRouter, type Router } from 'vue-router'
import { $api } from '@/api'
import { platform } from '@/platform'
import { useAccountStore } from '@/store/modules/account'
import { useSettingStore } from '@/store/modules/setting'
import { eventBus } from '@/utils/eventBus'
import { player } from '@/utils/player'
import { service } from '@/utils/service'
import { wait } from '@/utils/timing'
import { $toast, toast } from '@/utils/toast'
import { usePush } from './push'

let router: Router
let push: ReturnType<typeof usePush>
/**
 * Keys are parts of an address, values the `data` of a successful answer. An address that contains
 * none of the keys gets `errno: 5`.
 */
let replies: Record<string, unknown>
const emit = vi.spyOn(eventBus, '$emit')
const play = vi.spyOn(player, 'newPlay')

/** Handles a push, and returns the events and spoken texts that it has caused. */
async function receive(payload: unknown) {
  emit.mockClear()
  play.mockClear()
  await push.receive({ payload })
  // `flat` joins the arguments of all calls, so a text spoken twice would appear twice.
  return { events: emit.mock.calls, spoken: play.mock.calls.flat() }
}

beforeEach(() => {
  // Storage and toast outlive a test, unlike the stores and the router made below.
  window.localStorage.clear()
  $toast.close()
  // Playing ends at once, so code that waits for `ended` goes on without delay.
  play.mockReturnValue({ ended: Promise.resolve(), stop() {} })
  replies = {}
  vi.spyOn(console, 'warn').mockReturnValue()
  vi.stubGlobal('fetch', async (address: string) => {
    const path = Object.keys(replies).find((each) => address.includes(each))
    return Response.json(path ? { errno: 1, data: replies[path] } : { errno: 5 })
  })
  router = createRouter({
    history: createMemoryHistory(),
    routes: [
      { path: '/:page(.*)*', component: {} },
      { path: '/order/detail', name: 'orderDetail', component: {} },
      { path: '/scan', name: 'scan', component: {} },
    ],
  })
  // `usePush` gets the router and stores from the app's context, without a mounted component.
  // Installing Pinia also makes it the active one, so the tests' own `useSettingStore()` returns
  // the same store.
  push = createApp({}).use(createPinia()).use(router).runWithContext(usePush)
  // The number of plays comes as text here and as a number there; the created notices below are
  // expected to be spoken once.
  useSettingStore().setSetting({ order_created_play_times: '1', order_done_play_times: 3, is_notify: 1 })
})

const notice = { type: 'notify', msg: '您有新的订单' }
const transfer = { number: 2, msg: '有2个转单' }

// Each row holds the payload, the expected events and the expected texts. A payload may be an
// object or JSON text, and so may the `msg` of a transfer, with the same result. The unknown type
// `tomorrow` causes neither event nor speech.
test.each([
  [{ ...notice, event: 'created' }, [['refreshOrder', 'created']], [notice.msg]],
  [JSON.stringify({ ...notice, event: 'created' }), [['refreshOrder', 'created']], [notice.msg]],
  [{ ...notice, event: 'pickup' }, [['refreshOrder', 'pickup']], []],
  [{ ...notice, event: 'done' }, [['refreshOrder', 'done']], []],
  [{ type: 'transfer', msg: transfer }, [['transferOrder', transfer]], [transfer.msg]],
  [{ type: 'transfer', msg: JSON.stringify(transfer) }, [['transferOrder', transfer]], [transfer.msg]],
  [{ type: 'message', msg: '新公告' }, [['initMessage']], ['新公告']],
  [{ type: 'protocol', msg: '协议更新' }, [['protocol', '协议更新']], []],
  [{ type: 'update_menu' }, [['updateMenu']], []],
  [{ type: 'channel_bind_success' }, [['channelBindSuccess']], []],
  [
    { type: 'update_picker_order' },
    [['update_picker_order', { payload: { type: 'update_picker_order' } }]],
    [],
  ],
  [{ type: 'im', data: '{"type":"read_msg","data":{"id":4}}' }, [['receiveReadMsg', { id: 4 }]], []],
  [{ type: 'tomorrow' }, [], []],
])('%j', async (payload, events, spoken) => {
  expect(await receive(payload)).toEqual({ events, spoken })
})

test.each(['not JSON', '{"type":"transfer","msg":"{"}', null, 7, { type: 'im', data: '{' }])(
  'one that can not be read leaves the next alone: %j',
  async (payload) => {
    // `receive` must also resolve here: a rejected promise would fail the test before the
    // comparison.
    expect(await receive(payload)).toEqual({ events: [], spoken: [] })
    expect(await receive({ type: 'message', msg: '新公告' })).toMatchObject({ spoken: ['新公告'] })
  },
)

test('a chat reminder is spoken only where the phone allows it', async () => {
  const reminder = { type: 'im', data: { type: 'remind', data: { remind_msg: '顾客在等您回复' } } }
  // Must come before the setting below, which lifts the silence.
  expect((await receive(reminder)).spoken).toEqual([])
  service.setNotifyConfig({ im: 1 })
  expect((await receive(reminder)).spoken).toEqual(['顾客在等您回复'])
})

test('nothing is spoken while codes are scanned, or when the merchant wants silence', async () => {
  await router.push('/scan')
  expect((await receive({ type: 'message', msg: '新公告' })).spoken).toEqual([])
  // Leaves the scan page first, so that the silence checked next can only come from `open_tips`.
  await router.push('/')
  useSettingStore().setSetting({ open_tips: '0' })
  expect((await receive({ type: 'message', msg: '新公告' })).spoken).toEqual([])
})

test('a late order is shown until someone opens it', async () => {
  const late = { type: 'expect', id: 'e12', msg: '订单即将超时' }
  expect((await receive(late)).spoken).toEqual([late.msg])
  expect(toast.value?.text).toBe(late.msg)
  toast.value!.onTap!()
  // The tap starts a navigation that isn't awaited, so the address changes a little later.
  await vi.waitFor(() => expect(router.currentRoute.value.fullPath).toBe('/order/detail?orderId=e12'))
  expect(toast.value).toBeUndefined()

  // With `is_notify` at 0 the same push neither speaks nor brings the toast back.
  useSettingStore().setSetting({ is_notify: 0 })
  expect(await receive(late)).toEqual({ events: [], spoken: [] })
  expect(toast.value).toBeUndefined()
})

test('changed settings are loaded before anyone hears of them', async () => {
  // No reply is set yet, so the request fails: no event is sent, and the settings stay as
  // `beforeEach` stored them.
  expect((await receive({ type: 'update_setting' })).events).toEqual([])
  expect(useSettingStore().getSettingConfig.is_notify).toBe(1)
  replies['/setting/index/'] = { show_sn: 1 }
  const { events } = await receive({ type: 'update_account_setting' })
  // The event carries the loaded settings, so listeners needn't ask the store or the service
  // again.
  expect(events).toEqual([['updateSetting', expect.objectContaining({ show_sn: 1 })]])
})

test('an account that changes twice stays as it is now, though the first answer comes last', async () => {
  const accounts = useAccountStore()
  accounts.setAccountDetail({ id: 7, shop_id: '0' })
  const answer = (shop_id: string, delay: number) => async () => {
    await wait(delay)
    return { data: { id: 7, shop_id } }
  }
  const read = vi.spyOn($api, 'call')
  // The first request is answered with `301` after 20 ms, the second with `302` almost at once. If
  // answers were stored simply in the order they arrive, the outdated `301` would win.
  read.mockImplementationOnce(answer('301', 20)).mockImplementationOnce(answer('302', 0))
  await Promise.all([receive({ type: 'update_account' }), receive({ type: 'update_account' })])
  expect(accounts.getAccountDetail.shop_id).toBe('302')
})

test('an order to return to older pages is carried out in silence', async () => {
  // The failing download ends the process at this step; only the address it was asked for matters.
  const download = vi.spyOn(platform.updater, 'download').mockRejectedValue(new Error())
  const data = { version: '6.8.1', wgt_url: `${location.origin}/old.wgt` }
  await receive({ type: 'app_version', data: JSON.stringify({ type: 'rollback', data }) })
  expect(download.mock.lastCall![0]).toBe(data.wgt_url)
})

test('a tapped chat message opens the chat with its customer', async () => {
  // The `&` in the name would split the query if it were put into the address unescaped.
  const customer = { real_name: '王&先生', channel_tag: 'eleme', order_id: 'e12', gender: 1 }
  const open = (type: string) =>
    push.click({
      payload: { type: 'im', path: '/message/im?id=3', data: { type, data: JSON.stringify(customer) } },
    })
  // A notice that messages were read opens nothing; only the type `msg` leads to the chat.
  await open('read_msg')
  expect(router.currentRoute.value.path).toBe('/')
  await open('msg')
  // The `id` comes from the payload's path, the rest from its data. Fields the customer lacks
  // become empty strings, and the number 1 for `gender` arrives as text, as values in a query do.
  await vi.waitFor(() =>
    expect(router.currentRoute.value.query).toEqual({
      id: '3',
      name: customer.real_name,
      channel_tag: 'eleme',
      channel_name: '',
      tail_num: '',
      order_id: 'e12',
      gender: '1',
      source: 'click_notice',
    }),
  )
})
