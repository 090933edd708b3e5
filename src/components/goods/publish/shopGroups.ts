import { $api } from '@/api'
import type { Fields } from '@/api/HttpRequest'
import { API_GOODS } from '@/config/settings'
import type { ShopGroups } from '@/types/goods'
import { listOf } from '@/utils/data'

export type ShopId = number | string

/** The merchant's online shops by platform. With `goodsId`, shops that sell these goods are marked. */
export async function getShopGroups(goodsId?: Fields[string]) {
  const fields: Fields = goodsId === undefined ? {} : { goodsId }
  const { data } = await $api.call<ShopGroups>(`${API_GOODS}/channel/group/`, fields)
  return data ?? {}
}

/** The shops of all platforms in one list. */
export const shopsOf = (groups: ShopGroups) =>
  Object.values(groups).flatMap(({ channels }) => listOf(channels))

/** Ids of the shops that sell the goods already. */
export const checkedShops = (groups: ShopGroups): ShopId[] =>
  shopsOf(groups)
    .filter(({ checked }) => Number(checked) === 1)
    .map(({ id }) => id)
