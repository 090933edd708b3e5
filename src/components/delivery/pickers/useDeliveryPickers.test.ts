/*
 * Drives the pickers through shared popup state instead of real taps on a page. A bare app runs
 * the composable within a setup, a spy on `$api.call` plays the service, and the helpers tap a
 * sheet's buttons or call its event handlers as its component would. Popups, dialogs and the toast
 * outlive a single test, so they are cleared before each one.
 */
import { createApp } from 'vue'
import { createPinia, setActivePinia } from 'pinia'
import { createMemoryHistory, createRouter } from 'vue-router'
import { afterAll, beforeEach, describe, expect, test, vi } from 'vitest'
import { $api } from '@/api'
import { dialogs } from '@/utils/dialog'
import { eventBus } from '@/utils/eventBus'
import { leaveTop } from '@/utils/layers'
import { endPopups, popups } from '@/utils/popup'
import { isLoading, toast, underMask } from '@/utils/toast'
import { courierCode } from './courierCode'
import { useDeliveryPickers } from './useDeliveryPickers'

const call = vi.spyOn($api, 'call')
const routes = ['order', 'wallet'].map((name) => ({ path: `/${name}`, name, component: {} }))
const router = createRouter({ history: createMemoryHistory(), routes })
let pickers!: ReturnType<typeof useDeliveryPickers>

/**
 * A timer runs after the promise callbacks already queued, so a mocked reply has passed through
 * the picker and its sheet is open.
 */
const settle = () => new Promise((resolve) => setTimeout(resolve))
const said = () => toast.value?.text
const open = () => popups.filter(({ isEnded }) => !isEnded)
const sheet = () => open().at(-1)!
/**
 * Throws if no sheet is open or no button has this text, so a missing button fails the test at
 * once.
 */
const tap = (text: string) => sheet().options.options!.buttons!.find((button) => button.text === text)!.cb!()
const report = (event: string, value: unknown) => sheet().options.events![event]!(value as never)

beforeEach(async () => {
  document.body.innerHTML = '<div id="app"></div>'
  endPopups()
  dialogs.length = 0
  toast.value = undefined
  setActivePinia(createPinia())
  // The reset drops a rejection set by an earlier test; by default the service then answers with
  // an empty list.
  call.mockReset().mockResolvedValue({ data: [] })
  await router.push('/order')
  const setup = () => {
    pickers = useDeliveryPickers()
    return () => null
  }
  // Mounting runs `setup` synchronously, so `pickers` is set before the test starts. The router
  // must be installed first for composables that inject it.
  createApp({ setup }).use(router).mount(document.createElement('div'))
})
// Sheets load their components by dynamic import; waiting here keeps a late import from finishing
// after the test environment is gone.
afterAll(() => vi.dynamicImportSettled())

test.each([
  ['its button', () => tap('取消'), 'cancel'],
  ['the mask', () => sheet().closed(), 'close'],
  ['the back key', leaveTop, 'close'],
])('left by %s, a picker rejects and lets the back key go', async (_way, leave, how) => {
  // The handler turns the rejection into a value that can be compared, and is attached before the
  // sheet is left.
  const choice = pickers.openWeightSelector({ weight: 3 }).catch((by) => by)
  await leave()
  expect(await choice).toBe(how)
  expect(open()).toHaveLength(0)
  expect(leaveTop()).toBe(false)
})

describe('own riders', () => {
  const again = vi.fn()
  const ask = async () => {
    const choice = pickers.riderSelector({ orderId: 7, shopId: 301, again })
    // Marks a rejection as handled for tests that don't await the choice; `choice` itself still
    // rejects.
    choice.catch(() => {})
    await settle()
    // Wrapped in an object because an async function that returned the promise itself would wait
    // for the answer, before any test could tap.
    return { choice }
  }

  test('the sheet waits until an order is sent', async () => {
    const { choice } = await ask()
    tap('配送下单')
    expect(said()).toBe('请选择配送员')
    report('selected', { id: 5 })
    // Nothing listens yet: the sheet subscribes to `resetOrder` only with its first valid tap.
    eventBus.$emit('resetOrder')
    expect(open()).toHaveLength(1)
    tap('配送下单')
    expect(await choice).toEqual({ id: 5 })
    // The sheet belongs to order 7, so news of order 8 doesn't close it.
    eventBus.$emit('resetOrder', { id: '8' })
    expect(open()).toHaveLength(1)
    report('selected', { id: 6 })
    // The promise is already settled with rider 5, so a second tap can report rider 6 only through
    // `again`.
    tap('配送下单')
    expect(again.mock.calls, 'a failed dispatch is tried again').toEqual([[{ id: 6 }]])
    eventBus.$emit('resetOrder')
    expect(open()).toHaveLength(0)
  })

  test('while the order is being sent, the first step back leaves the sheet where it is', async () => {
    const { choice } = await ask()
    report('selected', { id: 5 })
    tap('配送下单')
    // A task that never settles keeps `isLoading` true, the condition under which `beforeClose`
    // may refuse to close.
    void underMask(() => new Promise(() => {}))
    await choice
    leaveTop()
    await settle()
    expect([open().length, isLoading.value, said()]).toEqual([1, true, '正在提交，再按一次返回'])
    // The hold works once per tap on the send button, so this second step ends both the sheet and
    // the mask.
    leaveTop()
    await settle()
    expect([open().length, isLoading.value]).toEqual([0, false])
  })

  test('without an answer of the service no sheet opens, and the reason is told once', async () => {
    call.mockRejectedValue({ message: '门店不存在' })
    // The picker shows the reply itself and rejects with "close" in its place, so the caller
    // doesn't receive the message again.
    await expect(pickers.riderSelector({ orderId: 7, shopId: 1, again })).rejects.toBe('close')
    expect(said()).toBe('门店不存在')
    expect(open()).toHaveLength(0)
  })
})

test('a recharge waits for an amount above 0', async () => {
  const choice = pickers.openAmountSelector({ closeOnClickItem: false })
  report('selected', { amount: 20, platform: 'wechat' })
  // `changed` replaces only the amount; "wechat" from the earlier choice must survive into the
  // answer.
  report('changed', { amount: 0 })
  tap('确认')
  expect(said()).toBe('请输入正确金额')
  report('changed', { amount: 30 })
  tap('确认')
  expect(await choice).toEqual({ amount: 30, platform: 'wechat' })
})

// The default reply lists no couriers and the text "1" counts as above 0, so the scanner opens
// instead of a list.
test('a Dada courier is scanned when the provider lists none', async () => {
  const choice = pickers.appointDaDaSelector({
    logistic: { tag: 'dadac', is_scan_appoint: '1' },
    shopId: 301,
  })
  await settle()
  report('marked', 'DD-12')
  expect(await choice).toEqual({ id: 'DD-12', name: '已指定骑手', phone: '' })
  await expect(pickers.appointDaDaSelector({ shopId: 301 })).rejects.toEqual({ message: '请求参数错误' })
})

// The value from a link stays encoded, as in AB%3D1. The text "null" is valid JSON, but reading
// `token` from it throws, which also gives an empty id. Plain tags keep the whole text, even a
// link.
test.each([
  ['shunfeng', 'https://q.example/?CUIDCode=AB%3D1&t=1', 'AB%3D1'],
  ['shunfengc', '{"token":"T9"}', 'T9'],
  ['bingex', 'CUIDCode=AB12', 'AB12'],
  ['bingex', 'https://q.example/?t=1', ''],
  ['bingex', 'null', ''],
  ['caosong', 'https://q.example/?CUIDCode=AB12', 'https://q.example/?CUIDCode=AB12'],
  ['dadaz', '0012', '0012'],
])('a courier of %s with the code %s is "%s"', (tag, text, code) => expect(courierCode(tag, text)).toBe(code))

test('a code that names nobody ends the search', async () => {
  const choice = pickers.appointShunfengSelector({ logisticTag: 'shunfeng', shopId: 301 })
  await settle()
  // Digits alone parse as a JSON number without a `token`, so the id is empty, the toast appears
  // and the scan rejects.
  report('marked', '6901234567892')
  await expect(choice).rejects.toBe('close')
  expect(said()).toBe('无效码')
})

describe('a refused dispatch', () => {
  test('with an empty wallet leads to the recharge, also when the number came as text', async () => {
    expect(await pickers.deliveryErrno({ errno: '8101', message: '余额 3 元' })).toBe(8101)
    expect(dialogs[0]).toMatchObject({ title: '余额不足', message: '余额 3 元' })
    dialogs[0]!.buttons.find(({ text }) => text === '去充值')!.tap()
    // Navigation finishes asynchronously after the tap, so the route is polled.
    await vi.waitFor(() => expect(router.currentRoute.value.name).toBe('wallet'))
  })

  test('is told in a dialog when it must be read, else in passing', async () => {
    expect(await pickers.deliveryErrno({ errno: 8182, message: '请查看' })).toBe(8182)
    expect(dialogs).toHaveLength(1)
    // Without an `errno` the result is 0, and the message goes to the toast while the dialog count
    // stays at one.
    expect(await pickers.deliveryErrno({ message: '超出配送范围' })).toBe(0)
    expect(dialogs).toHaveLength(1)
    expect(said()).toBe('超出配送范围')
  })
})
