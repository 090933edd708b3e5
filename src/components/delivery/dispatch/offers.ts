import { $api } from '@/api'
import { orderRoot } from '@/api/orderRoot'
import type { AgentOffer, DispatchContext, DispatchEntry, DispatchGroup } from '@/types/delivery'
import { amountOf } from './quotes'
import type { DispatchStyle } from './style'

/** The page has one list; it knows no packages. */
const inOneGroup = (items: DispatchEntry[]): DispatchGroup[] => [
  { name: '', value: '', items: items.map((entry) => ({ ...entry, service_pkg_list: undefined })) },
]

/** Who could take the order, in groups. */
export const providerGroups = ({ logistic = [] }: DispatchContext, { mode }: DispatchStyle) =>
  mode ? (logistic as DispatchGroup[]) : inOneGroup(logistic as DispatchEntry[])

const entryOf = ({ logistic = '', name = '', amount, coupon, distance, tag }: AgentOffer): DispatchEntry => ({
  tag: logistic,
  name,
  type: 1,
  amount: amountOf(amount) ?? 0,
  coupon,
  distance,
  label: tag,
})

/** What an intermediary offers. On the page one offer is ticked: its own choice, else the first. */
export async function agentGroups(orderId: string, { mode }: DispatchStyle): Promise<DispatchGroup[]> {
  const { baseUrl, orderId: id } = orderRoot(orderId)
  const url = `${baseUrl}/agent/amount/`
  if (mode) {
    const groups = (await $api.call<DispatchGroup[]>(url, { id, delivery_display_mode: mode })).data ?? []
    for (const entry of groups.flatMap(({ items }) => items)) entry.amount = amountOf(entry.amount)
    return groups
  }
  const offers = (await $api.call<AgentOffer[]>(url, { id })).data ?? []
  const usual = offers.find(({ check }) => Number(check) === 1) ?? offers[0]
  return inOneGroup(offers.map((offer) => ({ ...entryOf(offer), is_checked: offer === usual })))
}
