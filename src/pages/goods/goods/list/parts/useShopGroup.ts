import { computed, ref, shallowRef } from 'vue'
import { $api, showFailure } from '@/api'
import { useFresh } from '@/composables/useFresh'
import { API_GOODS } from '@/config/settings'
import { useGoodsStore } from '@/store/modules/goods'
import type { NamedId } from '@/types/goods'
import { listOf } from '@/utils/data'
import { underMask } from '@/utils/toast'

/** The group of shops whose goods are listed. The service stores the chosen group for the account. */
export function useShopGroup(onChange: () => void) {
  const groups = shallowRef<NamedId[]>([])
  const groupId = ref<NamedId['id']>()
  /** The current group. An id of 0 means that none was chosen yet: then it is the first one. */
  const group = computed(() =>
    Number(groupId.value) === 0
      ? groups.value[0]
      : groups.value.find(({ id }) => String(id) === String(groupId.value)),
  )

  /** Number of the latest request: replies to older ones don't know the user's latest choice. */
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
  // A failure isn't shown, because only the title needs the groups.
  const load = () => ask().catch(() => {})
  void load()
  // Another phone of the same account may have chosen or deleted a group meanwhile.
  useFresh(load)

  async function choose({ id }: NamedId) {
    const former = groupId.value
    try {
      await underMask(() => $api.call(`${API_GOODS}/group/changeGroup/`, { id }))
      newest++
      groupId.value = id
    } catch (error) {
      showFailure(error)
      // Another phone may have deleted the group, or the choice was saved although its answer was lost.
      await load()
      if (groupId.value === former) return
    }
    // Forget the shops chosen for a price change: they belong to the former group.
    useGoodsStore().setPriceScope({ type: 'shop', ids: [] })
    onChange()
  }

  return { groups, group, load, choose }
}
