import { ref, watch } from 'vue'
import { $api } from '@/api'
import { useFresh } from '@/composables/useFresh'
import { joinNew, usePagedList, type Page } from '@/composables/usePagedList'
import { useSubmit } from '@/composables/useSubmit'
import { $confirmNew } from '@/utils/dialog'
import { $toast } from '@/utils/toast'
import { getRecords, recordNames, type Records } from './records'
import { useTicked } from './useTicked'

/** The merchant's reply templates or review tags, of which several can be deleted at once. */
export function useRecords<Kind extends keyof Records>(kind: Kind) {
  const list = usePagedList<Page<Records[Kind]>>((page) => getRecords(kind, 0, page), {
    isFree: true,
    join: joinNew,
  })
  const { rows } = list
  void list.reload()
  useFresh(list.renew)

  const isDeleting = ref(false)
  watch(list.isEmpty, () => (isDeleting.value = false))

  const { ticked, ...ticks } = useTicked(() => rows.value)

  const { isSending, submit } = useSubmit()
  const remove = () =>
    submit(async () => {
      await $confirmNew({ title: `确定删除当前${recordNames[kind]}，删除后将不可恢复?` })
      const gone = ticked.value.map(({ id }) => id)
      await $api.call(`/reviews/${kind}Delete/`, { id: gone })
      $toast('删除成功')
      const left = rows.value.filter(({ id }) => !gone.includes(id))
      list.setRows(left)
      // In the service's list the remaining records have moved up. The next page would skip some, so all load again.
      if (!list.isEnded.value) void (left.length ? list.renew() : list.restart())
    })

  return { list, isDeleting, ticked, ...ticks, isSending, remove }
}
