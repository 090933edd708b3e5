import { $api } from '@/api'
import { orderRoot } from '@/api/orderRoot'
import type { DispatchContext } from '@/types/delivery'
import { wait } from '@/utils/timing'

type Mode = 0 | 1

/** What the service knows about an order that is to be dispatched; nothing when it has nothing to say. */
export async function getContext(orderId: string, delivery_display_mode: Mode) {
  const { baseUrl, orderId: order_id } = orderRoot(orderId)
  const fields = { order_id, delivery_display_mode }
  return (await $api.call<DispatchContext>(`${baseUrl}/delivery/getSendInfo/`, fields)).data
}

/** Who was called for an order that is still to be brought, and whether they take it. Only the popup's context has all. */
export function calledFor({
  logistic = [],
  wait_pickup_logistic: coming = [],
  wait_take_logistic: asked = [],
}: DispatchContext) {
  const entries = logistic.flatMap((each) => ('items' in each ? each.items : each))
  return [
    ...entries.filter(({ status = '' }) => ['delivery', 'pickup'].includes(status)),
    ...coming.map(({ name }) => ({ name, status: 'pickup' })),
    ...asked.map(({ name }) => ({ name, status: 'delivery' })),
  ]
}

interface Early {
  orderId: string
  mode: Mode
  asked: ReturnType<typeof getContext>
  answer?: DispatchContext
}
let early: Early | undefined

/** Longer than this a tap may not seem to do nothing, in milliseconds. */
const SOON = 100

/** Asks with the tap. The view opens with the answer, if that comes soon: prices are then asked before it is drawn. */
export async function prepareContext(orderId: string, mode: Mode) {
  const prepared: Early = { orderId, mode, asked: getContext(orderId, mode) }
  early = prepared
  prepared.asked.then(
    (answer) => (prepared.answer = answer),
    () => {},
  )
  // For a view that opens later the answer is too old.
  setTimeout(() => early === prepared && (early = undefined), 2000)
  await Promise.race([prepared.asked.catch(() => {}), wait(SOON)])
}

/** What was asked for this view, if it was. */
export function takePrepared(orderId: string, mode: Mode): Partial<Early> {
  const prepared = early?.orderId === orderId && early.mode === mode ? early : {}
  early = undefined
  return prepared
}
