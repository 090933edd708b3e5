/*
 * Takes records in the shapes the service sends through `fillForm`, edits the form as its pages
 * would, and looks at what `fieldsToSend` makes of it. The tests cover both directions, since a
 * value that is filled in wrongly on loading would be lost or garbled only when it is sent.
 */
import { expect, test } from 'vitest'
import { _formTpl, _skuTpl } from '@/lib/const/goodsTemplate'
import type { GoodsForm } from '@/types/goods'
import { fieldsToSend, fillForm } from './goodsRecord'

const empty = { days: [0, 0, 0, 0, 0, 0, 0], times: [] }
const load = (record: object) => fillForm(record as Partial<GoodsForm>)

test('what the service leaves empty can be filled, and reaches it again', () => {
  const form = load({
    id: 7,
    tag_id: [],
    times: '',
    channels: undefined,
    sale_time: '1',
    description: undefined,
    propertys: { ebai: [], eleme: { 3: { propertyId: 3 } } },
    source_cate_map: [],
    skus: [{ id: 70, stock: 0, times: { days: [], times: [] }, sale_propertys: [], act_price: [] }],
  })
  expect(form).toMatchObject({ times: empty, channels: [], sale_time: 1, description: '' })
  // Had `tag_id` stayed the array that came in, JSON would drop this named field and the choice
  // would never be sent.
  form.tag_id.ebai = 5
  form.propertys.ebai!['9'] = { propertyId: 9, propertyName: '产地', propertyValues: [] }
  const [sku] = form.skus
  // The stock of 0 stays, because only fields that hold objects are replaced by the template's.
  expect(sku).toMatchObject({ stock: 0, times: empty, act_price: _skuTpl().act_price })
  sku!.sale_propertys!.ebai = {}

  const sent = fieldsToSend(form)
  expect(sent.tag_id).toBe('{"ebai":5}')
  expect(JSON.parse(String(sent.propertys))).toMatchObject({ ebai: { 9: {} }, eleme: { 3: {} } })
  expect(JSON.parse(String(sent.skus))[0].sale_propertys).toEqual({ ebai: {} })
})

test('a platform for which the service sends no category or properties can be filled in', () => {
  // The null and the empty array must both become an object that can take entries, while the
  // filled platform stays as it is.
  const none = { eleme: null, ebai: [], swiftbuy: { name: '蛋糕', value: '2,201' } }
  const recordOf = (each: object) => ({
    source_cate_map: each,
    propertys: each,
    skus: [{ sale_propertys: each }],
  })
  expect(load(recordOf(none))).toMatchObject(recordOf({ ...none, eleme: {}, ebai: {} }))
})

test('a goods goes back with what the form never shows, and with its SKUs as they were', () => {
  const skus = [{ ..._skuTpl(), id: 70, status: 2, act_price: [] }]
  const form = load({ id: 7, is_spciality: 1, save_status: 2, targets: '8', short_title: '旧', skus })
  const sent = fieldsToSend(form)
  expect(sent).toMatchObject({ id: 7, is_spciality: 1, save_status: 2, targets: '' })
  // `base_skus` is written from the SKUs as they came, before they are filled: here `act_price` is
  // still an empty array.
  expect(sent.base_skus).toBe(JSON.stringify(skus))
  expect(JSON.parse(String(sent.skus))).toMatchObject([{ id: 70, status: 2 }])
  // The template has no such field, so `fillForm` leaves the old short title out.
  expect(sent).not.toHaveProperty('short_title')
  // The further fields are spread last, so they replace the form's status and the emptied
  // `targets`.
  expect(fieldsToSend(form, { save_status: 3, targets: [12, 34] })).toMatchObject({
    save_status: 3,
    targets: [12, 34],
  })
})

// `extras` isn't among the fields that are sent as JSON even when empty, so an empty list becomes
// an empty text. Plain values stay a list, and objects are written as JSON.
test.each<[unknown, unknown]>([
  [[], ''],
  ['', ''],
  [
    [1, 2],
    [1, 2],
  ],
  [[{ a: 1 }], '[{"a":1}]'],
  [{ a: 1 }, '{"a":1}'],
])('further facts %j are sent as %j', (extras, text) => {
  expect(fieldsToSend(load({ extras })).extras).toEqual(text)
})

test('a new goods has no field that would be sent as "undefined" or "[object Object]"', () => {
  const sent = fieldsToSend({ ..._formTpl(), skus: [_skuTpl()] })
  expect(Object.entries(sent).filter(([, value]) => /undefined|object/.test(String(value)))).toEqual([])
})
