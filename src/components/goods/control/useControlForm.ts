import { computed, reactive } from 'vue'
import { $api } from '@/api'
import { formFields } from '@/api/formFields'
import { usePageInput } from '@/composables/pageInput'
import { storedRecord } from '@/composables/storedRecord'
import { holdBackWhile, useBack, useBackTo } from '@/composables/useBack'
import { useLoad } from '@/composables/useLoad'
import { useSubmit } from '@/composables/useSubmit'
import { API_GOODS } from '@/config/settings'
import type { Failure } from '@/types/reply'
import { hasFields, partsOf } from '@/utils/data'
import { scopeCells, type ScopeStep } from './scope'

interface Control<T> {
  /** Paths on the goods server: `info` loads the record, `save` stores it. */
  info: string
  save: string
  /** Route name of the page that lists the records, and the Chinese name for such a record. */
  list: string
  title: string
  /** The values of a new record. Its arrays hold ids. */
  made: T
  steps: ScopeStep<T>[]
  /** Other fields that depend on each other. */
  together?: (keyof T)[]
  /** Adapts a loaded record to the form. */
  read?: (record: T) => T
}

/** The form in which a chain's head office makes or changes a price rule or a lock on goods. */
export function useControlForm<T extends object>({
  info,
  save: savePath,
  list,
  title,
  made,
  steps,
  together = [],
  read = (given) => given,
}: Control<T>) {
  const { id } = usePageInput<{ id: string | number }>().value

  const form = reactive({ ...made }) as T
  const stored = storedRecord(
    () => form,
    async () => {
      if (!id) return {}
      const { data } = await $api.call<T>(API_GOODS + info, { id })
      if (!hasFields(data)) throw { message: '记录不存在' } satisfies Failure
      // Fields that the form doesn't show are kept, and sent back unchanged.
      const known = Object.entries({ ...made, ...data, id }).map(([name, value]) => [
        name,
        Array.isArray(made[name as keyof T]) ? partsOf(value) : (value ?? ''),
      ])
      return read(Object.fromEntries(known) as T)
    },
    [steps.map(({ field }) => field), together],
  )
  const record = useLoad(async () => {
    await stored.load()
    return form
  })
  const cells = computed(() => (record.data ? scopeCells(record.data, steps) : []))

  const cancel = useBack()
  const showList = useBackTo(list)
  const { isSending, submit } = useSubmit()
  holdBackWhile(isSending)
  const ready = () => formFields(form)
  const save = () =>
    submit(async () => {
      const send = (fields: ReturnType<typeof ready>) => $api.call(API_GOODS + savePath, fields)
      await stored.save(ready, send, !id && `${title}列表`)
      showList()
    })

  return { title, record, cells, isSending, cancel, save }
}
