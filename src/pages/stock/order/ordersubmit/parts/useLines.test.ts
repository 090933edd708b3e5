import { createPinia } from 'pinia'
import { createApp } from 'vue'
import { createMemoryHistory, createRouter } from 'vue-router'
import { expect, test, vi } from 'vitest'
import { $api } from '@/api'
import { useStockStore } from '@/store/modules/stock'
import { useLines } from './useLines'

test.each([true, false])(
  'a late answer takes away what was sent, but not the lines of the next document (begun: %s)',
  async (isNextBegun) => {
    let answer = () => {}
    const call = vi.spyOn($api, 'call').mockResolvedValue({ data: [] })
    const router = createRouter({
      history: createMemoryHistory(),
      routes: [{ path: '/', component: {} }],
    })
    await router.push({ path: '/', query: { flag: 'out' } })
    let lines!: ReturnType<typeof useLines>
    const page = createApp({
      setup() {
        lines = useLines()
        return () => null
      },
    })
    page.use(router).use(createPinia())
    const store = page.runWithContext(() => useStockStore())
    const entered = { number: 2, unit_price: 3 }
    store.setOrderSubmit({ params: { warehouse_id: 11 }, goods: [{ id: 1, entered }] })
    page.mount(document.createElement('div'))

    call.mockReturnValue(new Promise((resolve) => (answer = () => resolve({ data: {} }))))
    const sent = lines.confirm()
    page.unmount()
    const next = [{ id: 2 }]
    if (isNextBegun) store.setOrderSubmit({ goods: next })
    answer()
    await sent
    expect(store.orderSubmitData.goods).toBe(isNextBegun ? next : '')
  },
)
