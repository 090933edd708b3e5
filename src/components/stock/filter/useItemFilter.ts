import { computed, ref, shallowRef } from 'vue'
import type { Choice } from '@/types/app'
import type { StockConfig } from '@/types/stock'
import { listOf } from '@/utils/data'
import { categoryTree, type CategoryNode } from '../choices'

const everywhere: Choice = { name: '全部分类', value: 0 }
const isSame = (one: Choice, other?: Choice) => String(one.value) === String(other?.value)

/**
 * The filters for a warehouse's items: category and state of the stock. `params` holds them as request
 * fields, once the choice is complete.
 */
export function useItemFilter(config: () => StockConfig | undefined) {
  const category = shallowRef(everywhere)
  const filter = shallowRef<Choice>({ name: '全部物品', value: 0 })
  const tree = computed(() => categoryTree(config()?.categorys))
  const filters = computed(() => listOf(config()?.filters))

  /** Id of the first-level category whose subcategories are shown. */
  const opened = ref<Choice['value']>()

  const params = shallowRef({ filter: filter.value.value, category: category.value.value })
  const forceRefresh = ref(false)

  function apply() {
    params.value = { filter: filter.value.value, category: category.value.value }
  }

  /** A second tap on the chosen category removes the choice. */
  const toggle = (node: Choice) => (category.value = isSame(node, category.value) ? everywhere : node)

  /** Returns whether the choice is complete. A category with subcategories shows these first. */
  function chooseParent(node: CategoryNode) {
    opened.value = node.value
    toggle(node)
    return !node.child.length
  }

  function chooseWhole(node: CategoryNode) {
    category.value = node
  }

  /** Applies the choice. Reloads the list even if nothing was changed. */
  function ask() {
    apply()
    forceRefresh.value = !forceRefresh.value
  }

  function chooseFilter(value: Choice['value']) {
    filter.value = filters.value.find((option) => option.value === value)!
    ask()
  }

  return {
    category,
    filter,
    tree,
    filters,
    opened,
    params,
    forceRefresh,
    apply,
    ask,
    chooseParent,
    chooseChild: toggle,
    chooseWhole,
    chooseFilter,
  }
}
