import { expect, test } from 'vitest'
import type { OrderFormRecord } from '@/types/orderForm'
import { fillGaps, takeReceiver } from './receiver'

const fields = { longitude: 'gcj02_longitude', latitude: 'gcj02_latitude' }
const formOf = (more = {}) =>
  ({
    id: 7,
    real_name: '张三',
    phone: '13800138000',
    phone_ext: '12',
    address: '1幢',
    map_address: '文华苑',
    gcj02_longitude: 120,
    gcj02_latitude: 30,
    ...more,
  }) as unknown as OrderFormRecord

const noPlace = { map_address: '', gcj02_longitude: 0, gcj02_latitude: 0 }
test.each([
  ['another customer', { name: '李四', phone: '13900139000_3', address: '2幢' }, noPlace],
  ['another extension of a shared number', { phone: '13800138000_3', address: '2幢' }, noPlace],
  ['the same phone', { phone: '13800138000_12', address: '2幢' }, {}],
  ['a phone alone', { phone: 13900139000 }, {}],
  ['an address alone', { address: '2幢' }, {}],
])('the place on the map belongs to the customer: %s', (_what, receiver, place) => {
  const form = formOf()
  takeReceiver(form, receiver, fields)
  const { name, phone, address } = receiver as Record<string, string | undefined>
  const [number, extension = ''] = String(phone ?? '13800138000_12').split('_')
  const told = { real_name: name ?? '张三', phone: number, phone_ext: extension, address: address ?? '1幢' }
  expect(form).toEqual(formOf({ ...told, ...place }))
})

test('what was copied fills only what is empty, and never names another order', () => {
  const form = formOf({ id: 0, phone: '', phone_ext: '' })
  fillGaps(form, { id: 9, name: '', phone: '13900139000_3', address: '2幢', city_code: '330100' })
  expect(form).toEqual(formOf({ id: 0, phone: '13900139000_3', phone_ext: '', city_code: '330100' }))
})
