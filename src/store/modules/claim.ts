import { defineStore } from 'pinia'
import { $api } from '@/api'
import { orderRoot } from '@/api/orderRoot'
import type { ClaimableDelivery } from '@/types/claim'

/** Compensation for deliveries that went wrong. */
export const useClaimStore = defineStore('claim', () => ({
  /** The deliveries of an order for which it can be claimed. Takes the full id. */
  getClaimApplyList({ order_id }: { order_id: string }) {
    const { baseUrl, orderId } = orderRoot(order_id)
    return $api.call<ClaimableDelivery[]>(`${baseUrl}/claim/deliverys/`, { order_id: orderId })
  },
}))
