import { computed, ref } from 'vue'
import { useDeliveryPickers } from '@/components/delivery/pickers/useDeliveryPickers'
import { useOrderFormStore } from '@/store/modules/orderForm'
import { useSettingStore } from '@/store/modules/setting'
import { $toast } from '@/utils/toast'
import * as times from './expectTime'

const seconds = () => Math.floor(Date.now() / 1000)

/** When the order of the form is expected. */
export function useExpectTime() {
  const form = useOrderFormStore()
  const settings = useSettingStore()
  const { openDeliveryTimeSelector } = useDeliveryPickers()

  const expected = ref(times.atOnce)
  let isChosen = false
  const deliveryType = computed(() => Number(form.getForm.delivery_type))
  const isPeriod = computed(() => Number(settings.getSettingConfig.time_interval) === 1)

  const timeText = computed(() =>
    times.timeText(expected.value, { deliveryType: deliveryType.value, isPeriod: isPeriod.value }, seconds()),
  )

  /** Takes the time from the record: once a loaded order's fields are in it, and when a new order is taken up again. */
  function initDeliveryTime() {
    isChosen = false
    expected.value = times.expectedOf(form.getForm, seconds())
  }

  /** The record keeps the choice, for who leaves a new order and comes back. */
  function choose(chosen: times.ExpectedTime) {
    isChosen = true
    expected.value = chosen
    Object.assign(form.getForm, { delivery_time: chosen.start, delivery_end: chosen.end })
  }

  /** Another delivery type begins with its first entry. */
  const resetTime = () => choose(times.atOnce)

  async function pickTime() {
    const picked = await openDeliveryTimeSelector({
      ...times.pickerTime(expected.value, deliveryType.value, seconds()),
      days: 10,
      dateList: ['今天'],
      firstTime: times.firstEntry(deliveryType.value),
      isInterval: Number(isPeriod.value),
    })
    choose(times.expectedFrom(picked, expected.value, seconds()))
    if (isPeriod.value && times.isOvernight(expected.value)) {
      $toast(`结束时间小于开始时间，则结束的时间为次日${times.clock(expected.value.end)}`)
    }
  }

  /** For the save. The times of a loaded order go back as they came until somebody chooses others. */
  function timesToSend() {
    const { id, delivery_time, delivery_end } = form.getForm
    const isLoaded = Number(id) !== 0
    return isLoaded && !isChosen
      ? { delivery_time, delivery_end }
      : times.timesToSend(expected.value, seconds())
  }

  return { timeText, pickTime, initDeliveryTime, resetTime, timesToSend }
}
