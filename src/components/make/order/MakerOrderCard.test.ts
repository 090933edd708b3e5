/*
 * Mounts single order cards and checks which buttons a role sees and what a tap sets off. `signIn`
 * sets the role in the store, `draw` mounts a card, and `tap` presses a button by its text. The
 * outcome is then read from `asked` (requests), `push` (navigation), `renew` (list reloads) and
 * the shared toast, dialog and popup state. Sign in before drawing, and wait with `settle` before
 * checking anything that follows a reply.
 */
import { createPinia, setActivePinia } from 'pinia'
import { createApp, h, type App } from 'vue'
import { routerKey, type Router } from 'vue-router'
import { afterAll, afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { DAL } from '@/api/DAL'
import { useFresh } from '@/composables/useFresh'
import { useAccountStore } from '@/store/modules/account'
import { useMakeStore } from '@/store/modules/make'
import { useSettingStore } from '@/store/modules/setting'
import type { MakerOrder, MakeStatus } from '@/types/make'
import { dialogs } from '@/utils/dialog'
import { popups } from '@/utils/popup'
import { service } from '@/utils/service'
import { toast } from '@/utils/toast'
import { readOrder } from '../orders'
import MakerOrderCard from './MakerOrderCard.vue'

const callSign = vi.spyOn(DAL, 'callSign')
const push = vi.fn()
const renew = vi.fn()

const order: MakerOrder = { order_id: '123', order_sn: '7', channel_tag: 'eleme', disable_delivery: 0 }

/**
 * The raw order goes through `readOrder` first, so the tests cover that conversion too. `fields`
 * override the defaults of `order`. `tap` needs the exact trimmed text and throws if there is no
 * such button, so a missing button can't pass unnoticed.
 */
function draw(status: MakeStatus, fields: Partial<MakerOrder> = {}) {
  const root = document.createElement('div')
  const item = readOrder({ ...order, ...fields })
  createApp(() => h(MakerOrderCard, { item, status }))
    .provide(routerKey, { push } as unknown as Router)
    .mount(root)
  const buttons = [...root.querySelectorAll('button')]
  return {
    root,
    texts: buttons.map((button) => button.textContent.trim()),
    tap: (text: string) => buttons.find((button) => button.textContent.trim() === text)!.click(),
  }
}

const signIn = (login: { role_type: number | string; duty_status?: number | string }) =>
  void Object.assign(useMakeStore().loginMake, login)
/** The requests to the production service, each as path and fields. */
const asked = () =>
  callSign.mock.calls.map(([url, fields]) => [url.replace(/^.*(?=\/\w+\/\w+\/$)/, ''), fields])
/**
 * A timer runs only after the queued promise callbacks, so the mocked replies and the steps
 * chained to them are done by then.
 */
const settle = () => new Promise((resolve) => setTimeout(resolve))

/** The list that shows the cards, and is reloaded after changes. */
let list: App
beforeEach(async () => {
  document.body.innerHTML = '<div id="app"></div>'
  // These arrays belong to the imported modules and outlast a test. They are emptied in place, as
  // the modules keep using the same arrays.
  popups.length = 0
  dialogs.length = 0
  toast.value = undefined
  service.setMakeConfig({ access_token: 'maker' })
  // Must precede the store calls below: they use the active pinia, and the getter is replaced on
  // that one store instance.
  setActivePinia(createPinia())
  useSettingStore().setSetting({ quick_delivery: '1' })
  vi.spyOn(useAccountStore(), 'supportOrderDelivery', 'get').mockReturnValue(true)
  // The reset also drops one-time replies that a test left unused, so the default reply has to be
  // set again after it.
  callSign.mockReset().mockResolvedValue({ code: 200, data: {} })
  push.mockReset()
  renew.mockReset()
  // Renders nothing. It only registers `renew` the way a real list would, so that the tests can
  // count reloads.
  list = createApp({ setup: () => (useFresh(renew), () => null) })
  list.mount(document.createElement('div'))
  await settle()
})
// `renew` is shared by all tests: a list left mounted could count a later test's reload a second
// time.
afterEach(() => list.unmount())

// Parts of a sheet that are still loading would fail after the test environment is gone.
afterAll(() => vi.dynamicImportSettled())

describe('what the card offers', () => {
  const hint = { exception_desc: '订单已修改' }
  // Roles occur as numbers and as strings, and both must work. The texts are compared in the order
  // of the buttons. For example, a maker (2) gets '暂不做' only for an order with an
  // `exception_desc`, while the master (1) gets '转单' for the same order.
  test.each<[role: number | string, MakeStatus, Partial<MakerOrder>, string[]]>([
    ['2', 'wait', hint, ['立即制作']],
    ['2', 'making', {}, ['完成']],
    ['2', 'making', hint, ['完成', '暂不做']],
    ['2', 'complete', hint, ['一键配送下单', '配送下单']],
    ['2', 'complete', { disable_delivery: '1' }, []],
    [1, 'wait', {}, ['指派接单']],
    [1, 'making', hint, ['转单']],
    [1, 'complete', { deduct_status: '0' }, ['效果图', '扣款']],
    [1, 'complete', { deduct_status: '1' }, ['效果图', '已扣款']],
    [0, 'complete', {}, ['扣款']],
  ])('to role %s, %s, with %o', (role_type, status, fields, texts) => {
    signIn({ role_type })
    expect(draw(status, fields).texts).toEqual(texts)
  })

  test('nobody calls couriers without the right', () => {
    // Replaces the answer true from `beforeEach`. The same role and status offer two buttons in
    // the table above.
    vi.spyOn(useAccountStore(), 'supportOrderDelivery', 'get').mockReturnValue(false)
    signIn({ role_type: 2 })
    expect(draw('complete').texts).toEqual([])
  })
})

test('remarks and names run no markup', () => {
  signIn({ role_type: 2 })
  const { root } = draw('making', {
    user_remark: '<img src=x>',
    goods_item: [{ id: 1, goods_name: '<i>蛋糕</i>', number: 1 }],
  })
  // Rendered as markup, the tags would be elements and missing from `textContent`. Finding them
  // there literally shows that they were output as text.
  expect(root.textContent).toContain('<img src=x>')
  expect(root.textContent).toContain('<i>蛋糕</i>')
})

describe('a maker', () => {
  test('who is off duty begins and finishes nothing, but may put an order aside', async () => {
    signIn({ role_type: 2, duty_status: '2' })
    draw('wait').tap('立即制作')
    const { tap } = draw('making', { exception_desc: '订单已修改' })
    tap('完成')
    expect(toast.value?.text).toBe('您已下班，请上班后进行制作')
    expect(asked()).toEqual([])
    tap('暂不做')
    await settle()
    // The only request comes from the last tap. The id '123' of the order is sent as the number
    // 123.
    expect(asked()).toEqual([['/staff/pause/', { order_id: 123 }]])
    expect(renew).toHaveBeenCalledOnce()
  })

  test('is asked first where a courier is on the way; a double tap begins once', async () => {
    signIn({ role_type: 2 })
    const { tap } = draw('wait', { order_status: 'pickup' })
    tap('立即制作')
    expect(asked()).toEqual([])
    // The last button is the one that confirms. Until it is tapped, nothing has been sent.
    dialogs[0]!.buttons.at(-1)!.tap()
    await settle()
    expect(asked()).toEqual([['/staff/making/', { order_id: 123 }]])

    const free = draw('wait')
    free.tap('立即制作')
    free.tap('立即制作')
    await settle()
    // One request from the confirmed order above and one from the double tap. A third would mean
    // that the second tap got through.
    expect(asked()).toHaveLength(2)
  })

  test('who is refused sees the list as it is now', async () => {
    signIn({ role_type: 2 })
    callSign.mockRejectedValueOnce({ message: '订单不存在或已被他人接单' })
    draw('wait').tap('立即制作')
    await settle()
    expect(toast.value?.text).toBe('订单不存在或已被他人接单')
    // The reload follows a failure as well, since the refusal shows that the listed order is out
    // of date.
    expect(renew).toHaveBeenCalledOnce()
  })

  test('finishes at once only where no photos are needed', async () => {
    signIn({ role_type: 2 })
    draw('making', { upload_done_photo: '2' }).tap('完成')
    await settle()
    // `toEqual` ignores undefined properties, so this passes whether `report` is left out or
    // undefined.
    expect(asked()).toEqual([['/staff/complete/', { order_id: 123, report: undefined }]])
    draw('making', { upload_done_photo: 1 }).tap('完成')
    await settle()
    // Still the one request of the first card: the second opened a sheet instead. `renew` stays at
    // one call too, as nothing has changed for that order yet.
    expect(asked()).toHaveLength(1)
    expect(popups).toHaveLength(1)
    expect(renew).toHaveBeenCalledOnce()
  })

  test('finds the order under the id that the order list has for it', () => {
    signIn({ role_type: 2 })
    draw('complete').tap('配送下单')
    // Requests to the production service carry 123, but the detail page needs 'e123'.
    expect(push.mock.calls[0]![0]).toMatchObject({ name: 'orderDetail', query: { orderId: 'e123' } })
  })
})

describe('the master hands an order to', () => {
  // The reply is the same for every request that follows. In the 'wait' case it also answers the
  // order lookup, where no row has this order's id, so the assignment goes on without a question.
  const offer = async (data: object[], status: MakeStatus = 'wait') => {
    signIn({ role_type: 1 })
    callSign.mockResolvedValue({ code: 200, data: { data } })
    draw(status).tap(status === 'wait' ? '指派接单' : '转单')
    await settle()
  }
  const off = { account_id: 1, duty_status: '2' }
  const busy = { account_id: 2, duty_status: '3' }

  test('staff who are on duty', async () => {
    await offer([off, busy])
    // `off` is filtered out on the client: the service returned both.
    expect(popups[0]!.options.options).toEqual({ staffList: [busy] })
  })

  test.each<[MakeStatus, string, string[]]>([
    [
      'wait',
      'once nobody has begun it',
      ['/manager/staff_list/', '/maker/order_list/', '/manager/assign_order/'],
    ],
    ['making', 'though somebody makes it', ['/manager/staff_list/', '/manager/assign_order/']],
  ])('the one who is chosen ("%s": %s)', async (status, _when, paths) => {
    await offer([busy], status)
    // Calls the handler directly, as the sheet's content would after a choice. `_when` only
    // completes the test's title.
    popups[0]!.options.events!.confirmRider!(busy as never)
    await settle()
    expect(asked().map(([path]) => path)).toEqual(paths)
  })

  test('nobody who is off duty', async () => {
    await offer([off])
    // The service did return staff, but none is left after the filter: a toast is enough. With no
    // staff at all, the next test expects a dialog.
    expect([popups.length, toast.value?.text]).toEqual([0, '暂无上班员工'])
  })

  test('nobody, where there is none: new staff are one tap away', async () => {
    await offer([], 'making')
    expect(dialogs[0]!.title).toBe('暂无可转员工')
    dialogs[0]!.buttons.at(-1)!.tap()
    await settle()
    expect(push).toHaveBeenCalledExactlyOnceWith({ name: 'makeGradeType' })
  })
})
