import { changeListed } from '@/composables/listChanges'
import type { Review } from '@/types/reviews'
import { eventBus } from '@/utils/eventBus'
import { $toast } from '@/utils/toast'

/** Reviews to which a reply is on its way. */
const underWay = new Set<string>()
/** Two back ends give out the same ids. */
const keyOf = ({ channel_tag, id }: Partial<Review>) => `${channel_tag} ${id}`
export const isSame = (one: Partial<Review>, other: Partial<Review>) => keyOf(one) === keyOf(other)

/** Who hasn't waited for the answer finds the reviews as they were, and would reply once more. */
export function canReply(reviews: Review[]) {
  const isFree = !reviews.some((review) => underWay.has(keyOf(review)))
  if (!isFree) $toast('回复正在提交，请稍候')
  return isFree
}

/** Sends a public reply. After a refusal lists are read again: another phone may have been faster. */
export async function publish<T>(reviews: Review[], send: () => Promise<T>) {
  const keys = reviews.map(keyOf)
  for (const key of keys) underWay.add(key)
  try {
    return await changeListed(send, () => eventBus.$emit('reviewAnswered'))
  } finally {
    for (const key of keys) underWay.delete(key)
  }
}
