/*
 * Follows messages from the card that announces them to the place where they are dealt with, and
 * back. The flows let customers write, or push a message of the merchant's own, once the page
 * listens, then tap the card or row and check which page opens and where the way back leads.
 * Results are read from the page and from the service's own chats, orders and messages. Timing
 * matters in several flows, so pauses, a stopped clock or a delayed request fix what overlaps.
 */
import { expect } from 'vitest'
import { IM_MSG_TYPE_IMAGE } from '@/lib/const/im'
import { chatsOf, customerWrites } from '../demo/chats'
import { seedChats } from '../demo/seed/chats'
import { seedMessages } from '../demo/seed/messages'
import { centre, comesToRest, fill, pause, tapButton } from './finger'
import { flow, goTo, listens, superAdmin } from './harness'

flow('a question is answered from the card that announces it', async ({ open, service }) => {
  const merchant = service.world.merchants[0]!
  const page = await open({ as: superAdmin, storage: { notifyConfig: { im: 1 } } })
  await listens(page)
  const { user_id } = customerWrites(merchant, { content: '蛋糕几点能到？' })
  await page.getByRole('dialog').getByText('蛋糕几点能到？').tap()
  await page.waitForURL(/#\/message\/im\?.*source=notify/)
  await fill(page, '输入消息', '二十分钟内送到')
  await pause(page)
  await tapButton(page, '发送')
  // The array belongs to the service, so the poll below sees the answer as soon as it arrives
  // there.
  const { messages } = chatsOf(merchant).find(({ about }) => about.user_id === user_id)!
  await expect.poll(() => messages.map(({ msg_content }) => msg_content)).toContain('二十分钟内送到')

  // A message in the chat that is open brings no card.
  customerWrites(merchant, { userId: user_id, content: '好的，谢谢' })
  await page.getByText('好的，谢谢').waitFor()
  // Checked after the message is visible in the chat, because count() doesn't wait and would be 0
  // too early as well.
  expect(await page.getByRole('dialog').count()).toBe(0)
})

flow(
  'chats opened from cards take each other’s place, over the chat that was open before',
  async ({ open, service }) => {
    const merchant = service.world.merchants[0]!
    merchant.part(seedChats).areSilent = true
    // Without a userId somebody new writes, and the id returned allows the same customer to write
    // again.
    const write = (content: string, userId?: number) => customerWrites(merchant, { content, userId }).user_id
    const [own, second, third] = ['蛋糕好了吗', '在吗', '几点关门'].map((text) => write(text))
    const page = await open({ as: superAdmin, path: '/message', storage: { notifyConfig: { im: 1 } } })
    await listens(page)
    await goTo(page, `/message/im?user_id=${own}`)
    const chat = (text: string) => page.locator('.msg-item', { hasText: text })
    // Lets a customer write, opens the chat from the card and waits until it stands still. Opening
    // chats this way has to replace a chat opened from an earlier card.
    const answerFromCard = async (text: string, userId?: number) => {
      write(text, userId)
      const card = page.getByRole('dialog').filter({ hasText: text })
      await card.waitFor()
      await comesToRest(page)
      const icon = (await page.getByRole('button', { name: '返回' }).boundingBox())!
      // The card's upper edge must not be above the lower edge of the back button, so the button
      // stays within reach while a card is shown.
      expect((await card.boundingBox())!.y).toBeGreaterThanOrEqual(icon.y + icon.height)
      await pause(page)
      await card.tap()
      await chat(text).waitFor()
      await comesToRest(page)
    }
    const goBack = async () => {
      await pause(page)
      await tapButton(page, '返回')
    }

    await answerFromCard('还有草莓的吗', second)
    customerWrites(merchant, {
      userId: second,
      type: IM_MSG_TYPE_IMAGE,
      content: `${service.url}/favicon.svg`,
    })
    await pause(page)
    await tapButton(page, '查看图片')
    await page.locator('.image-preview').waitFor()
    await answerFromCard('明天开门吗', third)
    // What lay over the former chat has gone with it.
    expect(await page.locator('.image-preview').count()).toBe(0)
    // Below the third chat lies the one opened from the list. The second was replaced, so one step
    // back is enough.
    await goBack()
    await chat('蛋糕好了吗').waitFor()

    await answerFromCard('可以送货吗', second)
    // Here the card belongs to the very chat that lies beneath. It must not end up there twice: a
    // single step back leads to the list.
    await answerFromCard('我到门口了', own)
    await goBack()
    await page.waitForURL(/#\/message$/)
  },
)

flow('a tap for the former card opens neither the next nor what lies beneath', async ({ open, service }) => {
  const merchant = service.world.merchants[0]!
  const page = await open({ as: superAdmin, storage: { notifyConfig: { im: 1 } } })
  await listens(page)
  await page.getByRole('button', { name: /条待处理消息/ }).waitFor()
  customerWrites(merchant, { content: '有无糖的吗' })
  const card = page.getByRole('dialog')
  await pause(page)
  // The place is measured on the first card and used after the second has replaced it.
  const place = await centre(card.getByText('有无糖的吗'))
  // The former card is still sliding away when the finger comes down, however busy the machine is.
  await page.clock.install()
  // Page timers run up to this moment and then stand still until resume(), so the change of cards
  // can't finish before the tap.
  await page.clock.pauseAt(Date.now() + 1000)
  customerWrites(merchant, { content: '几点关门？' })
  await card.getByText('几点关门？').waitFor()
  await page.touchscreen.tap(place.x, place.y)
  await page.clock.resume()
  await pause(page)
  // One card is left, so the tap neither opened the new message nor reached the page underneath.
  await expect.poll(() => card.count()).toBe(1)
  // With the change over, a tap on the same card has to open its chat.
  await card.getByText('几点关门？').tap()
  await page.getByRole('article').getByText('几点关门？').waitFor()
})

flow(
  'who answers a customer while couriers are called comes back to the order',
  async ({ open, service }) => {
    const { merchants, faults } = service.world
    const merchant = merchants[0]!
    const order = merchant.orders.find(({ id, status }) => status === 'confirm' && !id.startsWith('e'))!
    const path = `/order/detail?orderId=${order.id}`
    const page = await open({ as: superAdmin, path, storage: { notifyConfig: { im: 1 } } })
    await listens(page)
    await tapButton(page, '配送下单')
    await page.getByText('已选择').waitFor()
    await pause(page)
    // This delay is longer than the chat takes to open on a busy machine.
    faults.push({ path: '/delivery/submit/', delay: 6000 })
    await tapButton(page, '立即配送')
    await page.getByRole('status', { name: '加载中' }).waitFor()
    const { user_id } = customerWrites(merchant, { content: '出发了吗' })
    // The mask covers the card on the page, but not the phone's own notices.
    await goTo(page, `/message/im?user_id=${user_id}`)
    // The answer arrives while the chat is open, and its success has to be reported there.
    await page.getByText('配送下单成功').waitFor()
    await page.goBack()
    // The back key leads to the order, not to the dispatch page, where another company would be ticked.
    await page.waitForURL(/order\/detail/)
    // Exactly one: leaving the dispatch page and coming back must not send the order twice.
    expect(order.deliveries).toHaveLength(1)
  },
)

flow('a dispatch that waits for the merchant is agreed to on the order list', async ({ open, service }) => {
  const messages = service.world.merchants[0]!.part(seedMessages)
  const page = await open({ as: superAdmin })
  await listens(page)
  const row = page.getByRole('button', { name: /条待处理消息/ })
  await row.waitFor()

  // A message comes while the order list isn't shown.
  await tapButton(page, '我的')
  await page.waitForURL(/#\/my/)
  // push() returns the new length, which is the number that the row should show.
  const count = messages.push({ id: '99', title: '门店资质即将到期', event: 'notice' })
  service.world.push({ type: 'message', msg: '您有新的消息' })
  // Nothing is awaited between the push and this wait, so the response can't slip past before the
  // page is being listened to.
  await page.waitForResponse(/message\/index/)
  await pause(page)
  await tapButton(page, '订单')
  // The row appears together with the orders: later it would move them under a finger.
  await page.getByRole('button', { name: '确认订单' }).first().waitFor()
  // Read once, without polling, since the row has to be right at the moment the orders are there.
  expect(await row.innerText()).toContain(String(count))

  await row.tap()
  // Some messages can't be agreed to, so only cards with the button 同意 are considered.
  const card = page.getByRole('article').filter({ has: page.getByRole('button', { name: '同意' }) })
  await pause(page)
  await card.first().getByRole('button', { name: '同意' }).tap()
  await page.getByText('操作成功').waitFor()
  await expect.poll(() => row.innerText()).toContain(String(count - 1))
  // Agreeing also takes the message off the service's list, not just off the page.
  expect(messages).toHaveLength(count - 1)
})
