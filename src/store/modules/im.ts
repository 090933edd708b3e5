import { computed, ref } from 'vue'
import { defineStore } from 'pinia'
import { $api } from '@/api'
import { API_IM } from '@/config/settings'
import { debounce } from '@/utils/timing'
import { onMerchantEnd } from '../merchant'

export interface ImCounters {
  unread?: number
  system?: number
}

export interface ImSetup {
  is_admin?: number
  channel?: unknown
  platform?: unknown
  smiley?: unknown
  send_media_channel?: unknown
}

/** Chat with customers: what the service allows here, and how many messages wait. */
export const useImStore = defineStore('im', () => {
  const setup = ref<ImSetup>({})
  const notifyData = ref<ImCounters>({})
  const getNotify = computed(() => notifyData.value)

  async function init() {
    const { data } = await $api.call<ImSetup>(`${API_IM}/app/init/`)
    setup.value = data ?? {}
    return setup.value
  }

  /** Refreshes the counters; a burst of calls asks once. */
  const notify = debounce(async () => {
    try {
      const { data } = await $api.call<ImCounters>(`${API_IM}/im/notify/`)
      notifyData.value = data ?? {}
    } catch {
      // The badge keeps its number until the next push asks again.
    }
  }, 1500)

  onMerchantEnd(() => {
    setup.value = {}
    notifyData.value = {}
  })

  return { setup, notifyData, getNotify, init, notify }
})
