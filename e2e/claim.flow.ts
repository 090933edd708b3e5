/*
 * Takes one finished order through a claim's whole life: filled in, refused for missing pictures,
 * filed, withdrawn, filed again with the reply lost, and paid. The order and the list of claims
 * are objects of the demo service itself, so the flow first shapes the order to suit the form and
 * later reads the outcome from the same list. At the end another claim is withdrawn behind the
 * page's back.
 */
import { expect } from 'vitest'
import { STATUS_AUDIT_ROLLBACK, STATUS_WAIT_AUDITING } from '@/lib/const/claim'
import { sourceId } from '../demo/orderDetail'
import { seedClaims } from '../demo/seed/claims'
import { seedPace } from '../demo/time'
import { comesToRest, pause, fill, tapButton, tapText } from './finger'
import { flow, goTo, loseAnswer, superAdmin } from './harness'

flow('a lost cake is claimed for, the claim withdrawn and filed again', async ({ open, service }) => {
  const merchant = service.world.merchants[0]!
  const claims = merchant.part(seedClaims)
  // An order that already has a claim would upset the checks below, which expect exactly one entry
  // for it.
  const order = merchant.orders.find(
    ({ status, deliveries, id }) =>
      status === 'done' &&
      id.startsWith('e') &&
      deliveries.length === 1 &&
      !claims.some(({ order_id }) => order_id === id),
  )!
  // The form depends on who brought it, and on whose account paid.
  Object.assign(order.deliveries[0]!, { logistic_tag: 'dada', wallet: 'dada' })
  // Nobody is paid more than the order was worth, or for a delivery of long ago.
  order.goods[0]!.goods_price = 20_000
  // Track times are in seconds, hence the division; the last one is set to five days ago.
  order.deliveries[0]!.tracks.at(-1)!.time = Math.floor(Date.now() / 1000) - 5 * 86_400
  const claimed = () => claims.filter(({ order_id }) => order_id === order.id)

  const page = await open({ as: superAdmin, path: `/order/detail?orderId=${order.id}` })
  await tapButton(page, '更多')
  await pause(page)
  await tapText(page, '售后理赔')
  await page.getByText('申请人姓名').waitFor()
  await pause(page)
  await tapText(page, '请选择申请原因')
  await pause(page)
  await page.getByRole('dialog').getByText('物品丢失').tap()
  await pause(page)
  await tapText(page, '请选择物品种类')
  await pause(page)
  await page.getByRole('dialog').getByText('蛋糕').first().tap()
  await pause(page)
  await page.getByPlaceholder('请输入').nth(2).fill('88.5')
  await fill(page, '请说明具体情况', '骑手中途丢失了蛋糕，已给顾客重做')
  await fill(page, '输入支付宝对应的真实姓名', '林青禾')
  await fill(page, '请填写', '13800000001')
  // Sent without pictures on purpose: the form must ask for them and keep what was typed.
  await tapButton(page, '提交理赔')
  await page.getByText('请上传订单截图').waitFor()
  // Every field keeps its add button after a picture, so nth(proof) reaches the next field.
  // Waiting for the thumbnail keeps the rounds from overlapping.
  for (let proof = 0; proof < 3; proof++) {
    await page.getByRole('button', { name: '添加图片' }).nth(proof).tap()
    const chooser = page.waitForEvent('filechooser')
    await pause(page)
    await tapText(page, '从手机相册选择')
    await (await chooser).setFiles('docs/orders.png')
    await expect.poll(() => page.locator('.thumbnail').count()).toBe(proof + 1)
  }
  await tapButton(page, '提交理赔')
  await tapButton(page, '去查看')
  await pause(page)
  const card = page.locator('article.card').filter({ hasText: sourceId(order) })
  await card.getByText('待处理').waitFor()
  // The 88.5 typed in yuan is stored as 8850. The arrays must match in length too: one claim, with
  // one picture in each of the two lists.
  expect(claimed()).toMatchObject([{ amount: 8850, order_proves: [{}], value_proves: [{}] }])

  await card.getByRole('button', { name: '撤销' }).tap()
  await page.getByRole('alertdialog').getByText('确定').tap()
  await page.getByText('撤销成功').waitFor()
  await card.getByText('已撤销').waitFor()
  await pause(page)

  // Changed only now, since the first claim had to stay at 待处理 until it was withdrawn, while the
  // next one is to be paid during the flow.
  merchant.part(seedPace).minute = 200
  await card.getByRole('button', { name: '重新申请' }).tap()
  await page.getByText('申请人姓名').waitFor()
  await pause(page)
  // The form still holds all that was filled in for the withdrawn claim. The reply is lost: who finds the claim in the
  // list has no use for the form any more.
  await loseAnswer(page, '/claim/submit/')
  await tapButton(page, '提交理赔')
  await tapButton(page, '去核对')
  await card.waitFor()
  await comesToRest(page)
  await page.goBack()
  await page.getByText('刚才提交的内容找到了吗？').waitFor()
  await pause(page)
  await tapButton(page, '已找到')
  // Still a single entry, so filing again with a lost reply has not left two claims for the order.
  await expect.poll(() => claimed()).toMatchObject([{ paid: 8850 }])
  await pause(page)
  await page.getByRole('tab', { name: '已完成' }).tap()
  await card.getByText('88.5元').last().waitFor()

  await card.getByText('申请日期').tap()
  await page.getByText('赔付金额（元）').waitFor()
  const other = claims.find(({ status }) => status === STATUS_WAIT_AUDITING)!
  const query = { orderId: other.order_id, deliveryId: other.delivery_id }
  await goTo(page, { name: 'claimDetail', query })
  await page.getByText('待处理').waitFor()
  await pause(page)
  // Another phone withdraws the claim first.
  other.status = STATUS_AUDIT_ROLLBACK
  // The page still offers the button from the state it loaded. The late withdrawal has to end in
  // the true state, with 重新申请 on offer.
  await tapButton(page, '撤销理赔')
  await page.getByRole('alertdialog').getByText('确定').tap()
  await page.getByText('理赔已撤销').waitFor()
  await page.getByRole('button', { name: '重新申请' }).waitFor()
})
