/*
 * Works through the form of a goods: its SKUs, activity prices, hours of sale, detail text and
 * barcode scanner. openForm loads the form of a goods whose first SKU has a running activity, and
 * the flows then edit in nested pages. Those pages have a "保存" or "确定" of their own that hands the
 * change to the form, and the form's "保存" sends it to the service, so a change often needs two
 * taps to arrive. Results are read from the goods object in the service's world, mostly by
 * polling.
 */
import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { catalogueOf } from '../demo/goods'
import { seedPace } from '../demo/time'
import { filmFlow } from './film'
import { centre, drag, fill, pause, tapButton, tapText as tap } from './finger'
import { flow, superAdmin, type Service } from './harness'

const says = (page: Page, text: string) => page.getByRole('alert').getByText(text).waitFor()
const skuRow = (page: Page, name: string) => page.locator('.sku-row').filter({ hasText: name })
/**
 * Nested pages can leave several back icons in the document; the last one belongs to the page on
 * top.
 */
const back = (page: Page) => page.getByRole('button', { name: '返回' }).last().tap()

/** A goods with several SKUs, the first of which is part of a promotion. */
const goodsIn = ({ world }: Service) =>
  catalogueOf(world.merchants[0]!).goods.find(
    ({ skus }) => skus.length > 2 && skus[0]!.act_source_id.swiftbuy,
  )!

async function openForm(open: (options: object) => Promise<Page>, id: number) {
  const page = await open({ as: superAdmin, path: `/goods/form?id=${id}` })
  // The first row appears once the goods has been read, so later steps find a filled form.
  await page.locator('.sku-row').first().waitFor()
  return page
}

flow('a SKU is changed only by "保存", and a new one has a name of its own', async ({ open, service }) => {
  const goods = goodsIn(service)
  const [first] = goods.skus
  const page = await openForm(open, goods.id)

  // A price that was emptied is still there after the page was left with the back icon.
  await skuRow(page, first!.name).getByRole('button', { name: '编辑规格' }).tap()
  await fill(page, '填写价格', '')
  await pause(page)
  await tapButton(page, '保存')
  await says(page, '请填写价格')
  await back(page)
  await skuRow(page, first!.name).getByText(`¥${first!.price}`).waitFor()

  await pause(page)
  await tap(page, '+添加规格')
  await fill(page, '填写名称', first!.name)
  await fill(page, '填写价格', '388')
  // The name is a duplicate as well, but the stock is complained about first. With 0, which is
  // allowed, the check goes on to the name.
  await fill(page, '填写库存数量', '-1')
  await fill(page, '填写重量', '2')
  await tapButton(page, '保存')
  await says(page, '请正确填写库存')
  await fill(page, '填写库存数量', '0')
  await tapButton(page, '保存')
  await says(page, '该规格名已存在')
  await fill(page, '填写名称', '14寸三层加高')
  await tapButton(page, '商品单位')
  await page.getByRole('option', { name: '千克', exact: true }).tap()
  // The list of units has to be gone before the next tap, which it could otherwise intercept.
  await page.getByRole('dialog').first().waitFor({ state: 'detached' })
  await tapButton(page, '保存')
  await skuRow(page, '14寸三层加高').getByText('¥388').waitFor()

  await pause(page)
  // The SKU has so far reached the form alone; this tap saves the form and brings it to the
  // service.
  await tapButton(page, '保存')
  await expect.poll(() => goods.skus.at(-1)!.name).toBe('14寸三层加高')
  expect(goods.skus.at(-1)).toMatchObject({ price: '388', stock: '0', weight: '2', weight_unit: '千克' })
})

flow('an activity price is set, and a running activity ended', async ({ open, service }) => {
  const goods = goodsIn(service)
  const [first] = goods.skus
  const page = await openForm(open, goods.id)
  await skuRow(page, first!.name).getByRole('button', { name: '编辑规格' }).tap()

  await tap(page, '饿了么活动价(元)')
  const sheet = page.getByRole('dialog')
  await sheet.getByPlaceholder('填写价格').fill('99')
  // The sheet has two fields with this placeholder: the first is the quantity, the last the daily
  // limit per person. The limit is left empty here, so saving is refused.
  await sheet.getByPlaceholder('填写数量').first().fill('50')
  await sheet.getByText('保存').tap()
  await says(page, '请正确输入每人每日限购数')
  // This platform has no activity yet, so there is nothing to end; the sheet stays open and keeps
  // what was typed.
  await tap(page, '结束活动')
  await says(page, '无有效活动，请先设置活动或找管理员同步活动')
  await sheet.getByPlaceholder('填写数量').last().fill('2')
  await sheet.getByText('保存').tap()
  await sheet.waitFor({ state: 'detached' })
  await page.getByText('99', { exact: true }).waitFor()

  await tap(page, '维墨活动价(元)')
  await tap(page, '结束活动')
  await says(page, '已提交，请至任务中心查看修改结果')
  // The SKU loses its activity id when the task has run in the service, which is later than the
  // message on the page.
  await expect.poll(() => goods.skus[0]!.act_source_id.swiftbuy).toBeUndefined()
})

flow(
  'an ended activity does not start again with a later change, though its task has not run yet',
  async ({ open, service }) => {
    const goods = goodsIn(service)
    const [first] = goods.skus
    // Slows the demo's tasks down before the page opens, so that the one that ends the activity is
    // still waiting when the form is saved.
    service.world.merchants[0]!.part(seedPace).minute = 1e7
    const page = await openForm(open, goods.id)
    const edit = () => skuRow(page, first!.name).getByRole('button', { name: '编辑规格' }).tap()
    await edit()
    await tap(page, '维墨活动价(元)')
    // The answer comes after the user has left the SKU's page.
    service.world.faults.push({ path: '/goods/stopAct/', delay: 1500, times: 1 })
    await tap(page, '结束活动')
    // The first step back closes the sheet, the second leaves the SKU's page, both before the
    // delayed answer arrives.
    await page.goBack()
    await back(page)
    await says(page, '已提交，请至任务中心查看修改结果')
    await pause(page)

    await edit()
    await tap(page, '饿了么活动价(元)')
    const sheet = page.getByRole('dialog')
    await sheet.getByPlaceholder('填写价格').fill('99')
    await sheet.getByPlaceholder('填写数量').first().fill('50')
    await sheet.getByPlaceholder('填写数量').last().fill('2')
    await sheet.getByText('保存').tap()
    await sheet.waitFor({ state: 'detached' })
    await pause(page)
    // The first save returns from the SKU's page to the form, the second sends the form.
    await tapButton(page, '保存')
    await pause(page)
    await tapButton(page, '保存')
    // The new price shows that the save has arrived. The other platform's price came with the same
    // save and can then be compared without a poll.
    await expect.poll(() => goods.skus[0]!.act_price.ebai!.price).toBe('99')
    expect(goods.skus[0]!.act_price.swiftbuy!.price).toBe('')
  },
)

flow('an activity price leaves a copy, and the original keeps its activity', async ({ open, service }) => {
  const goods = goodsIn(service)
  const [first] = goods.skus
  const page = await open({ as: superAdmin, path: `/goods/form?id=${goods.id}&iscopy=1` })
  const sent: string[] = []
  // Records every request from here on, so that the end can prove that no request to stop an
  // activity was sent.
  page.on('request', (request) => sent.push(request.url()))
  await skuRow(page, first!.name).getByRole('button', { name: '编辑规格' }).tap()
  const price = page.getByText(String(first!.act_price.swiftbuy!.price), { exact: true })
  await price.waitFor()
  await tap(page, '维墨活动价(元)')
  await tap(page, '结束活动')
  // On a copy, ending the activity just clears the price in the form. The second attempt below
  // therefore finds no activity.
  await price.waitFor({ state: 'detached' })
  await pause(page)
  await tap(page, '维墨活动价(元)')
  await tap(page, '结束活动')
  await says(page, '无活动')
  expect(sent.filter((url) => url.includes('stopAct'))).toEqual([])
})

flow('a swipe uncovers what takes a SKU away, in one row at a time', async ({ open, service }) => {
  const goods = goodsIn(service)
  const [first, second] = goods.skus
  const page = await openForm(open, goods.id)
  // The left edge of the part of the row that slides. It moves to a smaller x as the row opens.
  const edge = async (name: string) => (await skuRow(page, name).locator('.front').boundingBox())!.x
  const start = await edge(first!.name)
  const swipe = async (name: string, x: number) => drag(page, await centre(skuRow(page, name)), { x })

  await swipe(first!.name, -60)
  // The finger moves by 60, yet the row has to end more than 80 to the left: past a certain point
  // it opens by itself.
  await expect.poll(() => edge(first!.name)).toBeLessThan(start - 80)
  await swipe(second!.name, -60)
  // Swiping the second row has to bring the first one back exactly to where it started.
  await expect.poll(() => edge(first!.name)).toBe(start)
  await skuRow(page, second!.name).getByRole('button', { name: '删除' }).tap()
  await expect.poll(() => skuRow(page, second!.name).count()).toBe(0)
})

flow('a goods is sold at chosen hours', async ({ open, service }) => {
  const goods = goodsIn(service)
  const page = await openForm(open, goods.id)
  await page.getByText('可售时间').tap()
  await tap(page, '自定义时间段')
  await tap(page, '可售周期')
  // Sunday is tapped before Monday, but the page lists them in the order of the week, as 周一、周日.
  await tapButton(page, '周日')
  await tapButton(page, '周一')
  await tapButton(page, '确认')
  await page.getByText('周一、周日').waitFor()
  const wheel = page.locator('.wheel-picker')
  await tap(page, '请选择可售时间')
  // The wheel asks for the start and then the end. Left untouched, both are 00:00, and an end that
  // is not later than the start is refused; with the hour 01 for the end, the result is
  // 00:00-01:00.
  await wheel.getByText('下一步').tap()
  await pause(page)
  await wheel.getByText('确定').tap()
  await says(page, '结束时间不应该设置比开始时间小')
  await tap(page, '请选择可售时间')
  await wheel.getByText('下一步').tap()
  await pause(page)
  await page.locator('.van-picker-column').first().getByText('01', { exact: true }).tap()
  await pause(page)
  await wheel.getByText('确定').tap()
  await page.getByText('00:00-01:00').waitFor()
  await pause(page)
  await tapButton(page, '确定')
  await page.getByText('自定义时段').waitFor()
  await pause(page)
  await tapButton(page, '保存')
  await expect.poll(() => goods.times).toEqual({ days: [1, 0, 0, 0, 0, 0, 1], times: ['00:00-01:00'] })
})

flow('a page of the form goes back to it when it was lost in a reload', async ({ open, service }) => {
  const page = await openForm(open, goodsIn(service).id)
  await page.getByText('可售时间').tap()
  await page.getByText('自定义时间段').waitFor()
  // The nested page cannot be restored after a reload, so the form itself has to appear, under its
  // own address.
  await page.reload()
  await page.locator('.sku-row').first().waitFor()
  expect(page.url()).toMatch(/goods\/form\?id=/)
})

flow('a detail text stays as it is until it is written in', async ({ open, service }) => {
  const goods = goodsIn(service)
  const foreign =
    '<div onclick="alert(1)"><b>每日现烤</b><img src="x" onerror="document.title = \'bad\'"><table><tr><td>冷藏</td></tr></table></div>'
  goods.rtf = foreign
  const page = await openForm(open, goods.id)
  // Waits for the goods list, which follows a successful save, so the stored text can be compared
  // directly afterwards.
  const save = async () => {
    await pause(page)
    await tapButton(page, '保存')
    await page.waitForURL(/goods\/list/)
  }
  const openText = async () => {
    await tap(page, '图文详情')
    await page.locator('.ProseMirror').waitFor()
    await pause(page)
  }
  // Opening and saving the text without typing must leave the stored markup as it was, character
  // for character, even though the editor shows it in a form of its own.
  await openText()
  await tapButton(page, '保存')
  await save()
  expect(goods.rtf).toBe(foreign)

  await page.goto(`${service.url}/#/goods/form?id=${goods.id}`)
  await openText()
  // The caret is set in the table cell and moved to the end of its line, so the typed word follows
  // 冷藏 and gives 冷藏保存.
  await page.getByText('冷藏').tap()
  await page.keyboard.press('End')
  await page.keyboard.type('保存')
  const file = { name: 'box.png', mimeType: 'image/png', buffer: await page.screenshot() }
  const refusal = { errno: 0, message: '图片不符合要求' }
  // The first upload is answered with a refusal by the route; after that one use the route is
  // spent, and the second upload reaches the service.
  await page.route('**/upload/image/', (route) => route.fulfill({ json: refusal }), { times: 1 })
  await page.locator('.tools input').setInputFiles(file)
  await says(page, refusal.message)
  await page.locator('.tools input').setInputFiles(file)
  await page.locator('.ProseMirror img[src*="/files/"]').waitFor()
  await back(page)
  await save()
  // Once edited, the text is stored as the editor writes it: b becomes strong, the table cell
  // becomes a paragraph, and the div and the event attributes are gone. The refused upload leaves
  // no picture behind.
  expect(goods.rtf).toMatch(
    /^<p><strong>每日现烤<\/strong><img src="x"><\/p><p>冷藏保存<img src="[^"]+\/files\/[^"]+"><\/p>$/,
  )
  // The title would read "bad" if the onerror handler in the stored markup had run.
  expect(await page.title()).not.toBe('bad')
})

/**
 * The camera's film shows a QR code first and then a barcode. The scanner has to pass over the QR
 * code and wait for the barcode, whose number ends up in the field.
 */
const scan = filmFlow([
  ['QRCode', 'https://shop.example/1'],
  ['EAN13', '6901234567892'],
])
scan('a barcode is scanned', async ({ open, service }) => {
  const page = await openForm(open, goodsIn(service).id)
  await tap(page, '+添加规格')
  await tapButton(page, '扫码')
  await expect.poll(() => page.getByPlaceholder('填写条形码').inputValue()).toBe('6901234567892')
})

const scanInVain = filmFlow([['QRCode', 'https://shop.example/1']])
scanInVain('where there is no barcode, its number is typed in', async ({ open, service }) => {
  const page = await openForm(open, goodsIn(service).id)
  await tap(page, '+添加规格')
  await tapButton(page, '扫码')
  await pause(page)
  await tapButton(page, '手动输入条形码')
  await page.getByText('对准商品条形码').waitFor({ state: 'detached' })
  const code = page.getByPlaceholder('填写条形码')
  // The QR code's content must not have been entered as a barcode.
  expect(await code.inputValue()).toBe('')
  await code.fill('123')
  // The page for the new SKU is still open, so leaving the scanner closed nothing but the scanner.
  expect(await page.getByRole('heading', { name: '添加规格' }).count()).toBe(1)
})
