/*
 * Drives the greeting-card screens in a browser page and compares what the page shows with what
 * the service holds in memory. Each flow prepares the first merchant's orders or layouts, opens a
 * page, and then reads the saved layouts, the print jobs or the request that was sent. The layouts
 * are in one map: key '0' is for all shops, a shop's id is for that shop. Flows write to this map
 * in place of a colleague, and push faults to refuse or delay an answer. A fault, and a wait for a
 * request or a passing message, has to be set up before the tap that it concerns.
 */
import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { printingOf } from '../demo/printers'
import { createRandom } from '../demo/random'
import { seedCardLayouts } from '../demo/seed/greetingCards'
import { newOrder } from '../demo/seed/orders'
import { centre, drag, pause, tapAgain, tapButton, tapText as tap } from './finger'
import { flow, lookAtOrder, loseAnswer, superAdmin, type Service } from './harness'

const merchantOf = ({ world }: Service) => world.merchants[0]!
/**
 * Reads the map anew on each call, so that a poll sees a later save. Numbers put in by a flow come
 * back as strings once the page has saved them: 140 becomes '140'.
 */
const layout = (service: Service) => merchantOf(service).part(seedCardLayouts).get('0')!
/**
 * The same text may stand in several places, and without `first()` Playwright would refuse an
 * ambiguous locator.
 */
const says = (page: Page, text: string) => page.getByText(text, { exact: true }).first().waitFor()
/**
 * A text on the card is a button named by its own words, so tapping it selects it for the tools
 * beside it.
 */
const words = (page: Page, text: string) => page.getByRole('button', { name: text, exact: true })

/** Leaves the merchant one order, whose customer wants this text on a greeting card. */
function receive(service: Service, card: string) {
  const merchant = merchantOf(service)
  const order = newOrder(merchant, createRandom('card'), {
    channel_tag: 'eleme',
    extra: ['', card, '', ''],
    user_remark: '',
    is_subscribe: 0,
    status: 'created',
  })
  // Empties the array in place rather than replacing it, so whoever already holds it sees the one
  // order too. With a single order, there is one print button to find.
  merchant.orders.splice(0, Infinity, order)
  return order
}

async function openCard(page: Page) {
  // An order's page, which has the same button, may still be sliding out.
  await expect.poll(() => page.getByRole('button', { name: '打印贺卡' }).count()).toBe(1)
  // This row comes after the list and moves it. For a moment after that, taps that open something are ignored.
  await page.getByRole('button', { name: '条待处理消息' }).waitFor()
  await pause(page)
  await tapButton(page, '打印贺卡')
  // The sheet is ready once this label shows, so callers can go straight on to the words.
  await says(page, '打印数量')
}

flow('a card that is laid out is saved, and found so again', async ({ open, service }) => {
  const page = await open({ as: superAdmin, path: '/printer/card' })
  const isChosen = (name: string) => page.getByRole('button', { name, exact: true, pressed: true }).waitFor()
  await tap(page, '设置贺卡样式')
  await tap(page, '贺卡设置')
  await isChosen('整张')
  await tapButton(page, '自定义')
  // A width of 0 must be refused with a message, and the sheet must stay open so that the width
  // can be corrected.
  await page.getByLabel('宽', { exact: true }).fill('0')
  await tapButton(page, '保存设置')
  await says(page, '请设置贺卡尺寸')
  await page.getByLabel('宽', { exact: true }).fill('80')
  // The second tap on the same choice must change nothing more: the saved style is still '4' and
  // the bottom margin '80'.
  await tapButton(page, '上半张')
  await tapButton(page, '上半张')
  await tapButton(page, '保存设置')
  await says(page, '贺卡设置成功')
  expect(layout(service)).toMatchObject({ width: '80', height: '140', style: '4', margin_bottom: '80' })

  // Both dialogs must be gone before the next tap. What is pressed after reopening then comes from
  // the saved layout, not from a form left open.
  await page.getByRole('dialog').getByRole('button', { name: '返回' }).tap()
  await expect.poll(() => page.getByRole('dialog').count()).toBe(0)
  await tap(page, '设置贺卡样式')
  await tap(page, '贺卡设置')
  await isChosen('上半张')
  await isChosen('自定义')

  // Choosing "自定义" again resets the layout to the whole card ("整张"), which has room for the texts.
  await tapButton(page, '100 × 150')
  // A fixed size keeps the chosen half. This is the contrast to "自定义" just below, which moves the
  // choice back to the whole card.
  await isChosen('上半张')
  await tapButton(page, '自定义')
  await isChosen('整张')
  await tapButton(page, '保存设置')
  // Polled, because the success message is not awaited here and the service may not have stored
  // the layout yet.
  await expect.poll(() => layout(service)).toMatchObject({ style: '1', margin_bottom: '10' })
})

flow('what a colleague changes in the layout meanwhile stays', async ({ open, service }) => {
  const page = await open({ as: superAdmin, path: '/printer/card' })
  await tap(page, '设置贺卡样式')
  await tap(page, '贺卡设置')
  await tapButton(page, '黑体')
  // Writes to the service behind the page's back, as a colleague's save would. The page is not
  // told, so its form still holds the older values.
  const change = (news: object) =>
    merchantOf(service)
      .part(seedCardLayouts)
      .set('0', { ...layout(service), ...news })
  // Must come after the form was loaded and before it is saved. The user touched only the font, so
  // these four fields must survive the save although the form shows others.
  change({ width: 140, height: 90, card_size: 3, default_content: '生日快乐' })
  await tapButton(page, '保存设置')
  await says(page, '贺卡设置成功')
  const kept = { width: '140', height: '90', card_size: '3', default_content: '生日快乐' }
  expect(layout(service)).toMatchObject({ ...kept, font_family: 'Noto Sans CJK SC' })

  // What was saved is no longer the user's change, whatever the form still shows.
  change({ font_family: 'KaiTi' })
  // The form may still show 黑体 from the first save. If that were sent again with the new style, it
  // would replace the colleague's KaiTi.
  await tap(page, '贺卡设置')
  await tapButton(page, '上半张')
  await tapButton(page, '保存设置')
  await expect.poll(() => layout(service)).toMatchObject({ style: '4', font_family: 'KaiTi' })
})

flow('a shop’s own layout is not overwritten by that of all shops', async ({ open, service }) => {
  const [shop, other] = merchantOf(service).shops
  const layouts = merchantOf(service).part(seedCardLayouts)
  // Starts from the common layout and differs in size, so the pressed size button tells which of
  // the two layouts the form shows: 140 × 90 or 90 × 140.
  layouts.set(String(shop!.id), {
    ...layout(service),
    shop_id: shop!.id,
    width: 140,
    height: 90,
    card_size: 3,
  })
  const page = await open({ as: superAdmin, path: '/printer/card' })
  const isChosen = (name: string) => page.getByRole('button', { name, exact: true, pressed: true }).waitFor()
  const shopField = page.getByRole('dialog', { name: '设置样式' }).locator('.select')
  // Opens the list of shops and picks one by title. It doesn't wait for the shop's layout, so that
  // callers can test what happens before the answer or without it.
  async function choose({ title }: { title: string }) {
    await pause(page)
    await shopField.tap()
    await tap(page, title)
  }
  await tap(page, '设置贺卡样式')
  await tap(page, '贺卡设置')
  await tapButton(page, '黑体')

  // The next request for a layout is refused, once. The field must then still name all shops, and
  // the form must keep their size.
  service.world.faults.push({ path: '/printercard/getCardSettings/', errno: 0, times: 1 })
  await choose(shop!)
  await expect.poll(() => page.getByRole('dialog').count()).toBe(2)
  expect(await shopField.textContent()).toBe('全部门店')
  await isChosen('90 × 140')

  // Who closes the sheet while the shop's layout is loading has not chosen the shop.
  service.world.faults.push({ path: '/printercard/getCardSettings/', delay: 1500, times: 1 })
  // Begun before the choice is made, since an answer that came earlier than the wait would be
  // missed.
  const isAnswered = page.waitForResponse((reply) => reply.url().includes('/printercard/getCardSettings/'))
  await choose(shop!)
  await expect.poll(() => page.getByRole('dialog').count()).toBe(2)
  await page.keyboard.press('Escape')
  // The late answer has to arrive before the checks. Otherwise they would pass merely because
  // nothing had happened yet.
  await isAnswered
  await expect.poll(() => page.getByRole('dialog').count()).toBe(1)
  await tap(page, '贺卡设置')
  await isChosen('90 × 140')
  expect(await shopField.textContent()).toBe('全部门店')

  // The card gets the shop's size, and keeps the font that the user has just chosen.
  await choose(shop!)
  await isChosen('140 × 90')
  await isChosen('黑体')
  await tapButton(page, '保存设置')
  await says(page, '贺卡设置成功')
  // The colour of the proof is in the mix: size and shop_id come from the shop's layout, the font
  // from the choice made before the shop was picked.
  const saved = { width: '140', height: '90', font_family: 'Noto Sans CJK SC', shop_id: String(shop!.id) }
  expect(layouts.get(String(shop!.id))).toMatchObject(saved)

  // A shop without a layout of its own begins with that of all shops. What was saved for the other one stays there.
  await tap(page, '贺卡设置')
  // 宋体 here shows that the 黑体 just saved went to the first shop's entry and left the common layout
  // alone.
  await choose(other!)
  await isChosen('90 × 140')
  await isChosen('宋体')
  expect(await shopField.textContent()).toBe(other!.title)

  // What was changed for one shop is not for the next.
  await tapButton(page, '黑体')
  await choose({ title: '全部门店' })
  await isChosen('宋体')
})

flow('a hasty finger prints an order’s card once, as it was arranged', async ({ open, service }) => {
  const order = receive(service, '愿你被世界温柔以待。——小林')
  const { jobs, boxes } = printingOf(merchantOf(service))
  const box = boxes.find(({ type }) => type === 1)!
  const page = await open({ as: superAdmin })
  await openCard(page)
  // The text of the order is split before "——" into two separate texts. Only the tapped one is
  // enlarged, which is why its font size is checked below.
  await words(page, '愿你被世界温柔以待。').tap()
  await tapButton(page, '放大文字')
  // The target lies below the card, so the words must stop at its foot: 453 - 30 = 423. The check
  // with precision -1 allows less than 5 pixels either way.
  await drag(page, await centre(words(page, '——小林')), { y: 900 }, { rests: true })

  // Changed while the sheet is open, so the state must be learned when printing, not when opening.
  // The refusal leaves the sheet as it is, and the same button works once the box is online.
  box.printer_status = 'offline'
  const print = page.getByRole('dialog').getByRole('button', { name: '打印贺卡' })
  await print.tap()
  await says(page, '打印机离线，请检查电源和网络')
  box.printer_status = 'online'
  service.world.faults.push({ path: '/printercard/cloudPrintCard/', delay: 600 })
  // Waiting starts before the taps, as the message may be gone again by the time they are done.
  const told = says(page, '成功发送云盒打印贺卡任务')
  // The answer takes 600 ms, so the further taps fall while the first print is still under way.
  await tapAgain(page, await centre(print), { times: 3 })
  await told
  await print.waitFor({ state: 'detached' })

  // Matching against an array also checks its length, so a second job would fail here.
  expect(jobs).toMatchObject([{ device: box.id, kind: 'card', order: order.id, copies: 1 }])
  const [first, last] = jobs[0]!.content as { text: string; font_size: number; offset: { y: number } }[]
  expect(first).toMatchObject({ text: '愿你被世界温柔以待。', font_size: 28, text_align: 'left' })
  expect(last).toMatchObject({ text: '——小林', text_align: 'right' })
  // The printed area is 453 pixels high, a line of text 30.
  expect(last!.offset.y).toBeCloseTo(423, -1)
})

flow('a card whose answer was lost is looked for before it is printed again', async ({ open, service }) => {
  receive(service, '爱你每一天')
  const { jobs } = printingOf(merchantOf(service))
  const page = await open({ as: superAdmin })
  await openCard(page)
  // The job reaches the service but its answer doesn't reach the page. The page can't know whether
  // the card was printed, so it must ask the user to look first, and the one job must stay the
  // only one.
  await loseAnswer(page, '/printercard/cloudPrintCard/')
  await page.getByRole('dialog').getByRole('button', { name: '打印贺卡' }).tap()
  await page.getByText(/请先核对.*贺卡是否已打印/).waitFor()
  expect(jobs).toHaveLength(1)
})

flow('a layout that is saved beside an order’s card keeps none of its words', async ({ open, service }) => {
  receive(service, '爱你每一天')
  const page = await open({ as: superAdmin })
  await openCard(page)
  await tap(page, '贺卡设置')
  await tapButton(page, '黑体')
  await tapButton(page, '保存设置')
  await says(page, '贺卡设置成功')
  await words(page, '爱你每一天').waitFor()
  // The sheet was opened beside a card with words on it. If they were saved too, the layout of all
  // shops would carry one customer's text.
  expect(layout(service)).toMatchObject({ font_family: 'Noto Sans CJK SC', content: '[]' })
})

flow('an order’s card is printed with the layout that was saved', async ({ open, service }) => {
  receive(service, '爱你每一天')
  const layouts = merchantOf(service).part(seedCardLayouts)
  const change = (news: object) => layouts.set('0', { ...layout(service), ...news })
  const page = await open({ as: superAdmin })
  await openCard(page)
  // A ratio doesn't depend on how large the card is drawn: 140 / 90 is about 1.56, compared to
  // within 0.05.
  const shape = () =>
    page.locator('.greeting-card').evaluate(({ clientWidth, clientHeight }) => clientWidth / clientHeight)
  await words(page, '爱你每一天').tap()
  await tapButton(page, '放大文字')
  await drag(page, await centre(words(page, '爱你每一天')), { y: 900 }, { rests: true })
  await tap(page, '贺卡设置')
  await tapButton(page, '黑体')
  change({ width: 140, height: 90, card_size: 3 })
  await tapButton(page, '保存设置')
  await says(page, '贺卡设置成功')
  await expect.poll(shape).toBeCloseTo(140 / 90, 1)
  // The card is lower now, and the words that stood at its foot still do.
  const bottom = async (name: string) => {
    const box = (await page.locator(name).boundingBox())!
    return box.y + box.height
  }
  // The order has a single text, so the area has one child and the locator is unambiguous.
  expect(await bottom('.greeting-card .area > *')).toBeCloseTo(await bottom('.greeting-card .area'), -1)

  // The sheet is closed and opened again before the answer: what is chosen there stays, and so does the colleague's size.
  await tap(page, '贺卡设置')
  await page.getByRole('button', { name: '140 × 90', pressed: true }).waitFor()
  await tapButton(page, '楷体')
  change({ width: 100, height: 150, card_size: 2 })
  service.world.faults.push({ path: '/printercard/saveCardSetting/', delay: 2500, times: 1 })
  const isSent = page.waitForRequest((request) => request.url().includes('/printercard/saveCardSetting/'))
  const isSaved = page.waitForResponse((reply) => reply.url().includes('/printercard/saveCardSetting/'))
  await tapButton(page, '保存设置')
  // The save must be on its way before the sheet is closed, or Escape could come before it was
  // sent.
  await isSent
  await page.keyboard.press('Escape')
  await expect.poll(() => page.getByRole('dialog').count()).toBe(1)
  await tap(page, '贺卡设置')
  // Chosen while the first save, with 楷体, is still unanswered. Its late answer must not put the
  // form back, so the second save has to carry 大 and 黑体.
  await tapButton(page, '大')
  await tapButton(page, '黑体')
  await isSaved
  await says(page, '贺卡设置成功')
  await tapButton(page, '保存设置')
  await expect
    .poll(() => layout(service))
    .toMatchObject({ width: '100', font_family: 'Noto Sans CJK SC', font_size: '6' })

  // The style sheet must be gone, leaving the card's dialog as the one in which the print button
  // is looked for.
  await expect.poll(() => page.getByRole('dialog').count()).toBe(1)
  await pause(page)
  const printed = page.waitForRequest((request) => request.url().includes('/printercard/cloudPrintCard/'))
  await page.getByRole('dialog').getByRole('button', { name: '打印贺卡' }).tap()
  // The body is form-encoded, so each value is a string, and the texts are JSON inside one of
  // them.
  const job = Object.fromEntries(new URLSearchParams((await printed).postData()!))
  expect(job).toMatchObject({ width: '100', height: '150', card_size: '2', font_size: '6' })
  // The enlarged text keeps its own size of 28, although the layout's font size was changed to '6'
  // after that.
  expect(JSON.parse(job.content!)).toMatchObject([{ text: '爱你每一天', font_size: 28 }])
})

flow('a half-written card waits while an order is looked at', async ({ open, service }) => {
  receive(service, '爱你每一天')
  const page = await open({ as: superAdmin })
  const text = page.getByPlaceholder('请输入文字')
  await openCard(page)
  await tapButton(page, '添加文字')
  await text.fill('生日快乐')
  await pause(page)
  await tapButton(page, '确认')
  await words(page, '生日快乐').waitFor()
  await pause(page)
  await tapButton(page, '添加文字')
  await text.fill('愿你被世界')
  // Leaves with two things pending: a confirmed text on the card and a draft in the text field.
  // Both must be there after coming back.
  await lookAtOrder(page, service)
  await page.goBack()
  await openCard(page)
  await words(page, '生日快乐').waitFor()
  await tapButton(page, '添加文字')
  await expect.poll(() => text.inputValue()).toBe('愿你被世界')

  // A text that is left with "取消" and a card that is left with "返回" are not kept.
  await pause(page)
  await tapButton(page, '取消')
  await text.waitFor({ state: 'detached' })
  await pause(page)
  await page.getByRole('dialog').getByRole('button', { name: '返回' }).tap()
  await expect.poll(() => page.getByRole('dialog').count()).toBe(0)
  await openCard(page)
  // Waits for the card to be drawn first, because `count()` doesn't wait and would give 0 on a
  // sheet that is still empty.
  await words(page, '爱你每一天').waitFor()
  expect(await words(page, '生日快乐').count()).toBe(0)
})
