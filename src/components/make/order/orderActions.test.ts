/*
 * Checks how the sheets for assigning, deducting and reporting photos end, and how an amount in
 * yuan becomes fen. The sheet tests call the handlers given to the newest popup through `report`,
 * then look at the promise that the opener returned, at `sent` and at the toast and dialogs. The
 * last group mounts `DeductMoney` itself and types into its input. Toast, popups and dialogs are
 * shared module state, so they are cleared before each test.
 */
import { createPinia, setActivePinia } from 'pinia'
import { createApp, h, nextTick } from 'vue'
import { beforeEach, describe, expect, test, vi } from 'vitest'
import { $api } from '@/api'
import type { MakerOrder, MakerStaff } from '@/types/make'
import { dialogs } from '@/utils/dialog'
import { endPopups, popups } from '@/utils/popup'
import { service } from '@/utils/service'
import { isLoading, toast } from '@/utils/toast'
import DeductMoney from './DeductMoney.vue'
import { openDeductMoney, openOrderAction, openUploadMakeImage } from './orderActions'

const callSign = vi.spyOn($api, 'callSign')
const refusal = { code: 500, message: '订单状态已变更' }

const settle = () => new Promise((resolve) => setTimeout(resolve))
/**
 * Looks at `isEnded` and not at the length, as an ended sheet may still be listed.
 */
const isOpen = () => popups.some(({ isEnded }) => !isEnded)
/** Emits an event in place of the sheet's content. */
const report = (event: string, value: unknown) => popups.at(-1)!.options.events![event]!(value as never)
const sent = () => callSign.mock.calls.map(([, fields]) => fields)

beforeEach(() => {
  document.body.innerHTML = '<div id="app"></div>'
  endPopups()
  popups.length = 0
  dialogs.length = 0
  toast.value = undefined
  service.setMakeConfig({ access_token: 'maker' })
  setActivePinia(createPinia())
  callSign.mockReset().mockResolvedValue({ data: {} })
})

describe('sheets', () => {
  const member = { account_id: 5, real_name: '林晓' } as MakerStaff
  const order: MakerOrder = { order_id: 12, order_sn: '7', order_source_id: 'VE7', channel_tag: 'velmora' }

  test('a refused assignment can be tried again; a double tap sends one', async () => {
    callSign.mockRejectedValueOnce(refusal)
    // With `isTransfer` the order isn't looked up first, so `sent` holds nothing but assignments.
    const assigned = openOrderAction({ staffList: [member], order, isTransfer: true })
    report('confirmRider', member)
    report('confirmRider', member)
    await settle()
    expect([toast.value?.text, isOpen()]).toEqual([refusal.message, true])
    report('confirmRider', member)
    await assigned
    // Three taps, two requests: the second tap fell into the first request, and the third came
    // after its refusal.
    expect(sent()).toEqual(Array(2).fill({ order_id: 12, account_id: 5 }))
    expect([toast.value?.text, isOpen()]).toEqual(['指派成功', false])
  })

  test.each([
    ['goes to the chosen one after a yes', '确定', '指派成功'],
    ['stays with its maker after a no', '取消', undefined],
  ])('an order that somebody has begun meanwhile %s', async (_what, answer, told) => {
    // The search may return other orders too. The first row, 112, must be passed over: only the
    // second has the id 12 and tells who is making it.
    const rows = [
      { ...order, order_id: 112 },
      { ...order, status_desc: 'making', account_real_name: '周<若谷' },
    ]
    callSign.mockResolvedValueOnce({ data: { data: rows } })
    const assigned = openOrderAction({ staffList: [member], order })
    report('confirmRider', member)
    await settle()
    const search = { page: 1, page_size: 10, keyword: 'VE7', filter: 'order_source_id' }
    expect(sent()).toEqual([search])
    // The name contains '<' to show that it is escaped before it goes into the dialog's title.
    expect(dialogs[0]!.title).toContain('“周&lt;若谷”')
    dialogs[0]!.buttons.find(({ text }) => text === answer)!.tap()
    await assigned
    // `told` also marks the case with a yes: only then does an assignment follow the search.
    expect(sent().slice(1)).toEqual(told ? [{ order_id: 12, account_id: 5 }] : [])
    expect([toast.value?.text, isOpen()]).toEqual([told, false])
  })

  test('who has closed the sheet by then is asked nothing, but told who makes the order', async () => {
    const row = { ...order, status_desc: 'making', account_real_name: '周若谷' }
    // The sheet is closed while the lookup is still running, so its reply arrives when nobody can
    // answer a question any more.
    callSign.mockImplementationOnce(async () => {
      await settle()
      popups.at(-1)!.closed()
      return { data: { data: [row] } }
    })
    const assigned = openOrderAction({ staffList: [member], order })
    report('confirmRider', member)
    await expect(assigned).rejects.toBe('close')
    await settle()
    // `toMatchObject` compares array lengths: no dialog, and exactly one request, whose fields
    // don't matter here. That one is the lookup, so nothing was assigned.
    expect([dialogs, sent(), toast.value?.text]).toMatchObject([[], [{}], '订单未指派，周若谷已开始制作'])
  })

  test.each([
    ['still waits', [{ ...order, status_desc: 'wait' }]],
    ['isn’t found', []],
  ])('an order that %s is assigned without a question', async (_what, data) => {
    callSign.mockResolvedValueOnce({ data: { data } })
    const assigned = openOrderAction({ staffList: [member], order: { ...order, order_source_id: '' } })
    report('confirmRider', member)
    await assigned
    // This time the search goes by `order_sn`, with '7', and the assignment follows directly.
    expect(sent()).toMatchObject([
      { keyword: '7', filter: 'order_sn' },
      { order_id: 12, account_id: 5 },
    ])
  })

  test('pay is deducted once: without an amount nothing is sent, without an answer the master looks first', async () => {
    // Closing rejects the promise. The `catch` turns the reason into a value, which the last line
    // compares with 'close'.
    const ended = openDeductMoney('12').catch((by) => by)
    report('confirmDeduct', { deduct_money: '' })
    await settle()
    expect([toast.value?.text, isOpen(), sent()]).toEqual(['请输入扣款金额', true, []])
    // Unlike `refusal`, this failure has no `code`: the deduction may or may not have been made. A
    // retry could deduct twice, so a dialog ends the sheet.
    callSign.mockRejectedValueOnce({ message: '网络开小差' })
    report('confirmDeduct', { deduct_money: 350 })
    await settle()
    expect(sent()).toEqual([{ order_id: '12', deduct_amount: 350 }])
    dialogs[0]!.buttons[0]!.tap()
    expect([await ended, isOpen(), isLoading.value]).toEqual(['close', false, false])
  })

  test('a refused report ends the sheet and tells why', async () => {
    callSign.mockRejectedValueOnce(refusal)
    const ended = openUploadMakeImage({ order_id: 'e12' } as MakerOrder)
    // A photo may have its address in `src` or in `url`; the report takes either.
    report('finishUpload', [{ src: 'a' }, { url: 'b' }])
    // The opener handles the refusal itself: its promise resolves, and only the toast tells of the
    // failure.
    expect(await ended).toBeUndefined()
    expect(sent()).toEqual([{ order_id: 'e12', report: ['a', 'b'] }])
    expect(toast.value?.text).toBe(refusal.message)
  })
})

describe('an amount to deduct', () => {
  // Resolves with the amount emitted, or undefined if the component refused it. The first wait
  // lets the reply with `perf` arrive, as the limit comes from it. Setting `value` alone tells Vue
  // nothing, hence the input event.
  async function confirm(yuan: string, perf?: object) {
    callSign.mockResolvedValue({ data: perf })
    const onConfirmDeduct = vi.fn()
    const root = document.createElement('div')
    createApp(() => h(DeductMoney, { orderId: 1, onConfirmDeduct })).mount(root)
    await settle()
    const input = root.querySelector('input')!
    input.value = yuan
    input.dispatchEvent(new Event('input'))
    await nextTick()
    root.querySelector<HTMLElement>('.btn-primary')!.click()
    return onConfirmDeduct.mock.calls[0]?.[0].deduct_money
  }
  // In fen, like the result: 500 is 5 yuan, so '5' is just allowed and '5.01' is too much.
  const perf = { perf_amount: '500' }

  // 1.15 * 100 is 114.99999999999999 in floating point, yet exactly 115 is expected. Fractions of
  // a fen are kept (123.4), and an empty input stays empty instead of becoming 0.
  test.each([
    ['5', 500],
    ['1.15', 115],
    ['1.234', 123.4],
    ['0', 0],
    ['', ''],
  ])('of "%s" yuan is %s fen', async (yuan, fen) => expect(await confirm(yuan, perf)).toBe(fen))

  test('is no more than the order earned, where that is known', async () => {
    expect(await confirm('5.01', perf)).toBeUndefined()
    expect(toast.value?.text).toBe('扣款金额不能大于绩效金额')
    // Here the reply has no data, so there is no limit to compare with.
    expect(await confirm('5.01')).toBe(501)
  })
})
