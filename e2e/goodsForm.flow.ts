/*
 * Plays scenarios on the form in which goods and their SKUs are made, copied, changed and
 * published. Helpers fill in the parts of the form, and each scenario then disturbs it: with a
 * visit to an order, the back key, a slow upload, a refusal or a lost answer. Entries in `faults`
 * must be pushed before the tap that sends the request, and `times: 1` lets the next attempt
 * through. The result is read from the form and the list as well as from the service's goods,
 * where the newest comes first.
 */
import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { customerWrites } from '../demo/chats'
import { catalogueOf, productsOf } from '../demo/goods'
import { newSku } from '../demo/seed/goodsCatalogue'
import { fill, pause, tapButton, tapText } from './finger'
import { flow, goTo, listens, lookAtOrder, loseAnswer, superAdmin, type Service } from './harness'

/**
 * The placeholder of the name field. The scenarios find the field by it and also take its presence
 * as the sign that the form has loaded.
 */
const NAME = '建议综合平台的规范输入商品名称'
const picture = 'src/assets/emoji/emoji_1.png'

/**
 * Looks only within alerts, so the same words elsewhere on the page do not count.
 */
const says = (page: Page, text: string) => page.getByRole('alert').getByText(text).waitFor()
const row = (page: Page, name: string) => page.locator('.qvr-cell').filter({ hasText: name }).first()
const goodsIn = ({ world }: Service) => catalogueOf(world.merchants[0]!).goods

/**
 * Opens a row of the form, ticks each of the names and confirms once. Names are matched exactly,
 * since one may be part of another.
 */
async function choose(page: Page, title: string, ...names: string[]) {
  await row(page, title).tap()
  await pause(page)
  for (const name of names) await page.getByRole('checkbox', { name, exact: true }).tap()
  await tapButton(page, '确定')
  await pause(page)
}

/**
 * Stock and weight are the same for each SKU; only name and price matter to the checks. It returns
 * when the new row is back on the form, so that calls can follow one another.
 */
async function addSku(page: Page, name: string, price: string) {
  await tapButton(page, '+添加规格')
  await fill(page, '填写名称', name)
  await fill(page, '填写价格', price)
  await fill(page, '填写库存数量', '20')
  await fill(page, '填写重量', '500')
  await tapButton(page, '保存')
  await page.locator('.sku-row').getByText(name, { exact: true }).waitFor()
  await pause(page)
}

/**
 * `more` is appended to the query as it stands, so it has to begin with '&', as in '&iscopy=1'.
 */
async function openGoods(page: Page, id: number, more = '') {
  await goTo(page, `/goods/form?id=${id}${more}`)
  await page.getByPlaceholder(NAME).waitFor()
  await pause(page)
}

flow('a goods with three SKUs is made, published and seen in the online shop', async ({ open, service }) => {
  const page = await open({ as: superAdmin, path: '/goods/list' })
  await page.locator('.goods-card').first().waitFor()
  await pause(page)
  await tapButton(page, '新建商品')
  await pause(page)
  await tapButton(page, '手动新建')
  await fill(page, NAME, '栗子蒙布朗')
  await pause(page)
  // Tried too early on purpose: the form names the missing category and stays open.
  await tapButton(page, '保存并同步')
  await says(page, '请选择店内分类')

  await choose(page, '店内分类', '切块蛋糕')
  // The first picture takes longer to upload than the second and still stays first.
  service.world.faults.push({ path: '/upload/image/', delay: 900, times: 1 })
  const files = page.locator('input[type=file]')
  await files.setInputFiles('docs/orders.png')
  // The first upload must be under way before the second file is chosen. The delay holds for one
  // request only and has to fall on the first picture.
  await page.getByRole('status', { name: '上传中' }).first().waitFor()
  await files.setInputFiles(picture)
  await expect.poll(() => page.locator('.thumbnail').count()).toBe(2)
  // The order in which the SKUs are added is the order in which they are expected below.
  await addSku(page, '单只', '28')
  await addSku(page, '四只装', '99')
  await addSku(page, '八只装', '188')

  await choose(page, '销售渠道信息', '维墨')
  await row(page, '维墨类目').tap()
  await pause(page)
  // Each tap opens the next level; the third completes the path that the row then shows.
  for (const name of ['蛋糕烘焙', '西式糕点', '提拉米苏']) {
    await tapText(page, name)
    await pause(page)
  }
  await page.getByText('蛋糕烘焙 -> 西式糕点 -> 提拉米苏').waitFor()

  await tapButton(page, '保存并同步')
  await pause(page)
  // Several boxes contain this text, and the second of them is ticked.
  await page.getByRole('checkbox', { name: /维墨/ }).nth(1).tap()
  await tapButton(page, '确认')
  await page.getByText('确认同步到已选择的店铺？').waitFor()
  await pause(page)
  await tapButton(page, '确定')
  await page.locator('.goods-card').filter({ hasText: '栗子蒙布朗' }).waitFor()

  const [goods] = goodsIn(service)
  expect(goods).toMatchObject({ name: '栗子蒙布朗', channels: ['velmora'], save_status: '' })
  expect(goods!.skus.map(({ name, price }) => `${name} ${price}`)).toEqual([
    '单只 28',
    '四只装 99',
    '八只装 188',
  ])
  // Follows each photo's address to the stored file by its last part. The sizes tell the pictures
  // apart: the first chosen is more than twice as large as the second, so a swapped order would
  // fail.
  const sizes = goods!.photos.map(({ url }) => service.world.files.get(url.split('/').at(-1)!)!.size)
  expect(sizes[0]).toBeGreaterThan(sizes[1]! * 2)
  // Takes the first shop that the goods was published to, and checks that the shop's own list
  // starts with it.
  const [shop] = goods!.shops
  expect(productsOf(service.world.merchants[0]!, shop!)[0]!.name).toBe('栗子蒙布朗')
  await tapButton(page, '线上商品')
  await page.locator('.goods-card').filter({ hasText: '栗子蒙布朗' }).waitFor()
})

flow('a refused save keeps everything, and the next one publishes nothing', async ({ open, service }) => {
  const page = await open({ as: superAdmin, path: '/goods/list' })
  await page.locator('.goods-card').first().waitFor()
  // Needs goods that are already in at least one shop, or the check that the shops stay the same
  // would prove nothing.
  const goods = goodsIn(service).find(({ skus, shops }) => skus.length === 3 && shops.size)!
  // Copied into a list of its own, because the set belongs to the goods and may change with it.
  const shops = [...goods.shops]
  await openGoods(page, goods.id)
  await fill(page, NAME, '改过的名字')

  // The back key closes the sheet, not the form.
  await row(page, '店内分类').tap()
  await page.getByRole('dialog').waitFor()
  await page.goBack()
  await page.getByRole('dialog').first().waitFor({ state: 'detached' })
  await lookAtOrder(page, service)
  await page.goBack()
  await expect.poll(() => page.getByPlaceholder(NAME).inputValue()).toBe('改过的名字')
  await pause(page)

  // Who looks at an order before the shops have come isn't asked for them there.
  service.world.faults.push({ path: '/channel/group/', delay: 3000, times: 1 })
  // The shops take 3 seconds to come and the user leaves before that. The attempt is then given up
  // with a message, and no question about shops appears over the order.
  await tapButton(page, '保存并同步')
  await lookAtOrder(page, service)
  await says(page, '商品未保存，请重新操作')
  await page.goBack()
  await pause(page)

  // Makes the service refuse the next submission, after the user has gone through all the steps of
  // publishing.
  service.world.faults.push({ path: '/goods/submit/', errno: 5, message: '标题含有违禁词', times: 1 })
  await tapButton(page, '保存并同步')
  await pause(page)
  await tapButton(page, '确认')
  await pause(page)
  await tapButton(page, '确定')
  await says(page, '标题含有违禁词')
  await expect.poll(() => page.getByPlaceholder(NAME).inputValue()).toBe('改过的名字')
  // The refusal must hold in the service as well, not only on the page.
  expect(goods.name).not.toBe('改过的名字')

  // Listens before the tap, so that the request can't slip by.
  const sent = page.waitForRequest(/goods\/submit/)
  await pause(page)
  await tapButton(page, '保存')
  const fields = new URLSearchParams((await sent).postData()!)
  // The attempt to publish that was refused must leave no trace: a plain save names no shops to
  // publish to.
  expect([fields.get('save_status'), fields.get('targets')]).toEqual(['', ''])
  await page.locator('.goods-card').filter({ hasText: '改过的名字' }).waitFor()
  expect(goods).toMatchObject({ name: '改过的名字' })
  // The shops in which the goods was on sale are the same as before.
  expect([...goods.shops]).toEqual(shops)
})

flow(
  'a copy becomes a goods of its own; one that did not load cannot be saved',
  async ({ open, service }) => {
    const page = await open({ as: superAdmin, path: '/goods/list' })
    await page.locator('.goods-card').first().waitFor()
    const goods = goodsIn(service).find(({ skus }) => skus.length === 3)!
    const { name } = goods
    // Visits two pages on the way to the form, so that the history holds entries which the form
    // must skip after saving.
    for (const way of ['/goods/copyBuild', '/goods/search?iscopy=true']) await goTo(page, way)
    await openGoods(page, goods.id, '&iscopy=1')
    // A copy takes over the SKUs but not the name, which has to be entered anew.
    expect(await page.getByPlaceholder(NAME).inputValue()).toBe('')
    await fill(page, NAME, '另一款')
    service.world.faults.push({ path: '/upload/image/', delay: 4000, times: 1 })
    await page.locator('input[type=file]').setInputFiles(picture)
    // The upload takes 4 seconds, so this save comes while it is running and has to be refused.
    await tapButton(page, '保存')
    await says(page, '图片上传中，请稍后再保存')
    await page.locator('.thumbnail').waitFor()
    await pause(page)
    // The copy starts without the shops of the original.
    await tapButton(page, '保存并同步')
    await page.getByText('选择店铺').waitFor()
    // The wait for the heading comes first, because `count()` would also give 0 before the list is
    // open.
    expect(await page.getByRole('checkbox', { checked: true }).count()).toBe(0)
    await page.goBack()
    await pause(page)
    await tapButton(page, '保存')
    await page.locator('.goods-card').filter({ hasText: '另一款' }).waitFor()
    // The client has gone back to the catalogue, past the pages on which the goods was chosen.
    expect(await page.evaluate(() => history.state.position)).toBe(0)
    expect(goods.name).toBe(name)
    // Three empty objects match any three SKUs, so this checks their number and not their
    // contents.
    expect(goodsIn(service)[0]).toMatchObject({ name: '另一款', skus: [{}, {}, {}] })

    service.world.faults.push({ path: '/goods/detail/', errno: 5, message: '服务繁忙', times: 1 })
    await pause(page)
    await page.locator('.goods-card').filter({ hasText: '另一款' }).tap()
    await page.getByText('加载失败').waitFor()
    // As long as the goods has not loaded, saving would replace it with an empty form, so there
    // must be no button for it.
    expect(await page.getByRole('button', { name: '保存', exact: true }).count()).toBe(0)
    await pause(page)
    // The fault was good for one request, so loading works this time.
    await tapButton(page, '重新加载')
    await expect.poll(() => page.getByPlaceholder(NAME).inputValue()).toBe('另一款')
  },
)

flow('whoever changes a SKU far down comes back to it', async ({ open, service }) => {
  const [goods] = goodsIn(service)
  // Some rows get higher than others, because their names are longer.
  const names = Array.from(
    { length: 60 },
    (_, at) => `${at}号口味${at % 3 ? '' : ' 草莓与香草双层奶油'.repeat(3)}`,
  )
  // SKU ids start at 1 while the names count from 0.
  goods!.skus = names.map((name, at) => newSku(at + 1, name, 98))
  const page = await open({ as: superAdmin, path: `/goods/form?id=${goods!.id}` })
  // Row 50 gets a short name, since 50 is not divisible by 3, but taller rows such as 48 stand
  // above it. A position worked out from a uniform row height would therefore be wrong.
  const sku = page.locator('.sku-row').filter({ hasText: names[50] })
  const edit = sku.getByRole('button', { name: '编辑规格' })
  await page
    .locator('.sku-row')
    .nth(names.length - 1)
    .waitFor()
  // A trial tap scrolls to the button and waits until it stands still.
  await edit.tap({ trial: true })
  // Measured after the trial tap has scrolled, and thus the very position to which the page has to
  // return.
  const { y } = (await sku.boundingBox())!
  await edit.tap()
  await fill(page, '填写价格', '77')
  await pause(page)
  await tapButton(page, '保存')
  await sku.getByText('¥77').waitFor()
  // Allows a difference of less than 2 pixels, and polls because the page may scroll only after
  // the rows are there again.
  await expect.poll(async () => Math.abs((await sku.boundingBox())!.y - y)).toBeLessThan(2)
})

flow(
  'a goods that is saved while the user looks at an order is not made twice',
  async ({ open, service }) => {
    const page = await open({ as: superAdmin, path: '/goods/list' })
    await page.locator('.goods-card').first().waitFor()
    await openGoods(page, goodsIn(service)[0]!.id, '&iscopy=1')
    await fill(page, NAME, '另一款')
    await page.locator('input[type=file]').setInputFiles(picture)
    await page.locator('.thumbnail').waitFor()
    service.world.faults.push({ path: '/goods/submit/', delay: 2500, times: 1 })
    await tapButton(page, '保存')
    await lookAtOrder(page, service)
    // The save goes on without the form: the service has the goods while the order is still on the
    // screen.
    await expect.poll(() => goodsIn(service)[0]!.name).toBe('另一款')
    await page.waitForTimeout(300)
    // Leads to the list and not to the form of the copy, where a second tap on save would make
    // another goods.
    await page.goBack()
    await page.locator('.goods-card').filter({ hasText: '另一款' }).waitFor()
  },
)

flow(
  'wherever notices lead, what was typed for a SKU and its goods is still there',
  async ({ open, service }) => {
    // Sets the stored settings for notices before the page opens, since a customer's message is to
    // appear as one later on.
    const page = await open({ as: superAdmin, path: '/goods/list', storage: { notifyConfig: { im: 1 } } })
    await listens(page)
    await page.locator('.goods-card').first().waitFor()
    await openGoods(page, goodsIn(service).find(({ skus }) => skus.length === 3)!.id)
    await fill(page, NAME, '改了一半')
    await page.getByRole('button', { name: '编辑规格' }).first().tap()
    await fill(page, '填写价格', '66')
    // Three levels are now open at once and none is saved: the goods, its SKU and the sheet for
    // the activity price.
    await row(page, '维墨活动价').tap()
    const sheet = page.getByRole('dialog')
    // The SKU form behind has a field with the same placeholder, so the search is limited to the
    // sheet.
    await sheet.getByPlaceholder('填写价格').fill('55')
    await lookAtOrder(page, service)
    await page.goBack()
    await expect.poll(() => sheet.getByPlaceholder('填写价格').inputValue()).toBe('55')
    await sheet.getByPlaceholder('填写数量').fill('2')
    // Saves the sheet into the SKU; the tap further down then saves the SKU into the form. The
    // goods itself remains unsaved.
    await sheet.getByRole('button', { name: '保存' }).tap()
    await pause(page)
    await tapButton(page, '保存')
    await page.locator('.sku-row').getByText('¥66').waitFor()
    await pause(page)

    customerWrites(service.world.merchants[0]!, { content: '还有草莓味吗' })
    // Tapping the notice leads away to the chat, a different way out of the form than the order
    // before.
    await page.getByRole('dialog').getByText('还有草莓味吗').tap()
    await page.waitForURL(/message\/im/)
    await page.goBack()
    await page.locator('.sku-row').getByText('¥66').waitFor()
    expect(await page.getByPlaceholder(NAME).inputValue()).toBe('改了一半')
  },
)

flow('the back key does not take away what is still being saved', async ({ open, service }) => {
  const page = await open({ as: superAdmin, path: '/goods/list' })
  await page.locator('.goods-card').first().waitFor()
  const [goods] = goodsIn(service)
  await openGoods(page, goods!.id)
  await fill(page, NAME, '改过的名字')
  const refusal = { path: '/goods/submit/', errno: 5, message: '标题含有违禁词', times: 1 }
  // The faults are used up in this order: the first save is refused and the second succeeds, each
  // after 1.5 seconds. That leaves time to press the back key while the request is running.
  service.world.faults.push({ ...refusal, delay: 1500 }, { path: '/goods/submit/', delay: 1500, times: 1 })
  const question = page.getByText('确定退出编辑商品页吗？')
  await tapButton(page, '保存')
  await page.goBack()
  await question.waitFor()
  // The refusal arrives while the question about leaving is still open, and must be seen
  // nevertheless.
  await says(page, '标题含有违禁词')
  await pause(page)
  await tapButton(page, '取消')
  expect(await page.getByPlaceholder(NAME).inputValue()).toBe('改过的名字')

  // Once the goods is saved, the question about leaving closes by itself.
  await pause(page)
  await tapButton(page, '保存')
  await page.goBack()
  await question.waitFor()
  // Nobody answers the question this time; the successful save itself leads back to the list.
  await page.locator('.goods-card').filter({ hasText: '改过的名字' }).waitFor()
  await question.waitFor({ state: 'detached' })
})

flow(
  'after a lost answer the form waits behind the list, until the new goods is found there',
  async ({ open, service }) => {
    const page = await open({ as: superAdmin, path: '/goods/list' })
    const made = page.locator('.goods-card').filter({ hasText: '另一款' })
    await page.locator('.goods-card').first().waitFor()
    await openGoods(page, goodsIn(service)[0]!.id, '&iscopy=1')
    await fill(page, NAME, '另一款')
    await page.locator('input[type=file]').setInputFiles(picture)
    await page.locator('.thumbnail').waitFor()
    // Taken out as a number, so it keeps the old count when goods are added.
    const { length } = goodsIn(service)

    // Saves without getting an answer and follows the invitation to check the list. The form is
    // not closed but waits one step back.
    async function look() {
      await tapButton(page, '保存')
      await page.getByText('请先核对商品列表').waitFor()
      await pause(page)
      await tapButton(page, '去核对')
      await page.locator('.goods-card').first().waitFor()
    }
    // Returns to the waiting form, which first asks whether the goods was found, and gives the
    // answer.
    async function comeBack(answer: string) {
      await page.goBack()
      await page.getByText('刚才提交的内容找到了吗？').waitFor()
      await pause(page)
      await tapButton(page, answer)
      await pause(page)
    }
    // This submission leaves no goods behind, as the next check shows. `loseAnswer` further down
    // is the opposite case, in which the goods is made and only the answer is missing.
    service.world.faults.push({ path: '/goods/submit/', lost: true, times: 1 })
    await look()
    expect(await made.count()).toBe(0)
    // Since nothing was found, the form comes back with its contents and can be saved again.
    await comeBack('没找到')
    expect(await page.getByPlaceholder(NAME).inputValue()).toBe('另一款')

    await loseAnswer(page, '/goods/submit/')
    await look()
    await made.waitFor()
    // Now the goods exists, so the form is given up and the user returns to the list.
    await comeBack('已找到')
    await made.waitFor()
    expect(page.url()).toContain('/goods/list')
    // Two submissions have left exactly one new goods.
    expect(goodsIn(service)).toHaveLength(length + 1)
    await tapButton(page, '新建商品')
    await pause(page)
    await tapButton(page, '手动新建')
    await page.getByPlaceholder(NAME).waitFor()
    // The form that was given up must not lend its contents to the next new goods.
    expect(await page.getByPlaceholder(NAME).inputValue()).toBe('')
  },
)
