import { service } from './service'
import { Statistic } from './statistic'

type Id = string | number

function count(location: string, id: Id, action: string) {
  Statistic.eventTrig('advert', { action: `advert__${location}__${id}__${action}` })
}

/** Counts each call as `pv`, and the first one for a `location` also as `uv`. */
function countSeen(location: string, id: Id, action: string) {
  count(location, id, `${action}_pv`)
  const seen = service.getAdvert() as Record<string, Id>
  if (seen[location]) return
  service.setAdvert({ ...seen, [location]: id })
  count(location, id, `${action}_uv`)
}

/** Reports to the usage statistics when adverts and notices are seen, tapped and closed. */
export const Advert = {
  view: (location: string, id: Id) => countSeen(location, id, 'view'),
  click: (location: string, id: Id) => countSeen(location, id, 'click'),
  close: (location: string, id: Id) => count(location, id, 'close'),
}
