import { computed, reactive } from 'vue'
import { useRouter } from 'vue-router'
import { $api } from '@/api'
import type { Fields } from '@/api/HttpRequest'
import { usePageInput } from '@/composables/pageInput'
import { useBack } from '@/composables/useBack'
import { useLoad } from '@/composables/useLoad'
import { useSubmit } from '@/composables/useSubmit'
import { API_GOODS } from '@/config/settings'
import { hasFields } from '@/utils/data'
import { idsIn, scopeCells, type ScopeStep } from './scope'

interface Control<T> {
  /** Paths that give the record and take it. */
  info: string
  save: string
  /** The page that lists the records. */
  list: string
  /** A new record. */
  made: T
  /** Its fields that hold ids. */
  idFields: (keyof T & string)[]
  steps: ScopeStep<T>[]
  /** What the form changes in a record that it was given. */
  read?: (record: T) => Partial<T>
}

/** The form in which the head office makes or changes one of its rules or locks. */
export function useControlForm<T extends object>({
  info,
  save: savePath,
  list,
  made,
  idFields,
  steps,
  read,
}: Control<T>) {
  const router = useRouter()
  const { id } = usePageInput<{ id: string | number }>().value

  const record = useLoad(async () => {
    if (!id) return reactive({ ...made }) as T
    const { data } = await $api.call<T>(API_GOODS + info, { id })
    if (!hasFields(data)) throw { message: '记录不存在' }
    // Fields that the form doesn't show go back as they are, but for those without a value.
    const given = Object.entries(data!).map(([name, value]) => [name, value ?? ''])
    const ids = idFields.map((field) => [field, idsIn(data![field])])
    const whole = Object.fromEntries([...given, ...ids]) as T
    return reactive({ ...whole, ...read?.(whole) }) as T
  })
  const cells = computed(() => (record.data ? scopeCells(record.data, steps) : []))

  const cancel = useBack()
  /** The list that it was opened from is built anew; a second one in its place would stand in the way back. */
  function showList() {
    const { path } = router.resolve({ name: list })
    if (window.history.state?.back === path) cancel()
    else void router.replace({ name: list })
  }

  const { isSending, submit } = useSubmit()
  const save = () =>
    submit(async () => {
      await $api.call(API_GOODS + savePath, { ...record.data } as Fields)
      showList()
    })

  return { record, cells, isSending, cancel, save }
}
