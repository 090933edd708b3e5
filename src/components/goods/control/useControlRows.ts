import { $api } from '@/api'
import type { Fields } from '@/api/HttpRequest'
import { useFresh } from '@/composables/useFresh'
import { usePagedList, type Page } from '@/composables/usePagedList'
import { API_GOODS } from '@/config/settings'
import { listOf } from '@/utils/data'
import { $confirmNew } from '@/utils/dialog'

interface Source<Row> {
  path: string
  /** A shorter page is the last one. */
  size: number
  /** What is asked for besides the page. */
  fields: () => Fields
  join?: (known: Row[], added: Row[]) => Row[]
}

/** What the head office has set up, page by page. */
export function useControlRows<Row extends { id: string | number }>({
  path,
  size,
  fields,
  join,
}: Source<Row>) {
  const list = usePagedList<Page<Row>>(
    async (page) => {
      const { data } = await $api.call<{ data?: Row[] }>(API_GOODS + path, { ...fields(), page })
      const rows = listOf(data?.data)
      return { rows, isLast: rows.length < size }
    },
    { isFree: true, join },
  )
  void list.reload()
  useFresh(list.renew)

  /** Asks first. */
  async function remove({ id }: Row, question: string, deletePath: string) {
    await $confirmNew({ title: question, titleAlign: 'center' })
    await $api.call(API_GOODS + deletePath, { id })
    list.setRows(list.rows.value.filter((row) => row.id !== id))
    // One has moved up from each page that follows: the next one would leave it out.
    if (!list.isEnded.value) void list.renew()
  }

  return { ...list, remove }
}
