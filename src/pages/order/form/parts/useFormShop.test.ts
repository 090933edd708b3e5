import { createPinia } from 'pinia'
import { createApp } from 'vue'
import { expect, test, vi } from 'vitest'
import { $api } from '@/api'
import { useAppStore } from '@/store/modules/app'
import { useFormShop } from './useFormShop'

test('who has one shop need not choose it, unless it could not be had', async () => {
  vi.spyOn($api, 'call').mockRejectedValue({ message: '网络开小差' })
  let shops!: ReturnType<typeof useFormShop>
  const setup = () => {
    useAppStore().setAppIndex({ access_shops: [{ id: 302 }] } as never)
    shops = useFormShop({ isNew: true })
    return () => null
  }
  createApp({ setup }).use(createPinia()).mount(document.createElement('div'))
  expect(shops.isOnly.value).toBe(true)
  await vi.waitFor(() => expect(shops.isOnly.value).toBe(false))
  expect(shops.shown.value).toEqual({})
})
