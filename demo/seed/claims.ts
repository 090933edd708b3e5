import {
  ORDER_CLAIM_REASON_GOODS_DAMAGE as DAMAGE,
  ORDER_CLAIM_REASON_GOODS_LOOS as LOSS,
  STATUS_AUDIT_FAIL as REFUSED,
  STATUS_AUDIT_LOSS as SETTLED,
  STATUS_AUDIT_ROLLBACK as WITHDRAWN,
  STATUS_AUDIT_SUCCESS as GRANTED,
  STATUS_AUDITING as CHECKING,
  STATUS_FINISH as PAID,
  STATUS_SUPPLEMENT as INCOMPLETE,
  STATUS_WAIT_AUDITING as WAITING,
} from '@/lib/const/claim'
import type { ClaimPayee, ClaimProof } from '@/types/claim'
import type { Picture } from '@/types/picture'
import { ACCEPTED, isOwnDelivery, type DemoOrder } from '../orders'
import type { Random } from '../random'
import { seconds } from '../time'
import type { Merchant } from '../world'
import { companyName } from './logistics'

/** A claim for compensation for one delivery. A later claim for the same delivery replaces it. */
export interface DemoClaim extends Record<ClaimProof, Picture[]> {
  apply_no: string
  /** Order id and delivery id keep the "e" of the second back end. */
  order_id: string
  delivery_id: string
  /** Unix seconds. */
  time: number
  /** A code of `CLAIM_STATUS_MAP`. */
  status: number
  linkman: string
  contact_phone: string
  claim_type: string
  goods_type: string
  /** Fen. */
  amount: number
  apply_desc: string
  pay_info: Partial<ClaimPayee>
  /** Fen. */
  paid?: number
  refuse_reason?: string
}

/** This courier company takes claims on a page of its own. */
const OWN_PAGE = 'bingex'

/** Deliveries that a courier had accepted. `isForm`: the claim is filed in the client. */
export const claimableDeliveries = ({ deliveries }: DemoOrder) =>
  deliveries
    .filter((delivery) => !isOwnDelivery(delivery) && delivery.status >= ACCEPTED && delivery.delivery_name)
    .map((delivery) => ({ delivery, isForm: delivery.logistic_tag !== OWN_PAGE }))

/** What the customer paid for the goods. Fen. */
export const valueOf = ({ goods }: DemoOrder) =>
  goods.reduce((sum, { goods_price = 0, number }) => sum + goods_price * Number(number), 0)

export const reasons: Record<string, string> = {
  [DAMAGE]: '物品损坏',
  [LOSS]: '物品丢失',
  3: '取消配送的违约金',
  block_complaints: '投诉骑手',
  others: '其他赔付',
}
export const goodsTypes: Record<string, string> = {
  1: '蛋糕甜品',
  2: '鲜花绿植',
  3: '餐饮小吃',
  4: '超市百货',
  others: '其他',
}
export const payTypes: Record<string, string> = { alipay: '支付宝', bank: '银行卡' }

const alipay = { claim_pay_type: 'alipay', pay_account_name: '林青禾', pay_account_no: '13800000001' }
const bank = {
  claim_pay_type: 'bank',
  claim_pay_bank_account_type: 'public',
  claim_pay_cardholder: companyName('青禾烘焙'),
  claim_pay_card_no: '1001234509876543210',
  claim_pay_bank: '中国工商银行',
  claim_pay_branch_bank: '杭州市高新技术开发区支行',
  pay_reserve_phone: '13800000001',
}

const broken = '骑手送到时包装盒已经压扁，顾客拒收，已全额退款'
const lost = '顾客反馈少收到一件商品，门店监控显示出库时齐全'
/** The newest first. `amount` is in yuan; "whole" stands for the full value of the goods. */
const rows: [
  status: number,
  reason: string,
  amount: number | 'whole',
  text: string,
  own?: Partial<DemoClaim>,
][] = [
  [WAITING, DAMAGE, 'whole', broken],
  [INCOMPLETE, DAMAGE, 268, '盒子整个侧翻，商品没法再用，重新做了一份补送'],
  [WAITING, LOSS, 36, lost],
  [WITHDRAWN, 'others', 12, '骑手迟到半小时'],
  [CHECKING, LOSS, 58, lost],
  [GRANTED, DAMAGE, 'whole', broken],
  [PAID, DAMAGE, 'whole', broken],
  [REFUSED, '3', 5, '骑手一直没有到店，取消后被扣了钱', { refuse_reason: '该配送未产生取消违约金' }],
  [WITHDRAWN, DAMAGE, 'whole', broken],
  [PAID, LOSS, 'whole', lost, { pay_info: bank }],
  [INCOMPLETE, LOSS, 398, '整单没有送到，顾客已退款', { pay_info: bank }],
  [SETTLED, 'block_complaints', 10, '骑手在店内大声催促，态度恶劣'],
  [REFUSED, DAMAGE, 600, broken, { refuse_reason: '物品价值证明不足' }],
  [PAID, DAMAGE, 'whole', '送到时已经散架，顾客要求重做'],
]

/** Claims for deliveries that went wrong. */
export function seedClaims(merchant: Merchant, random: Random): DemoClaim[] {
  if (!merchant.shops.length) return []
  const [{ real_name, mobile }] = merchant.accounts as [Merchant['accounts'][number]]
  const done = merchant.orders.filter(
    (order) => order.status === 'done' && claimableDeliveries(order).some(({ isForm }) => isForm),
  )
  // The 30 newest orders have no claims, so that staff can file some.
  const step = Math.floor((done.length - 30) / rows.length)
  return rows.flatMap(([status, claim_type, amount, apply_desc, own], index): DemoClaim[] => {
    const order = done[30 + index * step]
    if (step < 1 || !order) return []
    const { delivery } = claimableDeliveries(order).find(({ isForm }) => isForm)!
    const asked = amount === 'whole' ? valueOf(order) : amount * 100
    const needsProof = [DAMAGE, LOSS].includes(claim_type)
    const pictures = (...names: string[]): Picture[] =>
      needsProof ? names.map((name) => ({ url: `/demo/static/logo/${name}` })) : []
    const isDoubted = [INCOMPLETE, REFUSED].includes(status)
    return [
      {
        apply_no: `LP${random.digits(10)}`,
        order_id: order.id,
        delivery_id: delivery.id,
        time: Math.min(delivery.tracks.at(-1)!.time + random.int(20, 600) * 60, seconds() - 60),
        status,
        linkman: real_name ?? '',
        contact_phone: mobile ?? '',
        claim_type,
        goods_type: merchant.info.category === 'xianhua' ? '2' : '1',
        amount: asked,
        apply_desc,
        order_proves: pictures('订单'),
        damage_proves: needsProof ? [{ url: order.goods[0]!.thumb }] : [],
        value_proves: isDoubted ? pictures('发票') : pictures('发票', '网购'),
        pay_info: alipay,
        ...([PAID, SETTLED].includes(status) && { paid: Math.min(asked, valueOf(order)) }),
        ...own,
      },
    ]
  })
}
