import { defineStore } from 'pinia'
import { $api } from '@/api'
import type { DispatchRider } from '@/types/courier'

type Id = number | string

/** The merchant's own riders. */
export const useRiderStore = defineStore('rider', () => {
  /** Who can take an order, or several whose ids are joined by ",". `keyword`: a name or phone number. */
  const dispatch = (fields: { shop_id: Id; order_id: Id } | { shop_id: Id; order_id: Id; keyword: string }) =>
    $api.call<DispatchRider[]>('/rider/dispatch/', fields)

  return { dispatch }
})
