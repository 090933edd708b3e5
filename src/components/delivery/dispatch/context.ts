import { $api } from '@/api'
import { orderRoot } from '@/api/orderRoot'
import type { DispatchContext } from '@/types/delivery'
import { withLists } from '@/utils/data'
import { wait } from '@/utils/timing'
import { createOffer } from './offers'
import type { DispatchStyle } from './style'

/** What the service knows about an order that is to be dispatched; nothing when it has nothing to say. */
export async function getContext(orderId: string, delivery_display_mode: 0 | 1) {
  const { baseUrl, orderId: order_id } = orderRoot(orderId)
  const fields = { order_id, delivery_display_mode }
  const { data } = await $api.call<DispatchContext>(`${baseUrl}/delivery/getSendInfo/`, fields)
  return withLists(data, 'logistic', 'wait_take_logistic', 'wait_pickup_logistic')
}

interface Early {
  orderId: string
  style: DispatchStyle
  asked: ReturnType<typeof getContext>
  answer?: DispatchContext
  /** Opens with the answer. */
  offer: ReturnType<typeof createOffer>
  /** Where it was opened, nobody was known to have been called. */
  isFirst: boolean
  opened?: Promise<void>
}
let early: Partial<Early> | undefined

/** Longer than this a tap may not seem to do nothing, in milliseconds. */
const SOON = 100

/** Asks with the tap. If the answer comes soon, the view opens with it, and prices are asked before it is drawn. */
export async function prepareContext(orderId: string, style: DispatchStyle, isFirst: boolean) {
  const offer = createOffer(orderId, style)
  const prepared: Early = { orderId, style, asked: getContext(orderId, style.mode), offer, isFirst }
  early = prepared
  const opening = prepared.asked.then((answer) => {
    if (!answer || early !== prepared) return
    prepared.opened = offer.open(answer)
    prepared.opened?.catch(() => {})
    prepared.answer = answer
  })
  // For a view that opens later the answer is too old, but not what its opener knew.
  setTimeout(() => early === prepared && (early = { orderId, style, isFirst }), 2000)
  await Promise.race([opening.catch(() => {}), wait(SOON)])
}

/** What was asked for this view, if it was. */
export function takePrepared(orderId: string, style: DispatchStyle): Partial<Early> {
  const prepared = early?.orderId === orderId && early.style === style ? early : {}
  early = undefined
  return prepared
}
