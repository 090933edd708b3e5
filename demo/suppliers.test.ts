/*
 * Drives the supplier form and list against an in-process demo service that `startDemo` puts
 * behind `fetch`. `Form` hands the form's state to the module variable `page` when it is mounted,
 * so a test mounts it and awaits `isShown` before it types. Results are then read from three
 * places: the demo's own `stock`, the toast and the text of the mounted list.
 */
import { createPinia } from 'pinia'
import { createApp, h, KeepAlive, nextTick, ref, type Component } from 'vue'
import { createMemoryHistory, createRouter } from 'vue-router'
import { expect, test, vi } from 'vitest'
import { $api } from '@/api'
import { API_STOCK } from '@/config/settings'
import { useSupplierForm } from '@/pages/stock/supplier/form/parts/useSupplierForm'
import SupplierList from '@/pages/stock/supplier/list/index.vue'
import { useStockStore } from '@/store/modules/stock'
import type { StockOrder, StockOrderLine } from '@/types/stock'
import { toast } from '@/utils/toast'
import { seedStock } from './seed/stock'
import { startDemo } from './testing'

let page: ReturnType<typeof useSupplierForm>
/** Nobody can type into the form before it is shown. */
const isShown = () => vi.waitFor(() => expect(page.detail.data).toBeTruthy())
const Form = {
  setup() {
    page = useSupplierForm()
    return () => null
  },
}

/**
 * Each call builds an app with its own Pinia and router. The root is never attached to the
 * document, so look at the returned element. Installing Pinia also makes it the active one, which
 * `useStockStore()` relies on outside a component.
 */
function mount(component: Component) {
  const routes = ['/', '/stockObjectRelation'].map((path) => ({ path, name: path.slice(1), component: {} }))
  const root = document.createElement('div')
  createApp(component)
    .use(createPinia())
    .use(createRouter({ history: createMemoryHistory(), routes }))
    .mount(root)
  return root
}

test('a supplier is made once, with what was typed before and after its items were chosen', async () => {
  const stock = (await startDemo()).merchants[0]!.part(seedStock)
  const { length } = stock.suppliers
  const isOnShow = ref(true)
  mount(() => h(KeepAlive, () => (isOnShow.value ? h(Form) : null)))
  await isShown()
  // Both waits are needed: without the first, the two changes would fall into one render and
  // KeepAlive would neither deactivate nor reactivate the form.
  async function visitAnotherPage() {
    isOnShow.value = false
    await nextTick()
    isOnShow.value = true
    await nextTick()
  }

  Object.assign(page.form, { name: '山后面粉厂', limit_amount: '12.5' })
  async function agreeOn(goods: StockOrderLine[]) {
    await page.chooseGoods()
    useStockStore().setOrderSubmit({ goods })
    await visitAnotherPage()
  }
  await agreeOn([{ id: 'unknown' }])
  page.form.contact_name = '老韩'
  // No new goods are handed over before this visit, so coming back must leave the typed contact
  // alone.
  await visitAnotherPage()
  await page.save()
  expect(toast.value?.text).toBe('物品不存在')

  const [first, second] = stock.items.map(({ id }) => id)
  await agreeOn([
    { id: first, name: 'x', number: 3, fee: 8.5 },
    { id: second, number: 0, fee: 0 },
  ])
  const call = vi.spyOn($api, 'call')
  await page.save()
  expect(toast.value?.text).toBe('添加成功')
  // The extra `name` and the zeros of the second line must not be sent, though the 3 and 8.5 of
  // the first must.
  const goods = JSON.stringify([{ id: first, number: 3, fee: 8.5 }, { id: second }])
  expect(call).toHaveBeenLastCalledWith(expect.any(String), expect.objectContaining({ goods }), 'post')
  // One more, not two: the refused save above must have left no supplier behind.
  expect(stock.suppliers).toHaveLength(length + 1)
  // The limit typed as 12.5 is kept in hundredths, as the text 1250.
  expect(stock.suppliers.at(-1)).toMatchObject({ contact_name: '老韩', limit_amount: '1250' })
})

test('who steps back while a supplier is being saved finds it in the list', async () => {
  await startDemo()
  mount(Form)
  await isShown()
  page.form.name = '山后面粉厂'
  const { call } = $api
  let send: (() => void) | undefined
  // Holds back one call until `send` runs; later calls go straight to the original.
  vi.spyOn($api, 'call').mockImplementationOnce(async (...given) => {
    await new Promise<void>((resolve) => (send = resolve))
    return call(...given)
  })
  const saved = page.save()
  // The save must have used up the held call before the list is mounted, or the list's own request
  // would be the one that waits.
  await vi.waitFor(() => expect(send).toBeTruthy())
  const list = mount(SupplierList)
  // Once an existing supplier shows, the first load is over, so the new name has to come from a
  // later update.
  await vi.waitFor(() => expect(list.textContent).toContain('鲜蛋到家'))
  send!()
  await saved
  await vi.waitFor(() => expect(list.textContent).toContain('山后面粉厂'))
})

test('purchases still name a supplier that was deleted', async () => {
  const stock = (await startDemo()).merchants[0]!.part(seedStock)
  const names = async () => {
    const path = `${API_STOCK}/order/list/`
    const { data } = await $api.call<{ data: StockOrder[] }>(path, { category: 'buy' }, 'get')
    return data!.data.map(({ supplier_name }) => supplier_name)
  }
  const before = await names()
  for (const { id } of stock.suppliers) await $api.call(`${API_STOCK}/supplier/delete/`, { id })
  expect(stock.suppliers).toEqual([])
  expect(await names()).toEqual(before)
})
