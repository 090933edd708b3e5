import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test } from 'vitest'
import { service } from '@/utils/service'
import { useOrderFormStore } from './orderForm'

beforeEach(() => setActivePinia(createPinia()))

test('a new order is taken up as it was left, but never over an old one', () => {
  const store = useOrderFormStore()
  store.takeUp(true)
  store.getForm.real_name = '陈小姐'
  store.takeUp(true)
  expect(store.getForm.real_name).toBe('陈小姐')

  store.getForm.id = 'e88'
  store.takeUp(true)
  expect(store.getForm).toMatchObject({ id: 0, real_name: '', goods: [], system_remark: 0 })
})

test('a half-typed order waits for the account that has begun it', () => {
  const store = useOrderFormStore()
  const shop = { id: 302, title: '武林店' }
  const open = (merchant: number, id: number, isNew = true) => {
    service.setMerchantInfo({ id: merchant })
    service.setAccountInfo({ id })
    store.takeUp(isNew)
    return [store.getForm.real_name, store.shop]
  }
  open(7, 1)
  store.getForm.real_name = '陈小姐'
  store.shop = shop
  expect(open(7, 2)).toEqual(['', undefined])
  // Nor does the order that another one changes take its place.
  store.takeFields({ id: 'e88', real_name: '林先生' })
  expect(open(8, 1, false)).toEqual(['', undefined])
  expect(open(7, 1)).toEqual(['陈小姐', shop])
  expect(open(7, 2)).toEqual(['', undefined])
})
