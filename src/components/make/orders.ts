import type { MakerGoodsLine, MakerOrder } from '@/types/make'
import { listOf } from '@/utils/data'

/** An order whose goods makers prepare, as the client's lists hold it. */
export interface MakeRow extends MakerOrder {
  /** The order's id as the rest of the client knows it: for orders of the second back end it begins with "e". */
  id: string
  /** The materials of all goods in the order. */
  material_text?: string
}

const fullId = ({ order_id, channel_tag }: MakerOrder) =>
  channel_tag === 'eleme' && !String(order_id).startsWith('e') ? `e${order_id}` : String(order_id)

export const readOrder = (order: MakerOrder): MakeRow => ({ ...order, id: fullId(order) })

function materialOf({ goods_extra }: MakerGoodsLine): string[] {
  try {
    return [JSON.parse(goods_extra || '{}')?.material ?? []].flat()
  } catch {
    return []
  }
}

export const materialsOf = ({ goods_item }: MakerOrder) =>
  listOf(goods_item).flatMap(materialOf).filter(Boolean).join(',')
