/*
 * Plays both sides of a chat: staff tap in one or two browser pages, while customers write, read
 * and order by direct calls into the demo service. A flow usually begins with meet, which creates
 * a customer and returns the path of the chat together with the customer's actions. What follows
 * is checked on the page, in the service's messages, or both. Waits for a response are set up
 * before the action that causes it, since a response that has passed can't be awaited any more.
 */
import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { chatsOf, customerReads, customerWrites } from '../demo/chats'
import { confirmOrder, receiveOrder } from '../demo/orders'
import { createRandom } from '../demo/random'
import { seedChats } from '../demo/seed/chats'
import { newOrder } from '../demo/seed/orders'
import { drag, fill, pause, tapButton, tapText } from './finger'
import { flow, goTo, listens, lookAtOrder, loseAnswer, superAdmin, type Service } from './harness'

const merchantOf = ({ world }: Service) => world.merchants[0]!

/** A customer on a platform with voice messages and read marks, who writes only on the flow's command. */
function meet(service: Service) {
  const merchant = merchantOf(service)
  // Set before the customer's first message, so that nothing but the flow's own calls adds
  // messages to the chat.
  merchant.part(seedChats).areSilent = true
  const { user_id } = customerWrites(merchant, { channel_tag: 'velmora', content: '你好，在吗' })
  const chatOf = () => chatsOf(merchant).find(({ about }) => about.user_id === user_id)!
  return {
    path: `/message/im?user_id=${user_id}`,
    says: (content: string) => customerWrites(merchant, { userId: user_id, content }),
    // The chat holds the order's id as a number. An id that starts with e would become NaN, which
    // is why the flows that link an existing order to a chat pass over such ids.
    orders: ({ id }: { id: string }) => Object.assign(chatOf().about, { order_id: Number(id) }),
    belongsTo: (shop_id: number) => Object.assign(chatOf().about, { shop_id }),
    reads: () => customerReads(merchant, user_id),
    messages: () => chatOf().messages,
  }
}

/**
 * Matches any message that contains the text. Waiting on it fails when two messages match, so a
 * text has to be unique within its chat.
 */
const item = (page: Page, text: string) => page.locator('.msg-item', { hasText: text })
const send = async (page: Page, text: string) => {
  await fill(page, '输入消息', text)
  await tapButton(page, '发送')
}

flow('two phones of one shop are in step', async ({ open, service }) => {
  const customer = meet(service)
  const phones = await Promise.all([1, 2].map(() => open({ as: superAdmin, path: customer.path })))
  const [one, two] = phones as [Page, Page]
  for (const phone of phones) {
    await item(phone, '你好，在吗').waitFor()
    await phone.waitForTimeout(1500)
  }
  customer.says('蛋糕几点能送到')
  for (const phone of phones) await item(phone, '蛋糕几点能送到').waitFor()

  await send(one, '大约 15 分钟')
  // Both phones must show 未读 before the customer reads; otherwise the change to 已读 would not be
  // witnessed.
  for (const phone of phones) await item(phone, '大约 15 分钟').getByText('未读').waitFor()
  customer.reads()
  for (const phone of phones) await item(phone, '大约 15 分钟').getByText('已读').waitFor()

  await pause(one)
  await tapButton(one, '更多')
  const choose = async () => {
    // Listens before the tap, as the chooser may open at once. The caller gets the chooser and
    // decides whether to give it a file or leave it.
    const chooser = one.waitForEvent('filechooser')
    await tapButton(one, '照片')
    return chooser
  }
  // A file chooser that was left can be opened again, though older phones don't report the leaving.
  await choose()
  await pause(one)
  await (await choose()).setFiles('src/assets/emoji/emoji_0.png')
  for (const phone of phones) await phone.locator('.msg-item').last().locator('img').waitFor()

  await loseAnswer(one, '/im/setTop/')
  await tapButton(one, '置顶')
  await one.getByText('已设置会话置顶').waitFor()
  await one.getByRole('button', { name: '取消置顶' }).waitFor()
  // The reload makes the second phone fetch its list anew, so the pin it shows comes from the
  // service, although the first phone never got the answer to its request.
  await two.goto(`${service.url}/#/message`)
  await two.reload()
  await two.locator('.msg-card.pinned', { hasText: '图片' }).waitFor()
})

flow('what the service refuses goes back into the field, and out once', async ({ open, service }) => {
  const customer = meet(service)
  const page = await open({ as: superAdmin, path: customer.path })
  await item(page, '你好，在吗').waitFor()
  service.world.faults.push({ path: '/App/SendMsg/', errno: 0, message: '发送失败', times: 1 })
  await send(page, '您好，我在')
  await page.getByText('发送失败').waitFor()
  const field = page.getByPlaceholder('输入消息')
  await expect.poll(() => field.inputValue()).toBe('您好，我在')

  await pause(page)
  const button = page.getByRole('button', { name: '发送' })
  // The position is taken once, and the three taps go to that spot whatever is there by then.
  // Tapping through the locator would wait for the button, which may be gone after the first tap.
  const { x, y } = (await button.boundingBox())!
  for (let tap = 0; tap < 3; tap++) await page.touchscreen.tap(x + 5, y + 5)
  await item(page, '您好，我在').waitFor()
  await page.waitForTimeout(500)
  // Exactly two messages: the refused attempt left none behind, and three quick taps sent one. The
  // half second before gives a late duplicate time to arrive.
  expect(customer.messages().map(({ msg_content }) => msg_content)).toEqual(['你好，在吗', '您好，我在'])
})

flow('back in the app, the staff write under their new name', async ({ open, service }) => {
  const customer = meet(service)
  const page = await open({ as: superAdmin, path: customer.path })
  await item(page, '你好，在吗').waitFor()
  // The requests made on opening have to be over, or the wait for getSetting below could catch the
  // first one, which may still carry the old name.
  await page.waitForLoadState('networkidle')
  merchantOf(service).part(seedChats).setting.account_nickname = '青禾小林'
  const loaded = page.waitForResponse('**/im/getSetting/')
  // The page was never hidden, so its state reads visible and the event looks like a return to the
  // app.
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')))
  await loaded
  await send(page, '您好，我在')
  await expect.poll(() => customer.messages().at(-1)!.real_name).toBe('青禾小林')
})

flow('words that the keyboard is still composing go out too', async ({ open, service }) => {
  const customer = meet(service)
  const page = await open({ as: superAdmin, path: customer.path })
  await item(page, '你好，在吗').waitFor()
  const field = page.getByPlaceholder('输入消息')
  await field.tap()
  const keyboard = await page.context().newCDPSession(page)
  // Leaves OK in the field as an unfinished composition with the caret behind it, at 2.
  // Playwright's fill would enter finished text and miss this case.
  await keyboard.send('Input.imeSetComposition', { text: 'OK', selectionStart: 2, selectionEnd: 2 })
  await pause(page)
  await tapButton(page, '发送')
  await item(page, 'OK').waitFor()
  expect(await field.inputValue()).toBe('')
})

flow('what is half written waits while another customer is answered', async ({ open, service }) => {
  const [first, second] = [meet(service), meet(service)]
  const page = await open({ as: superAdmin, path: first.path, storage: { notifyConfig: { im: 1 } } })
  // Goes to the second chat through the message dialog and back by history. The empty field in
  // between shows that the first customer's draft doesn't leak into another chat.
  const answerSecond = async (question: string) => {
    second.says(question)
    await page.getByRole('dialog').getByText(question).tap()
    await item(page, question).waitFor()
    expect(await page.getByPlaceholder('输入消息').inputValue()).toBe('')
    await page.goBack()
  }
  await Promise.all([listens(page), fill(page, '输入消息', '请稍等')])
  await answerSecond('蛋糕好了吗')
  await item(page, '你好，在吗').waitFor()
  await expect.poll(() => page.getByPlaceholder('输入消息').inputValue()).toBe('请稍等')

  await pause(page)
  await tapButton(page, '快捷回复')
  await pause(page)
  await tapButton(page, '添加/编辑快捷回复')
  await pause(page)
  await tapText(page, '添加快捷回复')
  await fill(page, '请输入快捷回复内容', '今天的草莓')
  // The same detour, now from the editor for quick replies: text typed in a sheet above the chat
  // has to survive as well.
  await answerSecond('几点能到')
  await expect.poll(() => page.getByPlaceholder('请输入快捷回复内容').inputValue()).toBe('今天的草莓')
})

flow('a half-typed answer waits while an order is looked at', async ({ open, service }) => {
  const customer = meet(service)
  const page = await open({ as: superAdmin, path: customer.path })
  await Promise.all([listens(page), fill(page, '输入消息', '请稍等')])
  await lookAtOrder(page, service)
  await pause(page)
  await tapButton(page, '返回')
  await expect.poll(() => page.getByPlaceholder('输入消息').inputValue()).toBe('请稍等')
})

flow('a chat follows the order that it is about', async ({ open, service }) => {
  const merchant = merchantOf(service)
  const order = merchant.orders.find(({ status, id }) => status === 'created' && !id.startsWith('e'))!
  const page = await open({ as: superAdmin, path: `${meet(service).path}&order_id=${order.id}` })
  await page.getByRole('button', { name: '待确认' }).waitFor()
  confirmOrder(merchant, order)
  const button = page.getByRole('button', { name: '待配送' })
  await button.waitFor()

  // Another order comes while the service is busy.
  service.world.faults.push({ path: '/order/detail/', errno: 0, times: 1 })
  // The new order makes the page ask for its own order again, and that one request fails. The
  // button must keep the state known before; isVisible answers at once, so the page first gets 300
  // ms to react.
  const refused = page.waitForResponse('**/order/detail/**')
  receiveOrder(merchant, newOrder(merchant, createRandom('next'), { channel_tag: 'velmora' }))
  await refused
  await page.waitForTimeout(300)
  expect(await button.isVisible()).toBe(true)
})

flow(
  'an order that comes after its customer has written stands in the header then',
  async ({ open, service }) => {
    const merchant = merchantOf(service)
    const order = newOrder(merchant, createRandom('chat'), { channel_tag: 'velmora', is_subscribe: 0 })
    const customer = meet(service)
    const page = await open({ as: superAdmin, path: customer.path })
    await Promise.all([listens(page), item(page, '你好，在吗').waitFor()])
    // The chat points to an order that the service hasn't received yet, so the page's first
    // question about it finds nothing. Only receiveOrder, after that answer, may bring the
    // header's button.
    customer.orders(order)
    const asked = page.waitForResponse('**/order/detail/**')
    customer.says('刚下的单')
    await asked
    receiveOrder(merchant, order)
    await page.getByRole('button', { name: '待确认' }).waitFor()
  },
)

flow('a chat about an order of another shop opens quietly', async ({ open, service }) => {
  const order = merchantOf(service).orders.find(({ shop_id, id }) => shop_id !== 301 && !id.startsWith('e'))!
  const customer = meet(service)
  customer.orders(order)
  // The chat is put under shop 301 while its order belongs to another, so the clerk can open the
  // one without the other.
  customer.belongsTo(301)
  customer.says('蛋糕几点能送到')
  const clerk = { username: 'dianyuan', password: 'demo123' }
  const page = await open({ as: clerk, path: '/message' })
  await page.locator('.msg-card').first().waitFor()
  const asked = page.waitForResponse('**/order/detail/**')
  await goTo(page, customer.path)
  await item(page, '蛋糕几点能送到').waitFor()
  await asked
  await page.waitForTimeout(500)
  expect(await page.getByText('订单不存在').count()).toBe(0)

  // That the service is down is told.
  await page.route('**/order/detail/**', (route) => route.fulfill({ status: 503 }))
  await page.reload()
  await page.getByText('服务暂时不可用').waitFor()
})

/** Scrolls to the oldest message loaded. Returns how far it moves when older ones are drawn above it. */
const shiftAtTop = (page: Page) =>
  page.locator('.msg-list').evaluate(async (box) => {
    const first = box.querySelector('.msg-item')!
    const top = () => first.getBoundingClientRect().top
    // The box counts its scroll from the newest message at 0 and goes negative towards older ones.
    // The browser stops this at the oldest message loaded.
    box.scrollTo(0, -box.scrollHeight)
    const before = top()
    // Looks once per frame until another message is first in the document. It ends only if older
    // messages do come, so the caller must know that there are more.
    while (box.querySelector('.msg-item') === first) await new Promise(requestAnimationFrame)
    return top() - before
  })

flow('older messages come above those in sight, and a keyboard below them', async ({ open, service }) => {
  const customer = meet(service)
  for (let count = 1; count <= 100; count++) customer.says(`第 ${count} 句`)
  const page = await open({ as: superAdmin, path: customer.path })
  await page.getByText('第 100 句', { exact: true }).waitFor()
  // Two loads in a row may move the message in sight by less than 2 pixels, which leaves room for
  // rounding.
  for (let screen = 0; screen < 2; screen++) expect(Math.abs(await shiftAtTop(page))).toBeLessThan(2)
  const isAtStart = () => page.getByText('你好，在吗').isVisible()
  // The greeting is the oldest of 101 messages. isVisible doesn't wait and also holds for what is
  // drawn outside the screen, so the dragging ends once the greeting is loaded.
  while (!(await isAtStart())) await drag(page, { x: 200, y: 200 }, { y: 400 }, { rests: true })

  customer.says('在不在')
  const newest = page.getByText('在不在')
  await newest.waitFor()
  // The lower screen stands for an open keyboard. The newest message must then begin above 400 of
  // the 450 pixels left.
  await page.setViewportSize({ width: 390, height: 450 })
  await expect.poll(async () => (await newest.boundingBox())!.y).toBeLessThan(400)
})

flow(
  'another customer takes the place of the first, whose messages then count as read',
  async ({ open, service }) => {
    const [first, second] = [meet(service), meet(service)]
    first.says('第一位')
    second.says('第二位')
    const page = await open({ as: superAdmin, path: first.path })
    await item(page, '第一位').waitFor()
    await goTo(page, second.path)
    await item(page, '第二位').waitFor()
    await item(page, '第一位').waitFor({ state: 'detached' })
    // Polled, because the mark reaches the service some time after the switch. The second chat is
    // still open at this point, and its messages must not count as read yet.
    await expect.poll(() => first.messages().every(({ read_status }) => read_status)).toBe(true)
    expect(second.messages().some(({ read_status }) => read_status)).toBe(false)

    await page.goBack()
    await item(page, '第一位').waitFor()
  },
)
