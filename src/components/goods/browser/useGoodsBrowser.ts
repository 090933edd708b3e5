import { ref, shallowRef, watch } from 'vue'
import { useLoad } from '@/composables/useLoad'
import { usePagedList, type Page } from '@/composables/usePagedList'
import type { GoodsCategory, GoodsItem, NamedId } from '@/types/goods'
import { listOf } from '@/utils/data'

interface Source<Row> {
  getCategories(): Promise<GoodsCategory[]>
  getPage(page: number, category: NamedId): Promise<Page<Row>>
  /** A category opens on the first one below it; by default, if it has no goods of its own. */
  isChildFirst?: boolean
  /** No category is marked until one is chosen, though all goods are listed. */
  isUnmarked?: boolean
  /** All pages of a category come by themselves. */
  isWhole?: boolean
  /** Another category was chosen: its goods are asked for next. */
  onChoose?(): void
}

const all: NamedId = { id: 0, name: '' }

/** Goods by category, page by page: what `GoodsBrowser` shows. */
export function useGoodsBrowser<Row extends GoodsItem>(source: Source<Row>) {
  const categories = useLoad(source.getCategories)
  /** The marked first-level category, those below it, and which of them is marked. */
  const parentId = ref(source.isUnmarked ? undefined : all.id)
  const children = shallowRef<NamedId[]>([])
  const childId = ref<NamedId['id']>()
  /** Whose goods are listed. */
  const category = shallowRef(all)
  const list = usePagedList((page) => source.getPage(page, category.value), {
    isFree: true,
    isWhole: source.isWhole,
  })

  // Read again, a category may have got others below it. What is listed stays: a choice is the user's own. One that
  // somebody has deleted would leave an empty list, as if there were no goods.
  watch(
    () => categories.data,
    (entries = []) => {
      const marked = entries.find(({ parent }) => String(parent.id) === String(parentId.value))
      children.value = listOf(marked?.child)
      const known = [all, marked?.parent, ...children.value]
      const next = marked ?? entries[0]
      if (next && !known.some((each) => String(each?.id) === String(category.value.id)))
        void chooseParent(next)
    },
  )

  function choose(chosen: NamedId, child?: NamedId) {
    childId.value = child?.id
    category.value = chosen
    source.onChoose?.()
    return list.restart()
  }

  function chooseParent({ parent, child }: GoodsCategory) {
    parentId.value = parent.id
    children.value = listOf(child)
    const first = (source.isChildFirst ?? !Number(parent.goods_num)) ? children.value[0] : undefined
    return choose(first ?? parent, first)
  }
  const chooseChild = (child: NamedId) => choose(child, child)

  return { categories, parentId, children, childId, category, ...list, chooseParent, chooseChild }
}

export type GoodsBrowserSource<Row extends GoodsItem> = ReturnType<typeof useGoodsBrowser<Row>>
