/*
 * Loads the rule of one rider level, lets a page edit it and saves it as whole numbers. `useLoad`
 * runs the load of `stored`, whose record is kept in `form`, while `rule.data` serves as the
 * loaded state to compare with. `save` checks the fields through `ready`, stops if nothing
 * differs, and otherwise sends them, says so and goes back. Going back is held while a submit is
 * running.
 */
import { ref } from 'vue'
import { $api } from '@/api'
import { lostChanges } from '@/composables/lostChanges'
import { usePageInput } from '@/composables/pageInput'
import { storedRecord } from '@/composables/storedRecord'
import { holdBackWhile, useBack } from '@/composables/useBack'
import { useLoad } from '@/composables/useLoad'
import { useSubmit } from '@/composables/useSubmit'
import type { Failure } from '@/types/reply'
import type { RiderLevelRule } from '@/types/rider'
import { hasFields } from '@/utils/data'
import { $toast } from '@/utils/toast'

/**
 * Each `field` is a key of the record, and `ready` goes through these rows: a row added here
 * becomes a required whole number, named by its title in the message.
 */
export const groups = [
  {
    title: '考核标准',
    rows: [
      { field: 'number', title: '完成单量', tips: '7天内完成订单量', unit: '单' },
      { field: 'percent', title: '准时到达率', tips: '7天内接单到达率', unit: '%' },
    ],
  },
  {
    title: '接单量',
    rows: [{ field: 'total', title: '总持单', tips: '配送员可最多同时接多少单', unit: '单' }],
  },
]

/** The form of a level: what its riders must achieve, and how many orders they may take at once. */
export function useLevelForm() {
  const { level_name = '', level_id = '' } = usePageInput<Record<'level_name' | 'level_id', string>>().value
  const { isSending, submit } = useSubmit()
  const back = useBack()
  holdBackWhile(isSending)

  const form = ref<Record<string, string | number>>({})
  const lost = lostChanges()
  const stored = storedRecord(
    () => form.value,
    async () => {
      const { data } = await $api.call<RiderLevelRule>('/rider/levelDetail/', { level: level_id })
      if (!hasFields(data)) throw { message: '等级不存在' } satisfies Failure
      return data!
    },
  )
  const rule = useLoad(stored.load)

  // Works on a copy, so what the user typed stays in the form. Text after the leading digits is
  // dropped: '95.5' becomes 95. The first row without a number ends the check, and fields outside
  // `groups`, such as `level`, pass unchanged.
  function ready() {
    const fields = { ...form.value }
    for (const { field, title } of groups.flatMap(({ rows }) => rows)) {
      const number = Number.parseInt(String(fields[field]))
      if (Number.isNaN(number)) throw { message: `请填写${title}` } satisfies Failure
      fields[field] = number
    }
    return fields
  }

  const save = () =>
    submit(async () => {
      const fields = ready()
      // A field whose last save got no answer counts as changed even if it equals the loaded
      // value, because the service may have stored the other one.
      const changed = Object.keys(fields).filter((key) => fields[key] !== rule.data?.[key] || lost.has(key))
      if (!changed.length) return $toast('设置没有发现新的修改')
      const send = (latest: typeof fields) =>
        lost.save(changed, () => $api.call('/rider/levelSubmit/', latest))
      // `ready` is handed over as a function, and `send` takes the fields from `stored.save`, not
      // the ones checked above.
      await stored.save(ready, send)
      $toast('保存成功')
      back()
    })

  return { title: `${level_name}等级设置`, rule, form, isSending, save }
}
