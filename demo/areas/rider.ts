import { area } from '../service'
import { CAPACITY, couriersOf, seedFrequentRiders, seedRiders } from '../seed/riders'

/** Whoever carries orders: the merchant's own riders, couriers of providers, and people who help out. */
export default area(({ main }) => {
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
})
