/*
 * Records stock documents, lists them and proposes lines for new ones. Requests that write carry
 * JSON inside form fields; readHead and readLines parse and check it before addDocument or receive
 * gets it, so a refusal there leaves the state as it was. A purchase is confirmed through the
 * status route, and a submit without a type receives the document that relate_id names instead of
 * adding one. The routes for stock-takes, restocking and prediction only build rows, and nothing
 * is stored until the client submits them.
 */
import dayjs from 'dayjs'
import type { StockCategoryKey } from '@/lib/const/stock'
import { toFen } from '@/utils/money'
import { withOrigin } from '../files'
import { pageOf, refuse } from '../reply'
import { stockOf } from '../seed/stock'
import { area, type Call } from '../service'
import {
  addDocument,
  confirmPurchase,
  documentWith,
  itemWith,
  quantityOf,
  receive,
  showDocument,
  showLine,
  warehouseChoices,
  warehouseWith,
  type DemoItem,
  type DemoLine,
  type StockState,
} from '../stock'

/**
 * The head of a document as the client sends it in the params field. Ids may be numbers or
 * strings, so readHead converts them before they are stored or compared.
 */
interface Head {
  warehouse_id?: string | number
  supplier_id?: string | number
  branch_id?: string | number
  type?: string | number
  cdate?: string
  pdate?: string
  remark?: string
  relate_id?: string | number
}
interface Line {
  id: number
  goods_id?: number
  number?: string | number
  /** Yuan. */
  amount?: string | number
  supplier?: string | number
  supplier_id?: string | number
}

/**
 * An empty field is parsed as 'null' and so ends in the fallback, as does a JSON null. Text that
 * isn't valid JSON throws.
 */
const read = <T>(text = '', fallback: T): T => (JSON.parse(text || 'null') as T | null) ?? fallback

/** Phones write days as "2024-03-5 ". */
const dayOf = (text = '') => (text.trim() ? dayjs(text.trim().replaceAll('-', '/')).format('YYYY-MM-DD') : '')

/**
 * Checks all lines before returning any, so one bad line refuses the whole document. With
 * mayBeNone a quantity of 0 is accepted, which a stock-take needs for an item that has run out.
 */
function readLines(state: StockState, text?: string, mayBeNone = false) {
  const lines = read<Line[]>(text, [])
  if (!lines.length) throw refuse('请选择物品')
  return lines.map((line): DemoLine => {
    const number = Number(line.number)
    // A line may have an id of its own next to goods_id, so goods_id goes first and id counts only
    // without it.
    const { id, name } = itemWith(state, line.goods_id || line.id)
    // The comparison is negated so that NaN, from a missing or non-numeric quantity, is refused
    // too; number <= 0 would let it through.
    if (!(number > 0) && !(mayBeNone && number === 0)) throw refuse(`${name}的数量有误`)
    const supplier = Number(line.supplier ?? line.supplier_id) || 0
    return { item: id, number, amount: toFen(line.amount ?? 0), supplier }
  })
}

/**
 * Ids that are missing or not numeric become 0, which stands for none. The warehouse is the
 * exception: it is looked up, and its own id is stored.
 */
function readHead(state: StockState, head: Head) {
  return {
    warehouse: warehouseWith(state, head.warehouse_id).id,
    supplier: Number(head.supplier_id) || 0,
    branch: Number(head.branch_id) || 0,
    type: Number(head.type) || 0,
    cdate: dayOf(head.cdate),
    pdate: dayOf(head.pdate),
    remark: head.remark ?? '',
  }
}

/** Stock documents: purchases, stock-ins and the like. */
export default area(({ stock }) => {
  stock.get('/order/config/', (call) => {
    const state = stockOf(call)
    return {
      warehouse: [{ name: '所有仓库', value: '' }, ...warehouseChoices(state)],
      supplier: [
        { name: '所有供应商', value: '' },
        ...state.suppliers.map(({ id, name }) => ({ name, value: id })),
      ],
    }
  })

  const listOf = (call: Call, category: StockCategoryKey) => {
    const state = stockOf(call)
    const { fields } = call
    // A filter that is missing or empty matches everything. Otherwise the stored value is compared
    // as a string, because the fields of a call are strings.
    const wanted = (field: string, value: string | number) =>
      !fields[field] || fields[field] === String(value)
    // A document belongs to a supplier if its head or at least one of its lines names it, since
    // lines can have suppliers of their own. The date asked for goes through dayOf because stored
    // dates have that form: "2024-3-5" must find "2024-03-05".
    const rows = state.documents.filter(
      (each) =>
        each.category === category &&
        wanted('warehouse_id', each.warehouse) &&
        (wanted('supplier_id', each.supplier) ||
          each.lines.some((line) => wanted('supplier_id', line.supplier))) &&
        wanted('branch_id', each.branch) &&
        wanted('type', each.type) &&
        (!fields.cdate || dayOf(fields.cdate) === each.cdate),
    )
    const page = pageOf(rows, fields)
    return { ...page, data: page.data.map((each) => showDocument(state, each)) }
  }
  stock.get('/order/list/', (call) => listOf(call, call.fields.category as StockCategoryKey))
  stock.get('/buy/order/', (call) => listOf(call, 'buy'))
  stock.get('/order/detail/', (call) => {
    const state = stockOf(call)
    const document = documentWith(state, call.fields.id)
    const goods = document.lines.map((line) => {
      const { origin = 0, number, amount, supplier } = line
      const known = showLine(state, itemWith(state, line.item), document.warehouse)
      // Only a stock-take gets these fields; for other categories counted is false, and spreading
      // false adds nothing. Rounding to two decimals removes floating-point noise: 2.3 counted
      // against 2 gives 0.3, not 0.2999999999999998.
      const counted = document.category === 'check' && {
        origin_number: origin,
        sub_number: Math.round((number - origin) * 100) / 100,
      }
      // The values of the document come after those of the item, so that they replace fields of
      // the same name from showLine.
      return { ...known, number, amount, supplier_id: supplier, ...counted }
    })
    return withOrigin({ ...showDocument(state, document), goods }, call.origin)
  })

  stock.post('/buy/submit/', (call) => {
    const state = stockOf(call)
    const head = readHead(state, read<Head>(call.fields.params, {}))
    addDocument(state, { ...head, type: 0, category: 'buy', lines: readLines(state, call.fields.goods) })
  })

  stock.post('/order/submit/', (call) => {
    const state = stockOf(call)
    const given = read<Head>(call.fields.params, {})
    const category = call.fields.type as StockCategoryKey | ''
    // Without a type the lines are a delivery for an existing document. This returns before
    // readHead, so the params need only relate_id here.
    if (!category)
      return receive(state, documentWith(state, given.relate_id), readLines(state, call.fields.goods))
    const head = readHead(state, given)
    if (category === 'shift') {
      // For a shift, branch holds the id of the target warehouse. The result isn't used; the call
      // is there to look the warehouse up before the document is added.
      warehouseWith(state, head.branch)
      if (head.branch === head.warehouse) throw refuse('来源仓库和目标仓库不能相同')
    }
    addDocument(state, {
      ...head,
      category,
      lines: readLines(state, call.fields.goods, category === 'check'),
    })
  })

  stock.post('/order/status/', (call) => {
    const state = stockOf(call)
    const document = documentWith(state, call.fields.id)
    // Fields are strings, so the status is compared with '2', not 2. Purchases are the only
    // documents that can be confirmed.
    if (document.category !== 'buy' || call.fields.status !== '2') throw refuse('该单据不可确认')
    confirmPurchase(state, document)
  })

  /** Deleting a document doesn't undo its changes of the stock. */
  stock.post('/order/delete/', (call) => {
    const state = stockOf(call)
    const gone = documentWith(state, call.fields.id)
    // The list is replaced, not changed in place, so code that kept the former array would still
    // see the document.
    state.documents = state.documents.filter((each) => each !== gone)
  })

  /** The items to count in a stock-take if the user doesn't choose them. */
  stock.post('/order/checkSubmit/', (call) => {
    const state = stockOf(call)
    const head = readHead(state, read<Head>(call.fields.params, {}))
    const kept = state.items.filter(({ warehouses }) => warehouses.has(head.warehouse))
    // A random count takes other items each time.
    const turn = state.documents.length % 4
    // For type 2 every fourth item is taken, beginning at turn: with 5 documents turn is 1, so
    // positions 1, 5, 9 and so on. The choice changes once the number of documents does. Other
    // types count everything the warehouse keeps.
    const chosen = head.type === 2 ? kept.filter((_, at) => at % 4 === turn) : kept
    return withOrigin({ showGoods: chosen.map((item) => showLine(state, item, head.warehouse)) }, call.origin)
  })

  /** An item as a line of a purchase: from the supplier with whom the merchant has agreed on its price. */
  const proposed = (state: StockState, item: DemoItem, warehouse: number) => {
    // If several suppliers have agreed on the item, the first in the list wins. Without one the
    // supplier stays empty for the user to fill in.
    const usual = state.suppliers.find(({ agreed }) => agreed.some((each) => each.item === item.id))
    return { ...showLine(state, item, warehouse), supplier_id: usual?.id ?? '' }
  }

  stock.get('/buy/restock/', (call) => {
    const state = stockOf(call)
    const { id: warehouse } = warehouseWith(state, call.fields.warehouse_id)
    const kept = state.items.filter(({ warehouses }) => warehouses.has(warehouse))
    // An empty minimum counts as 0, so such an item isn't low unless its quantity is negative. It
    // is counted in invalid_number below instead, as is one whose minimum is 0.
    const low = kept.filter((item) => quantityOf(state, item.id, warehouse) < Number(item.stock_min))
    return withOrigin(
      {
        total_number: kept.length,
        low_number: low.length,
        invalid_number: kept.filter(({ stock_min }) => !Number(stock_min)).length,
        goods: low.map((item) => proposed(state, item, warehouse)),
      },
      call.origin,
    )
  })

  /** Proposes what to buy: items that were used or handed on in the reference period will be needed again. */
  stock.get('/buy/predict/', (call) => {
    const state = stockOf(call)
    const { history_start, history_end, warehouse_id } = call.fields
    const { id: warehouse } = warehouseWith(state, warehouse_id)
    const from = dayjs(dayOf(history_start)).unix()
    // The end is moved to the last second of its day so that documents of that day count. If
    // either day is missing, its time is NaN, all comparisons fail and nothing is proposed.
    const to = dayjs(dayOf(history_end)).endOf('day').unix()
    const used = new Set(
      state.documents
        .filter(({ category }) => category === 'out' || category === 'shift')
        .filter((each) => each.warehouse === warehouse && each.time >= from && each.time <= to)
        .flatMap(({ lines }) => lines.map(({ item }) => item)),
    )
    // Going through state.items rather than the ids proposes an item once, however many documents
    // used it, and leaves out items that have been removed from the list since.
    const items = state.items.filter(({ id }) => used.has(id))
    return withOrigin(
      items.map((item) => proposed(state, item, warehouse)),
      call.origin,
    )
  })
})
