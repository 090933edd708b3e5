import { computed, ref } from 'vue'
import { $api } from '@/api'
import { useBindingEnd } from '@/components/channel/binding/useBindingEnd'
import { useTicked } from '@/components/reviews/setting/useTicked'
import { useLoad } from '@/composables/useLoad'
import { useSubmit } from '@/composables/useSubmit'
import type { AutoReplyGroup } from '@/types/reviews'
import { listOf } from '@/utils/data'
import { $toast, needTicked } from '@/utils/toast'

/** The shops, grouped by sales platform. One group is on show, and its shops can be ticked. */
export function useAutoReply() {
  const groups = useLoad(async () => {
    const { data } = await $api.call<Record<string, AutoReplyGroup>>('/reviews/setting/')
    return listOf(Object.values(data ?? {}))
  })
  useBindingEnd(groups.load)

  const index = ref(0)
  const shops = computed(() => listOf(groups.data?.[index.value]?.list))
  const { ids, ticked, ...ticks } = useTicked(() => shops.value)

  const { isSending, submit } = useSubmit()
  const turn = (status: 0 | 1) =>
    submit(async () => {
      const name = status ? '开通' : '关闭'
      needTicked(ticked.value, `请选择要${name}的店铺`)
      const former = [...ids]
      const fields = { status, ids: ticked.value.map(({ id }) => id) }
      await $api.call('/reviews/autoReplySwitch/', fields)
      // Shops that were ticked while the request ran stay ticked for the next one.
      for (const id of former) ids.delete(id)
      $toast(`${name}成功`)
      await groups.load()
    })

  return { groups, index, shops, ticked, ...ticks, isSending, turn }
}
