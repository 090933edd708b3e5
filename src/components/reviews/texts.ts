import { $api } from '@/api'
import { useImStore } from '@/store/modules/im'
import type { ReviewFilterConf } from '@/types/reviews'
import { listOf } from '@/utils/data'

/** Filters, suggestions and reasons: what the review pages offer is the service's. */
export const getFilterConf = async () =>
  (await $api.call<ReviewFilterConf>('/reviews/filterConf/', {}, 'get')).data || {}

/** A text for each prompt, or for each review to answer; empty ones are left out. */
export async function generateTexts(prompts: string[]) {
  const { data } = await useImStore().getBulkAiReplyData({ content: encodeURI(JSON.stringify(prompts)) })
  return listOf(data).flatMap(({ content }) => content || [])
}
