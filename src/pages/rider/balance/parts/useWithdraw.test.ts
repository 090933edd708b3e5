/*
 * Runs `useWithdraw` without its form and checks what is sent, what the toast says and whether the
 * sheet ends. `open` takes the newest entry of `popups` and works it through its options and
 * events. `$api.call` is a spy, so a test can choose between success, a refusal with `errno` and a
 * failure without one.
 */
import { createApp } from 'vue'
import { beforeEach, expect, test, vi } from 'vitest'
import { routerKey, type Router } from 'vue-router'
import { $api } from '@/api'
import { dialogs } from '@/utils/dialog'
import { popups } from '@/utils/popup'
import { toast } from '@/utils/toast'
import { useWithdraw } from './useWithdraw'

const call = vi.spyOn($api, 'call')
const push = vi.fn()
const settled = () => new Promise((resolve) => setTimeout(resolve))
const sent = () => call.mock.calls.map(([, fields]) => fields)

beforeEach(() => {
  document.body.innerHTML = '<div id="app"></div>'
  // Both arrays are shared between tests, so they are emptied in place; `dialogs[0]` is then the
  // running test's own.
  popups.length = dialogs.length = 0
  toast.value = undefined
  vi.clearAllMocks()
  call.mockResolvedValue({})
})

/** Opens the sheet of a rider. `amount` is what the merchant owes the rider, in fen. */
function open(amount: number | string) {
  const app = createApp({}).provide(routerKey, { push } as unknown as Router)
  // `useRouter` injects the router, which outside a component needs the context of an app.
  const { withdraw } = app.runWithContext(() => useWithdraw())
  const ended = withdraw({ id: 7, amount }).catch((by) => by)
  const { options = {}, events = {} } = popups.at(-1)!.options
  return {
    ended,
    type: (typed: string) => events.changed!(typed as never),
    confirm: () => options.buttons![1]!.cb!(),
  }
}

test.each([
  ['1230', undefined, '12.3'],
  [1230, '12.30', '12.30'],
  [1230, '0.001', '0.001'],
])('of %s fen the typed %s is settled as it stands', async (owed, typed, amount) => {
  const { type, confirm, ended } = open(owed)
  if (typed) type(typed)
  confirm()
  // A second tap while the first is being sent must not settle twice: `sent()` holds one entry.
  confirm()
  await ended
  expect(sent()).toEqual([{ id: 7, amount }])
  expect(toast.value?.text).toBe('结算成功')
})

// Owing -500 fen gives a balance of -5, so 0.01 is above zero but more than the balance. Owing 0
// leaves the amount empty, which counts as 0.
test.each([
  [1230, '12.31', '结算金额不能大于当前余额'],
  [1230, '', '请输入提现金额'],
  [0, undefined, '请输入提现金额'],
  [-500, '0.01', '结算金额不能大于当前余额'],
])('of %s fen the typed %s is refused', async (owed, typed, answer) => {
  const { type, confirm } = open(owed)
  if (typed !== undefined) type(typed)
  confirm()
  await settled()
  expect([toast.value?.text, popups.at(-1)!.isEnded, sent()]).toEqual([answer, false, []])
})

test.each([
  ['goes to look', 1, [[{ name: 'riderCash' }]]],
  ['taps it away', 0, []],
])(
  'after a refusal it can be tried again; without an answer the merchant %s',
  async (_way, button, pushed) => {
    const { confirm, ended } = open(1230)
    call.mockRejectedValueOnce({ errno: 2, message: '余额不足' })
    confirm()
    await settled()
    expect([toast.value?.text, popups.at(-1)!.isEnded]).toEqual(['余额不足', false])
    // Without `errno` the answer counts as lost, so a dialog opens instead of the sheet staying
    // for another try.
    call.mockRejectedValueOnce({ message: '网络开小差' })
    confirm()
    await settled()
    dialogs[0]!.buttons[button]!.tap()
    expect(await ended).toBe('close')
    expect(popups.at(-1)!.isEnded).toBe(true)
    expect(push.mock.calls).toEqual(pushed)
  },
)
