import { ref } from 'vue'
import { defineStore } from 'pinia'
import { $api } from '@/api'
import type { Fields } from '@/api/HttpRequest'
import type { AuthInfo, LogisticDetail, LogisticFlag, LogisticList, LogisticShop } from '@/types/logistic'
import { listOf, withLists } from '@/utils/data'
import { onMerchantEnd } from '../merchant'

type Id = number | string

/** The couriers' companies that the merchant's dispatch shops work with. */
export const useLogisticStore = defineStore('logistic', () => {
  /** Every shop with its bound providers, whose flags are edited in place. */
  const shops = ref<LogisticShop[]>([])
  /** The providers of the shop that was asked for last. */
  const list = ref<LogisticList>({})

  onMerchantEnd(() => {
    shops.value = []
    list.value = {}
  })

  async function askShops() {
    const { data } = await $api.call<LogisticShop[]>('/logistic/shops/', {}, 'get')
    return listOf(data).map((shop) => ({ ...shop, logistic: listOf(shop.logistic) }))
  }

  let asked = 0
  async function getLogisticShops() {
    const turn = ++asked
    const answer = await askShops()
    // An answer that comes late would take back what has been chosen since.
    if (turn === asked) shops.value = answer
    return shops.value
  }

  /**
   * Saves with which providers a rule works: `chosen` tells by their id whether it does. The service takes all shops
   * together, so that the others go along as they are now: another phone may have changed them.
   */
  async function saveFlag(field: LogisticFlag, chosen: Map<Id, boolean>) {
    const askedBefore = asked
    const latest = await askShops()
    const ids = (latest.length ? latest : shops.value)
      .flatMap(({ logistic }) => logistic)
      .filter((entry) => chosen.get(entry.id) ?? Number(entry[field]) === 1)
      .map(({ id }) => id)
    await $api.call('/logistic/setting/', { field, ids: ids.join(',') })
    // Who has gone on meanwhile was told what held before.
    if (asked !== askedBefore) getLogisticShops().catch(() => {})
  }

  async function getLogisticList(id: Id) {
    const { data } = await $api.call<LogisticList>('/logistic/list/', { id }, 'get')
    list.value = withLists(data || {}, 'bind', 'city', 'other')
    return list.value
  }

  /** `logistic` is the provider's tag. */
  async function getLogisticDetail(params: { id: Id; shop_id: Id; logistic: string }) {
    const { data } = await $api.call<LogisticDetail>('/logistic/detail/', params, 'get')
    return data || {}
  }

  async function getLogisticAuthInfo(params: { shop_id: Id; tag: string; is_rebind: boolean }) {
    const { data } = await $api.call<AuthInfo>('/logistic/authInfo/', params)
    return withLists(data || {}, 'auth_mode')
  }

  /** What the provider's form asks for, with `shop_id` and `tag`. */
  async function logisticBindSubmit(params: Fields) {
    const { data } = await $api.call('/logistic/bindSubmit/', params)
    return data
  }

  return {
    shops,
    list,
    getLogisticShops,
    saveFlag,
    getLogisticList,
    getLogisticDetail,
    getLogisticAuthInfo,
    logisticBindSubmit,
  }
})
