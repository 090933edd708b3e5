/*
 * Asks the service for the customer service record and shares the last reply with all screens
 * until the merchant ends.
 */
import { computed, ref } from 'vue'
import { defineStore } from 'pinia'
import { $api } from '@/api'
import { onMerchantEnd } from '../merchant'

/** How the merchant reaches Quelvor's customer service. */
export const useServiceStore = defineStore('service', () => {
  const serviceInfo = ref<Record<string, unknown>>({})
  const getServiceInfo = computed(() => serviceInfo.value)

  async function getAccountCustomer() {
    const { data } = await $api.call<Record<string, unknown>>('/account/customer/')
    // A reply without data empties the record, so that readers get an object and not null.
    serviceInfo.value = data ?? {}
    return serviceInfo.value
  }

  onMerchantEnd(() => (serviceInfo.value = {}))

  return { serviceInfo, getServiceInfo, getAccountCustomer }
})
