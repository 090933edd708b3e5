/*
 * Runs the order form's logic in a bare app, against a spied `$api.call` that plays the service.
 * `open()` resets the spy, mounts `useOrderForm()` and returns once shops and order are loaded.
 * The tests then act through the page, the mocked pickers or the event bus, and look at the
 * store's record. Later answers are set with `call.mockResolvedValue()` and take effect when the
 * order is read again, by `refreshOrder` or `settle()`.
 */
import { createPinia, getActivePinia } from 'pinia'
import { createApp } from 'vue'
import { createMemoryHistory, createRouter } from 'vue-router'
import { expect, test, vi } from 'vitest'
import { $api } from '@/api'
import { API_ELEME } from '@/config/settings'
import { useAccountStore } from '@/store/modules/account'
import { useOrderFormStore } from '@/store/modules/orderForm'
import { DELIVERY, SELF_PICKUP } from '@/types/orderForm'
import { dialogs } from '@/utils/dialog'
import { eventBus } from '@/utils/eventBus'
import { useOrderForm } from './useOrderForm'

/**
 * `vi.mock` is moved above the imports, so its factories can only rely on variables that
 * `vi.hoisted` has created before them.
 */
const { choose, pick } = vi.hoisted(() => ({ choose: vi.fn(), pick: vi.fn() }))
vi.mock('@/composables/pickers', async (load) => ({ ...(await load<object>()), searchRow: pick }))
vi.mock('@/components/map/useMapAddress', () => ({ useMapAddress: () => ({ mapAddressSelector: choose }) }))

const shop = {
  id: 302,
  title: '武林店',
  address: '西湖文化中心',
  gcj02_longitude: 120.16,
  gcj02_latitude: 30.27,
}
const call = vi.spyOn($api, 'call')

/** Opens the form for an order that the service sends like this. */
async function open(
  order: object,
  input: Parameters<typeof useOrderForm>[0] = { orderId: '88' },
  pinia = createPinia(),
) {
  call.mockReset().mockImplementation(async (path: string) => {
    // Only the end of the path is compared, because an order of the second back end is asked for
    // under `API_ELEME`.
    if (path.endsWith('/order/getEditDetail/')) return { data: order }
    if (path === '/shop/pageList/') return { data: { data: [shop] } }
    return { data: {} }
  })
  const router = createRouter({
    history: createMemoryHistory(),
    routes: [{ path: '/', component: {} }],
  })
  let page!: ReturnType<typeof useOrderForm>
  let form!: ReturnType<typeof useOrderFormStore>
  const setup = () => {
    form = useOrderFormStore()
    useAccountStore().setAccountDetail({ id: 1, is_show_take_goods: 1 })
    page = useOrderForm(input)
    return () => null
  }
  createApp({ setup }).use(pinia).use(router).mount(document.createElement('div'))
  await vi.waitFor(() => expect(page.shops.isOnly.value).toBe(true))
  // This wait ends for a new order too: `ask()` answers `{}` for it without a request.
  await vi.waitFor(() => expect(page.loaded.data).toBeDefined())
  return { page, form: form.getForm }
}

test('an order is taken over as the form and the service need it', async () => {
  const goods = JSON.stringify([{ id: 1, goods_name: '蛋糕', number: '2' }])
  const order = {
    id: 'e88',
    phone: '13800138000,12',
    delivery_type: '1',
    card: undefined,
    unknown: 1,
    goods,
    shop: [],
  }
  const { page, form } = await open({ ...order, shop_id: 5 }, { orderId: 'e88' })
  expect(call).toHaveBeenCalledWith(`${API_ELEME}/order/getEditDetail/`, { id: '88' }, 'get')
  // '13800138000,12' is split into number and extension. `shop` is an empty list without an id, so
  // `shop_id` 5 becomes 0.
  expect(form).toMatchObject({ id: 'e88', phone: '13800138000', phone_ext: '12', card: '', shop_id: 0 })
  expect(form.goods).toEqual([expect.objectContaining({ name: '蛋糕' })])
  expect(form).not.toHaveProperty('unknown')
  expect([page.isPickup.value, page.shops.shown.value.empty]).toEqual([true, true])
})

// Type 9 is the fetching by a courier. It is on offer while the order has no status; with a
// status, the order has either that type alone or the other two.
test.each([
  [{}, ['同城配送', '顾客自提', '帮我取货']],
  [{ status: 'confirm' }, ['同城配送', '顾客自提']],
  [{ status: 'confirm', delivery_type: '9' }, ['帮我取货']],
])('what an order like %o can become', async (order, names) => {
  const { page } = await open(order)
  expect(page.types.value.map(({ name }) => name)).toEqual(names)
})

test('only an order that was to be fetched gets the shop as its address', async () => {
  const fetched = await open({ delivery_type: SELF_PICKUP, shop: { ...shop, name: shop.title } })
  // The loaded order has no point on the map, so the shop's address is filled in. The order made
  // below is new and keeps its empty address for the user to fill.
  fetched.page.changeType(DELIVERY)
  expect(fetched.form).toMatchObject({ map_address: '西湖文化中心', gcj02_longitude: 120.16 })
  const made = await open({}, {})
  made.page.changeType(SELF_PICKUP)
  made.page.changeType(DELIVERY)
  expect(made.form.map_address).toBe('')
})

test('another customer leaves nothing of the former one', async () => {
  const { page, form } = await open({
    id: 88,
    phone: '13900139000_34',
    longitude: 122,
    gcj02_longitude: 121,
    gcj02_latitude: 31,
  })
  choose.mockResolvedValue({
    id: 7,
    name: '周小满',
    phone: '13800138000',
    map_address: '文华苑',
    longitude: 120,
  })
  await page.address.chooseAddress()
  expect(choose.mock.lastCall![0]).toMatchObject({ address: { longitude: 121, latitude: 31 } })
  expect(form).toMatchObject({
    id: 88,
    real_name: '周小满',
    phone: '13800138000',
    phone_ext: '',
    address: '',
  })
  // The answer's `longitude` 120 goes into `gcj02_longitude`. It names no latitude, so that
  // becomes 0 instead of staying 31, and the former `longitude` 122 is cleared as well.
  expect([form.gcj02_longitude, form.gcj02_latitude, form.longitude]).toEqual([120, 0, 0])
})

test('goods are fetched from the shop, not from the customer who stood there', async () => {
  const customer = { real_name: '周小满', phone: '13900139000_34', map_address: '文华苑', address: '3幢' }
  const { page, form } = await open({ ...customer, id: 88, longitude: 122 })
  pick.mockResolvedValue({ ...shop, mobile: '13800138000' })
  await page.address.choosePickupShop()
  expect(form).toMatchObject({ real_name: '', phone: '13800138000', phone_ext: '' })
  expect(form).toMatchObject({
    map_address: '西湖文化中心',
    address: '',
    longitude: 0,
    gcj02_longitude: 120.16,
  })
})

test('a shop that was corrected meanwhile is shown as it is now', async () => {
  const { page } = await open({}, {})
  // The id comes as text here, while the list has the number 302; the shop must be found all the
  // same.
  eventBus.$emit('shopSaved', { ...shop, id: '302', title: '武林新店' })
  expect(page.shops.shown.value.title).toBe('武林新店')
})

test('what a colleague changes meanwhile is not undone, nor what was changed here', async () => {
  const order = {
    id: 88,
    status: 'confirm',
    phone: '13800138000',
    map_address: '文华苑',
    card: undefined,
    shop: [],
  }
  const { page, form } = await open({ ...order, address: '3幢502', user_remark: '', delivery_time: 100 })
  // One changed field holds its whole group: `address` is the user's, so `map_address` stays 文华苑
  // although the service now has 滨江府. Phone and delivery time belong to other groups and follow
  // the service.
  form.address = '3幢503'
  const later = { ...order, phone: '13900139000,12', map_address: '滨江府', address: '1幢', card: '生日快乐' }
  call.mockResolvedValue({ data: { ...later, user_remark: '少糖', delivery_time: 200 } })
  eventBus.$emit('refreshOrder')
  await vi.waitFor(() => expect(form.user_remark).toBe('少糖'))
  expect(form).toMatchObject({ phone: '13900139000', phone_ext: '12', card: '生日快乐', delivery_time: 200 })
  expect(form).toMatchObject({ map_address: '文华苑', address: '3幢503' })
  expect(page.order().map_address).toBe('滨江府')

  // Changes of the loaded order must not reach the new order that is typed next.
  const store = useOrderFormStore()
  store.resetForm()
  call.mockResolvedValue({ data: { ...later, user_remark: '加急' } })
  eventBus.$emit('refreshOrder')
  await vi.waitFor(() => expect(page.order().user_remark).toBe('加急'))
  expect(store.getForm).toMatchObject({ id: 0, user_remark: '' })
})

test('a correction after a lost save is sent, and all else as the service has it now', async () => {
  const order = { id: 88, status: 'confirm', phone: '13800138000', map_address: '文华苑', shop: [] }
  const { page, form } = await open({ ...order, address: '3幢502', user_remark: '' })
  form.address = '1幢101'
  const lost = { message: '网络开小差' }
  await expect(page.send(() => Promise.reject(lost))).rejects.toBe(lost)
  // The form was loaded with this very value, so compared with that alone it would look unchanged.
  // The lost save did reach the service, which now has 1幢101, and the correction must still win.
  form.address = '3幢502'
  const now = { ...order, address: '1幢101', user_remark: '少糖' }
  call.mockResolvedValue({ data: now })
  eventBus.$emit('refreshOrder')
  await vi.waitFor(() => expect(form.user_remark).toBe('少糖'))
  expect(form.address).toBe('3幢502')

  call.mockRejectedValue(lost)
  // If the order can't be read, `settle()` fails, so that no save goes out with old values. The
  // correction survives for the next try.
  await expect(page.settle()).rejects.toBe(lost)
  call.mockResolvedValue({ data: { ...now, user_remark: '加急' } })
  await page.settle()
  expect(form).toMatchObject({ address: '3幢502', user_remark: '加急' })
})

test.each([
  ['继续填写', '周小满', 1],
  ['重新填写', '', 0],
])('after a lost save a new order begins with a question: %s', async (answer, real_name, count) => {
  const { form } = await open({}, {})
  expect(dialogs).toEqual([])
  const store = useOrderFormStore()
  Object.assign(form, { real_name: '周小满', goods: [{ name: '蛋糕' }] })
  await store.save(() => store.create(() => Promise.reject({}))).catch(() => {})
  store.giveUp()

  // The form opens again, on the same phone.
  await open({}, {}, getActivePinia())
  // The same pinia carries the typed order and the lost save over to the second app; with a new
  // one there would be nothing to ask about.
  await vi.waitFor(() => expect(dialogs[0]?.title).toContain('周小满'))
  dialogs[0]!.buttons.find(({ text }) => text === answer)!.tap()
  await vi.waitFor(() => expect(store.getForm.real_name).toBe(real_name))
  expect(store.getForm.goods).toHaveLength(count)
})
