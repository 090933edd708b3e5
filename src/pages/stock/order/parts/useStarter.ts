/*
 * Gives the page one function that leads from a category to the form for a new document. Most of
 * the work is for `buy`, where a sheet decides the route and whether a warehouse must be chosen
 * first; other categories go straight to `stockOrderSubmit`.
 */
import { useRouter } from 'vue-router'
import { askWarehouse } from '@/components/stock/askWarehouse'
import { pageInput } from '@/composables/pageInput'
import { STOCK_ORDER_CATEGORY_MAP, type StockCategoryKey } from '@/lib/const/stock'
import { level } from '@/styles/tokens'
import { openSheet } from '@/utils/popup'
import type { Starter } from './StockItem.vue'

/** Starts a new stock document. For a purchase it first asks in which way. */
export function useStarter() {
  const router = useRouter()

  const askHow = () =>
    openSheet<Starter>((sheet) => ({
      title: '开始采购',
      component: () => import('./StockItem.vue'),
      events: { select: sheet.answer },
      zIndex: level.delivery,
    }))

  async function startPurchase() {
    // Each step waits for the one before, so if a question is rejected, no page is opened.
    const { name, query, routerName, needsWarehouse } = await askHow()
    const warehouse_id = needsWarehouse ? (await askWarehouse()).key : undefined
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
