import { $api } from '@/api'
import type { Failure } from '@/types/reply'
import type { ReplyTemplate, ReviewTag } from '@/types/reviews'
import { hasFields, listOf } from '@/utils/data'

/** The records that a merchant keeps for reviews: reply templates and tags. */
export interface Records {
  template: ReplyTemplate
  tag: ReviewTag
}

export const recordNames: Record<keyof Records, string> = { template: '模版', tag: '标签' }

const FULL_PAGE = 10

/** Loads one page (`p`) of the list of templates or tags; type 0 means all types. */
export async function getRecords<Kind extends keyof Records>(kind: Kind, type: number, p: number) {
  const { data } = await $api.call<{ data?: Records[Kind][] }>(`/reviews/${kind}/`, { type, p }, 'get')
  const rows = listOf(data?.data)
  return { rows, isLast: rows.length < FULL_PAGE }
}

/** Loads a record for its form. Fails if none comes: saving the empty form would overwrite the record. */
export async function getRecord<Detail extends object>(kind: keyof Records, id: string) {
  const { data } = await $api.call<Detail>(`/reviews/${kind}Detail/`, { id }, 'get')
  if (!data || !hasFields(data)) throw { message: `${recordNames[kind]}不存在` } satisfies Failure
  return data
}
