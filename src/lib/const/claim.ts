import type { ClaimProof } from '@/types/claim'

// What the pictures of a claim prove
export const ORDER_CLAIM_ORDER_PROVES = 'order_proves'
export const ORDER_CLAIM_DAMAGE_PROVES = 'damage_proves'
export const ORDER_CLAIM_VALUE_PROVES = 'value_proves'

// Claim reasons that need proof pictures; the service offers other reasons too.
export const ORDER_CLAIM_REASON_GOODS_DAMAGE = '1'
export const ORDER_CLAIM_REASON_GOODS_LOOS = '2'

/** Whose account at the courier company called the courier: the merchant's own, or the service's. */
export const ORDER_CLAIM_LOGISTIC_AUTO = '1'
export const ORDER_CLAIM_LOGISTIC_POLYMER = '2'

interface ClaimProofEntry {
  name: string
  tips: string
  value: ClaimProof
  is_must_upload: boolean
}

const orderProof: ClaimProofEntry = {
  name: '订单截图',
  tips: '含订单号、订单时间',
  value: ORDER_CLAIM_ORDER_PROVES,
  is_must_upload: true,
}
const lossProofs: ClaimProofEntry[] = [
  {
    name: '索赔证明',
    tips: '退款、二次配送、破损',
    value: ORDER_CLAIM_DAMAGE_PROVES,
    is_must_upload: true,
  },
  {
    name: '物品价值证明',
    tips: '正规发票或网络订单截图',
    value: ORDER_CLAIM_VALUE_PROVES,
    is_must_upload: true,
  },
]
const forLoss = (proofs: ClaimProofEntry[]) => ({
  [ORDER_CLAIM_REASON_GOODS_DAMAGE]: proofs,
  [ORDER_CLAIM_REASON_GOODS_LOOS]: proofs,
})

/** The proof pictures that a claim needs, by account (`ORDER_CLAIM_LOGISTIC_...`) and reason. */
export const ORDER_CLAIM_MAP: Record<string, Record<string, ClaimProofEntry[]> | undefined> = {
  [ORDER_CLAIM_LOGISTIC_AUTO]: forLoss([orderProof, ...lossProofs]),
  [ORDER_CLAIM_LOGISTIC_POLYMER]: forLoss(lossProofs),
}

export const STATUS_WAIT_AUDITING = 0
export const STATUS_AUDITING = 1
export const STATUS_SUPPLEMENT = 2
export const STATUS_AUDIT_SUCCESS = 4
export const STATUS_AUDIT_LOSS = 5
export const STATUS_AUDIT_FAIL = 6
export const STATUS_AUDIT_ROLLBACK = 8
export const STATUS_FINISH = 10

const names = {
  [STATUS_WAIT_AUDITING]: '待处理',
  [STATUS_AUDITING]: '待补充资料',
  [STATUS_SUPPLEMENT]: '待补充资料',
  [STATUS_AUDIT_SUCCESS]: '审核成功',
  [STATUS_AUDIT_LOSS]: '已完成',
  [STATUS_AUDIT_FAIL]: '已拒绝',
  [STATUS_AUDIT_ROLLBACK]: '已撤销',
  [STATUS_FINISH]: '已完成',
}

/** The states of a claim, by the code that the service sends. */
export const CLAIM_STATUS_MAP = Object.fromEntries(
  Object.entries(names).map(([code, name]) => [code, { name, flag: Number(code) }]),
)
