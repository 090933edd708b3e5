import type { Component } from 'vue'
import type { PageNeed } from './pages'
import { keepLoaded } from '@/utils/lazy'
import { afterPaint } from '@/utils/timing'

/** The list of all pages grows with the client: the first page doesn't wait for it. */
const loadPages = keepLoaded(() => import('./pages'))
void afterPaint()
  .then(loadPages)
  .catch(() => {})

/** The page in this file of `src/pages`, loaded when its route is first entered; `need` is what it opens for. */
export const page = (path: string, need?: PageNeed) => async (): Promise<Component> =>
  (await loadPages()).openPage(path, need)
