import type { RouteLocationNormalized } from 'vue-router'
import { service } from '@/utils/service'
import { getAppLocalStorage } from '@/utils/storage'

/** Leads to an area's guide until that has been finished on this phone and left its mark in `record`. */
export const guideSeen = (record: string, guide: string) => (to: RouteLocationNormalized) =>
  !to.meta.isAuth || Boolean(getAppLocalStorage(record).guide) || guide

/** Leads to the introduction until the production assistant is open for this merchant. */
export const makeOpened = () => Boolean(service.getMakeConfig().isOpen) || '/make/guide'
