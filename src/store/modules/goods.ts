import { defineStore } from 'pinia'
import { $api } from '@/api'

type Id = string | number

/** Calls about goods. */
export const useGoodsStore = defineStore('goods', () => {
  /** Has the service fetch the pictures of an order's goods anew: `minutes` until they are there, 0 for now. */
  const syncThumb = ({ order_id = '', channel_id = '' }: { order_id?: Id; channel_id?: Id }) =>
    $api.call<{ minutes?: number | string }>('/goods/syncThumb/', { order_id, channel_id }, 'get')

  return { syncThumb }
})
