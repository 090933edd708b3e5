/*
 * Builds the form for a price rule from an ordered list of steps: channels, then stores, then
 * goods. What is picked in one step feeds the next: the chosen tags go into the request for
 * stores, and the first chosen store gives the goods steps their channel_id. The shared control
 * form gets these steps together with the service paths and the empty rule.
 */
import { goodsSteps, type ScopeStep } from '@/components/goods/control/scope'
import { pickListed } from '@/components/goods/control/pickListed'
import { useControlForm } from '@/components/goods/control/useControlForm'
import { pickMany } from '@/composables/pickers'
import { PRICE_CHANNELS } from '@/lib/const/goods'
import type { PriceRule } from '@/types/goods'

const steps: ScopeStep<PriceRule>[] = [
  {
    field: 'tags',
    name: '渠道',
    counter: '个',
    choose: (question) =>
      pickMany({
        ...question,
        options: PRICE_CHANNELS,
        valueKey: 'val',
        titleKey: 'name',
        filterKey: 'name',
      }),
  },
  {
    field: 'channel_ids',
    name: '门店',
    counter: '家',
    choose: (question, { tags }) => pickListed({ ...question, path: '/set/channelList/', fields: { tags } }),
    widened: ({ channel_ids }) =>
      channel_ids.length > 1 ? '已选择多家门店，提价将对其全部商品生效' : undefined,
  },
  ...goodsSteps<PriceRule>(
    'shop',
    ({ channel_ids }) => ({ channel_id: channel_ids[0]! }),
    ({ channel_ids }) => {
      // Only exactly one store passes without a text, the one case in which channel_ids[0] above
      // stands for the whole choice.
      if (!channel_ids.length) return '请先选择门店'
      if (channel_ids.length > 1) return '已选择多家门店，不可选择'
    },
  ),
]

/** Form for a price rule. A new rule has no amounts (`made` leaves them out), so only typed ones are sent. */
export const useRuleForm = () =>
  useControlForm<PriceRule>({
    info: '/set/priceInfo/',
    save: '/set/priceSave/',
    list: 'goodsStrategy',
    title: '提价策略',
    made: { id: 0, tags: [], channel_ids: [], category_ids: [], goods_ids: [] },
    steps,
    together: ['from_price', 'to_price'],
  })
