import { computed, ref, shallowReactive } from 'vue'
import { $api } from '@/api'
import { useBindingEnd } from '@/components/channel/binding/useBindingEnd'
import { useLoad } from '@/composables/useLoad'
import { useSubmit } from '@/composables/useSubmit'
import type { AutoReplyGroup, AutoReplyShop } from '@/types/reviews'
import { $toast } from '@/utils/toast'

/** The shops in their groups, one of which is on show, and those of it that the user has ticked. */
export function useAutoReply() {
  const groups = useLoad(async () => {
    const { data } = await $api.call<Record<string, AutoReplyGroup>>('/reviews/setting/')
    return Object.values(data ?? {})
  })
  useBindingEnd(groups.load)

  const index = ref(0)
  const shops = computed(() => groups.data?.[index.value]?.list ?? [])

  /** The records themselves: those that are read again begin without ticks. */
  const ticked = shallowReactive(new Set<AutoReplyShop>())
  const chosen = computed(() => shops.value.filter((shop) => ticked.has(shop)))
  const isAll = computed(() => chosen.value.length === shops.value.length)

  const toggle = (shop: AutoReplyShop) => void (ticked.delete(shop) || ticked.add(shop))
  function toggleAll() {
    const isOn = !isAll.value
    for (const shop of shops.value) if (isOn !== ticked.has(shop)) toggle(shop)
  }

  const { isSending, submit } = useSubmit()
  function turn(status: 0 | 1) {
    const name = status ? '开通' : '关闭'
    if (!chosen.value.length) return $toast(`请选择要${name}的店铺`)
    return submit(async () => {
      await $api.call('/reviews/autoReplySwitch/', { status, ids: chosen.value.map(({ id }) => id) })
      $toast(`${name}成功`)
      await groups.load()
    })
  }

  return { groups, index, shops, ticked, chosen, isAll, toggle, toggleAll, isSending, turn }
}
