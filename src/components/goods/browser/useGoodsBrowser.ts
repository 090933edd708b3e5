import { ref, shallowRef, watch } from 'vue'
import { useLoad } from '@/composables/useLoad'
import { usePagedList, type Page } from '@/composables/usePagedList'
import type { GoodsCategory, GoodsItem, NamedId } from '@/types/goods'
import { listOf } from '@/utils/data'

interface Source<Row> {
  getCategories(): Promise<GoodsCategory[]>
  getPage(page: number, category: NamedId): Promise<Page<Row>>
  /** A tap on a category opens its first subcategory. Default: only if the category has no goods itself. */
  isChildFirst?: boolean
  /** At first all goods are listed, and no category is marked until the user chooses one. */
  isUnmarked?: boolean
  /** All goods of a category load by themselves, page after page. By default the user scrolls for more. */
  isWhole?: boolean
  /** Called when another category is chosen, just before its goods are requested. */
  onChoose?(): void
}

const all: NamedId = { id: 0, name: '' }

/** Goods by category, page by page: what `GoodsBrowser` shows. */
export function useGoodsBrowser<Row extends GoodsItem>(source: Source<Row>) {
  const categories = useLoad(source.getCategories)
  /** Id of the marked first-level category, its subcategories, and the id of the marked subcategory. */
  const parentId = ref(source.isUnmarked ? undefined : all.id)
  const children = shallowRef<NamedId[]>([])
  const childId = ref<NamedId['id']>()
  /** The category whose goods are listed. */
  const category = shallowRef(all)
  const list = usePagedList((page) => source.getPage(page, category.value), {
    isFree: true,
    isWhole: source.isWhole,
  })

  // Reloaded categories may have new subcategories. The listed category stays, because the user chose it. If
  // somebody has deleted it, another one opens: an empty list would look as if there were no goods.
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
