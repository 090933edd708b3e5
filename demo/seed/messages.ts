import type { AppMessage } from '@/types/app'
import type { Merchant } from '../world'

/** What the order list shows above the orders until it is dismissed. */
export const seedMessages = ({ shops }: Merchant): AppMessage[] => {
  if (!shops.length) return []
  return [
    {
      id: 31,
      type: '1',
      title: '配送余额不足',
      content: '达达秒送余额低于 20 元，请及时充值',
      event: 'recharge',
    },
    {
      id: 32,
      type: '2',
      title: '店铺授权即将到期',
      content: `${shops[0]!.title_simple} · 维墨的授权将在 3 天后到期`,
      event: 'channel',
    },
  ]
}
