import { TAB_IGNORED, TAB_REFUSED, TAB_REVIEW, TAB_UNSENT } from '@/lib/const/goods'
import type { GoodsItem, GoodsTab } from '@/types/goods'
import { isOnShelf } from '../goodsActions'

/** Button texts. The text of "shelf" depends on the goods item: see `textOf`. */
const texts = {
  shelf: '',
  download: '下载',
  merge: '合并',
  ignore: '忽略',
  recover: '恢复',
  edit: '编辑',
  changePrice: '改价',
  sync: '同步',
  priceTrends: '价格趋势',
  subReview: '提交审核',
  submit: '提交',
  history: '历史',
}
export type GoodsButton = keyof typeof texts

export function textOf(button: GoodsButton, item: GoodsItem) {
  if (button === 'shelf') return isOnShelf(item) ? '下架' : '上架'
  return texts[button]
}

/** The tab of a card, and the account's role: head office, or store whose prices the head office controls. */
interface Place {
  filter: NonNullable<GoodsTab['filter']>
  isSuper: boolean
  isPriced: boolean
}

/** The buttons under the tabs for new prices, which a store submits and the head office reviews. */
const reviewButtons: Partial<Record<number, GoodsButton[]>> = {
  [TAB_UNSENT]: ['changePrice', 'priceTrends', 'submit', 'history'],
  [TAB_REVIEW]: ['merge', 'priceTrends', 'history'],
  [TAB_REFUSED]: ['changePrice', 'priceTrends', 'subReview', 'history'],
}

interface Strip {
  buttons: GoodsButton[]
  /** Behind "更多". */
  more?: GoodsButton[]
}

export function catalogueButtons(item: GoodsItem, { filter, isSuper, isPriced }: Place): Strip {
  const tab = Number(filter)
  if (tab === TAB_IGNORED) return { buttons: isSuper ? ['recover'] : [] }

  const prices: GoodsButton[] = ['sync', 'priceTrends']
  if (tab !== TAB_REVIEW) prices.unshift('changePrice')
  if (isSuper) return { buttons: ['shelf', ...prices] }

  const isMerged = String(item.main_goods_id) !== '0'
  const review = reviewButtons[tab]
  if (review) {
    const isFree = item.isLock !== undefined && Number(item.isLock) === 0
    return { buttons: isFree ? review.filter((button) => button !== 'merge' || !isMerged) : [] }
  }
  if (Number(item.isLock) === 1) return { buttons: [] }
  const buttons: GoodsButton[] = isMerged ? ['shelf'] : ['shelf', 'merge', 'ignore']
  return isPriced ? { buttons, more: prices } : { buttons: [...buttons, 'sync'] }
}

/** The buttons of an online shop's goods. */
export const onlineButtons = ({ relate_id }: GoodsItem): GoodsButton[] => [
  'shelf',
  relate_id && String(relate_id) !== '0' ? 'edit' : 'download',
]
