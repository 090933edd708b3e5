import { ref } from 'vue'
import { defineStore } from 'pinia'
import { $api } from '@/api'
import { onMerchantEnd } from '../merchant'

/** What the merchant writes to couriers time and again. */
export const useRemarkStore = defineStore('remark', () => {
  /** Goes with every dispatch that has no remark of its own. */
  const defRemark = ref('')
  onMerchantEnd(() => (defRemark.value = ''))

  const getRemarkList = () => $api.call<string[]>('/delivery/remark/')

  /** Replaces the list. The service takes a comma for the end of a remark. */
  const saveRemarks = (remarks: string[]) =>
    $api.call('/delivery/saveRemark/', { remarks: remarks.join(',') })

  async function getDefRemark() {
    const reply = await $api.call<string>('/delivery/defRemark/', {}, 'get')
    defRemark.value = reply.data || ''
    return reply
  }

  async function setDefRemark(remark: string) {
    const reply = await $api.call('/delivery/saveDefRemark/', { remark })
    defRemark.value = remark
    return reply
  }

  return { defRemark, getRemarkList, saveRemarks, getDefRemark, setDefRemark }
})
