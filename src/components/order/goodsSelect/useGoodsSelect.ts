import { useOrderFormStore } from '@/store/modules/orderForm'
import { level } from '@/styles/tokens'
import type { GoodsLine } from '@/types/orderForm'
import { openSheet, type PopupOptions } from '@/utils/popup'
import { putLine } from './selection'
import type { GoodsSource } from './useGoodsShelf'
import { useSelection, type GoodsOwner, type Selection } from './useSelection'

/** A popup that fills the screen and belongs to its page: both stay behind when another page opens. */
const drawer = {
  id: 'page-popup',
  position: 'right',
  showHeader: false,
} satisfies Partial<PopupOptions>

/** Lets the user type in goods, or change a line. Resolves with the line. */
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

/** Lets the user search for goods and choose some. `selection` stores the choice. */
export const searchGoods = (selection: Selection, source: GoodsSource) =>
  openSheet<void>((sheet) => ({
    ...drawer,
    component: () => import('./SearchGoods.vue'),
    options: { selection, channelData: source },
    events: { close: () => sheet.close() },
    zIndex: level.drawerAbove,
  }))

/** Choosing goods for the order in the order form. */
export function useGoodsSelect() {
  const store = useOrderFormStore()

  /**
   * Lets the user choose goods, and resolves with them. They are also written into the order in the form, but
   * not with `radio`, which is for a single kind of goods. Rejects if the user leaves without a choice.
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
    // If the user has begun another order by the time the line is changed, that order must not get it.
    const order = store.getForm
    const changed = await typeGoods(line)
    putLine(order.goods, changed, line)
  }

  return { selectGoods, editLine }
}
