import type { StockCategoryKey } from '@/lib/const/stock'
import type { Choice } from './app'

type Id = string | number
/** A number, or its text. */
type Code = string | number

/** The merchant's settings for the stock pages: 1 for on, 0 for off. */
export interface StockSetting {
  /** Whether items are shown with their pictures. */
  thumb_mode?: Code
  /** Whether items have places on shelves. */
  location_mode?: Code
  /** Whether staff who count items see how many there should be. */
  check_mode?: Code
  /** Whether goods get their stock from the stock items. */
  goods_sync_mode?: Code
}

/** A category in a flat list that contains two levels. */
export interface FlatCategory extends Choice {
  parent_id?: Id
  /** Number of rows in the category. */
  number?: Code
}

/** The warehouses to choose from, and the filters for the stock of one. */
export interface StockConfig {
  warehouses?: Choice[]
  filters?: Choice[]
  categorys?: FlatCategory[]
}

/** An item with its stock in one warehouse. */
export interface StockRow {
  id: Id
  name?: string
  thumb?: string
  code?: string
  number?: Code
  unit?: string
  position?: string
  /** Set if the stock is above or below the item's alarm limits. */
  label?: 'max' | 'min' | ''
}

export interface StockFlowEntry {
  type_str?: string
  ctime?: string
  remark?: string
  /** 1: taken out of the stock; any other value: put in. */
  inout?: Code
  number?: Code
}

/** The warehouses and suppliers that documents can name. */
export interface StockOrderConfig {
  warehouse?: Choice[]
  supplier?: Choice[]
}

/** A stock document. In lists it comes without `goods`. */
export interface StockOrder {
  id: Id
  code?: string
  category?: StockCategoryKey
  type?: Code
  type_str?: string
  /** 1: created; 2: confirmed; 3: a purchase that has become a stock-in. */
  status?: Code
  status_str?: string
  supplier_id?: Id
  supplier_name?: string
  warehouse_id?: Id
  warehouse_name?: string
  /** Id of the warehouse that receives a transfer. */
  branch_id?: Id
  target_warehouse?: string
  cdate?: string
  pdate?: string
  remark?: string
  /** Fen. */
  amount?: Code
  goods?: StockOrderLine[]
}

/** An item of a document, or one that is to go into it. */
export interface StockOrderLine {
  id: Id
  goods_id?: Id
  name?: string
  thumb?: string
  code?: string
  position?: string
  /** The item's quantity in a stored document. In a new document, the item's stock in the warehouse. */
  number?: Code
  /** Fen. */
  amount?: Code
  /** Yuan. */
  fee?: Code
  supplier_id?: Id
  stock_unit?: string
  buy_unit?: string
  unit?: string
  /** Stock units in one purchase unit. */
  buy_number?: Code
  /** Only in a stock-take: the stock before the count, and the difference that was found. */
  origin_number?: Code
  sub_number?: Code
  /** What the user has typed. Kept while they step back to add an item or correct the document's header. */
  entered?: { number?: number; unit_price?: Code; fee?: number; supplier_id?: Id }
}

export interface Restock {
  total_number?: Code
  /** Number of items below their lower alarm limit. */
  low_number?: Code
  invalid_number?: Code
  goods?: StockOrderLine[]
}

export interface StockReportRow extends Record<string, unknown> {
  id: Id
  name?: string
  code?: string
  stock_unit?: string
  buy_unit?: string
}

export interface StockReportPage {
  data?: StockReportRow[]
  /** The totals of the whole report, by the field of its rows. */
  total?: Record<string, Code>
}

/** An article that is kept in stock. */
export interface StockItem {
  id: Id
  name: string
  thumb: string
  category_id: Id
  sku_name: string
  brand_name: string
  goods_barcode: string
  code: string
  buy_unit: string
  buy_number: Code
  stock_unit: string
  stock_max: Code
  stock_min: Code
  expire_day: Code
  expire_warning: Code
  /** Ids with commas between them. */
  warehouses: Id
}

export interface Warehouse {
  id: Id
  name: string
  code?: string
  /** 1: the warehouse is in use. */
  status?: Code
  /** Ids of the shops that the warehouse serves, separated by commas; the next field has them as an array. */
  source_id?: Id
  source?: Id[]
}

interface ShelfSlot {
  id: Id
  code: Code
  number?: Code
}

export interface Shelf {
  code: string
  layers: { code: Code; tags: ShelfSlot[] }[]
}

/** An area of a warehouse, with its shelves. */
export interface ShelfArea {
  area: string
  boxs: Shelf[]
}

export interface Supplier {
  id: Id
  name: string
  code?: string
  /** 1: normal. A supplier with any other value is marked in the list. */
  status?: Code
  /** When the supplier is paid: a key of `typeList`. */
  balance_type?: Code
  /** In fen, like the next field. */
  limit_amount?: Code
  send_amount?: Code
  contact_name?: string
  contact_phone?: string
  address_detail?: string
}

export interface StockCategoryEntry {
  id: Id
  name: string
  parent_id?: Id
  stock_goods_num?: Code
}

export interface StockCategory {
  parent: StockCategoryEntry
  child?: StockCategoryEntry[]
}

/** An online shop, in the group of its platform. */
export interface StockChannel {
  id: Id
  name: string
}
export type StockChannels =
  { name: string; list?: StockChannel[] }[] | Record<string, { name: string; list?: StockChannel[] }>

export interface CostCardSku {
  id?: Id
  name?: string
  code?: string
  /** Number of stock items that the SKU consumes. */
  number?: Code
  position?: Id
  /** The SKU's id on the sales platform. */
  vm_id?: Id
}

/** A goods item whose SKUs consume stock items. */
export interface CostCardGoods {
  id: Id
  name?: string
  thumb?: string
  code?: string
  skus?: CostCardSku[]
  /** Above 0: the goods item can't be related to stock items. */
  local?: Code
  tag?: string
  source_id?: Id
}

/** A stock item that a SKU consumes. */
export interface CostCardLine extends Partial<StockItem> {
  id: Id
  unit?: string
  /** How much of the item the SKU consumes. */
  number?: Code
}
