/** Names of the sales platforms in the form of an online shop. */
export const sourceNames: Record<string, string> = {
  velmora: '维墨外卖',
  swiftbuy: '维墨捷选',
  eleme: '饿了么',
  ebai: '饿百零售',
  daojia: '京东到家',
  youzan: '有赞',
  youzan2: '有赞',
  weimob: '微盟',
  weidian: '微店',
  tuangou: '维墨团购',
  taobao: '淘宝',
  fernlo: '芬洛管家',
  shengri: '生日管家',
  enjoy: 'ENJOY',
  site: '网站',
  other: '自定义渠道',
}
