import { ref, watch } from 'vue'
import { useRoute, useRouter } from 'vue-router'
import { useFresh } from '@/composables/useFresh'
import { usePagedList, type Page } from '@/composables/usePagedList'
import type { GoodsItem } from '@/types/goods'

/** Goods that are looked up, for `FoundGoods`: what is typed, and what was found for the last question. */
export function useFoundGoods<Question, Row extends Pick<GoodsItem, 'id'> = GoodsItem>(
  getPage: (page: number, question: Question) => Promise<Page<Row>>,
  options: { isWhole?: boolean } = {},
) {
  const keyword = ref('')
  /** What was found is on show, until the field is emptied. */
  const isAsked = ref(false)
  let question: Question
  const list = usePagedList<{ rows: Row[]; isLast: boolean }>((page) => getPage(page, question), {
    isFree: true,
    ...options,
  })
  // It waits behind the form in which one of them is changed.
  useFresh(() => isAsked.value && list.renew())

  /** What was found before stays until there is an answer: a refused code is no reason to lose it. */
  async function find(asked: Question) {
    const former = question
    question = asked
    if (!isAsked.value) list.clear()
    isAsked.value = !!asked
    const hasCome = await list.reload()
    // Another question, or an emptied field, has come in between.
    if (hasCome || question !== asked || !isAsked.value) return
    question = former
    isAsked.value = list.rows.value.length > 0
  }

  watch(keyword, (text) => {
    if (!text) isAsked.value = false
  })

  return { keyword, isAsked, list, find }
}

/**
 * The keyword of a search stands in the page's address: the page begins with what is there. Gives what looks for the
 * typed one.
 */
export function useKeywordSearch({
  keyword,
  find,
}: Pick<ReturnType<typeof useFoundGoods<{ keyword: string }>>, 'keyword' | 'find'>) {
  const route = useRoute()
  const router = useRouter()

  function search() {
    const text = keyword.value.trim()
    if (!text) return
    void router.replace({ query: { ...route.query, keyword: text } })
    find({ keyword: text })
  }

  keyword.value = String(route.query.keyword ?? '')
  search()
  return search
}
