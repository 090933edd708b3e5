import { computed, reactive, ref, shallowReactive, shallowRef } from 'vue'
import { defineStore } from 'pinia'
import { $api, isUnanswered } from '@/api'
import { orderRoot } from '@/api/orderRoot'
import type { Order } from '@/types/order'
import type { FormShop, OrderFormRecord } from '@/types/orderForm'
import { onThisPage } from '@/utils/layers'
import { splitPhone } from '@/utils/phone'
import { service } from '@/utils/service'

/** The address fields of an order before an address is entered. */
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

/** Copies only fields that `record` has. A field that is undefined in `given` keeps its value. */
function takeInto(record: OrderFormRecord, given: object) {
  for (const [field, value] of Object.entries(given)) {
    if (field in record && value !== undefined) record[field] = value
  }
  return record
}

/** The form's fields for an order before the user has changed anything. */
export const recordOf = (order: object) => takeInto(template(), order)

interface Draft {
  record: OrderFormRecord
  /** The dispatch shop; undefined until the user has chosen one. */
  shop?: FormShop
  /** The running save request, until the service answers. */
  saving?: Promise<unknown>
  /**
   * Why the next new order begins with a question. 'unsaved': this one was refused, or not sent, after its user had
   * left or begun to leave. 'lost': no answer came, so that it may or may not exist.
   */
  kept?: 'unsaved' | 'lost'
}

const begin = () => shallowReactive<Draft>({ record: reactive(template()), shop: undefined, kept: undefined })

/**
 * The order in the form on show. A new order is kept when its page closes, even after a logout, so that
 * nobody has to type it twice. It is deleted only when it is known to be saved, or when the user gives it up.
 */
export const useOrderFormStore = defineStore('orderForm', () => {
  const draft = shallowRef(begin())
  /** Unfinished new orders on this phone, by merchant and account. */
  const drafts = new Map<string, Draft>()
  const orderDetail = ref<Partial<Order>>({})

  const getForm = computed(() => draft.value.record)
  const shop = computed({
    get: () => draft.value.shop,
    set: (chosen) => void (draft.value.shop = chosen),
  })
  const kept = computed({
    get: () => draft.value.kept,
    set: (why) => void (draft.value.kept = why),
  })

  const resetForm = (of = draft.value) => void Object.assign(of, begin())

  /**
   * Called when the form opens. A new order continues with what this account left unfinished; an order to be
   * changed is loaded again.
   */
  function takeUp(isNew: boolean) {
    const user = `${service.getMerchantInfo().id}-${service.getAccountInfo().id}`
    draft.value = (isNew && drafts.get(user)) || begin()
    if (isNew) drafts.set(user, draft.value)
  }

  /** Called when the user steps back from the form: empties it, unless he may believe that the order is saved. */
  function giveUp() {
    const { saving, kept } = draft.value
    if (!saving && !kept) resetForm()
  }

  /** Sends the request that creates the order on show, as a part of `save`. */
  async function create<T>(request: () => Promise<T>) {
    const sent = draft.value
    try {
      return await request()
    } catch (error) {
      if (isUnanswered(error)) sent.kept = 'lost'
      throw error
    }
  }

  /** Saves the order on show. */
  async function save<T>(send: () => Promise<T>) {
    const sent = draft.value
    const isHere = onThisPage()
    try {
      sent.saving = send()
      const reply = (await sent.saving) as T
      resetForm(sent)
      return reply
    } catch (error) {
      // An answer to a later try doesn't tell what became of the one without an answer.
      if (sent.kept !== 'lost') sent.kept = isHere() ? undefined : 'unsaved'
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
    /** The running save of the order on show, which may have begun on an earlier visit to the form. */
    saving: computed(() => draft.value.saving),
    kept,
    resetForm,
    takeUp,
    giveUp,
    create,
    save,
    takeFields,
    setOrderDetail,
    initOrderDetail,
  }
})
