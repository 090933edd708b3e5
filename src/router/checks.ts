import type { RouteLocationNormalized } from 'vue-router'
import { service } from '@/utils/service'
import { getAppLocalStorage } from '@/utils/storage'

/** Leads to an area's guide until that has been finished on this phone and left its mark in `record`. */
export const guideSeen = (record: string, guide: string) => (to: RouteLocationNormalized) =>
  !to.meta.isAuth || Boolean(getAppLocalStorage(record).guide) || guide

/** Leads to the introduction until the production assistant is open for this merchant. */
export async function makeOpened() {
  // An expired sign-in has taken the note of it along: the hub's data tell it again.
  if (!('isOpen' in service.getMakeConfig())) {
    const { useMyStore } = await import('@/store/modules/my')
    await useMyStore()
      .getMenuData()
      .catch(() => {})
  }
  return Boolean(service.getMakeConfig().isOpen) || '/make/guide'
}
