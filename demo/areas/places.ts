import { cities, distance, type Place, places, position } from '../seed/places'
import { area } from '../service'

/** How far a place can be to be found as nearby, in metres. */
const NEARBY = 10_000

/** Finds places, for the built-in map and for clients that leave the search to the service. */
export default area(({ app, main }) => {
  main.get('/order/map/', ({ fields: { query = '', region = '' } }) =>
    query
      ? placesNamed(query)
          .sort((a, b) => Number(isIn(b, region)) - Number(isIn(a, region)))
          .map(shown)
      : [],
  )

  app.get('/demo/places/', (context) => {
    const { keyword = '', city = '', province = '', longitude, latitude } = context.req.query()
    const matching = placesNamed(keyword)
    const at = longitude && latitude ? position(Number(longitude), Number(latitude)) : undefined

    const sorted = at
      ? matching.sort((a, b) => distance(a, at) - distance(b, at))
      : matching.sort((a, b) => Number(isIn(b, city)) - Number(isIn(a, city)))
    const [first] = sorted
    const centre = at ?? (city ? sorted.find((place) => isIn(place, city)) : first)
    const found = at ? sorted.filter((place) => distance(place, at) < NEARBY) : sorted
    return context.json({
      pois: found.slice(0, 20).map(shown),
      province: at ? first?.province : province || first?.province,
      city: at ? first?.city : city || first?.city,
      address: at && first ? `${first.city}${first.address}` : '',
      longitude: centre?.gcj02_longitude,
      latitude: centre?.gcj02_latitude,
    })
  })
})

/** Places whose name or address holds the keyword. A whole address finds its place, or its street. */
function placesNamed(keyword: string) {
  const named = places.filter(
    ({ name, address }) => name.includes(keyword) || address.includes(keyword) || keyword.includes(name),
  )
  return named.length
    ? named
    : places.filter(({ address }) => keyword.includes(address.replace(/^.*?区|\d+号$/g, '')))
}

/** A place with its GCJ-02 coordinates only, under the names that maps use. */
const shown = ({ gcj02_longitude, gcj02_latitude, ...place }: Place) => ({
  ...place,
  longitude: gcj02_longitude,
  latitude: gcj02_latitude,
})

/** `city` is a city's name or its code. */
const isIn = (place: Place, city: string) =>
  !!city && (place.city.startsWith(city) || cities[city]?.name === place.city)
