/*
 * Checks where next() leads from the header of a stock document, and what it leaves in the stock
 * store. begin() opens useHeader under a router with empty pages and fills in the form. Replies to
 * /checkSubmit/ stay pending until a test calls count(), so it can look at the page, call next()
 * again or leave in the meantime; other requests get an empty list at once.
 */
import { createPinia } from 'pinia'
import { createApp, h } from 'vue'
import { createMemoryHistory, createRouter, RouterView, type Router } from 'vue-router'
import { beforeEach, expect, test, vi } from 'vitest'
import { $api } from '@/api'
import { pageInput } from '@/composables/pageInput'
import { useStockStore } from '@/store/modules/stock'
import { changePage } from '@/utils/layers'
import { toast } from '@/utils/toast'
import { useHeader } from './useHeader'

let count: (reply: object) => void
const call = vi
  .spyOn($api, 'call')
  .mockImplementation((path) =>
    path.endsWith('/checkSubmit/')
      ? new Promise((resolve) => (count = (data) => resolve({ data })))
      : Promise.resolve({ data: [] }),
  )

let router: Router
let header: ReturnType<typeof useHeader>
async function begin(input: object, filled: Partial<typeof header.form>) {
  const empty = { render: () => null }
  const form = {
    setup() {
      header = useHeader()
      return () => null
    },
  }
  router = createRouter({
    history: createMemoryHistory(),
    routes: [
      { path: '/', name: 'home', component: empty },
      { path: '/header', name: 'stockOrderSubmit', component: form },
      { path: '/items', name: 'stockSelectGoods', component: empty },
      { path: '/lines', name: 'stockEditGoods', component: empty },
    ],
  })
  // Tells the layers about each change of route, so that leaving the form is noticed while a reply
  // is still pending.
  router.afterEach(({ path }) => changePage({ key: path, isBrowser: false }))
  await router.push(pageInput('stockOrderSubmit', { ...input }))
  createApp(() => h(RouterView))
    .use(router)
    .use(createPinia())
    .mount(document.createElement('div'))
  // header exists only once setup has run, so the fields are filled in after mounting.
  Object.assign(header.form, filled)
}
const page = () => router.currentRoute.value.name
/**
 * A timer runs after the promise callbacks already queued, so steps that need no open reply are
 * done by then.
 */
const settled = () => new Promise((resolve) => setTimeout(resolve))

beforeEach(() => void (toast.value = undefined))

// As text, '2024-03-9 ' would sort after '2024-03-10 '. The second row expects a fault, so the
// days have to be compared as dates.
test.each([
  [{ cdate: '2024-03-10 ' }, '期望到货日期不能为空'],
  [{ cdate: '2024-03-10 ', pdate: '2024-03-9 ' }, '期望到货日期需大于等于订单日期'],
  [{ cdate: '2024-03-9 ', pdate: '2024-03-9 ' }, undefined],
])('a purchase of what runs short, with %o: %s', async (filled, fault) => {
  await begin({ field: 'restock', warehouse_id: '12' }, filled)
  await header.next()
  expect(toast.value?.text).toBe(fault)
  expect(page()).toBe(fault ? 'stockOrderSubmit' : 'stockEditGoods')
  const { params } = useStockStore().orderSubmitData
  expect(params).toEqual(fault ? '' : expect.objectContaining({ warehouse_id: '12' }))
})

test('whether a transfer may stay in its warehouse is up to the service', async () => {
  const filled = { warehouse_id: '12', branch_id: '12', cdate: '2024-03-9 ' }
  await begin({ flag: 'shift' }, filled)
  await header.next()
  expect(toast.value).toBeUndefined()
  expect(page()).toBe('stockSelectGoods')
})

test('what is to be counted opens only for who still waits for it', async () => {
  const filled = { type: '3', warehouse_id: '12', cdate: '2024-03-9 ' }
  await begin({ flag: 'check' }, filled)
  // Goods of an earlier document must not get into the new count, which ends with an empty list.
  useStockStore().setOrderSubmit({ goods: [{ id: 'of an earlier document' }] })
  useStockStore().initSetting = { check_mode: 1 }
  // Forgets the requests made so far but keeps the answers, so that the two calls of next() can be
  // shown to cause a single request.
  call.mockClear()
  const next = Promise.all([header.next(), header.next()])
  await settled()
  expect(page()).toBe('stockSelectGoods')
  expect(call).toHaveBeenCalledOnce()
  count({})
  await next
  expect(page()).toBe('stockEditGoods')
  expect(useStockStore().orderSubmitData.goods).toEqual([])

  await begin({ flag: 'check' }, filled)
  const late = header.next()
  await settled()
  // The form is left before the reply arrives. next() then rejects with 'close', and the late
  // goods must not open another page.
  await router.push('/')
  count({ showGoods: [{ id: 1 }] })
  await expect(late).rejects.toBe('close')
  expect(page()).toBe('home')
})

// Item 1 takes the new stock of 40 but keeps the entered 50. Item 2 is missing from the reply and
// is dropped.
test('who mends the header of a stock-take counts on from where he was', async () => {
  await begin({ flag: 'check' }, { type: '3', warehouse_id: '12', cdate: '2024-03-9 ' })
  useStockStore().setOrderSubmit({ goods: [{ id: 1, number: 53, entered: { number: 50 } }, { id: 2 }] })
  const next = header.next()
  await settled()
  count({ showGoods: [{ id: 1, number: 40 }] })
  await next
  expect(useStockStore().orderSubmitData.goods).toEqual([{ id: 1, number: 40, entered: { number: 50 } }])
})

test('without the settings nobody knows where a count begins', async () => {
  await begin({ flag: 'check' }, { type: '1', warehouse_id: '12', cdate: '2024-03-9 ' })
  // Only the next request fails. next() has to pass the failure on and stay on the header.
  call.mockRejectedValueOnce({ message: 'no line' })
  await expect(header.next()).rejects.toEqual({ message: 'no line' })
  expect(page()).toBe('stockOrderSubmit')
})
