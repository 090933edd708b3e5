/** Keys of the sales platforms. */
export const CHANNEL_VELMORA = 'velmora'
export const CHANNEL_SWIFTBUY = 'swiftbuy'
export const CHANNEL_RIDAVOVOV = 'ridavovov'
export const CHANNEL_VELMORATG = 'velmoratg'
export const CHANNEL_TUANGOU = 'tuangou'
export const CHANNEL_ELEME = 'eleme'
export const CHANNEL_EBAI = 'ebai'
export const CHANNEL_TIKTOK = 'tiktok'
export const CHANNEL_DOUDIAN = 'doudian'
export const CHANNEL_TIKTOKTG = 'tiktoktg'
export const CHANNEL_DOUYIN = 'douyin'
export const CHANNEL_DAOJIA = 'daojia'
export const CHANNEL_YOUZAN2 = 'youzan2'
export const CHANNEL_WEIMOB = 'weimob'
export const CHANNEL_WEIDIAN = 'weidian'
export const CHANNEL_FERNLO = 'fernlo'
export const CHANNEL_OTHER = 'other'
export const CHANNEL_XIAOCHENGXU = 'applet'

/** `source_key` of an online shop that stays connected to the merchant's former system as well (无冲突). */
export const CONFLICT_FREE = 2

/** Names of the sales platforms by their key, in the order in which they are listed. */
export const CHANNEL_NAME_MAP: Record<string, string> = {
  [CHANNEL_VELMORA]: '维墨',
  [CHANNEL_SWIFTBUY]: '维墨捷选',
  [CHANNEL_RIDAVOVOV]: '维墨品牌',
  [CHANNEL_VELMORATG]: '维墨团购',
  [CHANNEL_TUANGOU]: '维墨团购',
  [CHANNEL_ELEME]: '饿了么',
  [CHANNEL_EBAI]: '饿了么零售',
  [CHANNEL_TIKTOK]: '抖音外卖',
  [CHANNEL_DOUDIAN]: '抖店小时达',
  [CHANNEL_TIKTOKTG]: '抖店到家外卖',
  [CHANNEL_DOUYIN]: '抖音团购',
  [CHANNEL_DAOJIA]: '京东秒送',
  [CHANNEL_YOUZAN2]: '有赞',
  [CHANNEL_WEIMOB]: '微盟',
  [CHANNEL_WEIDIAN]: '微店',
  [CHANNEL_FERNLO]: '芬洛',
  [CHANNEL_OTHER]: '其他',
  [CHANNEL_XIAOCHENGXU]: '小程序',
}
