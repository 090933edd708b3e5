/*
 * Plays through the choice of a delivery address in the order form: on the map, by keyword, by
 * city or from earlier customers. `openMap` leads from the form to the map, and the locators at
 * the top find what the flows compare. Several checks concern timing, where a late reply or an old
 * keyword must not replace what belongs to the present one. Others check that going back leaves
 * the steps beneath intact.
 */
import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { centre, drag, fill, tapButton, tapText } from './finger'
import { flow, goTo, superAdmin } from './harness'

/**
 * Grants the permission beforehand and fixes the position, so that the map doesn't depend on where
 * the tests run.
 */
const context = {
  geolocation: { longitude: 120.1352, latitude: 30.2768 },
  permissions: ['geolocation'],
}
const search = '搜索关键地址信息'
const current = (page: Page) => page.locator('.near .current b')
/**
 * A name given as a string also matches longer names that contain it, hence the first of them.
 */
const suggestion = (page: Page, name: string) =>
  page.locator('.suggestions').getByRole('button', { name }).first()

/** Pinches the map with two fingers, so that it zooms far out. */
async function pinch(page: Page, { x, y }: { x: number; y: number }) {
  // Playwright's own touchscreen taps with one finger, so the two touches are sent through
  // Chromium's DevTools protocol.
  const touch = await page.context().newCDPSession(page)
  // `gap` is each finger's distance from the middle: 160 puts them at x - 160 and x + 160, 320
  // apart. The ids 0 and 1 tell the browser which finger has moved.
  const hold = (type: 'touchStart' | 'touchMove', gap: number) =>
    touch.send('Input.dispatchTouchEvent', {
      type,
      touchPoints: [-gap, gap].map((dx, id) => ({ x: x + dx, y, id })),
    })
  await hold('touchStart', 160)
  // The last step leaves the fingers 20 apart, a sixteenth of the 320 at the start.
  for (const gap of [80, 40, 20, 10]) await hold('touchMove', gap)
  await touch.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
  await touch.detach()
}

async function openMap(page: Page) {
  await tapText(page, '选择地址')
  await current(page).waitFor()
}

flow('the chosen place is the one under the marker', async ({ open, service }) => {
  const page = await open({ as: superAdmin, path: '/order/form', context })
  await openMap(page)
  await fill(page, search, '紫荆花苑')
  await suggestion(page, '紫荆花苑').tap()
  await expect.poll(() => current(page).textContent()).toBe('紫荆花苑')

  // The reply for the map's former place comes after the reply for its present place.
  const map = await centre(page.locator('.view'))
  // With `times: 1` only the next request is slow, so it must be set just before the drag that
  // causes it.
  service.world.faults.push({ path: '/demo/places/', delay: 2500, times: 1 })
  await drag(page, map, { x: 150 }, { rests: true })
  expect(await current(page).count()).toBe(0)
  // Time for the client to ask about this place. Otherwise the slow reply could fall to the
  // request after the next drag.
  await page.waitForTimeout(700)
  await pinch(page, map)
  await drag(page, map, { x: -170, y: -120 }, { rests: true })
  await current(page).waitFor()
  const name = await current(page).textContent()
  expect(name).not.toBe('紫荆花苑')
  // With the 700 ms above, this makes 2700 ms and outlasts the delay of 2500 ms, so the late reply
  // has arrived before the name is compared again.
  await page.waitForTimeout(2000)
  expect(await current(page).textContent()).toBe(name)
  await current(page).tap()
  await page.locator('.my-address').waitFor({ state: 'detached' })
  await page.getByText(name!, { exact: true }).waitFor()
})

flow('the back key closes what lies on top, and help is read without losing the place', async ({ open }) => {
  const page = await open({ as: superAdmin, context })
  await page.locator('article').first().waitFor()
  await goTo(page, '/order/form')
  await fill(page, '填写收货人姓名', '周小满')
  await openMap(page)
  await tapButton(page, '杭州市')
  await page.getByRole('button', { name: '安庆市' }).waitFor()
  await page.goBack()
  await page.getByRole('button', { name: '安庆市' }).waitFor({ state: 'detached' })
  // The back key has closed the list of cities only; the map beneath still names its place.
  await current(page).waitFor()

  await tapButton(page, '杭州市')
  await tapButton(page, '成都市')
  await page.getByText('拖动地图选择准确地址').waitFor()
  await fill(page, search, '文三路304号')
  await tapButton(page, '了解更多')
  await expect.poll(() => page.url()).toContain('webview')
  await page.goBack()
  // The suggestions are back without typing, so the keyword has survived the visit to the help
  // page.
  await suggestion(page, '文华苑').waitFor()
  await page.goBack()
  await suggestion(page, '文华苑').waitFor({ state: 'detached' })
  await tapButton(page, '取消')
  await page.locator('.my-address').waitFor({ state: 'detached' })
  expect(await page.getByPlaceholder('填写收货人姓名').inputValue()).toBe('周小满')
})

flow('an earlier customer is taken over, another one is forgotten', async ({ open }) => {
  const page = await open({ as: superAdmin, path: '/order/form', context })
  await openMap(page)
  await page.getByPlaceholder(search).tap()
  const customers = page.locator('.customer')
  // The comma expression first waits for a customer, because `allTextContents` doesn't wait and
  // would return an empty list.
  const [first, second] = await (await customers.first().waitFor(), customers.locator('b').allTextContents())
  await tapButton(page, '删除常用')
  await customers.first().getByRole('button', { name: '删除' }).tap()
  await tapButton(page, '保存')
  await page.getByText('保存成功').waitFor()

  // While a keyword is typed, addresses can't be deleted: there is no button to save the deletion.
  await tapButton(page, '删除常用')
  await fill(page, search, '文三')
  await page.getByText('地图推荐').waitFor()
  expect(await page.locator('.customer .remove').count()).toBe(0)
  await tapButton(page, '取消')
  await page.getByPlaceholder(search).tap()
  // The search was closed and opened again, so the second customer now comes first because the
  // deletion was saved.
  await expect.poll(() => customers.first().locator('b').textContent()).toBe(second)
  expect(await page.getByText(first!).count()).toBe(0)
  await page.getByText(second!).tap()
  // The text holds name and phone with a blank between them: "Zhou 138" gives "Zhou" and "138".
  const [name, phone] = second!.split(' ')
  expect(await page.getByPlaceholder('填写收货人姓名').inputValue()).toBe(name)
  const typed = await page.getByPlaceholder('填写收货人手机号').inputValue()
  expect(typed.replace(/\s/g, '')).toBe(phone)
})

flow('what is found follows the keyword when another takes its place', async ({ open }) => {
  const page = await open({ as: superAdmin, path: '/order/form', context })
  await openMap(page)
  await page.getByPlaceholder(search).tap()
  await page.locator('.customer').first().waitFor()
  await page.keyboard.insertText('紫荆花苑')
  await suggestion(page, '紫荆花苑').waitFor()
  // One press for each of the four characters of 紫荆花苑, which leaves the field empty for the next
  // keyword.
  for (let left = 4; left; left--) await page.keyboard.press('Backspace')
  await page.keyboard.insertText('文三路304号')
  await suggestion(page, '文华苑').waitFor()
  // Checked only once the new keyword's result is there, when the old one must have gone.
  expect(await suggestion(page, '紫荆花苑').count()).toBe(0)
})
