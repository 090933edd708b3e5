import { computed, ref, shallowRef } from 'vue'
import { defineStore } from 'pinia'
import { $api } from '@/api'
import { orderRoot } from '@/api/orderRoot'
import type { Order } from '@/types/order'
import type { FormShop, OrderFormRecord } from '@/types/orderForm'
import { splitPhone } from '@/utils/mobile'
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
  shop?: FormShop
}

/** The one order that is being made by hand. It outlives its page, a logout too: nobody types it twice. */
export const useOrderFormStore = defineStore('orderForm', () => {
  const record = ref(template())
  /** The dispatch shop as it was chosen; nothing until then. */
  const shop = shallowRef<FormShop>()
  /** Who is making it. */
  let owner = ''
  /** What others on this phone have left half typed. */
  const drafts = new Map<string, Draft>()
  const orderDetail = ref<Partial<Order>>({})

  const getForm = computed(() => record.value)

  function resetForm() {
    record.value = template()
    shop.value = undefined
  }

  /** For whoever opens the form: a new order is the one that he has left, unless that was an order to change. */
  function takeUp(isNew: boolean) {
    const user = `${service.getMerchantInfo().id}-${service.getAccountInfo().id}`
    if (user !== owner) {
      drafts.set(owner, { record: record.value, shop: shop.value })
      const own = drafts.get(user) ?? { record: template() }
      record.value = own.record
      shop.value = own.shop
      owner = user
    }
    if (isNew && Number(record.value.id) !== 0) resetForm()
  }

  const takeFields = (given: object) => void takeInto(record.value, given)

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
    record,
    shop,
    orderDetail,
    getForm,
    resetForm,
    takeUp,
    takeFields,
    setOrderDetail,
    initOrderDetail,
  }
})
