import type { DispatchEntry } from '@/types/delivery'

/** The differences between the two views of a dispatch: the page (`rowStyle`) and the popup (`columnStyle`). */
export interface DispatchStyle {
  /** The value of the merchant's setting `delivery_display_mode` for this view. */
  mode: 0 | 1
  /** Name of the view in statistics. */
  name: 'orderDelivery' | 'ComponentDelivery'
  deliveryMode: 'row' | 'column'
  /** The first of today's times, which stands for now. It is preset. */
  now: string
  submitText: string
  /** The field of an entry that holds its badge. */
  badge: 'label' | 'logistic_label'
  /** The value for "none" that the service expects in some fields. */
  none: '' | 0
  /** Tags of the ways to deliver without a courier company that a second tap leaves ticked. */
  kept: string[]
  /** Own riders who take orders themselves (骑手抢单) are compared by price with the courier companies. */
  ranksRiders: boolean
  /** After a change of tip, time or weight, the merchant's usual choice is ticked again. */
  choosesAnew: boolean
}

/** The dispatch page: courier companies side by side, and the extras of the one that was ticked last. */
export const rowStyle: DispatchStyle = {
  mode: 0,
  name: 'orderDelivery',
  deliveryMode: 'row',
  now: '立即取货',
  submitText: '立即配送',
  badge: 'label',
  none: '',
  kept: ['rider', 'picker', 'other', 'dispatch', 'oneself'],
  ranksRiders: true,
  choosesAnew: false,
}

/** The dispatch popup: courier companies below one another, in groups. */
export const columnStyle: DispatchStyle = {
  mode: 1,
  name: 'ComponentDelivery',
  deliveryMode: 'column',
  now: '立即发单',
  submitText: '配送下单',
  badge: 'logistic_label',
  none: 0,
  kept: ['picker', 'other'],
  ranksRiders: false,
  choosesAnew: true,
}

/** The badge beside a name. Badges come with prices, which a company that must be bound first doesn't have. */
export const badgeOf = (entry: DispatchEntry, { badge }: DispatchStyle) =>
  Number(entry.type) === 999 ? '推荐' : entry[badge]
