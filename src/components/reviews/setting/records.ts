import { $api } from '@/api'
import type { Failure } from '@/types/reply'
import type { ReplyTemplate, ReviewTag } from '@/types/reviews'
import { hasFields, listOf } from '@/utils/data'

/** What a merchant keeps for its reviews. */
export interface Records {
  template: ReplyTemplate
  tag: ReviewTag
}

export const recordNames: Record<keyof Records, string> = { template: '模版', tag: '标签' }

const FULL_PAGE = 10

/** One page of a kind; the type 0 stands for all. */
export async function getRecords<Kind extends keyof Records>(kind: Kind, type: number, p: number) {
  const { data } = await $api.call<{ data?: Records[Kind][] }>(`/reviews/${kind}/`, { type, p }, 'get')
  const rows = listOf(data?.data)
  return { rows, isLast: rows.length < FULL_PAGE }
}

/** What a form begins with. Begun empty instead, it would be saved over the record. */
export async function getRecord<Detail extends object>(kind: keyof Records, id: string) {
  const { data } = await $api.call<Detail>(`/reviews/${kind}Detail/`, { id }, 'get')
  if (!data || !hasFields(data)) throw { message: `${recordNames[kind]}不存在` } satisfies Failure
  return data
}
