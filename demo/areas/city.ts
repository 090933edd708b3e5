/*
 * Serves the cities with their letters and codes, leaving `common` empty.
 */
import { cityList } from '../seed/cities'
import { area } from '../service'

export default area(({ main }) => {
  main.post('/city/getSortCityList/', () => ({
    common: [],
    list: cityList.map(({ letter, name, code }) => ({ letter, name, code })),
  }))
})
