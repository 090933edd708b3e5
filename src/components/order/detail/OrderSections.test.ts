/*
 * Mounts the sections of an order with real store and router instances and checks what depends on
 * the order itself and what on its parent. For an order that stands alone, `order` and `parent`
 * are the same record; for one inside a merged order they differ. The last test replaces the API
 * call, to follow the customer's unmasked data through a reload of the order.
 */
import { createPinia } from 'pinia'
import { createApp, h, nextTick, shallowReactive, shallowRef } from 'vue'
import { createMemoryHistory, createRouter } from 'vue-router'
import { expect, test, vi } from 'vitest'
import { $api } from '@/api'
import { useSettingStore } from '@/store/modules/setting'
import type { OrderDetail } from '@/types/orderDetail'
import OrderSections from './OrderSections.vue'

const remark = { id: '21', status: 'confirm', is_remark: 1, user_remark: '少糖' } as OrderDetail
const merged = { id: '20', status: 'confirm', card: '生日快乐' } as OrderDetail

/** The buttons beside the customer's remark, and whether the page shows the order's income. */
function show(order: OrderDetail, parent = order) {
  // Each call builds its own app, store and router, so settings from one expectation can't leak
  // into the next.
  const root = document.createElement('div')
  const app = createApp(OrderSections, { order, parent }).use(createPinia())
  app.use(createRouter({ history: createMemoryHistory(), routes: [{ path: '/', component: {} }] }))
  // The store is looked up through the app's injected pinia, hence the app context. The settings
  // are in place before the mount, so the first render already sees them.
  app.runWithContext(() => useSettingStore().setSetting({ print_card: 1, query_order_fee: 1 }))
  app.mount(root)
  // The order needs a remark here: without a `.remark` element the query gives null and the next
  // call throws.
  const buttons = [...root.querySelector('.remark')!.querySelectorAll('button')]
  return {
    buttons: buttons.map((button) => button.getAttribute('aria-label')).join(' '),
    hasIncome: root.textContent.includes('订单收入'),
  }
}

test('a remark is copied or printed as a card, unless this very order has a greeting', () => {
  expect(show(remark).buttons).toBe('复制 打印贺卡')
  expect(show({ ...remark, tablet: '生日快乐' }).buttons).toBe('')
  // The greeting of the parent doesn't count: `merged` has a card, but the order shown has none,
  // so both buttons stay.
  expect(show(remark, merged).buttons).toBe('复制 打印贺卡')
  expect(show({ ...remark, card: '早日康复' }, merged).buttons).toBe('')
})

test("an order's income waits for its fees, which orders of a merged one may lack", () => {
  expect(show(remark).hasIncome).toBe(false)
  expect(show({ ...remark, fee: {} }).hasIncome).toBe(true)
  // This order has no `fee` either, but its parent is another record, so the income is shown
  // without waiting.
  expect(show(remark, merged).hasIncome).toBe(true)
})

test("the customer's unmasked data are handed on again after the order was loaded again", async () => {
  vi.spyOn($api, 'call').mockResolvedValue({ data: { phone: '13800000001' } })
  // Returns a new object each time, because a shallow ref only triggers an update when its value
  // is replaced by a different one.
  const load = () => shallowReactive({ ...remark, phone: '138****0001' })
  const order = shallowRef(load())
  const root = document.createElement('div')
  const onReveal = vi.fn()
  const sections = () => h(OrderSections, { order: order.value, parent: order.value, onReveal })
  const app = createApp(sections).use(createPinia())
  app.use(createRouter({ history: createMemoryHistory(), routes: [{ path: '/', component: {} }] }))
  app.runWithContext(() => useSettingStore().setSetting({ encrypt_user_info: 1 }))
  app.mount(root)
  root.querySelector<HTMLElement>('[aria-label=显示顾客信息]')!.click()
  // The reply must have arrived before the order is replaced, or the reload would find nothing to
  // hand on.
  await vi.waitFor(() => expect(onReveal).toHaveBeenCalledOnce())
  order.value = load()
  await nextTick()
  // The second call comes from the replacement alone, as the button was clicked only once. The
  // reloaded record is masked again, so its owner needs the data anew.
  expect(onReveal.mock.calls).toEqual([[{ phone: '13800000001' }], [{ phone: '13800000001' }]])
  expect(root.textContent).toContain('13800000001')
})
