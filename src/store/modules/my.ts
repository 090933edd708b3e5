import { ref, shallowRef } from 'vue'
import { defineStore } from 'pinia'
import { $api } from '@/api'
import type { Balance, DeliveryAccount, DeliveryAccounts, MenuData } from '@/types/my'
import { withLists } from '@/utils/data'
import { service } from '@/utils/service'
import { onMerchantEnd } from '../merchant'

const keyOf = ({ tag, id = 0, shop_id = 0 }: DeliveryAccount) => [tag, id, shop_id].join()
const wallets: Record<string, string> = { juhe: '/service/juhe/', pps: '/service/pps/' }

/** Other screens read these from the phone's records. */
function keepFlags({ customer_type, is_open_make }: MenuData) {
  const production = service.getMakeConfig()
  if (!('isOpen' in production)) {
    service.setMakeConfig({ ...production, isOpen: Number(is_open_make) > 0 })
  }
  // Read anew: the order list has written into it meanwhile.
  service.setMerchantInfo({ ...service.getMerchantInfo(), customer_type: Number(customer_type ?? 0) })
}

/** What the "my" hub showed last: it opens as it was left, and nothing moves when the same comes again. */
export const useMyStore = defineStore('my', () => {
  const menuData = shallowRef<MenuData>()
  const accounts = shallowRef<DeliveryAccounts>()
  const balances = ref<Record<string, Balance>>({})

  async function getMenuData() {
    const { data } = await $api.call<MenuData>('/merchant/menuData/')
    menuData.value = withLists(data ?? {}, 'task_center')
    keepFlags(menuData.value)
    return menuData.value
  }

  async function getLogisticAccount() {
    const { data } = await $api.call<DeliveryAccounts>('/merchant/getLogisticAccount/')
    accounts.value = withLists(data ?? {}, 'balance')
    return accounts.value.balance ?? []
  }

  async function getBalance(account: DeliveryAccount) {
    const { tag, id = 0, shop_id = 0 } = account
    const key = keyOf(account)
    // A late answer may be of another merchant, or from before a payment.
    const known = balances.value
    try {
      const { data } = await (wallets[tag]
        ? $api.call<Balance>(wallets[tag], {}, 'get')
        : $api.call<Balance>('/logisticService/getBalance/', { shop_id, logistic_id: id }))
      known[key] = data ?? {}
    } catch (error) {
      // Neither nothing nor what it held before is known to be true.
      known[key] = { tips: '加载失败' }
      throw error
    }
  }

  const forgetBalances = () => void (balances.value = {})
  onMerchantEnd(() => {
    menuData.value = accounts.value = undefined
    forgetBalances()
  })

  return {
    menuData,
    accounts,
    getMenuData,
    getLogisticAccount,
    getBalance,
    forgetBalances,
    /** Nothing while its amount is on its way for the first time. */
    balanceOf: (account: DeliveryAccount): Balance | undefined => balances.value[keyOf(account)],
  }
})
