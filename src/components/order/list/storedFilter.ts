import { watch } from 'vue'
import { useAppStore } from '@/store/modules/app'
import type { OrderFilter } from '@/types/records'
import { isEmptyObject, partsOf, stillIn } from '@/utils/data'

type Places = Pick<OrderFilter, 'source' | 'city' | 'shop_id' | 'shop_num'>

/**
 * What has changed in a filter since it was chosen: a platform, city or shop that is gone would hide all orders, with
 * nothing on screen to say so.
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

/** A filter as the phone has kept it, without what is known to be gone. */
export const withoutGone = <F extends Places>(stored: F): F => ({ ...stored, ...changesOf(stored) })

/** Goes on holding a filter against what exists. `onChange` runs when it had to be changed. */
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
  // Another phone may have added what is chosen since the lists came: only later ones can tell that it is gone.
  watch(
    [() => filters.source, () => filters.city, () => filters.shop_id],
    () => void (isEmptyObject(changesOf(filters)) || app.renewChoices()),
  )
  return {
    /** The filter finds nothing: another phone may have deleted what it names. */
    recheck: () => void ((filters.source || filters.city || filters.shop_id) && app.renewChoices()),
  }
}
