/*
 * Checks that the delivery settings take effect on real orders and survive navigation, slow
 * answers and untouched sheets. The flows change settings by touch, then either let a new order
 * arrive in the demo world and look at which companies were called, or compare the stored values
 * with what the page shows. Pauses separate taps that follow a change of page or sheet, so the
 * order of waits, pauses and taps is part of each flow.
 */
import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import * as life from '../demo/orders'
import { createRandom } from '../demo/random'
import { newOrder } from '../demo/seed/orders'
import { seedRemarks } from '../demo/seed/remarks'
import { seedPace } from '../demo/time'
import { pause, tapButton } from './finger'
import { flow, lookAtOrder, superAdmin, type Service } from './harness'

/**
 * The title is matched as a substring, so several rows can fit; callers then narrow the result
 * themselves.
 */
const row = (page: Page, title: string) => page.locator('.qvr-cell').filter({ hasText: title })

/** The first shop gets a new order and confirms it. */
function arrive({ world }: Service) {
  const merchant = world.merchants[0]!
  const own = { channel_tag: 'velmora', shop_id: merchant.shops[0]!.id, is_subscribe: 0, is_picker: 0 }
  const order = newOrder(merchant, createRandom('new'), own)
  life.receiveOrder(merchant, order)
  life.confirmOrder(merchant, order)
  return order
}
/**
 * Company names in the order in which they were called; an empty list means that no courier has
 * been called.
 */
const called = ({ deliveries }: life.DemoOrder) => deliveries.map(({ logistic_name }) => logistic_name)

/** Chooses the courier company for the first shop and saves. */
async function choose(page: Page, provider: string) {
  // The save button marks that the page with the companies has opened; tapping earlier could hit
  // the page before it.
  await page.getByText('保存设置').waitFor()
  await pause(page)
  await page.getByRole('button', { name: provider }).first().tap()
  await tapButton(page, '保存设置')
}

flow(
  'orders go out by themselves once that is switched on, with a provider chosen',
  async ({ open, service }) => {
    service.world.merchants[0]!.part(seedPace).minute = 20
    const page = await open({ as: superAdmin, path: '/setting/delivery' })
    await row(page, '开启自动呼叫配送').tap()
    // Seeing 未设置 first proves that the later 已设置 comes from this save.
    await row(page, '默认配送').getByText('未设置').waitFor()
    await pause(page)
    await row(page, '默认配送').tap()
    await choose(page, '达达秒送')
    await row(page, '默认配送').getByText('已设置').waitFor()

    await pause(page)
    await row(page, '及时单').last().getByRole('switch').tap()
    // The order may arrive only after the switch has been stored, or it would be confirmed under
    // the old setting.
    await page.getByText('设置成功').waitFor()
    const order = arrive(service)
    // The test never dispatches this order itself, so the one call found here was made by the
    // setting.
    await expect.poll(() => called(order)).toEqual(['达达秒送'])

    await page.goBack()
    await row(page, '开启自动呼叫配送').getByText('已开启').waitFor()
  },
)

flow('with one-click dispatch switched on, a card calls the chosen provider', async ({ open, service }) => {
  const merchant = service.world.merchants[0]!
  // The button starts switched off and the list empty, so the one card shown later belongs to the
  // new order.
  merchant.setting.quick_delivery = 0
  merchant.orders.length = 0
  const order = arrive(service)
  const page = await open({ as: superAdmin, path: '/setting/delivery/quick' })
  await pause(page)
  await row(page, '显示按钮').getByRole('switch').tap()
  await page.getByRole('alertdialog').getByText('知道了').tap()
  await pause(page)
  await row(page, '指定发单配送').tap()
  await page.getByText('保存设置').waitFor()
  await pause(page)
  // Selecting all and then clearing the selection leaves a known empty choice. Without it,
  // companies chosen beforehand could be called along with 顺丰同城.
  await tapButton(page, '全选')
  await pause(page)
  await tapButton(page, '取消选中')
  await page.getByRole('alertdialog').getByText('确定').tap()
  await choose(page, '顺丰同城')
  await row(page, '指定发单配送').getByText('已设置').waitFor()
  await pause(page)
  await row(page, '一键发单模式').tap()
  const atOnce = page.getByRole('button', { name: '将选择的多个配送进行同时发单' })
  await atOnce.waitFor()
  await pause(page)
  await atOnce.tap()
  await tapButton(page, '确认')
  await row(page, '一键发单模式').getByText('同时发单').waitFor()

  await page.goto(`${service.url}/#/?status=confirm`)
  await page.getByText('一键下单').waitFor()
  await pause(page)
  await tapButton(page, '一键下单')
  await expect.poll(() => called(order)).toEqual(['顺丰同城'])
  // Sending to the chosen companies at the same time is stored as mode 2.
  expect(merchant.setting.quick_mode).toBe(2)
})

flow(
  'chosen providers outlast a look at an order, and a save that is not waited for shows',
  async ({ open, service }) => {
    const page = await open({ as: superAdmin, path: '/setting/delivery/auto' })
    await row(page, '默认配送').getByText('未设置').waitFor()
    await pause(page)
    await row(page, '默认配送').tap()
    const dada = page.getByRole('button', { name: '达达秒送' }).first()
    await dada.waitFor()
    await pause(page)
    await dada.tap()
    // The tick has not been saved yet. Going to an order and back must therefore keep it within
    // the page itself.
    await lookAtOrder(page, service)
    await page.goBack()
    await dada.waitFor()
    expect(await dada.getAttribute('aria-pressed')).toBe('true')

    // Three seconds without an answer leave room to go back twice while the save is still running.
    service.world.faults.push({ path: '/logistic/setting/', delay: 3000, times: 1 })
    await pause(page)
    await tapButton(page, '保存设置')
    // The first step back only warns that the save is running; the second one really leaves.
    await page.goBack()
    await page.getByText('正在提交，再按一次返回').waitFor()
    await page.goBack()
    // The row still shows the old state because the save is unanswered, and changes by itself once
    // the answer comes.
    await row(page, '默认配送').getByText('未设置').waitFor()
    await row(page, '默认配送').getByText('已设置').waitFor()
  },
)

flow('a confirmed sheet changes the default remark only if its user did', async ({ open, service }) => {
  const remarks = service.world.merchants[0]!.part(seedRemarks)
  const page = await open({ as: superAdmin, path: '/setting/delivery' })
  const text = page.getByPlaceholder('请输入备注信息')
  async function confirm(typed?: string) {
    await row(page, '设置默认备注').tap()
    await text.waitFor()
    await pause(page)
    // Without an argument the text is left alone, which is the case of a user who just confirms.
    if (typed) await text.fill(typed)
    await tapButton(page, '确认')
    await text.waitFor({ state: 'detached' })
    await pause(page)
  }
  await row(page, '设置默认备注').getByText('未设置').waitFor()
  // The remark changes in the world while the page still believes that none is set. Confirming the
  // untouched sheet must not write the page's outdated empty text over it.
  remarks.usual = '先联系顾客'
  await confirm()
  expect(remarks.usual).toBe('先联系顾客')
  await confirm('轻放')
  await expect.poll(() => remarks.usual).toBe('轻放')

  // The page learns the remark only when the sheet is open already.
  service.world.faults.push({ path: '/delivery/defRemark/', delay: 2500, times: 1 })
  await page.reload()
  await row(page, '设置默认备注').tap()
  await text.waitFor()
  // The late answer has now arrived behind a sheet that was opened without it. Confirming that
  // sheet must still not clear 轻放.
  await row(page, '设置默认备注').getByText('已设置').waitFor()
  await tapButton(page, '确认')
  await text.waitFor({ state: 'detached' })
  await pause(page)
  expect(remarks.usual).toBe('轻放')
})
