/*
 * Changes settings in the browser and checks that the order list follows them, on the same phone
 * and on another, and that a refused change is taken back on the screen. The helpers find a
 * setting by its title and read the names of the tabs, which the flows compare before and after a
 * change.
 */
import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { centre, comesToRest, drag, pause, tapButton, tapText as tap } from './finger'
import { flow, listens, superAdmin } from './harness'

/**
 * The title has to match in full: 预约单 is also the start of 预约单分开展示.
 */
const row = (page: Page, title: string) =>
  page.locator('.qvr-cell').filter({ has: page.getByText(title, { exact: true }) })
const tabs = (page: Page) => page.getByRole('tab').allInnerTexts()
/**
 * Cuts off the count at the end, which changes with the orders: '待确认 12' becomes '待确认', and '待配送
 * 99+' becomes '待配送'.
 */
const firstTabs = async (page: Page, count = 3) =>
  (await tabs(page)).slice(0, count).map((text) => text.replace(/\s*\d+\+?$/, ''))

/** Goes from the settings to the order list, as the tab bar does. */
async function toOrders(page: Page) {
  // Changing the hash doesn't reload the client, so the list must follow the new setting without a
  // fresh start.
  await page.evaluate(() => void (location.hash = '#/'))
  await page.locator('.order-item').first().waitFor()
}

flow(
  'the order list has its tabs in the order that was dragged, and gets the former one back',
  async ({ open }) => {
    const page = await open({ as: superAdmin, path: '/setting/base' })
    await tap(page, '状态排序设置')
    const handle = (title: string) => row(page, title).locator('.drag-handle')
    await handle('预约单').waitFor()
    // Positions measured while the page still slides in would send the drag to the wrong place.
    await comesToRest(page)
    const from = await centre(handle('预约单'))
    const to = await centre(handle('待确认'))
    // Ends eight pixels above the target's centre: from 220 to a centre at 100, the way is -128
    // and ends at 92.
    await drag(page, from, { y: to.y - from.y - 8 }, { rests: true })
    // The tabs shown here follow the drag before anything is saved.
    await expect.poll(() => firstTabs(page)).toEqual(['预约单', '待确认', '待配送'])
    await tap(page, '保存设置')
    await tap(page, '确认保存')
    await page.getByText('设置成功').waitFor()
    await toOrders(page)
    await expect.poll(() => firstTabs(page)).toEqual(['预约单', '待确认', '待配送'])

    await page.evaluate(() => void (location.hash = '#/setting/base/orderStatus'))
    await handle('预约单').waitFor()
    await pause(page)
    await tap(page, '恢复默认')
    await tap(page, '确认恢复')
    // The user goes on before the service has replied.
    await toOrders(page)
    await expect.poll(() => firstTabs(page)).toEqual(['待确认', '待配送', '预约单'])
  },
)

flow('what a card shows, and a new tab, follow the settings on every phone', async ({ open }) => {
  const counter = await open({ as: superAdmin, path: '/?status=confirm' })
  // Has to come before the office changes anything, or this phone could miss the news.
  await listens(counter)
  await counter.locator('.order-item').first().waitFor()
  expect(await firstTabs(counter)).toEqual(['待确认', '待配送', '预约单'])
  // Shows that the text isn't there beforehand, so its coming up later is due to the setting.
  expect(await counter.getByText('已下单').count()).toBe(0)

  const office = await open({ as: superAdmin, path: '/setting/base' })
  await tap(office, '订单列表送达时间展示')
  await tap(office, '展示预计发货时间/下单时长')
  await row(office, '订单列表送达时间展示').getByText('展示预计发货时间/下单时长').waitFor()
  await counter.getByText('已下单').first().waitFor()

  await pause(office)
  await row(office, '预约单分开展示').getByRole('switch').tap()
  await tapButton(office, '确定')
  // Without its own tab, 预约单 drops out and 待接单 moves up to third place.
  await expect.poll(() => firstTabs(counter)).toEqual(['待确认', '待配送', '待接单'])
  await toOrders(office)
  expect(await firstTabs(office)).toEqual(['待确认', '待配送', '待接单'])
})

flow('a refused setting never looks saved', async ({ open, service }) => {
  const page = await open({
    as: superAdmin,
    path: '/setting/notify',
    storage: { checkSetting: { index_notify: 1 } },
  })
  // Refuses one submit, so it is called right before the tap it is meant for, and the next try
  // gets through.
  const refuse = () =>
    service.world.faults.push({ path: '/setting/submit/', errno: 0, message: '没有权限', times: 1 })
  const mode = row(page, '订单修改通知')
  await mode.getByText('打印小票').waitFor()
  refuse()
  await mode.tap()
  await pause(page)
  await page.getByRole('option', { name: '电话外呼' }).tap()
  await page.getByText('没有权限').waitFor()
  await mode.getByText('打印小票').waitFor()
  // The sheet stays open, so that the user can try again.
  await page.getByRole('option', { name: '电话外呼' }).tap()
  await mode.getByText('电话外呼').waitFor()

  const voice = row(page, '播放通知语音').getByRole('switch')
  await voice.scrollIntoViewIfNeeded()
  await pause(page)
  refuse()
  await voice.tap()
  await tapButton(page, '确定')
  await page.getByText('没有权限').waitFor()
  // The switch may move before the refusal arrives, so this waits until it stands at on again.
  await expect.poll(() => voice.getAttribute('aria-checked')).toBe('true')
})
