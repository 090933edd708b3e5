import { ref, watch } from 'vue'
import { useRoute, useRouter } from 'vue-router'
import { showFailure } from '@/api'
import { useFresh } from '@/composables/useFresh'
import { usePagedList, type Page } from '@/composables/usePagedList'
import type { GoodsItem } from '@/types/goods'
import { underMask } from '@/utils/toast'

/** Goods that are looked up, for `FoundGoods`: what is typed, and what was found for the last question. */
export function useFoundGoods<Question, Row extends Pick<GoodsItem, 'id'> = GoodsItem>(
  getPage: (page: number, question: Question) => Promise<Page<Row>>,
  options: { isWhole?: boolean } = {},
) {
  const keyword = ref('')
  /** What was found is on show, until the field is emptied. */
  const isAsked = ref(false)
  /** What was asked last, unless the field has been emptied since. */
  let newest: Question | undefined
  /** Of the question whose answer is on show. */
  let pageOf: (page: number) => Promise<Page<Row>>
  const list = usePagedList((page) => pageOf(page), { isFree: true, ...options })
  // It waits behind the form in which one of them is changed.
  useFresh(() => isAsked.value && list.renew())

  /** Until there is an answer the former one stays as it is: a refused code is no reason to lose it. */
  async function find(asked: Question) {
    newest = asked
    try {
      const answer = [await underMask(() => getPage(1, asked))]
      if (newest !== asked) return
      pageOf = async (page) => answer.pop() ?? getPage(page, asked)
      isAsked.value = !!asked
      await list.restart()
    } catch (error) {
      if (newest === asked) showFailure(error)
    }
  }

  watch(keyword, (text) => {
    if (text) return
    newest = undefined
    isAsked.value = false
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
