/*
 * Checks the stored records through `service` and, beneath it, the raw keys in the browser's
 * storage. The storage is emptied before each test, because the tests share keys and the signed-in
 * merchant is itself a stored record.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { Config } from '@/config'
import { service } from './service'
import { getAppLocalStorage, localStorage } from './storage'

beforeEach(() => window.localStorage.clear())

test('what is no record reads as an empty one', () => {
  // The first text fails to parse; the others are valid JSON but hold no object.
  for (const text of ['not JSON', '5', 'true', 'null']) {
    window.localStorage.setItem('key', text)
    expect(getAppLocalStorage('key')).toEqual({})
  }
  expect(getAppLocalStorage('never written')).toEqual({})
})

test('what a stored record holds as null isn’t there, as in a reply', () => {
  window.localStorage.setItem('accountInfo', '{"id":7,"shop_id":null}')
  // A default replaces only undefined, so a null that survived the reading would show up here.
  const { id, shop_id = '' } = service.getAccountInfo()
  expect([id, shop_id]).toEqual([7, ''])
})

test('values are written as text, empty ones remove the key', () => {
  localStorage('list', [1, 2])
  expect(getAppLocalStorage('list')).toEqual([1, 2])
  // Only null and the empty text delete a key, so 0 must be kept, as the text "0".
  localStorage('number', 0)
  expect(localStorage('number')).toBe('0')
  for (const empty of [null, '']) {
    localStorage('list', empty)
    expect(localStorage('list')).toBeNull()
    // Fills the key again, so that the next empty value has something to remove.
    localStorage('list', 'again')
  }
})

test('a browser that blocks its storage keeps nothing, and nothing breaks', () => {
  // Reading the property itself throws, before any method of the storage is called.
  const blocked = vi.spyOn(window, 'localStorage', 'get').mockImplementation(() => {
    throw new DOMException('', 'SecurityError')
  })
  service.setAccountInfo({ token: 'login' })
  expect(service.isLogin()).toBe(false)
  expect(service.getToken()).toBe('')
  blocked.mockRestore()
})

test('each merchant of a chain has filters of its own', () => {
  service.setMerchantInfo({ id: 7 })
  service.setOrderQueryFilterConfig({ shop_id: '1,2', shop_num: 2 })
  service.setMerchantInfo({ id: 8 })
  expect(service.getOrderQueryFilterConfig()).toEqual({})
  service.setMerchantInfo({ id: 7 })
  expect(service.getOrderQueryFilterConfig()).toEqual({ shop_id: '1,2', shop_num: 2 })
  // The merchant's id is added to the key at each call, so switching back to 7 finds the first
  // record again.
  expect(localStorage('orderQueryFilter-7')).toBe('{"shop_id":"1,2","shop_num":2}')
})

test('an order filter of an older version moves to the merchant signed in', () => {
  service.setMerchantInfo({ id: 7 })
  service.setOrderFilterConfig({ source: 'later' })
  // The old shared key has no merchant id. Its filter replaces the one that merchant 7 already
  // had, and the key is then deleted, so merchant 8 finds nothing.
  localStorage('orderFilter', { source: 'older' })
  expect(service.getOrderFilterConfig()).toEqual({ source: 'older' })
  expect(localStorage('orderFilter')).toBeNull()
  service.setMerchantInfo({ id: 8 })
  expect(service.getOrderFilterConfig()).toEqual({})
})

test('a guide seen under an older guide version shows again', () => {
  service.setGuideFlag('order', true)
  expect(service.getGuideFlag('order')).toBe(true)
  expect(service.getGuideFlag('goods')).toBe(false)
  localStorage('guideInfo', { order: true, version: '2.9' })
  expect(service.getGuideFlag('order')).toBe(false)
  expect(Config.guideVersion).not.toBe('2.9')
})

test('defaults stand in for a missing record, not for missing fields', () => {
  expect(service.getNotifyConfig()).toMatchObject({ created: 1, im: 0 })
  // The stored record replaces the defaults as a whole: `created` is now absent, not 1.
  service.setNotifyConfig({ im: 1 })
  expect(service.getNotifyConfig()).toEqual({ im: 1 })
  expect(service.getPopFlag()).toBe(0)
  service.setPopFlag('12')
  expect(service.getPopFlag()).toBe('12')
})
