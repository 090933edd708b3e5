import { defineStore } from 'pinia'
import { $api } from '@/api'
import { orderRoot } from '@/api/orderRoot'
import type { Courier, FrequentRider } from '@/types/courier'
import { listOf } from '@/utils/data'

type Id = number | string

/**
 * Requests about couriers and running deliveries. `delivery_id` keeps the "e" with which ids of the second back end
 * begin.
 */
export const useDeliveryStore = defineStore('delivery', () => {
  /** Couriers of the courier company `tag` who work near a shop, or the one whose `code` was scanned. */
  async function appointShop(fields: { tag: string; shop_id: Id; code?: string }) {
    const { data } = await $api.call<Courier[]>('/appoint/shop/', fields, 'get')
    return listOf(data)
  }

  const getRiders = (fields: { shop_id: Id }) => $api.call<FrequentRider[]>('/delivery/getRiders/', fields)

  /** Deletes riders from the list of those who have already delivered for the shop; if `ids` is empty, all of them. */
  const clearRiders = (ids: number[]) => $api.call('/delivery/clearRiders/', { ids: ids.join(',') })

  /** The extra cost of a heavier parcel, in yuan. */
  function getAddWeightFee({ delivery_id, weight }: { delivery_id: Id; weight: Id }) {
    const { baseUrl, orderId } = orderRoot(delivery_id)
    return $api.call<{ amount?: Id; error_tips?: string }>(`${baseUrl}/delivery/getAddWeightFee/`, {
      delivery_id: orderId,
      weight,
    })
  }

  function payAddWeightFee({ delivery_id, ...fields }: { delivery_id: Id; weight: Id; amount: Id }) {
    const { baseUrl, orderId } = orderRoot(delivery_id)
    return $api.call(`${baseUrl}/delivery/payAddWeightFee/`, { delivery_id: orderId, ...fields })
  }

  /**
   * Cancels one delivery (`id` in `params`) or all deliveries of an order (`order_id`). The ids are those
   * that the back end `baseUrl` knows, without a leading "e".
   */
  const deliveryCancel = ({ baseUrl = '', params = {} }: { baseUrl?: string; params?: Record<string, Id> }) =>
    $api.call<{ code?: Id; error_tips?: string }>(`${baseUrl}/delivery/cancel/`, params)

  return { appointShop, getRiders, clearRiders, getAddWeightFee, payAddWeightFee, deliveryCancel }
})
