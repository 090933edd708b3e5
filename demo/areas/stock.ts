/*
 * Turns the stock state into the rows that stock lists and item pickers show, and keeps the stock
 * settings. For a list, a call goes through stockOf for the state, itemsFor for the matching items
 * and pageOf for one page, and the items of that page then become rows. Warehouse 0 means that no
 * warehouse was chosen. Apart from the settings, which are changed in place, the handlers only
 * read the state.
 */
import dayjs from 'dayjs'
import { withOrigin } from '../files'
import { pageOf } from '../reply'
import { stockOf } from '../seed/stock'
import { area, type Call } from '../service'
import {
  categoryRows,
  idsIn,
  itemsNamed,
  itemWith,
  labelOf,
  positionOf,
  quantityOf,
  showLine,
  warehouseChoices,
  type DemoItem,
  type StockState,
} from '../stock'
import { stamp } from '../time'

/**
 * The values come back as the filter field of a call. There 0 arrives as the string '0', which is
 * why isMeant compares with '0'.
 */
const filters = [
  { name: '全部物品', value: 0 },
  { name: '低库存', value: 'min' },
  { name: '高库存', value: 'max' },
  { name: '无库存', value: 'none' },
]

/** The items of a warehouse that match what the call asks for. */
function itemsFor(state: StockState, { warehouse_id, category, filter, keyword }: Call['fields']) {
  const warehouse = Number(warehouse_id) || 0
  // Without a category this stays undefined rather than an empty set, since an empty set would
  // reject every item.
  const categories = Number(category) ? idsIn(state, Number(category)) : undefined
  const isMeant = (item: DemoItem) => {
    if (warehouse && !item.warehouses.has(warehouse)) return false
    if (categories && !categories.has(item.category_id)) return false
    // Items without stock are found by their quantity, not by their label, so this case must be
    // decided before the comparison of labels below.
    if (filter === 'none') return quantityOf(state, item.id, warehouse) === 0
    return !filter || filter === '0' || labelOf(state, item, warehouse) === filter
  }
  return itemsNamed(state, keyword).filter(isMeant)
}

/** The stock of each warehouse, and how it has changed. */
export default area(({ stock }) => {
  const rowsOf = (call: Call) => {
    const state = stockOf(call)
    const warehouse = Number(call.fields.warehouse_id) || 0
    const page = pageOf(itemsFor(state, call.fields), call.fields)
    const data = page.data.map((item) => ({
      id: item.id,
      name: item.name,
      thumb: item.thumb,
      code: item.code,
      number: quantityOf(state, item.id, warehouse),
      unit: item.stock_unit,
      position: positionOf(state, item.id, warehouse),
      label: labelOf(state, item, warehouse),
    }))
    return withOrigin({ ...page, data }, call.origin)
  }
  stock.get('/index/', rowsOf)
  stock.get('/index/search/', rowsOf)
  stock.get('/index/config/', (call) => {
    const state = stockOf(call)
    return {
      warehouses: warehouseChoices(state),
      filters,
      categorys: [
        { name: '全部分类', value: 0, parent_id: '' },
        ...state.categories.map(({ id, name, parent }) => ({ name, value: id, parent_id: parent || '' })),
      ],
    }
  })

  /** Stock changes of the last thirty days, the newest first. */
  stock.get('/stock/detail/', (call) => {
    const state = stockOf(call)
    const { id } = itemWith(state, call.fields.id)
    const warehouse = Number(call.fields.warehouse_id) || 0
    const since = dayjs().subtract(30, 'day').unix()
    // The moves are turned round after filtering, so the newest come first only as long as
    // state.moves is kept in order of time. The sign is split off for the client: a move of -3
    // becomes inout 1 with number 3, a move of 3 becomes inout 0.
    const flows = state.moves
      .filter(
        (each) => each.item === id && each.time >= since && (!warehouse || each.warehouse === warehouse),
      )
      .toReversed()
      .map(({ type_str, time, remark, number }) => ({
        type_str,
        ctime: stamp(time),
        remark,
        inout: number < 0 ? 1 : 0,
        number: Math.abs(number),
      }))
    return { flows }
  })

  /** Items as rows to choose from, for a purchase or another stock document. */
  const linesOf = (call: Call) => {
    const state = stockOf(call)
    const warehouse = Number(call.fields.warehouse_id) || 0
    const supplier = state.suppliers.find(({ id }) => String(id) === call.fields.js_supplier_idx)
    // With no supplier chosen, or an unknown one, the map is empty just as for a supplier without
    // an agreement, so the filter below lets all items pass.
    const agreed = new Map(supplier?.agreed.map((each) => [each.item, each]))
    // A supplier without an agreement can deliver any item.
    const items = itemsFor(state, call.fields).filter(({ id }) => !agreed.size || agreed.has(id))
    const page = pageOf(items, call.fields)
    const data = page.data.map((item) => ({
      ...showLine(state, item, warehouse),
      supplier_id: supplier?.id ?? '',
    }))
    return withOrigin({ ...page, data }, call.origin)
  }
  stock.get('/stock/list/', linesOf)
  stock.get('/stock/search/', linesOf)
  stock.get('/index/category/', (call) => {
    const state = stockOf(call)
    // Only the warehouse is handed on, so a category, filter or keyword in the call doesn't narrow
    // the categories to choose from.
    return categoryRows(state, itemsFor(state, { warehouse_id: call.fields.warehouse_id ?? '' }))
  })

  stock.get('/setting/', (call) => ({ data: stockOf(call).setting }))
  stock.post('/setting/submit/', (call) => {
    const { setting } = stockOf(call)
    const { field = '', val } = call.fields
    // A field that the settings don't have is ignored without an error. Values are reduced to a
    // switch: '1' gives 1, while '0', an empty or a non-numeric value gives 0.
    if (field in setting) setting[field as keyof typeof setting] = Number(val) ? 1 : 0
  })
})
