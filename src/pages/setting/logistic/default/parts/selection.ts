import { LOGISTIC_TAG_ONESELF, LOGISTIC_TAG_RIDER } from '@/lib/const/logistic'
import type { LogisticFlag, LogisticShop, ShopLogistic } from '@/types/logistic'

/** The merchant's own people: for most purposes an order goes either to them or to couriers. */
const isOwn = ({ tag }: ShopLogistic) => tag === LOGISTIC_TAG_ONESELF || tag === LOGISTIC_TAG_RIDER
/** These only receive something, so that any may be chosen. */
const isFree = (flag: LogisticFlag) => flag === 'is_sync_weight'

export const isSelected = (entry: ShopLogistic, flag: LogisticFlag) => Number(entry[flag]) === 1

/** What has to be confirmed before a tap counts. */
export function questionOf({ logistic }: LogisticShop, tapped: ShopLogistic, flag: LogisticFlag) {
  if (isFree(flag)) return ''
  if (isOwn(tapped)) return '选择“自配送”将取消已选择其他三方配送，确认选择吗？'
  const isOwnChosen = logistic.some((entry) => isOwn(entry) && Number(entry[flag]) > 0)
  return isOwnChosen ? '选择“三方配送”将取消自配送，确认选择吗？' : ''
}

/** Selects an entry, or no longer, and takes back in its shop what doesn't go with it. */
export function select({ logistic }: LogisticShop, tapped: ShopLogistic, flag: LogisticFlag) {
  tapped[flag] = Number(tapped[flag] ?? 1) > 0 ? 0 : 1
  if (isFree(flag)) return
  for (const entry of logistic) {
    if (entry.tag !== tapped.tag && (isOwn(tapped) || isOwn(entry))) entry[flag] = 0
  }
}

const everyEntry = (shops: LogisticShop[]) => shops.flatMap(({ logistic }) => logistic)

export function selectAll(shops: LogisticShop[], flag: LogisticFlag) {
  for (const entry of everyEntry(shops)) {
    const fits = isFree(flag) ? Number(entry[flag] ?? -1) >= 0 : !isOwn(entry)
    entry[flag] = fits ? 1 : 0
  }
}

export function selectNone(shops: LogisticShop[], flag: LogisticFlag) {
  for (const entry of everyEntry(shops)) entry[flag] = 0
}

export const selectedIds = (shops: LogisticShop[], flag: LogisticFlag) =>
  everyEntry(shops)
    .filter((entry) => isSelected(entry, flag))
    .map(({ id }) => id)

/** What is chosen now in the shops where that differs from the ids `before`. */
export function changedSince(before: ShopLogistic['id'][], shops: LogisticShop[], flag: LogisticFlag) {
  const known = new Set(before)
  const changed = shops.filter(({ logistic }) =>
    logistic.some((entry) => isSelected(entry, flag) !== known.has(entry.id)),
  )
  return new Map(everyEntry(changed).map((entry) => [entry.id, isSelected(entry, flag)]))
}
