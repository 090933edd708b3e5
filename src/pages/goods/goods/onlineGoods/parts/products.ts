import { $api } from '@/api'
import { API_GOODS } from '@/config/settings'
import { CHANNEL_DOUDIAN } from '@/lib/const/channel'
import type { GoodsItem, GoodsShop, NamedId } from '@/types/goods'

/** The online shop whose goods are requested, and how many goods one reply may hold. */
export interface ListParams {
  channel: GoodsShop['id']
  limit: number
}

export const paramsOf = ({ id, original_tag }: GoodsShop): ListParams => ({
  channel: id,
  limit: original_tag === CHANNEL_DOUDIAN ? 20 : 400,
})

interface Question extends ListParams {
  page: number
  keyword: string
  category?: NamedId['id']
  categoryName?: string
}

/** `qvr_need_more` of the first row says whether another page follows. */
type Row = GoodsItem & { qvr_need_more?: number | string }

export async function getProducts(question: Question) {
  const fields = { ...question, step: 1 }
  const { data } = await $api.call<Row[] | Record<string, Row>>(`${API_GOODS}/product/list/`, fields)
  return {
    // Goods without an id can't be used for any action.
    rows: Object.values(data ?? {}).filter(({ id }) => id),
    isLast: !Array.isArray(data) || Number(data[0]?.qvr_need_more) !== 1,
  }
}

/** Has the service copy a goods item of an online shop into the catalogue. */
export const downloadProduct = ({ source_id = '' }: GoodsItem, channel: GoodsShop['id']) =>
  $api.call(`${API_GOODS}/product/download/`, { source_goods_ids: source_id, channel })
