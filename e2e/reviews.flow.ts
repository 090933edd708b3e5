/*
 * Answers and appeals customer reviews in a browser, and leaves the page in the middle of the work
 * to see that nothing is lost or sent twice. The flows keep hold of the service's own `reviews`
 * array, so they can change a review behind the page's back and count what has really been stored.
 * Delays pushed into the service's world keep a request under way while the user goes elsewhere.
 */
import { expect } from 'vitest'
import { seedReviewWork } from '../demo/seed/reviews'
import { comesToRest, fill, pause, tapButton, tapText } from './finger'
import { flow, lookAtOrder, superAdmin } from './harness'

flow(
  'ten reviews are answered at once, but for one that its customer took back',
  async ({ open, service }) => {
    const { reviews } = service.world.merchants[0]!.part(seedReviewWork)
    const page = await open({ as: superAdmin, path: '/my', storage: { reviewsCache: null } })
    await page.getByRole('button', { name: /^顾客评价/ }).tap()
    await pause(page)
    await tapButton(page, '开始使用')
    await page.locator('.review-card').first().waitFor()
    await pause(page)
    await tapButton(page, '近7天')
    await pause(page)
    await tapText(page, '近30天')
    await pause(page)
    await page.getByRole('button', { name: /^筛选/ }).tap()
    await pause(page)
    await tapButton(page, '未回复')
    await tapButton(page, '筛选')
    await page.getByText('共10条评价').waitFor()
    await pause(page)
    await tapButton(page, '批量回复')
    await pause(page)
    await page.getByRole('checkbox', { name: '全选' }).tap()
    // The search and the ticks are kept while the user looks at an order.
    await lookAtOrder(page, service)
    await page.goBack()
    await pause(page)
    await tapButton(page, '批量回复(10)')
    await pause(page)

    const text = '感谢您的支持，我们会继续努力'
    const answered = () => reviews.filter(({ reply }) => reply?.content === text).length
    // The first attempt is made with an empty field, which must be refused with a hint and leave
    // the dialog open.
    await page.getByRole('dialog').getByRole('button', { name: '批量回复' }).tap()
    await page.getByText('请输入回复内容').waitFor()
    const field = page.getByRole('dialog').getByRole('textbox')
    await field.fill(text)
    // The half-written reply is kept, too.
    await lookAtOrder(page, service)
    await page.goBack()
    expect(await field.inputValue()).toBe(text)
    await pause(page)
    const first = await page.locator('.review-card').first().textContent()
    // The review is found through the text of the first card. Empty content has to be skipped,
    // because every string includes the empty one and a wrong review could be taken. It is marked
    // as gone after the ticks were set, so it is still among the ten that are sent, and nine get
    // through.
    reviews.find(({ reply, content }) => !reply && content && first!.includes(content))!.isGone = true
    await page.getByRole('dialog').getByRole('button', { name: '批量回复' }).tap()
    await page.getByText('部分评价回复失败').waitFor()
    expect(answered()).toBe(9)
    await pause(page)
    await tapButton(page, '批量回复')
    // Starting over after the partial failure must begin with no ticks, not with the ten from
    // before.
    await page.getByRole('button', { name: '批量回复(0)' }).waitFor()
  },
)

flow('a reply waits while an order is looked at, and goes out once', async ({ open, service }) => {
  const { reviews } = service.world.merchants[0]!.part(seedReviewWork)
  const page = await open({ as: superAdmin, path: '/plugin/reviews/list' })
  await page.locator('.review-card').first().waitFor()
  await pause(page)
  // `exact` is needed since names match by part, and 批量回复 contains 回复 too.
  await page.getByRole('button', { name: '回复', exact: true }).first().tap()
  const field = page.getByRole('textbox')
  await field.fill('谢谢您写了这么多')
  await lookAtOrder(page, service)
  await page.goBack()
  expect(await field.inputValue()).toBe('谢谢您写了这么多')

  await pause(page)
  // The delay of 2.5 seconds keeps the reply under way while the order is opened.
  service.world.faults.push({ path: '/reviews/submit/', delay: 2500, times: 1 })
  await tapButton(page, '提交')
  await lookAtOrder(page, service)
  const sent = () => reviews.filter(({ reply }) => reply?.content === '谢谢您写了这么多').length
  await expect.poll(sent).toBe(1)
  // A single step back has to end on the list: the reply's form must not come up again once the
  // reply was submitted.
  await page.goBack()
  await page.waitForURL(/reviews\/list$/)
  // Until the reply's page has moved out, it shows the reply as well.
  await comesToRest(page)
  await page.locator('.review-card').getByText('谢谢您写了这么多').waitFor()
})

flow(
  'who leaves an appeal while its picture is uploaded goes on freely, and it arrives',
  async ({ open, service }) => {
    const { reviews } = service.world.merchants[0]!.part(seedReviewWork)
    const appealed = () => reviews.filter(({ appeal_id }) => appeal_id).length
    // At some hours, no bad review that was answered is among the first.
    const reply = { content: '非常抱歉', time: reviews[0]!.time }
    // Makes the first review a bad one that is answered and not yet appealed. This comes before
    // the count below, so that an appeal it may have had is not counted in `before`.
    Object.assign(reviews[0]!, { score: 1, appeal_id: undefined, reply })
    const before = appealed()
    const page = await open({ as: superAdmin, path: '/plugin/reviews/list' })
    const review = page.locator('.review-card', { hasText: '评分1星' }).first()
    await review.waitFor()
    await pause(page)
    await review.getByText('评价申诉').tap()
    await fill(page, '请输入申诉内容', '这位顾客写的是另一家店的蛋糕，我们没有卖过这一款')
    await tapButton(page, '请选择申诉类型')
    await tapText(page, '评价内容与订单无关')
    await tapButton(page, '添加图片')
    const chooser = page.waitForEvent('filechooser')
    await tapText(page, '从手机相册选择')
    await (await chooser).setFiles('src/assets/emoji/emoji_1.png')
    await page.locator('.thumbnail').waitFor()
    await pause(page)
    // Upload and submission are each held up for 2.5 seconds, which leaves time to go back twice
    // before the appeal itself is sent.
    for (const path of ['/upload/image/', '/reviews/reviewAppealSubmit/'])
      service.world.faults.push({ path, delay: 2500, times: 1 })
    await tapButton(page, '提交申诉')
    await page.goBack()
    await page.getByText('正在提交，再按一次返回').waitFor()
    // The wait is set up before the page is left, and awaited once the list is there: the appeal
    // has to go out although its page is gone.
    const sending = page.waitForRequest(/reviewAppealSubmit/)
    await page.goBack()
    await page.waitForURL(/reviews\/list$/)
    await sending
    await page.waitForTimeout(300)
    // The submission is still held up at this point, so a loading sign would show now if the
    // unfinished work blocked the list.
    expect(await page.getByRole('status', { name: '加载中' }).count()).toBe(0)
    await page.getByText('申诉已提交').waitFor()
    expect(appealed()).toBe(before + 1)
  },
)
