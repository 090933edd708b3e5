import { computed, onActivated, watch } from 'vue'
import { useRouter } from 'vue-router'
import { $api, showFailure } from '@/api'
import { orderRoot } from '@/api/orderRoot'
import { ownChanges } from '@/composables/ownChanges'
import { onStepBack } from '@/composables/useBack'
import { useBusEvent } from '@/composables/useBusEvent'
import { useLoad } from '@/composables/useLoad'
import { useAccountStore } from '@/store/modules/account'
import { recordOf, useOrderFormStore } from '@/store/modules/orderForm'
import { DELIVERY, SELF_PICKUP, TAKE_GOODS, type GoodsLine } from '@/types/orderForm'
import type { ShopDetail } from '@/types/shop'
import { deepClone, listOf } from '@/utils/data'
import { readJson } from '@/utils/json'
import { onThisPage, whileHere } from '@/utils/layers'
import { splitPhone } from '@/utils/phone'
import { agreeToGoOn } from './lostOrder'
import type { EditedOrder } from './orderRequest'
import { useExpectTime } from './useExpectTime'
import { useFormAddress } from './useFormAddress'
import { useFormShop } from './useFormShop'

export interface OrderFormInput {
  /** Id of the order to change, or whose goods a courier fetches; none: a new order. */
  orderId: string
  /** 9: a courier fetches goods from the customer of that order. */
  deliveryType: number | string
  /** Name of the page that opened the form. */
  refer: string
  /** The called couriers that need no question (`knownCouriers.ts`): the user was told of them before the form. */
  known: string
  /**
   * Id of the merged order that the order belongs to, with the "e" of the second back end: couriers are called for all
   * of its orders together.
   */
  mergedId: string
}

/** If there is no shop, `shop` is an empty list. */
type LoadedOrder = EditedOrder & { shop?: Partial<ShopDetail> & { name?: string } }

/** Fields that depend on each other. */
const together = [
  ['map_address', 'address', 'longitude', 'latitude', 'gcj02_longitude', 'gcj02_latitude'],
  ['phone', 'phone_ext'],
  ['delivery_type', 'delivery_time', 'delivery_end'],
]

/** A saved order names its goods `goods_name` instead of `name`, and may hold them as JSON text. */
function linesOf(goods: unknown) {
  return listOf(readJson<(GoodsLine & { goods_name?: string })[]>(goods || [])).map((line) => ({
    ...line,
    name: line.goods_name ?? line.name,
  }))
}

/** The order that staff create or change in the form: its first values, and what follows from each choice. */
export function useOrderForm({ orderId = '', deliveryType }: Partial<OrderFormInput>) {
  const form = useOrderFormStore()
  const account = useAccountStore()
  const router = useRouter()

  const isNew = !orderId
  const isCopy = !isNew && Number(deliveryType) === TAKE_GOODS
  /** The form changes an order that the service has. */
  const isStored = !isNew && !isCopy
  const root = orderRoot(orderId)

  form.takeUp(isNew)
  const shops = useFormShop({ isNew })
  const address = useFormAddress(shops)
  const time = useExpectTime({ isNew: !isStored })
  // If the last new order is still being saved when the form opens, the form later gets an empty record and a new time.
  if (isNew) {
    watch(() => form.getForm, time.initDeliveryTime, { immediate: true })
    let isAsked = false
    const begin = () => {
      if (isAsked) return
      isAsked = true
      whileHere(Promise.allSettled([form.saving]))
        .then(agreeToGoOn)
        .catch((left) => {
          isAsked = false
          showFailure(left)
        })
    }
    begin()
    // A notice may have led the user away before he has answered.
    onActivated(begin)
  }

  async function ask(): Promise<LoadedOrder> {
    if (isNew) return {}
    const path = `${root.baseUrl}/order/getEditDetail/`
    const { data } = await $api.call<LoadedOrder>(path, { id: root.orderId }, 'get')
    if (!data) return Promise.reject({})
    const order = { ...data, goods: linesOf(data.goods) }
    return isCopy ? { ...order, delivery_type: TAKE_GOODS } : order
  }
  const loaded = useLoad(ask)
  const order = () => loaded.data ?? {}

  const fieldsOf = (given: LoadedOrder) =>
    recordOf({
      ...deepClone(given),
      ...splitPhone(given.phone),
      delivery_type: Number(given.delivery_type) || DELIVERY,
      ...(!given.shop?.id && { shop_id: 0 }),
    })

  function showShop({ shop }: LoadedOrder) {
    form.shop = shop?.id ? { ...shop, title: shop.name ?? shop.title } : undefined
  }

  /** The record of the order that was loaded. When the user has left, the store holds another one. */
  let filled = form.getForm
  const changes = ownChanges(() => filled, together)
  function fill(given: LoadedOrder) {
    form.takeFields(fieldsOf(given))
    changes.begin(fieldsOf(given))
    filled = form.getForm
    showShop(given)
    time.initDeliveryTime()
  }

  /** A colleague may have changed the order while the form was open. The save must not undo that. */
  function takeNews(given: LoadedOrder) {
    const news = changes.takeNews(fieldsOf(given))
    if (form.getForm !== filled) return
    if (news.includes('shop_id')) showShop(given)
    if (news.includes('delivery_time')) time.initDeliveryTime()
  }

  // A watcher fills the form, because it ends with the page: after the user has left, no answer may change the form.
  watch(
    () => loaded.data,
    (given, former) => {
      if (!isNew && given && !former) fill(given)
    },
  )

  let asked = 0
  let answered = 0
  async function read() {
    const turn = ++asked
    const given = await ask()
    if (turn < answered) return
    answered = turn
    takeNews(given)
    loaded.data = given
  }
  const renew = () => void (isStored && loaded.data && read().catch(() => {}))
  useBusEvent('refreshOrder', (status) => status !== 'created' && renew())
  useBusEvent('appResume', renew)

  /**
   * Runs before the save. What the user hasn't changed in a stored order is sent as the service has it now, even if he
   * has left meanwhile; a new order then waits in its form.
   */
  async function settle() {
    if (isStored) await read()
    await (isStored ? shops.settle() : whileHere(shops.settle()))
  }

  const type = computed(() => Number(form.getForm.delivery_type))

  /** The delivery types to which the order can be changed. */
  const types = computed(() => {
    const { status, delivery_type } = order()
    const takeGoods = { value: TAKE_GOODS, name: '帮我取货' }
    const canTake = Number(account.getAccountDetail.is_show_take_goods) > 0
    if (canTake && status && Number(delivery_type) === TAKE_GOODS) return [takeGoods]
    return [
      { value: DELIVERY, name: '同城配送' },
      { value: SELF_PICKUP, name: '顾客自提' },
      ...(canTake && !status ? [takeGoods] : []),
    ]
  })

  function changeType(value: number) {
    form.getForm.delivery_type = value
    time.resetTime()
    // An order for self-pickup has no address: fill in the shop's. New orders ask for one instead.
    if (!isNew && value !== SELF_PICKUP && !address.hasPoint()) address.setShop()
  }

  // Empties the form only once the page has changed: a step back may just close a sheet.
  onStepBack(() => {
    // While the order is being saved, the first step back only warns. If the order is refused before the second one, the
    // user may not have seen it.
    const isHere = onThisPage()
    form.saving?.catch(() => isHere() && (form.kept ??= 'unsaved'))
    const off = router.afterEach((_to, _from, failure) => {
      off()
      if (!failure) form.giveUp()
    })
  })

  return {
    loaded,
    order,
    isNew,
    isCopy,
    isEleme: root.isEleme,
    shops,
    address,
    time,
    types,
    isPickup: computed(() => type.value === SELF_PICKUP),
    isTakeGoods: computed(() => type.value === TAKE_GOODS),
    changeType,
    settle,
    /** Sends the request that saves the order. */
    send: <T>(request: () => Promise<T>) => (isNew ? form.create(request) : changes.save(request)),
  }
}
