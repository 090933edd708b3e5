import { computed, watch } from 'vue'
import { $api } from '@/api'
import { useLoad } from '@/composables/useLoad'
import type { Failure } from '@/types/reply'
import type { RiderShop } from '@/types/rider'
import { hasFields } from '@/utils/data'
import { localStorage } from '@/utils/storage'
import { underMask } from '@/utils/toast'

/** The id that stands for all shops. */
const ALL = '0'

export interface ShopDraft {
  /** The shops that the user has ticked. If given, they are shown and saved instead of the stored ones. */
  shops?: string[]
}

/** The shops of a pricing scheme. Each shop belongs to one scheme at most. */
export function useSchemeShops(schemeId: string, draft: ShopDraft) {
  const rows = useLoad(async () => {
    const { data } = await $api.call<RiderShop[]>('/rider/getRiderShops/', { scheme_id: schemeId })
    // There is always a row for "all shops", so an empty list is a failure.
    if (!hasFields(data)) throw { message: '门店加载失败' } satisfies Failure
    return Object.values(data!)
  })
  const idsOf = (isWanted: (check: number) => boolean) =>
    (rows.data ?? [])
      .filter(({ id, is_check }) => Number(id) > 0 && isWanted(Number(is_check)))
      .map(({ id }) => String(id))
  const taken = computed(() => idsOf((check) => check === 2))
  const free = computed(() => idsOf((check) => check !== 2))

  /** The ticked shops, without those that another phone has put into another scheme meanwhile. */
  const ticked = computed(
    () => draft.shops?.filter((id) => !taken.value.includes(id)) ?? idsOf((check) => check === 1),
  )
  const chosen = computed(() => {
    if (!rows.data) return ticked.value
    const ids = ticked.value[0] === ALL ? free.value : ticked.value
    return ids.length && ids.length === free.value.length + taken.value.length ? [ALL] : ids
  })

  const before = localStorage('usedShop') ?? ''
  const summary = computed(() => {
    if (!rows.data) return before
    if (chosen.value[0] === ALL) return '全部门店'
    return chosen.value.length ? `已选${chosen.value.length}家门店` : '请选择门店'
  })
  watch(chosen, (ids) => {
    localStorage('usedShop', summary.value)
    localStorage('selectedShopList', ids)
  })

  /** Whether the shops have loaded. Without them, a shop could be taken away from another scheme. */
  async function areKnown() {
    if (!rows.data) await underMask(rows.load)
    return !!rows.data
  }

  const pick = (ids: string[]) => void (draft.shops = ids)
  return { taken, ticked, chosen, summary, areKnown, pick, renew: rows.load }
}
