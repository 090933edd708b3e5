import { ref, type ComputedRef, type Ref } from 'vue'
import type { DispatchGroup } from '@/types/delivery'

/** Keeps the strip of group tabs and the list below it together: each group stands in an element ".group". */
export function useGroupTabs(list: Readonly<Ref<HTMLElement | null>>, groups: ComputedRef<DispatchGroup[]>) {
  const activeIndex = ref(0)
  const blocks = () => [...list.value!.querySelectorAll<HTMLElement>('.group')]

  function scrollToGroup(group: DispatchGroup) {
    activeIndex.value = groups.value.indexOf(group)
    list.value!.scrollTo({ top: blocks()[activeIndex.value]?.offsetTop, behavior: 'smooth' })
  }

  /** The tab of the last group that begins above the list's upper edge, or just below it; at its end, the last. */
  function followScroll() {
    const { scrollTop, clientHeight, scrollHeight } = list.value!
    const isEnd = scrollTop > 0 && scrollTop + clientHeight > scrollHeight - 2
    const index = blocks().findLastIndex((block) => isEnd || block.offsetTop <= scrollTop + 25)
    activeIndex.value = Math.max(index, 0)
  }

  return { activeIndex, scrollToGroup, followScroll }
}
