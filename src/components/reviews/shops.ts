import { ref, watch } from 'vue'
import { $api } from '@/api'
import { useLoad } from '@/composables/useLoad'
import type { Choice } from '@/types/app'
import { listOf } from '@/utils/data'

/** Selected until the user picks an online shop. */
export const ALL_SHOPS: Choice = { name: '全部店铺', value: 0 }

/** The online shops to choose from in the title bar. If loading has failed, opening the list tries again. */
export function useReviewShops() {
  const shops = useLoad(async () => listOf((await $api.call<Choice[]>('/reviews/reviewChannel/')).data))
  const isChoosing = ref(false)
  watch(isChoosing, (isOpen) => isOpen && shops.isFailed && void shops.load())
  return { shops, isChoosing }
}
