/*
 * Plays whole dispatch scenarios against a demo service: a flow prepares the first merchant's
 * orders and settings, opens one or more pages, taps through them, and then waits for visible text
 * and inspects the order objects. Test and service share the same world, so a change to an order,
 * a price term or a setting takes effect behind an open page, which is how colleagues, riders and
 * price changes are played. Entries pushed to the world's faults delay or refuse requests to a
 * path, and their timing matters: one pushed too early would hit the page's loading instead of the
 * step meant. Many flows run for both forms of the dispatch, page and popup, and most count the
 * deliveries at the end, because a double tap, a lost answer or a stale view must not call a
 * second courier.
 */
import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { seedTerms } from '../demo/deliveryPrices'
import * as life from '../demo/orders'
import { createRandom } from '../demo/random'
import { newOrder } from '../demo/seed/orders'
import { seedPace } from '../demo/time'
import { filmFlow } from './film'
import { centre, drag, pause, tapAgain, tapButton as tap } from './finger'
import { chooseFilter, flow, goTo, loseAnswer, type Service, superAdmin } from './harness'

/**
 * With this value the dispatch opens as a dialog above the list; the flows that pass an empty
 * setting get a page of its own. The two forms label their sending button differently: 配送下单 in the
 * popup, which is also the text on the list's cards, and 立即配送 on the page.
 */
const POPUP = { delivery_display_mode: 1 }
/** Setting for the dispatch page: the cheapest courier company is ticked. */
const CHEAPEST = { hand_checked: 2 }

/** Leaves the merchant one order, which waits for a courier. */
function onlyOrder({ world }: Service, setting: object) {
  const merchant = world.merchants[0]!
  // Emptied in place, so the world keeps the same array. Flows that wait for 暂无订单 rely on this
  // order being the merchant's sole one.
  merchant.orders.length = 0
  Object.assign(merchant.setting, setting)
  // Fields that change what the dispatch shows or does are pinned here instead of being left to
  // newOrder. Shop and distance follow below, before the order is received and confirmed, so they
  // are in place when it reaches the list of status confirm.
  const own = { channel_tag: 'eleme', is_subscribe: 0, is_picker: 0, wants_photos: false }
  const order = newOrder(merchant, createRandom('dispatch'), own)
  Object.assign(order, { shop_id: 302, delivery_distance: 2400 })
  life.receiveOrder(merchant, order)
  life.confirmOrder(merchant, order)
  // The terms are the live ones: a flow that sets a fee or a delay on them after this call changes
  // what the service answers from then on.
  return { merchant, order, terms: merchant.part(seedTerms) }
}

/**
 * Matches part of a text, so 已选择 is also satisfied by "已选择 达达秒送". It waits for the first match in
 * the document to become visible; a match further down does not help while the first one is
 * hidden. Text left over from an earlier step satisfies it at once, which is why some flows first
 * wait for the old text to be detached.
 */
const says = (page: Page, text: string) => page.getByText(text).first().waitFor()
const provider = (page: Page, name: string) => page.getByRole('checkbox', { name, exact: true }).first()

/**
 * Returns right after the tap, before any provider or price has to be there. Callers therefore
 * wait for 已选择 or a similar text before they send or push a fault. The same tap opens the page or
 * the popup, depending on the merchant's setting.
 */
async function openDispatch(open: (options: object) => Promise<Page>) {
  const page = await open({ as: superAdmin, path: '/?status=confirm' })
  await tap(page, '配送下单')
  return page
}

flow('the cheapest of several providers takes the order and brings it', async ({ open, service }) => {
  const { merchant, order, terms } = onlyOrder(service, CHEAPEST)
  terms.gdps!.fee = 500
  const page = await openDispatch(open)
  await says(page, '已选择 高德配送')
  // The bar shows yuan while send_fee counts in hundredths: a bar reading 7.5 has to end as a
  // send_fee of 750. It is read before sending, since the bar goes away with the page.
  const price = Number(await page.locator('.dispatch-bar b').textContent())
  // Changes the pace of the demo's clock before the courier is called. Nothing in this flow moves
  // the order on afterwards; the last line merely polls until the service has brought it to done
  // by itself.
  merchant.part(seedPace).minute = 50
  await tap(page, '立即配送')
  await says(page, '配送下单成功')
  await page.getByText('暂无订单').waitFor()
  expect(order.deliveries).toMatchObject([{ logistic_tag: 'gdps', send_fee: price * 100 }])
  await expect.poll(() => order.status).toBe('done')
})

// One row per form of the dispatch: the word for the title, the merchant's setting, and the label
// of the button that sends.
for (const [view, setting, name] of [
  ['page', {}, '立即配送'],
  ['popup', POPUP, '配送下单'],
] as const) {
  flow(`providers that never name a price stop nothing else (${view})`, async ({ open, service }) => {
    const { order, terms } = onlyOrder(service, { ...CHEAPEST, ...setting })
    // With these delays no price but that of 达达秒送 arrives while the flow runs. The dispatch has to
    // tick it without waiting to compare, although the setting asks for the cheapest, and has to
    // do so again on the second opening, when the questions of the first are still unanswered.
    for (const [tag, each] of Object.entries(terms)) if (tag !== 'dada') each.delay = 600_000
    const page = await openDispatch(open)
    await says(page, '已选择 达达秒送')
    await tap(page, '关闭')
    // Without this wait the next check for the same text could be met by the dispatch that is just
    // closing.
    await page.getByText('已选择 达达秒送').waitFor({ state: 'detached' })
    await tap(page, '配送下单')
    await says(page, '已选择 达达秒送')
    await pause(page)
    // Limited to the bar, because in the popup form the card in the list behind carries a button
    // of the same name.
    await page.locator('.dispatch-bar').getByRole('button', { name }).tap()
    await says(page, '配送下单成功')
    expect(order.deliveries).toHaveLength(1)
  })
}

flow('a provider without couriers says so, and comes for a tip', async ({ open, service }) => {
  const { order } = onlyOrder(service, {})
  const page = await openDispatch(open)
  await provider(page, 'UU跑腿').tap()
  await says(page, '已选择 UU跑腿')
  await tap(page, '立即配送')
  await says(page, '附近骑手较少，加2元小费后可发单')
  await tap(page, '我知道了')
  expect(order.deliveries).toEqual([])
  // After the refusal the button reads 发起配送. Ticking another provider brings 立即配送 back, and the
  // flow then returns to UU跑腿 to send again, this time with a tip. The 2元 chosen there must arrive
  // as a tip of 200, and as the one delivery, since the refused attempt left none.
  await says(page, '发起配送')
  await provider(page, '达达秒送').tap()
  await says(page, '立即配送')
  await provider(page, 'UU跑腿').tap()
  await page.getByText('加小费').tap()
  await tap(page, '2元')
  await tap(page, '立即配送')
  await says(page, '配送下单成功')
  expect(order.deliveries).toMatchObject([{ logistic_tag: 'uupt', tip: 200 }])
})

// Each row fills the title's %s with its first entry and reaches the callback as the first
// argument, ahead of the fixtures.
flow.for([
  ['the usual courier company', {}],
  ['a cheaper one whose price comes late', CHEAPEST],
] as const)(
  '%s is ticked without moving the one that the user has found',
  async ([, setting], { open, service }) => {
    const { terms } = onlyOrder(service, setting)
    // At this fee 达达秒送 becomes the cheapest once its answer is in. In the second case the tick
    // therefore has to move to it from a provider ticked earlier.
    terms.dada!.fee = 200
    const page = await open({ as: superAdmin, path: '/?status=confirm' })
    let answerDada = () => {}
    // A gate for one answer. The promise runs its callback at once, so answerDada is the real
    // resolver before any request can come. The route holds requests whose body names dada, in a
    // form such as logisticTag=dada, and lets the others through. It has to be installed before
    // the dispatch is opened, or the first question would slip past.
    const isAwaited = new Promise<void>((resolve) => (answerDada = resolve))
    await page.route('**/delivery/**', async (route) => {
      if (/logisticTag\W+dada/.test(route.request().postData() ?? '')) await isAwaited
      await route.continue()
    })
    await tap(page, '配送下单')
    const found = provider(page, '京东配送')
    await found.getByText('元').waitFor()
    // Compares by identity, which works because the table holds the very same constant. In this
    // case a provider must already be ticked before the late price is let go; otherwise the flow
    // would not show a tick that moves.
    if (setting === CHEAPEST) await says(page, '已选择')
    await page.waitForTimeout(500)
    const place = () => centre(found)
    // Drags the strip to the left until the provider's centre is at 350 or less. From 700, with
    // the strip following the finger, two drags of 250 give 450 and then 200. The position is
    // measured again after each rest, so the loop does not depend on the exact distance covered.
    for (let at = await place(); at.x > 350; at = await place()) {
      await drag(page, { x: 330, y: at.y }, { x: -250 })
      await page.waitForTimeout(500)
    }
    const { x } = await place()
    answerDada()
    // Proves that the late price has arrived and changed the tick. Only then does an unchanged
    // position mean anything; the wait that follows gives a scroll caused by the tick time to
    // show.
    await expect.poll(() => provider(page, '达达秒送').getAttribute('aria-checked')).toBe('true')
    await page.waitForTimeout(500)
    expect((await place()).x).toBe(x)
  },
)

for (const [view, setting, name] of [
  ['page', {}, '立即配送'],
  ['popup', POPUP, '配送下单'],
] as const) {
  flow(`a double tap on a slow network calls one courier (${view})`, async ({ open, service }) => {
    const { order } = onlyOrder(service, setting)
    const page = await openDispatch(open)
    await says(page, '已选择 达达秒送')
    // Pushed without a number of times, so that a second submission would be delayed as well. The
    // delay keeps the first one under way while the remaining taps land.
    service.world.faults.push({ path: '/delivery/submit/', delay: 800 })
    // The last match, as the card behind the popup has a button with the same name earlier in the
    // document.
    const button = page.getByRole('button', { name, exact: true }).last()
    // A trial tap waits until the popup has stopped moving.
    await button.tap({ trial: true })
    const { x, y } = (await button.boundingBox())!
    // Raw taps at fixed coordinates, 20 pixels inside the corner of the button. Unlike a tap on a
    // locator, they do not wait for the button to be enabled or uncovered, so the second and third
    // strike whatever stands there by then, as a hurried finger would.
    for (let taps = 0; taps < 3; taps++) await page.touchscreen.tap(x + 20, y + 20)
    await says(page, '配送下单成功')
    await page.getByText('暂无订单').waitFor()
    expect(order.deliveries).toHaveLength(1)
  })
}

for (const [view, setting] of [
  ['page', {}],
  ['popup', POPUP],
] as const) {
  flow(`a double tap opens one dispatch, also before anything shows (${view})`, async ({ open, service }) => {
    onlyOrder(service, setting)
    // Delays the information the dispatch needs, so the second tap falls into the time when the
    // first has nothing to show yet.
    service.world.faults.push({ path: '/delivery/getSendInfo/', delay: 600 })
    const page = await open({ as: superAdmin, path: '/?status=confirm' })
    const button = page.getByRole('button', { name: '配送下单', exact: true })
    await button.tap({ trial: true })
    // Gives the code behind the cards' buttons, which loads after the list, time to arrive.
    await page.waitForTimeout(2500)
    await tapAgain(page, await centre(button), { gap: 0 })
    await says(page, '已选择 达达秒送')
    // A popup can be counted directly. For the page the history is the proof: one step back has to
    // reach the list, whereas a second dispatch page on top of the first would still be showing.
    // The trial tap then checks that the card's button can be reached again.
    if (view === 'popup') return expect(await page.getByRole('dialog').count()).toBe(1)
    await page.goBack()
    await page.waitForURL(/#\/\?status=confirm$/)
    await button.tap({ trial: true })
  })
}

flow(
  'who closes the dispatch page while couriers are being called hears of it first',
  async ({ open, service }) => {
    const { order } = onlyOrder(service, {})
    const page = await openDispatch(open)
    await says(page, '已选择 达达秒送')
    // Pushed once the prices are in, so that the single delay falls on the check made after the
    // tap on 立即配送 rather than on the loading. Closing during that time brings a warning, and the
    // dispatch still goes through.
    service.world.faults.push({ path: '/delivery/getSendInfo/', delay: 1500, times: 1 })
    await tap(page, '立即配送')
    await page.getByRole('status', { name: '加载中' }).waitFor()
    await tap(page, '关闭')
    await says(page, '正在提交，再按一次返回')
    await says(page, '配送下单成功')
    await page.getByText('暂无订单').waitFor()
    expect(order.deliveries).toHaveLength(1)
  },
)

flow('a double tap that closes a sheet of the dispatch page calls nobody', async ({ open, service }) => {
  const { order } = onlyOrder(service, {})
  const page = await openDispatch(open)
  await says(page, '已选择 达达秒送')
  const sheet = page.getByRole('dialog')
  // Two intervals between the taps, a quick and a slower one. The first tap closes the sheet, and
  // the second lands on the same spot, where the dispatch page may by then lie bare. The sheet
  // must have come to rest beforehand, or the measured centre would be wrong.
  for (const [opener, gap] of [
    ['备注', 100],
    ['重量', 300],
  ] as const) {
    await page.getByText(opener, { exact: true }).tap()
    const confirm = sheet.getByRole('button', { name: '确认' })
    await confirm.tap({ trial: true })
    await page.waitForTimeout(800)
    await tapAgain(page, await centre(confirm), { gap })
    await sheet.waitFor({ state: 'detached' })
  }
  await says(page, '立即配送')
  expect(order.deliveries).toEqual([])
})

flow('an answer gets lost: nobody is called twice without a question', async ({ open, service }) => {
  const { order } = onlyOrder(service, POPUP)
  const page = await openDispatch(open)
  await says(page, '已选择 达达秒送')
  // The request does reach the service and calls a courier; what fails is the reply. That is why
  // the order ends with one delivery even though both later attempts are cancelled.
  await loseAnswer(page, '/delivery/submit/')
  const popup = page.getByRole('dialog')
  await popup.getByRole('button', { name: '配送下单' }).tap()
  await tap(page, '我知道了')
  await popup.getByRole('button', { name: '发起配送' }).waitFor()
  await provider(page, 'UU跑腿').tap()
  const question = page.getByText('当前订单已发“达达秒送”，确认再次发单么？')
  // Runs twice because a cancelled question must not count as consent: the next tap on 发起配送 has to
  // ask again. Waiting for the question to be detached keeps the second round from finding the
  // first one's text.
  for (let taps = 0; taps < 2; taps++) {
    await popup.getByRole('button', { name: '发起配送' }).tap()
    await question.waitFor()
    await page.getByRole('button', { name: '取消', exact: true }).last().tap()
    await question.waitFor({ state: 'detached' })
  }
  expect(order.deliveries).toHaveLength(1)
})

for (const [look, setting] of [
  ['popup', POPUP],
  ['page', {}],
] as const) {
  flow(
    `a colleague calls a courier meanwhile: nobody else comes without a question (${look})`,
    async ({ open, service }) => {
      const { merchant, order } = onlyOrder(service, setting)
      // This phone gets no pushes.
      service.world.faults.push({ path: '/demo/push', status: 503 })
      const page = await openDispatch(open)
      await says(page, '已选择 达达秒送')
      // Acts in the world directly, like a colleague on another device. As the pushes fail, the
      // open dispatch still takes the order for one without a courier, and the question has to
      // come when it sends. The one delivery counted below is the colleague's.
      life.dispatchOrder(merchant, order, { tag: 'dada' })
      await page
        .getByRole('button', { name: look === 'popup' ? '配送下单' : '立即配送' })
        .last()
        .tap()
      await says(page, '当前订单已发“达达秒送”，确认再次发单么？')
      expect(order.deliveries).toHaveLength(1)
    },
  )
}

flow('an old card leads to no second courier without a question', async ({ open, service }) => {
  const { merchant, order } = onlyOrder(service, POPUP)
  service.world.faults.push({ path: '/demo/push', status: 503 })
  const page = await open({ as: superAdmin, path: '/?status=confirm' })
  // The card has to be drawn before the colleague calls the courier, so that it is out of date
  // when tapped. Here the popup itself is opened after that call, in contrast to the flow above.
  await page.getByRole('button', { name: '配送下单' }).waitFor()
  life.dispatchOrder(merchant, order, { tag: 'dada' })
  await tap(page, '配送下单')
  await says(page, '已选择')
  await page.getByRole('dialog').getByRole('button', { name: '配送下单' }).tap()
  await says(page, '当前订单已发“达达秒送”，确认再次发单么？')
  expect(order.deliveries).toHaveLength(1)
})

/** Opens the dispatch over a page that has another one behind it, so that the back key can close a popup. */
async function openAbovePage(open: (options: object) => Promise<Page>) {
  const page = await open({ as: superAdmin, path: '/pc' })
  await says(page, '电脑浏览器访问如下网址')
  await goTo(page, '/?status=confirm')
  await tap(page, '配送下单')
  return page
}

/** Sends the dispatch and leaves the popup before the service has replied. */
async function sendAndClose(page: Page) {
  // Expects the caller to have delayed a request of the sending; otherwise the loading sign could
  // be gone before the first step back. That step merely warns, and the second one leaves. The
  // returned locator is looked up anew on each use, so it also finds a popup opened later.
  const popup = page.getByRole('dialog')
  await popup.getByRole('button', { name: '配送下单' }).tap()
  await page.getByRole('status', { name: '加载中' }).waitFor()
  await page.goBack()
  await says(page, '正在提交，再按一次返回')
  await page.goBack()
  await popup.waitFor({ state: 'detached' })
  return popup
}

flow('nobody else is called while a closed popup still checks', async ({ open, service }) => {
  // The quick_delivery setting gives the card its 一键下单 button, a second way to call a courier
  // while the closed popup is still busy.
  const { order } = onlyOrder(service, { ...POPUP, quick_delivery: 1 })
  const page = await openAbovePage(open)
  await says(page, '已选择 达达秒送')
  service.world.faults.push({ path: '/delivery/getSendInfo/', delay: 2500, times: 1 })
  await sendAndClose(page)
  await tap(page, '一键下单')
  // This is the message of the popup's own dispatch; the quick button reports 一键下单成功 when it calls
  // somebody. The earlier attempt thus finishes after its popup is gone, and the tap on the list
  // adds no delivery.
  await says(page, '配送下单成功')
  expect(order.deliveries).toHaveLength(1)
})

flow('a popup that was closed while it sent is no way to a second courier', async ({ open, service }) => {
  const { order } = onlyOrder(service, POPUP)
  const page = await openAbovePage(open)
  await says(page, '已选择 达达秒送')
  // Here the submission itself is slow, not the check before it. The popup is opened a second time
  // while the first dispatch may still be on its way, and sending from it has to end in the
  // question.
  service.world.faults.push({ path: '/delivery/submit/', delay: 2500, times: 1 })
  const popup = await sendAndClose(page)
  await tap(page, '配送下单')
  await says(page, '已选择 达达秒送')
  await popup.getByRole('button', { name: '配送下单' }).tap()
  await says(page, '当前订单已发“达达秒送”，确认再次发单么？')
  expect(order.deliveries).toHaveLength(1)
})

flow(
  'an intermediary’s answer gets lost: it is not asked twice without a question',
  async ({ open, service }) => {
    const { order } = onlyOrder(service, {})
    // For this channel the dispatch goes to /agent/submit/ instead of /delivery/submit/, so the
    // lost answer has to be arranged for that path.
    order.channel_tag = 'daojia'
    const page = await openDispatch(open)
    await says(page, '共1个')
    await loseAnswer(page, '/agent/submit/')
    await tap(page, '立即配送')
    await tap(page, '我知道了')
    await tap(page, '发起配送')
    await says(page, '确认再次发单么？')
    expect(order.deliveries).toHaveLength(1)
  },
)

flow('a courier called off in the popup no longer stands in the list', async ({ open, service }) => {
  const { merchant, order } = onlyOrder(service, POPUP)
  life.dispatchOrder(merchant, order, { tag: 'dada', fee: 600 })
  const page = await open({ as: superAdmin, path: '/?status=delivery' })
  await tap(page, '再次配送')
  const popup = page.getByRole('dialog')
  await popup.getByRole('button', { name: '取消', exact: true }).tap()
  await tap(page, '确定')
  await says(page, '配送取消成功')
  // The entry has to leave the popup before it is closed. Calling off the sole courier puts the
  // order back among those that wait for one, and so the list of status delivery must be empty
  // afterwards.
  await popup.getByText('等待抢单').waitFor({ state: 'detached' })
  await popup.getByRole('button', { name: '关闭' }).tap()
  await page.getByText('暂无订单').waitFor()
})

flow(
  'who has accepted since the popup was opened is named before he is called off there',
  async ({ open, service }) => {
    const { merchant, order } = onlyOrder(service, POPUP)
    life.dispatchOrder(merchant, order, { tag: 'dada', fee: 600 })
    const page = await open({ as: superAdmin, path: '/?status=delivery' })
    await tap(page, '再次配送')
    const popup = page.getByRole('dialog')
    // Makes sure that the popup has loaded the state without a rider before one accepts. The first
    // 确定 then leads to a second question instead of a cancellation, so the order still stands at
    // pickup; the second 确定 takes it back to confirm.
    await popup.getByText('等待抢单').waitFor()
    life.acceptDelivery(merchant, order, { name: '赵师傅', phone: '13700001234' })
    await popup.getByRole('button', { name: '取消', exact: true }).tap()
    await tap(page, '确定')
    await says(page, '“达达秒送”已接单，确认取消当前配送吗？')
    expect(order.status).toBe('pickup')
    await pause(page)
    await tap(page, '确定')
    await says(page, '配送取消成功')
    expect(order.status).toBe('confirm')
  },
)

flow(
  'a tip whose answer gets lost may be paid: the popup shows whether it was',
  async ({ open, service }) => {
    const { merchant, order } = onlyOrder(service, POPUP)
    life.dispatchOrder(merchant, order, { tag: 'dada', fee: 600 })
    const page = await open({ as: superAdmin, path: '/?status=delivery' })
    await tap(page, '再次配送')
    const popup = page.getByRole('dialog')
    await popup.locator('main').getByRole('button', { name: '加小费' }).tap()
    await tap(page, '5')
    // The tip is booked while its answer is lost, so the page can say no more than that it may
    // have taken effect. The popup then has to show the real state, 5 yuan, which the delivery
    // holds as 500.
    await loseAnswer(page, '/delivery/tips/')
    await tap(page, '确认')
    await says(page, '操作可能已生效')
    await tap(page, '我知道了')
    await popup.getByRole('button', { name: '已加5元小费' }).waitFor()
    expect(order.deliveries).toMatchObject([{ tip: 500 }])
  },
)

flow('one of the merchant’s own riders is chosen in the popup', async ({ open, service }) => {
  const { order } = onlyOrder(service, POPUP)
  const page = await openDispatch(open)
  const list = page.getByRole('dialog').locator('main')
  // Attached before the tab is tapped, because the scrolling that the tap starts could otherwise
  // end unnoticed. The class it sets is what the flow waits for below.
  await list.evaluate((each) => each.addEventListener('scrollend', () => each.classList.add('still')))
  await page.getByRole('tab', { name: '手动处理' }).tap()
  // A tap on a list that still scrolls would only stop the scrolling.
  await page.locator('main.still').waitFor()
  await provider(page, '自有骑手').tap()
  await tap(page, '选择配送员')
  // Takes the second rider rather than the first, so that a dispatch which falls back to the top
  // of the list would be noticed when the names are compared at the end.
  const rider = page.getByRole('listbox', { name: '配送员' }).getByRole('option').nth(1)
  const name = (await rider.locator('.name').textContent())!
  await rider.tap()
  // Refuses one submission; the second tap gets through to the service. The delivery then has to
  // carry the chosen rider without his being picked again.
  service.world.faults.push({ path: '/delivery/submit/', errno: 5, message: '骑手暂时无法接单', times: 1 })
  await page.getByRole('button', { name: '配送下单' }).last().tap()
  await says(page, '骑手暂时无法接单')
  // The popup is still open, and the rider still chosen.
  await page.getByRole('button', { name: '配送下单' }).last().tap()
  await says(page, '配送下单成功')
  expect(order.deliveries).toHaveLength(1)
  const [delivery] = order.deliveries
  expect(delivery!.logistic_tag).toBe('rider')
  expect(name).toContain(delivery!.delivery_name)
})

flow(
  'while a rider is chosen, a colleague may call somebody: the popup asks first',
  async ({ open, service }) => {
    const { merchant, order } = onlyOrder(service, POPUP)
    const page = await openDispatch(open)
    await page.getByRole('tab', { name: '手动处理' }).tap()
    await pause(page)
    await provider(page, '自有骑手').tap()
    await tap(page, '选择配送员')
    await page.getByRole('listbox', { name: '配送员' }).getByRole('option').first().waitFor()
    life.dispatchOrder(merchant, order, { tag: 'dada', fee: 600 })
    await pause(page)
    await page.getByRole('button', { name: '配送下单' }).last().tap()
    await says(page, '当前订单已发“达达秒送”，确认再次发单么？')
    expect(order.deliveries).toHaveLength(1)
  },
)

flow('two phones on one order: who brings it himself is asked first', async ({ open, service }) => {
  const { order } = onlyOrder(service, { quick_delivery: 1 })
  const page = await open({ as: superAdmin, path: `/order/detail?orderId=${order.id}` })
  // Both pages look at the same order. The second one calls a courier while the first is about to
  // record that somebody brings it himself, so the first has to ask. After the consent the order
  // holds both deliveries, in the order in which they were made.
  const other = await open({ as: superAdmin, path: '/?status=confirm' })
  await tap(page, '更多')
  await page.getByRole('option', { name: '删除订单' }).tap()
  await tap(page, '前往自配送')
  const details = page.getByRole('dialog').filter({ hasText: '填写骑手信息' })
  await tap(other, '一键下单')
  await says(other, '一键下单成功')
  await details.getByRole('button', { name: '确认' }).tap()
  await says(page, '确认再次发单么？')
  await pause(page)
  // The question lies on top, and the sheet with the details is still open behind it.
  await page.getByRole('alertdialog').getByRole('button', { name: '取消' }).tap()
  await page.getByRole('alertdialog').waitFor({ state: 'detached' })
  await details.getByRole('button', { name: '确认' }).tap()
  await page.getByRole('alertdialog').getByRole('button', { name: '确定' }).tap()
  await says(page, '发单成功')
  expect(order.deliveries.map((each) => each.logistic_tag)).toEqual(['dada', 'oneself'])
})

flow('several providers are called together; the popup names them all', async ({ open, service }) => {
  const { order } = onlyOrder(service, { ...POPUP, hand_mode: 2, hand_checked: 2 })
  const page = await openDispatch(open)
  await says(page, '共2个')
  await provider(page, '顺丰同城').tap()
  await says(page, '共3个')
  // Read before sending, as the bar vanishes with the popup. Two providers are ticked by the
  // setting and one by hand, which makes three deliveries, and the name of each must occur in this
  // text.
  const names = (await page.locator('.dispatch-bar .names').textContent())!
  await page.getByRole('dialog').getByRole('button', { name: '配送下单' }).tap()
  await says(page, '配送下单成功')
  expect(order.deliveries).toHaveLength(3)
  for (const { logistic_name } of order.deliveries) expect(names).toContain(logistic_name)
})

flow('a changed price is refused; opened anew, the popup knows it', async ({ open, service }) => {
  const { order, terms } = onlyOrder(service, POPUP)
  const page = await openDispatch(open)
  await says(page, '已选择 达达秒送')
  // Raises the fee behind a popup that still shows the old price. The service has to refuse
  // instead of charging more, and no delivery may result; the reopened popup loads the new price
  // and can send.
  terms.dada!.fee += 200
  const dialog = page.getByRole('dialog')
  await dialog.getByRole('button', { name: '配送下单' }).tap()
  await says(page, '配送费已变化')
  await tap(page, '我知道了')
  await dialog.getByRole('button', { name: '关闭' }).tap()
  await dialog.waitFor({ state: 'detached' })
  expect(order.deliveries).toEqual([])
  await tap(page, '配送下单')
  await says(page, '已选择 达达秒送')
  await dialog.getByRole('button', { name: '配送下单' }).tap()
  await says(page, '配送下单成功')
})

flow(
  'a notice that was closed stays away; its button leads from the page to the popup',
  async ({ open, service }) => {
    const { merchant, order } = onlyOrder(service, {})
    const page = await openDispatch(open)
    await tap(page, '关闭提示')
    await tap(page, '关闭')
    await tap(page, '配送下单')
    await says(page, '已选择')
    // A count does not wait, so the flow first lets 已选择 appear; on a page still loading, a count
    // of zero would prove nothing.
    expect(await page.getByText('去切换').count()).toBe(0)

    order.is_picker = 1
    const other = await open({ as: superAdmin, path: `/order/delivery?orderId=${order.id}&resend=1` })
    await tap(other, '去切换')
    const popup = other.getByRole('dialog')
    await popup.getByText('已选择').waitFor()
    expect(merchant.setting.delivery_display_mode).toBe(1)
    // The popup scrolls to the end of its list: "顾客自提" stands there, as the customer collects this order.
    await expect.poll(() => popup.locator('main').evaluate((list) => list.scrollTop)).toBeGreaterThan(0)
    // The popup sends a second dispatch of the order, as the page would have done.
    const sent = other.waitForRequest('**/delivery/submit/')
    await popup.getByRole('button', { name: '配送下单' }).tap()
    expect((await sent).postData()).toContain('resendConfirm=1')
  },
)

flow('the back key ends a question before a dispatch, which can be sent again', async ({ open, service }) => {
  const { order } = onlyOrder(service, {})
  const page = await openDispatch(open)
  await provider(page, '自配送').tap()
  await tap(page, '立即配送')
  await says(page, '自己配送提示')
  await page.goBack()
  await page.getByText('自己配送提示').waitFor({ state: 'detached' })
  // Going back from the question counts as a refusal, so nobody may have been called. It must not
  // leave the button blocked either, as the next tap has to raise the question again.
  expect(order.deliveries).toEqual([])
  await tap(page, '立即配送')
  await tap(page, '知道了')
  await says(page, '配送下单成功')
})

flow('the back key closes the popup, and the list stays', async ({ open, service }) => {
  onlyOrder(service, POPUP)
  const page = await openAbovePage(open)
  await says(page, '已选择')
  await page.goBack()
  await page.getByRole('dialog').first().waitFor({ state: 'detached' })
  await page.getByRole('button', { name: '配送下单' }).waitFor()
})

/**
 * One generator serves all calls of confirmed, so what an order gets by chance depends on the
 * calls before it, whereas onlyOrder creates a generator each time. A flow that relies on a field
 * should pass it in.
 */
const random = createRandom('records')
const merchantOf = ({ world }: Service) => world.merchants[0]!

/** Replaces the merchant's orders with `count` new ones, which are confirmed and wait for a courier. */
function confirmed(service: Service, count: number, own: Partial<life.DemoOrder> = {}) {
  const merchant = merchantOf(service)
  merchant.orders.length = 0
  return Array.from({ length: count }, () => {
    // The caller's fields are spread last and win over the defaults given here.
    const order = newOrder(merchant, random, {
      is_subscribe: 0,
      is_picker: 0,
      delivery_distance: 2000,
      ...own,
    })
    life.receiveOrder(merchant, order)
    life.confirmOrder(merchant, order)
    return order
  })
}

/**
 * Unlike provider, this takes no first match: Playwright throws when a tap finds two buttons of
 * the same name. Use it where the name is unique on the page.
 */
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
const sheet = (page: Page, title: string) => page.getByRole('dialog').filter({ hasText: title })

async function openRecords(page: Page) {
  await page.locator('.card-note').first().waitFor()
  // For a moment after the list has appeared, taps that open something are ignored.
  await page.waitForTimeout(600)
  await page.locator('.card-note').first().tap()
  await page.locator('.record-card').first().waitFor()
}

flow('riders who come late for a closed dispatch open above no other one', async ({ open, service }) => {
  confirmed(service, 2, { shop_id: 302, channel_tag: 'velmora' })
  Object.assign(merchantOf(service).setting, POPUP)
  const page = await open({ as: superAdmin, path: '/?status=confirm' })
  const dispatch = (card: number) =>
    page.getByRole('article').nth(card).getByRole('button', { name: '配送下单' })
  await dispatch(1).waitFor()
  await pause(page)
  await dispatch(0).tap()
  await says(page, '已选择')
  await page.getByRole('tab', { name: '手动处理' }).tap()
  await pause(page)
  await provider(page, '自有骑手').tap()
  service.world.faults.push({ path: '/rider/dispatch/', delay: 4000, times: 1 })
  // Registered before the tap that asks for the riders. The answer is held back until the first
  // popup is closed and the second card's is open.
  const riders = page.waitForResponse('**/rider/dispatch/')
  await tap(page, '选择配送员')
  await tap(page, '关闭')
  await page.getByRole('dialog').first().waitFor({ state: 'detached' })
  await pause(page)
  await dispatch(1).tap()
  await says(page, '已选择')
  await riders
  // Gives the code that receives the late riders time to act. One dialog, that of the second card,
  // must remain; a list of riders opened by the late answer would make it two.
  await pause(page)
  expect(await page.getByRole('dialog').count()).toBe(1)
})

flow('a courier is called off with a reason, and another one takes the order', async ({ open, service }) => {
  const [order] = confirmed(service, 1, { channel_tag: 'eleme' })
  const first = life.dispatchOrder(merchantOf(service), order!, { tag: 'dada', fee: 780 })
  const second = life.dispatchOrder(merchantOf(service), order!, { tag: 'shunfeng', fee: 920 })
  const page = await open({ as: superAdmin, path: '/?status=delivery' })
  await openRecords(page)
  const records = page.locator('.record-card')
  await records.first().getByRole('button', { name: '取消配送' }).tap()
  await page.getByRole('option', { name: '骑手距离太远' }).tap()
  await page.getByText('取消成功').waitFor()
  // With two couriers called, cancelling one leaves the other waiting. The order returns to
  // confirm after the second is called off too, which is checked further down.
  expect([first.status, second.status]).toEqual([life.CANCELLED, life.WAITING])

  await openRecords(page)
  expect(await records.first().textContent()).toContain('配送已取消')
  await records.last().getByRole('button', { name: '取消配送' }).tap()
  await button(page, '确定').tap()
  await page.getByText('操作成功').waitFor()
  expect(order!.status).toBe('confirm')

  await page.getByRole('tab', { name: '待配送' }).tap()
  await button(page, '一键下单').tap()
  await page.getByText('一键下单成功').waitFor()
  // Cancelled deliveries stay with the order as records and the new one is added at the end, so
  // the list grows to three.
  expect(order!.deliveries.map(({ status }) => status)).toEqual([60, 60, life.WAITING])
})

flow('open records follow the order', async ({ open, service }) => {
  const [order] = confirmed(service, 1)
  life.dispatchOrder(merchantOf(service), order!, { tag: 'uupt', fee: 890 })
  const page = await open({ as: superAdmin, path: '/?status=delivery' })
  await openRecords(page)
  await says(page, '等待骑手接单')
  // The page is neither touched nor reloaded after this; the rider's name has to reach the open
  // records by itself.
  life.acceptDelivery(merchantOf(service), order!, { name: '陈师傅', phone: '13800000000' })
  await says(page, '陈师傅')
})

flow('a tip is added, and the next look shows it', async ({ open, service }) => {
  const [order] = confirmed(service, 1)
  life.dispatchOrder(merchantOf(service), order!, { tag: 'uupt', fee: 890 })
  const page = await open({ as: superAdmin, path: '/?status=delivery' })
  await openRecords(page)
  await page.locator('.record-card').getByRole('button', { name: '加小费' }).tap()
  const tips = sheet(page, '小费多次添加以累计金额为准')
  await tips.getByRole('button', { name: '5', exact: true }).tap()
  await page.waitForTimeout(1500)
  await tips.getByRole('button', { name: '确认' }).tap()
  await page.getByText('小费添加成功').waitFor()
  expect(order!.deliveries[0]!.tip).toBe(500)
  await openRecords(page)
  await page.getByText('小费:￥5', { exact: true }).waitFor()
})

flow('who types 1.5 as a tip or a weight pays for 1', async ({ open, service }) => {
  const { merchant, order } = onlyOrder(service, CHEAPEST)
  const page = await openDispatch(open)
  await page.getByText('小费').first().tap()
  await page.getByPlaceholder('其它金额').tap()
  // Typed key by key, so that the field handles the point as it does for a user; fill would set
  // the whole value at once. The fraction is dropped: 1.5 gives a tip of 100, not 150, and further
  // down 1.5 kilos are priced as 1, which brings the delivery's weight to 2.
  await page.keyboard.type('1.5')
  await tap(page, '确认')
  await tap(page, '立即配送')
  await says(page, '配送下单成功')
  expect(order.deliveries).toMatchObject([{ tip: 100 }])

  life.acceptDelivery(merchant, order, { name: '陈师傅', phone: '13800000000' })
  await page.getByRole('tab', { name: '待取货' }).tap()
  await openRecords(page)
  await tap(page, '续重加价')
  await page.getByLabel('其它重量').tap()
  await page.keyboard.type('1.5')
  await says(page, '续重1千克/2元')
  await tap(page, '立即加价')
  await says(page, '续重加价成功')
  expect(order.deliveries[0]!.wishes.weight).toBe(2)
})

/** Ticks the orders and opens the sheet that sends them together. */
async function openBatch(page: Page, orders: life.DemoOrder[]) {
  await page.getByRole('article').first().waitFor()
  await chooseFilter(page, '批量模式')
  for (const { sn } of orders) await page.getByRole('checkbox', { name: `选择 ${sn} 号订单` }).tap()
  await button(page, '批量发单').tap()
}

flow(
  'three orders go out at once, each one time; the one that is refused stays',
  async ({ open, service }) => {
    const orders = confirmed(service, 3, { channel_tag: 'velmora', shop_id: 301 })
    // The third order moves to another shop. The sheet offers its choice per shop, so three orders
    // give two rows of 顺丰同城, and both have to be ticked.
    orders[2]!.shop_id = 302
    const page = await open({ as: superAdmin, path: '/?status=confirm' })
    await openBatch(page, orders)
    const rows = page.getByRole('radio', { name: /顺丰同城.*元/ })
    await expect.poll(() => rows.count()).toBe(2)
    for (const row of await rows.all()) await row.tap()

    // Meanwhile the second order's distance has grown, and its price with it.
    orders[1]!.delivery_distance = 9000
    // Holds up the submissions so that the second and third raw tap arrive while the first is
    // still sending. Expected are one delivery each for the first and third order and none for the
    // second, whose price no longer fits; it alone stays in the list.
    service.world.faults.push({ path: '/delivery/submit/', delay: 700 })
    const send = sheet(page, '已选择3单').getByRole('button', { name: '配送下单' })
    const { x, y } = (await send.boundingBox())!
    for (const _tap of [1, 2, 3]) await page.touchscreen.tap(x + 40, y + 20)

    await page.getByText('价格已变化').waitFor()
    await button(page, '我知道了').tap()
    await expect.poll(() => page.getByRole('article').count()).toBe(1)
    expect(orders.map(({ deliveries }) => deliveries.length)).toEqual([1, 0, 1])
    expect(orders.map(({ status }) => status)).toEqual(['delivery', 'confirm', 'delivery'])
  },
)

flow('photos of the goods go to the customer once they are all uploaded', async ({ open, service }) => {
  const [order] = confirmed(service, 1, { wants_photos: true, channel_tag: 'eleme' })
  order!.meal_countdown_time = 0
  const page = await open({ as: superAdmin, path: '/?status=media' })
  await button(page, '实拍返图').waitFor()
  await page.waitForTimeout(600)
  await button(page, '实拍返图').tap()
  await button(page, '添加图片').tap()
  // Waits for the file chooser before the tap that opens it, as the event would otherwise be
  // missed. A screenshot of the page serves as a valid PNG for both pictures.
  const chooser = page.waitForEvent('filechooser')
  await page.getByText('从手机相册选择').tap()
  const buffer = await page.screenshot()
  await (await chooser).setFiles([1, 2].map((n) => ({ name: `${n}.png`, mimeType: 'image/png', buffer })))
  await page.getByText('上传图片 2/6').waitFor()

  // The faulty answer carries the errno 0 instead of an error number, and the page still has to
  // report a failed upload. Until all pictures are up, neither the update count nor the meal
  // status may change.
  service.world.faults.push({ path: '/upload/image/', errno: 0, times: 1 })
  await button(page, '返图并上报拣货').tap()
  await page.getByText('上传图片异常,请刷新重试').waitFor()
  expect([order!.media_update_times, order!.meal_status]).toEqual([0, 0])
  service.world.faults.push({ path: '/upload/image/', delay: 2000, times: 1 })
  await button(page, '返图并上报拣货').tap()
  await page.getByText('数据提交...').waitFor()
  await button(page, '关闭').tap()
  await page.getByText('正在提交，再按一次返回').waitFor()
  await page.getByText('上报出餐成功').waitFor()
  // Two pictures over two attempts must leave two files, so one that was stored in the first
  // attempt must not be stored again in the second.
  expect(service.world.files.size).toBe(2)
  expect(order!.media_images).toHaveLength(2)
  expect([order!.media_update_times, order!.meal_status]).toEqual([1, 1])
})

/** A flow in which the phone's camera sees a courier's QR code. */
const scan = filmFlow([['QRCode', 'https://courier.example/?CUIDCode=AB12&t=1']])

scan('what a dispatch needs is picked, typed and scanned', async ({ open, service }) => {
  const page = await open({ as: superAdmin, path: '/pc' })
  await page.goto(`${service.url}/kit.html#/deliveryPickers`)
  const row = (title: string) =>
    page.locator('.qvr-cell').filter({ has: page.getByText(title, { exact: true }) })
  // Inside this flow sheet and button hide the helpers of the same names above; this button
  // searches within the open dialog.
  const sheet = page.getByRole('dialog')
  const button = (name: string) => sheet.getByRole('button', { name, exact: true })
  // A picker's result appears as text in the row that opened it. Waiting for the sheet to go as
  // well keeps the next tap from landing on a dialog that is still closing.
  async function answer(title: string, text: string) {
    await row(title).getByText(text).waitFor()
    await sheet.waitFor({ state: 'detached' })
  }

  await row('没有重量').tap()
  await button('确认').tap()
  await answer('没有重量', '2')

  await row('小费').tap()
  await page.getByPlaceholder('其它金额').tap()
  // An amount is a number, so the leading zero goes: 015 becomes 15. The pickup code below is text
  // and keeps its zero, 0123.
  await page.keyboard.type('015')
  await button('确认').tap()
  await answer('小费', '{"amount":15,"platform":""}')

  await row('时间').tap()
  await sheet.getByText('明天').tap()
  await sheet.getByText('00:10').tap()
  await answer('时间', '{"date":"明天","time":"00:10"}')

  await row('自提码').tap()
  await page.getByPlaceholder('请填写自提码').fill('0123')
  await button('确认').tap()
  await answer('自提码', '{"text":"0123"}')

  await row('备注').tap()
  await button('到店报尾号').tap()
  // Switches the sheet to deleting, so the tap after it removes that remark instead of choosing
  // it. Closing the sheet answers close and gives up the choice, but the deletion lasts: on
  // reopening the remark is gone. The flow waits for another remark first, because a count does
  // not wait.
  await button('删除备注').tap()
  await button('蛋糕请平放').tap()
  await sheet.getByLabel('关闭').tap()
  await page.getByRole('button', { name: '确定' }).tap()
  await answer('备注', 'close')
  await row('备注').tap()
  await button('到店报尾号').waitFor()
  expect(await button('蛋糕请平放').count()).toBe(0)
  await button('取消').tap()

  await row('达达骑手').tap()
  await button('扫码派单').tap()
  await answer('达达骑手', '"name":"已指定骑手"')
  await row('扫码').tap()
  await answer('扫码', '"code":"https://courier.example/?CUIDCode=AB12&t=1","format":"qr"')
})

// Built with flow instead of scan, so no filmed camera is there and opening the scanner has to
// fail. The arrow must still close it, and the row then shows close, the same answer as for a
// picker that was dismissed.
flow('without a camera the scanner says so, and its arrow leads back', async ({ open, service }) => {
  const page = await open({ path: '/login' })
  await page.goto(`${service.url}/kit.html#/deliveryPickers`)
  await page.getByText('扫码', { exact: true }).tap()
  await page.getByText('无法打开摄像头，请检查相机权限').waitFor()
  await page.getByRole('dialog').getByLabel('返回').tap()
  await page.getByText('close').waitFor()
})
