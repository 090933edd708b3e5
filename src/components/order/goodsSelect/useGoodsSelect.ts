import { useOrderFormStore } from '@/store/modules/orderForm'
import { level } from '@/styles/tokens'
import type { GoodsLine } from '@/types/orderForm'
import { openSheet } from '@/utils/popup'
import { drawer, typeGoods } from './drawers'
import { putLine } from './selection'
import { useSelection, type GoodsOwner } from './useSelection'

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
      zIndex: level.drawer,
    }))
  }

  /** Lets the user change a line of the order. */
  async function editLine(line: GoodsLine) {
    // An order that was begun meanwhile stays as it is.
    const { goods } = store.getForm
    putLine(goods, await typeGoods(line), line)
  }

  return { selectGoods, editLine }
}
