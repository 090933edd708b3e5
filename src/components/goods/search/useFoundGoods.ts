import { ref, watch } from 'vue'
import { usePagedList, type Page } from '@/composables/usePagedList'
import type { GoodsItem } from '@/types/goods'

/** Goods that are looked up, for `FoundGoods`: what is typed, and what was found for the last question. */
export function useFoundGoods<Question>(
  getPage: (page: number, question: Question) => Promise<Page<GoodsItem>>,
  options: { isWhole?: boolean } = {},
) {
  const keyword = ref('')
  /** What was found is on show, until the field is emptied. */
  const isAsked = ref(false)
  let question: Question
  const list = usePagedList<{ rows: GoodsItem[]; isLast: boolean }>((page) => getPage(page, question), {
    isFree: true,
    ...options,
  })

  function find(asked: Question) {
    question = asked
    isAsked.value = !!asked
    void list.restart()
  }

  watch(keyword, (text) => {
    if (!text) isAsked.value = false
  })

  return { keyword, isAsked, list, find }
}
