import { shallowRef } from 'vue'
import { defineStore } from 'pinia'
import { $api } from '@/api'
import type { Fields } from '@/api/HttpRequest'
import { API_PICK } from '@/config/settings'
import type {
  PickBatchGoods,
  PickBatchOrders,
  PickOrder,
  PickOutMap,
  PickScope,
  PickStatistics,
  PickStatus,
  PickSummary,
} from '@/types/pick'
import { withLists } from '@/utils/data'
import { onMerchantEnd } from '../merchant'

type Id = number | string
/** The picking service nests its data one level deeper than the other servers. */
interface Held<T> {
  data?: T
}

async function ask<T extends object>(path: string, fields: Fields, method: 'get' | 'post' = 'get') {
  return ((await $api.call<T>(API_PICK + path, fields, method)).data || []) as Partial<T>
}

/** Requests to the picking service. `pick_sn` is the number of a batch: orders that are picked together. */
export const usePickStore = defineStore('pick', () => {
  /** The goods on show last, with the picker's ticks. The page begins with them when it is opened again. */
  const seen = shallowRef<{ scope: PickScope; data?: PickBatchGoods }[]>([])
  onMerchantEnd(() => (seen.value = []))

  return {
    seen,

    pickGetOrderList: async ({
      pick_sn = '',
      ...fields
    }: {
      pick_status: Exclude<PickStatus, 2>
      page: number
      pick_sn?: string
    }) => withLists(await ask<Held<PickOrder[]>>('/index/list/', { ...fields, is_all: 0, pick_sn }), 'data'),

    /** `pick_status` 1 claims orders, 2 begins to pick them. Without `order_str`: all orders. */
    pickGetSubmit: ({ order_str = '', pick_status }: { order_str?: Id; pick_status: '1' | '2' }) =>
      ask<{ pickSn: string }>('/index/getSubmit/', { order_str, pick_status }, 'post'),

    pickGetSummary: ({ pick_sn = '' }: { pick_sn?: string }) =>
      ask<PickSummary>('/index/getsummary/', { pick_sn }),

    /** The orders of a batch. */
    pickTop: ({ pick_sn = '' }: { pick_sn?: string }) =>
      ask<Held<PickBatchOrders>>('/index/top/', { order_ids: '', pick_status: '2', pick_sn }),

    /** The goods of a batch, or of one order in it, all on one page. */
    pickGet: ({ order_str = '', pick_sn = '' }: { order_str?: Id; pick_sn?: string }) =>
      ask<Held<PickBatchGoods>>('/pick/index/', { page: 1, order_str, pick_sn }),

    /** `goods_arr`: JSON text of the picked goods. */
    pickPickSubmit({
      order_str,
      ...fields
    }: {
      order_str: Id
      pick_sn: string
      goods_arr: string
      pick_status: '2'
    }) {
      const scope: Fields = Number(order_str) === 0 ? {} : { order_str }
      return ask('/pick/getsubmit/', { ...scope, ...fields }, 'post')
    },

    pickOutList: ({ pick_sn = '' }: { pick_sn?: string }) =>
      ask<Held<PickOutMap>>('/outgoods/index/', { pick_sn }),

    /** `goods_arr`: JSON text of the missing goods. */
    pickOutSubmit: ({ pick_sn = '', goods_arr = '' }: { pick_sn?: string; goods_arr?: string }) =>
      ask('/outgoods/outsubmit/', { pick_sn, goods_arr }, 'post'),

    /** Both days as "YYYY-MM-DD". */
    pickCheckIndex: ({ start_time, end_time }: { start_time: string; end_time: string }) =>
      ask<Held<PickStatistics>>('/check/index/', { start_date: start_time, end_date: end_time }),
  }
})
