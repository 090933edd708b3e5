/*
 * Takes riders through their working life in a browser: added, given a pay scheme, sent out,
 * followed and paid. The flows hold live objects of the service's world, which lets them play the
 * rider or a colleague who changes data while a form is open, and compare what is stored in the
 * end. `addRule` leaves the form of a rule open with its amounts still empty, so each caller fills
 * those in and saves. The amounts are addressed by their position among the inputs, so a field
 * added or moved in that form shifts the numbers used here.
 */
import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import * as life from '../demo/orders'
import { createRandom } from '../demo/random'
import { riderPay } from '../demo/riderPrices'
import { balanceOf } from '../demo/riders'
import { newOrder } from '../demo/seed/orders'
import { seedRiders, seedRiderWork } from '../demo/seed/riders'
import { seedPace } from '../demo/time'
import { fill, pause, tapButton, tapText } from './finger'
import { flow, goTo, superAdmin } from './harness'

const says = (page: Page, text: string) => page.getByText(text, { exact: true }).first().waitFor()
/**
 * Hidden cards and cells are left out, so a text on a page that is in the document but not on show
 * is not taken for a row.
 */
const row = (page: Page, text: string) =>
  page.locator('.card:visible, .qvr-cell:visible').filter({ hasText: text }).first()

/**
 * The pause comes after the tap, so callers can act on the next page straight away.
 */
async function follow(page: Page, text: string) {
  await tapText(page, text)
  await pause(page)
}

/** Types a name and waits until the list shows this rider alone. */
async function search(page: Page, name: string) {
  await fill(page, '搜索姓名和手机号', name)
  await expect.poll(() => row(page, name).count()).toBe(1)
  await pause(page)
}

/** Begins a new scheme for 武林店, and the form of its first rule, from 00:00 to 23:00. */
async function addRule(page: Page) {
  await tapButton(page, '添加规则')
  await page.getByPlaceholder('请填写规则名称').waitFor()
  await pause(page)
  await fill(page, '请填写规则名称', '武林全天')
  await follow(page, '请选择门店')
  // The name may stand in the document more than once, and the last one is taken as the entry of
  // the list just opened.
  await page.getByText('武林店').last().tap()
  await tapButton(page, '确定')
  await says(page, '已选1家门店')
  await pause(page)
  await tapButton(page, '添加时间段')
  await pause(page)
  for (const time of ['开始时间', '结束时间']) {
    await follow(page, time)
    // 23 is offered as an hour and as a minute, and the first match is the hour. The start is
    // confirmed as it stands, at 00:00.
    if (time === '结束时间') await page.getByRole('dialog').getByText('23', { exact: true }).first().tap()
    await tapButton(page, '确定')
    await pause(page)
  }
}

flow(
  'a new rider gets a scheme, brings an order, is followed on the map, and paid once',
  async ({ open, service }) => {
    const merchant = service.world.merchants[0]!
    merchant.orders.length = 0
    merchant.setting.delivery_display_mode = 1
    const own = { channel_tag: 'eleme', is_subscribe: 0, is_picker: 0, wants_photos: false }
    const order = newOrder(merchant, createRandom('rider'), own)
    // Shop 302 is 武林店, which the scheme made below covers. The 2400 metres go beyond the 2
    // kilometres of the basic fee, so the extra charge has a part in the pay.
    Object.assign(order, { shop_id: 302, delivery_distance: 2400 })
    life.receiveOrder(merchant, order)
    life.confirmOrder(merchant, order)

    const page = await open({ as: superAdmin, path: '/my' })
    await follow(page, '骑手管理')
    // The entry on the first page leads to one of the same name, so the text is tapped twice.
    await follow(page, '骑手管理')
    await page.reload()
    await tapButton(page, '添加骑手')
    await pause(page)
    await fill(page, '输入骑手姓名', '钱多多')
    await fill(page, '输入骑手手机号', '13800138000')
    // The first attempt comes without a shop and has to be refused; the name and phone typed so
    // far are used again for the second.
    await tapButton(page, '保存')
    await says(page, '请输入关联门店')
    await follow(page, '选择0个门店')
    await page.getByText('武林店').last().tap()
    await tapButton(page, '确定')
    await says(page, '选择1个门店')
    await pause(page)
    await tapButton(page, '保存')
    await says(page, '添加成功')
    await row(page, '钱多多').getByText('认证中').waitFor()

    await page.goBack()
    await pause(page)
    await follow(page, '计价规则')
    await addRule(page)
    const amounts = page.locator('.input-text-and-icon input')
    await amounts.nth(0).fill('2')
    await amounts.nth(1).fill('6')
    await amounts.nth(3).fill('1')
    await amounts.nth(4).fill('1.5')
    await tapButton(page, '保存设置')
    await says(page, '保存设置成功')
    await page.getByText('起步 2 公里内 6 元').waitFor()
    await pause(page)
    // 保存设置 closes the rule's form, but a new scheme still has to be saved itself before the
    // service is checked for it.
    await tapButton(page, '保存')
    await says(page, '保存成功')
    expect(merchant.part(seedRiderWork).schemes.filter(({ title }) => title === '武林全天')).toMatchObject([
      { shops: [302], rules: [{ base_amount: '6' }] },
    ])

    // A second page plays the office that hands the order to the rider, while the first stays with
    // the riders' pages.
    const office = await open({ as: superAdmin, path: '/?status=confirm' })
    await tapButton(office, '配送下单')
    await office.getByRole('tab', { name: '手动处理' }).tap()
    await pause(office)
    await office.getByRole('checkbox', { name: '自有骑手', exact: true }).first().tap()
    await tapButton(office, '选择配送员')
    await office.getByRole('option').filter({ hasText: '钱多多' }).tap()
    await office.getByRole('button', { name: '配送下单' }).last().tap()
    await says(office, '配送下单成功')

    await page.goBack()
    await pause(page)
    await follow(page, '骑手监控')
    await follow(page, '配送中(1)')
    await row(page, '钱多多').getByText('共1单').waitFor()
    await row(page, '钱多多').tap()
    await says(page, '13800138000')
    await page.locator('.plain-map-mark').first().waitFor()

    merchant.part(seedPace).minute = 10
    life.pickUpOrder(merchant, order)
    life.finishOrder(merchant, order)
    // `send_fee` is in fen and the pages show yuan. The pay is read from the delivery, so the
    // checks below compare the pages with what was booked.
    const pay = life.currentDelivery(order)!.send_fee / 100
    const rider = merchant.part(seedRiders).find(({ name }) => name === '钱多多')!
    await page.goBack()
    // The marks have to be gone before the next step back, which shows that the map was really
    // left.
    await page.locator('.plain-map-mark').first().waitFor({ state: 'detached' })
    await page.goBack()
    await pause(page)
    await follow(page, '骑手结算')
    await search(page, '钱多多')
    await row(page, '钱多多').getByText(`余额: ${pay}元`).waitFor()
    await row(page, '钱多多').tap()
    await pause(page)
    await tapButton(page, '确认')
    await says(page, '结算成功')
    await row(page, '钱多多').getByText('余额: 0元').waitFor()
    // The page and the service both have to arrive at zero, so the pay is neither left over nor
    // taken twice.
    expect(balanceOf(merchant, rider)).toBe(0)
    await follow(page, '明细')
    await row(page, '钱多多').getByText(`+${pay}`).waitFor()
  },
)

flow('a scheme is saved, though its page was left before its shops were known', async ({ open, service }) => {
  const scheme = service.world.merchants[0]!.part(seedRiderWork).schemes.find(({ isDefault }) => !isDefault)!
  const page = await open({ as: superAdmin, path: '/rider/price_rule' })
  // Pushed while the list is on show, so the delay meets the form opened next. The name is changed
  // and saved while the shops are still on their way.
  service.world.faults.push({ path: '/rider/getRiderShops/', delay: 4000, times: 2 })
  await tapText(page, scheme.title)
  await fill(page, '请填写规则名称', '全天计价')
  await tapButton(page, '保存')
  await page.goBack()
  await says(page, '正在提交，再按一次返回')
  // The first step back brought a warning, and this second one leaves. The save still has to
  // finish and to report on the page that follows.
  await page.goBack()
  await says(page, '保存成功')
  await expect.poll(() => row(page, '全天计价').count()).toBe(1)
})

flow(
  'a save undoes nothing that a colleague has changed while the form was open',
  async ({ open, service }) => {
    const merchant = service.world.merchants[0]!
    const { levels, schemes } = merchant.part(seedRiderWork)
    // What may be done with riders is known only after they are on show.
    service.world.faults.push({ path: '/rider/setting/', delay: 1500, times: 1 })
    const page = await open({ as: superAdmin, path: '/rider/rider' })
    // Finds an input by its position in whichever form is open at the time of use, so one helper
    // serves the level and the rule.
    const number = (at: number) => page.locator('.input-text-and-icon input').nth(at)

    const rider = merchant.part(seedRiders)[0]!
    await row(page, rider.name).waitFor()
    await page.getByRole('button', { name: '添加骑手' }).waitFor()
    await pause(page)
    await row(page, rider.name).tap()
    await pause(page)
    // The colleague's change is made after the form has loaded, so the form still holds the old
    // phone and shops. Saving must send or merge just the name, or these old values would come
    // back.
    Object.assign(rider, { phone: '13800138000', shops: [302, 303], isDefault: false })
    await fill(page, '输入骑手姓名', '钱多多')
    await tapButton(page, '保存')
    await says(page, '修改成功')
    expect(rider).toMatchObject({ name: '钱多多', phone: '13800138000', shops: [302, 303], isDefault: false })

    const level = levels[1]!
    await goTo(page, '/rider/level')
    await follow(page, level.name)
    await number(0).waitFor()
    Object.assign(level, { percent: 95 })
    // The user touches `total` alone. `percent` must stay at the colleague's 95, and `number` at
    // the 3 it had.
    await number(2).fill('7')
    await tapButton(page, '保存设置')
    await says(page, '保存成功')
    expect(level).toMatchObject({ number: 3, percent: 95, total: 7 })

    // A rule is stored with its scheme, of which only the name has been changed here.
    const scheme = schemes[1]!
    const rule = scheme.rules[0]!
    await goTo(page, '/rider/price_rule')
    await follow(page, scheme.title)
    await fill(page, '请填写规则名称', '全天计价')
    await page.getByText('起步 3 公里内 6 元').tap()
    await number(0).waitFor()
    const steps = [{ out_distance: 4, out_raise: 1, out_amount: 2 }]
    // Only the basic amount is typed below. Distance, steps, end, holiday amount and rate all come
    // from the colleague and must outlast the save.
    Object.assign(rule, { base_distance: 4, out: steps, end_time: '19:00', holiday_amount: 3, rate: 5 })
    scheme.shops = [301, 302]
    await number(1).fill('9')
    await tapButton(page, '保存设置')
    await says(page, '保存设置成功')
    expect(rule).toMatchObject({ base_amount: '9', base_distance: 4, out: steps, end_time: '19:00', rate: 5 })
    expect(rule).toMatchObject({ start_time: '08:00', holiday_amount: 3 })
    // The name was typed on the scheme's page and never saved there. It is stored along with the
    // rule, next to the shops the colleague set.
    expect(scheme).toMatchObject({ title: '全天计价', shops: [301, 302] })

    // The scheme's own page, of which only the shops are changed.
    await page.getByText('起步 4 公里内 9 元').waitFor()
    await pause(page)
    await follow(page, '已选2家门店')
    await page.getByRole('checkbox').filter({ hasText: '武林店' }).tap()
    await tapButton(page, '确定')
    await says(page, '已选1家门店')
    await pause(page)
    scheme.title = '日间计价'
    await tapButton(page, '保存')
    await says(page, '保存成功')
    // Now it is the other way round: the colleague's title stays, and the shops are those left
    // after 武林店 was unticked.
    expect(scheme).toMatchObject({ title: '日间计价', shops: [301] })
  },
)

flow(
  'a new scheme is paid by ranges once 加价方式 says so, and no gap pays nothing',
  async ({ open, service }) => {
    const merchant = service.world.merchants[0]!
    const { setting, schemes } = merchant.part(seedRiderWork)
    setting.price_type = 2
    // Leaves the first scheme alone in the list, so that besides it only the new one can decide
    // the pay.
    schemes.splice(1)
    const page = await open({ as: superAdmin, path: '/rider/price_rule' })
    await addRule(page)
    const amounts = page.locator('.input-text-and-icon input')
    const type = (at: number, value: string) => amounts.nth(at).fill(value)
    // Tries to save and expects three things: the message, that input `at` is an empty one, and
    // that it has been brought into view. The last compares its box with that of `main`, with one
    // pixel to spare for rounding.
    const isRefused = async (message: string, at: number) => {
      await pause(page)
      await tapButton(page, '保存设置')
      await says(page, message)
      await expect.poll(() => amounts.nth(at).inputValue()).toBe('')
      const isInSight = async () => {
        const { y, height } = (await amounts.nth(at).boundingBox())!
        const { y: top, height: space } = (await page.locator('main').boundingBox())!
        return y >= top && y + height <= top + space + 1
      }
      await expect.poll(isInSight).toBe(true)
    }
    await type(0, '2')
    await type(1, '6')
    await isRefused('区间加价规则设置错误', 3)
    await type(3, '8')
    await isRefused('区间加价规则设置错误', 4)
    await type(4, '9.5')
    // The weight's step and its charge are given without the weight from which they count, so the
    // save must be refused at input 5.
    await type(6, '1')
    await type(7, '2')
    await isRefused('重量加价规则设置错误', 5)
    await type(5, '5')
    await pause(page)
    await tapButton(page, '保存设置')
    await says(page, '保存设置成功')
    await says(page, '2 至 8 公里， 9.5 元；')
    // Noon of today lies between 00:00 and 23:00, so the rule applies at whatever hour the flow
    // runs. `setHours` returns milliseconds, hence the division.
    const noon = new Date().setHours(12, 0) / 1000
    const pay = (delivery_distance: number, kilograms = 1) =>
      riderPay(merchant, { shop_id: 302, delivery_distance }, kilograms, noon)
    // 2000 metres are within the basic 6 yuan, and 5000 fall into the range from 2 to 8
    // kilometres, whose 9.5 yuan replace them. At 6.5 kilograms, 1.5 are above 5; they count as
    // two steps of 1 kilogram at 2 yuan each, so 950 + 400 = 1350 fen.
    expect([pay(2000), pay(5000), pay(5000, 6.5)]).toEqual([600, 950, 1350])
  },
)
