import { $api } from '@/api'
import type { Choice } from '@/types/app'
import { listOf } from '@/utils/data'

/** Until one of the online shops is chosen. */
export const ALL_SHOPS: Choice = { name: '全部店铺', value: 0 }

export const getReviewShops = async () => listOf((await $api.call<Choice[]>('/reviews/reviewChannel/')).data)
