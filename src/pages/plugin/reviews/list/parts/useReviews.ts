import { computed, ref, shallowRef } from 'vue'
import { $api } from '@/api'
import { goodsRoot } from '@/api/orderRoot'
import { unheardReplies, withReply } from '@/components/reviews/replies'
import { ALL_SHOPS, useReviewShops } from '@/components/reviews/shops'
import { getFilterConf } from '@/components/reviews/texts'
import { useLoad } from '@/composables/useLoad'
import { joinNew, usePagedList } from '@/composables/usePagedList'
import type { Choice } from '@/types/app'
import type { Review, ReviewListParams } from '@/types/reviews'
import { listOf } from '@/utils/data'
import { service } from '@/utils/service'

interface Reply {
  data?: Review[]
  total?: number | string
}

/** The service sends up to this many reviews at a time. If fewer come, there are no more. */
const FULL_PAGE = 10

/** The reviews of some days and shops, narrowed by the filters that the service offers. */
export function useReviews() {
  const period = ref<Choice['value']>('7')
  const shop = shallowRef<Choice>(ALL_SHOPS)
  const filters = shallowRef<ReviewListParams>()
  /** How many matching reviews the service has. */
  const total = ref<number>()

  const question = computed(() => ({
    ...filters.value,
    filter_time: period.value,
    channel_id: shop.value.value,
  }))

  /** The second back end has the reviews of the platform "eleme", with ids of its own; the main one has all others. */
  const root = () => `${goodsRoot(filters.value?.filter_channel)}/reviews`

  async function getPage(page: number) {
    const asked = question.value
    const { data } = await $api.call<Reply>(`${root()}/list/`, { ...asked, page }, 'get')
    if (asked === question.value) total.value = Number(data?.total) || 0
    const rows = listOf(data?.data).map((row) =>
      withReply({
        ...row,
        // The service sends a text of digits, such as "666", as a number.
        content: String(row.content ?? ''),
        is_reply: String(row.is_reply),
      }),
    )
    rows.filter(({ is_reply }) => is_reply === '1').forEach(unheardReplies.forget)
    return { rows, isLast: rows.length < FULL_PAGE }
  }

  const list = usePagedList(getPage, { isFree: true, join: joinNew })

  function restart() {
    total.value = undefined
    return list.restart()
  }

  /** The filters tell which platform to begin with, so without them the page can't show anything. */
  const conf = useLoad(async () => {
    const { date: _, ...fields } = (await getFilterConf()).reviews_fields ?? {}
    if (!fields.source) throw {}
    service.setReviewSelectList(fields)
    filters.value = { filter_channel: fields.source.selected, is_empty: 0, is_reply: 0, score: 0, tag: 0 }
    service.setReviewListParams({ ...filters.value, channel_id: ALL_SHOPS.value })
    void restart()
    return fields
  })

  function chooseShop(row: Choice) {
    shop.value = row
    void restart()
  }

  function choosePeriod(days: Choice['value']) {
    period.value = days
    void restart()
  }

  function filter(chosen: ReviewListParams) {
    filters.value = chosen
    void restart()
  }

  return {
    period,
    shop,
    total,
    ...useReviewShops(),
    // Before the filters are known, there is nothing to load.
    list: { ...list, renew: () => filters.value && list.renew() },
    conf,
    root,
    chooseShop,
    choosePeriod,
    filter,
  }
}
