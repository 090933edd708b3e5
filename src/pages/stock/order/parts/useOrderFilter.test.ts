/*
 * Switches `useOrderFilter` through the document categories and checks that a choice in the group
 * `supplier` sets a different request parameter for each. The service is faked with one warehouse
 * and one supplier.
 */
import { createPinia, setActivePinia } from 'pinia'
import { ref } from 'vue'
import { expect, test, vi } from 'vitest'
import { $api } from '@/api'
import type { StockCategoryKey } from '@/lib/const/stock'
import { useOrderFilter } from './useOrderFilter'

const warehouse = [{ name: '总仓', value: 11 }]
const supplier = [{ name: '粮油', value: 501 }]
vi.spyOn($api, 'call').mockResolvedValue({ data: { warehouse, supplier } })

test('the second filter is another one for each kind of document', async () => {
  // No app is mounted here, so the store needs an active pinia set by hand.
  setActivePinia(createPinia())
  const category = ref<StockCategoryKey>('buy')
  const { config, groups, params, choose, reset } = useOrderFilter(() => category.value)
  // The names 总仓 and 粮油 come from the loaded settings.
  await vi.waitUntil(() => config.data)
  const none = { supplier_id: '', type: '', branch_id: '', status: '' }
  for (const [key, field, value, name] of [
    ['in', 'type', '2', '其他入库'],
    ['out', 'type', '99', '销售出库'],
    ['shift', 'branch_id', 11, '总仓'],
    ['refund', 'type', '3', '积压退货'],
    ['check', 'type', '2', '随机盘点'],
    ['buy', 'supplier_id', 501, '粮油'],
  ] as const) {
    category.value = key
    // Clears the choice of the round before, or it would still be among the parameters.
    reset()
    expect(params.value).toMatchObject({ ...none, category: key })
    choose('supplier', value)
    expect(groups.value[1]!.text).toBe(name)
    expect(params.value).toMatchObject({ ...none, [field]: value })
  }
})
