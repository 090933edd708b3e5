import { computed, ref, shallowRef } from 'vue'
import type { Choice } from '@/types/app'
import type { StockConfig } from '@/types/stock'
import { listOf } from '@/utils/data'
import { categoryTree, type CategoryNode } from '../choices'

const everywhere: Choice = { name: '全部分类', value: 0 }
const isSame = (one: Choice, other?: Choice) => String(one.value) === String(other?.value)

/** By what the items of a warehouse are narrowed. `params` asks for them, once the choice is made. */
export function useItemFilter(config: () => StockConfig | undefined) {
  const category = shallowRef(everywhere)
  const filter = shallowRef<Choice>({ name: '全部物品', value: 0 })
  const tree = computed(() => categoryTree(config()?.categorys))
  const filters = computed(() => listOf(config()?.filters))

  /** The first-level category whose children are on show. */
  const opened = ref<Choice['value']>()

  const params = shallowRef({ filter: filter.value.value, category: category.value.value })
  const forceRefresh = ref(false)

  function apply() {
    params.value = { filter: filter.value.value, category: category.value.value }
  }

  /** A second tap gives it up. */
  const toggle = (node: Choice) => (category.value = isSame(node, category.value) ? everywhere : node)

  /** Answers whether the choice is complete: one with others below it opens them. */
  function chooseParent(node: CategoryNode) {
    opened.value = node.value
    toggle(node)
    return !node.child.length
  }

  function chooseWhole(node: CategoryNode) {
    category.value = node
  }

  /** Asks anew also for what was chosen before. */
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
