/*
 * Checks what keeps an order from being saved, which request saves it, and when a merged order
 * needs a question. `recordOf` gives a complete record in which a case changes a few fields, and
 * `request` adds neutral choices for the save. `masked` plays the loaded order, whose hidden
 * customer data the record is compared with.
 */
import { createPinia, setActivePinia } from 'pinia'
import { expect, test } from 'vitest'
import { API_ELEME } from '@/config/settings'
import { useOrderFormStore } from '@/store/modules/orderForm'
import type { GoodsLine, OrderFormRecord } from '@/types/orderForm'
import { changesMerged, faultOf, orderRequest, type EditedOrder } from './orderRequest'

// The store is used outside an app, so a Pinia must be active before the next line.
setActivePinia(createPinia())
const form = useOrderFormStore()

/**
 * The store's form supplies the full set of fields. It is reset first and then copied, so that
 * assigning a field of the result leaves the store alone.
 */
function recordOf(own: Partial<OrderFormRecord> = {}): OrderFormRecord {
  form.resetForm()
  return {
    ...form.getForm,
    map_address: '文华苑',
    address: '3幢',
    real_name: '周小满',
    phone: '13812345678',
    ...own,
  }
}

const times = { delivery_time: 100, delivery_end: 200 }
const request = (record: OrderFormRecord, own: object = {}, order: EditedOrder = {}) =>
  orderRequest(record, {
    order,
    isEleme: false,
    isCopy: false,
    isBaidu: false,
    isDispatch: false,
    times,
    ...own,
  })

/** An order with masked customer data, as the service sends it. */
const masked: EditedOrder = {
  phone: '138****5678,12',
  address: '3幢***',
  map_address: '文华苑***',
  unencrypted_phone: '13812345678_12',
  unencrypted_address: '3幢1201',
}

// The checks run in the order address, name, phone, and the first gap decides the text. Type 1
// needs no address, so its row goes on to the missing name. The loaded "138****5678,12" matches
// the number and extension 12 in the record, but not an end of 5679 or an extension 13.
test.each<[Partial<OrderFormRecord>, string | undefined]>([
  [{ map_address: '' }, '请选择收货人地址'],
  [{ map_address: '', delivery_type: 9 }, '请选择联系人地址'],
  [{ map_address: '', delivery_type: 1, real_name: '' }, '请输入收货人姓名'],
  [{ phone: '', delivery_type: 9 }, '请输入联系人手机号'],
  [{ phone: '138****5679', phone_ext: '12' }, '请检查手机号格式'],
  [{ phone: '138****5678', phone_ext: '13' }, '请检查手机号格式'],
  [{ phone: '138****5678', phone_ext: '12' }, undefined],
  [{ map_address: '', delivery_type: 1 }, undefined],
])('%o is answered with %s', (own, message) => {
  expect(faultOf(recordOf(own), masked)).toBe(message)
})

test('every field goes to the service in its form', () => {
  const goods = [{ name: '可颂', number: 3, goods_price: 1500 }] as GoodsLine[]
  const { baseUrl, fields, id } = request(recordOf({ phone_ext: '12', goods, extra: ['a', 'b'] }), {
    isDispatch: true,
  })
  expect([baseUrl, id]).toEqual(['', ''])
  // 3 pieces at 1500 make 4500. The confirmation is 1 because the order is dispatched at once.
  expect(fields).toMatchObject({
    id: '0',
    ...times,
    phone: '13812345678_12',
    phone_ext: '12',
    total_price: 4500,
    goods: JSON.stringify(goods),
    extra: ['a', 'b'],
    system_remark: 0,
    use_gcj02: 1,
    auto_confirm: 1,
  })
  // `toMatchObject` doesn't notice a field that is absent from its list, so the names are compared
  // too.
  expect(Object.keys(fields)).toEqual(expect.arrayContaining(Object.keys(form.getForm)))
})

// Expected are the back end's root, the id in the request and the id for the caller. The "e" is
// taken off for the request and put back for the caller, whether or not the record had it. New
// orders send "0" and give the caller an empty id.
test.each([
  ['an order', { id: '88' }, {}, ['', '88', '88']],
  ['one of the second back end', { id: 'e88' }, { isEleme: true }, [API_ELEME, '88', 'e88']],
  ['one whose "e" the reply forgot', { id: 88 }, { isEleme: true }, [API_ELEME, '88', 'e88']],
  ['a copy', { id: 'e88', delivery_type: 9 }, { isEleme: true, isCopy: true }, ['', '0', '']],
  ['one that becomes a take-goods order', { id: 'e88', delivery_type: 9 }, { isEleme: true }, ['', '0', '']],
])('no other order is overwritten: %s', (_what, own, choice, [root, sent, full]) => {
  const { baseUrl, fields, id } = request(recordOf(own), choice)
  expect([baseUrl, fields.id, id]).toEqual([root, sent, full])
})

test('a copy carries the real data of what was left as it came', () => {
  // Phone and address equal the masked ones and are replaced by the real data. The place differs
  // from "文华苑***", so it counts as the user's choice and stays.
  const came = { id: '88', phone: '138****5678', phone_ext: '12', address: '3幢***', map_address: '滨江府' }
  const { fields } = request(recordOf(came), { isCopy: true }, masked)
  expect(fields).toMatchObject({ phone: '13812345678_12', address: '3幢1201', map_address: '滨江府' })
  // The same record saved as the existing order goes back with its stars.
  expect(request(recordOf(came), {}, masked).fields).toMatchObject({
    phone: '138****5678_12',
    address: '3幢***',
  })
})

test('a merged order asks when place or time change', () => {
  const order: EditedOrder = { is_group: 1, map_address: '文华苑', address: '3幢', delivery_time: 100 }
  const asks = (own: Partial<OrderFormRecord>, base = order) =>
    changesMerged(request(recordOf(own)).fields, base)
  // The request carries the delivery time 100 from `times`. A loaded 100 is no change, a loaded 90
  // is one.
  expect([asks({}), asks({ address: '4幢' }), asks({}, { ...order, delivery_time: 90 })]).toEqual([
    false,
    true,
    true,
  ])
  expect(asks({ address: '4幢' }, { ...order, is_group: 0 })).toBe(false)
})
