import { watch } from 'vue'
import { useAppStore } from '@/store/modules/app'
import type { OrderFilter } from '@/types/records'
import { isEmptyObject, partsOf, stillIn } from '@/utils/data'

type Places = Pick<OrderFilter, 'source' | 'city' | 'shop_id' | 'shop_num'>

/**
 * What must change in a stored filter. A platform, city or shop that no longer exists would hide all orders,
 * and nothing on the screen would say so.
 */
function changesOf({ source, city, shop_id }: Places) {
  const { orderConfig, getAppIndex: index } = useAppStore()
  const isGone = (chosen?: string, choices?: { value: string | number }[]) =>
    !!chosen &&
    !stillIn(
      choices?.map(({ value }) => value),
      [chosen],
    ).length
  const shops = partsOf(shop_id)
  const left = stillIn(
    index.access_shops?.map(({ id }) => id),
    shops,
  )

  const changes: Places = {}
  if (isGone(source, orderConfig.source)) changes.source = ''
  if (isGone(city, index.shops_city)) changes.city = ''
  if (left.length < shops.length) changes.shop_id = left.join(',')
  if ('city' in changes || 'shop_id' in changes) changes.shop_num = left.length
  return changes
}

/** A filter as stored on the phone, without platforms, cities and shops that no longer exist. */
export const withoutGone = <F extends Places>(stored: F): F => ({ ...stored, ...changesOf(stored) })

/** Keeps a filter free of platforms, cities and shops that no longer exist. `onChange` runs if one was removed. */
export function useStoredFilter(filters: Places, onChange: () => void) {
  const app = useAppStore()
  watch(
    [() => app.orderConfig.source, () => app.getAppIndex.access_shops, () => app.getAppIndex.shops_city],
    () => {
      const changes = changesOf(filters)
      if (isEmptyObject(changes)) return
      Object.assign(filters, changes)
      onChange()
    },
  )
  // What was just chosen may be new, added on another phone: load the lists again before dropping it.
  watch(
    [() => filters.source, () => filters.city, () => filters.shop_id],
    () => void (isEmptyObject(changesOf(filters)) || app.renewChoices()),
  )
  return {
    /** For a filter that finds nothing: another phone may have deleted what the filter names. */
    recheck: () => void ((filters.source || filters.city || filters.shop_id) && app.renewChoices()),
  }
}
