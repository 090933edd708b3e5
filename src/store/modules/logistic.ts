import { ref } from 'vue'
import { defineStore } from 'pinia'
import { $api } from '@/api'
import type { Fields } from '@/api/HttpRequest'
import type { AuthInfo, LogisticDetail, LogisticFlag, LogisticList, LogisticShop } from '@/types/logistic'
import { listOf, withLists } from '@/utils/data'
import { onMerchantEnd } from '../merchant'

type Id = number | string

/** The courier companies that deliver for the merchant's dispatch shops. */
export const useLogisticStore = defineStore('logistic', () => {
  /**
   * All dispatch shops with their bound courier companies. The page that selects companies for a dispatch rule marks
   * them in these records (the fields of `LogisticFlag`), even before it saves.
   */
  const shops = ref<LogisticShop[]>([])
  /** The courier companies of the shop that was requested last. */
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
    // A late reply is ignored: it would undo what has been chosen since.
    if (turn === asked) shops.value = answer
    return shops.value
  }

  /**
   * Saves which courier companies are used for one purpose (`field`), such as automatic dispatch. `chosen` holds what
   * the user has changed, by the company's id. The service expects the ids of all shops at once, so the list is loaded
   * again first: another phone may have changed it.
   */
  async function saveFlag(field: LogisticFlag, chosen: Map<Id, boolean>) {
    const askedBefore = asked
    const latest = await askShops()
    const ids = (latest.length ? latest : shops.value)
      .flatMap(({ logistic }) => logistic)
      .filter((entry) => chosen.get(entry.id) ?? Number(entry[field]) === 1)
      .map(({ id }) => id)
    await $api.call('/logistic/setting/', { field, ids: ids.join(',') })
    // Another page has loaded the shops during this save, with the old flags: load them again.
    if (asked !== askedBefore) getLogisticShops().catch(() => {})
  }

  async function getLogisticList(id: Id) {
    const { data } = await $api.call<LogisticList>('/logistic/list/', { id }, 'get')
    list.value = withLists(data || {}, 'bind', 'city', 'other')
    return list.value
  }

  /** `logistic` is the courier company's key. */
  async function getLogisticDetail(params: { id: Id; shop_id: Id; logistic: string }) {
    const { data } = await $api.call<LogisticDetail>('/logistic/detail/', params, 'get')
    return data || {}
  }

  async function getLogisticAuthInfo(params: { shop_id: Id; tag: string; is_rebind: boolean }) {
    const { data } = await $api.call<AuthInfo>('/logistic/authInfo/', params)
    return withLists(data || {}, 'auth_mode')
  }

  /** `params` are the fields of the courier company's form, with `shop_id` and `tag`. */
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
