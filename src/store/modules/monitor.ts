import { ref } from 'vue'
import { defineStore } from 'pinia'
import { onMerchantEnd } from '../merchant'

const FIRST = 'callback'

/** What is watched: the list of shops and that of a shop's orders show the same kind. */
export const useMonitorStore = defineStore('monitor', () => {
  const currentFlag = ref(FIRST)
  const setCurrentFlag = (flag?: string) => (currentFlag.value = flag || FIRST)
  onMerchantEnd(setCurrentFlag)

  return { currentFlag, setCurrentFlag }
})
