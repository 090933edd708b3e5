/*
 * Starts claims against a mocked service and a router in memory, then judges them by the address
 * that ends up open, the popups and the toast. `claim` builds a new app and router for each run,
 * so each starts at "/".
 */
import { createPinia } from 'pinia'
import { createApp } from 'vue'
import { createMemoryHistory, createRouter } from 'vue-router'
import { beforeEach, expect, test, vi } from 'vitest'
import { $api } from '@/api'
import type { ClaimableDelivery } from '@/types/claim'
import { popups } from '@/utils/popup'
import { isLoading, toast } from '@/utils/toast'
import { useClaim } from './useClaim'

const call = vi.spyOn($api, 'call')
const form = { delivery_id: 71, order_id: 'e7', claim_type: 'form' } as ClaimableDelivery
const page = { ...form, delivery_id: 72, claim_type: 'url', link: 'https://claims.example/7' }

/** Claims compensation for an order with these deliveries. Gives the address of the page that opens. */
async function claim(data: ClaimableDelivery[] | undefined, choose = () => {}) {
  call.mockResolvedValue({ data })
  const router = createRouter({
    history: createMemoryHistory(),
    routes: ['/', '/webview', '/claimForm'].map((path) => ({ path, name: path.slice(1), component: {} })),
  })
  const app = createApp({}).use(createPinia()).use(router)
  const claiming = app.runWithContext(useClaim).applyClaim({ id: 'e7' })
  // `choose` needs the open sheet, which can't exist before the service has answered and the mask
  // is gone.
  await vi.waitFor(() => expect(isLoading.value).toBe(false))
  choose()
  await claiming
  // Gives a navigation that is still pending one turn of the event loop before the address is
  // read.
  await new Promise((resolve) => setTimeout(resolve))
  return router.currentRoute.value.fullPath
}

beforeEach(() => {
  document.body.innerHTML = '<div id="app"></div>'
})

test('the one delivery is claimed for at once, by form or on its provider’s page', async () => {
  expect(await claim([form])).toBe('/claimForm?deliveryId=71&orderId=e7')
  expect(await claim([page])).toBe('/webview')
  expect(popups).toHaveLength(0)
})

test('of several one is chosen', async () => {
  // Picks the second row: had the first been taken regardless, the address would be "/webview".
  const choose = () => (popups[0]!.options.events!.select as (row: ClaimableDelivery) => void)(form)
  expect(await claim([page, form], choose)).toBe('/claimForm?deliveryId=71&orderId=e7')
})

test('without any, the user is told', async () => {
  // Undefined data counts as an empty list, so the router stays where it started.
  expect(await claim(undefined)).toBe('/')
  expect(toast.value?.text).toBe('暂无可理赔的配送')
})
