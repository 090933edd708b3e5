/*
 * Checks how the store merges a new account record with the one that `service` holds, which is set
 * up anew before each test.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test } from 'vitest'
import { service } from '@/utils/service'
import { useAccountStore } from './account'

const stored = { id: '7', type: '3', access: '4,64', token: 'login', is_manager: 1, is_show_media: true }

beforeEach(() => {
  setActivePinia(createPinia())
  window.localStorage.clear()
  useAccountStore().setAccountDetail(stored)
})

test('a changed account keeps its login and what only the start-up data tell, but no password', () => {
  const accounts = useAccountStore()
  // The id 7 matches the stored '7', since both are compared as text. The flag `false` stays,
  // because only a missing flag takes the former value.
  accounts.setAccountDetail({ id: 7, type: '3', access: [4, 45], password: 'secret', is_show_media: false })
  expect(accounts.getAccountDetail).toEqual({
    id: 7,
    type: '3',
    access: '4,45',
    token: 'login',
    is_manager: 1,
    is_show_media: false,
  })
  expect(service.getAccountInfo()).toEqual(accounts.getAccountDetail)
  // '5' occurs in the text '4,45', but is no entry of it.
  expect([accounts.can(45), accounts.can(64), accounts.can('5')]).toEqual([true, false, false])
})

test('another account takes over none of them', () => {
  // Without `access`, the rights become an empty text instead of the former ones.
  useAccountStore().setAccountDetail({ id: '8', token: 'next' })
  expect(service.getAccountInfo()).toEqual({ id: '8', access: '', token: 'next' })
})

test('a record of nobody changes nothing', () => {
  useAccountStore().setAccountDetail({ is_manager: 0 })
  expect(service.getAccountInfo()).toEqual(stored)
})
