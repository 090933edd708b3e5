/*
 * Checks what becomes of a scanned ticket: which request is sent, what the user sees and hears,
 * and when the scanner starts again. Service, speech, sound and statistics are spies, and the
 * clock is moved by hand. `open` runs the code in an effect scope, and stopping that scope stands
 * for leaving the page.
 */
import { createPinia, setActivePinia } from 'pinia'
import { effectScope } from 'vue'
import { afterAll, afterEach, beforeEach, expect, test, vi } from 'vitest'
import { $api } from '@/api'
import { API_ELEME } from '@/config/settings'
import { useSettingStore } from '@/store/modules/setting'
import type { Failure } from '@/types/reply'
import { dialogs, endDialogs } from '@/utils/dialog'
import { player } from '@/utils/player'
import { Statistic } from '@/utils/statistic'
import { toast } from '@/utils/toast'
import { useTickets } from './useTickets'

vi.useFakeTimers()
afterAll(() => void vi.useRealTimers())

const call = vi.spyOn($api, 'call')
const speak = vi.spyOn(player, 'play')
const sound = vi.spyOn(player, 'playLocalAudio')
const counted = vi.spyOn(Statistic, 'eventTrig')
const restart = vi.fn()

let scope: ReturnType<typeof effectScope>
const open = () => (scope = effectScope()).run(() => useTickets(restart))!

beforeEach(() => {
  vi.clearAllMocks()
  setActivePinia(createPinia())
  // This setting is sent along as `scan`, which the first test expects to be 1.
  useSettingStore().setSetting({ scan_delivery: 1 })
  toast.value = undefined
  // The answers are set anew because some tests replace them with a refusal or with speech that
  // doesn't end by itself.
  call.mockResolvedValue({ message: '128号订单发单成功' })
  speak.mockResolvedValue()
  sound.mockResolvedValue()
  counted.mockReturnValue()
})
afterEach(() => {
  scope.stop()
  // Open alerts are shared between tests and would be counted in the next one.
  endDialogs()
})

// One or two zeros followed by 2 or 4 lead to the second back end: 0212 and 0045 match, 2012 lacks
// the zero and 0123 goes on with 1. The type is 2 for a QR code and 1 for any other format.
test.each([
  ['0212', 'qr', `${API_ELEME}/order/autoForApp/`, 2],
  ['0045', 'code128', `${API_ELEME}/order/autoForApp/`, 1],
  ['2012', 'ean13', '/order/auto/', 1],
  ['0123', 'qr', '/order/auto/', 2],
] as const)('the ticket %s (%s) goes to %s', async (code, format, path, type) => {
  const { lines, take } = open()
  await take(code, format)
  expect(call.mock.lastCall).toEqual([path, { code, type, scan: 1 }, 'get'])
  expect(lines.value).toEqual({ text: '128号订单发单成功', note: '继续扫描下一张小票' })
  expect(sound).toHaveBeenCalledOnce()
  expect(speak).not.toHaveBeenCalled()
  expect(restart).toHaveBeenCalledOnce()
})

test('a ticket that stays in view is sent once, also while the next one is being sent', async () => {
  const { take } = open()
  await take('7001', 'qr')
  await take('7001', 'qr')
  await vi.advanceTimersByTimeAsync(9900)
  await take('7002', 'qr')
  // Now 10.1 seconds have passed since the first ticket but only 0.2 since the second, which must
  // still count as known.
  await vi.advanceTimersByTimeAsync(200)
  await take('7002', 'qr')
  expect(call.mock.calls.map(([, fields]) => (fields as { code: string }).code)).toEqual(['7001', '7002'])
})

test.each<[why: string, failure: Failure, text: string, note: string, isLink?: boolean]>([
  ['it is on its way', { errno: 9012, message: '已发配送' }, '已发配送', ''],
  [
    'nobody is to be called',
    { errno: 9006, message: '没有默认配送' },
    '没有默认配送',
    '点击设置默认配送',
    true,
  ],
  ['the provider refuses', { errno: 8182, message: '重量需<20kg' }, '发单失败', '重量需<20kg'],
  ['anything else', { errno: 500, message: '服务繁忙' }, '发单失败', '服务繁忙'],
  // The order may have been dispatched, so nobody should call a second courier.
  ['no answer came', { message: '网络开小差' }, '可能已发单，请先核对订单', '网络开小差'],
])('a ticket that is not sent says why: %s', async (_why, failure, text, note, isLink) => {
  // Speech stays unfinished until `end` is called, so the state during it can be checked.
  let end = () => {}
  speak.mockReturnValue(new Promise((resolve) => (end = resolve)))
  call.mockRejectedValue(failure)
  const { lines, take } = open()
  const taken = take('7001', 'qr')
  expect(lines.value).toEqual({ text: '发单中...', note: '' })
  await vi.advanceTimersByTimeAsync(0)
  expect(lines.value).toEqual({ text, note, ...(isLink && { isLink }) })
  expect(speak).toHaveBeenCalledWith(failure.message)
  // The alert gets escaped text, while the spoken message above is the raw one.
  expect(dialogs.map(({ message }) => message)).toEqual(failure.errno === 8182 ? ['重量需&lt;20kg'] : [])
  // The next scan waits until the reason has been spoken.
  expect(restart).not.toHaveBeenCalled()
  end()
  await taken
  expect(restart).toHaveBeenCalledOnce()
})

test.each<[what: string, failure: Failure, text?: string, title?: string]>([
  ['a refusal', { errno: 9012, message: '已发配送' }, '已发配送'],
  ['that the order may be on its way', { message: '网络开小差' }, undefined, '操作可能已生效'],
])('who has left hears nothing more, but sees %s', async (_what, failure, text, title) => {
  call.mockRejectedValue(failure)
  const { take } = open()
  const taken = take('7001', 'qr')
  // Leaves while the request is still pending, so the failure arrives after the page is gone.
  scope.stop()
  await taken
  // Each row expects either a toast or a dialog; the undefined value shows that the other one
  // stays away.
  expect([toast.value?.text, dialogs[0]?.title]).toEqual([text, title])
  expect(speak).not.toHaveBeenCalled()
  expect(restart).not.toHaveBeenCalled()
})
