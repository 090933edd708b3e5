import type { StockCategoryKey } from '@/lib/const/stock'
import type { Choice } from './app'

type Id = string | number
/** A number, or its text. */
type Code = string | number

/** What the merchant has switched on: 1 or 0. */
export interface StockSetting {
  /** Items show their pictures. */
  thumb_mode?: Code
  /** Items have their places on shelves. */
  location_mode?: Code
  /** Who counts sees how many there should be. */
  check_mode?: Code
  /** Goods get their stock from here. */
  goods_sync_mode?: Code
}

/** One of a flat list of two levels. */
export interface FlatCategory extends Choice {
  parent_id?: Id
  /** How many rows it has. */
  number?: Code
}

/** What the stock of a warehouse can be narrowed by. */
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
  /** Beyond one of its alarm bounds. */
  label?: 'max' | 'min' | ''
}

export interface StockFlowEntry {
  type_str?: string
  ctime?: string
  remark?: string
  /** 1: out; else in. */
  inout?: Code
  number?: Code
}

/** What documents can name. */
export interface StockOrderConfig {
  warehouse?: Choice[]
  supplier?: Choice[]
}

/** A document, in a list without its lines. */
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
  /** Where a transfer goes. */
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
  /** In a stored document how many; before, what the warehouse has. */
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
  /** Of a stock-take: what there was, and how far it missed. */
  origin_number?: Code
  sub_number?: Code
  /** What was typed before the user stepped back, to add another item or to mend the header. */
  entered?: { number?: number; unit_price?: Code; fee?: number; supplier_id?: Id }
}

export interface Restock {
  total_number?: Code
  /** Below their lower bound. */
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
  /** Of the whole report, by the field of its rows. */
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
  /** 1: in use. */
  status?: Code
  /** The shops that it serves, with commas between them, and the same as a list. */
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

/** The shelves of a part of a warehouse. */
export interface ShelfArea {
  area: string
  boxs: Shelf[]
}

export interface Supplier {
  id: Id
  name: string
  code?: string
  /** 1: all is well. */
  status?: Code
  /** How it is paid. */
  balance_type?: Code
  /** Fen. */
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
  /** How many items it is made of. */
  number?: Code
  position?: Id
  /** Its id on the platform. */
  vm_id?: Id
}

/** A goods whose SKUs are made of stock items. */
export interface CostCardGoods {
  id: Id
  name?: string
  thumb?: string
  code?: string
  skus?: CostCardSku[]
  /** Above 0 it can't be related. */
  local?: Code
  tag?: string
  source_id?: Id
}

/** A stock item that a SKU consumes. */
export interface CostCardLine extends Partial<StockItem> {
  id: Id
  unit?: string
  /** How much. */
  number?: Code
}
