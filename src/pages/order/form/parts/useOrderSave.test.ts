/*
 * Follows a save from `onSubmit()` to its request, toast and route, with the service, `settle` and
 * the user's answers under the test's control. `open()` mounts `useOrderSave()` with a working
 * router and a store that holds a complete order. Pinia is renewed before each test but not by
 * `open()`, so a second `open()` in one test meets the same store. Promises held open in `settle`
 * or `call` let a test change the page, or leave or reopen the form, in the middle of a save.
 */
import { createPinia, type Pinia } from 'pinia'
import { createApp } from 'vue'
import { createMemoryHistory, createRouter, type Router } from 'vue-router'
import { beforeEach, expect, test, vi } from 'vitest'
import { $api } from '@/api'
import { useOrderFormStore } from '@/store/modules/orderForm'
import type { OrderFormRecord } from '@/types/orderForm'
import { dialogs, endDialogs } from '@/utils/dialog'
import { changePage, whileHere } from '@/utils/layers'
import { endLoading, isLoading, toast } from '@/utils/toast'
import type { EditedOrder } from './orderRequest'
import { useOrderSave } from './useOrderSave'

const call = vi.spyOn($api, 'call')
let router: Router
let form: ReturnType<typeof useOrderFormStore>
let settle: () => Promise<void>
let pinia: Pinia
let leave: () => void

/** Opens the form with an order that is ready to be saved. */
async function open(record: Partial<OrderFormRecord> = {}, order: EditedOrder = {}, mergedId = '') {
  const routes = ['/', '/orderForm', '/orderDelivery'].map((path) => ({
    path,
    name: path.slice(1),
    component: {},
  }))
  router = createRouter({ history: createMemoryHistory(), routes })
  // A step back from here ends at '/', which is how the tests see that the form was closed.
  await router.push('/orderForm')
  const times = () => ({ delivery_time: 100, delivery_end: 200 })
  let save!: ReturnType<typeof useOrderSave>
  const setup = () => {
    form = useOrderFormStore()
    Object.assign(form.getForm, {
      map_address: '文华苑',
      real_name: '周小满',
      phone: '13812345678',
      ...record,
    })
    const about = { order: () => order, isEleme: false, isCopy: false, mergedId }
    // `settle` is looked up only when the save calls it. `send` is `form.create` for stored orders
    // too, so merging with the service's news plays no part here.
    save = useOrderSave({ ...about, settle: () => settle(), send: form.create, times })
    return () => null
  }
  const app = createApp({ setup }).use(pinia).use(router)
  app.mount(document.createElement('div'))
  leave = () => app.unmount()
  return save
}

const place = () => router.currentRoute.value.fullPath
const isAt = (path: string) => vi.waitFor(() => expect(place()).toBe(path))
const posts = () => call.mock.calls.filter(([path]) => path === '/order/edit/').length
async function tap(text: string) {
  await vi.waitFor(() => expect(dialogs).toHaveLength(1))
  dialogs[0]!.buttons.find((button) => button.text === text)!.tap()
}

beforeEach(() => {
  pinia = createPinia()
  settle = async () => {}
  dialogs.length = 0
  toast.value = undefined
  call.mockReset()
  call.mockResolvedValue({ data: { id: 77 } })
})

test('a saved order leaves the form empty and goes back', async () => {
  const { onSubmit } = await open()
  await Promise.all([onSubmit(false), onSubmit(false)])
  expect(posts()).toBe(1)
  expect([form.getForm.real_name, toast.value?.text]).toEqual(['', '订单保存成功'])
  await isAt('/')
})

test('its couriers take the place of the form', async () => {
  const { onSubmit } = await open()
  await onSubmit(true)
  await isAt('/orderDelivery?orderId=77&page=OrderIndex')
})

test('who has left the form is told that its couriers weren’t called', async () => {
  const { onSubmit } = await open()
  const saving = onSubmit(true)
  // Once the app is unmounted, `end()` returns false: the page can't lead on to the couriers any
  // more, and the toast has to say what was left undone.
  leave()
  await saving
  expect(toast.value?.text).toBe('订单保存成功，尚未发单')
})

test('an order in a merged one is sent with all of them', async () => {
  // The answer still has id 77, but `mergedId` comes first.
  const { onSubmit } = await open({ id: 5 }, {}, 'e99')
  await onSubmit(true)
  await isAt('/orderDelivery?orderId=e99&page=OrderIndex')
})

test('what has become impossible since the last look at the order is not sent', async () => {
  // The first check passes; the address vanishes in `settle`, and the second check, made after it,
  // stops the save.
  settle = async () => void (form.getForm.map_address = '')
  const { onSubmit } = await open({ id: 5 })
  await onSubmit(false)
  expect([toast.value?.text, posts()]).toEqual(['请选择收货人地址', 0])
})

test('an answer without the order means that it is saved all the same', async () => {
  // Without an id there is nothing to call couriers for, so even `onSubmit(true)` just goes back.
  call.mockResolvedValue({})
  const { onSubmit } = await open()
  await onSubmit(true)
  expect(form.getForm.real_name).toBe('')
  await isAt('/')
})

test('a refused order stays as it was typed', async () => {
  // With an `errno` the service has answered and refused, unlike the bare message of a lost answer
  // further down.
  call.mockRejectedValue({ errno: 0, message: '超出配送范围' })
  const { onSubmit, isSending } = await open()
  await onSubmit(false)
  expect([form.getForm.real_name, toast.value?.text, isSending.value]).toEqual([
    '周小满',
    '超出配送范围',
    false,
  ])
})

test('who steps back before the shops are there finds the order in its form', async () => {
  let come = () => {}
  settle = () => whileHere(new Promise((resolve) => (come = resolve)))
  const { onSubmit } = await open()
  const saving = onSubmit(false)
  await vi.waitFor(() => expect(form.saving).toBeDefined())
  // `form.saving` is set by now, so giving up must not empty the record. The wait in `settle` then
  // ends with the page, before any request.
  form.giveUp()
  changePage({ key: 'orders', isBrowser: false })
  come()
  await saving
  const told = toast.value?.text
  expect([form.getForm.real_name, posts(), told]).toEqual(['周小满', 0, '“周小满”的订单未保存，请重新操作'])
})

test.each([
  ['goes on', {}, true, '订单保存成功'],
  ['ends with a word if it needs a question', { is_group: 1 }, true, '“周小满”的订单未保存，请重新操作'],
  ['ends with a word if the order can’t be read', {}, false, '“周小满”的订单未保存，网络开小差'],
])('the save of a stored order whose user has left %s', async (how, order, isRead, word) => {
  let come = () => {}
  settle = () =>
    new Promise((done, failed) => (come = () => (isRead ? done() : failed({ message: '网络开小差' }))))
  const { onSubmit } = await open({ id: 5 }, order)
  const saving = onSubmit(false)
  changePage({ key: how, isBrowser: false })
  // Another order is in the form by then.
  form.takeUp(false)
  come()
  await saving
  expect([toast.value?.text, dialogs]).toEqual([word, []])
  const sent = call.mock.calls.flatMap(([path, fields]) => (path === '/order/edit/' ? [fields] : []))
  // The save keeps the record it began with, so id 5 is sent and not the order now in the form. In
  // the other cases the empty list must match exactly: no request at all.
  expect(sent).toMatchObject(how === 'goes on' ? [{ id: '5', real_name: '周小满' }] : [])
})

test('the save of an order whose user has left covers nothing, and a refusal names the order', async () => {
  let [come, refuse] = [() => {}, () => {}]
  settle = () => new Promise((resolve) => (come = resolve))
  const refusal = { errno: 0, message: '订单已完成' }
  call.mockReturnValue(new Promise((_, reject) => (refuse = () => reject(refusal))))
  const { onSubmit } = await open({ id: 5 })
  const saving = onSubmit(false)
  expect(isLoading.value).toBe(true)
  changePage({ key: 'elsewhere', isBrowser: false })
  // The mask over the former page is taken away here. The request that follows must not put it up
  // again over the page where the user is now.
  endLoading()
  come()
  await vi.waitFor(() => expect(posts()).toBe(1))
  expect(isLoading.value).toBe(false)
  refuse()
  await saving
  expect(toast.value?.text).toBe('“周小满”的订单未保存，订单已完成')
})

test('who opens the form again while its order is on the way sends it only once', async () => {
  let answer = () => {}
  call.mockReturnValue(new Promise((resolve) => (answer = () => resolve({ data: { id: 77 } }))))
  const former = await open()
  const saving = former.onSubmit(false)
  const { isSending } = await open()
  // The second form has sent nothing itself; it sees `form.saving` of the shared store.
  expect(isSending.value).toBe(true)
  answer()
  await saving
  await vi.waitFor(() => expect([isSending.value, toast.value?.text]).toEqual([false, '订单保存成功']))
})

test.each([0, 88])('a save of order %s whose answer was lost is repeated only with a word', async (id) => {
  call.mockRejectedValue({ message: '网络开小差' })
  const { onSubmit } = await open({ id })
  const saving = onSubmit(false)
  // Without an `errno` the order may have been saved, so the user is warned once, and the next try
  // goes out without a question.
  await tap('我知道了')
  await saving
  expect([form.getForm.real_name, place()]).toEqual(['周小满', '/orderForm'])
  call.mockResolvedValue({ data: { id: 77 } })
  await onSubmit(false)
  expect(posts()).toBe(2)
  await isAt('/')
})

test('who does not want to change a merged order keeps its place, but not who goes to look at another one', async () => {
  const former = { map_address: '滨江府', address: '1幢', longitude: 120, latitude: 30, gcj02_longitude: 121 }
  const { onSubmit } = await open({ id: 5, longitude: 119, gcj02_latitude: 31 }, { ...former, is_group: 1 })
  const asked = onSubmit(false)
  await vi.waitFor(() => expect(dialogs).toHaveLength(1))
  // Closing the question is no answer, so the typed place stays, unlike after 取消 below.
  endDialogs()
  await asked
  expect(form.getForm).toMatchObject({ map_address: '文华苑', longitude: 119 })

  const saving = onSubmit(false)
  await tap('取消')
  await saving
  expect(posts()).toBe(0)
  // 取消 brings back the whole former place: `longitude` goes from 119 to 120, and `gcj02_latitude`
  // from 31 to 0, since the loaded order has none.
  expect(form.getForm).toMatchObject({ ...former, gcj02_latitude: 0 })
})
