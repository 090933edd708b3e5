import { ref } from 'vue'
import { defineStore } from 'pinia'
import { $api } from '@/api'
import type { Fields, Query } from '@/api/HttpRequest'
import { goodsRoot } from '@/api/orderRoot'
import type { ChannelCategory, PrintChannel, PrintGoods, PrintZone } from '@/types/printer'
import { createCheckList } from '../checkList'
import { onMerchantEnd } from '../merchant'

type Id = string | number

/** A page of an online shop's goods with its print zones. */
export interface ZonePage {
  data?: PrintGoods[]
  groups?: PrintZone[]
  cursor_id?: Id
  total_page?: Id
}

/** Calls about goods, and the selection of the print zone pages. */
export const useGoodsStore = defineStore('goods', () => {
  /** Goods of the page that came last: "全选" ticks these, and the search looks in them. */
  const goods = ref<PrintGoods[]>([])
  const { checkRows, ...checkList } = createCheckList<PrintGoods>(
    ({ source_id, origin_spu_id = '' }) => source_id || origin_spu_id,
  )

  onMerchantEnd(() => {
    goods.value = []
    checkList.resetCheckIds()
  })

  return {
    goods,
    ...checkList,
    checkAll: (isChecked: boolean) => checkRows(isChecked ? goods.value : []),

    /** Has the service fetch the pictures of an order's goods anew: `minutes` until they are there, 0 for now. */
    syncThumb: ({ order_id = '', channel_id = '' }: { order_id?: Id; channel_id?: Id }) =>
      $api.call<{ minutes?: number | string }>('/goods/syncThumb/', { order_id, channel_id }, 'get'),

    /** The goods categories of an online shop. */
    getPlansCategory: (query: Query) =>
      $api.call<ChannelCategory[]>(`${goodsRoot(query.tag)}/plans/category/`, query, 'get'),
    /** `type` 3: those whose goods can stand on labels. */
    getChannels: (query: Query = {}) => $api.call<PrintChannel[]>('/goodsgroup/channels/', query, 'get'),
    /** The print zones that an online shop can use. */
    getGoodsGroupMap: (query: Query) =>
      $api.call<PrintZone[]>(`${goodsRoot(query.channel_tag)}/goodsgroup/getGoodsGroupMap/`, query, 'get'),
    getGoodsRelate: (query: Query) =>
      $api.call<ZonePage>(`${goodsRoot(query.tag)}/goodsgroup/goodsRelate/`, query, 'get'),
    sortGoodsGroupSkus: (fields: Fields) =>
      $api.call(`${goodsRoot(fields.channel_tag)}/goodsgroup/sortGoodsGroupSkus/`, fields),
    bindGoods: (fields: Fields) =>
      $api.call(`${goodsRoot(fields.channel_tag)}/goodsgroup/bindGoods/`, fields),
    unbindGoods: (fields: Fields) =>
      $api.call(`${goodsRoot(fields.channel_tag)}/goodsgroup/unbindGoods/`, fields),
    addGroup: (zone: Fields) => $api.call('/goodsgroup/addGroup/', zone),
    delGroup: (id: Id) => $api.call('/goodsgroup/delGroup/', { id }),
    sortGroups: (ids: Id[]) => $api.call('/goodsgroup/sortGroups/', { ids: JSON.stringify(ids) }),
  }
})
