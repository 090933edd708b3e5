import { ref } from 'vue'
import { defineStore } from 'pinia'
import { $api } from '@/api'
import type { Fields } from '@/api/HttpRequest'
import type { ShopBinding, ShopDetail, ShopPage, ShopSaved } from '@/types/shop'
import { listOf } from '@/utils/data'
import { onMerchantEnd } from '../merchant'

/**
 * The merchant's dispatch shops (发货门店), where couriers fetch the orders. Every function asks the service; the fields
 * hold its last replies.
 */
export const useShopStore = defineStore('shop', () => {
  const list = ref<ShopDetail[]>([])
  /** The shops that the signed-in account may use. */
  const accessList = ref<ShopDetail[]>([])
  const detail = ref<Partial<ShopDetail>>({})

  /**
   * `shop_ids` (ids joined by commas) filters the list. All pages share `list`, so it stays filtered until
   * the next call.
   */
  async function getShopList(params: { shop_ids?: string } = {}) {
    const { data } = await $api.call<ShopDetail[]>('/shop/list/', params, 'get')
    list.value = listOf(data)
    return list.value
  }

  /** Resolves with the whole reply. */
  const getShopPageList = (params: { page: number; keyword: string; city?: string }) =>
    $api.call<ShopPage>('/shop/pageList/', params as Fields)

  async function getAccessShops(shop_ids = '') {
    const { data } = await $api.call<ShopDetail[]>('/shop/getAccessShops/', { shop_ids })
    accessList.value = listOf(data)
    return accessList.value
  }

  async function getShopDetail(id: string | number) {
    const { data } = await $api.call<ShopDetail>('/shop/detail/', { id }, 'get')
    detail.value = data || {}
    return detail.value
  }

  /** Saves the whole record. The shop is saved even if its courier companies refuse the new address. */
  async function shopSubmit(shop: ShopDetail) {
    const { data } = await $api.call<ShopSaved>('/shop/submit/', { ...shop })
    return data || {}
  }

  /** The courier companies that still send couriers to the shop's old address. */
  async function shopSync(params: { id: string | number }) {
    const { data } = await $api.call<{ name: string }[]>('/shop/sync/', params)
    return listOf(data)
  }

  /** The online shops and courier companies that are bound to the shop. */
  async function shopBindInfo(params: { shop_id: string | number }) {
    const { data } = await $api.call<ShopBinding>('/shop/isBindChannelOrLogistic/', params)
    return data || {}
  }

  const shopDelete = (params: { id: string | number }) => $api.call('/shop/delete/', params)

  onMerchantEnd(() => {
    list.value = []
    accessList.value = []
    detail.value = {}
  })

  return {
    list,
    accessList,
    detail,
    getShopList,
    getShopPageList,
    getAccessShops,
    getShopDetail,
    shopSubmit,
    shopSync,
    shopBindInfo,
    shopDelete,
  }
})
