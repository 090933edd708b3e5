import { level } from '@/styles/tokens'
import type { GoodsLine } from '@/types/orderForm'
import { openSheet, type PopupOptions } from '@/utils/popup'
import type { GoodsSource } from './useGoodsShelf'
import type { Selection } from './useSelection'

/** Fills the screen and belongs to its page: it waits with it behind another. */
export const drawer = {
  id: 'page-popup',
  position: 'right',
  showHeader: false,
} satisfies Partial<PopupOptions>

/** Lets the user type in a goods, or change a line, and answers the line. */
export const typeGoods = (goods?: GoodsLine) =>
  openSheet<GoodsLine>((sheet) => ({
    ...drawer,
    component: () => import('./AddGoods.vue'),
    options: { goods },
    events: { selected: sheet.answer, close: () => sheet.close() },
    zIndex: level.drawerAbove,
  }))

/** Lets the user look for goods and choose them; the selection keeps what they chose. */
export const searchGoods = (selection: Selection, source: GoodsSource) =>
  openSheet<void>((sheet) => ({
    ...drawer,
    component: () => import('./SearchGoods.vue'),
    options: { selection, channelData: source },
    events: { close: () => sheet.close() },
    zIndex: level.drawerAbove,
  }))
