/*
 * Flows over the picker, calendar, upload and drag examples of kit.html. Most find their place
 * through row(), the cell with a given title, which also shows the value chosen. Gestures need
 * points on the screen, which centre() measures from an element's box, so whatever is measured
 * must be standing still.
 */
import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { drag } from './finger'
import { flow, superAdmin } from './harness'

/**
 * Exact, since the title 时间 is also part of 设置时间.
 */
const row = (page: Page, title: string) =>
  page.locator('.qvr-cell').filter({ has: page.getByText(title, { exact: true }) })

/**
 * Gives the middle of the element in screen coordinates. The element must be visible and unique: a
 * hidden one has no box, and several matches make the locator throw.
 */
async function centre(page: Page, selector: string) {
  const box = (await page.locator(selector).boundingBox())!
  return { x: box.x + box.width / 2, y: box.y + box.height / 2 }
}

flow('choices come back from lists, grids and wheels', async ({ open, service }) => {
  const page = await open({ path: '/login' })
  await page.goto(`${service.url}/kit.html#/pickers`)
  // A picker is finished only when its value is in the row and its dialog has gone; otherwise the
  // next steps could hit the old dialog.
  async function answer(title: string, text: string) {
    await row(page, title).getByText(text).waitFor()
    await page.getByRole('dialog').waitFor({ state: 'detached' })
  }

  await row(page, '单选并搜索').tap()
  await page.getByPlaceholder('输入名称进行搜索').fill('中关村')
  // The filter has taken effect once the 海淀 options are gone. Counting before that would pick from
  // the full list.
  await page.getByRole('option', { name: '海淀' }).first().waitFor({ state: 'detached' })
  await page.getByRole('option').nth(2).tap()
  await answer('单选并搜索', '{"key":7,"label":"中关村店 8"}')

  await row(page, '多选').tap()
  await page.getByRole('checkbox', { name: '中关村店 5' }).tap()
  // Without exact, names with further digits after the 1 would match as well.
  await page.getByRole('checkbox', { name: '海淀五道口店 1', exact: true }).tap()
  await page.getByRole('button', { name: '确定' }).tap()
  await answer('多选', '[3,1]')

  await row(page, '设置时间').tap()
  await page.getByPlaceholder('其他时间').fill('07')
  // Confirmed without a type, the sheet shows a hint and stays open, and the 07 typed before is
  // still part of the final answer.
  await page.getByRole('button', { name: '确认' }).tap()
  await page.getByText('请选择时间类型').waitFor()
  await page.getByRole('button', { name: '期望送达时间' }).tap()
  await page.getByRole('button', { name: '确认' }).tap()
  await answer('设置时间', '"value":"07","typeVal":2')

  await row(page, '时间').tap()
  // Lets the sheet finish opening before the wheel's centre is measured.
  await page.waitForTimeout(400)
  await drag(page, await centre(page, '.van-picker-column >> nth=1'), { y: -88 }, { rests: true })
  await page.getByRole('button', { name: '确定' }).tap()
  await answer('时间', '"08:32"')

  await row(page, '操作').tap()
  await page.getByRole('button', { name: '取消' }).tap()
  await answer('操作', '没有选择')
})

flow('a range of days is picked in the calendar', async ({ open, service }) => {
  const page = await open({ path: '/login' })
  await page.goto(`${service.url}/kit.html#/calendar`)
  await page.getByRole('button', { name: '自定义' }).first().tap()
  const sheet = page.getByRole('dialog')
  await sheet.getByText(/年\d+月/).tap()
  await sheet.getByRole('button', { name: '2024' }).tap()
  // The days are tapped in reverse, 20 before 9, and the range must still run from 9 to 20.
  await sheet.getByRole('button', { name: '20', exact: true }).tap()
  await sheet.getByRole('button', { name: '9', exact: true }).tap()
  await page.getByRole('button', { name: /^\d+\/9至\d+\/20$/ }).waitFor()
  // The month is left open, as it is whichever one the calendar showed.
  expect(await row(page, '范围').innerText()).toMatch(/2024-\d\d-09 至 2024-\d\d-20/)
})

flow('pictures are held until the form is saved, or uploaded at once', async ({ open, service }) => {
  const page = await open({ as: superAdmin, path: '/login' })
  await page.goto(`${service.url}/kit.html#/upload`)
  const pictures = page.locator('.picture-grid').first().locator('img')
  // The screenshot supplies the bytes of a real picture for the three named files.
  const buffer = await page.screenshot()
  const files = ['a.png', 'b.png', 'c.png'].map((name) => ({ name, mimeType: 'image/png', buffer }))

  await page.getByLabel('添加图片').first().tap()
  // Listening and tapping start together, so the chooser's event can't be missed.
  const [album] = await Promise.all([
    page.waitForEvent('filechooser'),
    page.getByText('从手机相册选择').tap(),
  ])
  await album.setFiles(files)
  await pictures.nth(2).waitFor()
  expect(await pictures.count()).toBe(3)

  const [chooser] = await Promise.all([page.waitForEvent('filechooser'), page.getByText('上传图片').tap()])
  await chooser.setFiles(files[0]!)
  // An address in the row without saving proves the immediate upload.
  await row(page, '地址').getByText('/upload/files/').waitFor()
})

flow('rows move by their handle only, each within its list', async ({ open, service }) => {
  const page = await open({ path: '/login' })
  await page.goto(`${service.url}/kit.html#/drag`)
  const titles = () => page.locator('.qvr-cell .title').allInnerTexts()
  await row(page, '饮料').waitFor()
  const before = await titles()

  await drag(page, await centre(page, '.qvr-cell .title >> nth=0'), { y: 200 }, { rests: true })
  // A drag that starts on the title must change nothing.
  expect(await titles()).toEqual(before)

  const moved = ['热销', '金枪鱼三明治', '柠檬茶', '招牌鸡腿饭']
  // Compares the first four titles as joined text, because two arrays are never identical.
  const until = async () => String((await titles()).slice(0, 4)) === String(moved)
  await drag(page, await centre(page, '.drag-handle >> nth=1'), { y: 500 }, { until })
  await page.getByText('拖动 1 次').waitFor()
  // The dragged row ends fourth, behind 柠檬茶, so it is still in its own list.
  expect((await titles()).slice(0, 4)).toEqual(moved)
})
