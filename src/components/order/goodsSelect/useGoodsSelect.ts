import { useOrderFormStore } from '@/store/modules/orderForm'
import { level } from '@/styles/tokens'
import type { GoodsLine } from '@/types/orderForm'
import { openSheet, type PopupOptions } from '@/utils/popup'
import { putLine } from './selection'
import type { GoodsSource } from './useGoodsShelf'
import { useSelection, type GoodsOwner, type Selection } from './useSelection'

/** Fills the screen and belongs to its page: it waits with it behind another. */
const drawer = {
  id: 'page-popup',
  position: 'right',
  showHeader: false,
} satisfies Partial<PopupOptions>

/** Lets the user type in a goods, or change a line, and answers the line. */
export const typeGoods = (goods?: GoodsLine) =>
  openSheet<GoodsLine>((sheet) => {
    const beforeClose = async () => sheet.content<{ leave(): Promise<void> }>()?.leave()
    return {
      ...drawer,
      component: () => import('./AddGoods.vue'),
      options: { goods },
      events: { selected: sheet.answer, close: () => void beforeClose().then(() => sheet.close()) },
      beforeClose,
      zIndex: level.drawerAbove,
    }
  })

/** Lets the user look for goods and choose them; the selection keeps what they chose. */
export const searchGoods = (selection: Selection, source: GoodsSource) =>
  openSheet<void>((sheet) => ({
    ...drawer,
    component: () => import('./SearchGoods.vue'),
    options: { selection, channelData: source },
    events: { close: () => sheet.close() },
    zIndex: level.drawerAbove,
  }))

/** The goods of the order that is being made by hand. */
export function useGoodsSelect() {
  const store = useOrderFormStore()

  /**
   * Lets the user choose goods, and answers them. They are written into the order, but not with `radio`: that is for
   * whoever wants one goods. Left without a choice it rejects.
   */
  function selectGoods({ radio = false } = {}) {
    const order: GoodsOwner = radio ? { goods: [] } : store.getForm
    const selection = useSelection(order, radio)
    return openSheet<GoodsLine[]>((sheet) => ({
      ...drawer,
      component: () => import('./GoodsSelect.vue'),
      options: { selection },
      events: {
        selected: (goods: GoodsLine[]) => (radio && !goods.length ? sheet.close() : sheet.answer(goods)),
        close: () => void selection.leave().then(() => sheet.close()),
      },
      beforeClose: selection.leave,
      onEnd: selection.end,
      zIndex: level.drawer,
    }))
  }

  /** Lets the user change a line of the order. */
  async function editLine(line: GoodsLine) {
    // An order that was begun meanwhile stays as it is.
    const order = store.getForm
    const changed = await typeGoods(line)
    putLine(order.goods, changed, line)
  }

  return { selectGoods, editLine }
}
