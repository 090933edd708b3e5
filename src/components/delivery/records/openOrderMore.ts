import { level } from '@/styles/tokens'
import { openSheet } from '@/utils/popup'
import { moreTitles } from './kinds'

interface Details {
  /** One of `moreTitles`: which part of an order's history `data` is. */
  type: string
  data: unknown
  /** Asks for `data` anew, when something has happened to an order. */
  load?: () => Promise<unknown>
  /** Every delivery shows its way from the start. */
  expand?: boolean
}

/** Shows what happened to an order, over whatever page is on show. Resolves once it was left; events tell of changes. */
export const openOrderMore = ({ type, data, load, expand }: Details) =>
  openSheet<void>((sheet) => ({
    title: moreTitles[type] ?? '',
    component: () => import('./OrderMore.vue'),
    options: { type, data, load, expand },
    events: { close: () => sheet.answer() },
    zIndex: level.drawer,
  })).catch(() => {})
