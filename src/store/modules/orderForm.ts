import { computed, reactive, ref, shallowReactive, shallowRef } from 'vue'
import { defineStore } from 'pinia'
import { $api } from '@/api'
import { orderRoot } from '@/api/orderRoot'
import type { Order } from '@/types/order'
import type { FormShop, OrderFormRecord } from '@/types/orderForm'
import { splitPhone } from '@/utils/phone'
import { service } from '@/utils/service'

/** Where an order goes, before that is told. */
export const noPlace = {
  map_address: '',
  address: '',
  longitude: 0,
  latitude: 0,
  gcj02_longitude: 0,
  gcj02_latitude: 0,
}

const template = (): OrderFormRecord => ({
  id: 0,
  shop_id: 0,
  city: 0,
  channel_id: 0,
  remark_id: 0,
  extend_code: '',
  real_name: '',
  nick_name: '',
  send_time: '',
  delivery_type: 0,
  delivery_time: 0,
  delivery_end: 0,
  phone: '',
  phone_ext: '',
  phone_extend: '',
  ...noPlace,
  use_gcj02: 0,
  total_price: 0,
  user_remark: '',
  system_remark: 0,
  is_hand: 0,
  invoice_title: 0,
  taxer_id: 0,
  pay_type: 0,
  goods: [],
  extra: [],
  auto_confirm: 0,
  parts: '',
  tablet: '',
  card: '',
  candle: '',
})

/** Takes over only the fields that the record has. What the service leaves open stays as it was. */
function takeInto(record: OrderFormRecord, given: object) {
  for (const [field, value] of Object.entries(given)) {
    if (field in record && value !== undefined) record[field] = value
  }
  return record
}

/** What the form holds of an order before anybody has changed it. */
export const recordOf = (order: object) => takeInto(template(), order)

interface Draft {
  record: OrderFormRecord
  /** The dispatch shop as it was chosen; nothing until then. */
  shop?: FormShop
  /** Its save, until that is answered. */
  saving?: Promise<unknown>
  /** A save had no answer: the order may exist, or not. */
  isLost?: boolean
}

const begin = () => shallowReactive<Draft>({ record: reactive(template()), shop: undefined })

/**
 * The order that the form on show makes or changes. A new one outlives its page, a logout too: nobody types it twice. It
 * goes only once it is known to be saved, or is given up.
 */
export const useOrderFormStore = defineStore('orderForm', () => {
  const draft = shallowRef(begin())
  /** The new orders on this phone, by who makes them. */
  const drafts = new Map<string, Draft>()
  const orderDetail = ref<Partial<Order>>({})

  const getForm = computed(() => draft.value.record)
  const shop = computed({
    get: () => draft.value.shop,
    set: (chosen) => void (draft.value.shop = chosen),
  })

  const resetForm = (of = draft.value) => void Object.assign(of, begin())

  /** For whoever opens the form: a new order is the one that he has left, an order to change is loaded anew. */
  function takeUp(isNew: boolean) {
    const user = `${service.getMerchantInfo().id}-${service.getAccountInfo().id}`
    draft.value = (isNew && drafts.get(user)) || begin()
    draft.value.isLost = false
    if (isNew) drafts.set(user, draft.value)
  }

  /** For whoever steps back. */
  function giveUp() {
    const { saving, isLost } = draft.value
    if (!saving && !isLost) resetForm()
  }

  /** Sends the order on show. */
  async function save<T>(send: () => Promise<T>) {
    const sent = draft.value
    try {
      sent.saving = send()
      const reply = (await sent.saving) as T
      resetForm(sent)
      return reply
    } catch (error) {
      sent.isLost = error === 'close'
      throw error
    } finally {
      sent.saving = undefined
    }
  }

  const takeFields = (given: object) => void takeInto(getForm.value, given)

  function setOrderDetail(order: Partial<Order> = {}) {
    orderDetail.value = order
  }

  async function initOrderDetail(id: string | number) {
    const { baseUrl, orderId, isEleme } = orderRoot(id)
    const path = isEleme ? '/order/order/' : '/order/detail/'
    const { data } = await $api.call<Order>(`${baseUrl}${path}`, { id: orderId }, 'get')
    if (!data) return Promise.reject()
    const order = { ...data, ...splitPhone(data.phone) }
    setOrderDetail(order)
    return order
  }

  return {
    orderDetail,
    getForm,
    shop,
    /** Of the order on show, which may have been sent on an earlier visit. */
    saving: computed(() => draft.value.saving),
    resetForm,
    takeUp,
    giveUp,
    save,
    takeFields,
    setOrderDetail,
    initOrderDetail,
  }
})
