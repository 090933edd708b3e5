/*
 * Tests the stock pages: purchases, receipts, stock-takes, transfers, suppliers, shelves and the
 * forms for their records. Most flows enter through `openStock`, fill in a document with the
 * `choose` helpers and compare the outcome with `stockIn(service)`. That is the service's live
 * data, so a flow can also change it midway to play a colleague at work. Between steps, `pause`,
 * `comesToRest` and waits for closed popups keep taps from landing on something that is still
 * moving or covered.
 */
import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { seedStock } from '../demo/seed/stock'
import { move, quantityOf, receive } from '../demo/stock'
import { centre, comesToRest, pause, tapAgain, tapButton, tapText } from './finger'
import { flow, goTo, loseAnswer, lookAtOrder, superAdmin, type OpenOptions, type Service } from './harness'

const says = (page: Page, text: string) => page.getByText(text, { exact: true }).first().waitFor()
/**
 * The text may be just a part of the card's, and the first match wins: "高筋面粉" would also find
 * "特高筋面粉".
 */
const card = (page: Page, name: string) => page.locator('.card').filter({ hasText: name }).first()
const row = (page: Page, title: string) => page.locator('.qvr-cell').filter({ hasText: title }).first()

/**
 * Flows change this and read it again through later calls, so they depend on getting the same data
 * each time.
 */
const stockIn = ({ world }: Service) => world.merchants[0]!.part(seedStock)
const itemIn = (service: Service, name: string) => stockIn(service).items.find((item) => item.name === name)!
const has = (service: Service, name: string, warehouse: number) =>
  quantityOf(stockIn(service), itemIn(service, name).id, warehouse)

/** Opens the stock pages after the order list, so that the back key has a page to return to. */
async function openStock(open: (options: OpenOptions) => Promise<Page>, path = '/stock') {
  const page = await open({ as: superAdmin })
  // The order list has to be there before the stock page opens, or it might not count as a page to
  // go back to.
  await page.locator('article').first().waitFor()
  await goTo(page, path)
  await page.locator('.qvr-tabbar').waitFor()
  await pause(page)
  return page
}

async function choose(page: Page, title: string, option: string) {
  await row(page, title).tap()
  await page.getByRole('option', { name: option, exact: true }).tap()
  // An open popup would catch the next tap, so the helper ends when it has gone.
  await page.locator('.popup').first().waitFor({ state: 'detached' })
}

/** Chooses the day that the date picker shows first. */
async function chooseDay(page: Page, title: string) {
  await row(page, title).tap()
  await tapButton(page, '确定')
  await page.locator('.popup').first().waitFor({ state: 'detached' })
}

/** Switches the list to another kind of document. */
async function showDocuments(page: Page, name: string) {
  // The title names the present kind of document, which ends in "单", so the switch works from
  // whichever kind is shown.
  await page.locator('.shops-title', { hasText: /单$/ }).tap()
  await tapButton(page, name)
  await page.locator('.shops-title', { hasText: name }).waitFor()
  await pause(page)
}

/** Chooses the items of a document after its header has been filled in. */
async function chooseItems(page: Page, names: readonly string[]) {
  // There is no `first()` here, so a name that fits several items makes the tap fail instead of
  // choosing one of them.
  for (const name of names) await page.locator('.goods').filter({ hasText: name }).tap()
  await tapButton(page, '确认')
  // The total confirms that each tap has counted, and that nothing else was ticked.
  await says(page, `共${names.length}种物品`)
  await pause(page)
}

async function enter(page: Page, name: string, label: string, value: number) {
  await card(page, name).getByLabel(label).fill(String(value))
}

/** Delays the next request of this path by a moment. */
const slowDown = ({ world }: Service, path: string) => world.faults.push({ path, delay: 850, times: 1 })

flow('what was bought comes in two parts, and is put on a shelf', async ({ open, service }) => {
  const page = await openStock(open, '/stock/order')
  const names = ['高筋面粉', '低筋面粉'] as const
  // Warehouse 11 is "中央厨房总仓", which is chosen in the form below.
  const before = names.map((name) => has(service, name, 11))
  await tapButton(page, '新建')
  await tapText(page, '手动添加')
  await choose(page, '仓库', '中央厨房总仓')
  await chooseDay(page, '订单日期')
  await chooseDay(page, '期望到货日期')
  await tapButton(page, '编辑采购物品')
  await chooseItems(page, names)
  await enter(page, names[0], '数量', 2)
  await enter(page, names[1], '数量', 3)
  await tapButton(page, '提交')
  // The prices are still zero, so this first attempt has to be turned down with the quantities
  // kept.
  await says(page, '数量和单价不能为0')
  for (const name of names) await enter(page, name, '单价', 100)
  // On a slow line, a step back must not lead to a page from which the document could be sent again.
  slowDown(service, '/buy/submit/')
  await tapButton(page, '提交')
  await page.goBack()
  await says(page, '保存成功')

  await card(page, '待确认').tap()
  slowDown(service, '/order/status/')
  await tapButton(page, '确认采购')
  await page.goBack()
  await says(page, '采购成功')
  await page.locator('.card').first().filter({ hasText: '待入库' }).waitFor()
  await showDocuments(page, '入库单')
  await card(page, '待入库').tap()
  // Taking the second line out means that only the first item is received now.
  await page.locator('.order-line').filter({ hasText: names[1] }).getByLabel('删除').tap()
  await tapButton(page, '确认')
  await says(page, '确认入库成功')
  const after = () => names.map((name) => has(service, name, 11))
  // Two bags of 25 add 50 to the first item. The second stays as it was, since its line was
  // removed.
  expect(after()).toEqual([before[0]! + 2 * 25, before[1]])
  // What has not come yet is now a document of its own, at the head of the list.
  const [rest] = stockIn(service).documents
  await pause(page)
  await card(page, rest!.code).tap()
  await says(page, '共1种物品')
  await pause(page)
  await tapButton(page, '确认')
  // The second receipt adds 3 × 25 = 75 and leaves the first item alone, so nothing is booked
  // twice.
  await expect.poll(after).toEqual([before[0]! + 2 * 25, before[1]! + 3 * 25])
})

flow(
  'what a colleague has booked in can only be deleted, and is shown as booked',
  async ({ open, service }) => {
    const coming = stockIn(service).documents.find(
      ({ category, status }) => category === 'in' && status === 1,
    )!
    const page = await openStock(open, '/stock/order?currentOrderKey=in')
    await card(page, coming.code).tap()
    const lines = page.locator('.order-line')
    await expect.poll(() => lines.count()).toBe(coming.lines.length)
    // The user drops the very line that the colleague is about to book. When it shows up again at
    // the end, the page has taken over the booked state and not kept its own.
    await lines.first().getByLabel('删除').tap()
    const booked = coming.lines.slice(0, 1).map((line) => ({ ...line, number: 321 }))
    // This books the document directly in the service while the page still shows it as open, so
    // the user's confirmation comes too late.
    receive(stockIn(service), coming, booked)
    await tapButton(page, '确认')
    await says(page, '单据已确认')
    await says(page, '已入库')
    expect(await page.getByRole('button', { name: '确认' }).count()).toBe(0)
    await expect.poll(() => lines.allInnerTexts()).toEqual([expect.stringContaining('321')])
  },
)

flow('a stock-take corrects what there is, and the flow of the item tells it', async ({ open, service }) => {
  const page = await openStock(open, '/stock/order')
  const before = has(service, '糖粉', 11)
  await showDocuments(page, '盘点单')
  // The position in the browser history tells whether the client has really gone back to the list,
  // rather than opened another one on top.
  const place = () => page.evaluate(() => Number(history.state.position))
  const list = await place()
  await tapButton(page, '新建')
  await choose(page, '盘点类型', '指定物品')
  await choose(page, '选择仓库', '中央厨房总仓')
  await chooseDay(page, '盘点日期')
  await tapButton(page, '下一步')
  await chooseItems(page, ['糖粉'])
  const counted = page.getByRole('textbox', { name: '库存' })
  expect(await counted.inputValue()).toBe(String(before))
  // The target is 7 less than the stock that the field was filled with. The flow looks for this
  // difference at the end.
  await counted.fill(String(before - 7))
  // Going back to add an item that was forgotten keeps the quantity entered.
  await page.goBack()
  await pause(page)
  await page.locator('.goods').filter({ hasText: '全麦粉' }).tap()
  await tapButton(page, '确认')
  await card(page, '全麦粉').waitFor()
  await pause(page)
  await card(page, '全麦粉').getByLabel('删除').tap()
  // An item that was deleted is no longer ticked in the choice of items.
  await page.goBack()
  await page.getByRole('checkbox', { name: '全麦粉', checked: false }).waitFor()
  await pause(page)
  await tapButton(page, '确认')
  await counted.waitFor()
  // One field is left: "糖粉" is still there, and the item that was added and deleted has not come
  // back.
  expect(await counted.count()).toBe(1)
  await pause(page)

  // The request is lost, and then a reply. Who hasn't found the document sends it again; who has is done with it.
  service.world.faults.push({ path: '/order/submit/', lost: true, times: 1 })
  await tapButton(page, '提交')
  await tapButton(page, '去核对')
  await comesToRest(page)
  await page.goBack()
  // Answering that the document wasn't found must leave the form as it was, ready to be sent
  // again.
  await tapButton(page, '没找到')
  expect(await counted.inputValue()).toBe(String(before - 7))
  // This time the service books the document and only the reply goes missing, so the list already
  // shows it as done.
  await loseAnswer(page, '/order/submit/')
  await tapButton(page, '提交')
  await tapButton(page, '去核对')
  await says(page, '已盘点')
  await page.goBack()
  await says(page, '刚才提交的内容找到了吗？')
  await pause(page)
  await tapButton(page, '已找到')
  // The position must equal the one noted at the start; a form left behind in the history would
  // make it differ.
  await expect.poll(place).toBe(list)
  await comesToRest(page)
  expect(await page.getByRole('alertdialog').count()).toBe(0)
  expect(has(service, '糖粉', 11)).toBe(before - 7)

  await goTo(page, '/stock')
  await page.locator('.goods-card').filter({ hasText: '糖粉' }).tap()
  const newest = page.locator('li').first()
  // `[^]*` also matches line breaks, which a plain dot would not, so the kind and the change may
  // stand on different lines.
  await expect.poll(() => newest.innerText()).toMatch(/指定物品[^]*-7/)
})

flow('a tapping finger removes line after line, and none from above', async ({ open }) => {
  const page = await openStock(open, '/stock/order?currentOrderKey=check')
  await tapButton(page, '新建')
  await choose(page, '盘点类型', '全部盘点')
  await choose(page, '选择仓库', '中央厨房总仓')
  await chooseDay(page, '盘点日期')
  await tapButton(page, '下一步')
  const lines = page.locator('.scroll-row')
  // The number is read out of the text, so "共31种物品" gives 31.
  const count = async () => Number(/\d+/.exec(await page.getByText(/共\d+种物品/).innerText()))
  await page.getByLabel('删除').nth(5).waitFor()
  await comesToRest(page)
  const before = await count()
  // The third line lies just above the finger, and its text tells later whether anything there was
  // touched.
  const above = await lines.nth(2).locator('.goods').textContent()
  // The fourth line is cut off a little, so no line above it is in sight.
  await lines.nth(3).evaluate((line) => {
    line.scrollIntoView()
    line.closest('.steady-rows')!.scrollTop += 15
  })
  await pause(page)
  // The point is worked out once and then stays fixed, like a resting finger, while new lines move
  // up under it.
  await tapAgain(page, await centre(lines.nth(3).getByLabel('删除')), { times: 6, gap: 500 })
  // At least four of the six taps must remove a line, which leaves room for two that come while
  // the lines are moving.
  expect(before - (await count())).toBeGreaterThanOrEqual(4)
  expect(await lines.nth(2).locator('.goods').textContent()).toBe(above)
})

flow(
  'at the end of a document, a finger that removes lines changes no quantity',
  async ({ open, service }) => {
    const { items } = stockIn(service)
    // Only seven items remain, which is short enough for the list to fit on the screen after a few
    // removals.
    items.splice(7)
    const page = await openStock(open, '/stock/order?currentOrderKey=check')
    await tapButton(page, '新建')
    await choose(page, '盘点类型', '全部盘点')
    await choose(page, '选择仓库', '中央厨房总仓')
    await chooseDay(page, '盘点日期')
    await tapButton(page, '下一步')
    const remove = page.getByLabel('删除')
    await remove.nth(2).waitFor()
    await comesToRest(page)
    const list = page.locator('.steady-rows')
    // Each attempt scrolls to the end again and counts the rows, as the lines appear bit by bit
    // and the end moves down with them.
    const isAtEnd = (each: HTMLElement) => {
      each.scrollTo(0, each.scrollHeight)
      return each.querySelectorAll('.scroll-row').length
    }
    await expect.poll(() => list.evaluate(isAtEnd)).toBe(7)
    const quantities = () =>
      list.locator('input').evaluateAll((all) => all.map((each) => (each as HTMLInputElement).value))
    const before = await quantities()
    await pause(page)
    // Once the lines fit on the screen, a "+" lies where the finger taps.
    await tapAgain(page, await centre(remove.nth(5)), { times: 12, gap: 500 })
    const left = await quantities()
    // Fewer than five of the seven lines left means that at least three were removed, so the taps
    // did have an effect.
    expect(left.length).toBeLessThan(5)
    // Each remaining value must be among the former ones. A tap that hit a "+" would most likely
    // give a number that was not there before.
    expect(before).toEqual(expect.arrayContaining(left))
  },
)

flow('of what has come, a tapping finger removes the lines that it is on', async ({ open, service }) => {
  const { documents, items } = stockIn(service)
  const coming = documents.find(({ category, status }) => category === 'in' && status === 1)!
  // The twelve lines differ only in their item; the rest is copied from the first line of the
  // document.
  coming.lines = items.slice(0, 12).map(({ id }) => ({ ...coming.lines[0]!, item: id }))
  const page = await openStock(open, '/stock/order?currentOrderKey=in')
  await card(page, coming.code).tap()
  const lines = page.locator('.order-line')
  await expect.poll(() => lines.count()).toBe(12)
  await comesToRest(page)
  // The first line is at the top of the screen, and cut off a little.
  await lines.first().evaluate((line) => {
    line.scrollIntoView()
    line.closest('main')!.scrollTop += 15
  })
  await pause(page)
  await tapAgain(page, await centre(lines.first().getByLabel('删除')), { times: 4, gap: 500 })
  const left = await lines.locator('.goods').allTextContents()
  // Four taps have to take away exactly the first four lines, so items 4 to 11 remain, in their
  // order. A line skipped or hit twice would show here.
  expect(left.map((text) => text.trim())).toEqual(items.slice(4, 12).map(({ name }) => name))
})

flow(
  'a notice in between costs no entered quantity; a transfer reaches the other warehouse',
  async ({ open, service }) => {
    const page = await openStock(open, '/stock/order')
    // The item must already be in warehouse 12, the target, so that both quantities can be
    // compared.
    const { name } = stockIn(service).items.find(({ warehouses }) => warehouses.has(12))!
    const stock = () => [has(service, name, 11), has(service, name, 12)] as const
    const [from, to] = stock()
    await showDocuments(page, '调拨单')
    await tapButton(page, '新建')
    await choose(page, '来源仓库', '中央厨房总仓')
    await choose(page, '目标仓库', '文三路店仓')
    await chooseDay(page, '调拨日期')
    await tapButton(page, '下一步')
    await chooseItems(page, [name])
    await page.getByRole('textbox', { name: '数量' }).fill('100000')
    // More than there is can't be moved: the field falls back from 100000 to the stock at hand.
    expect(await page.getByRole('textbox', { name: '数量' }).inputValue()).toBe(String(from))
    await page.getByRole('textbox', { name: '数量' }).fill('4')

    await lookAtOrder(page, service)
    await page.goBack()
    const typed = page.getByRole('textbox', { name: '数量' })
    expect(await typed.inputValue()).toBe('4')
    await pause(page)
    // A colleague takes some meanwhile.
    const take = (number: number) =>
      move(stockIn(service), { item: itemIn(service, name).id, warehouse: 11, number, type_str: '其他出库' })
    // `move` takes a change and not a new total. With 40 in stock, 3 - 40 = -37 leaves 3, one less
    // than the 4 to be moved.
    take(3 - from)
    await tapButton(page, '提交')
    await page.getByText('库存不足').waitFor()
    // The refusal must bring the new stock of 3 onto the page, yet keep the 4 that was typed.
    await row(page, '当前库存').getByText('3', { exact: true }).waitFor()
    expect(await typed.inputValue()).toBe('4')
    // The opposite change restores the first quantity, so the transfer can be checked against
    // `from` and `to`.
    take(from - 3)
    await pause(page)
    await tapButton(page, '提交')
    await says(page, '已调拨')
    expect(stock()).toEqual([from - 4, to + 4])
  },
)

flow(
  'prices of a supplier stay while another item is added; who steps back has agreed nothing',
  async ({ open }) => {
    const page = await openStock(open, '/stock/setting')
    await tapText(page, '供应商管理')
    await page.getByRole('button', { name: '沪上乳业' }).tap()
    await row(page, '关联物品').tap()
    await tapButton(page, '全部31')
    async function add(name: string) {
      const item = page.getByRole('checkbox').filter({ hasText: name })
      await item.waitFor()
      await pause(page)
      await item.tap()
      await tapButton(page, '确认')
      await card(page, name).waitFor()
      await pause(page)
    }
    await add('低筋面粉')
    await enter(page, '低筋面粉', '采购单价', 77.5)
    // This step back leads to the choice of items, where `add` goes on; the price entered so far
    // has to survive it.
    await page.goBack()
    await add('全麦粉')
    const price = (name: string) => card(page, name).getByRole('textbox', { name: '采购单价' }).inputValue()
    expect(await price('低筋面粉')).toBe('77.5')

    // An item found by search opens a page of its own, from which one step back leads to the choice of items.
    await enter(page, '低筋面粉', '采购单价', 78)
    await card(page, '全麦粉').getByLabel('删除').tap()
    await page.getByPlaceholder('搜索物品名称/类别/条码').fill('糖粉')
    await page.keyboard.press('Enter')
    await add('糖粉')
    await enter(page, '糖粉', '采购单价', 12.5)
    await page.goBack()
    await add('黑麦粉')
    // Both prices must have lasted through the search and one more choice, and the deleted item
    // must stay away.
    expect([await price('低筋面粉'), await price('糖粉')]).toEqual(['78', '12.5'])
    expect(await card(page, '全麦粉').count()).toBe(0)
    await page.goBack()
    await page.getByRole('checkbox').first().waitFor()
    // The flow leaves without submitting, so the supplier's number of items must still be the one
    // agreed before.
    await page.goBack()
    await says(page, '已关联6个物品')
  },
)

flow('what runs short becomes a purchase', async ({ open, service }) => {
  const page = await openStock(open, '/stock/order')
  await tapButton(page, '新建')
  await tapText(page, '补足库存')
  await page.getByRole('option', { name: '武林店仓' }).tap()
  await says(page, '评估完成')
  await pause(page)
  await tapButton(page, '生成采购单')
  await chooseDay(page, '订单日期')
  await chooseDay(page, '期望到货日期')
  await tapButton(page, '编辑采购物品')
  // A long document is drawn bit by bit.
  const count = Number(/\d+/.exec(await page.getByText(/共\d+种物品/).innerText()))
  // With nothing to buy, the checks below would hold for an empty document and prove nothing.
  expect(count).toBeGreaterThan(0)
  // All lines must be drawn before the fields are filled, because `all()` takes what is there and
  // doesn't wait.
  await expect.poll(() => page.getByLabel('单价').count()).toBe(count)
  for (const label of ['数量', '单价'])
    for (const field of await page.getByLabel(label).all()) await field.fill('2')
  await tapButton(page, '提交')
  await says(page, '保存成功')
  const [purchase] = stockIn(service).documents
  // Warehouse 13 is "武林店仓", the one whose shortage was assessed.
  expect(purchase).toMatchObject({ category: 'buy', warehouse: 13 })
  // Each line has quantity 2 at price 2, which makes 4; the amount is stored as a hundred times
  // that, 400.
  expect(purchase!.lines.map(({ amount }) => amount)).toEqual(Array(count).fill(400))
})

flow('the sum of a report is that of its rows', async ({ open }) => {
  const page = await openStock(open, '/stock/report')
  await page.getByRole('button', { name: '物品出入库汇总' }).tap()
  await tapText(page, '出库')
  // The rows come in parts. Without this wait, the sum would be compared with only some of them.
  await says(page, '没有更多了')
  const sum = Number((await page.locator('.sum').innerText()).replace('合计', ''))
  const figures = await page.locator('article b').allInnerTexts()
  // Signs are dropped before adding up, and `toBeCloseTo` allows for the rounding errors of
  // decimal fractions.
  expect(figures.reduce((total, text) => total + Math.abs(Number(text)), 0)).toBeCloseTo(sum)
})

flow(
  'no step back costs what was typed in a big stock-take, and only that changes the stock',
  async ({ open, service }) => {
    const { items } = stockIn(service)
    const [first] = items
    // This adds 480 items, ids 9001 to 9480. Each gets a set of its own, as the copy would
    // otherwise share the first item's warehouses.
    for (let id = 9001; id <= 9480; id++)
      items.push({ ...first!, id, name: `物品${id}`, warehouses: new Set([11]) })
    const page = await openStock(open, '/stock/order?currentOrderKey=check')
    await tapButton(page, '新建')
    await choose(page, '盘点类型', '全部盘点')
    await choose(page, '选择仓库', '中央厨房总仓')
    await chooseDay(page, '盘点日期')
    await tapButton(page, '下一步')
    const field = page.getByRole('textbox', { name: '库存' }).nth(1)
    await field.waitFor()
    await pause(page)
    await field.focus()
    // The keys come one by one, so the field also passes through the unfinished "12.", which must
    // not be swallowed or corrected.
    await page.keyboard.type('12.5', { delay: 100 })
    expect(await field.inputValue()).toBe('12.5')

    // After an accidental step back, the items to be counted are still chosen.
    await page.goBack()
    await pause(page)
    await tapButton(page, '确认')
    await field.waitFor()
    expect(await field.inputValue()).toBe('12.5')

    // Another phone has taken some of an item. Saving changes only the quantities that the user has edited.
    const { name } = first!
    const before = has(service, name, 11)
    // The first item is not edited on the page, which still shows the quantity from before this
    // movement.
    move(stockIn(service), { item: first!.id, warehouse: 11, number: -1, type_str: '其他出库' })
    await pause(page)
    await tapButton(page, '提交')
    await says(page, '保存成功')
    // The first item keeps the colleague's change instead of being set back to the number on the
    // screen; the second gets the 12.5 typed.
    expect([has(service, name, 11), has(service, items[1]!.name, 11)]).toEqual([before - 1, 12.5])
  },
)

flow('an item more in a slot costs none of those that it holds', async ({ open, service }) => {
  const page = await openStock(open, '/stock/setting')
  await tapText(page, '货架管理')
  const slot = stockIn(service).shelves.find(({ warehouse }) => warehouse === 11)!.layers[0]!.tags[0]!
  // The ids are copied now, because the slot itself changes when the document is submitted.
  const held = [...slot.items.keys()]
  await page.getByRole('button', { name: '#1' }).first().tap()
  const all = page.getByRole('button', { name: /^全部\d/ })
  await all.waitFor()
  await pause(page)
  await all.tap()
  const item = page.getByRole('checkbox', { checked: false }).first()
  await item.waitFor()
  await pause(page)
  await item.tap()
  await tapButton(page, '确认')
  await says(page, `共${held.length + 1}种物品`)
  await pause(page)
  await page.getByLabel('库存').last().fill('3')
  await tapButton(page, '提交')
  // Only the new item has a quantity so far, so the warning must count all those that were there
  // before.
  await page.getByText(`还有${held.length}种物品未填写数量`).waitFor()
  await pause(page)
  await tapButton(page, '取消')
  for (const [at] of held.entries()) await page.getByLabel('库存').nth(at).fill('10')
  await tapButton(page, '提交')
  // A map keeps the order of insertion, so the new item comes last: two held before would give 10,
  // 10 and 3.
  await expect.poll(() => [...slot.items.values()]).toEqual([...held.map(() => 10), 3])
})

flow(
  'who leaves while an item is being saved has all of it saved, and no mask comes back',
  async ({ open, service }) => {
    const page = await openStock(open, '/stock/setting')
    const item = itemIn(service, '高筋面粉')
    await goTo(page, `/stock/substance/form?id=${item.id}`)
    await page.getByLabel('物品名称').fill('特高筋面粉')
    await pause(page)
    // Saving takes two requests, and both are slow, so the user can leave while the first one is
    // under way.
    const slow = ['/goods/submit/', '/goods/sync/'].map((path) => ({ path, delay: 2500, times: 1 }))
    service.world.faults.push(...slow)
    const mask = page.getByRole('status', { name: '加载中' })
    await tapButton(page, '保存')
    await mask.waitFor()
    await page.goBack()
    await says(page, '正在提交，再按一次返回')
    // The first step back only brings a warning; this second one leaves the page.
    await page.goBack()
    // The second request must still go out although its page has been left; the first one's delay
    // keeps it from coming before this wait.
    await page.waitForRequest(/goods\/sync/)
    await page.waitForURL(/stock\/setting/)
    await comesToRest(page)
    // The second request is still being held up here, which is when a mask could wrongly return
    // over the next page.
    expect(await mask.count()).toBe(0)
    await says(page, '物品添加成功')
    expect(item.name).toBe('特高筋面粉')
  },
)

flow('a save changes only what its user has changed', async ({ open, service }) => {
  const { suppliers, items, warehouses } = stockIn(service)
  const page = await openStock(open, '/stock/setting')
  async function save() {
    await tapButton(page, '保存')
    await page.waitForURL(/stock\/setting/)
  }

  const supplier = suppliers.find(({ name }) => name === '沪上乳业杭州营业部')!
  // The copy is taken before anyone changes the agreement, and the expected result is built from
  // it.
  const before = structuredClone(supplier.agreed)
  await goTo(page, `/stock/supplier/form?id=${supplier.id}`)
  await row(page, '关联物品').tap()
  await tapButton(page, '确认')
  await card(page, '无盐黄油').waitFor()
  await pause(page)
  await enter(page, '无盐黄油', '采购单价', 1200)
  await tapButton(page, '提交')
  await page.getByLabel('联系人').fill('周海')
  // While the form is open, a colleague changes the name, the limit and the agreed items. The user
  // has touched just one price and the contact.
  Object.assign(supplier, { name: '沪上乳业', limit_amount: 30000, balance_type: 3 })
  supplier.agreed[0]!.number = 9
  supplier.agreed[1]!.fee = 555
  supplier.agreed.pop()
  await save()
  const agreed = before.slice(0, -1)
  // In the first agreed item both edits meet: the fee of 1200 is the user's, the number 9 the
  // colleague's.
  Object.assign(agreed[0]!, { fee: 1200, number: 9 })
  agreed[1]!.fee = 555
  // The figures are expected as text after saving, so the colleague's 30000 is compared as
  // '30000'.
  const saved = { name: '沪上乳业', contact_name: '周海', limit_amount: '30000', balance_type: '3', agreed }
  expect(supplier).toMatchObject(saved)

  const item = items.find(({ warehouses: kept }) => kept.size === 1)!
  await goTo(page, `/stock/substance/form?id=${item.id}`)
  await page.getByLabel('规格型号').fill('大包')
  const news = { name: '新名称', buy_unit: '桶', buy_number: 7, stock_max: 900 }
  Object.assign(item, news)
  // The item was kept in one warehouse when the form opened. The save must not undo the addition,
  // so 11 and 13 are both expected.
  item.warehouses.add(13)
  await save()
  const kept = new Set([11, 13])
  expect(item).toMatchObject({
    ...news,
    buy_number: '7',
    stock_max: '900',
    sku_name: '大包',
    warehouses: kept,
  })

  const warehouse = warehouses.find(({ id }) => id === 12)!
  await goTo(page, '/stock/warehouse/form?id=12')
  await page.getByLabel('名称').fill('文三路仓')
  Object.assign(warehouse, { status: 0, source: ['302'] })
  await save()
  expect(warehouse).toMatchObject({ name: '文三路仓', status: 0, source: ['302'] })
})

flow(
  'a new record whose second half is refused is there once, and whole in the end',
  async ({ open, service }) => {
    const { suppliers, items } = stockIn(service)
    const page = await openStock(open, '/stock/setting')
    /** Saves until nothing is refused any more. */
    async function save(path: string) {
      // Only the second request of a save is refused, twice. The record itself already exists
      // after the first attempt, so the repeats must not create another.
      service.world.faults.push({ path, errno: 0, message: '系统繁忙', times: 2 })
      for (const answer of ['系统繁忙', '系统繁忙', '添加成功']) {
        await tapButton(page, '保存')
        await page.getByRole('alert').filter({ hasText: answer }).waitFor()
        // The first two answers read the same, so each must vanish before the next attempt, or the
        // old one would be taken for the new.
        await page.getByRole('alert').first().waitFor({ state: 'detached' })
      }
      await page.waitForURL(/stock\/setting/)
    }

    await goTo(page, '/stock/supplier/form')
    await page.getByLabel('名称').fill('新乳业')
    await row(page, '关联物品').tap()
    await page.getByRole('checkbox', { name: '高筋面粉' }).tap()
    await tapButton(page, '确认')
    await enter(page, '高筋面粉', '采购单价', 80)
    await pause(page)
    await tapButton(page, '提交')
    await says(page, '已关联1个物品')
    await pause(page)
    await save('/agreement/submit/')
    const added = suppliers.filter(({ name }) => name === '新乳业')
    // The expected array has a single entry, so a supplier created twice would fail, as would one
    // without its agreed price.
    expect(added).toMatchObject([{ agreed: [{ fee: 80 }] }])

    await goTo(page, '/stock/substance/form')
    await row(page, '物品类别').tap()
    await page.locator('.item-category button').nth(1).tap()
    await tapButton(page, '确定')
    await page.getByLabel('物品名称').fill('新面粉')
    await row(page, '物品单位').tap()
    await page.getByLabel('采购单位').fill('袋')
    await page.getByLabel('换算单位').fill('25')
    await page.getByLabel('库存单位').fill('千克')
    await page.locator('.popup').getByRole('button', { name: '保存' }).tap()
    await page.locator('.popup').first().waitFor({ state: 'detached' })
    await row(page, '同步仓库').tap()
    await page.getByRole('checkbox', { name: '文三路店仓' }).tap()
    await page.locator('.popup').getByRole('button', { name: '保存' }).tap()
    await row(page, '同步仓库').getByText('1个仓库').waitFor()
    await pause(page)
    await save('/goods/sync/')
    // The same holds for the item: there once, and in warehouse 12, although that part was refused
    // twice.
    expect(items.filter(({ name }) => name === '新面粉')).toMatchObject([{ warehouses: new Set([12]) }])
  },
)
