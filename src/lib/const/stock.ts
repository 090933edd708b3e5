import type { Choice } from '@/types/app'

export const STOCK_ORDER_CATEGORY_BUY = 'buy'
export const STOCK_ORDER_CATEGORY_IN = 'in'
export const STOCK_ORDER_CATEGORY_OUT = 'out'
export const STOCK_ORDER_CATEGORY_SHIFT = 'shift'
export const STOCK_ORDER_CATEGORY_REFUND = 'refund'
export const STOCK_ORDER_CATEGORY_CHECK = 'check'

/** Kinds of stock documents. */
export type StockCategoryKey = 'buy' | 'in' | 'out' | 'shift' | 'refund' | 'check'

interface StockOrderCategory {
  name: string
  value: StockCategoryKey
  /** Names of the sub-types, by their code. */
  types: Record<string, string>
}

const inTypes = { 1: '初期入库', 2: '其他入库', 3: '采购入库' }
const outTypes = { 1: '退货出库', 2: '过期出库', 3: '报损出库', 4: '领料出库', 9: '其他出库', 99: '销售出库' }
const refundTypes = { 1: '损坏退货', 2: '错发退货', 3: '积压退货', 4: '其他退货' }
const checkTypes = { 1: '指定物品', 2: '随机盘点', 3: '全部盘点' }
/** Sub-type of a stock check (盘点) that counts everything in the warehouse. */
export const CHECK_ALL = '3'

/** The kinds of stock documents, in the order in which the client offers them. */
export const STOCK_ORDER_CATEGORY_MAP: Record<StockCategoryKey, StockOrderCategory> = {
  buy: { name: '采购', value: STOCK_ORDER_CATEGORY_BUY, types: {} },
  in: { name: '入库', value: STOCK_ORDER_CATEGORY_IN, types: inTypes },
  out: { name: '出库', value: STOCK_ORDER_CATEGORY_OUT, types: outTypes },
  shift: { name: '调拨', value: STOCK_ORDER_CATEGORY_SHIFT, types: {} },
  refund: { name: '退货', value: STOCK_ORDER_CATEGORY_REFUND, types: refundTypes },
  check: { name: '盘点', value: STOCK_ORDER_CATEGORY_CHECK, types: checkTypes },
}

/** The sub-types of a kind of document, as options of a filter. */
export const typeOptions = (key: StockCategoryKey): Choice[] =>
  Object.entries(STOCK_ORDER_CATEGORY_MAP[key].types).map(([value, name]) => ({ name, value }))

/** Whether a stock document is confirmed (2), or is a purchase that was turned into a stock-in (3). */
export const isSettled = (status?: string | number) => Number(status) === 2 || Number(status) === 3

type StockHeaderField = 'warehouse_id' | 'supplier_id' | 'branch_id' | 'type' | 'cdate' | 'pdate'

/** A row in the header of a stock document's form. Every row on show must be filled in. */
export interface StockHeaderRow {
  title: string
  field: StockHeaderField
  /** "select": the user picks one of a few entries, shown by name. */
  type: 'select' | 'date'
}

const rowOf =
  (type: StockHeaderRow['type']) =>
  (field: StockHeaderField, title: string): StockHeaderRow => ({
    title,
    field,
    type,
  })
const select = rowOf('select')
const date = rowOf('date')

/** Header rows for all kinds of stock documents except purchases: see `buyHeader`. */
export const STOCK_ORDER_FORM_TPL_MAP: Partial<Record<StockCategoryKey, StockHeaderRow[]>> = {
  in: [select('warehouse_id', '仓库'), select('type', '入库类型'), date('cdate', '期望到货日期')],
  out: [
    select('warehouse_id', '仓库'),
    select('type', '出库类型'),
    select('supplier_id', '供应商'),
    date('cdate', '出库日期'),
  ],
  shift: [select('warehouse_id', '来源仓库'), select('branch_id', '目标仓库'), date('cdate', '调拨日期')],
  refund: [
    select('warehouse_id', '仓库'),
    select('supplier_id', '供应商'),
    select('type', '退货原因'),
    date('cdate', '退货日期'),
  ],
  check: [select('type', '盘点类型'), select('warehouse_id', '选择仓库'), date('cdate', '盘点日期')],
}

/** Header rows for a purchase. It asks only for what isn't known from the page that started it. */
export const buyHeader = (isOfSupplier: boolean, hasWarehouse: boolean): StockHeaderRow[] => [
  ...(isOfSupplier ? [select('supplier_id', '指定供应商')] : []),
  ...(hasWarehouse ? [] : [select('warehouse_id', '仓库')]),
  date('cdate', '订单日期'),
  date('pdate', '期望到货日期'),
]

export type StockReportKind = 'inout' | 'buy' | 'profit' | 'finance' | 'check'

export interface StockReport {
  icon: string
  title: string
  des: string
  field: StockReportKind
  /** The service's name for this report. */
  url: string
  /** The figures in each row of the report; one of them is shown at a time. */
  tabs: { title: string; field: string }[]
}

const tab = (title: string, field: string) => ({ title, field })

export const reportMenu: { group_title: string; menus: StockReport[] }[] = [
  {
    group_title: '出入库',
    menus: [
      {
        icon: 'wupinchurukuhuizong1',
        title: '物品出入库汇总',
        des: '一段时间内物品的出入库情况，包括出入库数量金额等',
        field: 'inout',
        url: 'Inout',
        tabs: [tab('入库', 'in_num'), tab('出库', 'out_num')],
      },
      {
        icon: 'wupincaigoufenxi1',
        title: '物品采购分析',
        des: '一段时间内物品的采购情况，包括采购的数量金额等',
        field: 'buy',
        url: 'Buy',
        tabs: [tab('笔数', 'buy_num'), tab('金额', 'buy_price')],
      },
    ],
  },
  {
    group_title: '财务',
    menus: [
      {
        icon: 'shangpinmaolifenxi1',
        title: '商品毛利分析',
        des: '一段时间内根据商品和销售毛利情况分析，包括销售额成本等',
        field: 'profit',
        url: 'Profit',
        tabs: [tab('毛利', 'pre_profit'), tab('毛利率', 'profit_per')],
      },
      {
        icon: 'gongyingshangduizhang1',
        title: '供应商对帐',
        des: '一段时间内根据供应商的采购单据进行对帐号，包括单量数量金额等',
        field: 'finance',
        url: 'Finance',
        tabs: [tab('笔数', 'buy_num'), tab('金额', 'buy_price')],
      },
    ],
  },
  {
    group_title: '盘点',
    menus: [
      {
        icon: 'pandianyingkui1',
        title: '盘点盈亏分析',
        des: '一段时间内物品的盘点盈亏的情况，包括盈亏的数量和金额',
        field: 'check',
        url: 'Check',
        tabs: [tab('账面数', 'num'), tab('实盘数', 'origin_num'), tab('盈亏数', 'less_num')],
      },
    ],
  },
]
