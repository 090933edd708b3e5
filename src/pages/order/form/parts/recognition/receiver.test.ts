/*
 * Checks that data of one customer never mix with those of another when a recognised or copied
 * text is put into an order. `takeReceiver` and `fillGaps` change the record in place, and the
 * tests compare it with a fresh `formOf`, so a field that was changed by mistake fails the test
 * too. The first may replace a customer, the second only fills gaps.
 */
import { expect, test } from 'vitest'
import type { OrderFormRecord } from '@/types/orderForm'
import { noPlace } from '@/store/modules/orderForm'
import { fillGaps, takeReceiver, type Receiver } from './receiver'

/**
 * A filled record of one customer; `more` replaces single fields.
 */
const formOf = (more = {}) =>
  ({
    id: 7,
    real_name: '张三',
    phone: '13800138000',
    phone_ext: '12',
    address: '1幢',
    map_address: '文华苑',
    longitude: 121,
    latitude: 31,
    gcj02_longitude: 120,
    gcj02_latitude: 30,
    ...more,
  }) as unknown as OrderFormRecord

/**
 * What remains of a customer who was replaced: no name, no number, no place. The rows add what the
 * new text tells.
 */
const nobody = { real_name: '', phone: '', phone_ext: '', ...noPlace }
const other = { phone: '13900139000', phone_ext: '3' }
// Number and extension together tell customers apart: 13800138000 with 3 is not the one with 12,
// so name and place go. Without a new address the old place stays, and a new number takes the old
// extension away.
test.each<[string, Receiver, object]>([
  [
    'another customer',
    { name: '李四', phone: '13900139000_3', address: '2幢' },
    { ...nobody, ...other, real_name: '李四', address: '2幢' },
  ],
  [
    'another extension of a shared number',
    { phone: '13800138000_3', address: '2幢' },
    { ...nobody, phone: '13800138000', phone_ext: '3', address: '2幢' },
  ],
  [
    'somebody else without a phone',
    { name: '李四', address: '2幢' },
    { ...nobody, real_name: '李四', address: '2幢' },
  ],
  [
    'another contact at the same address',
    { name: '李四', phone: '13900139000_3' },
    { ...other, real_name: '李四' },
  ],
  ['the same phone', { phone: '13800138000_12', address: '2幢' }, { address: '2幢' }],
  ['a phone alone', { phone: 13900139000 }, { phone: '13900139000', phone_ext: '' }],
  ['an address alone', { address: '2幢' }, { address: '2幢' }],
])('nothing of one customer stays with another: %s', (_what, receiver, changes) => {
  const form = formOf()
  takeReceiver(form, receiver)
  expect(form).toEqual(formOf(changes))
})

test('a text completes what was typed before', () => {
  const form = formOf({ ...nobody, real_name: '李女士', phone: '13800138000' })
  // The same text empties the phone in the table above. Here the form held just a name and a
  // number, so the number stays with the new name.
  takeReceiver(form, { name: '李四', address: '2幢' })
  expect(form).toEqual(formOf({ ...nobody, real_name: '李四', phone: '13800138000', address: '2幢' }))
})

test.each([
  ['a name', { real_name: '王五' }],
  ['a phone number', { phone: '13700137000', phone_ext: '' }],
  ['a door', { address: '3幢' }],
  ['a place', { ...noPlace, map_address: '紫荆花苑', gcj02_longitude: 119, address: '2幢' }],
])('%s that was typed while a text was recognised stays', (_what, typed) => {
  const form = formOf(typed)
  // The third argument is the record from before the recognition. Fields that differ from it were
  // typed meanwhile and win over the text; a typed number also keeps its empty extension instead
  // of getting the 3.
  takeReceiver(form, { name: '李四', phone: '13900139000_3', address: '2幢' }, formOf())
  expect(form).toEqual(formOf({ ...nobody, ...other, real_name: '李四', address: '2幢', ...typed }))
})

test('what was copied fills only what is empty, and never names another order', () => {
  const form = formOf({ id: 0, phone: '', phone_ext: '' })
  const told = { id: 9, name: '', phone: '13900139000_3', address: '2幢', city_code: '330100' }
  // `phone_ext` is reported although `told` has no such field: it comes out of "13900139000_3".
  // The id 9 is left out even though the form's own is 0.
  expect(fillGaps(form, told)).toEqual(['phone', 'city_code', 'phone_ext'])
  expect(form).toEqual(formOf({ id: 0, phone: '13900139000', phone_ext: '3', city_code: '330100' }))
  expect(fillGaps(form, { phone: '13700137000_5' })).toEqual([])
  const other = formOf({ phone_ext: '' })
  // The extension is empty, but 5 belongs to a number that wasn't taken over.
  expect(fillGaps(other, { phone: '13700137000_5' })).toEqual([])
  expect(other.phone_ext).toBe('')
})

test('a copied number can be typed over, also where it comes as one', () => {
  const form = formOf({ phone: '', phone_ext: '' })
  fillGaps(form, { phone: 13900139000 })
  // It must become a text: `faultOf`, for one, calls `includes` on the phone, which a number
  // doesn't have.
  expect(form.phone).toBe('13900139000')
})
