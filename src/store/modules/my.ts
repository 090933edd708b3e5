import { ref, shallowRef } from 'vue'
import { defineStore } from 'pinia'
import { $api } from '@/api'
import type { Balance, DeliveryAccount, DeliveryAccounts, MenuData } from '@/types/my'
import { withLists } from '@/utils/data'
import { service } from '@/utils/service'
import { onMerchantEnd } from '../merchant'

const keyOf = ({ tag, id = 0, shop_id = 0 }: DeliveryAccount) => [tag, id, shop_id].join()
const wallets: Record<string, string> = { juhe: '/service/juhe/', pps: '/service/pps/' }

/** Stores two values on the phone, because other screens read them there. */
function keepFlags({ customer_type, is_open_make }: MenuData) {
  const production = service.getMakeConfig()
  if (!('isOpen' in production)) {
    service.setMakeConfig({ ...production, isOpen: Number(is_open_make) > 0 })
  }
  // Always read this record again before changing it: the order list writes other fields of it.
  service.setMerchantInfo({ ...service.getMerchantInfo(), customer_type: Number(customer_type ?? 0) })
}

/** The data that the page 我的 showed last. It opens with them, and nothing moves if the new ones are the same. */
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
    // After a payment or a merchant switch `balances` is a new record. A late reply is written to the old
    // one, so it does no harm.
    const known = balances.value
    try {
      const { data } = await (wallets[tag]
        ? $api.call<Balance>(wallets[tag], {}, 'get')
        : $api.call<Balance>('/logisticService/getBalance/', { shop_id, logistic_id: id }))
      known[key] = data ?? {}
    } catch (error) {
      // The old balance may be wrong by now, and so would be an empty one: show that it failed to load.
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
    /** Undefined until the account's balance has loaded for the first time. */
    balanceOf: (account: DeliveryAccount): Balance | undefined => balances.value[keyOf(account)],
  }
})
