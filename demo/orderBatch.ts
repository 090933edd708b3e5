import { orderOf } from './orderList'
import * as life from './orders'
import { Refusal, refuse } from './reply'
import type { Call } from './service'

/** Runs `take` for every order of a batch. Only if all are refused, the reply is the first refusal. */
export function each(call: Call, take: (order: life.DemoOrder) => void) {
  const refusals: Refusal[] = []
  const ids = (call.fields.ids ?? '').split(',').filter(Boolean)
  if (!ids.length) throw refuse('请选择订单')
  for (const id of ids) {
    try {
      take(orderOf(call, id))
    } catch (error) {
      if (!(error instanceof Refusal)) throw error
      refusals.push(error)
    }
  }
  if (refusals.length === ids.length) throw refusals[0]
}
