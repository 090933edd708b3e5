import { pickOne } from '@/composables/pickers'
import { useStockStore } from '@/store/modules/stock'
import { level } from '@/styles/tokens'
import { whileHere } from '@/utils/layers'
import { underMask } from '@/utils/toast'
import { namesOf } from './choices'

/** Asks for one of the warehouses that are in use. Resolves with its id as `key` and its name as `label`. */
export async function askWarehouse() {
  const { warehouse } = await whileHere(underMask(useStockStore().orderConfig))
  return pickOne({ title: '选择仓库', itemData: namesOf(warehouse), zIndex: level.sheet })
}
