import type { DispatchContext, DispatchEntry } from '@/types/delivery'
import { writeJson } from '@/utils/data'
import { readJson } from '@/utils/json'
import { calledFor, type SeenOrder } from './lastLook'

/*
 * Which called couriers a dispatch takes for known: before it calls another one, it asks about all others. This is a
 * text, so that it outlasts a reload in the page's history entry. Without it, no courier counts as known.
 */

/** The order was shown with a called courier. As a card names only one, those count whom the dispatch lists first. */
const SHOWN = 'shown'

/** What a dispatch knows that is opened from this order's card or page. */
export const knownFrom = (order: Omit<SeenOrder, 'id'>) => (calledFor(order).length ? SHOWN : undefined)

/**
 * The same, once the dispatch has listed the order's couriers. Later lists add none, but who was called off is no
 * longer known: a colleague may call the same courier company again.
 */
export function knownSince(known: string | undefined, listed: DispatchContext) {
  if (!known) return
  const called = calledFor(listed)
  const isStillCalled = ({ name }: DispatchEntry) => called.some((each) => !each.name || each.name === name)
  return writeJson(known === SHOWN ? called : readKnown(known).filter(isStillCalled))
}

export const readKnown = (known = '[]') => readJson<DispatchEntry[]>(known)
