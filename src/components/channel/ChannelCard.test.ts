/*
 * Mounts the card with a stubbed reply and clicks it as a user would.
 */
import { createPinia } from 'pinia'
import { createApp, h } from 'vue'
import { expect, test, vi } from 'vitest'
import { $api } from '@/api'
import ChannelCard from './ChannelCard.vue'

test('a new state shows at once, also of a shop whose record nobody follows', async () => {
  vi.spyOn($api, 'call').mockResolvedValue({ data: { is_online: 1 } })
  // A plain object, not a reactive one: changing `is_online` alone would redraw nothing.
  const shop = { id: 7, is_online: 0 }
  const onClick = vi.fn()
  const app = createApp(() => h(ChannelCard, { itemData: shop, onClick })).use(createPinia())
  app.mount(document.body)
  const state = document.querySelector<HTMLElement>('.state')!
  expect(state.textContent).toContain('休息中')
  state.click()
  await vi.waitFor(() => expect(state.textContent).toContain('营业中'))
  expect(shop.is_online).toBe(1)
  document.querySelector<HTMLElement>('.channel-card')!.click()
  // Covers both clicks: neither the one on the state nor the one on the card may reach `onClick`.
  expect(onClick).not.toHaveBeenCalled()
  app.unmount()
})
