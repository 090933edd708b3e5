import { $api } from '@/api'
import { orderRoot } from '@/api/orderRoot'
import type { DispatchContext } from '@/types/delivery'
import { withLists } from '@/utils/data'
import { wait } from '@/utils/timing'
import { createOffer } from './offers'
import type { DispatchStyle } from './style'

/** Loads what a dispatch needs to know about the order. Undefined if the service sends no data. */
export async function getContext(
  orderId: string,
  delivery_display_mode: 0 | 1,
  controller?: AbortController,
) {
  const { baseUrl, orderId: order_id } = orderRoot(orderId)
  const fields = { order_id, delivery_display_mode }
  const path = `${baseUrl}/delivery/getSendInfo/`
  const { data } = await $api.call<DispatchContext>(path, fields, 'post', controller)
  return withLists(data, 'logistic', 'wait_take_logistic', 'wait_pickup_logistic')
}

interface Early {
  orderId: string
  style: DispatchStyle
  asked: ReturnType<typeof getContext>
  answer?: DispatchContext
  /** The courier companies for the order. Their prices are requested as soon as the answer comes. */
  offer: ReturnType<typeof createOffer>
  opened?: Promise<void>
}
let early: Early | undefined

/** No view has taken it over: its price requests would run on, for nobody. */
function dropPrepared() {
  early?.offer.close()
  early = undefined
}

/** Milliseconds that the view waits for the answer. Any longer, and the tap would seem to do nothing. */
const SOON = 100

/**
 * Called with the tap, before the view opens. If the answer comes within `SOON`, the view opens with it, and
 * prices are requested before the view is drawn.
 */
export async function prepareContext(orderId: string, style: DispatchStyle) {
  dropPrepared()
  const offer = createOffer(orderId, style)
  const prepared: Early = { orderId, style, asked: getContext(orderId, style.mode), offer }
  early = prepared
  const opening = prepared.asked.then((answer) => {
    if (!answer || early !== prepared) return
    prepared.opened = offer.open(answer)
    prepared.opened?.catch(() => {})
    prepared.answer = answer
  })
  // A view that opens later needs a fresh answer.
  setTimeout(() => early === prepared && dropPrepared(), 2000)
  await Promise.race([opening.catch(() => {}), wait(SOON)])
}

/** Hands over what `prepareContext` has requested for this order and view; empty if that wasn't called. */
export function takePrepared(orderId: string, style: DispatchStyle): Partial<Early> {
  const prepared = early
  if (prepared?.orderId !== orderId || prepared.style !== style) {
    dropPrepared()
    return {}
  }
  early = undefined
  return prepared
}
