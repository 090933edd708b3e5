import { computed, shallowRef } from 'vue'
import { matches, useKeyword } from '@/components/kit/choices'
import { useLoad } from '@/composables/useLoad'
import { useSubmit } from '@/composables/useSubmit'
import { CHANNEL_EBAI } from '@/lib/const/channel'
import { useGoodsFormStore } from '@/store/modules/goodsForm'
import type { CategoryChoice, PlatformCategory } from '@/types/goods'
import { listOf } from '@/utils/data'

/** Number of category levels on the platform that sends them level by level (`CHANNEL_EBAI`). */
const STEPWISE_DEPTH = 3

/** A category that the user has opened, with its subcategories. */
interface Step {
  category: PlatformCategory
  rows: PlatformCategory[]
}

/** Leads the user down through a sales platform's categories, to one that has no subcategories. */
export function useCategoryWalk(tag: string, choose: (choice: CategoryChoice) => void) {
  const isStepwise = tag === CHANNEL_EBAI
  const { getGoodsTags } = useGoodsFormStore()
  const { submit } = useSubmit()
  const { keyword, searched } = useKeyword()
  const first = useLoad(() => getGoodsTags({ tag }))
  const path = shallowRef<Step[]>([])
  /** The category whose subcategories are loading. */
  const opening = shallowRef<PlatformCategory>()

  const level = computed(() => path.value.length + 1)
  const rows = computed(() => {
    const all = path.value.at(-1)?.rows ?? first.data ?? []
    return all.filter(({ name }) => matches(name, searched.value))
  })

  async function below(category: PlatformCategory) {
    const { id: parentId, children, child } = category
    if (!isStepwise) return children?.length ? children : listOf(child)
    if (level.value === STEPWISE_DEPTH) return []
    opening.value = category
    try {
      return await getGoodsTags({ tag, depth: level.value + 1, parentId })
    } finally {
      opening.value = undefined
    }
  }

  const open = (category: PlatformCategory) =>
    submit(async () => {
      keyword.value = ''
      const from = path.value
      const next = await below(category)
      // The user has gone back while the subcategories were loading.
      if (path.value !== from) return
      const way = [...from, { category, rows: next }]
      const isEnd = isStepwise ? way.length === STEPWISE_DEPTH : !next.length
      if (!isEnd) return void (path.value = way)
      const names = way.map((step) => step.category.name)
      choose({ name: names.join(' -> '), value: way.map((step) => step.category.id) })
    })

  /** Returns false on the first level, where there is no way back. */
  function goBack() {
    if (!path.value.length) return false
    path.value = path.value.slice(0, -1)
    // The typed keyword stays in the field for the next search, but the level above shows all its categories.
    searched.value = ''
    return true
  }

  return { first, level, rows, keyword, opening, open, goBack }
}
