import { defineStore } from 'pinia'
import { $api } from '@/api'
import type { ChannelName } from '@/types/orderForm'

/** The merchant's online shops. */
export const useChannelStore = defineStore('channel', () => {
  /** Those to which an order can belong. */
  async function channelNameList() {
    const { data } = await $api.call<ChannelName[]>('/channel/nameList/', {}, 'get')
    return data || []
  }

  return { channelNameList }
})
