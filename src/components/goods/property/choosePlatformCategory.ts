import { level } from '@/styles/tokens'
import type { CategoryChoice } from '@/types/goods'
import { openSheet } from '@/utils/popup'

/** Asks for the category that a goods has on a sales platform. */
export const choosePlatformCategory = (tag: string) =>
  openSheet<CategoryChoice>((sheet) => ({
    // What is chosen waits with its page behind another.
    id: 'page-popup',
    component: () => import('./CategorySelector.vue'),
    options: { channel: tag },
    events: { selected: sheet.answer, close: () => sheet.close() },
    position: 'right',
    showHeader: false,
    zIndex: level.sheet,
  }))
