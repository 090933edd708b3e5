import { namesOf } from '@/components/stock/choices'
import { useStockStore } from '@/store/modules/stock'

/** The names of all suppliers by id, for a picker. */
export async function supplierNames() {
  const suppliers = await useStockStore().supplierList()
  return namesOf(suppliers.map(({ id, name }) => ({ value: id, name })))
}
