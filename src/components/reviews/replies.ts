import type { Ref } from 'vue'
import { onMerchantEnd } from '@/store/merchant'
import type { Review } from '@/types/reviews'
import { service } from '@/utils/service'
import { $toast } from '@/utils/toast'

/** Reviews whose reply or appeal is being sent. */
const underWay = new Set<string>()
/** Includes the platform, because reviews of the two back ends can have the same id. */
export const keyOf = ({ channel_tag, id }: Partial<Review>) => `${channel_tag} ${id}`
export const isSame = (one: Partial<Review>, other: Partial<Review>) => keyOf(one) === keyOf(other)

/**
 * Whether nothing about these reviews is being sent. A user who left before the answer came could else reply or appeal
 * twice.
 */
export function canSend(reviews: Review[]) {
  const isFree = !reviews.some((review) => underWay.has(keyOf(review)))
  if (!isFree) $toast('正在提交，请稍候')
  return isFree
}

/**
 * Keeps what was written about reviews, from the moment it is sent until it is known to have arrived: if no answer
 * comes, the form has it again when it is next opened.
 */
export function unheard<Form>() {
  const forms = new Map<string, Form>()
  onMerchantEnd(() => forms.clear())
  return {
    of: (review: Partial<Review>) => forms.get(keyOf(review)),
    keep: (review: Review, form: Form) => void forms.set(keyOf(review), form),
    forget: (review: Review) => void forms.delete(keyOf(review)),
  }
}
export const unheardReplies = unheard<Ref<string>>()

/** Adds the reply sent last, if it belongs to this review: the service may list it much later, once it is published. */
export function withReply(review: Review): Review {
  const { is_reply, reply_content, reply_time, ...last } = service.getReviewReplyCard()
  if (is_reply !== '1' || review.is_reply !== '2' || !isSame(review, last)) return review
  return { ...review, is_reply, reply_content, reply_time }
}

/** Sends a reply or an appeal. Until that has ended, `canSend` refuses to send more about the same reviews. */
export async function sendOnce<T>(reviews: Review[], send: () => Promise<T>) {
  const keys = reviews.map(keyOf)
  for (const key of keys) underWay.add(key)
  try {
    const answer = await send()
    reviews.forEach(unheardReplies.forget)
    return answer
  } finally {
    for (const key of keys) underWay.delete(key)
  }
}
