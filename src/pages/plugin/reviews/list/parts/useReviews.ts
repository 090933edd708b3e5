import { ref, shallowRef } from 'vue'
import { $api } from '@/api'
import { goodsRoot } from '@/api/orderRoot'
import { isSame } from '@/components/reviews/replies'
import { ALL_SHOPS, useReviewShops } from '@/components/reviews/shops'
import { getFilterConf } from '@/components/reviews/texts'
import { useFresh } from '@/composables/listChanges'
import { useBusEvent } from '@/composables/useBusEvent'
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

/** A shorter page is the last one. */
const FULL_PAGE = 10

/** The reviews of some days and shops, narrowed by the filters that the service offers. */
export function useReviews() {
  const period = ref<Choice['value']>('7')
  const shop = shallowRef<Choice>(ALL_SHOPS)
  const filters = shallowRef<ReviewListParams>()
  /** How many there are on the service. */
  const total = ref<number>()

  /** Reviews of one platform have a back end of their own, with its own ids. */
  const root = () => `${goodsRoot(filters.value?.filter_channel)}/reviews`

  async function getPage(page: number) {
    const query = { ...filters.value, filter_time: period.value, channel_id: shop.value.value, page }
    const { data } = await $api.call<Reply>(`${root()}/list/`, query, 'get')
    const rows = listOf(data?.data).map((row) => ({
      ...row,
      // Who writes "666" sends a number.
      content: String(row.content ?? ''),
      is_reply: String(row.is_reply),
    }))
    return { rows, isLast: rows.length < FULL_PAGE, total: Number(data?.total) || 0 }
  }

  const list = usePagedList(getPage, { isFree: true, join: joinNew })
  const { rows, setRows } = list

  async function load(ask: typeof list.next) {
    const page = await ask()
    if (page) total.value = page.total
    return page
  }

  /** A row may still offer to reply to what was answered. */
  let isOld = false
  useBusEvent('reviewAnswered', () => void (isOld = true))

  function restart() {
    isOld = false
    total.value = undefined
    return load(list.restart)
  }

  /** Without it nobody knows which platform to begin with. */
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

  /** The reply page mostly leaves there what it has answered. */
  useFresh(() => {
    if (isOld) return void restart()
    const last = service.getReviewReplyCard()
    const { is_reply, reply_content, reply_time } = last
    const answered = rows.value.find((row) => isSame(row, last))
    if (is_reply !== '1' || answered?.is_reply !== '2') return
    const row = { ...answered, is_reply, reply_content, reply_time }
    setRows(rows.value.map((each) => (each === answered ? row : each)))
  })

  return {
    period,
    shop,
    total,
    ...useReviewShops(),
    list: { ...list, reload: () => load(list.reload), next: () => load(list.next) },
    conf,
    root,
    restart,
    chooseShop,
    choosePeriod,
    filter,
  }
}
