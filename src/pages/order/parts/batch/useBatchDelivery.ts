import { onScopeDispose, reactive } from 'vue'
import { $api } from '@/api'
import { orderRoot } from '@/api/orderRoot'
import { agreeToCall } from '@/components/delivery/dispatch/lastLook'
import { refusalIn, showRefusal, type Refusal } from '@/components/delivery/dispatch/refusals'
import { holdOrder, isChanging, mayBeDone, nameOrders, orderChanged } from '@/components/order/changeOrder'
import { useBusEvent } from '@/composables/useBusEvent'
import { useSubmit } from '@/composables/useSubmit'
import type { BatchProvider, BatchQuote, BatchQuoteRow, BatchSendGroup } from '@/types/delivery'
import type { Order } from '@/types/order'
import type { Failure, Reply } from '@/types/reply'
import { listOf } from '@/utils/data'
import { $confirmNew } from '@/utils/dialog'
import { onThisView } from '@/utils/layers'
import { escapeText } from '@/utils/markup'
import { $toast, underMask } from '@/utils/toast'
import { batchRequest, isPriced, quotedOrders } from './batchQuotes'
import { nameFailure } from '@/utils/nameFailure'
import { useDispatchErrors } from '@/components/delivery/dispatch/useDispatchErrors'

type Answer = PromiseSettledResult<Reply<Refusal>>

export interface BatchRow {
  provider: BatchProvider
  /** The price for all orders of the group, once it has arrived, and the price of each order. */
  quote?: BatchQuote
  orders?: BatchQuoteRow[]
  /** Why this courier company has no price. */
  message?: string
}

export interface BatchGroup {
  title: string
  /** Order ids, with the "e" of the second back end. */
  ids: string[]
  rows: BatchRow[]
  chosen?: BatchRow
}

/**
 * Dispatches several orders, those of one shop with one courier company. `orders` are their records from the list:
 * they show which couriers the user knows of.
 */
export function useBatchDelivery(options: BatchSendGroup[], orders: Order[], close: () => void) {
  const { deliveryErrno, tellUnsent } = useDispatchErrors()
  const { isSending, submit } = useSubmit()
  const groups = reactive<BatchGroup[]>(
    options.map(({ shop, orders, logistic }) => ({
      title: shop.title,
      ids: listOf(orders).map(({ id }) => String(id)),
      rows: listOf(logistic)
        .filter(isPriced)
        .map((provider) => ({ provider })),
    })),
  )

  async function renderLogistic({ ids }: BatchGroup, row: BatchRow) {
    const { id: logistic_id, tag: logistic_tag } = row.provider
    const fields = { ids: ids.join(','), logistic_id, logistic_tag }
    const controller = pricing
    try {
      const path = `${orderRoot(ids[0] ?? '').baseUrl}/delivery/multiAmount/`
      const { data } = await $api.call<BatchQuote>(path, fields, 'post', controller)
      const orders = quotedOrders(ids, data)
      if (!orders) throw {} satisfies Failure
      Object.assign(row, { quote: data, orders })
    } catch (error) {
      if (controller.signal.aborted) return
      row.message = (error as Failure).message || '计价失败'
    }
  }

  /** The requests for prices. They end once they aren't needed: they would take the connections that others need. */
  let pricing = new AbortController()
  /** Requests the prices that are missing. */
  function askPrices() {
    pricing = new AbortController()
    for (const group of groups)
      for (const row of group.rows) if (!row.orders && !row.message) void renderLogistic(group, row)
  }
  askPrices()
  let isOpen = true
  onScopeDispose(() => {
    isOpen = false
    pricing.abort()
  })

  function toggleItemCheck(group: BatchGroup, row: BatchRow) {
    const { message } = row
    if (row.orders) group.chosen = row
    else if (message) {
      const texts = { title: '计价错误', message, confirmBtnText: '我知道了' }
      void $confirmNew({ type: 'alert', confirmBtnType: 'default', ...texts })
    }
  }

  // An event without an order: several were dispatched, here or from an earlier sheet, so this one may be out of date.
  useBusEvent('resetOrder', (order) => order || close())

  /** Whether these orders were dispatched, or may have been: after a lost answer only the list can tell. */
  function isSent(answer: Answer, ids: string[], isHere: boolean) {
    const names = nameOrders(ids)
    if (answer.status === 'fulfilled') {
      const refusal = refusalIn(answer.value)
      if (refusal) showRefusal({ ...refusal, error_tips: `${escapeText(names)}：${refusal.error_tips}` })
      return !refusal
    }
    if (mayBeDone(answer.reason, ids)) return true
    if (isHere) void deliveryErrno(nameFailure(answer.reason, names))
    else tellUnsent(answer.reason, ids)
    return false
  }

  function doSubmit() {
    const wanted = groups.flatMap(({ ids, chosen }) =>
      chosen
        ? ids.map((id, at) => ({
            ...batchRequest(id, chosen.provider, chosen.orders![at]!),
            id,
            seen: { ...orders.find((order) => order.id === id), id, chosen: [chosen.provider.name] },
          }))
        : [],
    )
    if (!wanted.length) return $toast('请选择配送')
    const isHere = onThisView()
    const send = async () => {
      if (wanted.some(({ id }) => isChanging(id))) return $toast('正在提交...')
      const agreed = await agreeToCall(...wanted.map(({ seen }) => seen))
      const requests = wanted.filter(({ id }) => agreed.includes(id))
      const sending = Promise.allSettled(requests.map(({ url, fields }) => $api.call<Refusal>(url, fields)))
      for (const { id } of requests) void holdOrder(id, () => sending)
      const answers = await sending
      // If several orders are refused for the same reason, the reason is shown once.
      const outcomes = new Map<string, { answer: Answer; ids: string[] }>()
      for (const [at, answer] of answers.entries()) {
        const key = JSON.stringify(answer)
        const { ids } = outcomes.get(key) ?? { ids: [] }
        outcomes.set(key, { answer, ids: [...ids, requests[at]!.id] })
      }
      const sent = [...outcomes.values()]
        .filter(({ answer, ids }) => isSent(answer, ids, isHere()))
        .flatMap(({ ids }) => ids)
      if (sent.length) orderChanged(sent)
      const isSure = answers.every(({ status }) => status === 'fulfilled')
      if (!isSure || sent.length < requests.length) return
      const left = groups.flatMap(({ ids }) => ids).length - wanted.length
      $toast(left ? `已发${sent.length}单，${left}单未选择配送` : '配送下单成功')
    }
    return submit(() => {
      pricing.abort()
      return underMask(send).finally(() => isOpen && askPrices())
    })
  }

  return { groups, isSending, toggleItemCheck, doSubmit }
}
