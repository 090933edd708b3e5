import {
  CHANNEL_DAOJIA,
  CHANNEL_DOUDIAN,
  CHANNEL_EBAI,
  CHANNEL_ELEME,
  CHANNEL_SWIFTBUY,
  CHANNEL_VELMORA,
  CHANNEL_XIAOCHENGXU,
} from '@/lib/const/channel'
import { GOODS_SALE_TIME_ALL } from '@/lib/const/goods'
import { SKU_ACTIVE, SKU_DELETED, SKU_DUPLICATE, type GoodsForm, type GoodsSku } from '@/types/goods'

/** How long titles may be: the name in characters, the short title with Chinese characters counted twice. */
export interface TitleLimits {
  name: number
  short: number
}

/** The limits of the strictest of the chosen platforms. */
export function titleLimits(channels: string[]): TitleLimits {
  const has = (...tags: string[]) => tags.some((tag) => channels.includes(tag))
  let name = 30
  if (!has(CHANNEL_VELMORA, CHANNEL_ELEME, CHANNEL_XIAOCHENGXU)) {
    if (has(CHANNEL_SWIFTBUY)) name = 45
    else if (has(CHANNEL_EBAI)) name = 50
  }
  return { name, short: has(CHANNEL_DOUDIAN) && !has(CHANNEL_DAOJIA) ? 60 : 50 }
}

/** Number of Chinese characters in a text. */
export const countWide = (text: string) => text.match(/[\u4e00-\u9fa5]/g)?.length ?? 0

/** Returns a message if a title is too long. */
export function findLengthFault({ name, short_title = '' }: GoodsForm, limits: TitleLimits) {
  if (name.length > limits.name) return `商品标题最多可输入${limits.name}字`
  const excess = short_title.length + countWide(short_title) - limits.short
  if (excess > 0) return `短标题字数超出了${excess}字符`
}

/** Removed SKUs stay in the record with another status, because the service must be told of them. */
export const isGone = ({ status }: GoodsSku) => [SKU_DELETED, SKU_DUPLICATE].includes(Number(status))
export const isActive = ({ status }: GoodsSku) => Number(status) === SKU_ACTIVE

const period = /^\d{2}:\d{2}-\d{2}:\d{2}$/

/**
 * Returns a message if something is missing. `chosen` counts only chosen entries that still exist, `uploading` the
 * pictures on their way.
 */
export function findFault(
  form: GoodsForm,
  chosen: { categories: number; channels: number },
  uploading: number,
) {
  const { name, photos, skus, sale_time, times } = form
  if (!name) return '请填写商品名称'
  if (!chosen.categories) return '请选择店内分类'
  if (!photos.length && !uploading) return '请选择商品图片'
  if (!skus.some(isActive)) return '请添加售卖规格'
  if (!chosen.channels) return '请补充销售渠道信息'
  const hasTime = times.days.length && times.times.some((time) => period.test(time))
  if (sale_time !== GOODS_SALE_TIME_ALL && !hasTime) return '请选择可售时间'
  if (uploading) return '图片上传中，请稍后再保存'
}
