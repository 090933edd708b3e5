import type { MakerGoodsLine, MakerOrder } from '@/types/make'
import { listOf } from '@/utils/data'

/** A production order as lists hold it. */
export interface MakeRow extends MakerOrder {
  /** The id that the order list has for it. */
  id: string
  /** What all its goods are made of. */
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
