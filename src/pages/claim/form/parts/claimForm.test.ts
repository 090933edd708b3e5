/*
 * Checks how a claim is filled in from the service's record, searched for its first fault and
 * encoded for sending. Most tests start from one complete claim and change a few fields, so a
 * reported fault comes from that change.
 */
import { expect, test } from 'vitest'
import { encodeClaim, fillClaim, findFault, proofsOf, type ClaimForm } from './claimForm'

const stored = { url: 'https://static.example/1.jpg', id: 9 }
/**
 * Still has its `file`, which marks a picture that was never uploaded.
 */
const picked = { file: new File([], 'cake.jpg'), path: 'blob:2' }

/** A complete claim for lost goods, whose courier was called through the merchant's own account. */
const claim = (changes: Partial<ClaimForm> = {}) => {
  const form = fillClaim({
    order_id: 'e1024',
    delivery_id: 7,
    linkman: '王芳',
    contact_phone: '13800138000',
    claim_type: { options: [], value: '2' },
    goods_type: { options: [], value: 'cake' },
    apply_claim_amount: '88.5',
    apply_desc: '蛋糕丢失',
    order_proves: [stored],
    damage_proves: [stored],
    value_proves: [stored],
    able_pay_type: { options: [{ name: '支付宝', value: 'alipay' }], value: 'alipay' },
    pay_info: { claim_pay_type: 'alipay', pay_account_name: '王芳', pay_account_no: 'wang@example.com' },
  })
  // A shallow merge: a change replaces a whole field, so a choice has to be given with both its
  // options and its value.
  return Object.assign(form, changes)
}

test('a record without anything can be filled in, and names what is missing first', () => {
  const record = { linkman: undefined, apply_claim_amount: -1 }
  const form = fillClaim(record, 'e7')
  // The same object, not a copy: whoever passes a record in gets it changed.
  expect(form).toBe(record)
  // The negative amount is emptied, so the input doesn't start with -1.
  expect(form).toMatchObject({ order_id: 'e7', linkman: '', apply_claim_amount: '', value_proves: [] })
  expect(findFault(form)).toBe('请输入申请人姓名')
  expect(findFault(claim())).toBeUndefined()
})

test('only the details of the stored kind of account are offered', () => {
  // Holds one detail of each kind of account. The stored kind decides which one survives, and the
  // other becomes an empty text.
  const account = { pay_account_no: 'wang@example.com', claim_pay_bank: '工商银行' }
  const filled = (claim_pay_type: string) => fillClaim({ pay_info: { ...account, claim_pay_type } }).pay_info
  expect(filled('bank')).toMatchObject({ pay_account_no: '', claim_pay_bank: '工商银行' })
  expect(filled('alipay')).toMatchObject({ pay_account_no: 'wang@example.com', claim_pay_bank: '' })
})

// An empty amount counts as 0 and 'abc' as NaN; neither is above 0, so both get the same message.
// In the row with `logistic_mode` '2' the order proofs are empty as well, yet the proofs of value
// are the ones reported.
test.each<[string, Partial<ClaimForm>]>([
  ['索赔金额必须大于0', { apply_claim_amount: '' }],
  ['索赔金额必须大于0', { apply_claim_amount: 'abc' }],
  ['请上传订单截图', { order_proves: [] }],
  ['请上传物品价值图片', { logistic_mode: '2', order_proves: [], value_proves: [] }],
  // If no kind of payee is chosen, a bank account is asked for.
  ['请填写银行户名', { able_pay_type: { options: [], value: '' } }],
])('%s', (message, changes) => {
  expect(findFault(claim(changes))).toBe(message)
})

test('other reasons need no proofs', () => {
  // The order proofs are emptied to show that they don't count as a fault for this reason.
  const form = claim({ claim_type: { options: [], value: 'others' }, order_proves: [] })
  expect(proofsOf(form)).toEqual([])
  expect(findFault(form)).toBeUndefined()
})

test('goes out as the service reads it, and stays as it was typed', () => {
  const form = claim({
    claim_reason: 'x',
    error_tip: [{ key: 'order_proves', text: '看不清' }],
    shop_id: undefined,
    apply_no: 'A1',
    order_proves: [stored, picked],
  })
  // A bank detail in a claim that is paid through Alipay: it has to go out empty but stay in the
  // form.
  form.pay_info.claim_pay_card_no = '6222'
  // Taken apart because both are JSON texts; they are parsed before comparing, so the order of
  // their keys doesn't matter.
  const { pay_info, order_proves, ...fields } = encodeClaim(form)
  expect(fields).toEqual({
    order_id: '1024',
    delivery_id: 7,
    apply_no: 'A1',
    logistic_mode: '1',
    linkman: '王芳',
    contact_phone: '13800138000',
    claim_type: '2',
    goods_type: 'cake',
    apply_claim_amount: '88.5',
    apply_desc: '蛋糕丢失',
    damage_proves: JSON.stringify([stored]),
    value_proves: JSON.stringify([stored]),
  })
  // A picture that was never uploaded is left out: its path exists only on this phone.
  expect(JSON.parse(order_proves as string)).toEqual([stored])
  expect(JSON.parse(pay_info as string)).toMatchObject({
    claim_pay_type: 'alipay',
    pay_account_no: 'wang@example.com',
    claim_pay_card_no: '',
    claim_pay_bank_account_type: 'public',
  })
  expect(form.pay_info.claim_pay_card_no).toBe('6222')

  // Only the choice changes, while `pay_info.claim_pay_type` in the form is still 'alipay'. The
  // kind that is sent follows the choice, and the card number typed before goes out now.
  form.able_pay_type.value = 'bank'
  expect(JSON.parse(encodeClaim(form).pay_info as string)).toMatchObject({
    claim_pay_type: 'bank',
    pay_account_no: '',
    claim_pay_card_no: '6222',
  })
})
