import { useRouter } from 'vue-router'
import { namesOf } from '@/components/stock/choices'
import { pageInput } from '@/composables/pageInput'
import { pickOne } from '@/composables/pickers'
import { STOCK_ORDER_CATEGORY_MAP, type StockCategoryKey } from '@/lib/const/stock'
import { useStockStore } from '@/store/modules/stock'
import { level } from '@/styles/tokens'
import { whileHere } from '@/utils/layers'
import { openSheet } from '@/utils/popup'
import { underMask } from '@/utils/toast'
import type { Starter } from './StockItem.vue'

/** Begins a document; a purchase in one of several ways. */
export function useStarter() {
  const router = useRouter()
  const { orderConfig } = useStockStore()

  const askHow = () =>
    openSheet<Starter>((sheet) => ({
      title: '开始采购',
      component: () => import('./StockItem.vue'),
      events: { select: sheet.answer },
      zIndex: level.delivery,
    }))

  async function askWhere() {
    const { warehouse } = await whileHere(underMask(orderConfig))
    return (await pickOne({ title: '选择仓库', itemData: namesOf(warehouse), zIndex: level.sheet })).key
  }

  async function startPurchase() {
    const { name, query, routerName, needsWarehouse } = await askHow()
    const warehouse_id = needsWarehouse ? await askWhere() : undefined
    await router.push(pageInput(routerName, { field: query, name, warehouse_id }))
  }

  return (category: StockCategoryKey) =>
    category === 'buy'
      ? startPurchase()
      : router.push(
          pageInput('stockOrderSubmit', {
            flag: category,
            name: `操作${STOCK_ORDER_CATEGORY_MAP[category].name}`,
          }),
        )
}
