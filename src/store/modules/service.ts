import { computed, ref } from 'vue'
import { defineStore } from 'pinia'
import { $api } from '@/api'
import { onMerchantEnd } from '../merchant'

/** Paid services of the merchant, and how to reach the people behind them. */
export const useServiceStore = defineStore('service', () => {
  const serviceInfo = ref<Record<string, unknown>>({})
  const getServiceInfo = computed(() => serviceInfo.value)

  async function getAccountCustomer() {
    const { data } = await $api.call<Record<string, unknown>>('/account/customer/')
    serviceInfo.value = data ?? {}
    return serviceInfo.value
  }

  onMerchantEnd(() => (serviceInfo.value = {}))

  return { serviceInfo, getServiceInfo, getAccountCustomer }
})
