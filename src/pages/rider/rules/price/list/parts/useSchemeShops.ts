import { computed, watch } from 'vue'
import { useLoad } from '@/composables/useLoad'
import { localStorage } from '@/utils/storage'
import { underMask } from '@/utils/toast'
import { ALL, idsOf, loadShops, shorten } from '../../parts/latestScheme'

export interface ShopDraft {
  /** The shops that the user has ticked. If given, they are shown and saved instead of the stored ones. */
  shops?: string[]
}

/** The shops of a pricing scheme. Each shop belongs to one scheme at most. */
export function useSchemeShops(schemeId: string, draft: ShopDraft, isDefault: boolean) {
  const rows = useLoad(() => loadShops(schemeId))
  const those = (isWanted: (check: number) => boolean) => idsOf(rows.data ?? [], isWanted)
  const taken = computed(() => those((check) => check === 2))
  const free = computed(() => those((check) => check !== 2))

  /** The ticked shops, without those that another phone has put into another scheme meanwhile. */
  const ticked = computed(
    () => draft.shops?.filter((id) => !taken.value.includes(id)) ?? those((check) => check === 1),
  )
  const chosen = computed(() => {
    if (!rows.data) return ticked.value
    return shorten(ticked.value[0] === ALL ? free.value : ticked.value, rows.data)
  })

  const before = localStorage('usedShop') ?? ''
  const summary = computed(() => {
    if (!rows.data) return before
    if (chosen.value[0] === ALL) return '全部门店'
    if (chosen.value.length) return `已选${chosen.value.length}家门店`
    // Nobody is asked to choose shops for the default scheme, which may have none.
    return isDefault ? '' : '请选择门店'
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

  function pick(ids: string[]) {
    // Who has only looked at the shops hasn't changed them.
    if (ids.join() !== ticked.value.join()) draft.shops = ids
  }
  return { taken, ticked, chosen, summary, areKnown, pick, renew: rows.load }
}
