/*
 * Keeps a notice that clears itself and a progress figure in memory, while the marks go to
 * storage. `setUpdateCache` only writes there; `Config.update` gets the stored marks when
 * `getUpdateCache` runs.
 */
import { ref } from 'vue'
import { defineStore } from 'pinia'
import { Config, type MenuMark } from '@/config'
import { getAppLocalStorage, localStorage } from '@/utils/storage'

/**
 * The key contains the inner version, so marks stored under one version don't count for another.
 */
const updateCacheKey = `updateCache${Config.innerVersion}`

/** What belongs to no area: the short notice of an order event, the app's update, "new" marks of menu entries. */
export const useRootStore = defineStore('root', () => {
  const notifyTitle = ref('')
  const notifyType = ref('')
  const updateProgress = ref(0)
  let notifyTimer: ReturnType<typeof setTimeout> | undefined

  function updateNotifyTitle(notice: { title: string; type: string }) {
    // Otherwise the timer of an earlier notice would clear this one before its 3 seconds are over.
    clearTimeout(notifyTimer)
    notifyTitle.value = notice.title
    notifyType.value = notice.type
    notifyTimer = setTimeout(() => {
      notifyTitle.value = ''
      notifyType.value = ''
    }, 3000)
  }

  function updateRate(percent: number) {
    updateProgress.value = percent
  }

  function getUpdateCache() {
    Object.assign(Config.update, getAppLocalStorage(updateCacheKey))
  }

  function setUpdateCache(mark: MenuMark) {
    // Spreads the stored marks first, so that those switched off earlier stay off.
    localStorage(updateCacheKey, { ...getAppLocalStorage(updateCacheKey), [mark]: false })
  }

  return {
    notifyTitle,
    notifyType,
    updateProgress,
    updateNotifyTitle,
    updateRate,
    getUpdateCache,
    setUpdateCache,
  }
})
