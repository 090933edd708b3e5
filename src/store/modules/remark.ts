import { ref } from 'vue'
import { defineStore } from 'pinia'
import { $api } from '@/api'
import { onMerchantEnd } from '../merchant'

/** Remarks that the merchant often sends to couriers. */
export const useRemarkStore = defineStore('remark', () => {
  /** The default remark: sent to the courier if the user has written no other. */
  const defRemark = ref('')
  onMerchantEnd(() => (defRemark.value = ''))

  const getRemarkList = () => $api.call<string[]>('/delivery/remark/')

  /** Replaces the list. The service splits the text at its commas. */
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
