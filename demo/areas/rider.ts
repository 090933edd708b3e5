import { CAPACITY, seedRiders } from '../seed/riders'
import { area } from '../service'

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
})
