import {
  CLAIM_STATUS_MAP,
  ORDER_CLAIM_LOGISTIC_AUTO,
  ORDER_CLAIM_LOGISTIC_POLYMER,
  ORDER_CLAIM_MAP,
  STATUS_AUDIT_FAIL as REFUSED,
  STATUS_AUDIT_LOSS as SETTLED,
  STATUS_AUDIT_ROLLBACK as WITHDRAWN,
  STATUS_AUDIT_SUCCESS as GRANTED,
  STATUS_AUDITING as CHECKING,
  STATUS_FINISH as PAID,
  STATUS_SUPPLEMENT as INCOMPLETE,
  STATUS_WAIT_AUDITING as WAITING,
} from '@/lib/const/claim'
import type { ClaimApplication, ClaimPayee, ClaimProof, ClaimRecord } from '@/types/claim'
import type { Picture } from '@/types/picture'
import { sourceId } from './orderDetail'
import { deliveryOf, ownOrders } from './orderList'
import { serialOf, type DemoDelivery, type DemoOrder } from './orders'
import { found, refuse } from './reply'
import {
  claimableDeliveries,
  goodsTypes,
  payTypes,
  reasons,
  seedClaims,
  valueOf,
  type DemoClaim,
} from './seed/claims'
import type { Call, Fields } from './service'
import { seconds, stamp, wait } from './time'
import { fenOf } from './wallets'
import type { Merchant } from './world'

/** The number of a delivery at the courier company. */
export const deliveryNo = ({ id }: DemoDelivery) => `QS${id.replace('e', '')}`

const claimFor = (merchant: Merchant, { id }: DemoDelivery) =>
  merchant.part(seedClaims).find(({ delivery_id }) => delivery_id === id)

/** In these states a claim can be filed again: the text is that of the button. */
const applyTexts: Record<number, string> = {
  [CHECKING]: '补充资料',
  [INCOMPLETE]: '补充资料',
  [REFUSED]: '重新申请',
  [WITHDRAWN]: '重新申请',
}

/** Why nobody can claim for a delivery now. */
function objection(claim?: DemoClaim) {
  if (!claim || applyTexts[claim.status]) return
  return [SETTLED, PAID].includes(claim.status) ? '该配送已赔付' : '该配送已申请理赔，请勿重复提交'
}
export const isOpenForClaims = (merchant: Merchant, delivery: DemoDelivery) =>
  !objection(claimFor(merchant, delivery))

/** The delivery that a call is about, with the claim that staff have already filed for it, if any. */
function claimedOf(call: Call) {
  const { order, delivery } = deliveryOf(call, call.fields.delivery_id)
  if (call.fields.order_id?.replace('e', '') !== order.id.replace('e', '')) throw refuse('配送单不存在')
  return { order, delivery, claim: claimFor(call.merchant, delivery) }
}

/** The delivery for which a call files a claim, with its former claim. Refuses if it can't be claimed for. */
function toClaim(call: Call) {
  const claimed = claimedOf(call)
  const claimable = claimableDeliveries(claimed.order).find(({ delivery }) => delivery === claimed.delivery)
  if (!claimable?.isForm) throw refuse('该配送不支持在线理赔')
  const no = objection(claimed.claim)
  if (no) throw refuse(no)
  return claimed
}

/** Whether Quelvor's account with the courier company pays for the delivery, or the merchant's own. */
const modeOf = ({ wallet }: DemoDelivery) =>
  wallet === 'juhe' ? ORDER_CLAIM_LOGISTIC_POLYMER : ORDER_CLAIM_LOGISTIC_AUTO

const choice = (names: Record<string, string>, value = '') => ({
  options: Object.entries(names).map(([code, name]) => ({ name, value: code })),
  value,
})

/** Above so many fen the service wants to see more than one proof of what the goods were worth. */
const SMALL = 20_000
const hint = '请补充进货发票或网络订单截图，至少2张'

/** The claim form, filled in from the delivery's former claim. Without one, the payee is that of the latest claim. */
export function draftClaim(call: Call): ClaimApplication {
  const { order, delivery, claim } = toClaim(call)
  const { real_name, mobile } = call.account
  const pay_info = (claim ?? call.merchant.part(seedClaims)[0])?.pay_info ?? {}
  return {
    order_id: order.id,
    delivery_id: delivery.id,
    logistic_mode: modeOf(delivery),
    logistic_tag_text: delivery.logistic_name,
    source_id: sourceId(order),
    source_no: deliveryNo(delivery),
    linkman: claim?.linkman ?? real_name,
    contact_phone: claim?.contact_phone ?? mobile,
    claim_type: choice(reasons, claim?.claim_type),
    goods_type: choice(goodsTypes, claim?.goods_type),
    apply_claim_amount: claim ? claim.amount / 100 : -1,
    pay_insure_amount: delivery.wishes.insured ?? 0,
    order_proves: claim?.order_proves ?? [],
    damage_proves: claim?.damage_proves ?? [],
    value_proves: claim?.value_proves ?? [],
    apply_desc: claim?.apply_desc ?? '',
    able_pay_type: choice(payTypes, pay_info.claim_pay_type ?? 'alipay'),
    pay_info,
    error_tip: claim?.status === INCOMPLETE ? [{ key: 'value_proves', text: hint }] : [],
  }
}

const payeeFields: Record<string, [field: keyof ClaimPayee, missing: string][]> = {
  alipay: [
    ['pay_account_name', '请填写支付宝姓名'],
    ['pay_account_no', '请填写支付宝账号'],
  ],
  bank: [
    ['claim_pay_cardholder', '请填写银行户名'],
    ['claim_pay_card_no', '请填写银行卡号'],
    ['claim_pay_bank', '请填写收款银行'],
    ['claim_pay_branch_bank', '请填写开户支行'],
    ['pay_reserve_phone', '请填写预留电话'],
  ],
}

function readPayee({ pay_info = '{}' }: Fields) {
  const payee = JSON.parse(pay_info) as Partial<ClaimPayee>
  const fields = found(payeeFields[payee.claim_pay_type ?? ''], '请选择收款方式')
  const missing = fields.find(([field]) => !payee[field])
  if (missing) throw refuse(missing[1])
  return payee
}

/** Files a claim. `checkPictures` refuses addresses without a stored picture. */
export function fileClaim(call: Call, checkPictures: (addresses: string[]) => void) {
  const { order, delivery, claim: former } = toClaim(call)
  const { fields, merchant } = call
  const { linkman = '', contact_phone = '', claim_type = '', goods_type = '', apply_desc = '' } = fields
  if (!linkman) throw refuse('请输入申请人姓名')
  if (!contact_phone) throw refuse('请输入联系电话')
  if (!goodsTypes[goods_type]) throw refuse('请选择物品种类')
  if (!reasons[claim_type]) throw refuse('请选择申请原因')
  if (!apply_desc) throw refuse('申请说明不能为空')
  const amount = fenOf(fields.apply_claim_amount)
  if (!amount) throw refuse('请填写正确的索赔金额')

  const pictures = (proof: ClaimProof) => JSON.parse(fields[proof] || '[]') as Picture[]
  const proofs = {
    order_proves: pictures('order_proves'),
    damage_proves: pictures('damage_proves'),
    value_proves: pictures('value_proves'),
  }
  for (const list of Object.values(proofs)) {
    if (list.length > 4) throw refuse('每类凭证最多4张图片')
    checkPictures(list.map(({ url }) => url ?? ''))
  }
  const needed = ORDER_CLAIM_MAP[modeOf(delivery)]?.[claim_type] ?? []
  const missing = needed.find(({ value }) => !proofs[value].length)
  if (missing) throw refuse(`请上传${missing.name}`)

  const claims = merchant.part(seedClaims)
  const isSupplement = !!former && [CHECKING, INCOMPLETE].includes(former.status)
  const time = seconds()
  const claim: DemoClaim = {
    ...proofs,
    apply_no: isSupplement ? former.apply_no : `LP${time}${delivery.id.slice(-4)}`,
    order_id: order.id,
    delivery_id: delivery.id,
    time,
    status: WAITING,
    linkman,
    contact_phone,
    claim_type,
    goods_type,
    amount,
    apply_desc,
    pay_info: readPayee(fields),
  }
  if (former) claims.splice(claims.indexOf(former), 1)
  claims.unshift(claim)
  void decide(merchant, claim, { order, delivery, isSupplement })
}

/** Courier companies pay nothing for deliveries that ended more than so many days ago. */
const LIMIT = 7

interface Case {
  order: DemoOrder
  delivery: DemoDelivery
  /** The claim replaces one that lacked proof. The courier company doesn't ask for more a second time. */
  isSupplement: boolean
}

function judge({ time, claim_type, amount, value_proves }: DemoClaim, of: Case): Partial<DemoClaim> {
  const { order, delivery, isSupplement } = of
  const refusal = (refuse_reason: string) => ({ status: REFUSED, refuse_reason })
  if (time - delivery.tracks.at(-1)!.time > LIMIT * 24 * 3600)
    return refusal(`配送结束超过${LIMIT}天，不再受理`)
  if (claim_type === '3') {
    const { penalty } = delivery
    return penalty ? { status: PAID, paid: Math.min(amount, penalty) } : refusal('该配送未产生取消违约金')
  }
  const isProven = !ORDER_CLAIM_MAP[modeOf(delivery)]?.[claim_type] || value_proves.length > 1
  if (amount > SMALL && !isProven) return isSupplement ? refusal('物品价值证明不足') : { status: INCOMPLETE }
  return { status: PAID, paid: Math.min(amount, valueOf(order)) }
}

/** The courier company decides after a while, unless the claim was withdrawn. */
async function decide(merchant: Merchant, claim: DemoClaim, about: Case) {
  await wait(merchant, 3)
  if (claim.status === WAITING) Object.assign(claim, judge(claim, about))
}

const withdrawable = [WAITING, CHECKING, INCOMPLETE]

export function withdrawClaim(call: Call) {
  const claim = found(claimedOf(call).claim, '理赔不存在')
  if (claim.status === WITHDRAWN) throw refuse('理赔已撤销')
  if (!withdrawable.includes(claim.status)) throw refuse('理赔已处理，不能撤销')
  claim.status = WITHDRAWN
}

function showClaim(
  merchant: Merchant,
  claim: DemoClaim,
  order: DemoOrder,
  delivery: DemoDelivery,
): ClaimRecord {
  const { status, pay_info } = claim
  const again = applyTexts[status]
  return {
    apply_no: claim.apply_no,
    order_id: claim.order_id,
    delivery_id: claim.delivery_id,
    source_tag: order.channel_tag,
    source_sn: serialOf(merchant, order),
    shop_name: merchant.shops.find(({ id }) => id === order.shop_id)?.title ?? '',
    status,
    status_text: CLAIM_STATUS_MAP[status]!.name,
    tip: status === INCOMPLETE ? `索赔金额超过${SMALL / 100}元，${hint}` : '',
    source_id: sourceId(order),
    source_no: deliveryNo(delivery),
    apply_time_fmt: stamp(claim.time),
    linkman: claim.linkman,
    contact_phone: claim.contact_phone,
    claim_type_text: reasons[claim.claim_type],
    goods_type_text: goodsTypes[claim.goods_type],
    apply_claim_amount: claim.amount / 100,
    claim_amount: (claim.paid ?? 0) / 100,
    refuse_reason: claim.refuse_reason ?? '',
    claim_pay_type: pay_info.claim_pay_type,
    claim_pay_type_txt: payTypes[pay_info.claim_pay_type ?? ''],
    pay_account_name: pay_info.pay_account_name ?? '',
    pay_account_no: pay_info.pay_account_no ?? '',
    claim_pay_card_no: pay_info.claim_pay_card_no ?? '',
    operates: [
      ...(again ? [{ flag: 'apply', text: again }] : []),
      ...(withdrawable.includes(status) ? [{ flag: 'rollback', text: '撤销理赔' }] : []),
    ],
  }
}

export function claimDetail(call: Call) {
  const { order, delivery, claim } = claimedOf(call)
  return showClaim(call.merchant, found(claim, '理赔不存在'), order, delivery)
}

/** The claims for the shops of a staff member, of both back ends, the newest first. */
export function listClaims(call: Call) {
  const own = ownOrders(call).map(({ id }) => id)
  return call.merchant
    .part(seedClaims)
    .filter(({ order_id }) => own.includes(order_id))
    .toSorted((a, b) => b.time - a.time)
    .map((claim) => {
      const { order, delivery } = deliveryOf({ ...call, root: 'main' }, claim.delivery_id)
      return showClaim(call.merchant, claim, order, delivery)
    })
}

/** The tabs of the claim list, each with the states that it shows. */
export const claimTabs: Record<string, number[]> = {
  ALL: Object.keys(CLAIM_STATUS_MAP).map(Number),
  PROCESSING: [WAITING, CHECKING, INCOMPLETE, GRANTED],
  DONE: [SETTLED, REFUSED, PAID],
  ROLLBACK: [WITHDRAWN],
}
