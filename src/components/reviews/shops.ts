import { ref, watch } from 'vue'
import { $api } from '@/api'
import { useLoad } from '@/composables/useLoad'
import type { Choice } from '@/types/app'
import { listOf } from '@/utils/data'

/** Until one of the online shops is chosen. */
export const ALL_SHOPS: Choice = { name: '全部店铺', value: 0 }

/** The online shops to choose from in the title bar. A list that could not be read is asked for again when it is opened. */
export function useReviewShops() {
  const shops = useLoad(async () => listOf((await $api.call<Choice[]>('/reviews/reviewChannel/')).data))
  const isChoosing = ref(false)
  watch(isChoosing, (isOpen) => isOpen && shops.isFailed && void shops.load())
  return { shops, isChoosing }
}
