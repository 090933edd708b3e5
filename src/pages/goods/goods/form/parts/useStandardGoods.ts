import { useRouter } from 'vue-router'
import { makeFrom } from '@/components/goods/standardGoods'
import { pageInput } from '@/composables/pageInput'
import { usePageEnd } from '@/composables/useBack'
import { useLoad } from '@/composables/useLoad'
import type { GoodsItem } from '@/types/goods'

type Id = GoodsItem['id']

/**
 * Makes a goods of a standard one, whose form then takes this page's place in the history: after a reload, or a step back
 * to it, it opens instead of being made again.
 */
export function useStandardGoods(standardId: Id) {
  const router = useRouter()
  let id: Id
  const open = usePageEnd(() => router.replace(pageInput('goodsForm', { id })))

  // A reload before the answer loses that, but not what stands in the history.
  const key = String(standardId)
  const wasAsked = history.state?.madeOf === key
  history.replaceState({ ...history.state, madeOf: key }, '')

  return useLoad(async () => {
    id = await makeFrom(standardId, wasAsked)
    open()
  })
}
