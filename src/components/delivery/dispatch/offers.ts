import { reactive } from 'vue'
import { $api } from '@/api'
import { orderRoot } from '@/api/orderRoot'
import type { AgentOffer, DispatchContext, DispatchEntry, DispatchGroup } from '@/types/delivery'
import { listOf } from '@/utils/data'
import { amountOf, type DispatchForm } from './quotes'
import type { DispatchStyle } from './style'
import { useProviders } from './useProviders'

/** The dispatch page has one list without groups, and no service packages. */
const inOneGroup = (items: DispatchEntry[]): DispatchGroup[] => [
  { name: '', value: '', items: items.map((entry) => ({ ...entry, service_pkg_list: undefined })) },
]

const readGroups = (groups: DispatchGroup[]) =>
  groups.map((group) => ({ ...group, items: listOf(group.items) }))

/** The courier companies that could take the order, in groups. */
const providerGroups = ({ logistic = [] }: DispatchContext, { mode }: DispatchStyle) =>
  mode ? readGroups(logistic as DispatchGroup[]) : inOneGroup(logistic as DispatchEntry[])

const entryOf = ({ logistic = '', name = '', amount, coupon, distance, tag }: AgentOffer): DispatchEntry => ({
  tag: logistic,
  name,
  type: 1,
  amount: amountOf(amount) ?? 0,
  coupon,
  distance,
  label: tag,
})

/**
 * Orders of some sales platforms go to couriers through an intermediary: loads the couriers that it offers. The
 * dispatch page ticks one of them, the intermediary's own choice or else the first.
 */
export async function agentGroups(
  orderId: string,
  { mode }: DispatchStyle,
  controller?: AbortController,
): Promise<DispatchGroup[]> {
  const { baseUrl, orderId: id } = orderRoot(orderId)
  const url = `${baseUrl}/agent/amount/`
  if (mode) {
    const fields = { id, delivery_display_mode: mode }
    const { data } = await $api.call<DispatchGroup[]>(url, fields, 'post', controller)
    const groups = readGroups(listOf(data))
    for (const entry of groups.flatMap(({ items }) => items)) entry.amount = amountOf(entry.amount)
    return groups
  }
  const offers = listOf((await $api.call<AgentOffer[]>(url, { id }, 'post', controller)).data)
  const usual = offers.find(({ check }) => Number(check) === 1) ?? offers[0]
  return inOneGroup(offers.map((offer) => ({ ...entryOf(offer), is_checked: offer === usual })))
}

export const isAgent = ({ agent_delivery }: DispatchContext) => Number(agent_delivery) === 1

/**
 * The courier companies for an order with their prices, and what the user enters. It works without a view, so
 * that prices are requested before one is drawn.
 */
export function createOffer(orderId: string, style: DispatchStyle) {
  const form = reactive<DispatchForm>({
    tip: 0,
    weight: 1,
    remark: '',
    deliveryTime: 0,
    rider: {},
  })
  const providers = useProviders(orderId, style, form)
  const asking = new AbortController()
  let isFilled = false

  /** Takes over the service's answer. Gives a promise only if an intermediary's offers must be loaded first. */
  function open(detail: DispatchContext): Promise<void> | undefined {
    if (!isFilled) {
      form.weight = Number(detail.weight) || 0
      form.remark = detail.delivery_remark || ''
      isFilled = true
    }
    const setting = detail.delivery_setting ?? {}
    if (!isAgent(detail)) return void providers.showAndPrice(providerGroups(detail, style), setting)
    // On the page, any number of an intermediary's offers can be ticked.
    const choice = style.mode ? setting : { multi_delivery: 1 }
    return agentGroups(orderId, style, asking).then((groups) => providers.showGroups(groups, choice))
  }

  /** Ends the requests for prices: they would take the connections that others need. */
  function close() {
    asking.abort()
    providers.pausePrices()
  }

  return { form, providers, open, close }
}
