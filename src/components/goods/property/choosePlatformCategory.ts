import { level } from '@/styles/tokens'
import type { CategoryChoice } from '@/types/goods'
import { openSheet } from '@/utils/popup'

/** Asks for the category that a goods item has on a sales platform. */
export const choosePlatformCategory = (tag: string) =>
  openSheet<CategoryChoice>((sheet) => ({
    // With this id the sheet belongs to its page: it waits there with what is chosen while another page is open.
    id: 'page-popup',
    component: () => import('./CategorySelector.vue'),
    options: { channel: tag },
    events: { selected: sheet.answer, close: () => sheet.close() },
    position: 'right',
    showHeader: false,
    zIndex: level.sheet,
  }))
