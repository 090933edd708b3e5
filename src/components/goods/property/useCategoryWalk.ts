import { computed, shallowRef } from 'vue'
import { matches, useKeyword } from '@/components/kit/choices'
import { useLoad } from '@/composables/useLoad'
import { useSubmit } from '@/composables/useSubmit'
import { CHANNEL_EBAI } from '@/lib/const/channel'
import { useGoodsFormStore } from '@/store/modules/goodsForm'
import type { CategoryChoice, PlatformCategory } from '@/types/goods'
import { listOf } from '@/utils/data'

/** So many levels has the platform that gives them one by one. */
const STEPWISE_DEPTH = 3

/** A category on the way down, with those below it. */
interface Step {
  category: PlatformCategory
  rows: PlatformCategory[]
}

/** The way down through a platform's own categories, until one is reached that has none below it. */
export function useCategoryWalk(tag: string, choose: (choice: CategoryChoice) => void) {
  const isStepwise = tag === CHANNEL_EBAI
  const { getGoodsTags } = useGoodsFormStore()
  const { submit } = useSubmit()
  const { keyword, searched } = useKeyword()
  const first = useLoad(() => getGoodsTags({ tag }))
  const path = shallowRef<Step[]>([])
  /** The category whose own ones are on their way. */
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
      // The user has gone back meanwhile.
      if (path.value !== from) return
      const way = [...from, { category, rows: next }]
      const isEnd = isStepwise ? way.length === STEPWISE_DEPTH : !next.length
      if (!isEnd) return void (path.value = way)
      const names = way.map((step) => step.category.name)
      choose({ name: names.join(' -> '), value: way.map((step) => step.category.id) })
    })

  /** Answers false on the first level. */
  function goBack() {
    if (!path.value.length) return false
    path.value = path.value.slice(0, -1)
    // What was typed stands for the next search; the former level shows all.
    searched.value = ''
    return true
  }

  return { first, level, rows, keyword, opening, open, goBack }
}
