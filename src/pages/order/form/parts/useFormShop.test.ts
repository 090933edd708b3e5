/*
 * Mounts `useFormShop` in a page under `KeepAlive`, so the form can be hidden and shown again
 * without losing its state. The tests change what the service answers between loads, which start
 * on opening, on return, before a save or after a deletion. They check which shop ends up in the
 * record and what the card shows.
 */
import { createPinia } from 'pinia'
import { createApp, h, KeepAlive, nextTick, ref } from 'vue'
import { beforeEach, expect, test, vi } from 'vitest'
import { $api } from '@/api'
import { useAppStore } from '@/store/modules/app'
import { useOrderFormStore } from '@/store/modules/orderForm'
import { eventBus } from '@/utils/eventBus'
import { useFormShop } from './useFormShop'

const call = vi.spyOn($api, 'call')
const shop = { id: 302, title: '武林店' }
/**
 * The outer `data` is the response's, the inner one holds the rows of the page, as `load` reads
 * them.
 */
const answer = (shops: object[]) => async () => ({ data: { data: shops } })
let shops: ReturnType<typeof useFormShop>
let form: ReturnType<typeof useOrderFormStore>
const isOnShow = ref(true)

function open() {
  const page = {
    setup() {
      form = useOrderFormStore()
      // Must precede `useFormShop`, which reads the account's shops just once for the first value
      // of `isOnly`.
      useAppStore().setAppIndex({ access_shops: [{ id: 302 }] } as never)
      shops = useFormShop({ isNew: true })
      return () => null
    },
  }
  const app = createApp({ render: () => h(KeepAlive, () => (isOnShow.value ? h(page) : undefined)) })
  app.use(createPinia()).mount(document.createElement('div'))
}

beforeEach(() => {
  isOnShow.value = true
  call.mockReset()
})

test('who has one shop need not choose it, unless it could not be had', async () => {
  call.mockRejectedValue({ message: '网络开小差' })
  open()
  expect(shops.isOnly.value).toBe(true)
  await vi.waitFor(() => expect(shops.isOnly.value).toBe(false))
  expect(shops.shown.value.address).toBe('当前还未选择发货门店，请先选择')
})

test('the first shop, added while the form waits behind its page, is taken', async () => {
  call.mockImplementation(answer([]))
  open()
  await vi.waitFor(() => expect(shops.shown.value.address).toBe('当前还未添加发货门店，请先添加'))
  form.getForm.real_name = '周小满'
  isOnShow.value = false
  // Lets the page really be deactivated. Otherwise both changes of `isOnShow` would fall into one
  // rendering, and `onActivated` wouldn't ask for the shops again.
  await nextTick()
  call.mockImplementation(answer([shop]))
  isOnShow.value = true
  await vi.waitFor(() => expect(form.getForm).toMatchObject({ shop_id: 302, real_name: '周小满' }))
})

test('a save waits for the shops, and asks for them again when they could not be had', async () => {
  call.mockRejectedValue({ message: '网络开小差' })
  open()
  expect(shops.shown.value.address).toBe('加载中...')
  // `settle` joins the load that is already running and passes its failure on. The next call finds
  // neither a list nor a running load, so it asks anew.
  await expect(shops.settle()).rejects.toEqual({ message: '网络开小差' })
  call.mockImplementation(answer([shop]))
  await shops.settle()
  expect(form.getForm.shop_id).toBe(302)
})

test('a deleted shop gives way to the first one, but not one that the list only lacks', async () => {
  const other = { id: 303, title: '滨江店' }
  call.mockImplementation(answer([shop, other]))
  open()
  await vi.waitFor(() => expect(form.getForm.shop_id).toBe(302))
  call.mockImplementation(answer([other]))
  eventBus.$emit('shopDeleted', 305)
  // `isOnly` was false with two shops, so true shows that the shorter list has arrived. Shop 302
  // is missing from it but stays chosen, because the event named 305.
  await vi.waitFor(() => expect(shops.isOnly.value).toBe(true))
  expect(form.getForm.shop_id).toBe(302)
  // The id comes as a string here and must still match the number 302.
  eventBus.$emit('shopDeleted', '302')
  await shops.settle()
  expect([form.getForm.shop_id, shops.shown.value.title]).toEqual([303, '滨江店'])
})
