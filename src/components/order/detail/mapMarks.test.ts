/*
 * Checks which marks an order's map gets and what their labels say, first without a courier and
 * then with one. Cases state only what differs from a default order with a known shop and
 * customer. An undefined entry in an expected list is a mark without a label, whereas an empty
 * list means no marks at all.
 */
import { expect, test } from 'vitest'
import type { OrderDetail } from '@/types/orderDetail'
import { mapMarks, type Locate } from './mapMarks'

/**
 * Stands in for the map platform's conversion and gives empty texts for a missing coordinate, as
 * `Locate` demands.
 */
const locate: Locate = (place) => ({ lng: place?.longitude ?? '', lat: place?.latitude ?? '' })
const here = { longitude: 120, latitude: 30 }
const trail = { dispatcher: here, sender: here, distance: '1.2公里' }

/** The labels of the marks on an order's map, the uppermost mark first. */
function labels(own: object, at?: object) {
  // `own` is spread last, so a case can also take a default away, as `latitude: undefined` does.
  const order = { status: 'created', delivery_distance: 1500, shop: here, ...here, ...own } as OrderDetail
  // Sorting makes the result independent of the order in which marks are built: customer 101
  // before shop 100, or courier 101, shop 100 and waiting customer 99.
  return mapMarks(order, locate, at)
    .sort((a, b) => b.zIndex - a.zIndex)
    .map(({ label }) => label)
}

// The limit itself still counts as metres: 1000 stays in metres, while the default of 1500 becomes
// 1.5 kilometres.
test.each([
  ['metres', { delivery_distance: 999 }, ['距离门店 999 米', undefined]],
  ['up to a kilometre', { delivery_distance: '1000' }, ['距离门店 1000 米', undefined]],
  ['kilometres', {}, ['距离门店 1.5 公里', undefined]],
  ['an unknown distance', { delivery_distance: 0 }, ['', undefined]],
  ['an errand', { status: 'confirm', delivery_type: 9 }, ['商家距离顾客 1.5 公里', undefined]],
  ['a failed errand', { status: 'expect', delivery_type: 9 }, ['距离门店 1.5 公里', undefined]],
  ['no place of the shop', { shop: undefined }, [undefined]],
  ['no place of the customer', { latitude: undefined }, []],
  ['a customer who comes', { is_picker: 1, latitude: undefined }, ['到店自提']],
])('before a courier has come: %s', (_name, own, shown) => expect(labels(own)).toEqual(shown))

// For errands the status names the destination the other way round: "pickup" leads to the customer
// and "delivering" to the shop.
test.each([
  ['the trail is not known yet', { status: 'pickup' }, undefined, [undefined]],
  ['to the shop', { status: 'pickup' }, trail, ['距离门店  1.2公里', undefined, undefined]],
  [
    'to the customer',
    { status: 'delivering' },
    { ...trail, is_dispatch: 1 },
    ['距离顾客  1.2公里', undefined, undefined],
  ],
  [
    'an errand to the customer',
    { status: 'pickup', delivery_type: 9 },
    trail,
    ['骑手距离顾客1.2公里', undefined, undefined],
  ],
  [
    'an errand to the shop',
    { status: 'delivering', delivery_type: 9 },
    trail,
    ['骑手距离商家1.2公里', undefined, undefined],
  ],
])('with a courier: %s', (_name, own, at, shown) => expect(labels(own, at)).toEqual(shown))
