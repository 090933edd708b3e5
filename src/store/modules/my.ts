import { ref, shallowRef } from 'vue'
import { defineStore } from 'pinia'
import { $api } from '@/api'
import type { Balance, DeliveryAccount, DeliveryAccounts, MenuData } from '@/types/my'
import { onMerchantEnd } from '../merchant'

const keyOf = ({ tag, id = 0, shop_id = 0 }: DeliveryAccount) => [tag, id, shop_id].join()
const wallets: Record<string, string> = { juhe: '/service/juhe/', pps: '/service/pps/' }

/** What the "my" hub showed last: it opens as it was left, and nothing moves when the same comes again. */
export const useMyStore = defineStore('my', () => {
  const menuData = shallowRef<MenuData>()
  const accounts = shallowRef<DeliveryAccounts>()
  const balances = ref<Record<string, Balance>>({})

  async function getMenuData() {
    const { data } = await $api.call<MenuData>('/merchant/menuData/')
    return (menuData.value = data ?? {})
  }

  async function getLogisticAccount() {
    const { data } = await $api.call<DeliveryAccounts>('/merchant/getLogisticAccount/')
    accounts.value = data ?? {}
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
