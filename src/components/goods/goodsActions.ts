import { $api } from '@/api'
import type { Fields } from '@/api/HttpRequest'
import { API_GOODS } from '@/config/settings'
import type { BatchPrice, GoodsItem } from '@/types/goods'
import { $confirmNew } from '@/utils/dialog'
import { $toast } from '@/utils/toast'

/*
 * Actions on goods that several pages share. Each resolves once the service has done it, and rejects if the
 * service refuses or the user says no: run them in `submit` of `useSubmit`, which shows the message.
 */

/** One id or several: ids of catalogue goods, or the `productKey` of an online shop's goods. */
type Ids = Fields[string]

async function send(path: string, fields: Fields, done = '') {
  await $api.call(API_GOODS + path, fields)
  if (done) $toast(done)
}

export const isOnShelf = ({ sale_status }: GoodsItem) => Number(sale_status) === 1

export const changeUpStatus = (ids: Ids) => send('/goods/status/', { ids, status: 1 }, '上架成功')

export async function changeDownStatus(ids: Ids) {
  await $confirmNew({ title: '确认下架该商品？' })
  await send('/goods/status/', { ids, status: 0 }, '下架成功')
}

/** Puts a goods item on the shelf or takes it off. Goods of an online shop need their `productKey` as `ids`. */
export async function changeShelf(item: GoodsItem, ids: Ids = item.id) {
  const isOn = isOnShelf(item)
  await (isOn ? changeDownStatus(ids) : changeUpStatus(ids))
  item.sale_status = isOn ? 0 : 1
}

export async function goodsIgnore(ids: Ids) {
  await $confirmNew({ title: '确认忽略该商品？' })
  await send('/goods/rstatus/', { ids }, '该商品已经忽略')
}

export async function goodsRecover(ids: Ids) {
  await $confirmNew({ title: '确认恢复该商品？' })
  await send('/goods/rollback/', { ids }, '恢复成功')
}

export async function deleteGoods(ids: Ids, title = '确认删除该商品？') {
  await $confirmNew({ title })
  await send('/goods/deletes/', { ids }, '删除成功')
}

/** Gives a goods item of the catalogue another picture. */
export async function saveThumb(item: GoodsItem, picUrl: string) {
  await send('/goods/thumb/', { goodsId: item.id, picUrl })
  item.thumb = picUrl
}

/** Has the service change prices in online shops: of all their goods, or only of `goods_ids`. */
export const batchSyncPrice = (
  channel_ids: Ids,
  goods_ids: Ids,
  { price_type, price_way, price }: BatchPrice,
) => {
  const isRaised = price_type === '涨价'
  return send('/goods/syncPrice/', { channel_ids, goods_ids, price_type: isRaised ? 1 : 0, price_way, price })
}

/** The key that identifies a goods item of an online shop. */
export const productKey = ({ id, source_id }: GoodsItem) => `${id}#${source_id}`

/** Has the service import all goods of these online shops into the catalogue. */
export const ChannelsGoods = (channels: Ids, isSuper: boolean) =>
  send(isSuper ? '/product/import/' : '/goods/import/', { channels })
