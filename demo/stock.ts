import { STOCK_ORDER_CATEGORY_MAP, type StockCategoryKey } from '@/lib/const/stock'
import type { Choice } from '@/types/app'
import type {
  FlatCategory,
  StockItem,
  StockOrder,
  StockOrderLine,
  StockSetting,
  Supplier,
  Warehouse,
} from '@/types/stock'
import { found, refuse } from './reply'
import { seconds, stamp } from './time'

export interface DemoItem extends Omit<StockItem, 'id' | 'warehouses' | 'category_id'> {
  id: number
  category_id: number
  /** The warehouses that keep the item. */
  warehouses: Set<number>
  /** In fen: `cost` is what a purchase unit cost last, `price` what a stock unit is sold for. */
  cost: number
  price: number
}

/** A change of the stock, in stock units. */
interface Move {
  item: number
  warehouse: number
  /** Below 0: taken out. */
  number: number
  type_str: string
  remark: string
  time: number
}

export interface DemoLine {
  item: number
  /** In purchase units for purchases and stock-ins, otherwise in stock units. */
  number: number
  /** Fen. */
  amount: number
  supplier: number
  /** Only after a stock-take: the stock before it. */
  origin?: number
  /** Only in a stock-out: what the items had cost, in fen. */
  cost?: number
}

export interface DemoDocument {
  id: number
  code: string
  category: StockCategoryKey
  type: number
  /** 1: waits; 2: done; 3: all that was bought has come. */
  status: number
  supplier: number
  warehouse: number
  branch: number
  cdate: string
  pdate: string
  remark: string
  time: number
  lines: DemoLine[]
  /** Only in a stock-in: the purchase that it belongs to. */
  purchase?: number
}

interface DemoSlot {
  id: number
  code: number
  /** How many of each item. */
  items: Map<number, number>
}

export interface DemoShelf {
  warehouse: number
  area: string
  code: string
  layers: { code: number; tags: DemoSlot[] }[]
}

export interface StockState {
  setting: Required<StockSetting>
  warehouses: (Warehouse & { id: number; status: number; source: string[] })[]
  categories: { id: number; name: string; parent: number }[]
  items: DemoItem[]
  /** Deleted items: documents may still name them. */
  deleted: DemoItem[]
  suppliers: (Supplier & { id: number; agreed: { item: number; number: number; fee: number }[] })[]
  /** Deleted suppliers: documents still name them. */
  formerSuppliers: StockState['suppliers']
  shelves: DemoShelf[]
  documents: DemoDocument[]
  moves: Move[]
  /** The present stock, by item and warehouse. */
  quantities: Map<string, number>
  /** The items of which a SKU is made, by the ids of the goods and the SKU. */
  cards: Map<string, { item: number; number: string | number }[]>
  nextId: number
}

const placeOf = (item: number, warehouse: number) => `${item}/${warehouse}`
/** Rounds to hundredths, because computers can't add fractions exactly. */
const round = (value: number) => Math.round(value * 100) / 100

/** How much there is of an item: in a warehouse or, without one, in all. */
export function quantityOf({ quantities, warehouses }: StockState, item: number, warehouse = 0) {
  const places = warehouse ? [warehouse] : warehouses.map(({ id }) => id)
  return round(places.reduce((sum, place) => sum + (quantities.get(placeOf(item, place)) ?? 0), 0))
}

export function move(state: StockState, change: Omit<Move, 'time' | 'remark'> & Partial<Move>) {
  const { item, warehouse } = change
  const known = quantityOf(state, item, warehouse)
  const now = round(known + change.number)
  const { name, warehouses } = itemWith(state, item)
  if (now < 0) throw refuse(`${name}库存不足`)
  warehouses.add(warehouse)
  state.quantities.set(placeOf(item, warehouse), now)
  state.moves.push({ remark: '', time: seconds(), ...change, number: round(now - known) })
}

export const itemWith = ({ items, deleted }: StockState, id?: string | number) =>
  found(
    [...items, ...deleted].find((item) => String(item.id) === String(id)),
    '物品不存在',
  )
export const warehouseWith = ({ warehouses }: StockState, id?: string | number) =>
  found(
    warehouses.find((warehouse) => String(warehouse.id) === String(id)),
    '请选择仓库',
  )
export const documentWith = ({ documents }: StockState, id?: string | number) =>
  found(
    documents.find((document) => String(document.id) === String(id)),
    '单据不存在',
  )

/** Changes the stock as a document says: all of it, or nothing if there isn't enough. */
export function settle(state: StockState, document: DemoDocument) {
  const { category, type, warehouse, branch, lines, remark, time } = document
  const { name, types } = STOCK_ORDER_CATEGORY_MAP[category]
  const type_str = types[type] ?? name
  const changes = lines.flatMap((line) => {
    const { item, number, amount } = line
    const known = itemWith(state, item)
    const pack = Number(known.buy_number) || 1
    if (category === 'in') {
      if (amount) known.cost = amount / number
      return [{ item, warehouse, number: number * pack }]
    }
    if (category === 'check') {
      line.origin = quantityOf(state, item, warehouse)
      return line.origin === number ? [] : [{ item, warehouse, number: number - line.origin }]
    }
    if (category === 'out') line.cost = (known.cost / pack) * number
    const gone = { item, warehouse, number: -number }
    return category === 'shift' ? [gone, { item, warehouse: branch, number }] : [gone]
  })
  for (const { item, warehouse: place, number } of changes)
    if (quantityOf(state, item, place) + number < 0) throw refuse(`${itemWith(state, item).name}库存不足`)
  for (const change of changes) move(state, { ...change, type_str, remark, time })
  document.status = 2
}

/** Adds a document. Purchases and stock-ins wait for a confirmation, the others change the stock at once. */
export function addDocument(
  state: StockState,
  given: Omit<DemoDocument, 'id' | 'code' | 'status' | 'time'> & { time?: number },
) {
  const id = state.nextId++
  const { time = seconds() } = given
  const prefix = { buy: 'CG', in: 'RK', out: 'CK', shift: 'DB', refund: 'TH', check: 'PD' }[given.category]
  const code = `${prefix}${stamp(time).slice(0, 10).replaceAll('-', '')}${String(id).padStart(4, '0')}`
  const document: DemoDocument = { ...given, id, code, status: 1, time }
  if (given.category !== 'buy' && given.category !== 'in') settle(state, document)
  state.documents.unshift(document)
  return document
}

/** Confirms a purchase, and creates the stock-in that waits for its goods. */
export function confirmPurchase(state: StockState, purchase: DemoDocument) {
  if (purchase.status !== 1) throw refuse('单据已确认')
  purchase.status = 2
  const { lines, time } = purchase
  const copies = lines.map((line) => ({ ...line }))
  addDocument(state, { ...purchase, category: 'in', type: 3, lines: copies, time, purchase: purchase.id })
}

/** Books the goods that have come. For the others a further stock-in is created. */
export function receive(state: StockState, document: DemoDocument, come: DemoLine[], time = seconds()) {
  if (document.category !== 'in') throw refuse('该单据不可入库')
  if (document.status !== 1) throw refuse('单据已确认')
  const rest = document.lines.filter((line) => !come.some(({ item }) => item === line.item))
  document.lines = come
  document.time = time
  settle(state, document)
  if (document.purchase && rest.length) return void addDocument(state, { ...document, lines: rest, time })
  // The purchase may have been deleted since.
  const purchase = state.documents.find(({ id }) => id === document.purchase)
  if (purchase) purchase.status = 3
}

const states: Record<StockCategoryKey, string[]> = {
  buy: ['待确认', '待入库', '已入库'],
  in: ['待入库', '已入库'],
  out: ['待出库', '已出库'],
  shift: ['待调拨', '已调拨'],
  refund: ['待退货', '已退货'],
  check: ['待盘点', '已盘点'],
}

const nameIn = (list: { id: string | number; name: string }[], id: number) =>
  list.find((each) => each.id === id)?.name ?? ''

/** A supplier that documents name. It may have been deleted since. */
export const supplierOf = ({ suppliers, formerSuppliers }: StockState, id: number) =>
  [...suppliers, ...formerSuppliers].find((supplier) => supplier.id === id)

/** A document as lists show it. */
export function showDocument(state: StockState, document: DemoDocument): StockOrder {
  const { id, code, category, type, status, supplier, warehouse, branch, lines } = document
  const { cdate, pdate, remark } = document
  const suppliers = new Set(lines.map((line) => line.supplier || supplier).filter(Boolean))
  return {
    id,
    code,
    category,
    type: type || '',
    type_str: STOCK_ORDER_CATEGORY_MAP[category].types[type] ?? '',
    status,
    status_str: states[category][status - 1] ?? '',
    supplier_id: supplier,
    supplier_name: [...suppliers].map((each) => supplierOf(state, each)?.name).join('、'),
    warehouse_id: warehouse,
    warehouse_name: nameIn(state.warehouses, warehouse),
    branch_id: branch,
    target_warehouse: nameIn(state.warehouses, branch),
    cdate,
    pdate,
    remark,
    amount: lines.reduce((sum, line) => sum + line.amount, 0),
  }
}

/** The place of an item in a warehouse: the first slot that holds it. */
export function positionOf({ shelves }: StockState, item: number, warehouse: number) {
  for (const shelf of shelves)
    if (shelf.warehouse === warehouse)
      for (const layer of shelf.layers)
        for (const slot of layer.tags)
          if (slot.items.has(item)) return `${shelf.code}-${layer.code}-${slot.code}`
  return ''
}

/** An item as a line of a document. */
export function showLine(state: StockState, item: DemoItem, warehouse: number): StockOrderLine {
  const { id, name, thumb, code, stock_unit, buy_unit, buy_number } = item
  const position = positionOf(state, id, warehouse)
  const number = quantityOf(state, id, warehouse)
  return {
    id,
    goods_id: id,
    name,
    thumb,
    code,
    position,
    number,
    stock_unit,
    buy_unit,
    unit: stock_unit,
    buy_number,
    supplier_id: '',
  }
}

export const labelOf = (state: StockState, { id, stock_max, stock_min }: DemoItem, warehouse: number) => {
  const number = quantityOf(state, id, warehouse)
  if (Number(stock_max) && number > Number(stock_max)) return 'max'
  return Number(stock_min) && number < Number(stock_min) ? 'min' : ''
}

/** Items are looked up by name, category, code and barcode. */
export const itemsNamed = ({ items, categories }: StockState, keyword = '') => {
  const nameOf = (id: number) => categories.find((each) => each.id === id)?.name ?? ''
  return items.filter(({ name, category_id, code, goods_barcode }) =>
    [name, nameOf(category_id), code, goods_barcode].some((text) => text.includes(keyword.trim())),
  )
}

/** The ids of a category and its subcategories. */
export const idsIn = ({ categories }: StockState, id: number) =>
  new Set([id, ...categories.filter(({ parent }) => parent === id).map((each) => each.id)])

/** All categories, each with how many of these items stand in it. */
export const categoryRows = (state: StockState, items: DemoItem[]): FlatCategory[] => [
  { name: '全部', value: 0, parent_id: '', number: items.length },
  ...state.categories.map(({ id, name, parent }) => {
    const ids = idsIn(state, id)
    const number = items.filter(({ category_id }) => ids.has(category_id)).length
    return { name, value: id, parent_id: parent || '', number }
  }),
]

/** The warehouses in use, as options to choose from. */
export const warehouseChoices = ({ warehouses }: StockState): Choice[] =>
  warehouses.filter(({ status }) => status).map(({ id, name }) => ({ name, value: id }))
