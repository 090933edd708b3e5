import { computed, ref, watch } from 'vue'
import { useDeliveryPickers } from '@/components/delivery/pickers/useDeliveryPickers'
import { useOrderFormStore } from '@/store/modules/orderForm'
import { useSettingStore } from '@/store/modules/setting'
import type { OrderFormRecord } from '@/types/orderForm'
import { currentDay } from '@/utils/currentDay'
import { $toast } from '@/utils/toast'
import * as times from './expectTime'

type Times = Pick<OrderFormRecord, 'delivery_time' | 'delivery_end'>

const seconds = () => Math.floor(Date.now() / 1000)

/** The time at which the customer expects the order in the form, which is new or changes a stored one. */
export function useExpectTime({ isNew }: { isNew: boolean }) {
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

  // A time of yesterday evening isn't "今天" any more, nor is it sent.
  watch(currentDay, () => void (expected.value = times.asOfNow(expected.value, seconds())))

  /** Reads the time from the record: after an order was loaded, or when the user returns to a new order. */
  function initDeliveryTime() {
    isChosen = false
    expected.value = times.expectedOf(form.getForm, seconds())
  }

  /** The record stores the choice too, for users who leave a new order and come back. */
  function choose(chosen: times.ExpectedTime) {
    isChosen = true
    expected.value = chosen
    Object.assign(form.getForm, { delivery_time: chosen.start, delivery_end: chosen.end })
  }

  /** When the delivery type changes, the time goes back to the first entry of the picker. */
  const resetTime = () => choose(times.atOnce)

  async function pickTime() {
    // "今天" is the day on which the picker was opened.
    const openedAt = seconds()
    const picked = await openDeliveryTimeSelector({
      ...times.pickerTime(expected.value, deliveryType.value, openedAt),
      days: 10,
      dateList: ['今天'],
      firstTime: times.firstEntry(deliveryType.value),
      isInterval: Number(isPeriod.value),
    })
    choose(times.asOfNow(times.expectedFrom(picked, expected.value, openedAt), seconds()))
    if (isPeriod.value && times.isOvernight(expected.value)) {
      $toast(`结束时间小于开始时间，则结束的时间为次日${times.clock(expected.value.end)}`)
    }
  }

  /**
   * The times with which a record is saved. A stored order keeps its own times unless the user has picked others. In a
   * new one, a time that has passed since it was promised stands for "as soon as possible".
   */
  function timesToSend({ delivery_time, delivery_end }: Times): Times {
    const now = seconds()
    if (isNew) return times.timesToSend(times.asOfNow(expected.value, now), now)
    return isChosen ? times.timesToSend(expected.value, now) : { delivery_time, delivery_end }
  }

  return { timeText, pickTime, initDeliveryTime, resetTime, timesToSend }
}
