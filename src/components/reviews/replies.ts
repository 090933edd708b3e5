import type { Review } from '@/types/reviews'
import { service } from '@/utils/service'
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

/** What the reply page has answered last shows so, whenever its platform lets others see it. */
export function withReply(review: Review): Review {
  const { is_reply, reply_content, reply_time, ...last } = service.getReviewReplyCard()
  if (is_reply !== '1' || review.is_reply !== '2' || !isSame(review, last)) return review
  return { ...review, is_reply, reply_content, reply_time }
}

/** Sends a public reply. */
export async function publish<T>(reviews: Review[], send: () => Promise<T>) {
  const keys = reviews.map(keyOf)
  for (const key of keys) underWay.add(key)
  try {
    return await send()
  } finally {
    for (const key of keys) underWay.delete(key)
  }
}
