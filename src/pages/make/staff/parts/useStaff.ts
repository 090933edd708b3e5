/*
 * Offers the levels as tabs and pages through the staff of the selected one. The loader looks up
 * the level at each request, and nothing here watches `current`, so whoever sets it restarts the
 * list. Reloading reads the levels first, because the tab may have gone.
 */
import { computed, ref } from 'vue'
import { useFresh } from '@/composables/useFresh'
import { useLoad } from '@/composables/useLoad'
import { usePagedList } from '@/composables/usePagedList'
import { useMakeStore } from '@/store/modules/make'
import { listOf } from '@/utils/data'

/** The staff of one level at a time. */
export function useStaff() {
  const { makeGetLevelList, makeStaffGroupList } = useMakeStore()

  const levels = useLoad(async () => listOf((await makeGetLevelList()).data))
  const tabs = computed(() => [{ id: 0, name: '全部' }, { id: -1, name: '未分组' }, ...(levels.data ?? [])])
  const current = ref(0)

  const list = usePagedList(async (page) => {
    const level_id = Number(tabs.value[current.value]!.id)
    const { data } = await makeStaffGroupList({ page, page_size: 10, level_id })
    const rows = listOf(data?.data).map((member) => ({ ...member, id: member.account_id }))
    // An answer without `is_last` counts as the last page.
    return { rows, isLast: Boolean(data?.is_last ?? true) }
  })
  // Needn't wait for the levels, as tab 0 exists without them.
  void list.reload()

  async function readLevels() {
    await levels.load()
    // The selected level may have been deleted.
    if (!tabs.value[current.value]) current.value = 0
  }
  const reload = () => readLevels().then(list.reload)
  useFresh(() => readLevels().then(list.renew))

  return { levels, tabs, current, list: { ...list, reload } }
}
