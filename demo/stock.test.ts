/*
 * Tests the demo stock through the app's own store and API calls, then checks what lists, flows
 * and reports show. `submit` sends a document, `newest` finds the latest one and `receive` books a
 * stock-in that waits; a purchase must be confirmed before it has such a stock-in. Figures are
 * often read before and after a step, because the seed has already filled the stock. The setup
 * before each test renews the shared `store`, `flour` and `rare`.
 */
import dayjs from 'dayjs'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test } from 'vitest'
import { $api } from '@/api'
import { API_STOCK } from '@/config/settings'
import type { StockCategoryKey } from '@/lib/const/stock'
import { useStockStore } from '@/store/modules/stock'
import type { StockOrder, StockReportRow, StockRow } from '@/types/stock'
import { seedStock } from './seed/stock'
import type { DemoItem } from './stock'
import { startDemo } from './testing'

const [KITCHEN, SHOP] = [11, 13]

let store: ReturnType<typeof useStockStore>
/** `flour` is bought in bags of 25 kg and kept in all warehouses. `rare` isn't kept in the warehouse `SHOP`. */
let flour: DemoItem
let rare: DemoItem

beforeEach(async () => {
  setActivePinia(createPinia())
  store = useStockStore()
  const { items } = (await startDemo()).merchants[0]!.part(seedStock)
  flour = items.find(({ name }) => name === '高筋面粉')!
  rare = items.find(({ warehouses }) => !warehouses.has(SHOP))!
})

/** All pages of a list. */
async function all<T>(getPage: (page: number) => Promise<T[] | undefined>) {
  const rows: T[] = []
  // Ends at the first page that is empty or missing, so a list must answer a page past its end
  // with no rows, or this would go on forever.
  for (let page = 1; ; page++) {
    const added = (await getPage(page)) ?? []
    if (!added.length) return rows
    rows.push(...added)
  }
}
const stockOf = (warehouse_id: number) =>
  all(
    async (page) =>
      (await $api.call<{ data: StockRow[] }>(`${API_STOCK}/index/`, { warehouse_id, page }, 'get')).data
        ?.data,
  )
/**
 * Undefined if the warehouse doesn't list the item, which is not the same as a stock of 0.
 */
const numberOf = async ({ id }: DemoItem, warehouse: number) =>
  (await stockOf(warehouse)).find((row) => row.id === id)?.number

/**
 * With `days` at 0 both dates are today.
 */
const report = (field: string, warehouse_id: number, days = 0) =>
  all<StockReportRow>(async (page) => {
    const start_time = dayjs().subtract(days, 'day').format('YYYY-MM-DD')
    const end_time = dayjs().format('YYYY-MM-DD')
    return (await store.reportList({ field, warehouse_id, start_time, end_time, page })).data?.data
  })
/**
 * An item without a row counts as 0, so its first movement can be measured too. Reads only today's
 * report for `KITCHEN`.
 */
const figure = async (kind: string, field: string, { name }: { name: string }) =>
  Number((await report(kind, KITCHEN)).find((row) => row.name === name)?.[field] ?? 0)

/**
 * `addDocument` puts new documents in front, so the first row is taken as the latest of its
 * category.
 */
const newest = async (category: StockCategoryKey) =>
  (await $api.call<{ data: StockOrder[] }>(`${API_STOCK}/order/list/`, { category }, 'get')).data!.data[0]!

interface Given {
  item?: DemoItem
  number: number
  /** Yuan. */
  amount?: number
  type?: number
  branch_id?: number
}
const fields = ({ item = flour, number, amount = 0, type = 0, branch_id = 0 }: Given) => ({
  params: JSON.stringify({ warehouse_id: KITCHEN, supplier_id: 501, type, branch_id, cdate: '2026-03-5 ' }),
  goods: JSON.stringify([{ id: item.id, goods_id: item.id, number, amount, supplier: '0' }]),
})
const submit = (category: StockCategoryKey, given: Given) =>
  store.orderSubmit({ ...fields(given), type: category })

/** Books a stock-in (入库) as its page does. */
async function receive({ id }: StockOrder, isMeant = (_name?: string) => true) {
  const { goods = [], ...head } = await store.orderDetail({ id })
  // The detail has amounts in fen but the form sends yuan: 20000 goes back as 200. Lines that
  // `isMeant` rejects are left out, as goods that haven't come.
  const come = goods
    .filter(({ name }) => isMeant(name))
    .map((line) => ({ ...line, amount: Number(line.amount) / 100 }))
  // `relate_id` names the waiting document, and 'in' replaces the type that came with the detail.
  const params = JSON.stringify({ ...head, relate_id: id, type: 'in', goods: [] })
  return store.orderSubmit({ params, goods: JSON.stringify(come) })
}

// `change` is in stock units: 2 bags of 25 kg bring 50, whereas the other categories take their
// number as it is.
test.each<[StockCategoryKey, Given, change: number, name: string]>([
  ['in', { number: 2, type: 2, amount: 200 }, 50, '其他入库'],
  ['out', { number: 3, type: 3, amount: 30 }, -3, '报损出库'],
  ['shift', { number: 4, branch_id: SHOP }, -4, '调拨'],
  ['refund', { number: 1, type: 1, amount: 5 }, -1, '损坏退货'],
])('what %s says shows in stock, flow and report', async (category, given, change, name) => {
  const before = Number(await numberOf(flour, KITCHEN))
  const field = change > 0 ? 'in_num' : 'out_num'
  const known = await figure('Inout', field, flour)
  await submit(category, given)
  // After `submit` a stock-in only waits, so the stock must stay the same until `receive` books
  // it.
  if (category === 'in') {
    expect(await numberOf(flour, KITCHEN)).toBe(before)
    await receive(await newest('in'))
  }
  expect(await numberOf(flour, KITCHEN)).toBe(before + change)
  const { flows } = await store.stockDetail({ id: flour.id, warehouse_id: KITCHEN })
  // The newest flow comes first. Its number has no sign; `inout` tells the direction, 0 for in and
  // 1 for out.
  expect(flows![0]).toMatchObject({
    type_str: name,
    inout: change > 0 ? 0 : 1,
    number: Math.abs(change),
  })
  expect(await figure('Inout', field, flour)).toBe(known + Math.abs(change))
})

test('what is less than a hundredth is neither in stock nor in its flow', async () => {
  const before = Number(await numberOf(flour, KITCHEN))
  // From a stock of 100, `move` rounds 99.625 to 99.63 and records the difference of 0.37 instead
  // of 0.375, so stock and flow still agree.
  await submit('refund', { number: 0.375, type: 1 })
  const { flows } = await store.stockDetail({ id: flour.id, warehouse_id: KITCHEN })
  expect(before - Number(flows![0]!.number)).toBe(await numberOf(flour, KITCHEN))
})

test('proposed purchases name the usual suppliers, and goods that were sent back are no usage', async () => {
  const { goods } = await store.buyRestock({ warehouse_id: KITCHEN })
  expect(goods!.length).toBeGreaterThan(0)
  for (const { supplier_id } of goods!) expect(supplier_id).toBeGreaterThan(0)

  const today = dayjs().format('YYYY-M-D')
  const predict = () => store.buyPredict({ warehouse_id: KITCHEN, history_start: today, history_end: today })
  // A refund takes goods out but isn't usage, so the prediction stays empty until the stock-out
  // below. This needs a seed without usage in this warehouse today.
  await submit('refund', { number: 1, type: 1 })
  expect(await predict()).toEqual([])
  await submit('out', { number: 1, type: 99 })
  expect(await predict()).toMatchObject([{ id: flour.id, supplier_id: 501 }])
})

test('former documents changed the stock on the day that they name', async () => {
  // The code stands on both sides of the comparison so that a failure shows which document it was.
  const { documents } = (await startDemo()).merchants[0]!.part(seedStock)
  // What was bought comes some days later.
  for (const { code, category, cdate, time } of documents)
    if (category !== 'in') expect([code, dayjs.unix(time).format('YYYY-MM-DD')]).toEqual([code, cdate])
})

test('a stock-take sets what there is and tells how far it missed', async () => {
  const before = Number(await numberOf(flour, KITCHEN))
  await submit('check', { number: before - 6, type: 1 })
  expect(await numberOf(flour, KITCHEN)).toBe(before - 6)
  const row = (await report('Check', KITCHEN)).find(({ name }) => name === flour.name)
  // If 100 were there and 94 are counted, the row has `num` 100, `origin_num` 94 and `less_num`
  // -6.
  expect(row).toMatchObject({ num: before, origin_num: before - 6, less_num: -6 })
  // 0 is a valid count in a stock-take, though a stock-out of 0 is refused.
  await submit('check', { number: 0, type: 1 })
  expect(await numberOf(flour, KITCHEN)).toBe(0)
})

test('a warehouse lists what has come to it for the first time', async () => {
  // The item isn't listed at all, rather than listed with 0. `move` adds the target warehouse to
  // it when the shift is booked.
  expect(await numberOf(rare, SHOP)).toBeUndefined()
  await submit('shift', { item: rare, number: 2, branch_id: SHOP })
  expect(await numberOf(rare, SHOP)).toBe(2)
})

test('the stock of each warehouse is what has come less what has gone', async () => {
  for (const warehouse of [KITCHEN, SHOP]) {
    // The 40 days must reach back to the first seeded movement, or the sums would miss part of the
    // stock. Rows are matched by name, so no two items may share one.
    const moved = new Map((await report('Inout', warehouse, 40)).map((row) => [row.name, row]))
    const rows = await stockOf(warehouse)
    expect(rows.length).toBeGreaterThan(10)
    for (const { name, number } of rows) {
      const row = moved.get(name)
      // An item without a row hasn't moved, so its stock has to be 0.
      const rest = Number(row?.in_num ?? 0) - Number(row?.out_num ?? 0)
      expect([name, rest]).toEqual([name, expect.closeTo(Number(number), 5)])
    }
  }
})

test('a purchase comes in parts, and counts once; it may be deleted before all has come', async () => {
  const buy = async () => {
    const { params } = fields({ number: 1 })
    const goods = [flour, rare].map(({ id }) => ({ id, goods_id: id, number: 2, amount: 300, supplier: '0' }))
    await store.buySubmit({ params, goods: JSON.stringify(goods) })
    const purchase = await newest('buy')
    // Status 2 confirms the purchase, which creates the waiting stock-in that `newest('in')` finds
    // later.
    await store.orderStatus({ id: purchase.id, status: 2 })
    return purchase
  }
  const known = await Promise.all([figure('Buy', 'buy_price', flour), figure('Buy', 'buy_num', flour)])
  const before = Number(await numberOf(rare, KITCHEN))
  const { id } = await buy()
  // A second confirmation would create a second stock-in for the same goods.
  await expect(store.orderStatus({ id, status: 2 })).rejects.toMatchObject({ message: '单据已确认' })

  // Only the flour comes. The other line goes into a new stock-in, so the purchase stays at status
  // 2.
  await receive(await newest('in'), (name) => name === flour.name)
  expect([await numberOf(rare, KITCHEN), (await newest('buy')).status]).toEqual([before, 2])
  // This is the stock-in with the rest. Nothing is missing after it, so the purchase goes to 3.
  await receive(await newest('in'))
  const come = before + 2 * Number(rare.buy_number)
  expect([await numberOf(rare, KITCHEN), (await newest('buy')).status]).toEqual([come, 3])
  // `buy_num` grows by 1 although 2 bags were bought: it counts the purchase, and the two
  // deliveries add nothing.
  expect([await figure('Buy', 'buy_price', flour), await figure('Buy', 'buy_num', flour)]).toEqual([
    known[0]! + 300,
    known[1]! + 1,
  ])

  // The waiting stock-in outlives its purchase and can still be booked; there is just no purchase
  // left to set to 3.
  await store.orderDelete({ id: (await buy()).id })
  await receive(await newest('in'))
  expect(await numberOf(rare, KITCHEN)).toBe(come + 2 * Number(rare.buy_number))
})

test('what is sold earns its price less what it was last bought for', async () => {
  await submit('in', { number: 1, type: 2, amount: 100 })
  await receive(await newest('in'))
  const known = await figure('Profit', 'pre_profit', flour)
  await submit('out', { number: 5, type: 99, amount: 50 })
  // A bag of 25 kg has cost 100 yuan, so each of the 5 kg has cost 4.
  expect(await figure('Profit', 'pre_profit', flour)).toBeCloseTo(known + 50 - 5 * 4)
  // A bag now costs 900, but the stock-out has kept the cost of its own time, so its profit stays
  // the same.
  await submit('in', { number: 1, type: 2, amount: 900 })
  await receive(await newest('in'))
  expect(await figure('Profit', 'pre_profit', flour)).toBeCloseTo(known + 50 - 5 * 4)
})

// 1e6 has to exceed the seeded stock. A shift within one warehouse is refused although it would
// leave the stock as it was.
test.each<[string, StockCategoryKey, Given]>([
  ['高筋面粉库存不足', 'out', { number: 1e6, type: 9 }],
  ['高筋面粉库存不足', 'shift', { number: 1e6, branch_id: SHOP }],
  ['来源仓库和目标仓库不能相同', 'shift', { number: 1, branch_id: KITCHEN }],
  ['高筋面粉的数量有误', 'out', { number: 0, type: 9 }],
  ['高筋面粉的数量有误', 'check', { number: -1, type: 1 }],
])('refuses with %s', async (message, category, given) => {
  const before = await numberOf(flour, KITCHEN)
  await expect(submit(category, given)).rejects.toMatchObject({ message })
  // `settle` checks all changes before it makes the first, so a refusal for lack of stock leaves
  // no half-booked document.
  expect(await numberOf(flour, KITCHEN)).toBe(before)
})

test('only what waits to come in can come in', async () => {
  await submit('out', { number: 1, type: 9 })
  const { params, goods } = fields({ number: 1 })
  await store.buySubmit({ params, goods })
  const before = await numberOf(flour, KITCHEN)
  // The stock-out is done and the purchase unconfirmed, but neither is a stock-in, and that alone
  // is enough for a refusal.
  for (const category of ['out', 'buy'] as const)
    await expect(receive(await newest(category))).rejects.toMatchObject({ message: /不可|已确认/ })
  expect(await numberOf(flour, KITCHEN)).toBe(before)
})
