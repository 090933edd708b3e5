/*
 * Edits the weekdays and periods of sale directly in the `times` record of the shared form, so
 * there is no separate step to apply them. Days are stored as seven flags from Monday to Sunday,
 * and periods as texts such as "08:00-12:00", with an empty text for one not set yet.
 */
import { computed, ref } from 'vue'
import MultiGrid from '@/components/goods/property/MultiGrid.vue'
import { pickTimeRange } from '@/composables/pickers'
import { useGoodsFormStore } from '@/store/modules/goodsForm'
import { level } from '@/styles/tokens'
import { openSheet } from '@/utils/popup'
import { $toast } from '@/utils/toast'
import { fillTimes } from '../goodsRecord'

const weekdays = ['周一', '周二', '周三', '周四', '周五', '周六', '周日'].map((name, at) => ({
  name,
  value: at + 1,
}))

/** The weekdays and periods in which the goods item is on sale. */
export function useSaleTimes() {
  const { form } = useGoodsFormStore()
  // Must come before `times` is taken from the form: the functions below change that object, and a
  // later replacement would cut them off from the form.
  form.times = fillTimes(form.times)
  const { times } = form

  // Flags go by position: 1,0,0,0,0,0,1 gives 周一、周日. A missing flag counts as off.
  const chosenDays = computed(() => weekdays.filter((_day, at) => Number(times.days[at]) > 0))
  const dayNames = computed(() => chosenDays.value.map(({ name }) => name).join('、'))

  async function chooseDays() {
    const values = await openSheet<unknown[]>((sheet) => {
      // Starts with the current days, so confirming without a change keeps them.
      let chosen: unknown[] = chosenDays.value.map(({ value }) => value)
      return {
        id: 'page-popup',
        title: '选择可售周期',
        component: MultiGrid,
        options: {
          options: weekdays,
          option: chosen,
          buttons: [{ text: '确认', class: 'primary', cb: () => sheet.answer(chosen) }],
        },
        events: { select: (picked: unknown[]) => void (chosen = picked) },
        showFooter: true,
        zIndex: level.delivery,
      }
    })
    // The values 1 and 7 become 1,0,0,0,0,0,1.
    times.days = weekdays.map(({ value }) => Number(values.includes(value)))
  }

  async function choosePeriod(index: number) {
    const [from, until] = (times.times[index] || '00:00-00:00').split('-')
    const [start, end] = await pickTimeRange({
      steps: [
        { title: '开始时间', value: from },
        { title: '结束时间', value: until },
      ],
    })
    // Compares texts, which follows the clock while hours have two digits: "09:30" < "10:00".
    // Equal times and periods past midnight are refused, and the old period stays.
    if (end! <= start!) return $toast('结束时间不应该设置比开始时间小')
    times.times[index] = `${start}-${end}`
  }

  /** A key for each period, because periods can be equal: a second tap on "删除" must not hit the next one. */
  const keys = ref(times.times.map(() => Symbol()))

  function addPeriod() {
    times.times.push('')
    keys.value.push(Symbol())
  }
  function removePeriod(index: number) {
    // The last period is emptied instead, so one row and its key remain.
    if (times.times.length === 1) return (times.times = [''])
    times.times.splice(index, 1)
    keys.value.splice(index, 1)
  }

  return { form, keys, dayNames, chooseDays, choosePeriod, addPeriod, removePeriod }
}
