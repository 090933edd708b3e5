import { logisticService } from '@/lib/const/logistic'
import type { DispatchEntry } from '@/types/delivery'

/** Shown in place of a price for ways of delivery that have none. */
const ownTexts: Record<string, string> = {
  oneself: '自己进行配送',
  picker: '顾客选择到店自提',
  other: '使用其他配送',
}

const isPriced = ({ asked, amount }: DispatchEntry) => !asked && typeof amount === 'number'

/** An entry's price in yuan, or a text while there is none. */
export function priceOf(entry: DispatchEntry): { yuan?: number; text?: string } {
  if (Number(entry.type) === 999) return { text: '点击绑定' }
  if (isPriced(entry)) return { yuan: Number(entry.amount) }
  return { text: (!entry.asked && (entry.message || ownTexts[entry.tag])) || '计算价格' }
}

/** The price in yuan; for several courier companies the lowest and the highest. */
export function logisticPrice(entries: DispatchEntry[]) {
  const prices = entries.map(({ amount }) => Number(amount) || 0)
  if (prices.length < 2) return String(prices[0] ?? 0)
  return `${Math.min(...prices)}~${Math.max(...prices)}`
}

export const names = (entries: DispatchEntry[]) => entries.map(({ name }) => name).join('、')

/** The switches for extras that the page shows for a courier company, with their titles and explanations. */
export function switchesOf(entry: DispatchEntry) {
  const { tag, service_pkg, is_tile, insure_type } = entry
  const isFixed = (extra: string) => service_pkg === extra && is_tile !== undefined && Number(is_tile) <= 0
  const isOffered = (extra: (typeof order)[number]) =>
    Number(entry[`is_${extra}`]) > 0 || (['direct', 'cake'].includes(extra) && isFixed(extra))
  const text = (extra: string) => (extra === 'insure' && Number(insure_type) > 0 ? 'quick_insure' : extra)
  return order.filter(isOffered).map((extra) => ({ extra, ...logisticService(text(extra), tag) }))
}

const order = [
  'direct',
  'cake',
  'car',
  'traffic',
  'special',
  'insure',
  'priority',
  'from_door',
  'to_door',
  'door_service',
] as const
