/*
 * Plays through a price change whose answer is lost: the mocked service stores the price, then
 * fails, and the user types the old price again. The popup host, store and router are real; only
 * `$api.call` is replaced. The map `prices` stands for the service's stock of prices, so the
 * expectations show what has arrived there.
 */
import { createPinia, setActivePinia } from 'pinia'
import { createApp, h } from 'vue'
import { createMemoryHistory, createRouter } from 'vue-router'
import { expect, test, vi } from 'vitest'
import { $api } from '@/api'
import PopupHost from '@/components/hosts/PopupHost.vue'
import { toast } from '@/utils/toast'
import './PriceChange.vue'
import { changePrices } from './prices'

test('a price that is put back after a lost answer is sent, and what a colleague has changed stays', async () => {
  const prices = new Map([
    ['70', '24.00'],
    ['71', '19.00'],
  ])
  const lost = { message: '网络开小差' }
  let failure: object | undefined
  vi.spyOn($api, 'call').mockImplementation(async (path, fields) => {
    if (path.endsWith('/goods/detail/')) {
      const skus = Array.from(prices, ([id, price]) => ({ id, name: id, price, origin_price: price }))
      return { data: { id: 7, name: '桂花拿铁', skus } } as never
    }
    // `prices` is sent as JSON text, and an id left out of it keeps its price in the map.
    for (const { id, price } of JSON.parse(String((fields as { prices: string }).prices)))
      prices.set(id, price)
    // Thrown after storing, so the form sees a failure although the new price is in force.
    if (failure) throw failure
    return {} as never
  })
  document.body.innerHTML = '<div id="app"></div><div id="page-popup"></div>'
  const pinia = createPinia()
  setActivePinia(pinia)
  const router = createRouter({ history: createMemoryHistory(), routes: [{ path: '/', component: {} }] })
  createApp(() => h(PopupHost))
    .use(pinia)
    .use(router)
    .mount('#app')

  async function save(typed: string, answer: string) {
    await vi.waitFor(() => expect(document.querySelector('.price-change input')).toBeTruthy())
    const field = document.querySelector<HTMLInputElement>('.price-change input')!
    field.value = typed
    // Setting `value` from a script fires no event, so the form would not notice the typed price.
    field.dispatchEvent(new Event('input'))
    document.querySelector<HTMLElement>('.btn-primary')!.click()
    await vi.waitFor(() => expect(toast.value?.text).toBe(answer))
    // The button can be tapped again only a moment later.
    await new Promise((resolve) => setTimeout(resolve))
  }
  void changePrices({ id: 7 })
  failure = lost
  await save('2.4', lost.message)
  expect(prices.get('70')).toBe('2.4')
  // The open form still knows 19.00 for this one. Sending all prices instead of the changed ones
  // would overwrite the 21.
  prices.set('71', '21')
  failure = undefined
  // 24.00 equals the price first loaded, but the service now has 2.4. A comparison with the loaded
  // price alone would find nothing to send.
  await save('24.00', '改价提交成功')
  expect([...prices.values()]).toEqual(['24.00', '21'])
})
