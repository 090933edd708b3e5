import type { Component } from 'vue'
import type { PageNeed } from './pages'
import { keepLoaded } from '@/utils/lazy'
import { afterPaint } from '@/utils/timing'

/** The list of all pages is long, so it loads only after the first page is drawn. */
const loadPages = keepLoaded(() => import('./pages'))
void afterPaint()
  .then(loadPages)
  .catch(() => {})

/**
 * Loads a page's file from `src/pages` when its route is first entered. `need` says who may open it, or which
 * form must be behind it.
 */
export const page = (path: string, need?: PageNeed) => async (): Promise<Component> =>
  (await loadPages()).openPage(path, need)
