import noPic from '@/assets/images/no_pic.svg'
import { above0 } from '@/components/order/card/orderFacts'
import { $createImagePreview } from '@/composables/imagePreview'
import type { PickGoods, PickGoodsGroup } from '@/types/pick'

/** The service sends the lines as an array, or as an object by key. */
export const linesOf = ({ goodsArr }: Pick<PickGoodsGroup, 'goodsArr'>): PickGoods[] =>
  Object.values(goodsArr ?? {})

/** Identifies a line, also after the goods were reloaded. */
export const lineKey = ({ only_id, goods_id, sku_code }: PickGoods) =>
  [only_id, goods_id, sku_code].join('@@@')

export const isPicked = ({ is_pick }: PickGoods) => above0(is_pick)

export const previewLines = (lines: PickGoods[]) =>
  $createImagePreview({ imgs: lines.map(({ thumb }) => thumb || noPic) }).show()
