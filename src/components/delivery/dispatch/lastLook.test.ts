/*
 * Tests the last check before couriers are called or cancelled: its time limit, what happens when
 * the user leaves meanwhile, how the question names the order, and which changes to the order stop
 * a call. The service is a mock whose delayed answers leave time to act while a check is running.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { $api } from '@/api'
import { isUnderWay, orderNames } from '@/components/order/changeOrder'
import { dialogs, endDialogs } from '@/utils/dialog'
import { changePage } from '@/utils/layers'
import { endPopups, Popup } from '@/utils/popup'
import { wait } from '@/utils/timing'
import { isLoading, toast } from '@/utils/toast'
import { agreeToCall, agreeToCancel } from './lastLook'

const call = vi.spyOn($api, 'call')

beforeEach(() => {
  document.body.innerHTML = '<div id="app"></div>'
  toast.value = undefined
  changePage({ key: 'orders', isBrowser: false })
  orderNames.set('42', '饿了么#7')
})
// Later tests wait in real time, so the fake clock must not outlast its test.
afterEach(() => {
  vi.useRealTimers()
  endDialogs()
  endPopups()
})

test('a service that keeps silent about called couriers doesn’t block the order for good', async () => {
  vi.useFakeTimers()
  // Settles only when aborted, and rejects without a message, so the text expected below must come
  // from the time limit itself.
  call.mockImplementation(
    (_path, _fields, _method, controller) =>
      new Promise((_resolve, reject) => controller!.signal.addEventListener('abort', () => reject({}))),
  )
  const asked = agreeToCall({ id: '42' }).catch((failure) => failure)
  // The limit is 30 seconds: after 20 the order is still held, after 40 the look was aborted and
  // the order released.
  await vi.advanceTimersByTimeAsync(20_000)
  expect(isUnderWay('42')).toBe(true)
  await vi.advanceTimersByTimeAsync(20_000)
  expect(await asked).toEqual({ message: '网络开小差' })
  expect(isUnderWay('42')).toBe(false)
})

/** Opens a popup. The returned function closes it, as the user does. */
function openPopup() {
  const popup = Popup.new({ component: { render: () => null } })
  popup.show()
  return popup.closed
}

const goAway = () => changePage({ key: 'goods', isBrowser: false })

test.each([
  ['called', 'the popup', () => agreeToCall({ id: '42' }), '饿了么#7未发单，请重新操作'],
  ['called', 'the page', () => agreeToCall({ id: '42' }), '饿了么#7未发单，请重新操作'],
  ['called off', 'the popup', () => agreeToCancel({ id: '42' })(), '饿了么#7操作未完成，请重新操作'],
  ['called off', 'the page', () => agreeToCancel({ id: '42' })(), '饿了么#7操作未完成，请重新操作'],
])(
  'whose couriers were to be %s, and who has left %s, is told and not asked',
  async (_how, place, go, told) => {
    let accepted: object[] = []
    // `accepted` is read after the 20 ms, so this answer already has the courier who is set after
    // 10 ms.
    call.mockImplementation(async () => (await wait(20), { data: { wait_pickup_logistic: accepted } }))
    // The popup must be open before the check starts, as the check notes at its start which view
    // the user is on.
    const leave = place === 'the page' ? goAway : openPopup()
    const settled = go().catch((how) => how)
    await wait(10)
    accepted = [{ name: '达达秒送' }]
    leave()
    expect(await settled).toBe('close')
    expect([toast.value?.text, dialogs.length, isLoading.value]).toEqual([told, 0, false])
  },
)

test('a question names its order if the user has gone on to the next one', async () => {
  call.mockImplementation(
    async () => (await wait(10), { data: { wait_take_logistic: [{ name: '达达秒送' }] } }),
  )
  for (const [goOn, name] of [
    [() => {}, '当前订单'],
    [openPopup, '饿了么#7'],
  ] as const) {
    agreeToCall({ id: '42' }).catch(() => {})
    // Must follow the call, which notes synchronously that nothing covers the page. Were the popup
    // open before, the question would say "当前订单".
    goOn()
    await vi.waitFor(() => expect(dialogs[0]?.title).toBe(`${name}已发“达达秒送”，确认再次发单么？`))
    endDialogs()
  }
})

/**
 * In seconds, like the service's times. From noon, one hour more stays on the same day, while 24
 * hours more reach the next.
 */
const noon = new Date(2026, 4, 1, 12).getTime() / 1000
const HOUR = 60 * 60
const loaded = {
  shop_id: 302,
  address: '中关村大街27号',
  map_address: '华清嘉园***',
  delivery_distance: 2400,
  is_subscribe: 0,
  delivery_time: noon,
}
const none = (value: unknown) => Object.fromEntries(Object.keys(loaded).map((field) => [field, value]))

// Cases without a third entry must not stop the call: a value that is absent, or a distance of 0,
// is not compared.
test.each([
  ['another shop', { shop_id: 301 }, '发货门店'],
  ['another place', { map_address: '知春路***' }, '收货地址'],
  ['another house', { address: '中关村大街72号' }, '收货地址'],
  ['another place with the same masked address', { delivery_distance: 2700 }, '收货地址'],
  ['a reservation', { is_subscribe: 1 }, '送达时间'],
  ['tomorrow', { delivery_time: noon + 24 * HOUR }, '送达时间'],
  ['a later hour', { delivery_time: noon + HOUR }],
  ['numbers as texts', { shop_id: '302', is_subscribe: '0', delivery_time: `${noon}` }],
  ['the time in words, and no distance', { delivery_time: '立即送达', delivery_distance: 0 }],
  ['a new state, couriers and customer data', { status: 'delivery', logistic: [], phone: '13700001234' }],
  ['no such fields', none(undefined)],
  ['fields without value', none(null)],
])('a call for an order that now has %s', async (_what, change, moved?: string) => {
  const changed = { ...loaded, ...change }
  // Each change is tried in both directions, so a field may be missing from either answer.
  for (const [shown, now] of [
    [loaded, changed],
    [changed, loaded],
  ]) {
    call.mockResolvedValue({ data: now })
    // The shown status makes a nameless waiting courier known; otherwise the case with a new state
    // would open a question and never settle.
    const agreed = agreeToCall({ id: '42', status: 'delivery', loaded: shown as object })
    const outcome = await agreed.catch(({ message }) => message)
    expect(outcome).toEqual(moved ? `${moved}已修改，请核对后再发单` : ['42'])
  }
})
