import { level } from '@/styles/tokens'
import { openSheet } from '@/utils/popup'
import { moreTitles } from './kinds'

interface Details {
  /** A key of `moreTitles`: the kind of records in `data`. */
  type: string
  data: unknown
  /** Loads `data` again after an order has changed. */
  load?: () => Promise<unknown>
  /** All deliveries are unfolded at first. */
  expand?: boolean
}

/**
 * Opens a sheet over the current page with an order's deliveries or history. Resolves when it is closed.
 * Whether the order was changed there is told by the event `resetOrder`.
 */
export const openOrderMore = ({ type, data, load, expand }: Details) =>
  openSheet<void>((sheet) => ({
    title: moreTitles[type] ?? '',
    component: () => import('./OrderMore.vue'),
    options: { type, data, load, expand },
    events: { close: () => sheet.answer() },
    zIndex: level.drawer,
  })).catch(() => {})
