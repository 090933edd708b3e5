import { $api } from '@/api'
import type { Fields } from '@/api/HttpRequest'
import { useFresh } from '@/composables/useFresh'
import { usePagedList, type Page } from '@/composables/usePagedList'
import { API_GOODS } from '@/config/settings'
import { listOf } from '@/utils/data'
import { $confirmNew } from '@/utils/dialog'

interface Source<Row> {
  path: string
  /** Rows per page: a page with fewer rows is the last one. */
  size: number
  /** Request fields besides the page number. */
  fields: () => Fields
  join?: (known: Row[], added: Row[]) => Row[]
}

/** The price rules, locks on goods or review-free accounts of a chain's head office, page by page. */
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

  /** Deletes a row after asking the user. */
  async function remove({ id }: Row, question: string, deletePath: string) {
    await $confirmNew({ title: question, titleAlign: 'center' })
    await $api.call(API_GOODS + deletePath, { id })
    list.setRows(list.rows.value.filter((row) => row.id !== id))
    // On the service all later rows have moved up by one, so the next page would skip a row: reload the list.
    if (!list.isEnded.value) void list.renew()
  }

  return { ...list, remove }
}
