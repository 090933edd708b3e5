import { deliveryOf } from '../orderList'
import { refuse } from '../reply'
import { area } from '../service'
import { CAPACITY, couriersOf, seedFrequentRiders, seedRiders } from '../seed/riders'

/** Yuan for so many more kilograms. */
function weightFee(weight = '') {
  if (Number(weight) > 30) return { amount: 0, error_tips: '最多可加30千克' }
  return { amount: Number(weight) * 2 }
}

/** Whoever carries orders: the merchant's own riders, couriers of providers, and people who help out. */
export default area(({ main, orders }) => {
  main.post('/rider/dispatch/', ({ fields, merchant }) =>
    merchant
      .part(seedRiders)
      .filter((rider) => String(rider.shop_id) === fields.shop_id && rider.load < CAPACITY)
      .filter(({ name, phone }) => `${name} ${phone}`.includes(fields.keyword ?? ''))
      .sort((a, b) => a.distance - b.distance)
      .map(({ id, name, distance, load }) => ({
        id,
        name,
        first_word: name.slice(0, 1),
        distance,
        number: CAPACITY - load,
        state: load ? '' : '空闲',
      })),
  )

  /** A scanned code belongs to one of them. */
  main.get('/appoint/shop/', ({ fields: { tag = '', shop_id = '', code } }) => {
    const couriers = couriersOf(tag, shop_id)
    return code ? [couriers[code.length % couriers.length]] : couriers
  })

  main.post('/delivery/getRiders/', ({ fields, merchant }) =>
    merchant.part(seedFrequentRiders).filter(({ shop_id }) => String(shop_id) === fields.shop_id),
  )

  main.post('/delivery/clearRiders/', ({ fields, merchant }) => {
    const riders = merchant.part(seedFrequentRiders)
    const ids = fields.ids ? fields.ids.split(',') : riders.map(({ id }) => String(id))
    riders.splice(0, riders.length, ...riders.filter(({ id }) => !ids.includes(String(id))))
    return {}
  })

  orders.post('/delivery/getAddWeightFee/', (call) => {
    deliveryOf(call, call.fields.delivery_id)
    return weightFee(call.fields.weight)
  })

  orders.post('/delivery/payAddWeightFee/', (call) => {
    const { delivery } = deliveryOf(call, call.fields.delivery_id)
    const { amount, error_tips } = weightFee(call.fields.weight)
    if (!amount || amount !== Number(call.fields.amount)) throw refuse(error_tips ?? '价格已变化，请重新选择')
    delivery.send_fee += amount * 100
  })
})
