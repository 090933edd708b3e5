import { defineStore } from 'pinia'
import { $api } from '@/api'
import { orderRoot } from '@/api/orderRoot'
import type { Courier, FrequentRider } from '@/types/courier'
import { listOf } from '@/utils/data'

type Id = number | string

/** Calls about couriers and running deliveries. Deliveries are named by their full id. */
export const useDeliveryStore = defineStore('delivery', () => {
  /** Couriers of a provider who work near a shop, or the one whose `code` was scanned. */
  async function appointShop(fields: { tag: string; shop_id: Id; code?: string }) {
    const { data } = await $api.call<Courier[]>('/appoint/shop/', fields, 'get')
    return listOf(data)
  }

  const getRiders = (fields: { shop_id: Id }) => $api.call<FrequentRider[]>('/delivery/getRiders/', fields)

  /** Forgets these frequent riders; without any, all of them. */
  const clearRiders = (ids: number[]) => $api.call('/delivery/clearRiders/', { ids: ids.join(',') })

  /** What more a heavier parcel costs, in yuan. */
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

  /** `params` names one delivery by `id`, or all of an order by `order_id`, as `baseUrl` expects them. */
  const deliveryCancel = ({ baseUrl = '', params = {} }: { baseUrl?: string; params?: Record<string, Id> }) =>
    $api.call<{ code?: Id; error_tips?: string }>(`${baseUrl}/delivery/cancel/`, params)

  return { appointShop, getRiders, clearRiders, getAddWeightFee, payAddWeightFee, deliveryCancel }
})
