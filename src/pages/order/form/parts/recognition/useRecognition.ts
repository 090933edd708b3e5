import { ref } from 'vue'
import { $api } from '@/api'
import { useOrderFormStore } from '@/store/modules/orderForm'
import type { MapPlace } from '@/types/map'
import { listOf } from '@/utils/data'
import { whileHere } from '@/utils/layers'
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

  /** Rejects like a closed question if a newer text, another order or another page has come in between. */
  async function ask(text: string): Promise<Receiver> {
    const request = ++newest
    const form = store.getForm
    const isOvertaken = () => request !== newest || form !== store.getForm
    isRecognising.value = true
    try {
      const fields = { text, city: city() ?? '' }
      const { data } = await whileHere($api.call<Receiver>('/order/nlpAddress/', fields))
      if (!isOvertaken()) return data ?? {}
    } catch (failure) {
      if (!isOvertaken()) throw failure
    } finally {
      if (request === newest) isRecognising.value = false
    }
    throw 'close'
  }

  /** Fills in what was recognised, and lets the user choose the place that the address means. */
  async function take(receiver: Receiver) {
    await agreeToOther(receiver)
    takeReceiver(store.getForm, receiver)
    const { address, city_code } = receiver
    if (!address) return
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
