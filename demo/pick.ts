import type { AccountInfo } from '@/types/account'
import { CHANNEL_NAME_MAP } from '@/lib/const/channel'
import type { OrderGoods } from '@/types/order'
import type {
  PickGoods,
  PickGoodsGroup,
  PickOrder,
  PickOutMap,
  PickStatistics,
  PickStatus,
} from '@/types/pick'
import { catalogueOf, categoryNames, setStock } from './goods'
import { realCustomer, showOrder } from './orderList'
import { currentDelivery, reportMeal, serialOf, type DemoOrder } from './orders'
import { refuse } from './reply'
import { accessShops } from './rights'
import { machining, seedPick, titleOf } from './seed/pick'
import { seconds, stamp } from './time'
import type { Merchant } from './world'

/** An order that a picker has claimed. Times are in Unix seconds; goods are known by their titles. */
export interface PickJob {
  picker: AccountInfo
  claimed: number
  begun?: number
  done?: number
  /** The number that orders share which are picked together; empty until picking begins. */
  batch: string
  picked: Set<string>
  /** Pieces that the shop doesn't have. */
  missing: Map<string, number>
}

const DAY = 24 * 3600
/** Seconds after which an order is late if nobody has picked it. The client then shows by how many minutes. */
export const ORDER_TIME = 30 * 60
/** Picking that takes longer than so many seconds counts as slow in the figures. */
const PICK_TIME = 5 * 60

const state = (merchant: Merchant) => merchant.part(seedPick)

/** Who picks an order. What a deleted account has not finished is free for another picker. */
function jobOf(merchant: Merchant, { id }: DemoOrder) {
  const job = state(merchant).jobs.get(id)
  if (job && (job.done || merchant.accounts.includes(job.picker))) return job
}

const open = ['confirm', 'delivery', 'pickup', 'expect']

/** An order's state for pickers. It has none before it is confirmed, or if it left the shop without a picker. */
function statusOf(merchant: Merchant, order: DemoOrder): PickStatus | undefined {
  const job = jobOf(merchant, order)
  if (job?.done) return 3
  // The courier may leave before the picker reports the goods as picked.
  if (job) return [...open, 'delivering'].includes(order.status) ? (job.begun ? 2 : 1) : undefined
  if (open.includes(order.status) && !Number(order.meal_status)) return 0
}

/** Ids of the picking service are whole numbers: the "e" of the second back end becomes a 9. */
export const pickId = ({ id }: DemoOrder) => id.replace('e', '9')

const visible = (merchant: Merchant, account: AccountInfo) => {
  const shops = accessShops(merchant, account).map(({ id }) => id)
  return merchant.orders.filter(({ shop_id }) => shops.includes(shop_id))
}

/**
 * The orders that staff see in the picking service. All orders that a person is picking are one batch. The
 * client sends the number of the batch that was started on it last, and gets that batch, whoever picks it.
 * Without a number staff get their own orders. Once the batch is finished, they get their own orders to pick again.
 */
export function pickOrders(merchant: Merchant, account: AccountInfo, status: PickStatus, batch = '') {
  const orders = visible(merchant, account).filter((order) => statusOf(merchant, order) === status)
  if (status === 0) return orders
  const job = (order: DemoOrder) => jobOf(merchant, order)!
  const isNamed = (order: DemoOrder) => !!batch && job(order).batch === batch
  const named = orders.find(isNamed)
  const picker = status === 2 && named ? job(named).picker : account
  const own = orders.filter((order) => job(order).picker === picker)
  if (status !== 3) return own
  const isKnown = [...state(merchant).jobs.values()].some((each) => batch && each.batch === batch)
  const done = isKnown ? orders.filter(isNamed) : own.filter((order) => job(order).done! > seconds() - DAY)
  return done.toSorted((a, b) => job(b).done! - job(a).done!)
}

export function claim(merchant: Merchant, account: AccountInfo, id = '') {
  const waiting = pickOrders(merchant, account, 0)
  const chosen = id ? waiting.filter((order) => pickId(order) === id) : waiting
  if (!chosen.length) {
    const order = visible(merchant, account).find((each) => pickId(each) === id)
    const picker = order && jobOf(merchant, order)?.picker
    throw refuse(picker ? `订单已被${picker.real_name}领取` : '订单已取消或无需拣货')
  }
  for (const order of chosen) {
    const job = { picker: account, claimed: seconds(), batch: '', picked: new Set<string>() }
    state(merchant).jobs.set(order.id, { ...job, missing: new Map() })
  }
}

/** Adds orders to what the picker is already picking. Returns the batch's number, also when called again. */
export function start(merchant: Merchant, account: AccountInfo, id = '') {
  const isMeant = (order: DemoOrder) => !id || pickId(order) === id
  const claimed = pickOrders(merchant, account, 1).filter(isMeant)
  const begun = pickOrders(merchant, account, 2)
  if (!claimed.length && !begun.some(isMeant)) throw refuse(id ? '订单已取消或无需拣货' : '没有待拣货的订单')
  const batch = begun.length
    ? jobOf(merchant, begun[0]!)!.batch
    : `PK${seconds()}${state(merchant).nextBatch++}`
  for (const order of claimed) Object.assign(jobOf(merchant, order)!, { begun: seconds(), batch })
  return batch
}

// Goods

/** How many pieces of each goods an order has, by title. */
function piecesOf({ goods }: DemoOrder) {
  const pieces = new Map<string, number>()
  for (const line of goods) {
    const title = titleOf(line)
    pieces.set(title, (pieces.get(title) ?? 0) + Number(line.number))
  }
  return pieces
}

function catalogued(merchant: Merchant, title: string) {
  for (const goods of catalogueOf(merchant).goods) {
    const sku = title.startsWith(goods.name)
      ? goods.skus.find(({ name }) => `${goods.name} ${name}`.trim() === title)
      : undefined
    if (sku) return { goods, sku }
  }
}

/** What a picker must know to find a goods. */
function describe(merchant: Merchant, title: string, { thumb, sku_code }: OrderGoods): PickGoods {
  const note = machining.find(([part]) => title.includes(part))?.[1]
  const own: PickGoods = { goods_id: title, sku_code, name: title, thumb, machining: note }
  const known = catalogued(merchant, title)
  if (!known) return own
  const { goods, sku } = known
  const categories = categoryNames(merchant, goods)
  const aisle = catalogueOf(merchant).categories.findIndex(({ name }) => name === categories[0])
  return {
    ...own,
    categorys: categories.join(' / '),
    position: `${String.fromCharCode(65 + aisle)}-${String((goods.id % 12) + 1).padStart(2, '0')}`,
    upc: String(sku.upc || 6e12 + sku.id),
    weight: sku.weight,
    weight_unit: String(sku.weight_unit),
  }
}

function isPicked(merchant: Merchant, order: DemoOrder, title: string) {
  const job = jobOf(merchant, order)
  return !!job?.done || !!job?.picked.has(title)
}

/** The goods of some orders, one line for each. Pieces that are already picked have lines of their own. */
function showLines(merchant: Merchant, orders: DemoOrder[]) {
  const entries = orders.flatMap((order) =>
    [...piecesOf(order)].map(([title, num]) => ({
      order,
      title,
      num,
      isPicked: isPicked(merchant, order, title),
      missing: jobOf(merchant, order)?.missing.get(title) ?? 0,
    })),
  )
  const keyOf = ({ title, isPicked }: (typeof entries)[number]) => `${title}${isPicked ? '@picked' : ''}`
  return [...new Set(entries.map(keyOf))].map((key) => {
    const own = entries.filter((entry) => keyOf(entry) === key)
    const [{ order, title, isPicked }] = own as [(typeof own)[0]]
    const number = own.reduce((sum, { num }) => sum + num, 0)
    const out_goods_num = own.reduce((sum, { missing }) => sum + missing, 0)
    return {
      ...describe(
        merchant,
        title,
        order.goods.find((line) => titleOf(line) === title)!,
      ),
      only_id: key,
      // The orders that need this goods. The client sends this back with the line.
      pick_id: own.map((each) => pickId(each.order)).join(','),
      number,
      out_goods_num,
      is_pick: isPicked ? 1 : 0,
      orderArr: own.map((each) => ({
        sn: serialOf(merchant, each.order),
        num: each.num,
        is_pre_order: each.order.is_subscribe,
      })),
    }
  })
}

/** The goods by category, sorted by their places on the shelves. */
export function showGroups(merchant: Merchant, orders: DemoOrder[]) {
  const groups: Record<string, PickGoodsGroup & { goodsArr: PickGoods[]; total: number }> = {}
  const lines = showLines(merchant, orders)
  for (const line of lines.toSorted((a, b) => (a.position ?? '~').localeCompare(b.position ?? '~'))) {
    const title = line.categorys?.split(' / ')[0] ?? 'default'
    const group = (groups[title] ??= { title, total: 0, goodsArr: [] })
    group.total += line.number
    group.goodsArr.push(line)
  }
  return groups
}

/** How many pieces of each goods are missing. If a goods has a picked and an open line, the open one counts. */
export const showMissing = (merchant: Merchant, orders: DemoOrder[]): PickOutMap =>
  Object.fromEntries(
    showLines(merchant, orders)
      .toSorted((a, b) => b.is_pick - a.is_pick)
      .filter(({ out_goods_num }) => out_goods_num)
      .map(({ goods_id, sku_code = '', out_goods_num }) => [
        `${goods_id}@@@${sku_code}`,
        { out_number: out_goods_num },
      ]),
  )

/** The orders that a line of the client stands for. Refuses if their goods have changed meanwhile. */
function ordersOf(merchant: Merchant, among: DemoOrder[], line: PickGoods) {
  const title = String(line.goods_id)
  const ids = String(line.pick_id).split(',')
  if (merchant.orders.some((order) => ids.includes(pickId(order)) && isPicked(merchant, order, title))) {
    throw refuse(`“${title}”已拣货，请刷新后查看`)
  }
  const orders = among.filter((order) => ids.includes(pickId(order)))
  const known = showLines(merchant, orders).find(({ goods_id }) => goods_id === title)
  if (!known || known.number !== Number(line.number)) throw changed(title)
  return { title, known, orders: orders.filter((order) => piecesOf(order).has(title)) }
}

const changed = (title: string) => refuse(`“${title}”有变动，请刷新后查看`)

/** Whether the shop has nothing at all of a goods that the order needs. */
const isMissing = (merchant: Merchant, order: DemoOrder, title: string) =>
  (jobOf(merchant, order)!.missing.get(title) ?? 0) >= piecesOf(order).get(title)!

/**
 * Orders with nothing left to pick are done, and are reported as ready in the order list too. An order of which nothing
 * was found isn't ready: staff must call it off, or find the goods after all.
 */
function settle(merchant: Merchant, orders: DemoOrder[]) {
  for (const order of orders) {
    const job = jobOf(merchant, order)!
    const titles = [...piecesOf(order).keys()]
    const isFound = (title: string) => job.picked.has(title)
    if (!titles.some(isFound)) continue
    if (!titles.every((title) => isFound(title) || isMissing(merchant, order, title))) continue
    job.done = seconds()
    if (Number(order.meal_status) || !open.includes(order.status)) continue
    // The countdown is for meals: picked goods can be reported at once.
    order.meal_countdown_time = 0
    reportMeal(merchant, order)
  }
}

export function pick(merchant: Merchant, orders: DemoOrder[], lines: PickGoods[]) {
  if (!lines.length) throw refuse('请选择捡货商品')
  const picked = lines.flatMap((line) => {
    const { title, known, orders: own } = ordersOf(merchant, orders, line)
    if (known.out_goods_num !== Number(line.out_goods_num)) throw changed(title)
    return own.filter((order) => !isMissing(merchant, order, title)).map((order) => ({ order, title }))
  })
  if (!picked.length) throw refuse('所选商品全部缺货，无法拣货')
  for (const { order, title } of picked) jobOf(merchant, order)!.picked.add(title)
  settle(merchant, orders)
}

/**
 * Each line says how many pieces are missing, whatever was reported before. The newest orders have to do without them.
 */
export function reportMissing(merchant: Merchant, orders: DemoOrder[], lines: PickGoods[]) {
  if (!lines.length) throw refuse('请选择缺货商品')
  const reports = lines.map((line) => {
    const number = Number(line.out_number)
    if (!Number.isInteger(number) || number < 0) throw refuse('缺货数量有误')
    return { ...ordersOf(merchant, orders, line), number }
  })
  for (const { title, orders: own, number } of reports) {
    let left = number
    for (const order of own) {
      const missing = Math.min(left, piecesOf(order).get(title)!)
      jobOf(merchant, order)!.missing.set(title, missing)
      left -= missing
    }
    sell(merchant, title, !number)
  }
  settle(merchant, orders)
}

/** Takes a goods off sale because the shop has none left, or puts it on sale again as it was. */
function sell(merchant: Merchant, title: string, isThere: boolean) {
  const known = catalogued(merchant, title)
  if (!known) return
  const { goods, sku } = known
  const { soldOut } = state(merchant)
  const former = soldOut.get(title)
  if (isThere && former === undefined) return
  if (isThere) soldOut.delete(title)
  else soldOut.set(title, former ?? sku.stock)
  setStock(merchant, goods, sku, isThere ? former! : 0)
}

/** An order as the picking service sends it to the client. */
export function showPick(merchant: Merchant, order: DemoOrder): PickOrder {
  const isDone = !!jobOf(merchant, order)?.done
  // Until the order is picked, staff see only as much of the customer's data as in the order list.
  const { real_name, phone, address } = isDone ? realCustomer(order) : showOrder(merchant, order)
  const pieces = [...piecesOf(order).values()]
  return {
    saas_order_id: pickId(order),
    sn: serialOf(merchant, order),
    channel_tag_name: order.is_hand ? '手工' : CHANNEL_NAME_MAP[order.channel_tag],
    ctime: order.ctime,
    customer_name: real_name,
    // Instead of a hidden number the order has a hint, which can't be called.
    customer_phone: (phone ?? '').replace(/^\D+$/, ''),
    customer_addr: address,
    // The number of different goods while they are picked, the number of pieces afterwards.
    goods_num: isDone ? pieces.reduce((sum, number) => sum + number, 0) : pieces.length,
    is_pre_order: order.is_subscribe,
    goodsArr: showLines(merchant, [order]),
    ...(isDone && {
      delivery_phone: currentDelivery(order)?.delivery_phone ?? '',
      ready_go: open.includes(order.status) ? 1 : 0,
    }),
  }
}

/** Tells phones that orders to pick have come or gone. */
export function tellPickers(merchant: Merchant, order: DemoOrder, event: string) {
  // If staff have removed goods from the order, nothing may be left to pick.
  if (event === 'edit' && statusOf(merchant, order) === 2) settle(merchant, [order])
  if (['confirm', 'cancel', 'rollback', 'delete'].includes(event))
    merchant.push({ type: 'update_picker_order' })
}

// Figures

const average = (times: number[]) =>
  times.length ? Math.round(times.reduce((sum, time) => sum + time, 0) / times.length / 6) / 10 : 0
const percent = (part: number, whole: number) => (whole ? Math.round((part / whole) * 100) : 0)

/** What was picked from the first to the last day, both as "YYYY-MM-DD". */
export function pickFigures(merchant: Merchant, from: string, to: string): PickStatistics {
  const isWithin = (time: number) => {
    const day = stamp(time).slice(0, 10)
    return from <= day && day <= to
  }
  const picks = merchant.orders.flatMap((order) => {
    const { picker, claimed, begun = 0, done } = jobOf(merchant, order) ?? {}
    if (!picker || !done || !isWithin(done)) return []
    return { picker, get: claimed! - order.ctime, pick: done - begun, whole: done - order.ctime }
  })
  const sum = (own: typeof picks) => ({
    pick_avg_during: average(own.map(({ pick }) => pick)),
    pick_outtime_per: percent(own.filter(({ pick }) => pick > PICK_TIME).length, own.length),
  })
  return {
    getData: {
      valid_order_num: merchant.orders.filter(
        ({ ctime, status }) => isWithin(ctime) && !['created', 'cancel', 'delete'].includes(status),
      ).length,
      pick_during_num: picks.length,
      get_avg_during: average(picks.map(({ get }) => get)),
      whole_during_time: average(picks.map(({ whole }) => whole)),
      ...sum(picks),
    },
    userData: [...new Set(picks.map(({ picker }) => picker))]
      .map((picker) => ({ picker, own: picks.filter((each) => each.picker === picker) }))
      .toSorted((a, b) => b.own.length - a.own.length)
      .map(({ picker, own }) => ({
        user_name: picker.real_name,
        usr_per: percent(own.length, picks.length),
        pick_order_num: own.length,
        ...sum(own),
      })),
  }
}
