import { above0 } from '@/components/order/card/orderFacts'
import type { DispatchEntry, DispatchGroup, DispatchSetting } from '@/types/delivery'
import type { DispatchStyle } from './style'

/** Ways to deliver without a courier company. */
const ownWays = ['rider', 'picker', 'other', 'dispatch', 'oneself']

/** The merchant's own riders, if they take orders themselves (骑手抢单) and nobody assigns one. */
export const isGrabbing = ({ tag, dispatch_type }: DispatchEntry) => tag === 'rider' && above0(dispatch_type)

/** Whether the entry can't be ticked together with others. */
const isExclusive = (entry: DispatchEntry) => ownWays.includes(entry.tag) && !isGrabbing(entry)

const excludes = (a: DispatchEntry, b: DispatchEntry) =>
  a !== b && (isExclusive(a) || isExclusive(b) || (a.tag === 'vmzb' && b.tag === 'vmzb'))

export const isMulti = ({ multi_delivery }: DispatchSetting) => above0(multi_delivery)

const allOf = (groups: DispatchGroup[]) => groups.flatMap(({ items }) => items)

/** Whether the entry has a price that must be requested. */
export const isQuoted = ({ type }: DispatchEntry) => [1, 4].includes(Number(type))

/** A tap on a courier company ticks or unticks it. */
export function toggle(
  groups: DispatchGroup[],
  tapped: DispatchEntry,
  setting: DispatchSetting,
  { kept }: DispatchStyle,
) {
  if (!isMulti(setting)) {
    for (const entry of allOf(groups)) entry.is_checked = entry === tapped
    return
  }
  const isKept = isExclusive(tapped) && kept.includes(tapped.tag)
  tapped.is_checked = !tapped.is_checked || isKept
  for (const entry of allOf(groups)) if (excludes(entry, tapped)) entry.is_checked = false
}

/** The entries of a group that "全选" ticks, because they can be called together. */
function together(groups: DispatchGroup[], group: DispatchGroup) {
  const errands = allOf(groups).find(({ tag }) => tag === 'vmzb')
  return group.items.filter(
    (entry) =>
      !entry.isFailed &&
      ![8100, 8181].includes(Number(entry.code)) &&
      !isExclusive(entry) &&
      (entry.tag !== 'vmzb' || entry === errands),
  )
}

export function isAllChecked(groups: DispatchGroup[], group: DispatchGroup) {
  const wanted = together(groups, group)
  return wanted.length > 0 && wanted.every(({ is_checked }) => is_checked)
}

export function toggleGroup(groups: DispatchGroup[], group: DispatchGroup) {
  const isChecked = !isAllChecked(groups, group)
  const wanted = together(groups, group)
  for (const entry of allOf(groups)) {
    if (wanted.includes(entry)) entry.is_checked = isChecked
    else if (group.items.includes(entry) || isExclusive(entry) || entry.tag === 'vmzb')
      entry.is_checked = false
  }
}

/** The groups to show. Recommended courier companies are hidden if none of them can take the order. */
export const remaining = (groups: DispatchGroup[]) =>
  groups.filter(({ value, items }) => value !== 'recommend' || items.some(({ isFailed }) => !isFailed))

const isSent = ({ status }: DispatchEntry) => status === 'delivery'
const isAsked = ({ asked }: DispatchEntry) => !!asked
const isReady = ({ asked, isFailed, code }: DispatchEntry) => !asked && !isFailed && !code
/** False for courier companies that were already called, and for those where the shop has no account yet. */
const isCallable = (entry: DispatchEntry) => [0, 1].includes(Number(entry.type ?? 0)) && !isSent(entry)
const isPriced = ({ asked, amount, code }: DispatchEntry) => !asked && !code && typeof amount === 'number'

/** What the merchant's settings choose. Undefined while a missing price could still change the choice. */
function usualChoice(
  groups: DispatchGroup[],
  { delivery_mode, def_checked }: DispatchSetting,
  { mode, ranksRiders }: DispatchStyle,
  isLate: boolean,
): DispatchEntry[] | undefined {
  const isSingle = (Number(delivery_mode) || 1) === 1
  const usual = Number(def_checked) || 1
  const isOpen = (entry: DispatchEntry) => isAsked(entry) && !isLate
  const pool = allOf(groups.filter(({ value }) => value !== 'hand')).filter(
    (entry) => Number(entry.type) === 1 && !isSent(entry),
  )
  const competes = (entry: DispatchEntry) =>
    isPriced(entry) && (entry.tag !== 'rider' || (ranksRiders && isGrabbing(entry)))

  if (isSingle && usual === 1) {
    const first = mode
      ? remaining(groups)[0]
          ?.items.filter(isCallable)
          .find((entry) => isOpen(entry) || isReady(entry))
      : pool.find((entry) => isOpen(entry) || competes(entry))
    if (first) return isOpen(first) ? undefined : [first]
    if (mode) return []
  }
  if (pool.some(isOpen)) return

  const priced = pool.filter(competes)
  // Own riders who don't take orders themselves are chosen only if nobody else has a price.
  const isLast = !priced.length && !pool.some(isAsked)
  const able = isLast ? pool.filter((entry) => isPriced(entry) && !isGrabbing(entry)) : priced
  if (isSingle && usual === 1) return able.slice(0, 1)
  const count = isSingle ? 1 : usual > 3 ? able.length : usual
  return [...able].sort((a, b) => Number(a.amount) - Number(b.amount)).slice(0, count)
}

const CHEAPEST = '最便宜'

/**
 * Ticks the merchant's usual choice in addition to existing ticks; where only one can be called, one tick
 * stays. Gives the ticked entries, or undefined while undecided. `isLate`: don't wait for missing prices. What such a
 * choice has ticked is passed as `former` when the choice is made anew: it then counts no more.
 */
export function preselect(
  groups: DispatchGroup[],
  setting: DispatchSetting,
  style: DispatchStyle,
  isLate = false,
  former: DispatchEntry[] = [],
): DispatchEntry[] | undefined {
  const ticked = allOf(groups).filter(({ is_checked }) => is_checked)
  const usual = usualChoice(groups, setting, style, isLate)
  // A ticked entry without a price may still fail. Without a usual choice, wait for all missing prices.
  if (!usual || (usual.length ? ticked : allOf(groups)).some(isAsked)) return
  for (const entry of former) if (entry[style.badge] === CHEAPEST) entry[style.badge] = ''
  const isByPrice = (Number(setting.delivery_mode) || 1) > 1 || (Number(setting.def_checked) || 1) > 1
  const [cheapest] = usual
  if (cheapest && isByPrice) cheapest[style.badge] ||= CHEAPEST

  const chosen = ticked.filter((entry) => !former.includes(entry))
  for (const entry of usual) {
    if (!chosen.includes(entry) && !chosen.some((other) => excludes(entry, other))) chosen.push(entry)
  }
  if (!isMulti(setting)) chosen.splice(1)
  for (const entry of allOf(groups)) entry.is_checked = chosen.includes(entry)
  return chosen
}
