import { ref } from 'vue'
import { defineStore } from 'pinia'
import { onMerchantEnd } from '../merchant'

const FIRST = 'callback'

/**
 * The kind of problem that the monitor pages show. The list of shops and the orders of a shop share it, so that both
 * show the same kind.
 */
export const useMonitorStore = defineStore('monitor', () => {
  const currentFlag = ref(FIRST)
  const setCurrentFlag = (flag?: string) => (currentFlag.value = flag || FIRST)
  onMerchantEnd(setCurrentFlag)

  return { currentFlag, setCurrentFlag }
})
