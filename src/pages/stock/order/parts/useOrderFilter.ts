/*
 * Turns the three choices above a stock order list into what the filter bar shows and what the
 * list request sends. The choices live in one object, `currentRules`; the bar's `groups` and the
 * request's `params` are both computed from it and from the category. The category comes in as a
 * getter, so labels, options and field names follow when it changes. `choose` and `reset` replace
 * that object and flip `forceRefresh`, whose value means nothing by itself: only its change is a
 * signal.
 */
import { computed, ref, shallowRef } from 'vue'
import type { DropGroup } from '@/components/kit/DropBar.vue'
import { documentDay } from '@/components/stock/dates'
import { pickDate } from '@/composables/pickers'
import { useLoad } from '@/composables/useLoad'
import { typeOptions, type StockCategoryKey } from '@/lib/const/stock'
import { useStockStore } from '@/store/modules/stock'
import type { Choice } from '@/types/app'
import { listOf } from '@/utils/data'

type Rule = 'warehouse' | 'supplier' | 'date'

/** Labels of the three filters, and the request field for the second one. */
const cells: Record<StockCategoryKey, { labels: [string, string, string]; field: string }> = {
  buy: { labels: ['所有仓库', '所有供应商', '采购日期'], field: 'supplier_id' },
  in: { labels: ['所有仓库', '入库类型', '入库日期'], field: 'type' },
  out: { labels: ['所有仓库', '出库类型', '出库日期'], field: 'type' },
  shift: { labels: ['来源仓库', '目标仓库', '出库日期'], field: 'branch_id' },
  refund: { labels: ['所有仓库', '退货类型', '退货日期'], field: 'type' },
  check: { labels: ['所有仓库', '盘点类型', '盘点日期'], field: 'type' },
}

const none = { warehouse: '', supplier: '', date: '' }

/** The filters for the documents of a category. */
export function useOrderFilter(category: () => StockCategoryKey) {
  const config = useLoad(useStockStore().orderConfig)
  // Replace this object, don't change it in place: a shallow ref notices only a new `value`, and
  // the shared `none` must stay empty for `reset`.
  const currentRules = shallowRef<Record<Rule, Choice['value']>>(none)
  const forceRefresh = ref(false)

  const secondOptions = computed(() => {
    if (category() === 'buy') return listOf(config.data?.supplier)
    if (category() === 'shift') return listOf(config.data?.warehouse)
    return typeOptions(category())
  })

  const groups = computed(() => {
    const { warehouse, supplier, date } = currentRules.value
    const [first, second, third] = cells[category()].labels
    // Both sides are compared as strings, so a chosen 3 finds an option with '3'. With an empty
    // value no option is looked up and the cell shows its label.
    const cell = (key: Rule, label: string, value: Choice['value'], options: Choice[]): DropGroup<Rule> => ({
      key,
      text: options.find((option) => value && String(option.value) === String(value))?.name ?? label,
      isMarked: !!value,
      value,
      options,
    })
    return [
      cell('warehouse', first, warehouse, listOf(config.data?.warehouse)),
      cell('supplier', second, supplier, secondOptions.value),
      { ...cell('date', String(date || third), date, []), pick: chooseDate },
    ]
  })

  // The computed key must come after the empty defaults, or they would overwrite it. For `shift`
  // and a second choice of 7, `branch_id` is 7 while `supplier_id` and `type` stay empty; for
  // `buy` it is `supplier_id` that gets the 7.
  const params = computed(() => {
    const { warehouse, supplier, date } = currentRules.value
    return {
      category: category(),
      warehouse_id: warehouse,
      supplier_id: '',
      cdate: date,
      type: '',
      branch_id: '',
      [cells[category()].field]: supplier,
      status: '',
      f: 'json',
    }
  })

  /** Reloads the list even if the same option is chosen again. */
  function choose(rule: Rule, value: Choice['value']) {
    currentRules.value = { ...currentRules.value, [rule]: value }
    forceRefresh.value = !forceRefresh.value
  }

  async function chooseDate() {
    // Index 2 has to remain the date cell. Its text is the chosen date, or the label if there is
    // none.
    const title = groups.value[2]!.text
    choose('date', documentDay(await pickDate({ title, min: '2020-01-01', max: '2030-12-31' })))
  }

  function reset() {
    // With nothing chosen this assigns the same object and triggers nothing, so only the flip
    // below tells of the reset.
    currentRules.value = none
    forceRefresh.value = !forceRefresh.value
  }

  return { config, groups, params, forceRefresh, choose, reset }
}
