import dayjs from 'dayjs'
import { ref, shallowRef, watch } from 'vue'
import { $api } from '@/api'
import { rangeOf, type DateRange } from '@/components/kit/calendar'
import type { Figure } from '@/components/kit/figure'
import { readSeries } from '@/components/kit/series'
import { ALL_SHOPS, useReviewShops } from '@/components/reviews/shops'
import { useLoad } from '@/composables/useLoad'
import type { Choice } from '@/types/app'
import { listOf } from '@/utils/data'

export interface ReviewFigure extends Figure {
  /** The change since the day before. */
  basis?: number
}

interface TagCount {
  name: string
  value: number
}

const days = (from: dayjs.Dayjs, to: dayjs.Dayjs): DateRange => ({
  start_time: from.format('YYYY-MM-DD'),
  end_time: to.format('YYYY-MM-DD'),
})

export const periods = [
  // The service compares yesterday with the day before, so the range has to begin on that day.
  { name: '昨日', range: () => days(dayjs().subtract(2, 'day'), dayjs().subtract(1, 'day')) },
  { name: '本月', range: () => days(dayjs().startOf('month'), dayjs().endOf('month')) },
  { name: '过去30天', range: () => rangeOf('last_month') },
  { name: '自定义' },
]

export const measures = [
  { value: 'score', name: '平均星级分' },
  { value: 'total_number', name: '新增评价数' },
  { value: 'good_number', name: '新增好评数' },
  { value: 'bad_number', name: '新增差评数' },
]

/** The review figures of all shops, or of one, in a period. Choosing the same again reloads them. */
export function useReviewStats() {
  const shop = shallowRef(ALL_SHOPS)
  const range = shallowRef(periods[0]!.range!())
  const measure = ref<Choice['value']>(measures[0]!.value)
  /** 0: the good tags, 1: the bad ones. */
  const direction = ref(0)

  async function ask<T>(path: string, extra = {}) {
    const query = { ...extra, channel_id: shop.value.value, ...range.value }
    return (await $api.call<T>(path, query, 'get')).data
  }

  /** When these change, the blocks are emptied, so that no figures stand under the wrong shop or period. */
  const choice = () => [shop.value, range.value]
  const trend = useLoad(
    async () => readSeries(await ask('/reviews/report/', { type: measure.value })),
    () => [choice(), measure.value],
  )
  const summary = useLoad(async () => {
    const figures = await ask<ReviewFigure[]>('/reviews/summary/')
    return figures ? listOf(figures) : null
  }, choice)
  const tags = useLoad(async () => listOf(await ask<TagCount[][]>('/reviews/top/')), choice)
  const { shops, isChoosing } = useReviewShops()
  watch(choice, shops.load)
  watch(direction, tags.load)

  return { shop, range, measure, direction, trend, summary, tags, shops, isChoosing }
}
