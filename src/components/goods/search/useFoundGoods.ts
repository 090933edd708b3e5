import { ref, watch } from 'vue'
import { useRoute, useRouter } from 'vue-router'
import { showFailure } from '@/api'
import { useFresh } from '@/composables/useFresh'
import { usePagedList, type Page } from '@/composables/usePagedList'
import type { GoodsItem } from '@/types/goods'
import { underMask } from '@/utils/toast'

/** State of a goods search, for `FoundGoods`: the typed keyword, and the results of the last search. */
export function useFoundGoods<Question, Row extends Pick<GoodsItem, 'id'> = GoodsItem>(
  getPage: (page: number, question: Question) => Promise<Page<Row>>,
  options: { isWhole?: boolean } = {},
) {
  const keyword = ref('')
  /** Whether results are shown. Emptying the field hides them. */
  const isAsked = ref(false)
  /** The last search that was started; undefined once the field has been emptied. */
  let newest: Question | undefined
  /** Loads more results of the search that is shown. */
  let pageOf: (page: number) => Promise<Page<Row>>
  const list = usePagedList((page) => pageOf(page), { isFree: true, ...options })
  // Coming back from the form of a found goods item, the user must see what has changed.
  useFresh(() => isAsked.value && list.renew())

  /** The old results stay until the new ones arrive, so they aren't lost if the service doesn't know a barcode. */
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
 * Keeps the keyword in the page's address, so that a reload of the page repeats the search. Returns the
 * function that searches for the typed keyword.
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
