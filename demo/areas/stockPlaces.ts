/*
 * Manages where stock is kept and who supplies it: warehouses, their shelves and slots, suppliers
 * and supplier agreements. A shelf belongs to a warehouse and has layers, a layer has slots, and a
 * slot maps item ids to quantities. New records and slots draw their ids from the one counter
 * state.nextId, so a slot can be found by its id alone. The save functions finish their checks
 * before they draw an id or change a record.
 */
import { withOrigin } from '../files'
import { found, refuse } from '../reply'
import { stockOf } from '../seed/stock'
import { area, recordOf, type Call } from '../service'
import {
  itemWith,
  showLine,
  warehouseChoices,
  warehouseWith,
  type DemoShelf,
  type StockState,
} from '../stock'

const split = (text = '') => text.split(',').filter(Boolean)

const showWarehouse = (warehouse: StockState['warehouses'][number]) => ({
  ...warehouse,
  source_id: warehouse.source.join(),
})

/**
 * Adds a warehouse, or changes the one whose id is given. The fields are picked by name, so an
 * edit can't alter the id or the code.
 */
function saveWarehouse(call: Call) {
  const state = stockOf(call)
  const { id, name = '', status, source_id } = call.fields
  if (!name.trim()) throw refuse('仓库名称不能为空')
  if (state.warehouses.some((each) => each.name === name && String(each.id) !== id))
    throw refuse('仓库名称已存在')
  const own = { name, status: Number(status) ? 1 : 0, source: split(source_id) }
  if (id) return void Object.assign(warehouseWith(state, id), own)
  const next = state.nextId++
  state.warehouses.push({ id: next, code: `CK${next}`, ...own })
}

const slotWith = ({ shelves }: StockState, id?: string) =>
  found(
    shelves
      .flatMap(({ layers }) => layers.flatMap(({ tags }) => tags))
      .find((slot) => String(slot.id) === id),
    '货位不存在',
  )

/**
 * Slots are numbered from 1 in each layer, but their ids run on across layers: a shelf with 3
 * layers of 4 slots uses up 12 ids.
 */
const newSlots = (state: StockState, count: number) =>
  Array.from({ length: count }, (_, at) => ({ id: state.nextId++, code: at + 1, items: new Map() }))

/**
 * Adds a shelf with all its layers and empty slots at once. Its code must be unique within the
 * warehouse, because addSlot finds the shelf by warehouse and code.
 */
function addShelf(call: Call) {
  const state = stockOf(call)
  const { box = '', layer, tag, warehouse_id } = call.fields
  const { id: warehouse } = warehouseWith(state, warehouse_id)
  const [layers, tags] = [Number(layer), Number(tag)]
  if (!box.trim()) throw refuse('货架编号不能为空')
  // An empty field becomes 0 and text becomes NaN, so both are refused here along with fractions
  // such as 2.5.
  if (!Number.isInteger(layers) || layers < 1 || layers > 20) throw refuse('货架层数应为1到20的整数')
  if (!Number.isInteger(tags) || tags < 1 || tags > 500) throw refuse('每层个数应为1到500的整数')
  if (state.shelves.some((shelf) => shelf.warehouse === warehouse && shelf.code === box))
    throw refuse('货架编号已存在')
  // The area is the first character of the code in upper case: shelf "b12" stands in area B. The
  // check for an empty code above makes sure there is one.
  const shelf: DemoShelf = {
    warehouse,
    area: box[0]!.toUpperCase(),
    code: box,
    layers: Array.from({ length: layers }, (_, at) => ({ code: at + 1, tags: newSlots(state, tags) })),
  }
  state.shelves.push(shelf)
}

function addSlot(call: Call) {
  const state = stockOf(call)
  const { warehouse_id, box, layer: code } = call.fields
  const shelf = state.shelves.find((each) => String(each.warehouse) === warehouse_id && each.code === box)
  // If the shelf is missing, so is the layer, and both end in the same refusal.
  const { tags } = found(
    shelf?.layers.find((each) => String(each.code) === code),
    '货架不存在',
  )
  if (tags.length >= 500) throw refuse('货架每层最多添加500个')
  // The next code follows from the length before the push: a layer with 12 slots gets slot 13.
  // This holds as long as slots are only added at the end.
  tags.push({ id: state.nextId++, code: tags.length + 1, items: new Map() })
}

function saveSupplier(call: Call) {
  const state = stockOf(call)
  const { id, name = '', ...own } = recordOf(call.fields)
  if (!name) throw refuse('名称不能为空')
  if (state.suppliers.some((each) => each.name === name && String(each.id) !== id))
    throw refuse('供应商已存在')
  if (id) {
    const supplier = supplierWith(state, id)
    Object.assign(supplier, own, { name })
    return { data: { id: supplier.id } }
  }
  const next = state.nextId++
  // The order matters: fields from the request may replace the default code, status and agreement,
  // while the checked name comes last.
  state.suppliers.push({ id: next, code: `GYS${next}`, status: 1, agreed: [], ...own, name })
  return { data: { id: next } }
}

/**
 * The function saveSupplier above can use this constant because it runs only when a request comes
 * in, after the module has been loaded.
 */
const supplierWith = ({ suppliers }: StockState, id?: string) =>
  found(
    suppliers.find((supplier) => String(supplier.id) === id),
    '供应商不存在',
  )

/** Warehouses with their shelves, and the suppliers. */
export default area(({ stock }) => {
  stock.any('/warehouse/list/', (call) => stockOf(call).warehouses.map(showWarehouse))
  stock.get('/warehouse/config/', ({ merchant }) => ({
    source: merchant.shops.map(({ id, title }) => ({ value: String(id), name: title })),
  }))
  stock.get('/warehouse/detail/', (call) => showWarehouse(warehouseWith(stockOf(call), call.fields.id)))
  stock.post('/warehouse/submit/', saveWarehouse)

  stock.get('/location/config/', (call) => ({
    warehouses: warehouseChoices(stockOf(call)),
  }))
  stock.get('/location/list/', (call) => {
    const shelves = stockOf(call).shelves.filter(
      (each) => String(each.warehouse) === call.fields.warehouse_id,
    )
    // Groups the warehouse's shelves by area, in the order in which the areas first appear. A
    // slot's number is the sum over its items: 3 of one and 5 of another give 8, and an empty slot
    // gives 0.
    return [...new Set(shelves.map(({ area: name }) => name))].map((name) => ({
      area: name,
      boxs: shelves
        .filter((shelf) => shelf.area === name)
        .map(({ code, layers }) => ({
          code,
          layers: layers.map((layer) => ({
            code: layer.code,
            tags: layer.tags.map(({ id, code: place, items }) => ({
              id,
              code: place,
              number: [...items.values()].reduce((sum, number) => sum + number, 0),
            })),
          })),
        })),
    }))
  })
  stock.post('/location/submit/', addShelf)
  stock.post('/location/add/', addSlot)
  stock.get('/location/detail/', (call) => {
    const state = stockOf(call)
    const warehouse = Number(call.fields.warehouse_id)
    const { items } = slotWith(state, call.fields.id)
    // The number is that of the slot and replaces one from showLine. The warehouse in the call
    // only serves showLine; it plays no part in finding the slot.
    return withOrigin(
      [...items].map(([id, number]) => ({ ...showLine(state, itemWith(state, id), warehouse), number })),
      call.origin,
    )
  })
  stock.post('/location/relate/', (call) => {
    const state = stockOf(call)
    const given = JSON.parse(call.fields.goods || '[]') as { id: number; number: string | number }[]
    const slot = slotWith(state, call.fields.position)
    // Replaces everything in the slot, so items that aren't sent are gone from it. If an item is
    // sent twice, the last quantity counts, and one that isn't numeric becomes 0. No stock move is
    // recorded here.
    slot.items = new Map(given.map(({ id, number }) => [itemWith(state, id).id, Number(number) || 0]))
  })

  stock.any('/supplier/list/', (call) => {
    const { keyword = '' } = call.fields
    // An empty keyword is contained in every name and so lists all suppliers. The agreements are
    // left out, as they have a route of their own.
    return stockOf(call)
      .suppliers.filter(({ name }) => name.includes(keyword))
      .map(({ agreed: _agreed, ...supplier }) => supplier)
  })
  stock.get('/supplier/detail/', (call) => {
    const { agreed: _agreed, ...supplier } = supplierWith(stockOf(call), call.fields.id)
    return supplier
  })
  stock.post('/supplier/submit/', saveSupplier)
  stock.post('/supplier/delete/', (call) => {
    const state = stockOf(call)
    const gone = supplierWith(state, call.fields.id)
    state.suppliers = state.suppliers.filter((supplier) => supplier !== gone)
    // The supplier leaves the list but is kept in formerSuppliers, with its agreement.
    state.formerSuppliers.push(gone)
  })
  stock.get('/agreement/detail/', (call) => {
    const state = stockOf(call)
    // Quantities of an agreement are shown in the unit in which the item is bought, not the one in
    // which it is stocked.
    const goods = supplierWith(state, call.fields.supplier_id).agreed.map(({ item, number, fee }) => {
      const { id, name, code, thumb, buy_unit } = itemWith(state, item)
      return { id, name, code, thumb, unit: buy_unit, number, fee }
    })
    return withOrigin({ goods }, call.origin)
  })
  stock.post('/agreement/submit/', (call) => {
    const state = stockOf(call)
    const given = JSON.parse(call.fields.goods || '[]') as { id: number; number?: number; fee?: number }[]
    // Replaces the whole agreement. Sending no items empties it, after which the item picker for
    // this supplier offers all items again. A missing number or fee becomes 0.
    supplierWith(state, call.fields.supplier_id).agreed = given.map(({ id, number = 0, fee = 0 }) => ({
      item: itemWith(state, id).id,
      number: Number(number),
      fee: Number(fee),
    }))
  })
})
