import { cities, distance, type Place, places, position } from '../seed/places'
import { area } from '../service'

/** What the built-in map looks up. */
export default area(({ app }) => {
  app.get('/demo/places/', (context) => {
    const { keyword = '', city = '', province = '', longitude, latitude } = context.req.query()
    const matching = places.filter(({ name, address }) => name.includes(keyword) || address.includes(keyword))
    const at = longitude && latitude ? position(Number(longitude), Number(latitude)) : undefined

    const sorted = at
      ? matching.sort((a, b) => distance(a, at) - distance(b, at))
      : matching.sort((a, b) => Number(isIn(b, city)) - Number(isIn(a, city)))
    const [first] = sorted
    const centre = at ?? sorted.find((place) => isIn(place, city)) ?? first
    return context.json({
      pois: sorted.slice(0, 20).map(({ gcj02_longitude, gcj02_latitude, ...place }) => ({
        ...place,
        longitude: gcj02_longitude,
        latitude: gcj02_latitude,
      })),
      province: at ? first?.province : province || first?.province,
      city: at ? first?.city : city || first?.city,
      address: at && first ? `${first.city}${first.address}` : '',
      longitude: centre?.gcj02_longitude,
      latitude: centre?.gcj02_latitude,
    })
  })
})

/** A city is named, or given by its code. */
const isIn = (place: Place, city: string) =>
  !!city && (place.city.startsWith(city) || cities[city]?.name === place.city)
