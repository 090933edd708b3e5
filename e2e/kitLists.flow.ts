/*
 * Flows over the list and field examples of kit.html. The list flows drag and swipe, then poll the
 * number of rows or compare row positions, because pages load some time after a gesture. Faults
 * planted in the service's world and the requests seen by the page show when the list asks the
 * service. The last flow checks what fields hold after typing, clearing and leaving them.
 */
import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { drag } from './finger'
import { flow } from './harness'

const middle = { x: 195, y: 500 }
/**
 * Ends at y 100, which moves the list on towards its next page.
 */
const up = (page: Page, rests = false) => drag(page, middle, { y: -400 }, { rests })
/** The mask takes every touch while something loads. */
const idle = (page: Page) => page.getByRole('status').waitFor({ state: 'detached' })
const selected = (page: Page) => page.getByRole('tab', { selected: true }).first().innerText()

flow(
  'a paged list reloads when pulled down and asks again for a page that failed',
  async ({ open, service }) => {
    const page = await open({ path: '/login' })
    await page.goto(`${service.url}/kit.html#/lists`)
    const rows = page.getByRole('tabpanel').first().locator('.scroll-row')
    const count = (number: number) => expect.poll(() => rows.count()).toBe(number)
    // One page is ten rows, and the next is not loaded before a swipe.
    await count(10)

    // Fails one request for rows. It is planted after the first page has arrived, so the second
    // page meets it.
    service.world.faults.push({ path: '/kit/rows/', errno: 2, message: '服务繁忙', times: 1 })
    await up(page, true)
    await page.getByText('服务繁忙').waitFor()
    await count(10)
    await up(page, true)
    await count(20)
    // Row 11 at index 10 shows that the retry fetched the failed page and not the one after it.
    expect(await rows.nth(10).innerText()).toContain('海盐可颂 11')

    for (let times = 0; times < 5; times++) await drag(page, { x: 195, y: 300 }, { y: 500 })
    // Five long drags lead back to the top; the first row below y 90 confirms it before the pull
    // that reloads.
    await expect
      .poll(() =>
        rows
          .first()
          .boundingBox()
          .then((box) => box!.y > 90),
      )
      .toBe(true)
    await drag(page, { x: 195, y: 300 }, { y: 100 })
    // The reload drops the second page, so twenty rows become ten.
    await count(10)
  },
)

flow('pages are swiped, and a list is found again where it was left', async ({ open, service }) => {
  const page = await open({ path: '/login' })
  await page.goto(`${service.url}/kit.html#/lists`)
  await page.getByText('海盐可颂 1').first().waitFor()
  await idle(page)
  await drag(page, middle, { x: -250 })
  await expect.poll(() => selected(page)).toContain('千行')

  for (let times = 0; times < 4; times++) await up(page, true)
  // Positions are compared exactly, so the list must have stopped moving.
  await page.waitForTimeout(200)
  // Takes the rows in a band of the screen, y 300 to 600, whose text starts with 第, with their
  // rounded heights.
  const places = () =>
    page
      .locator('.scroll-row')
      .evaluateAll((rows) =>
        rows
          .map((row) => ({ text: row.textContent, y: Math.round(row.getBoundingClientRect().y) }))
          .filter(({ text, y }) => text?.startsWith('第') && y > 300 && y < 600),
      )
  const before = await places()
  await page.touchscreen.tap(100, before[1]!.y + 30)
  await page.getByText('返回列表').tap()
  await page.getByRole('tab').first().waitFor()
  // No polling here: the place must be right as soon as the tabs show.
  expect(await places()).toEqual(before)
})

flow('a search list asks the service once typing has paused', async ({ open, service }) => {
  const page = await open({ path: '/login' })
  await page.goto(`${service.url}/kit.html#/lists`)
  await page.getByRole('tab', { name: '搜索' }).tap()
  await page.getByText('在服务端搜索').tap()
  const list = page.getByRole('dialog')
  // Once these rows are shown, the opening request is over and won't be counted below.
  await list.getByText('桂花乌龙慕斯 2').waitFor()

  const asked: string[] = []
  page.on('request', (request) => request.url().includes('/kit/rows/') && asked.push(request.postData()!))
  await list.getByRole('searchbox').pressSequentially('草莓 6', { delay: 30 })
  await list.getByRole('searchbox').fill('草莓')
  await list.getByText('草莓奶油蛋糕 6 寸 45').waitFor()
  // Four keys and one replacement in quick succession end in a single request.
  expect(asked).toHaveLength(1)
  await list.getByText('草莓奶油蛋糕 6 寸 45').tap()
  await list.waitFor({ state: 'detached' })
})

flow('fields keep what is typed, pasted and cleared', async ({ open, service }) => {
  const page = await open({ path: '/login' })
  await page.goto(`${service.url}/kit.html#/fields`)
  const name = page.getByLabel('预定人')
  await name.tap()
  await page.getByLabel('清空').tap()
  expect(await name.inputValue()).toBe('')
  // The field keeps the focus although another element was tapped.
  expect(await name.evaluate((input) => input === document.activeElement)).toBe(true)

  const price = page.getByLabel('价格')
  await price.fill('007')
  expect(await price.inputValue()).toBe('007')

  const amount = page.locator('.stepper input').first()
  await amount.tap()
  await amount.fill('')
  await amount.pressSequentially('12')
  // Moves the focus away, so the check sees the value the stepper settles on.
  await page.getByText('长文本').tap()
  expect(await amount.inputValue()).toBe('12')
})
