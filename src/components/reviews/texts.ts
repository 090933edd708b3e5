import { $api } from '@/api'
import { useImStore } from '@/store/modules/im'
import type { ReviewFilterConf } from '@/types/reviews'
import { listOf } from '@/utils/data'

/** The filters, suggested texts and reasons of the review pages, which all come from the service. */
export const getFilterConf = async () =>
  (await $api.call<ReviewFilterConf>('/reviews/filterConf/', {}, 'get')).data || {}

/** Has the service write a text for each prompt, or for each review to answer. Empty texts are left out. */
export async function generateTexts(prompts: string[]) {
  const { data } = await useImStore().getBulkAiReplyData({ content: encodeURI(JSON.stringify(prompts)) })
  return listOf(data).flatMap(({ content }) => content || [])
}
