/*
 * Loads the areas of a warehouse with their shelves, keeps track of the selected shelf, and adds
 * or opens slots on it. The selection is stored as an area name and a shelf code and looked up in
 * the loaded tree, so it survives a reload that brings new objects. The lookups run from area to
 * shelves to shelf, and addTag and openTag work on the shelf found last.
 */
import { computed, ref } from 'vue'
import { useRouter } from 'vue-router'
import { followed } from '@/composables/listChanges'
import { useFresh } from '@/composables/useFresh'
import { pageInput } from '@/composables/pageInput'
import { useLoad } from '@/composables/useLoad'
import { useStockStore } from '@/store/modules/stock'
import type { Choice } from '@/types/app'
import { listOf } from '@/utils/data'
import { debounce } from '@/utils/timing'
import { $toast, ownMask } from '@/utils/toast'

type Id = Choice['value']

/** The shelves of a warehouse, and the selected one. */
export function useShelves(warehouse_id: Id) {
  const router = useRouter()
  const store = useStockStore()
  const tree = useLoad(() => store.locationList({ warehouse_id }))
  useFresh(tree.load)

  const chosenArea = ref('')
  const chosenShelf = ref('')
  const areas = computed(() => tree.data ?? [])
  // Falls back to the first area when none is chosen or the chosen one is no longer in the list.
  const area = computed(() => areas.value.find((each) => each.area === chosenArea.value) ?? areas.value[0])
  /** The service may send an area in several parts. */
  const shelves = computed(() =>
    areas.value.filter((each) => each.area === area.value!.area).flatMap(({ boxs }) => listOf(boxs)),
  )
  const shelf = computed(
    () => shelves.value.find(({ code }) => code === chosenShelf.value) ?? shelves.value[0],
  )

  function chooseArea(name: string) {
    chosenArea.value = name
    // Otherwise a shelf with the same code in the new area would be selected instead of its first
    // one.
    chosenShelf.value = ''
  }
  const chooseShelf = (code: string) => void (chosenShelf.value = code)

  const addSoon = debounce(async (layer: Id, underMask: ReturnType<typeof ownMask>) => {
    const place = { warehouse_id, type: 'tag', box: shelf.value!.code, layer }
    await followed(() => underMask(() => store.locationAdd(place)))
    $toast('添加成功')
  }, 500)
  // The mask is created at the tap and handed over, not created when the delayed request starts
  // 500 ms later.
  const addTag = (layer: Id) => addSoon(layer, ownMask())

  /** Opens a slot. The title is its position on the shelf, which the slot's code doesn't tell. */
  const openTag = (id: Id, layer: number, slot: number) =>
    router.push(
      pageInput('stockObjectRelation', {
        warehouse_id,
        name: `${shelf.value!.code}货架-${layer + 1}-${slot + 1}`,
        page_type: 'location',
        id,
        data_sources: 'location',
      }),
    )

  return { tree, areas, area, shelves, shelf, chooseArea, chooseShelf, addTag, openTag }
}
