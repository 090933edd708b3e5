/*
 * Tests the answers to cancel requests, reminders and tips, and the calling off of couriers,
 * through the dialogs and sheets that ask for them. Replies come from a spy on `$api.call`, while
 * the helpers tap buttons and raise events directly on the newest dialog or open sheet. Most tests
 * start an action without awaiting it, act as the user, and only then look at the promise, because
 * it settles when the question or sheet is done. Dialogs, popups and the toast are shared by the
 * whole module, so they are emptied before each test.
 */
import { createPinia, setActivePinia } from 'pinia'
import { createApp } from 'vue'
import { beforeEach, describe, expect, test, vi } from 'vitest'
import { $api } from '@/api'
import { API_ELEME } from '@/config/settings'
import { useSettingStore } from '@/store/modules/setting'
import { dialogs, endDialogs } from '@/utils/dialog'
import { leaveTop } from '@/utils/layers'
import { endPopups, popups } from '@/utils/popup'
import { isLoading, toast } from '@/utils/toast'
import { ordersAsked } from '../changeOrder'
import OrderRemind from './OrderRemind.vue'
import { useOrderAnswers } from './useOrderAnswers'

const call = vi.spyOn($api, 'call')
/**
 * This can run before any Pinia exists: it only bundles functions, and those look up their store
 * when they are called.
 */
const answers = useOrderAnswers()
const refusal = { errno: 0, message: '该申请已处理' }

/** Waits until a tap has taken effect. */
const settle = () => new Promise((resolve) => setTimeout(resolve))
const said = () => toast.value?.text

const tapDialog = (text: string) =>
  dialogs
    .at(-1)!
    .buttons.find((button) => button.text === text)!
    .tap()
/**
 * An ended popup can still be in the list, so the last one that hasn't ended counts as the open
 * sheet.
 */
const sheet = () => popups.filter(({ isEnded }) => !isEnded).at(-1)
const tapSheet = (text: string) =>
  sheet()!.options.options!.buttons!.find((button) => button.text === text)!.cb!()
/**
 * Calls the handler that the sheet gave to its component, as if the component had emitted the
 * event.
 */
const report = (event: string, value: unknown) => sheet()!.options.events![event]!(value as never)

beforeEach(() => {
  document.body.innerHTML = '<div id="app"></div>'
  endPopups()
  dialogs.length = 0
  toast.value = undefined
  setActivePinia(createPinia())
  call.mockReset().mockResolvedValue({})
})

describe('agreeing to a request', () => {
  // With an empty `seen`, `isSameRequest` treats each mark as missing and accepts the order as it
  // is, so these tests depend on the sending alone.
  const agree = (orderId = 'e1024') => answers.agreeCancel({ orderId, status: 3, seen: {} })
  const sent = () => call.mock.calls.filter(([url]) => url.endsWith('/cancel/submit/'))
  beforeEach(() => void call.mockResolvedValue({ data: { id: 'e1024' } }))

  test('a double tap sends one answer, to the order’s own back end; a failure can be tried again', async () => {
    // The first reply answers the look at the order, the second refuses the submit. The other tap
    // gets `false` at once, because the order is already being changed.
    call.mockResolvedValueOnce({ data: { id: 'e1024' } }).mockRejectedValueOnce(refusal)
    expect(await Promise.allSettled([agree(), agree()])).toMatchObject([
      { reason: refusal },
      { value: false },
    ])
    expect(sent()).toEqual([[`${API_ELEME}/cancel/submit/`, { id: '1024', status: 3 }]])
    expect(await agree()).toBe(true)
    expect(said()).toBe('已同意取消申请')
  })

  test.each([
    ['the cancel button', () => tapDialog('取消'), 'cancel'],
    ['the mask', () => dialogs.at(-1)!.tapMask(), 'close'],
    ['a logout', endDialogs, 'close'],
  ])('left by %s, the question sends nothing and is asked again', async (way, leave, how) => {
    // This setting brings up the question and makes `agreeCancel` use `submitChange` instead of
    // `changeOrder`.
    useSettingStore().setSetting({ is_refund_confirm: '1' })
    const first = agree(way)
    // No wait is needed before leaving: `agreeCancel` runs without a pause up to the dialog, so
    // the dialog is already open here.
    leave()
    await expect(first).rejects.toBe(how)
    expect(call).not.toHaveBeenCalled()
    const second = agree(way)
    tapDialog('确认')
    expect(await second).toBe(true)
  })
})

describe('refusing a request', () => {
  const order = { id: '1024', source_cancel_id: 'r7' }

  test('needs a reason; a text typed after the choice counts', async () => {
    const refused = answers.refuseCancel(order, 'cancel_default')
    tapSheet('确认')
    const reason = { name: '', value: 99 }
    report('checked', reason)
    await settle()
    expect([said(), call.mock.calls]).toEqual(['请选择原因', []])

    // The sheet keeps a reference to the chosen object, so a name filled in later is what gets
    // sent. A handler that copied the choice would still hold the empty name and refuse again.
    reason.name = '已制作'
    await settle()
    tapSheet('确认')
    // The second tap comes while the first is still being sent and must not lead to a second
    // request.
    tapSheet('确认')
    await refused
    const fields = { id: '1024', status: 2, type: 99, content: '已制作', refund_id: 'r7' }
    expect(call.mock.calls).toEqual([['/cancel/submit/', fields]])
    expect(sheet()).toBeUndefined()
  })

  test('that fails says why and can be tried again, or left', async () => {
    // The failure has an `errno`, so the service has surely refused. The sheet therefore stays
    // open, and leaving it with its button rejects with "cancel".
    call.mockRejectedValueOnce(refusal)
    const refused = answers.refuseCancel({ id: '1025' }, 'cancel')
    report('checked', { name: '顾客误操作', value: 4 })
    tapSheet('确认')
    await settle()
    expect(said()).toBe('该申请已处理')
    tapSheet('取消')
    await expect(refused).rejects.toBe('cancel')
    expect(call).toHaveBeenCalledOnce()
  })
})

describe('the answer to a reminder', () => {
  // The last reminder is the one that is answered: "e7" goes out as id "7".
  const remind = ['e6', 'e7'].map((id) => ({ id, status: 0, content: '' }))
  const order = { id: 'e1025', remind }

  test('is the one that was typed last, and can’t be changed while it is sent', async () => {
    let reply!: (value: object) => void
    // The reply is held back so that the loading mask can be checked while the request is under
    // way.
    call.mockReturnValue(new Promise((resolve) => (reply = resolve)))
    const answered = answers.answerReminder(order)
    const { options, events } = sheet()!.options
    const root = document.createElement('div')
    // The real component is mounted with the options and events of the sheet, which proves that
    // its `change` event passes the value first and the text second, as the sheet expects.
    createApp(OrderRemind, { data: options!.data, onChange: events!.change }).mount(root)
    root.querySelectorAll<HTMLElement>('[role="radio"]')[1]!.click()
    await settle()
    const field = root.querySelector('input')!
    field.value = '马上到'
    field.dispatchEvent(new Event('input'))
    await settle()
    tapSheet('确认')
    const fields = { id: '7', type: 'custom', content: '马上到' }
    expect([call.mock.lastCall, isLoading.value]).toEqual([[`${API_ELEME}/remind/submit/`, fields], true])
    reply({})
    await answered
    expect([said(), isLoading.value]).toEqual(['催单回复成功', false])
  })

  test('closes its sheet when it is lost, as it may have arrived; a refused one can be sent again', async () => {
    // The first failure has an `errno` and leaves the sheet open. The second has none, so nobody
    // knows whether the answer arrived, and the sheet closes with a warning.
    call.mockRejectedValueOnce(refusal).mockRejectedValueOnce({ message: '网络开小差' })
    const lost = answers.answerReminder({ ...order, id: 'e1026' })
    tapSheet('确认')
    await settle()
    expect(said()).toBe('该申请已处理')
    tapSheet('确认')
    const fields = { id: '7', type: 'hasOut', content: '订单已发出，请耐心等待' }
    expect(call).toHaveBeenLastCalledWith(`${API_ELEME}/remind/submit/`, fields)
    await expect(lost).rejects.toBe('close')
    expect([sheet(), dialogs.at(-1)?.title]).toEqual([undefined, '操作可能已生效'])
    tapDialog('我知道了')
  })
})

describe('a tip', () => {
  async function confirm() {
    tapSheet('确认')
    await settle()
  }

  test('that fails can be paid again in the same sheet, and then counts', async () => {
    call.mockRejectedValueOnce({ errno: 5001, message: '余额不足' })
    const added = answers.addTipByDelivery({ id: 'e451201' }, 'e4512')
    report('select', { name: '不加', value: 0 })
    // The later choice replaces the first, and the typed text "5" becomes the number 5. The
    // delivery id "e451201" selects the back end and is sent as "451201".
    report('select', { type: 'input', value: '5' })
    await confirm()
    expect(said()).toBe('余额不足')
    await confirm()
    expect((await added).data).toEqual({ tip: 5 })
    expect(call).toHaveBeenLastCalledWith(`${API_ELEME}/delivery/tips/`, { delivery_id: '451201', tips: 5 })
    expect(sheet()).toBeUndefined()
  })

  test('without an answer may have been paid: none is paid again until a list shows it', async () => {
    call.mockRejectedValueOnce({ message: '网络开小差' })
    const lost = answers.addTipByDelivery({ id: '1' }, '5')
    report('select', { value: 5 })
    tapSheet('确认')
    await expect(lost).rejects.toBe('close')
    expect(dialogs.pop()?.title).toBe('操作可能已生效')

    // The call count stays at 1: the tap is stopped before anything is sent, and the sheet stays
    // open. Once `ordersAsked(false)()` has reported a newly loaded list, the same sheet can pay.
    const again = answers.addTipByDelivery({ id: '1' }, '5')
    report('select', { value: 5 })
    await confirm()
    expect([said(), call.mock.calls.length]).toEqual(['订单正在更新，请稍后再试', 1])
    ordersAsked(false)()
    await confirm()
    expect((await again).data).toEqual({ tip: 5 })
  })

  test('that is paid while the back key closes its sheet counts', async () => {
    const added = answers.addTipByDelivery({ id: '1' }, '4')
    report('select', { value: 5 })
    const paid = confirm()
    // The sheet is closed after the tap but before the reply. The promise must then resolve with
    // the tip, since rejecting would hide a payment that was made.
    leaveTop()
    await paid
    expect((await added).data).toEqual({ tip: 5 })
  })

  test('is given up with its sheet', async () => {
    const added = answers.addTipByDelivery({ id: '1' }, '4')
    sheet()!.closed()
    await expect(added).rejects.toBe('close')
  })
})

// A refusal can come inside an accepted reply, or as a failure with `errno` 8400, here as a text
// because `confirmCancel` compares it as a number. In both cases the promise must reject, or the
// caller would announce a success.
test.each([
  ['a provider’s refusal', { data: { code: 1, error_tips: '骑手已取货' } }, '配送取消失败', '我知道了'],
  ['a limit of the service', { errno: '8400', message: '请联系骑手' }, '', '关闭'],
])('couriers who are not called off: %s', async (_name, reply, title, button) => {
  if ('errno' in reply) call.mockRejectedValue(reply)
  else call.mockResolvedValue(reply)
  const done = vi.fn()
  answers.confirmCancel('', { order_id: '1' }).then(done, () => {})
  await settle()
  expect(dialogs[0]).toMatchObject({ title, buttons: [{ text: button }] })
  tapDialog(button)
  await settle()
  expect(done).not.toHaveBeenCalled()
})
