/*
 * Tests compensation claims from the form to the decision, through the claim store and `$api`.
 * `file` asks for the form and submits it, `detail` and `list` show what became of it. The
 * decision comes later by itself, so tests poll for it, and those that need one set the merchant's
 * pace first.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test } from 'vitest'
import { $api } from '@/api'
import type { Fields } from '@/api/HttpRequest'
import { orderRoot } from '@/api/orderRoot'
import { useClaimStore } from '@/store/modules/claim'
import type { ClaimRecord } from '@/types/claim'
import type { DemoOrder } from './orders'
import { valueOf } from './seed/claims'
import { signIn, startDemo } from './testing'
import { seedPace } from './time'
import type { Merchant } from './world'

let merchant: Merchant
/** Two orders that a courier company has just delivered: `order` on the second back end, `other` on the main one. */
let order: DemoOrder
let other: DemoOrder
beforeEach(async () => {
  const world = await startDemo()
  setActivePinia(createPinia())
  merchant = world.merchants[0]!
  // The picture has been uploaded.
  world.files.set('proof', new File(['x'], 'proof.jpg'))
  // `undefined` in the list also drops orders that have no delivery at all.
  const fresh = merchant.orders.filter(
    ({ status, deliveries }) =>
      status === 'done' && !['bingex', undefined].includes(deliveries[0]?.logistic_tag),
  )
  order = fresh.find(({ id }) => id.startsWith('e'))!
  other = fresh.find(({ id }) => !id.startsWith('e'))!
  // Fixed goods make their worth known: enough to pay the 66.5 of the usual claim in full, but not
  // more than the 500 claimed below.
  for (const each of [order, other]) each.goods = [{ ...each.goods[0]!, goods_price: 15_000, number: 2 }]
})

const claimed = ({ id, deliveries }: DemoOrder) => ({ order_id: id, delivery_id: deliveries[0]!.id })
/**
 * The address names the file stored before each test, as pictures without a stored file are
 * refused.
 */
const proof = JSON.stringify([{ url: 'https://upload.example/files/proof' }])

/** Fills in the claim form that the service gives, and sends it as the client does. */
async function file(of: DemoOrder, own: Fields = {}) {
  const { data } = await useClaimStore().claimApply(claimed(of))
  // The form holds its choices as objects with options, but a submitted claim needs plain codes.
  // They are taken out here and set again below; the rest, such as `delivery_id`, goes back as it
  // came.
  const { able_pay_type: _able, error_tip: _tip, claim_type: _type, goods_type: _goods, ...rest } = data!
  const { baseUrl, orderId } = orderRoot(data!.order_id!)
  return $api.call(`${baseUrl}/claim/submit/`, {
    ...(rest as Fields),
    order_id: orderId,
    claim_type: '1',
    goods_type: '1',
    apply_claim_amount: 66.5,
    apply_desc: '送到时已经压扁',
    order_proves: proof,
    damage_proves: proof,
    value_proves: proof,
    pay_info: JSON.stringify({ claim_pay_type: 'alipay', pay_account_name: '林', pay_account_no: '138' }),
    ...own,
  })
}
const detail = async (of: DemoOrder) => (await useClaimStore().claimDetail(claimed(of))).data!
const list = async (status: string) =>
  (await $api.call<{ data: ClaimRecord[] }>('/claim/list/', { status, page: 1 })).data!.data

test('a claim is filed once, withdrawn, filed again and paid', async () => {
  const store = useClaimStore()
  await file(order)
  expect((await list('PROCESSING'))[0]).toMatchObject({
    order_id: order.id,
    status: 0,
    apply_claim_amount: 66.5,
  })
  await expect(file(order)).rejects.toMatchObject({ message: '该配送已申请理赔，请勿重复提交' })
  // The order's delivery has an open claim, so nothing is left to claim for.
  expect((await store.getClaimApplyList({ order_id: order.id })).data).toEqual({})

  expect((await store.rollBackClaim(claimed(order))).data).toBeUndefined()
  expect((await list('ROLLBACK'))[0]).toMatchObject({
    order_id: order.id,
    operates: [{ flag: 'apply', text: '重新申请' }],
  })
  await expect(store.rollBackClaim(claimed(order))).rejects.toMatchObject({ message: '理赔已撤销' })

  // Set this late because the steps above need a claim that is still undecided. The decision on
  // the withdrawn claim changes nothing, as it applies to waiting claims alone.
  merchant.part(seedPace).minute = 1
  await file(order)
  await expect.poll(() => detail(order)).toMatchObject({ status: 10, claim_amount: 66.5, operates: [] })
  await expect(store.rollBackClaim(claimed(order))).rejects.toMatchObject({ message: '理赔已处理，不能撤销' })
  const search = { page: 1, keyword: order.id }
  // A new claim replaces the former one for the same delivery, so the search finds one record and
  // not two.
  expect((await $api.call<ClaimRecord[]>('/claim/search/', search)).data).toHaveLength(1)
})

test('much money needs more proof, and no more is paid than the goods were worth', async () => {
  merchant.part(seedPace).minute = 1
  // 500 yuan are 50,000 fen, above the 20,000 up to which one proof of value will do. With a
  // single picture the claim comes back as incomplete.
  await file(other, { apply_claim_amount: 500 })
  await expect.poll(() => detail(other)).toMatchObject({ status: 2, tip: expect.stringContaining('200') })
  const { data } = await useClaimStore().claimApply(claimed(other))
  expect(data).toMatchObject({ apply_claim_amount: 500, error_tip: [{ key: 'value_proves' }] })
  // The same picture twice is enough, because the proofs are counted and not compared.
  const two = JSON.stringify([...data!.value_proves, ...data!.value_proves])
  await file(other, { apply_claim_amount: 500, value_proves: two })
  await expect.poll(() => detail(other)).toMatchObject({ status: 10, claim_amount: valueOf(other) / 100 })

  // Type 3 is judged by the delivery's penalty and not by the goods. This delivery has none, so
  // nothing is paid.
  await file(order, { claim_type: '3' })
  await expect
    .poll(() => detail(order))
    .toMatchObject({ status: 6, refuse_reason: '该配送未产生取消违约金', claim_amount: 0 })
})

test('an incomplete claim is refused with what is missing', async () => {
  // Each case spoils one field of a complete form. Nothing gets filed, so no case meets a former
  // claim from the one before.
  const refusals: [own: Fields, message: string][] = [
    [{ apply_claim_amount: -1 }, '请填写正确的索赔金额'],
    [{ damage_proves: '[]' }, '请上传索赔证明'],
    [{ value_proves: '[{"path":"blob:1"}]' }, '图片未上传成功，请重新上传'],
    [{ pay_info: '{"claim_pay_type":"bank"}' }, '请填写银行户名'],
    [{ delivery_id: other.deliveries[0]!.id }, '配送单不存在'],
  ]
  for (const [own, message] of refusals) {
    await expect(file(order, own)).rejects.toMatchObject({ message })
  }
  await signIn('demo2')
  // Already the request for the form is refused, before anything is submitted.
  await expect(file(order)).rejects.toMatchObject({ message: '配送单不存在' })
})
