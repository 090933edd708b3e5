/*
 * Builds a merchant's starting stock from the tables of goods and suppliers, then plays a month of
 * documents on top of it through the functions of ../stock. One state object is filled step by
 * step, and the order counts: suppliers look up categories and items, shelves hold items, and the
 * month needs both items and suppliers. The warehouse ids 11 to 13 and the supplier ids 501 and
 * 502 are written out again in the helpers, so they must change together. Costs, prices and line
 * amounts are in hundredths of a yuan, while the tables are in yuan.
 */
import dayjs from 'dayjs'
import type { Random } from '../random'
import {
  addDocument,
  confirmPurchase,
  quantityOf,
  receive,
  settle,
  type DemoItem,
  type DemoLine,
  type DemoShelf,
  type StockState,
} from '../stock'
import type { Merchant } from '../world'

/** Name, purchase unit, how many stock units it holds, stock unit, and the price of a purchase unit in yuan. */
type Row = [name: string, buy_unit: string, buy_number: number, stock_unit: string, yuan: number]

/**
 * The keys are the names of parent categories, then of their children. The suppliers' table and
 * the last documents of the month find categories and items by name, so a renamed entry must be
 * renamed there too.
 */
const goods: Record<string, Record<string, Row[]>> = {
  粉类: {
    面粉: [
      ['高筋面粉', '袋', 25, '公斤', 138],
      ['低筋面粉', '袋', 25, '公斤', 126],
      ['全麦粉', '袋', 10, '公斤', 92],
      ['黑麦粉', '袋', 10, '公斤', 108],
    ],
    糖与膨发: [
      ['细砂糖', '袋', 30, '公斤', 216],
      ['糖粉', '箱', 20, '包', 168],
      ['即发干酵母', '箱', 20, '包', 320],
      ['无铝泡打粉', '箱', 12, '罐', 186],
    ],
  },
  乳品与蛋: {
    黄油奶酪: [
      ['无盐黄油', '箱', 20, '公斤', 1180],
      ['奶油奶酪', '箱', 12, '块', 540],
      ['马斯卡彭奶酪', '箱', 6, '盒', 318],
    ],
    鲜奶奶油: [
      ['稀奶油（动物性，开封后冷藏三天内用完，仅限裱花间领用）', '箱', 12, '瓶', 486],
      ['纯牛奶', '箱', 12, '瓶', 96],
      ['炼乳', '箱', 24, '罐', 264],
    ],
    蛋类: [
      ['鲜鸡蛋', '箱', 360, '枚', 245],
      ['冷藏蛋黄液', '箱', 10, '公斤', 288],
    ],
  },
  馅料: {
    果料: [
      ['冷冻草莓', '箱', 10, '公斤', 236],
      ['芒果果泥', '箱', 10, '盒', 420],
      ['蓝莓果酱', '箱', 6, '桶', 372],
      ['蔓越莓干', '箱', 10, '公斤', 398],
    ],
    巧克力: [
      ['70%黑巧克力', '箱', 10, '公斤', 860],
      ['耐烤巧克力豆', '箱', 10, '公斤', 465],
      ['可可粉', '箱', 10, '包', 520],
    ],
  },
  包装: {
    '': [
      ['6寸蛋糕盒', '捆', 50, '个', 210],
      ['8寸蛋糕盒', '捆', 50, '个', 265],
      ['面包袋', '箱', 2000, '只', 180],
      ['餐具蜡烛套装', '箱', 200, '套', 240],
      ['手提袋', '箱', 500, '只', 390],
    ],
  },
  饮品原料: {
    '': [
      ['拼配咖啡豆', '箱', 12, '公斤', 1320],
      ['茉莉绿茶', '箱', 20, '包', 560],
      ['燕麦奶', '箱', 12, '瓶', 168],
    ],
  },
}

/** Name, contact, phone, and the categories of the items on whose prices the merchant has agreed with them. */
const suppliers: [name: string, contact: string, phone: string, sells?: string][] = [
  ['杭州丰禾粮油贸易有限公司', '陈立群', '13700001101', '面粉 糖与膨发'],
  ['沪上乳业杭州营业部', '周海燕', '13700001102', '黄油奶酪 鲜奶奶油'],
  ['鲜蛋到家', '', '', '蛋类'],
  ['南果坊冷链', '黎伟', '13700001104', '果料'],
  ['臻味可可', '许诺', '13700001105', '巧克力'],
  ['华彩纸品包装厂', '吴建国', '13700001106', '包装'],
  ['山野咖啡烘焙', 'Mia', '13700001107', '饮品原料'],
  ['城北批发市场 12 号档口', '老徐', ''],
  ['甬江食品', '郑秀', '13700001109'],
  ['禾木烘焙设备', '何木', '13700001110'],
  ['速达劳保用品', '彭飞', '13700001111'],
]

/**
 * Day 0 lies this many days back and day DAYS is today, so the loop over days 1 to 31 ends
 * yesterday.
 */
const DAYS = 32

export const stockOf = ({ merchant }: { merchant: Merchant }) => merchant.part(seedStock)

/** The stock of a merchant, with a month of purchases, sales and other changes. */
export function seedStock(merchant: Merchant, random: Random): StockState {
  const state: StockState = {
    setting: { thumb_mode: 1, location_mode: 1, check_mode: 1, goods_sync_mode: 0 },
    warehouses: [],
    // Items without a category of their own fall back to it, so it can't be changed.
    categories: [{ id: 99, name: '未分类', parent: 0 }],
    items: [],
    deleted: [],
    suppliers: [],
    formerSuppliers: [],
    shelves: [],
    documents: [],
    moves: [],
    quantities: new Map(),
    cards: new Map(),
    nextId: 1001,
  }
  // Other merchants get an empty stock with just the fallback category.
  if (merchant.info.id !== '1001') return state

  const shops = merchant.shops.map(({ id }) => String(id))
  state.warehouses = [
    { id: 11, name: '中央厨房总仓', code: 'ZC01', status: 1, source: shops },
    { id: 12, name: '文三路店仓', code: 'WS02', status: 1, source: shops.slice(0, 1) },
    { id: 13, name: '武林店仓', code: 'WL03', status: 1, source: shops.slice(1, 2) },
    { id: 14, name: '旧冷库', code: 'LK04', status: 0, source: [] },
  ]
  // Categories and items draw their ids from one counter, in the order of the table: 粉类 gets 1001,
  // 面粉 1002 and 高筋面粉 1003. An entry put in the middle shifts the ids of those after it, and with
  // them the items' codes and barcodes.
  for (const [name, children] of Object.entries(goods)) {
    const parent = state.nextId++
    state.categories.push({ id: parent, name, parent: 0 })
    for (const [child, rows] of Object.entries(children)) {
      // Without a child name, the items go straight into the parent category and no child is made.
      const category = child ? state.nextId++ : parent
      if (child) state.categories.push({ id: category, name: child, parent })
      for (const row of rows) state.items.push(itemOf(state.nextId++, category, row, random))
    }
  }
  const categoryOf = ({ category_id }: DemoItem) =>
    state.categories.find(({ id }) => id === category_id)!.name
  // A supplier's agreed items are those whose category name is among the words of its sells, at a
  // fee in yuan for a purchase unit: 138 for 高筋面粉. Suppliers without sells match no category, so
  // their agreed list is empty and the regular purchases pass them over.
  state.suppliers = suppliers.map(([name, contact_name, contact_phone, sells = ''], at) => ({
    id: 501 + at,
    name,
    code: `GYS${String(at + 1).padStart(3, '0')}`,
    status: 1,
    balance_type: (at % 3) + 1,
    limit_amount: at % 2 ? 20000 : 0,
    send_amount: at % 2 ? 50000 : 0,
    contact_name,
    contact_phone,
    address_detail: at % 2 ? '杭州市余杭区良渚街道物流园' : '',
    agreed: state.items
      .filter((item) => sells.split(' ').includes(categoryOf(item)))
      .map(({ id, cost }) => ({ item: id, number: 1, fee: cost / 100 })),
  }))
  state.shelves = shelvesOf(state)
  liveThrough(state, random)
  return state
}

/**
 * The cost is for a purchase unit but the price is for a stock unit, with 60 percent on top. A 25
 * kg bag of flour at 138 yuan costs 13800 and sells at 13800 / 25 × 1.6 = 883.2, rounded to 883
 * per kg. Warehouse 11 keeps every item; a random draw decides whether 12 and 13 do too.
 */
function itemOf(id: number, category_id: number, row: Row, random: Random): DemoItem {
  const [name, buy_unit, buy_number, stock_unit, yuan] = row
  return {
    id,
    name,
    thumb: `/demo/static/logo/${encodeURIComponent(name[0]!)}`,
    category_id,
    sku_name: `${buy_number}${stock_unit}/${buy_unit}`,
    brand_name: '',
    goods_barcode: `692${String(id).padStart(10, '0')}`,
    code: `WP${id}`,
    buy_unit,
    buy_number,
    stock_unit,
    stock_max: buy_number * 8,
    stock_min: buy_number * 2,
    expire_day: '',
    expire_warning: '',
    warehouses: new Set(random.chance(0.8) ? [11, 12, 13] : [11]),
    cost: yuan * 100,
    price: Math.round(((yuan * 100) / buy_number) * 1.6),
  }
}

/**
 * Slot ids run on from 7001 across all shelves, so they stay unique: A1 takes 7001 to 7018 and A2
 * starts at 7019.
 */
function shelvesOf(state: StockState) {
  let slot = 7001
  const shelfOf = (
    warehouse: number,
    area: string,
    code: string,
    layers: number,
    tags: number,
  ): DemoShelf => ({
    warehouse,
    area,
    code,
    layers: Array.from({ length: layers }, (_, layer) => ({
      code: layer + 1,
      tags: Array.from({ length: tags }, (_, tag) => ({ id: slot++, code: tag + 1, items: new Map() })),
    })),
  })
  const shelves = [
    shelfOf(11, 'A', 'A1', 3, 6),
    shelfOf(11, 'A', 'A2', 2, 4),
    shelfOf(11, 'B', 'B1', 4, 3),
    shelfOf(12, 'A', 'W1', 2, 4),
  ]
  const slots = shelves.flatMap((shelf) => shelf.layers.flatMap(({ tags }) => tags))
  // The slots are the very tag objects inside the shelves, so filling them here fills the result.
  // The first 18 slots are all of shelf A1; the 19th and 20th items wrap round and share the first
  // two.
  state.items.slice(0, 20).forEach(({ id }, at) => slots[at % 18]!.items.set(id, 10))
  return shelves
}

/** Makes a month of stock documents, as staff would enter them: things are bought, used and counted. */
function liveThrough(state: StockState, random: Random) {
  // Each call draws a random minute, so adding or moving a call changes the draws that come after
  // it.
  const at = (day: number, hour: number) =>
    dayjs()
      .subtract(DAYS - day, 'day')
      .hour(hour)
      .minute(random.int(0, 59))
      .unix()
  const dayOf = (day: number) =>
    dayjs()
      .subtract(DAYS - day, 'day')
      .format('YYYY-MM-DD')
  // Spread this first in a document, so that the fields after it can replace its defaults.
  const head = (day: number, warehouse: number) => ({
    warehouse,
    supplier: 0,
    branch: 0,
    cdate: dayOf(day),
    pdate: '',
    remark: '',
    type: 0,
  })
  // The default amount takes the number as purchase units, since cost is for one of those. Lines
  // that count otherwise, or that carry no money, must pass their own amount.
  const line = (item: DemoItem, number: number, own: Partial<DemoLine> = {}): DemoLine => ({
    item: item.id,
    number,
    amount: Math.round(item.cost * number),
    supplier: 0,
    ...own,
  })
  const kept = (warehouse: number) => state.items.filter(({ warehouses }) => warehouses.has(warehouse))
  const has = (item: DemoItem, warehouse: number) => quantityOf(state, item.id, warehouse)

  // The opening stock comes before everything else, because later sales, transfers and counts are
  // worked out from the quantities at hand.
  for (const warehouse of [11, 12, 13]) {
    const lines = kept(warehouse).map((item) => line(item, random.int(2, 5)))
    const first = addDocument(state, {
      ...head(0, warehouse),
      category: 'in',
      type: 1,
      lines,
      time: at(0, 9),
    })
    settle(state, first)
  }
  for (let day = 1; day < DAYS; day++) {
    for (const warehouse of [11, 12, 13]) {
      const sold = random.some(kept(warehouse), 4).flatMap((item) => {
        // Takes 5 to 20 percent of the quantity, cut to two decimals: 125 at 7 percent gives 8.75,
        // and the line gets 8. A share below one whole unit gives no line, and a warehouse without
        // lines gets no document.
        const number = Math.floor(has(item, warehouse) * random.int(5, 20)) / 100
        const amount = Math.round(item.price * number)
        return number >= 1 ? [line(item, Math.floor(number), { amount })] : []
      })
      if (sold.length)
        addDocument(state, {
          ...head(day, warehouse),
          category: 'out',
          type: 99,
          lines: sold,
          time: at(day, 20),
        })
    }
    // Purchases fall on days 2, 8, 14, 20 and 26 and arrive the next morning, so the last one is
    // in before today.
    if (day % 6 === 2) {
      const { id: supplier, agreed } = random.pick(state.suppliers.filter((each) => each.agreed.length))
      const sold = kept(11).filter(({ id }) => agreed.some(({ item }) => item === id))
      const lines = random.some(sold, 5).map((item) => line(item, random.int(1, 3), { supplier }))
      const purchase = addDocument(state, {
        ...head(day, 11),
        supplier,
        pdate: dayOf(day + 2),
        category: 'buy',
        lines,
        time: at(day, 10),
      })
      confirmPurchase(state, purchase)
      // Receives whichever document stands first once the purchase is confirmed. Nothing that adds
      // or reorders documents may come between these two calls.
      receive(state, state.documents[0]!, state.documents[0]!.lines, at(day + 1, 8))
    }
    if (day % 9 === 4) {
      // Warehouse 11 sends goods to 12, so an item must be one that 12 keeps and that 11 has more
      // than 4 of; sending 2 then can't empty it.
      const lines = random
        .some(kept(12), 3)
        .filter((item) => has(item, 11) > 4)
        .map((item) => line(item, 2, { amount: 0 }))
      if (lines.length)
        addDocument(state, { ...head(day, 11), branch: 12, category: 'shift', lines, time: at(day, 15) })
    }
    if (day % 10 === 7) {
      const warehouse = day === 17 ? 11 : 13
      // The count finds one less than the whole units on record, but never less than zero: 37.5
      // becomes 36, and 0.4 becomes 0. That gives the check a difference to show.
      const lines = random
        .some(kept(warehouse), 4)
        .map((item) => line(item, Math.max(Math.floor(has(item, warehouse)) - 1, 0), { amount: 0 }))
      addDocument(state, {
        ...head(day, warehouse),
        category: 'check',
        type: 1,
        lines,
        remark: '例行抽盘',
        time: at(day, 21),
      })
    }
  }

  // If one of these names is missing from the goods table, the lookup yields undefined and line
  // throws when it reads the id.
  const [flour, butter, milk] = ['高筋面粉', '无盐黄油', '纯牛奶'].map((name) =>
    state.items.find((item) => item.name === name)!,
  )
  // This line counts stock units, so it passes its amount: 5 kg at 13800 / 25 = 552 each make
  // 2760. The default would charge five whole bags.
  addDocument(state, {
    ...head(DAYS - 1, 11),
    supplier: 501,
    category: 'refund',
    type: 1,
    lines: [line(flour!, 5, { supplier: 501, amount: 2760 })],
    remark: '外包装破损',
    time: at(DAYS - 1, 16),
  })
  const order = { ...head(DAYS, 11), category: 'buy' as const, pdate: dayOf(DAYS + 2) }
  const onItsWay = addDocument(state, {
    ...order,
    supplier: 502,
    lines: [line(butter!, 2, { supplier: 502 }), line(milk!, 4, { supplier: 502 })],
  })
  confirmPurchase(state, onItsWay)
  // Unlike the order before it, this one isn't confirmed, so the demo has today's purchases in
  // both states.
  addDocument(state, { ...order, supplier: 501, lines: [line(flour!, 10, { supplier: 501 })] })
  // Documents were added out of time order, such as a day's 20:00 sales before its 10:00 purchase.
  // They end up newest first, the moves oldest first.
  state.documents.sort((one, other) => other.time - one.time)
  state.moves.sort((one, other) => one.time - other.time)
}
