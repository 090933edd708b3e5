import { ref, watch } from 'vue'
import { $api } from '@/api'
import { useOrderFormStore } from '@/store/modules/orderForm'
import type { MapPlace } from '@/types/map'
import { SELF_PICKUP, type OrderFormRecord } from '@/types/orderForm'
import { listOf } from '@/utils/data'
import { hasOpenLayer, whileHere } from '@/utils/layers'
import { openSheet } from '@/utils/popup'
import { underMask } from '@/utils/toast'
import { agreeToOther } from '../lostOrder'
import { takeReceiver, type Receiver } from './receiver'

export type Candidate = Pick<MapPlace, 'name' | 'longitude' | 'latitude'>

/** Recognises name, phone and address in a text, and fills them into the order form. */
export function useRecognition(
  city: () => string | number | undefined,
  choosePlace: (place: Candidate) => void,
) {
  const store = useOrderFormStore()
  const isRecognising = ref(false)
  let newest = 0

  async function read(text: string) {
    const { data } = await $api.call<Receiver>('/order/nlpAddress/', { text, city: city() ?? '' })
    // The user may have opened a picker meanwhile: first he finishes there.
    if (hasOpenLayer()) await new Promise((resolve) => watch(hasOpenLayer, resolve, { once: true }))
    return data
  }

  /**
   * Rejects like a closed question if a newer text, another order or another page has come in between, or if the order
   * is being saved as it was.
   */
  async function ask(text: string): Promise<Receiver> {
    const request = ++newest
    const form = store.getForm
    const isOvertaken = () => request !== newest || form !== store.getForm || !!store.saving
    isRecognising.value = true
    try {
      const data = await whileHere(read(text))
      if (!isOvertaken()) return data ?? {}
    } catch (failure) {
      if (!isOvertaken()) throw failure
    } finally {
      if (request === newest) isRecognising.value = false
    }
    throw 'close'
  }

  /**
   * Fills in what was recognised, and lets the user choose the place that the address means. What he has changed since
   * the order was as in `asked` stays.
   */
  async function take(receiver: Receiver, asked?: OrderFormRecord) {
    const former = store.getForm
    await agreeToOther(receiver)
    const form = store.getForm
    const before = (form === former && asked) || { ...form }
    const isPickup = Number(form.delivery_type) === SELF_PICKUP
    const hasPlace = isPickup || form.map_address !== before.map_address
    takeReceiver(form, receiver, before)
    const { address, city_code } = receiver
    if (!address || hasPlace) return
    const query = { query: address, region: city_code }
    const { data } = await whileHere(underMask(() => $api.call<MapPlace[]>('/order/map/', query, 'get')))
    const place = await openSheet<Candidate>((sheet) => ({
      title: '请选择地址',
      component: () => import('./AddressList.vue'),
      options: { sideList: listOf(data) },
      events: { select: sheet.answer },
    }))
    choosePlace(place)
  }

  return { isRecognising, ask, take }
}
