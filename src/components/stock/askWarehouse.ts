import { pickOne } from '@/composables/pickers'
import { useStockStore } from '@/store/modules/stock'
import { level } from '@/styles/tokens'
import { whileHere } from '@/utils/layers'
import { underMask } from '@/utils/toast'
import { namesOf } from './choices'

/** One of the warehouses that are in use: its id as `key`, its name as `label`. */
export async function askWarehouse() {
  const { warehouse } = await whileHere(underMask(useStockStore().orderConfig))
  return pickOne({ title: '选择仓库', itemData: namesOf(warehouse), zIndex: level.sheet })
}
