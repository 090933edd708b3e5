import { computed, reactive, watch } from 'vue'
import { $api, showFailure } from '@/api'
import { isSameKey } from '@/components/kit/choices'
import { isOn } from '@/composables/pageInput'
import { pickOne } from '@/composables/pickers'
import { useLoad } from '@/composables/useLoad'
import { usePagedList } from '@/composables/usePagedList'
import type { Choice } from '@/types/app'
import type { Balance } from '@/types/my'
import type { RechargeAccount } from '@/types/wallet'
import { isDef, listOf, withLists } from '@/utils/data'
import { filterLists } from './filterLists'

interface Filter {
  /** Empty: all courier companies. */
  logistic_tag: string
  /** 0 or empty: all shops. */
  shop_id: string | number
}

const nameOf = (options: Choice[] | undefined, key: Choice['value']) =>
  options?.find(({ value }) => isSameKey(value, key))?.name

/** Lets the user choose which of the shops that share an account is shown. */
async function pickShop(account: RechargeAccount) {
  const { shops = [], shop_id = '' } = account
  const { key } = await pickOne({
    itemData: shops.map(({ shop_name = '' }) => shop_name),
    value: shops.findIndex((shop) => isSameKey(shop.shop_id, shop_id)),
    showSearch: true,
  })
  const { shop_id: id, shop_name = '', cost_amount = 0 } = shops[Number(key)]!
  Object.assign(account, { shop_id: id, shop_name, cost_amount })
}

/** The merchant's accounts with courier companies, each with its balance. */
export function useAccounts(opened: Filter) {
  const filter = reactive({ ...opened })
  const options = useLoad(async () => {
    const path = '/logisticService/getBalanceSelectOptions/'
    const { data } = await $api.call<{ shop?: Choice[]; logistic?: Choice[] }>(path, { ...filter })
    return withLists(data ?? {}, 'shop', 'logistic')
  })
  const names = computed(() => ({
    logistic_tag_name:
      nameOf(options.data?.logistic, filter.logistic_tag) ?? filterLists.logistic_tag.allText,
    shop_name: nameOf(options.data?.shop, filter.shop_id) ?? filterLists.shop_id.allText,
  }))

  const list = usePagedList(async (page) => {
    const { data } = await $api.call<{ data?: RechargeAccount[]; isLast?: unknown }>(
      '/logisticService/getRechargeList/',
      { ...filter, ...names.value, page },
    )
    const rows = listOf(data?.data)
    return { rows, isLast: !rows.length || isOn(data?.isLast) }
  })

  /**
   * The latest balance request of each account. Replies to earlier ones are ignored: they may hold the
   * balance from before a payment.
   */
  const questions = new WeakMap<RechargeAccount, Promise<unknown>>()

  async function askBalance(account: RechargeAccount) {
    const { shop_id, logistic_id } = account
    // After a payment, the old balance could make the user pay again.
    account.balance = undefined
    const fields = { shop_id: shop_id || 0, logistic_id: logistic_id || 0 }
    const question = $api.call<Balance>('/logisticService/getBalance/', fields)
    questions.set(account, question)
    try {
      const { data } = await question
      if (questions.get(account) !== question) return
      account.balance = data?.balance ?? 0
      account.tips = data?.tips ?? ''
    } catch (error) {
      showFailure(error)
    }
  }

  watch(list.rows, (accounts) => {
    for (const account of accounts) if (!isDef(account.balance)) void askBalance(account)
  })
  void list.restart()

  function choose(key: keyof Filter, value: Choice['value']) {
    Object.assign(filter, { [key]: value })
    void list.restart()
  }

  return { filter, options, names, list, choose, pickShop, askBalance }
}
