import { computed, ref, shallowRef } from 'vue'
import { defineStore } from 'pinia'
import { $api } from '@/api'
import type { Fields, Query } from '@/api/HttpRequest'
import { goodsRoot } from '@/api/orderRoot'
import { API_GOODS } from '@/config/settings'
import type { QuotePower, StoreRight } from '@/types/goods'
import type { ChannelCategory, PrintChannel, PrintGoods, PrintZone } from '@/types/printer'
import { createCheckList } from '../checkList'
import { onMerchantEnd } from '../merchant'

type Id = string | number

/** One page of the list of an online shop's goods, with the print zones: groups of goods that are printed together. */
export interface ZonePage {
  data?: PrintGoods[]
  groups?: PrintZone[]
  cursor_id?: Id
  total_page?: Id
}

/**
 * What the account may do in its chain (a head office and its stores), requests about goods, and the ticks that several
 * goods screens share.
 */
export const useGoodsStore = defineStore('goods', () => {
  /** Undefined until the service has answered. */
  const quotePower = shallowRef<QuotePower>()
  const isSuper = computed(() => Number(quotePower.value?.isSuper) === 1)
  /** This is the head office, or a store whose prices the head office controls. */
  const isPriced = computed(() => isSuper.value || Number(quotePower.value?.isSuperPrice) > 0)
  /** The merchant sorts its shops into groups. */
  const isGrouped = computed(() => Number(quotePower.value?.isShowGroup) > 0)

  async function getQuotePower() {
    const { data } = await $api.call<QuotePower>(`${API_GOODS}/quote/power/`)
    quotePower.value = data ?? {}
  }

  /**
   * Whether the head office allows this store to do something. Merchants without a head office may do
   * everything. `unlessKnown` is the answer as long as the rights aren't loaded.
   */
  function mayStore(right: StoreRight, unlessKnown: boolean) {
    if (quotePower.value && !quotePower.value.chainStop) return true
    const flag = quotePower.value?.chainStop?.[right]
    return flag === undefined ? unlessKnown : Number(flag) === 0
  }

  /** The shops and goods chosen for a change of many prices at once. */
  const checkedShopsIds = shallowRef<Id[]>([])
  const checkedGoodsIds = shallowRef<Id[]>([])
  function setPriceScope({ type, ids }: { type: 'shop' | 'goods'; ids: Id[] }) {
    if (type === 'shop') checkedShopsIds.value = ids
    else checkedGoodsIds.value = ids
  }

  /** The goods that a list loaded last: "全选" ticks these, and the search screen searches them. */
  const goods = ref<PrintGoods[]>([])
  const { checkRows, ...checkList } = createCheckList<PrintGoods>(
    ({ source_id, origin_spu_id = '' }) => source_id || origin_spu_id,
  )

  onMerchantEnd(() => {
    quotePower.value = undefined
    checkedShopsIds.value = []
    checkedGoodsIds.value = []
    goods.value = []
    checkList.resetCheckIds()
  })

  return {
    quotePower,
    isSuper,
    isPriced,
    isGrouped,
    getQuotePower,
    mayStore,
    checkedShopsIds,
    checkedGoodsIds,
    setPriceScope,
    goods,
    ...checkList,
    checkAll: (isChecked: boolean) => checkRows(isChecked ? goods.value : []),

    /** Asks the service to load the pictures of an order's goods again. `minutes` says how long that takes; 0: done. */
    syncThumb: ({ order_id = '', channel_id = '' }: { order_id?: Id; channel_id?: Id }) =>
      $api.call<{ minutes?: number | string }>('/goods/syncThumb/', { order_id, channel_id }, 'get'),

    /** The goods categories of an online shop. */
    getPlansCategory: (query: Query) =>
      $api.call<ChannelCategory[]>(`${goodsRoot(query.tag)}/plans/category/`, query, 'get'),
    /** `type` 3: only online shops whose goods can be printed on labels. */
    getChannels: (query: Query = {}) => $api.call<PrintChannel[]>('/goodsgroup/channels/', query, 'get'),
    /** The print zones (groups of goods that are printed together) that an online shop can use. */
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
