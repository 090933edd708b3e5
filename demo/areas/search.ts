/*
 * Answers a search for orders by keyword, over the orders the account can see. Each way of
 * matching is a function in one table: a given type picks one of them, no type tries them all.
 * Hits are sorted and cut to a page, and only that page is turned into what the client shows.
 */
import { sourceId } from '../orderDetail'
import { showOrder, sortOrders, visibleOrders } from '../orderList'
import { serialOf, type DemoOrder } from '../orders'
import { pageOf } from '../reply'
import { area, type Call } from '../service'
import { seconds } from '../time'
import type { Merchant } from '../world'

/** The search leaves out orders that are older than this. In seconds. */
const MONTHS = 3 * 30 * 24 * 3600

type Find = (order: DemoOrder, keyword: string, merchant: Merchant) => boolean

/**
 * Matches the whole number or the end of its first 11 characters: 1234 finds 13000001234 and also
 * 13000001234,56, as the tail is cut off first.
 */
const isPhone = (phone = '', keyword: string) => phone === keyword || phone.slice(0, 11).endsWith(keyword)

/** What a keyword is compared with, by the `type` of a search. */
const finds: Record<string, Find> = {
  sn: (order, keyword, merchant) => serialOf(merchant, order) === keyword,
  // The id is found with or without its e, so e120 also answers to 120.
  order: (order, keyword) =>
    [order.id, order.id.replace('e', ''), sourceId(order)].includes(keyword.toLowerCase()) ||
    sourceId(order) === keyword.toUpperCase(),
  // Without the minimum of four characters an empty keyword would match every phone, since every
  // text ends with an empty one.
  phone: ({ phone, phone_extend, backup_phone }, keyword) =>
    keyword.length >= 4 && [phone, phone_extend, backup_phone].some((each) => isPhone(each, keyword)),
  courier: ({ deliveries }, keyword) => deliveries.some(({ delivery_phone }) => delivery_phone === keyword),
  name: ({ real_name }, keyword) => !!real_name && real_name.includes(keyword),
  goods: ({ goods }, keyword) => goods.some(({ goods_name }) => goods_name.includes(keyword)),
  address: ({ address, map_address }, keyword) => (address + map_address).includes(keyword),
}

/** Finds orders by a keyword. */
export default area(({ orders }) => {
  orders.get('/order/search/', ({ merchant, account, root, fields }: Call) => {
    const { keyword = '', type = '' } = fields
    const ways = type ? [finds[type]!] : Object.values(finds)
    const found = visibleOrders(merchant, account, root === 'eleme', {}).filter(
      (order) =>
        order.ctime > seconds() - MONTHS &&
        [order, ...(order.parts ?? [])].some((each) =>
          ways.some((isFound) => isFound(each, keyword, merchant)),
        ),
    )
    return pageOf(sortOrders(found), fields).data.map((order) => showOrder(merchant, order))
  })
})
