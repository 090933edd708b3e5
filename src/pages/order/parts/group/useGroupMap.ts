import shopIcon from '@/assets/images/marker_shop.svg'
import { useMap } from '@/composables/map/useMap'
import { useMapView, type OpenedMap } from '@/composables/map/useMapView'
import type { MapOrder } from '@/types/group'
import type { MapMarker } from '@/types/map'
import { listOf } from '@/utils/data'
import { keepLoaded } from '@/utils/lazy'
import './orderMark.css'

/** Puts the orders above the shop's pin and everything else on the map. */
const TOP = 100_000_000

interface Mark {
  order: MapOrder
  marker: MapMarker
  label: HTMLElement
}

function element(name: string, text = '', ...children: Node[]) {
  const made = document.createElement(name)
  made.append(text, ...children)
  return made
}

function labelOf({ sn, is_subscribe, order_tags }: MapOrder) {
  const tags = listOf(order_tags).map(({ abbr }) => element('small', abbr))
  const label = element('button', '', element('span', `#${sn ?? ''}`, ...tags))
  label.setAttribute('role', 'checkbox')
  label.className = `order-mark${Number(is_subscribe) > 0 ? ' subscribe' : ''}`
  return label
}

/** The map in the element with this id, with a shop and the orders that wait there. */
export function useGroupMap(id: string, onTap: (order: MapOrder) => void) {
  const { pointOf } = useMap()
  let marks: Mark[] = []

  const start = keepLoaded(useMapView(id))
  let view: OpenedMap | undefined

  /** Clears the map and centres it on a shop. Rejects if the map can't be loaded. */
  async function show(shop: object) {
    view = await start()
    const { tools, map } = view
    marks = []
    tools.clearOverlays({ map })
    const point = pointOf(shop)
    if (!point) return
    tools.setZoomAndCenter({ longitude: point.lng, latitude: point.lat })
    tools.addMarker({ map, ...point, icon: shopIcon })
  }

  function draw(orders: MapOrder[]) {
    const { tools, map } = view!
    marks = orders.flatMap((order, at) => {
      const point = pointOf(order)
      if (!point) return []
      const label = labelOf(order)
      const marker = tools.addMarker({ map, ...point, content: label, extData: order, zIndex: TOP - at })
      marker.onTap(() => onTap(order))
      return { order, marker, label }
    })
    if (!marks.length) return
    tools.setViewport({
      map,
      overlays: marks.map(({ marker }) => marker),
      points: marks.map(({ order }) => tools.getPoint(pointOf(order)!)),
      // Labels stand above their points, and the search bar covers the top of the map.
      marginTop: 105,
      marginLeft: 60,
      marginRight: 60,
      // The panel with the merged orders covers this part of the map.
      marginBottom: 240,
    })
  }

  const markOf = ({ id: order }: Pick<MapOrder, 'id'>) =>
    marks.find((mark) => String(mark.order.id) === String(order))

  return {
    show,
    draw,
    find: (sn: string) => marks.find(({ order }) => String(order.sn) === sn)?.order,
    select(ids: string[]) {
      for (const { order, label } of marks) {
        label.setAttribute('aria-checked', String(ids.includes(String(order.id))))
      }
    },
    /** Moves an order's label below the others, so that a label hidden by it can be tapped. */
    lower(order: MapOrder) {
      const mark = markOf(order)
      if (mark) mark.marker.zIndex -= marks.length
    },
    center(order: MapOrder) {
      const point = pointOf(order)
      if (view && point) view.tools.setCenter({ map: view.map, ...point })
    },
    hide(orders: Pick<MapOrder, 'id'>[]) {
      const hidden = orders.map(markOf)
      for (const mark of hidden) mark?.marker.hide()
      marks = marks.filter((mark) => !hidden.includes(mark))
    },
  }
}
