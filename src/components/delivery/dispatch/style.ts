import type { DispatchEntry } from '@/types/delivery'

/** What differs between the two looks of a dispatch; all else is the same. */
export interface DispatchStyle {
  /** The setting `delivery_display_mode`. */
  mode: 0 | 1
  /** Names the view in statistics. */
  name: 'orderDelivery' | 'ComponentDelivery'
  deliveryMode: 'row' | 'column'
  /** Today's first time: none was chosen. */
  now: string
  submitText: string
  /** The field that holds a provider's badge. */
  badge: 'label' | 'logistic_label'
  /** What the service takes for "none" in some fields. */
  none: '' | 0
  /** The merchant's own ways that a second tap leaves ticked. */
  kept: string[]
  /** Own riders who pick their orders compete with the providers. */
  ranksRiders: boolean
  /** A changed tip, time or weight starts the choice anew. */
  choosesAnew: boolean
}

/** The page: providers side by side, and the extras of the one chosen last. */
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

/** The popup: providers below one another, in groups. */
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

/** What stands beside a provider's name; one that is still to be bound has no price that could bring a badge. */
export const badgeOf = (entry: DispatchEntry, { badge }: DispatchStyle) =>
  Number(entry.type) === 999 ? '推荐' : entry[badge]
