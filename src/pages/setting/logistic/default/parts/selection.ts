import { LOGISTIC_TAG_ONESELF, LOGISTIC_TAG_RIDER } from '@/lib/const/logistic'
import type { LogisticFlag, LogisticShop, ShopLogistic } from '@/types/logistic'

/** Delivery by the merchant's own people. In most rules it can't be combined with courier companies. */
const isOwn = ({ tag }: ShopLogistic) => tag === LOGISTIC_TAG_ONESELF || tag === LOGISTIC_TAG_RIDER
/** Under this rule courier companies are only told an order's weight, so all of them can be combined. */
const isFree = (flag: LogisticFlag) => flag === 'is_sync_weight'

export const isSelected = (entry: ShopLogistic, flag: LogisticFlag) => Number(entry[flag]) === 1

/** The question that must be confirmed before a tap counts; empty if there is none. */
export function questionOf({ logistic }: LogisticShop, tapped: ShopLogistic, flag: LogisticFlag) {
  if (isFree(flag)) return ''
  if (isOwn(tapped)) return '选择“自配送”将取消已选择其他三方配送，确认选择吗？'
  const isOwnChosen = logistic.some((entry) => isOwn(entry) && Number(entry[flag]) > 0)
  return isOwnChosen ? '选择“三方配送”将取消自配送，确认选择吗？' : ''
}

/** Selects an entry or deselects it, and deselects the shop's entries that can't be combined with it. */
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

/**
 * Whether each courier company is selected, only for the shops where the user has changed something. `before` has the
 * ids that were selected at first; `isLost` tells which were sent in a save without an answer. The other shops keep what
 * another phone may have chosen meanwhile.
 */
export function changedSince(
  before: ShopLogistic['id'][],
  shops: LogisticShop[],
  flag: LogisticFlag,
  isLost: (id: ShopLogistic['id']) => boolean,
) {
  const known = new Set(before)
  const changed = shops.filter(({ logistic }) =>
    logistic.some((entry) => isSelected(entry, flag) !== known.has(entry.id) || isLost(entry.id)),
  )
  return new Map(everyEntry(changed).map((entry) => [entry.id, isSelected(entry, flag)]))
}
