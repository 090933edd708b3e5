import type { Component } from 'vue'
import type { ChainNeed } from './chainPage'
import { keepLoaded } from '@/utils/lazy'
import { afterPaint } from '@/utils/timing'

/** The list of all pages grows with the client: the first page doesn't wait for it. */
const loadPages = keepLoaded(() => import('./pages'))
void afterPaint()
  .then(loadPages)
  .catch(() => {})

/** The page in this file of `src/pages`, loaded when its route is first entered; `need` is a place in a chain. */
export const page = (path: string, need?: ChainNeed) => async (): Promise<Component> =>
  (await loadPages()).openPage(path, need)
