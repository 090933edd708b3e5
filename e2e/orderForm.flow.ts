/*
 * Drives the order form as a user would and checks what becomes of a half-filled order when its
 * user leaves, saves, or opens something over it. All flows but the last, which registers a new
 * merchant, start in openForm. Each taps and types in the page, then compares either the page or
 * the demo service's world, whose orders are live objects that the flows read and alter directly.
 * Faults pushed to that world delay, refuse or fail a request, and have to be pushed before the
 * step that sends it.
 */
import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { fill, pause, tapButton, tapText } from './finger'
import { flow, goTo, lookAtOrder, superAdmin, type Service } from './harness'

/**
 * Without `exact`, a label would also match a longer name that contains it, and Playwright rejects
 * an action on more than one element.
 */
const field = (page: Page, label: string) => page.getByRole('textbox', { name: label, exact: true })
/**
 * This is a check as well as a wait: it rejects if no alert with this text becomes visible in
 * time.
 */
const says = (page: Page, text: string) => page.getByRole('alert').getByText(text).waitFor()

/**
 * Waits for the list before it goes on, so the form is opened from there; flows that step back
 * look for 待配送 again. The query is put straight behind the path: empty for a new order,
 * `?orderId=…` for an existing one.
 */
async function openForm(open: (options: object) => Promise<Page>, query = '') {
  const page = await open({ as: superAdmin })
  await page.getByText('待配送').first().waitFor()
  await goTo(page, `/order/form${query}`)
  return page
}

/**
 * Gives the merchant's own array, not a copy, so a call after a save sees the new order.
 */
const ordersOf = ({ world }: Service) => world.merchants[0]!.orders
/**
 * Finds the first confirmed order with `delivery_type` 1 whose id doesn't begin with "e". The
 * result is the live order, so a change to it, such as the long goods list below, has to be made
 * before the form loads it. The `!` hides a failed search: without a match the flow breaks at its
 * first use of the order.
 */
const waiting = (service: Service) =>
  ordersOf(service).find(
    ({ status, is_picker, delivery_type, id }) =>
      status === 'confirm' && !is_picker && delivery_type === 1 && id[0] !== 'e',
  )!

flow('an order from a pasted text goes to the door', async ({ open, service }) => {
  // Keeps the order objects themselves, which a Set compares by identity. The new order can then
  // be found by its absence here, wherever in the array it was put.
  const known = new Set(ordersOf(service))
  const page = await openForm(open)
  await tapText(page, '智能粘贴')
  const text = '周小满 13800138000_12 杭州市西湖区文三路304号文华苑3幢502室'
  await page.locator('.address-recognition textarea').fill(text)
  await pause(page)
  await tapButton(page, '智能识别')
  await page.getByRole('dialog').getByRole('button', { name: '文华苑' }).tap()
  await page.getByRole('button', { name: '地址 文华苑' }).waitFor()
  // Listens before the tap, because the request could already be gone by the time a later wait
  // began. The promise is awaited further down.
  const saved = page.waitForRequest(/\/order\/edit\//)
  await tapButton(page, '保存并发单')
  // The first online shop is on show, and untouched.
  expect((await saved).postData()).toMatch(/&channel_id=[1-9]/)
  await page.getByText('已选择').waitFor()
  await pause(page)
  await tapButton(page, '立即配送')
  await says(page, '配送下单成功')
  const order = ordersOf(service).find((each) => !known.has(each))
  // The phone keeps its extension `_12`, and `[{}]` asks for exactly one delivery, whatever its
  // fields are: toMatchObject compares the length of arrays.
  expect(order).toMatchObject({
    real_name: '周小满',
    phone: '13800138000_12',
    map_address: '文华苑',
    deliveries: [{}],
  })
})

flow(
  'a new order waits for who is called away, and never takes the place of another',
  async ({ open, service }) => {
    const old = waiting(service)
    // Copied out as plain values, since `old` and the array are live and would change along with a
    // save that hit the wrong order.
    const before = { count: ordersOf(service).length, name: old.real_name }
    const page = await openForm(open)
    await page.getByRole('button', { name: '自动派单' }).tap()
    await page.getByRole('dialog').getByText('滨江店').tap()
    // With `first()` this ends when no dialog is left, and several at once don't raise an error.
    await page.getByRole('dialog').first().waitFor({ state: 'detached' })
    await field(page, '收货人').fill('周小满')
    await goTo(page, '/order/query')

    // If another order fails to load, the half-filled new one is not lost.
    service.world.faults.push({ path: '/order/getEditDetail/', status: 500, times: 1 })
    // The fault is used up by one load, so the same order opens normally further down.
    await goTo(page, `/order/form?orderId=${old.id}`)
    const retry = page.getByRole('button', { name: '重新加载' })
    await retry.waitFor()
    // `count()` doesn't wait, so the retry button has to be there first; otherwise 0 could just
    // mean that the page is not drawn yet.
    expect(await page.getByRole('button', { name: '保存订单' }).count()).toBe(0)
    // The former page, which has a back button too, has to slide out first.
    await expect.poll(() => page.getByRole('button', { name: '返回' }).count()).toBe(1)
    await tapButton(page, '返回')
    await goTo(page, '/order/form')
    // Polled, because the field may exist for a moment before the waiting draft is filled in.
    await expect.poll(() => field(page, '收货人').inputValue()).toBe('周小满')
    await page.getByText('滨江店').waitFor()

    // Opening an existing order shows that order's own name, yet must leave the new order's draft
    // alone, which the next visit to the plain path shows.
    await goTo(page, `/order/form?orderId=${old.id}`)
    await expect.poll(() => field(page, '收货人').inputValue()).toBe(before.name)
    await goTo(page, '/order/query')
    await goTo(page, '/order/form')
    await expect.poll(() => field(page, '收货人').inputValue()).toBe('周小满')
    await page.getByText('滨江店').waitFor()
    await tapText(page, '顾客自提')
    // The name field is called 收货人 for a delivery and 提货人 for a pick-up. `or` takes whichever
    // label is there while the form switches.
    await field(page, '收货人').or(field(page, '提货人')).fill('许一诺')
    await fill(page, '填写提货人手机号', '13800138000')
    await tapButton(page, '保存订单')
    await says(page, '订单保存成功')
    // One order more and an unchanged name on the old one together show that the draft was added
    // and did not overwrite the order opened in between.
    expect(ordersOf(service)).toHaveLength(before.count + 1)
    expect(old.real_name).toBe(before.name)
  },
)

flow('the way back gives the new order up, but not from what lies over it', async ({ open }) => {
  const page = await openForm(open)
  await field(page, '收货人').fill('周小满')
  await page.getByRole('button', { name: '订单备注' }).tap()
  await page.getByRole('dialog').waitFor()
  // The first step back closes the remark dialog alone; the form below keeps its name.
  await page.goBack()
  await page.getByRole('dialog').first().waitFor({ state: 'detached' })
  expect(await field(page, '收货人').inputValue()).toBe('周小满')

  // Both ways out, the browser's history and the page's own button, have to drop the draft. They
  // are functions so that each runs in its own round, after the name has been filled in again.
  for (const leave of [() => page.goBack(), () => tapButton(page, '返回')]) {
    await field(page, '收货人').fill('周小满')
    await leave()
    await page.getByText('待配送').first().waitFor()
    await goTo(page, '/order/form')
    await expect.poll(() => field(page, '收货人').inputValue()).toBe('')
  }
})

flow('a new order stays in its form until it is known to be saved', async ({ open, service }) => {
  const { faults } = service.world
  const page = await openForm(open)
  // A locator is looked up anew at each use. This label belongs to the delivery form, so the check
  // at the end also shows that the saved pick-up order has made way for a fresh form.
  const name = field(page, '收货人')
  /** Saves the order and steps back without waiting for the reply. */
  async function saveAndLeave() {
    await pause(page)
    await tapButton(page, '保存订单')
    // While a save is under way, the first step back brings only the warning; it takes the second
    // to reach the list.
    await page.goBack()
    await says(page, '正在提交，再按一次返回')
    await page.goBack()
    await page.getByText('待配送').first().waitFor()
  }
  await tapText(page, '顾客自提')
  await field(page, '提货人').fill('周小满')
  await fill(page, '填写提货人手机号', '13800138000')

  // The user goes on while the line is slow, but then the line breaks.
  await page.route('**/order/edit/**', (route) => setTimeout(() => route.abort(), 2500), { times: 1 })
  // The route holds the request for 2500 ms before it breaks it, which leaves time for both steps
  // back. The failure then has to be acknowledged from the list. With `times: 1`, the later save
  // gets through.
  await saveAndLeave()
  await tapButton(page, '我知道了')
  await goTo(page, '/order/form')
  const question = page.getByText('是否继续填写“周小满”的订单？')
  await question.waitFor()
  // The question gives way to another order and must be back after one step back, still
  // unanswered.
  await lookAtOrder(page, service)
  await question.waitFor({ state: 'detached' })
  await page.goBack()
  await question.waitFor()
  await tapButton(page, '继续填写')
  await expect.poll(() => field(page, '提货人').inputValue()).toBe('周小满')

  const { length } = ordersOf(service)
  // The reply takes 3000 ms, so that it can arrive when the form is already open again. The form
  // then has to report the save and empty itself, not offer the saved order for further filling.
  faults.push({ path: '/order/edit/', delay: 3000, times: 1 })
  await saveAndLeave()
  await goTo(page, '/order/form')
  await says(page, '订单保存成功')
  await expect.poll(() => name.inputValue()).toBe('')
  expect(ordersOf(service)).toHaveLength(length + 1)
})

flow(
  'an order that is refused while its user leaves is not given to the next customer',
  async ({ open, service }) => {
    const page = await openForm(open)
    const refusal = { errno: 0, message: '该时段已约满' }
    // `exact` keeps the bare message from matching the longer one in the list, which names the
    // customer and ends in the same words.
    const refused = (text = refusal.message) =>
      page.getByRole('alert').getByText(text, { exact: true }).waitFor()
    // The growing delays move the refusal to three moments of the same walk: 1500 ms falls between
    // the two steps back, 3000 ms in the list, 6000 ms in the form opened next. Whatever the
    // moment, the form has to ask about the unsaved order.
    for (const [where, delay] of [
      ['between the steps back', 1500],
      ['in the list', 3000],
      ['in the next form', 6000],
    ] as const) {
      await tapText(page, '顾客自提')
      await field(page, '提货人').fill('周小满')
      await fill(page, '填写提货人手机号', '13800138000')
      await pause(page)
      service.world.faults.push({ path: '/order/edit/', delay, times: 1, ...refusal })
      await tapButton(page, '保存订单')
      await page.goBack()
      await says(page, '正在提交，再按一次返回')
      // Waiting here holds back the second step until the refusal has come, so the two can't
      // change places.
      if (where === 'between the steps back') await refused()
      await page.goBack()
      await page.getByText('待配送').first().waitFor()
      if (where === 'in the list') await refused('“周小满”的订单未保存，该时段已约满')
      await goTo(page, '/order/form')
      await page.getByText('是否继续填写“周小满”的订单？').waitFor()
      await page.getByText('该订单未保存，不在订单列表中').waitFor()
      await tapButton(page, '重新填写')
      // The label 收货人 shows that the form is back at delivery, which is why each round chooses
      // 顾客自提 anew.
      await expect.poll(() => field(page, '收货人').inputValue()).toBe('')
    }
  },
)

flow('a change waits behind the form of its shop', async ({ open, service }) => {
  const page = await openForm(open, `?orderId=${waiting(service).id}`)
  await field(page, '收货人').fill('周小满')
  await page.locator('.dispatch-shop').tap()
  await page.getByRole('button', { name: '修改门店', exact: true }).first().tap()
  await page.waitForURL(/shop\/form/)
  // The dialog that led to the shop form has to be gone before the step back, which is meant to
  // leave the page and not to close a dialog.
  await page.getByRole('dialog').first().waitFor({ state: 'detached' })
  await page.goBack()
  await expect.poll(() => field(page, '收货人').inputValue()).toBe('周小满')
})

flow(
  'a form that was given up begins anew, also after a page that it would wait behind',
  async ({ open }) => {
    const page = await openForm(open)
    // This text stands for the form as a whole: its presence and absence tell whether a form is in
    // the page.
    const shop = page.getByText('自动派单', { exact: true })
    await goTo(page, '/webview')
    await goTo(page, '/order/form')
    await shop.waitFor()
    // The former page, which has a back button too, may still be sliding out.
    await page.getByRole('banner').filter({ hasText: '创建订单' }).getByLabel('返回').tap()
    await page.waitForURL(/webview/)
    // Unless the old form is removed first, the next wait could be met by its remains and prove
    // nothing about a new one.
    await shop.waitFor({ state: 'detached' })
    await goTo(page, '/order/form')
    await shop.waitFor()
  },
)

flow('a big order shows all its goods', async ({ open, service }) => {
  const order = waiting(service)
  const [line] = order.goods
  // Repeats the first goods 300 times with ids 1 to 300, so that no two rows share an id.
  order.goods = Array.from({ length: 300 }, (_, at) => ({ ...line!, id: at + 1 }))
  const page = await openForm(open, `?orderId=${order.id}`)
  await expect.poll(() => page.locator('.goods-row').count()).toBe(300)
})

flow('a remark that is half written waits with its order', async ({ open, service }) => {
  const page = await openForm(open)
  await tapText(page, '订单备注')
  const remark = page.getByRole('dialog').getByRole('textbox')
  await remark.fill('少放糖')
  await lookAtOrder(page, service)
  await page.goBack()
  // The remark was not confirmed yet, so the text has to survive in the open dialog itself; it
  // reaches the form with 确认 below.
  await expect.poll(() => remark.inputValue()).toBe('少放糖')
  await pause(page)
  await page.getByRole('dialog').getByText('确认', { exact: true }).tap()
  await page.getByRole('dialog').first().waitFor({ state: 'detached' })
  await page.getByText('少放糖').waitFor()
})

flow('who begins with an order gets to a first shop, without an online one', async ({ open, service }) => {
  const page = await open()
  await tapButton(page, '注册商家')
  await fill(page, '您店铺的简称', '小满茶铺')
  await page.getByPlaceholder('用于登录的手机号').pressSequentially('13912340000')
  await fill(page, '短信验证码', '123456')
  await tapButton(page, '保存并下一步')
  await page.getByRole('heading', { name: '完善门店信息' }).waitFor()
  // Leaving the shop's details asks for confirmation. Skipping them gives a merchant without a
  // shop, which the rest of the flow needs.
  await page.goBack()
  await pause(page)
  await tapButton(page, '确认跳过')
  await page.getByText('待配送').first().waitFor()
  await goTo(page, '/order/form')
  await tapText(page, '顾客自提')
  await field(page, '提货人').fill('周小满')
  await fill(page, '填写提货人手机号', '0571-8888 1234')
  await pause(page)
  await tapText(page, '当前还未添加发货门店，请先添加')

  await tapButton(page, '添加门店')
  await fill(page, '请输入门店名称', '城东店')
  await fill(page, '请输入手机号码', '0571-88001234')
  await page.getByRole('button', { name: '店铺地址' }).tap()
  await fill(page, '搜索关键地址信息', '紫荆花苑')
  await page.locator('.suggestions').getByRole('button', { name: '紫荆花苑' }).first().tap()
  const current = page.locator('.near .current b')
  // The address nearest to the map's centre follows the chosen suggestion with a delay; a tap
  // before that would take another address.
  await expect.poll(() => current.textContent()).toBe('紫荆花苑')
  await pause(page)
  await current.tap()
  await page.locator('.my-address').waitFor({ state: 'detached' })
  await tapButton(page, '保存')
  await page.getByText('城东店').waitFor()

  await page.goBack()
  await expect.poll(() => field(page, '提货人').inputValue()).toBe('周小满')
  await pause(page)
  await tapButton(page, '保存订单')
  await says(page, '订单保存成功')
  const { orders, shops } = service.world.merchants.at(-1)!
  // The new merchant is the last in the list. `0571-8888 1234` is saved as `057188881234`, without
  // hyphen and space, and the order belongs to the shop that was added midway.
  expect(orders).toMatchObject([{ real_name: '周小满', phone: '057188881234', shop_id: shops[0]!.id }])
})
