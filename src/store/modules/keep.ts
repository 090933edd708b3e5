/*
 * Keeps a list of page names without duplicates: adding a name again leaves its place unchanged,
 * removing an unknown one does nothing, and `onMerchantEnd` empties the list.
 */
import { ref } from 'vue'
import { defineStore } from 'pinia'
import { onMerchantEnd } from '../merchant'

/** Which pages are alive behind the one on screen. */
export const useKeepStore = defineStore('keep', () => {
  const caches = ref<string[]>([])

  function addCache(page: string) {
    if (!caches.value.includes(page)) caches.value.push(page)
  }

  function delCache(page: string) {
    caches.value = caches.value.filter((name) => name !== page)
  }

  function cleanCache() {
    caches.value = []
  }

  onMerchantEnd(cleanCache)

  return { caches, addCache, delCache, cleanCache }
})
