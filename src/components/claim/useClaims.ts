import { useFresh } from '@/composables/useFresh'
import { usePagedList } from '@/composables/usePagedList'
import type { ClaimRecord } from '@/types/claim'
import { listOf } from '@/utils/data'

/** The service sends up to this many claims at a time. If fewer come, there are no more. */
const FULL_PAGE = 10

/** A list of claims that loads more while the user scrolls. */
export function useClaims(ask: (page: number) => Promise<ClaimRecord[] | undefined>) {
  async function getPage(page: number) {
    const claims = listOf(await ask(page))
    return {
      rows: claims.map((claim) => ({ ...claim, id: claim.apply_no })),
      isLast: claims.length < FULL_PAGE,
    }
  }
  const claims = usePagedList(getPage, { isFree: true })
  useFresh(claims.renew)
  return claims
}
