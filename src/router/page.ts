import type { Component } from 'vue'
import { keepLoaded } from '@/utils/lazy'
import { afterPaint } from '@/utils/timing'

/** The list of all pages grows with the client: the first page doesn't wait for it. */
const loadPages = keepLoaded(() => import('./pages'))
void afterPaint()
  .then(loadPages)
  .catch(() => {})

/** The page in this file of `src/pages`, loaded when its route is first entered. */
export const page = (path: string) => async (): Promise<Component> => {
  const { pages } = await loadPages()
  return (pages[`../pages/${path}.vue`] ?? (() => import('./NotHereYet.vue')))()
}
