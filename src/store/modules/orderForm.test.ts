import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test } from 'vitest'
import { useOrderFormStore } from './orderForm'

beforeEach(() => setActivePinia(createPinia()))

test('a new order is taken up as it was left, but never over an old one or for another merchant', () => {
  const store = useOrderFormStore()
  const write = (fields: object) => Object.assign(store.getForm, { real_name: '陈小姐', ...fields })
  store.takeUp(7)
  write({})
  store.takeUp('7')
  expect(store.getForm.real_name).toBe('陈小姐')

  write({ id: 'e88' })
  store.takeUp(7)
  expect(store.getForm).toMatchObject({ id: 0, real_name: '', goods: [], system_remark: 0 })

  write({})
  store.takeUp(8)
  expect(store.getForm.real_name).toBe('')
})
