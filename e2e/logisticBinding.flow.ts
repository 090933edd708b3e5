/*
 * Binds delivery accounts to shops in the three ways the client offers: authorising on the
 * provider's web page, entering a phone number with a code, and registering a new account with a
 * photo. The web pages run in an iframe, so their texts are looked up through it, while dialogs
 * and titles belong to the client. Beside what the page says, most flows look into the demo world
 * to see whether an account was really bound. Steps back are checked as closely as the way
 * forward, since client and web page share one history.
 */
import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import * as life from '../demo/orders'
import { createRandom } from '../demo/random'
import { seedRegistrations } from '../demo/seed/logisticRegister'
import { newOrder } from '../demo/seed/orders'
import { accountOf } from '../demo/wallets'
import { fill, pause, tapButton as tap, tapText } from './finger'
import { flow, superAdmin } from './harness'

/**
 * Takes the first match, because a locator with several matches would make the wait fail.
 */
const says = (page: Page, text: string) => page.getByText(text).first().waitFor()
/** A text in the web page that the client shows. */
const inside = (page: Page, text: string) => page.frameLocator('iframe').getByText(text)

/** The phone's back key, for a page of the client or for the web page in it. */
const back = (page: Page) => page.evaluate(() => history.back())

async function openProvider(page: Page, name: string, title: string) {
  await tapText(page, name)
  await says(page, title)
  await pause(page)
}

flow('a provider that is authorised on its page takes the next order', async ({ open, service }) => {
  const merchant = service.world.merchants[0]!
  const shop_id = 304
  // Uses the page that is declared below it, which works because it is called only after the page
  // was opened.
  const authorise = async () => {
    await openProvider(page, '达达秒送', '绑定达达秒送')
    await tap(page, '开始授权')
    await says(page, '授权提示')
    await pause(page)
    await tap(page, '授权新账号')
  }
  const page = await open({ as: superAdmin, path: `/logistic?shop_id=${shop_id}` })
  await authorise()
  // Refused first: the shop must then have no account for this provider, so the later success
  // can't come from a binding that was there before.
  await inside(page, '暂不同意').tap()
  await inside(page, '什么也没有改变').waitFor()
  await pause(page)
  await tap(page, '关闭')
  await says(page, '当前城市支持配送')
  expect(accountOf(merchant, shop_id, 'dada')).toBeUndefined()

  await authorise()
  await inside(page, '确认授权').tap()
  await says(page, '绑定成功')
  await page.waitForURL(/logistic\/setting\?.*tag=dada/)

  // With the other orders gone, the one dispatch button on the page belongs to the order made
  // here.
  merchant.orders.length = 0
  const own = { channel_tag: 'eleme', is_subscribe: 0, is_picker: 0, wants_photos: false }
  const order = newOrder(merchant, createRandom('binding'), own)
  Object.assign(order, { shop_id, delivery_distance: 2400 })
  life.receiveOrder(merchant, order)
  life.confirmOrder(merchant, order)
  await page.goto(`${service.url}/#/?status=confirm`)
  await says(page, '配送下单')
  await pause(page)
  await tap(page, '配送下单')
  await page.getByRole('checkbox', { name: '达达秒送', exact: true }).first().tap()
  await says(page, '已选择 达达秒送')
  await tap(page, '立即配送')
  await says(page, '配送下单成功')
  // The order object is the one the service works on, so it shows the result directly. Matching
  // against an array also compares the length: exactly one delivery must exist.
  expect(order.deliveries).toMatchObject([{ logistic_tag: 'dada' }])
})

flow('an agreement is read before a provider is bound by a code', async ({ open, service }) => {
  const merchant = service.world.merchants[0]!
  const page = await open({ as: superAdmin, path: '/logistic?shop_id=301' })
  await openProvider(page, 'UU跑腿', '我已知晓')
  await inside(page, '隐私协议').tap()
  await inside(page, '我们收集的信息').waitFor()
  // The phone's back key leaves first the page that a link in the agreement has opened, then the agreement.
  await back(page)
  await inside(page, '禁寄物品').waitFor()
  // This second step closes the agreement without consent, and the list of providers must be on
  // show again. The agreement is then opened anew and accepted.
  await back(page)
  await page.getByText('我已知晓').waitFor({ state: 'detached' })
  await says(page, '已绑定配送')

  await openProvider(page, 'UU跑腿', '我已知晓')
  await tap(page, '我已知晓')
  await says(page, '输入UU跑腿的手机号及短信验证码')
  await pause(page)
  await fill(page, '手机号', '13900001111')
  await tap(page, '获取验证码')
  await says(page, '短信验证码已发送')
  await fill(page, '验证码', '123456')
  await tap(page, '绑定配送')
  await page.waitForURL(/logistic\/setting\?.*tag=uupt/)
  expect(accountOf(merchant, 301, 'uupt')).toBeDefined()

  // From the settings one step back must reach the list, without passing the agreement or the code
  // form again.
  await page.goBack()
  await says(page, '已绑定配送')
  await page.getByRole('dialog').first().waitFor({ state: 'detached' })
  expect(page.url()).toContain('/logistic?shop_id=301')
})

flow('another account takes the place of the former one, with its settings', async ({ open }) => {
  const page = await open({ as: superAdmin, path: '/logistic?shop_id=303' })
  await openProvider(page, '维墨跑腿', '聚合送钱包')
  await tap(page, '更换账号')
  await says(page, '绑定维墨跑腿')
  await pause(page)
  await tap(page, '开始授权')
  await inside(page, '确认授权').tap()
  await says(page, '配送账号余额')
  await pause(page)
  // A second exchange is begun and given up. The first step back closes the binding page over the
  // settings, the next one leaves the settings.
  await tap(page, '更换账号')
  await says(page, '绑定维墨跑腿')
  await back(page)
  await page.getByText('绑定维墨跑腿').waitFor({ state: 'detached' })
  await back(page)
  await says(page, '已绑定配送')

  // This company is bound only on its own page.
  await tapText(page, '好急')
  // The advert is the second dialog in the document, so the close button is looked for inside it
  // and not in the page beneath.
  const advert = page.getByRole('dialog').nth(1)
  await advert.waitFor()
  await pause(page)
  await advert.getByRole('button', { name: '关闭' }).tap()
  // Ends when no dialog is left, so it can be run twice: first to bind the account, then to
  // replace it from the settings.
  const authorise = async () => {
    await pause(page)
    await tap(page, '开始授权')
    await inside(page, '确认授权').tap()
    await says(page, '好急设置')
    await page.getByRole('dialog').first().waitFor({ state: 'detached' })
    await pause(page)
  }
  await authorise()
  await tap(page, '更换账号')
  await authorise()
})

flow(
  'a new account is opened with a photo of the licence, and bound once it was looked at',
  async ({ open, service }) => {
    const merchant = service.world.merchants[0]!
    merchant.part(seedRegistrations).seconds = 1
    const page = await open({ as: superAdmin, path: '/logistic?shop_id=303' })
    await openProvider(page, '顺丰同城', '绑定顺丰同城')
    await tap(page, '注册账号')
    await says(page, '门店信息')
    await pause(page)
    await tapText(page, '经营类型')
    await says(page, '蛋糕烘焙')
    await pause(page)
    await tap(page, '蛋糕烘焙')
    await tap(page, '确认')
    await pause(page)
    // The wait for the file chooser starts before the tap that opens it; begun afterwards, it
    // could miss the event. It is awaited further down, when the picture is ready.
    const chooser = page.waitForEvent('filechooser')
    await tapText(page, '上传图片')
    // A picture of the page itself serves as the licence, so no image file is needed.
    const buffer = await page.screenshot()
    await (await chooser).setFiles({ name: 'licence.png', mimeType: 'image/png', buffer })
    await says(page, '重新上传')
    await page.getByRole('checkbox').tap()
    await tap(page, '确认并直接注册')
    await says(page, '注册并绑定成功')
    expect(accountOf(merchant, 303, 'shunfeng')).toBeDefined()
  },
)
