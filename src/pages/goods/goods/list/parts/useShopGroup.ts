import { computed, ref, shallowRef } from 'vue'
import { $api, showFailure } from '@/api'
import { useFresh } from '@/composables/useFresh'
import { API_GOODS } from '@/config/settings'
import { useGoodsStore } from '@/store/modules/goods'
import type { NamedId } from '@/types/goods'
import { listOf } from '@/utils/data'
import { underMask } from '@/utils/toast'

/** The group of shops whose goods are on show: the service keeps it for the account. */
export function useShopGroup(onChange: () => void) {
  const groups = shallowRef<NamedId[]>([])
  const groupId = ref<NamedId['id']>()
  /** Nobody has chosen one yet: the first holds. */
  const group = computed(() =>
    Number(groupId.value) === 0
      ? groups.value[0]
      : groups.value.find(({ id }) => String(id) === String(groupId.value)),
  )

  /** What was asked before a choice doesn't know of it. */
  let newest = 0
  async function ask() {
    const request = ++newest
    const [list, selected] = await Promise.all([
      $api.call<NamedId[]>(`${API_GOODS}/group/channelGroup/`),
      $api.call<NamedId['id']>(`${API_GOODS}/group/getSelectedGroup/`),
    ])
    if (request !== newest) return
    groups.value = listOf(list.data)
    groupId.value = selected.data ?? 0
  }
  // Only the title needs them.
  const load = () => ask().catch(() => {})
  void load()
  // Another phone of the account may have chosen one meanwhile, or deleted it.
  useFresh(load)

  async function choose({ id }: NamedId) {
    const former = groupId.value
    try {
      await underMask(() => $api.call(`${API_GOODS}/group/changeGroup/`, { id }))
      newest++
      groupId.value = id
    } catch (error) {
      showFailure(error)
      // Another phone may have deleted it, or it holds though the answer was lost.
      await load()
      if (groupId.value === former) return
    }
    // Shops that were chosen in the former group must not have their prices changed in this one.
    useGoodsStore().setPriceScope({ type: 'shop', ids: [] })
    onChange()
  }

  return { groups, group, load, choose }
}
