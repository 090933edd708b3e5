/*
 * Drives the chat settings and the chat report in a browser against a demo service whose world the
 * tests can reach into. The first flow changes switches and a nickname on one page, injects
 * refusals into the service, then opens a second page to see what was really stored. The second
 * narrows the report by shop and period, and checks both the figures shown and the dates that were
 * sent. Each flow depends on the order of its steps, because later checks use what earlier taps
 * left behind.
 */
import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { fill, pause, tapButton, tapText } from './finger'
import { flow, listens, lookAtOrder, superAdmin } from './harness'

/**
 * The title is matched exactly within a cell, and the switch is then looked up inside that cell,
 * so a longer title containing the same words is not hit.
 */
const toggle = (page: Page, title: string) =>
  page
    .locator('.qvr-cell')
    .filter({ has: page.getByText(title, { exact: true }) })
    .getByRole('switch')
const isOn = async (page: Page, title: string) =>
  (await toggle(page, title).getAttribute('aria-checked')) === 'true'

flow('the chat settings are saved one by one, and another phone has them', async ({ open, service }) => {
  const settings = { as: superAdmin, path: '/message/setting' }
  const counter = await open(settings)
  await listens(counter)
  await toggle(counter, '首次提醒').tap()
  await counter.getByText('关闭后新用户消息不再提醒, 确认么?').waitFor()
  await pause(counter)
  await tapButton(counter, '确定')
  await counter.getByText('保存成功').waitFor()

  // The two refusals are spent in order: one on the switch below, one on the first attempt to save
  // the nickname. The third request goes through.
  service.world.faults.push({ path: '/im/saveSetting/', errno: 0, message: '没有权限', times: 2 })
  await pause(counter)
  await toggle(counter, '店铺忙碌时自动回复').tap()
  await tapButton(counter, '确定')
  await counter.getByText('没有权限').waitFor()
  // The refused switch has to end up on again, so the state is polled until it is back.
  await expect.poll(() => isOn(counter, '店铺忙碌时自动回复')).toBe(true)

  const name = '请输入客服昵称'
  await fill(counter, name, '青禾小林')
  // The nickname is typed but not yet saved when the page is left. After the return nothing is
  // filled in again, so the saves below prove that the draft survived.
  await lookAtOrder(counter, service)
  await counter.goBack()
  await pause(counter)
  await tapButton(counter, '保存')
  await counter.getByText('没有权限').waitFor()
  // The form that was refused can be sent again unchanged.
  await tapButton(counter, '保存')
  await counter.getByText('保存成功').waitFor()
  await toggle(counter, 'IM消息').tap()

  const office = await open(settings)
  await expect.poll(() => office.getByPlaceholder(name).inputValue()).toBe('青禾小林')
  expect(await isOn(office, '首次提醒')).toBe(false)
  expect(await isOn(office, '店铺忙碌时自动回复')).toBe(true)
  // This switch holds for one phone alone.
  expect(await isOn(office, 'IM消息')).toBe(false)
  await counter.reload()
  await expect.poll(() => isOn(counter, 'IM消息')).toBe(true)
})

flow('the chat report follows the shop and the period', async ({ open }) => {
  const page = await open({ as: superAdmin, path: '/message/report' })
  const asked: string[] = []
  page.on('request', (request) => {
    // The body is URL-encoded, so it is decoded before the dates are matched. A request without a
    // body is kept as an empty string.
    if (request.url().includes('/report/')) asked.push(decodeURIComponent(request.postData() ?? ''))
  })
  const total = page.locator('.figures b').first()
  const all = Number(await total.innerText())
  await tapText(page, '近7天')
  await page.getByText('员工数据').waitFor()

  await tapButton(page, '全部店铺')
  await fill(page, '搜索渠道名称', '武林')
  const found = page.locator('.drop-list section')
  await expect.poll(() => found.first().getByRole('button').count()).toBe(1)
  await pause(page)
  const shop = await found.first().getByRole('button').innerText()
  await found.first().getByRole('button').tap()
  await page.locator('.shops-title', { hasText: shop }).waitFor()
  await expect.poll(async () => Number(await total.innerText())).toBeLessThan(all)

  await tapText(page, '自定义')
  const calendar = page.getByRole('dialog')
  await pause(page)
  await tapButton(page, '关闭')
  // The figures are still those of the last 7 days.
  await page.getByRole('button', { name: '近7天', pressed: true }).waitFor()
  await pause(page)
  await tapText(page, '自定义')
  // The later day is tapped first on purpose: 9 and then 2 must still give a range from 02 to 09,
  // both on the button and in the request.
  await calendar.getByRole('button', { name: '9', exact: true }).tap()
  await calendar.getByRole('button', { name: '2', exact: true }).tap()
  await page.getByRole('button', { name: /^\d\d\/02-\d\d\/09$/ }).waitFor()
  await expect.poll(() => asked.at(-1)).toMatch(/start_date=\d{4}-\d\d-02&end_date=\d{4}-\d\d-09/)
  await pause(page)
  // Choosing another period releases the custom button, which still keeps its dates as its label.
  await tapText(page, '昨日')
  await page.getByRole('button', { name: /^\d\d\/02-\d\d\/09$/, pressed: false }).waitFor()
})
