import { computed, ref } from 'vue'
import { useRoute, useRouter } from 'vue-router'
import { useFresh } from '@/composables/useFresh'
import { useLoad } from '@/composables/useLoad'
import { useStockStore } from '@/store/modules/stock'
import type { Choice } from '@/types/app'
import { listOf } from '@/utils/data'

/** The warehouse whose stock is shown, by its index in the list, and the filters for its stock. */
export function useWarehouse() {
  const route = useRoute()
  const router = useRouter()
  const { indexConfig } = useStockStore()

  const place = ref(Number(route.query.current_filter_key) || 0)
  /** Id of the chosen warehouse. Empty in the first request, whose reply tells which warehouses there are. */
  const chosen = ref<Choice['value']>('')
  const config = useLoad(
    () => indexConfig({ warehouse_id: chosen.value }),
    () => chosen.value,
  )
  useFresh(config.load)
  /** The list of warehouses stays while the stock of another one is loading. */
  const warehouses = computed<Choice[]>((known) =>
    config.data ? listOf(config.data.warehouses) : (known ?? []),
  )
  const warehouse = computed(() => warehouses.value[place.value])

  function choose(entry: Choice) {
    place.value = warehouses.value.indexOf(entry)
    chosen.value = entry.value
    const query = { current_filter_key: place.value, current_warehouse: JSON.stringify(entry) }
    void router.replace({ query })
  }

  return { config, warehouses, warehouse, choose }
}
