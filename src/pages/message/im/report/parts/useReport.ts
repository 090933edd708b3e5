/*
 * Loads two sets of chat figures for the chosen shops through the IM store. Both requests read
 * `ids`, and the staff request also reads `range`, so a choice is first written to the refs and
 * then the affected figures are loaded again: a new range touches only the staff, new shops touch
 * both.
 */
import dayjs from 'dayjs'
import { computed, ref, watch } from 'vue'
import type { DateRange } from '@/components/kit/calendar'
import { useLoad } from '@/composables/useLoad'
import { useImStore } from '@/store/modules/im'
import { currentDay } from '@/utils/currentDay'
import { listOf } from '@/utils/data'

type Channels = Record<string, string>

/**
 * The end is worked out at each call: on 2026-03-15, a `from` of 2026-03-01 gives 2026-03-01 to
 * 2026-03-14.
 */
const daysUntilYesterday = (from: dayjs.Dayjs): DateRange => ({
  start_time: from.format('YYYY-MM-DD'),
  end_time: dayjs().subtract(1, 'day').format('YYYY-MM-DD'),
})

/** The periods of the staff's figures. They end yesterday, because the service counts these without today. */
export const periods = [
  { name: '昨日', range: () => daysUntilYesterday(dayjs().subtract(1, 'day')) },
  { name: '近7天', range: () => daysUntilYesterday(dayjs().subtract(8, 'day')) },
  { name: '本月', range: () => daysUntilYesterday(dayjs().startOf('month')) },
  { name: '自定义' },
]

/** Chat figures: `overview` has totals with their change since yesterday, `staff` each person's in a period. */
export function useReport() {
  const im = useImStore()
  const channels = ref<Channels>()
  const range = ref(periods[0]!.range!())
  // Before a choice the request carries `[0]`; a choice without entries gives an empty list
  // instead.
  const ids = computed(() => (channels.value ? Object.keys(channels.value) : [0]))

  const overview = useLoad(async () => (await im.Merchant(ids.value)).data ?? {})
  watch(currentDay, overview.load)
  const staff = useLoad(async () => {
    const { start_time: start_date, end_time: end_date } = range.value
    const { data } = await im.MerchantAccount({ channel_id: ids.value, start_date, end_date })
    return listOf(data)
  })

  function chooseRange(chosen: DateRange) {
    range.value = chosen
    void staff.load()
  }

  function chooseChannels(chosen: Channels) {
    channels.value = chosen
    void staff.load()
    void overview.load()
  }

  return { channels, overview, staff, chooseRange, chooseChannels }
}
