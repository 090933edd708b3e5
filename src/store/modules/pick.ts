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
/** Lists and records lie one level deeper than elsewhere. */
interface Held<T> {
  data?: T
}

async function ask<T extends object>(path: string, fields: Fields, method: 'get' | 'post' = 'get') {
  return ((await $api.call<T>(API_PICK + path, fields, method)).data || []) as Partial<T>
}

/** The road to the picking service. `pick_sn` is the number of the orders that are picked together. */
export const usePickStore = defineStore('pick', () => {
  /** The goods that were on show last, with the picker's ticks, for the next look at them. */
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

    /** Claims orders (1) or begins to pick them (2). Without `order_str` it takes all. */
    pickGetSubmit: ({ order_str = '', pick_status }: { order_str?: Id; pick_status: '1' | '2' }) =>
      ask<{ pickSn: string }>('/index/getSubmit/', { order_str, pick_status }, 'post'),

    pickGetSummary: ({ pick_sn = '' }: { pick_sn?: string }) =>
      ask<PickSummary>('/index/getsummary/', { pick_sn }),

    /** The orders that are picked together. */
    pickTop: ({ pick_sn = '' }: { pick_sn?: string }) =>
      ask<Held<PickBatchOrders>>('/index/top/', { order_ids: '', pick_status: '2', pick_sn }),

    /** Their goods, or those of one order: all on one page. */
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
