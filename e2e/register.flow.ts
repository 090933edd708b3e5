/*
 * Follows a new merchant from sign-up to the first order, by the straight way and by the detours
 * of leaving or skipping steps. `signUp` ends on the page for the shop's details and `addShop`
 * starts there and ends on the page for online shops, so they have to run in this order. What
 * other parties do, such as a customer ordering or writing, is done directly in the service's
 * world, which the flows also read to check the outcome. The later flows add their merchant there
 * as well and log in, without the sign-up pages.
 */
import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { bindShop } from '../demo/channelBinding'
import { chatsOf, customerWrites } from '../demo/chats'
import { receiveOrder } from '../demo/orders'
import { createRandom } from '../demo/random'
import { newOrder } from '../demo/seed/orders'
import { seedStock } from '../demo/seed/stock'
import { fill, pause, tapButton, tapText as tap } from './finger'
import { flow, routerOf, type Service } from './harness'

const title = (page: Page, text: string) => page.getByRole('heading', { name: text }).waitFor()
/**
 * Takes the merchant that was added last, so it may be called once the sign-up has gone through,
 * and not before.
 */
const newcomer = ({ world }: Service) => world.merchants.at(-1)!

/** The pages of the tab bar and those to which "我的" leads. */
const entries =
  `/pick/list /message /report /my /order/query /order/form /wallet /wallet/juhe /goods/list /stock
  /claim/list /channel /shop/list /logistic /printer /rider /setting/base /setting/notify /setting/delivery /device /pc
  /about /account/list`.split(/\s+/)

async function signUp(page: Page) {
  await tapButton(page, '注册商家')
  await fill(page, '您店铺的简称', '小满茶铺')
  // The digits are typed one by one, so the field handles an input event for each, where `fill`
  // would set the number in one go.
  await page.getByPlaceholder('用于登录的手机号').pressSequentially('13912340000')
  await fill(page, '短信验证码', '123456')
  await tapButton(page, '保存并下一步')
  await title(page, '完善门店信息')
  await pause(page)
}

/**
 * Leaves the shop's name alone: straight after `signUp` it is already there, while a flow that
 * comes back later has to fill it in first.
 */
async function addShop(page: Page) {
  await tap(page, '发货地址')
  await tap(page, '北京图书馆')
  await tap(page, '经营类型')
  await tap(page, '鲜花绿植')
  await tapButton(page, '确认')
  await pause(page)
  await tapButton(page, '保存并下一步')
  await title(page, '绑定线上店铺')
  await pause(page)
}

/** Taps these texts on the page of a sales platform or courier company, as the merchant does. */
async function agree(page: Page, ...taps: string[]) {
  // The taps run one after the other, since a text may show up as a result of the tap before it.
  // The platform's page sits in an iframe, which locators of the outer page do not reach.
  for (const text of taps) await page.frameLocator('iframe').getByText(text).first().tap()
}

flow('a merchant signs up, and its first order goes out with a courier', async ({ open, service }) => {
  const page = await open()
  await signUp(page)
  await addShop(page)
  await tapButton(page, '微店')
  await tapButton(page, '开始授权店铺')
  await agree(page, '城东店', '确认授权')
  await page.getByRole('button', { name: '微店 已绑定' }).waitFor()
  await pause(page)
  await tapButton(page, '下一步，绑定配送')

  await tapButton(page, '达达秒送')
  await tapButton(page, '开始授权')
  await agree(page, '确认授权')
  await title(page, '达达秒送设置')
  await pause(page)
  await tapButton(page, '返回')
  await page.getByRole('button', { name: '达达秒送 已绑定' }).waitFor()
  await pause(page)
  await tapButton(page, '完成注册，开始使用')
  await tapButton(page, '不需要')

  await page.getByText('暂无订单').waitFor()
  const merchant = newcomer(service)
  const own = { is_subscribe: 0, is_picker: 0, wants_photos: false }
  const order = newOrder(merchant, createRandom('first'), own)
  // The order is received after the empty list has been seen, so the 1 in the tab's name below can
  // stand for this order alone.
  receiveOrder(merchant, order)
  await tapButton(page, '确认订单')
  await page.getByRole('tab', { name: '待配送1' }).tap()
  await tapButton(page, '配送下单')
  await page.getByRole('checkbox', { name: '达达秒送' }).first().tap()
  await tapButton(page, '立即配送')
  await page.getByText('配送下单成功').waitFor()
  // An array has to match in length too, so this also rules out a second delivery.
  expect(order.deliveries).toMatchObject([{ logistic_tag: 'dada' }])
})

flow('a sign-up that was left is taken up again; no way back leads into it', async ({ open, service }) => {
  const page = await open()
  await signUp(page)
  await page.goBack()
  // Going back asks first: 取消 stays on the page, and 确认跳过 further down leaves it. The name found
  // after staying is the one given for the merchant in `signUp`.
  await tapButton(page, '取消')
  expect(await page.getByLabel('门店名称').inputValue()).toBe('小满茶铺')
  await page.goBack()
  await tapButton(page, '确认跳过')
  // The reminder on the order list is the way back into the sign-up, at the step that was left
  // open.
  await tap(page, '门店信息还未完善，请继续添加门店')
  await title(page, '完善门店信息')
  await pause(page)
  await fill(page, '请输入门店名称', '小满茶铺')
  await addShop(page)

  await page.goBack()
  await page.getByText('平台信息还未完善，请继续操作绑定').waitFor()
  // The shop was stored by `addShop` before the step back, so leaving the binding page must
  // neither lose it nor add another.
  expect(newcomer(service).shops).toHaveLength(1)
  // There may be no earlier page to return to. How this step ends does not matter, as long as the
  // address below is neither login nor sign-up.
  await page.goBack().catch(() => {})
  expect(page.url()).not.toMatch(/login|register/)
})

flow(
  'who skips the sign-up gets an order by hand to a courier, and answers a customer',
  async ({ open, service }) => {
    const page = await open()
    await signUp(page)
    await page.goBack()
    await tapButton(page, '确认跳过')
    await page.getByText('暂无订单').waitFor()
    await pause(page)
    await tapButton(page, '更多操作')
    await pause(page)
    await page.getByRole('menuitem', { name: '创建订单' }).tap()
    await fill(page, '填写收货人姓名', '王小明')
    await fill(page, '填写收货人手机号', '13800138000')
    await pause(page)
    await tap(page, '选择发货门店')
    await pause(page)
    // The order form is left half filled to add the missing shop. Name and phone are not typed
    // again after the return, so the form has to keep them.
    await tapButton(page, '添加门店')
    await fill(page, '请输入门店名称', '小满茶铺')
    await fill(page, '请输入手机号码', '13912340000')
    await pause(page)
    await tap(page, '请输入店铺地址')
    await tap(page, '北京图书馆')
    await pause(page)
    await tapButton(page, '保存')
    await title(page, '发货门店管理')
    await pause(page)
    await tapButton(page, '返回')
    await tap(page, '选择地址')
    await tap(page, '北京百货大楼')
    await pause(page)
    await tapButton(page, '保存并发单')

    // Without a courier company of their own, merchants can use the service's, once they agree and pay.
    await page.getByRole('checkbox', { name: '达达秒送' }).tap()
    await page.getByRole('alertdialog').getByRole('checkbox').tap()
    await tapButton(page, '确认开通')
    await page.getByText('聚合配送余额不足').waitFor()
    await pause(page)
    // The first 去充值 leads to the wallet, and the second, on the wallet's own page, starts the
    // payment.
    await tapButton(page, '去充值')
    await title(page, '聚合送钱包')
    await pause(page)
    await tapButton(page, '去充值')
    await agree(page, '确认支付')
    await page.frameLocator('iframe').getByText('已向“聚合送钱包”充值').waitFor()
    await tapButton(page, '关闭')
    await page.getByText('¥100.00').waitFor()
    await pause(page)
    await tapButton(page, '返回')
    await pause(page)
    // The courier is not ticked again after the trip to the wallet, so the choice made before it
    // has to be kept.
    await tapButton(page, '立即配送')
    await page.getByText('配送下单成功').waitFor()
    const merchant = newcomer(service)
    expect(merchant.orders).toMatchObject([{ is_hand: 1, deliveries: [{ logistic_tag: 'dada' }] }])

    // The binding is done in the service's world, without the pages of the platform, and comes
    // before the customer's message.
    bindShop(service.world, merchant, { tag: 'velmora', name: '小满茶铺', source_id: '9101' })
    // The `user_id` is kept to find this very chat again once the answer is sent.
    const { user_id } = customerWrites(merchant, { content: '在吗' })
    await tapButton(page, '1 消息')
    await tap(page, '在吗')
    await pause(page)
    await fill(page, '输入消息', '您好')
    await tapButton(page, '发送')
    await page.getByRole('article').getByText('您好').waitFor()
    // The message shows before the service has it.
    await expect
      .poll(() => chatsOf(merchant).find(({ about }) => about.user_id === user_id))
      .toMatchObject({ is_reply: 1 })
  },
)

flow('the form of a first goods leads to its category and to its online shop', async ({ open, service }) => {
  const merchant = service.world.addMerchant({ name: '小满茶铺', mobile: '13912340000' })
  const page = await open({ as: { username: '13912340000', password: 'demo123' }, path: '/goods/form' })
  await fill(page, '建议综合平台的规范输入商品名称', '桂花乌龙')
  await tap(page, '选择分类')
  await tapButton(page, '去添加')
  await pause(page)
  await tapButton(page, '新建一级分类')
  await fill(page, '请输入分类名称', '茶饮')
  await tapButton(page, '保存')
  // The tap waits for the new category to be listed, so the step back cannot come before it was
  // saved.
  await tap(page, '茶饮')
  await page.goBack()
  await pause(page)
  await tap(page, '选择分类')
  await page.getByRole('checkbox', { name: '茶饮' }).tap()
  await tapButton(page, '确定')

  await tap(page, '请选择销售渠道')
  await tapButton(page, '去绑定')
  await title(page, '线上店铺管理')
  // The shop is bound after the form was opened and left. The picker can therefore offer 微店 only
  // if it does not rely on what was loaded before.
  bindShop(service.world, merchant, { tag: 'weidian', name: '小满茶铺', source_id: '9101' })
  await page.goBack()
  await pause(page)
  await tap(page, '请选择销售渠道')
  await page.getByRole('checkbox', { name: '微店' }).tap()
  await tapButton(page, '确定')
  await page.getByRole('button', { name: '微店类目' }).waitFor()
  // The name was typed before both detours, to the categories and to the online shops, and has to
  // outlast them.
  expect(await page.getByLabel('名称', { exact: true }).inputValue()).toBe('桂花乌龙')
})

flow(
  'the form of a first stock item leads to its category, and keeps what was typed',
  async ({ open, service }) => {
    const merchant = service.world.addMerchant({ name: '小满茶铺', mobile: '13912340000' })
    // Emptied before the page opens, so that the picker has nothing to offer and shows the way to
    // the categories.
    merchant.part(seedStock).categories = []
    const page = await open({
      as: { username: '13912340000', password: 'demo123' },
      path: '/stock/substance/form',
    })
    // A locator is resolved at each use, so the same constant serves again after the form was left
    // and reopened.
    const name = page.getByLabel('物品名称')
    await name.fill('乌龙茶')
    await tap(page, '请选择物品类别')
    await page.getByText('暂无分类').waitFor()
    await tapButton(page, '去添加')
    await title(page, '物品类别')
    await pause(page)
    await tapButton(page, '新建一级分类')
    await fill(page, '请输入分类名称', '茶叶')
    await tapButton(page, '确认')
    await tap(page, '茶叶')
    await page.goBack()
    await pause(page)
    await tap(page, '请选择物品类别')
    await tapButton(page, '茶叶')
    await tapButton(page, '确定')
    await page.getByRole('button', { name: '物品类别 * 茶叶' }).waitFor()
    expect(await name.inputValue()).toBe('乌龙茶')
  },
)

flow('to a newcomer every entry of the client opens', async ({ open, service }) => {
  service.world.addMerchant({ name: '小满茶铺', mobile: '13912340000' })
  const page = await open({ as: { username: '13912340000', password: 'demo123' } })
  const reminder = page.getByText('门店信息还未完善，请继续添加门店')
  // The reminder has to be seen once at the start; without that, its absence on the other pages
  // would prove nothing.
  await reminder.waitFor()
  const refused: string[] = []
  page.on('response', async (response) => {
    // Other addresses give `false` and a body that is not JSON gives `undefined`, so both are
    // passed over. A reply counts as refused when its `errno` is not 1, and is noted with its
    // address and message.
    const reply = response.url().includes('/demo/main/') && (await response.json().catch(() => undefined))
    if (reply && reply.errno !== 1) refused.push(`${response.url()} ${reply.message}`)
  })
  const router = await routerOf(page)
  for (const path of entries) {
    // The path goes through the client's own router instead of a page load, so the app keeps
    // running with its state and the listener hears all entries in one session.
    await router.evaluate(({ push }, path) => push(path), path)
    await page.waitForTimeout(300)
    // The reminder shows on the order list alone.
    expect(await reminder.count()).toBe(0)
  }
  // Comparing with an empty list, rather than checking a length, makes a failure print the
  // addresses that were refused.
  expect(refused).toEqual([])
})
