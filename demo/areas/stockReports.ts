/*
 * Answers five stock reports for a span of days and one or all warehouses. periodOf turns the
 * request into dates, warehouse and stock state, then a row builder such as inout or finance sums
 * moves or document lines per item or supplier through add. report sorts, numbers, totals and
 * pages those rows. The order of the fields handed to add matters, because byFigures sorts by the
 * first two.
 */
import dayjs from 'dayjs'
import { toYuan } from '@/utils/money'
import { pageOf } from '../reply'
import { stockOf } from '../seed/stock'
import { area, type Call } from '../service'
import { itemWith, supplierOf, type DemoDocument, type DemoItem, type StockState } from '../stock'

type Figures = Record<string, number>
/** The figures of each row, by the id of its item or supplier. */
type Rows = Map<number, Figures>

const PAGE_SIZE = 20
const round = (value: number) => Math.round(value * 100) / 100

function add(rows: Rows, key: number, figures: Figures) {
  const known = rows.get(key) ?? {}
  // Rounding after each addition keeps binary fractions out of the sums: 0.1 and 0.2 are stored as
  // 0.3.
  for (const [field, value] of Object.entries(figures)) known[field] = round((known[field] ?? 0) + value)
  rows.set(key, known)
}

interface Period {
  state: StockState
  warehouse: number
  isIn: (time: number) => boolean
}

function periodOf(call: Call): Period {
  const { fields } = call
  // Both ends count as whole days in Unix seconds, so a time of 23:59:59 on the last day is still
  // in.
  const from = dayjs(fields.start_time).startOf('day').unix()
  const to = dayjs(fields.end_time).endOf('day').unix()
  const isIn = (time: number) => time >= from && time <= to
  // A missing or non-numeric warehouse_id becomes 0, which isHere takes as every warehouse.
  return { state: stockOf(call), warehouse: Number(fields.warehouse_id) || 0, isIn }
}

const isHere = (place: number, { warehouse }: Period) => !warehouse || place === warehouse
const documentsOf = (period: Period, isMeant: (each: DemoDocument) => boolean) =>
  period.state.documents.filter(
    (each) => isMeant(each) && isHere(each.warehouse, period) && period.isIn(each.time),
  )
const isBought = ({ category, status }: DemoDocument) => category === 'buy' && status > 1

/**
 * The sign of a move picks its column: -3 adds 0 to in_num and 3 to out_num.
 */
function inout(period: Period) {
  const rows: Rows = new Map()
  for (const move of period.state.moves)
    if (isHere(move.warehouse, period) && period.isIn(move.time))
      add(rows, move.item, { in_num: Math.max(move.number, 0), out_num: Math.max(-move.number, 0) })
  return rows
}

/**
 * Counts lines, not documents: an item on two lines of one document gets a buy_num of 2.
 */
function buy(period: Period) {
  const rows: Rows = new Map()
  for (const { lines } of documentsOf(period, isBought))
    for (const { item, amount } of lines) add(rows, item, { buy_num: 1, buy_price: toYuan(amount) })
  return rows
}

function finance(period: Period) {
  const rows: Rows = new Map()
  for (const { lines, supplier } of documentsOf(period, isBought)) {
    // Summing per supplier within one document first makes buy_num count documents: lines of 500
    // and 700 for one supplier add 1, not 2.
    const amounts = new Map<number, number>()
    for (const line of lines) {
      // A line whose own supplier is missing or 0 goes to the document's supplier.
      const key = line.supplier || supplier
      amounts.set(key, (amounts.get(key) ?? 0) + line.amount)
    }
    for (const [key, amount] of amounts) add(rows, key, { buy_num: 1, buy_price: toYuan(amount) })
  }
  return rows
}

/** The amount of the sales less the cost of what was sold. */
function profit(period: Period) {
  const rows: Rows = new Map()
  const sales = documentsOf(period, ({ category, type }) => category === 'out' && type === 99)
  for (const { lines } of sales)
    for (const { item, amount, cost = 0 } of lines)
      add(rows, item, { pre_profit: toYuan(amount - cost), sold: toYuan(amount) })
  return rows
}

/**
 * less_num drops below zero when number is under origin: 8 against 10 gives -2.
 */
function check(period: Period) {
  const rows: Rows = new Map()
  for (const { lines } of documentsOf(period, ({ category, status }) => category === 'check' && status > 1))
    for (const { item, number, origin = 0 } of lines)
      add(rows, item, { num: origin, origin_num: number, less_num: number - origin })
  return rows
}

/** Sorts by the first figure, the highest first: the client numbers the rows. */
function byFigures([, one]: [number, Figures], [, other]: [number, Figures]) {
  const [first = 0, second = 0] = Object.values(one)
  const [otherFirst = 0, otherSecond = 0] = Object.values(other)
  // A tie in the first figure gives 0, so the second decides: 80 goes before 50.
  return otherFirst - first || otherSecond - second
}

/** The rows of the page that the call asks for, and the sums of all rows. */
function report(call: Call, rows: Rows, about: (id: number) => object) {
  const total: Figures = {}
  for (const figures of rows.values())
    for (const [field, value] of Object.entries(figures)) total[field] = round((total[field] ?? 0) + value)
  // Numbering comes after the sort and before pageOf, so the 21st row has id 21 on whichever page
  // it lands.
  const list = [...rows]
    .sort(byFigures)
    .map(([id, figures], at) => ({ id: at + 1, ...about(id), ...figures }))
  return { data: { data: pageOf(list, call.fields, PAGE_SIZE).data, total } }
}

const aboutItem =
  ({ state }: Period, unit: 'stock_unit' | 'buy_unit') =>
  (id: number) => {
    const item: DemoItem = itemWith(state, id)
    return { name: item.name, code: item.code, [unit]: item[unit] }
  }

/** What a warehouse has bought, used and earned in a period. */
export default area(({ stock }) => {
  const answer = (rowsOf: (period: Period) => Rows, unit: 'stock_unit' | 'buy_unit') => (call: Call) => {
    const period = periodOf(call)
    return report(call, rowsOf(period), aboutItem(period, unit))
  }
  stock.get('/report/Inout/', answer(inout, 'stock_unit'))
  stock.get('/report/Buy/', answer(buy, 'buy_unit'))
  stock.get('/report/Check/', answer(check, 'stock_unit'))
  stock.get('/report/Profit/', (call) => {
    const period = periodOf(call)
    const rows = profit(period)
    const about = aboutItem(period, 'buy_unit')
    return report(call, rows, (id) => {
      // The ids that report passes are the keys of rows, so this lookup can't miss.
      const { pre_profit = 0, sold = 0 } = rows.get(id)!
      // A profit of 30 on sales of 80 gives 37.5%; with no sales the check avoids dividing by
      // zero.
      return { ...about(id), profit_per: `${sold ? round((pre_profit / sold) * 100) : 0}%` }
    })
  })
  stock.get('/report/Finance/', (call) => {
    const period = periodOf(call)
    return report(call, finance(period), (id) => {
      const supplier = supplierOf(period.state, id)
      // Purchases whose supplier isn't found still get a row, under this fallback name.
      return { name: supplier?.name ?? '未指定供应商', code: supplier?.code ?? '' }
    })
  })
})
