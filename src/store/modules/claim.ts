import { shallowRef } from 'vue'
import { defineStore } from 'pinia'
import { $api } from '@/api'
import type { Fields } from '@/api/HttpRequest'
import { orderRoot } from '@/api/orderRoot'
import type { ClaimableDelivery, ClaimApplication, ClaimRecord } from '@/types/claim'
import { onMerchantEnd } from '../merchant'

/** The delivery that a claim is about. `order_id` keeps the "e" with which ids of the second back end begin. */
interface Claimed {
  order_id: string
  delivery_id: string | number
}

function ask<T>(path: string, { order_id, ...fields }: { order_id: string } & Fields) {
  const { baseUrl, orderId } = orderRoot(order_id)
  return $api.call<T>(`${baseUrl}/claim/${path}/`, { ...fields, order_id: orderId })
}

async function askOne<T>(path: string, claimed: Claimed) {
  if (!claimed.order_id || !claimed.delivery_id) throw { message: '参数错误' }
  return ask<T>(path, { ...claimed })
}

/** Compensation for deliveries that went wrong. */
export const useClaimStore = defineStore('claim', () => {
  /** The claim loaded last. The claim form edits this record itself, not a copy. */
  const claimForm = shallowRef<Partial<ClaimApplication>>({})
  onMerchantEnd(() => (claimForm.value = {}))

  return {
    claimForm,

    /** The deliveries of an order for which the merchant can claim compensation. */
    getClaimApplyList: ({ order_id }: Pick<Claimed, 'order_id'>) =>
      ask<ClaimableDelivery[]>('deliverys', { order_id }),
    async claimApply(claimed: Claimed) {
      const reply = await askOne<ClaimApplication>('apply', claimed)
      claimForm.value = reply.data || {}
      return reply
    },
    claimDetail: (claimed: Claimed) => askOne<ClaimRecord>('detail', claimed),
    rollBackClaim: (claimed: Claimed) => askOne('rollback', claimed),
  }
})
