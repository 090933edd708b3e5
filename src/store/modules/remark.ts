import { ref } from 'vue'
import { defineStore } from 'pinia'
import { $api } from '@/api'
import { listOf } from '@/utils/data'
import { onMerchantEnd } from '../merchant'

/** Remarks that the merchant often sends to couriers. */
export const useRemarkStore = defineStore('remark', () => {
  /** The default remark: sent to the courier if the user has written no other. */
  const defRemark = ref('')
  onMerchantEnd(() => (defRemark.value = ''))

  const getRemarkList = () => $api.call<string[]>('/delivery/remark/')

  /** The service only takes a whole list, and splits it at its commas. A colleague may have changed it meanwhile. */
  async function deleteRemarks(deleted: string[]) {
    const remarks = listOf((await getRemarkList()).data)
    for (const remark of deleted) if (remarks.includes(remark)) remarks.splice(remarks.indexOf(remark), 1)
    return $api.call('/delivery/saveRemark/', { remarks: remarks.join(',') })
  }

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

  return { defRemark, getRemarkList, deleteRemarks, getDefRemark, setDefRemark }
})
