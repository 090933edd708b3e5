import { CHANNEL_NAME_MAP } from '@/lib/const/channel'
import type { Order } from '@/types/order'
import type { SettingConfig } from '@/types/setting'

/** The service may send numbers as text. */
export const above0 = (value: unknown) => Number(value) > 0

/** An extra order: a booker (预定人) passed it on to this merchant. */
export const isExtraOrder = ({ delivery_type }: Pick<Order, 'delivery_type'>) => Number(delivery_type) === 16

/** Turns fen into yuan, always with two decimals, so that the amounts in a list can be compared. */
export const balancePrice = (fen: number | string) => ((Number(fen) || 0) / 100).toFixed(2)

export const deliveryDistance = (metres: number | string) =>
  Number(metres) > 1000 ? `${(Number(metres) / 1000).toFixed(1)}km` : `${metres}m`

/** Whether the address can still be used. 抖店 (`doudian`) takes it back when an order has ended. */
export const isAddressValid = ({ status, channel_tag }: Order) =>
  !(channel_tag === 'doudian' && ['cancel', 'done'].includes(status))

/** The customer's second phone number; empty if it is the first one, masked. Both may be sent as numbers. */
export function secretPhone(order: Pick<Order, 'phone' | 'secret_phone'>) {
  const [phone, secret] = [String(order.phone ?? ''), String(order.secret_phone ?? '')]
  const isVirtual = phone.length > 11
  const isSame = !isVirtual && secret.slice(phone.length - 4, phone.length) === phone.slice(-4)
  return isSame ? '' : secret
}

/** Whether the phone number belongs to the receiver of an extra order, not to its booker. */
export function isPhoneText(order: Order) {
  if (!isExtraOrder(order)) return false
  const { is_order_media, media_confirm_status } = order.order_transfer ?? {}
  return above0(is_order_media) ? Number(media_confirm_status) !== 2 : order.status === 'created'
}

export interface GiftText {
  label: string
  content: string
  /** The text can be printed as a greeting card. */
  isPrintable: boolean
}

/** What the customer ordered besides the goods: greeting on the cake, card, candles, accessories. */
export function extras({ extra = [] }: Pick<Order, 'extra'>, { print_card }: SettingConfig): GiftText[] {
  const [greeting, card] = extra
  const printed = !above0(print_card) ? '' : card ? '贺卡' : greeting ? '蛋糕祝语' : ''
  return ['蛋糕祝语', '贺卡', '蜡烛', '配件']
    .map((label, at) => ({ label, content: extra[at] ?? '', isPrintable: label === printed }))
    .filter(({ content }) => content)
}

/** Whether the meal or the picking can be reported now. */
export const enableDining = (
  { meal_countdown_time, meal_status }: Pick<Order, 'meal_countdown_time' | 'meal_status'>,
  now = Date.now(),
) => now > Number(meal_countdown_time ?? 0) * 1000 && Number(meal_status ?? 0) <= 0

/** The name of an order in questions about it: sales platform and serial number. */
export const orderLabel = ({ is_hand, channel_tag, sn }: Pick<Order, 'is_hand' | 'channel_tag' | 'sn'>) =>
  `${above0(is_hand) ? '手工订单' : (CHANNEL_NAME_MAP[channel_tag] ?? '')}#${sn ?? ''}`

/** Whether a card's header fits in one line. New and waiting orders may show two times of day, which need more. */
export const isSomeTime = ({ is_picker }: Order, tab: string, { list_delivery_time_type }: SettingConfig) =>
  above0(list_delivery_time_type) || !['created', 'confirm'].includes(tab) || above0(is_picker)

/** Tabs in which photos of the goods can still go to the customer. */
export const photoTabs = ['created', 'confirm', 'delivery', 'subscribe', 'pickup', 'meal', 'media']
