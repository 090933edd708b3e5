import type { RouteLocationNormalized } from 'vue-router'
import { service } from '@/utils/service'
import { getAppLocalStorage } from '@/utils/storage'

/** Redirects to an area's guide until the user has finished it on this phone, which the stored `record` tells. */
export const guideSeen = (record: string, guide: string) => (to: RouteLocationNormalized) =>
  !to.meta.isAuth || Boolean(getAppLocalStorage(record).guide) || guide

/** Redirects to the introduction until the production assistant (制作助手) is open for this merchant. */
export async function makeOpened() {
  // `isOpen` was deleted together with an expired sign-in. Loading the menu of 我的 sets it again.
  if (!('isOpen' in service.getMakeConfig())) {
    const { useMyStore } = await import('@/store/modules/my')
    await useMyStore()
      .getMenuData()
      .catch(() => {})
  }
  return Boolean(service.getMakeConfig().isOpen) || '/make/guide'
}
