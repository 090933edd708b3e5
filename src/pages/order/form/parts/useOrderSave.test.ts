import { createPinia } from 'pinia'
import { createApp } from 'vue'
import { createMemoryHistory, createRouter, type Router } from 'vue-router'
import { beforeEach, expect, test, vi } from 'vitest'
import { $api } from '@/api'
import { useOrderFormStore } from '@/store/modules/orderForm'
import type { OrderFormRecord } from '@/types/orderForm'
import { dialogs, endDialogs } from '@/utils/dialog'
import { toast } from '@/utils/toast'
import type { EditedOrder } from './orderRequest'
import { useOrderSave } from './useOrderSave'

const call = vi.spyOn($api, 'call')
let router: Router
let form: ReturnType<typeof useOrderFormStore>

/** The form with an order that is ready to be saved. */
async function open(record: Partial<OrderFormRecord> = {}, order: EditedOrder = {}, refer = '') {
  const routes = ['/', '/orderForm', '/orderDelivery'].map((path) => ({
    path,
    name: path.slice(1),
    component: {},
  }))
  router = createRouter({ history: createMemoryHistory(), routes })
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
    const settleShop = async () => {}
    save = useOrderSave({ order: () => order, isEleme: false, isCopy: false, refer, settleShop, times })
    return () => null
  }
  createApp({ setup }).use(createPinia()).use(router).mount(document.createElement('div'))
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
  expect(place()).toBe('/orderDelivery?orderId=77&page=OrderIndex')
})

test('an answer without the order means that it is saved all the same', async () => {
  call.mockResolvedValue({})
  const { onSubmit } = await open()
  await onSubmit(true)
  expect(form.getForm.real_name).toBe('')
  await isAt('/')
})

test('a refused order stays as it was typed', async () => {
  call.mockRejectedValue({ errno: 0, message: '超出配送范围' })
  const { onSubmit, isSending } = await open()
  await onSubmit(false)
  expect([form.getForm.real_name, toast.value?.text, isSending.value]).toEqual([
    '周小满',
    '超出配送范围',
    false,
  ])
})

test.each([0, 88])('a save of order %s whose answer was lost is repeated only with a word', async (id) => {
  call.mockRejectedValue({ message: '网络开小差' })
  const { onSubmit } = await open({ id })
  const saving = onSubmit(false)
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
  endDialogs()
  await asked
  expect(form.getForm).toMatchObject({ map_address: '文华苑', longitude: 119 })

  const saving = onSubmit(false)
  await tap('取消')
  await saving
  expect(posts()).toBe(0)
  expect(form.getForm).toMatchObject({ ...former, gcj02_latitude: 0 })
})
