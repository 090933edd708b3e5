import type { HistoryCustomer } from '@/types/orderForm'
import { splitPhone } from '@/utils/phone'
import type { DemoOrder } from '../orders'
import { accessShops } from '../rights'
import { places } from '../seed/places'
import { area, type Call } from '../service'

/** Orders whose customers staff have removed from the customer history. A later order brings them back. */
const seedForgotten = () => new Set<DemoOrder>()

/** Customers are told apart by phone number, without the extension that a platform lends for one order. */
const userOf = ({ phone }: DemoOrder) => splitPhone(phone).phone

function rememberedOrders({ merchant, account, fields: { city_code } }: Call) {
  const shops = accessShops(merchant, account)
    .filter(({ city }) => !Number(city_code) || city === city_code)
    .map(({ id }) => id)
  const forgotten = merchant.part(seedForgotten)
  return merchant.orders.filter(
    (order) => userOf(order) && shops.includes(order.shop_id) && !forgotten.has(order),
  )
}

/** Orders from a sales platform have the house number behind the place's name: this splits them. */
function addressOf({ map_address, address }: DemoOrder) {
  const place = places.find(({ name }) => map_address.startsWith(name) && map_address !== name)
  if (!place) return { map_address, address }
  return { map_address: place.name, address: map_address.slice(place.name.length) }
}

function customerOf(order: DemoOrder, isGcj02: boolean): HistoryCustomer {
  return {
    user_id: userOf(order),
    name: order.real_name,
    phone: order.phone,
    ...addressOf(order),
    longitude: isGcj02 ? order.gcj02_longitude : order.longitude,
    latitude: isGcj02 ? order.gcj02_latitude : order.latitude,
  }
}

export default area(({ main }) => {
  /** Customers with the most orders come first, each with the address of the latest order. */
  main.post('/order/getHistoryCustomers/', (call) => {
    const { keyword = '', use_gcj02 } = call.fields
    const byUser = new Map<string, DemoOrder[]>()
    for (const order of rememberedOrders(call)) {
      byUser.set(userOf(order), [...(byUser.get(userOf(order)) ?? []), order])
    }
    return [...byUser.values()]
      .sort((a, b) => b.length - a.length)
      .map(([latest]) => customerOf(latest!, Number(use_gcj02) === 1))
      .filter((row) => [row.name, row.phone, row.map_address].some((text) => text.includes(keyword)))
      .slice(0, 20)
  })

  function forget(call: Call, isMeant: (order: DemoOrder) => boolean = () => true) {
    const forgotten = call.merchant.part(seedForgotten)
    for (const order of rememberedOrders(call).filter(isMeant)) forgotten.add(order)
  }

  main.post('/order/clearHistoryCustomers/', (call) => {
    const users = (call.fields.user_ids ?? '').split(',')
    forget(call, (order) => users.includes(userOf(order)))
  })

  main.post('/order/clearAllHistoryCustomers/', (call) => forget(call))
})
