import { ref, watch } from 'vue'
import { $api } from '@/api'
import { useClaims } from '@/components/claim/useClaims'
import { useKeyword } from '@/components/kit/choices'
import { usePageInput } from '@/composables/pageInput'
import type { ClaimRecord } from '@/types/claim'
import { $toast } from '@/utils/toast'

/** Searches claims by a keyword while the user types. */
export function useClaimSearch() {
  const { order_id = '' } = usePageInput<{ order_id: string }>().value
  const { keyword, searched } = useKeyword()
  const hasSearched = ref(false)
  /** The keyword by which the claims on show were found. */
  let asked = ''

  const claims = useClaims(async (page) => {
    // Lists load again after each change that the user sends, here perhaps before anything was searched for.
    if (!asked) return []
    return (await $api.call<ClaimRecord[]>('/claim/search/', { page, keyword: asked })).data
  })

  function search() {
    if (!keyword.value) return $toast('请输入搜索内容')
    asked = keyword.value
    hasSearched.value = true
    void claims.restart()
  }

  watch(searched, search)
  // Otherwise the results for the deleted text would show again with the next letter.
  watch(keyword, (text) => {
    if (!text) hasSearched.value = false
  })
  if (order_id) {
    keyword.value = order_id
    search()
  }

  return { keyword, hasSearched, claims, search }
}
