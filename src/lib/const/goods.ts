import { CHANNEL_EBAI, CHANNEL_ELEME, CHANNEL_SWIFTBUY, CHANNEL_VELMORA } from './channel'

export const GOODS_SALE_TIME_ALL = 0
export const GOODS_SALE_TIME_CUSTOM = 1

export const GOODS_SALE_TIME_MAP = {
  [GOODS_SALE_TIME_ALL]: { name: '全时段售卖', value: GOODS_SALE_TIME_ALL },
  [GOODS_SALE_TIME_CUSTOM]: { name: '自定义时段', value: GOODS_SALE_TIME_CUSTOM },
}

/** Values of `filter` for tabs of the goods catalogue: the tab decides which buttons a goods card has. */
export const TAB_IGNORED = 4
/** Tabs for new prices that the head office must approve: not submitted yet, in review, refused. */
export const TAB_UNSENT = 8
export const TAB_REVIEW = 9
export const TAB_REFUSED = 10

/** The sales platforms whose prices must be approved by the head office. */
export const PRICE_CHANNELS = [
  { name: '维墨捷选', val: CHANNEL_SWIFTBUY },
  { name: '饿了么', val: CHANNEL_EBAI },
  { name: '维墨外卖', val: CHANNEL_VELMORA },
  { name: '饿了么外卖', val: CHANNEL_ELEME },
]
