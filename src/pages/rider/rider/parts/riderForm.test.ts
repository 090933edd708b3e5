/*
 * Drives the rider form through its popup and checks what it sends, which toasts and dialogs it
 * shows, and how its promise settles. `open` starts the form and returns that promise together
 * with `tap`, which presses a button of the topmost popup. The first tests need no popup and call
 * `readRules`, `readRider` and `findFault` directly. The spy on `$api.call`, the page body and the
 * store are renewed before each test, so answers set in one test don't reach the next.
 */
import { nextTick } from 'vue'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { $api } from '@/api'
import { dialogs } from '@/utils/dialog'
import { leaveTop } from '@/utils/layers'
import { popups } from '@/utils/popup'
import { toast } from '@/utils/toast'
import { openRiderForm } from './openRiderForm'
import { findFault, readRider, readRules } from './riderForm'

const call = vi.spyOn($api, 'call')
/**
 * The markup in the name and the mix of number and text in the shop ids matter to the tests of
 * deleting and saving.
 */
const rider = { id: 7, name: '<b>王</b>', phone: '13800138000', is_work: 1, shop_ids: [311, '312'] }
/**
 * `dispatch_type` is left out, so `hasDefault` is false, while shop type '0' turns `hasShops` on.
 */
const rules = readRules({ is_show_rider_operate: 1, work_mode: '1', shop_type: '0' })

beforeEach(() => {
  setActivePinia(createPinia())
  document.body.innerHTML = '<div id="app"></div><div id="page-popup"></div>'
  call.mockReset().mockResolvedValue({})
})

function open(who: object) {
  const closed = openRiderForm(who, rules)
  // The popup and the button are looked up at each tap, so a popup must be open by then.
  const tap = (text: string) =>
    popups.at(-1)!.options.options!.buttons!.find((button) => button.text === text)!.cb!()
  return { closed, tap }
}

// A missing setting becomes NaN, and every comparison with NaN is false. That switches off even
// `hasShops`, whose condition is `<= 0`.
test('without settings riders can only be looked at', () =>
  expect(Object.values(readRules({}))).toEqual([false, false, false, false]))

// The third phone fails by its second digit, 2, which is outside 3 to 9; the fourth has twelve
// digits instead of eleven. Shop ids of '0' count as no shop.
test.each([
  ['请输入骑手姓名', { name: '' }],
  ['请输入骑手手机号', { phone: '' }],
  ['请输入正确的骑手手机号', { phone: '12800138000' }],
  ['请输入正确的骑手手机号', { phone: '138001380001' }],
  ['请输入关联门店', { shop_ids: '0' }],
  [undefined, {}],
])('%s: %o', (fault, given) => expect(findFault(readRider({ ...rider, ...given }), true)).toBe(fault))

test('a rider keeps his shops though theirs could not be loaded; a refusal leaves the form open', async () => {
  const { closed, tap } = open(rider)
  const refusals = ['手机号已存在']
  // The first call that isn't for the list of riders takes the only message and fails with it, so
  // the second save goes through.
  call.mockImplementation(async (path) => {
    if (path === '/rider/rider/') return { data: { data: [rider] } }
    if (refusals.length) throw { message: refusals.pop() }
    return {}
  })
  tap('保存')
  await vi.waitFor(() => expect(toast.value?.text).toBe('手机号已存在'))
  tap('保存')
  await closed
  const { id, name, phone } = rider
  const fields = { id, name, phone, shop_ids: '311,312', is_default: 0 }
  const sent = call.mock.calls.filter(([path]) => path === '/rider/submit/')
  // Both attempts must carry the same fields: the refusal has cost the form nothing.
  expect(sent).toEqual(Array(2).fill(['/rider/submit/', fields]))
  expect(toast.value?.text).toBe('修改成功')
})

test('the name stands in the question as it is written', async () => {
  const { closed, tap } = open(rider)
  tap('删除')
  expect(dialogs[0]!.title).toContain('【&lt;b&gt;王&lt;/b&gt;】')
  // Nothing may be sent before the question is answered.
  expect(call).not.toHaveBeenCalled()
  dialogs[0]!.buttons[1]!.tap()
  await closed
  expect(call).toHaveBeenCalledWith('/rider/delete/', { id: 7 })
})

test('nobody goes off duty with open orders', async () => {
  const { closed, tap } = open(rider)
  // Answers the next call only: two open orders, given as text. The second tap gets the default
  // empty reply and so reaches the question.
  call.mockResolvedValueOnce({ data: '2' })
  tap('下岗')
  await vi.waitFor(() => expect(toast.value?.text).toBe('该骑手还有订单未完成'))
  // Lets the pending promise callbacks of the first tap finish before the second.
  await new Promise((resolve) => setTimeout(resolve))
  tap('下岗')
  await vi.waitFor(() => expect(dialogs).toHaveLength(1))
  dialogs[0]!.buttons[1]!.tap()
  await closed
  expect(call.mock.lastCall).toEqual(['/rider/workStatus/', { id: 7, is_work: 0 }])
})

test('nobody is held for long by an answer that never comes: the second step back leaves', async () => {
  const { closed, tap } = open(rider)
  const popup = popups.at(-1)!
  // This promise never settles, so the save stays under way for the rest of the test.
  call.mockReturnValueOnce(new Promise(() => {}))
  tap('保存')
  await nextTick()
  leaveTop()
  await nextTick()
  expect([popup.isEnded, toast.value?.text]).toEqual([false, '正在提交，再按一次返回'])
  leaveTop()
  await expect(closed).rejects.toBe('close')
})
