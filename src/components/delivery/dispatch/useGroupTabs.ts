import { ref, type ComputedRef, type Ref } from 'vue'
import type { DispatchGroup } from '@/types/delivery'

/** Keeps the group tabs and the list below them in step. Each group is an element with the class "group". */
export function useGroupTabs(list: Readonly<Ref<HTMLElement | null>>, groups: ComputedRef<DispatchGroup[]>) {
  const activeIndex = ref(0)
  const blocks = () => [...list.value!.querySelectorAll<HTMLElement>('.group')]

  function scrollToGroup(group: DispatchGroup) {
    activeIndex.value = groups.value.indexOf(group)
    list.value!.scrollTo({ top: blocks()[activeIndex.value]?.offsetTop, behavior: 'smooth' })
  }

  /**
   * Selects the tab of the last group that begins above the list's upper edge or just below it. At the end of
   * the list, selects the last tab.
   */
  function followScroll() {
    const { scrollTop, clientHeight, scrollHeight } = list.value!
    const isEnd = scrollTop > 0 && scrollTop + clientHeight > scrollHeight - 2
    const index = blocks().findLastIndex((block) => isEnd || block.offsetTop <= scrollTop + 25)
    activeIndex.value = Math.max(index, 0)
  }

  return { activeIndex, scrollToGroup, followScroll }
}
