/*
 * Drives the delivery pickers of the kit page by touch: a row opens a sheet, the sheet is
 * answered, and the row then has to show the picked value as text. The long flow runs in a browser
 * whose fake camera plays a film of one QR code, made before launch. The short flow uses the
 * harness's own browser, where the camera cannot be opened.
 */
import { rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { chromium } from 'playwright-core'
import { expect, inject } from 'vitest'
import { filmCodes } from './film'
import { flow, superAdmin } from './harness'

/** The phone's camera looks at a courier's code. */
const scan = flow.extend({
  browser: [
    async ({}, use) => {
      // The process id keeps test processes that run side by side from overwriting each other's
      // film.
      const film = join(tmpdir(), `quelvor-courier-${process.pid}.y4m`)
      await filmCodes(film, [['QRCode', 'https://courier.example/?CUIDCode=AB12&t=1']])
      const camera = ['--use-fake-device-for-media-stream', '--use-fake-ui-for-media-stream']
      const args = [...camera, `--use-file-for-fake-video-capture=${film}`]
      const browser = await chromium.launch({ executablePath: inject('browser'), args })
      // The film has to exist for as long as the browser may play it, so it is removed after the
      // close.
      await use(browser)
      await browser.close()
      rmSync(film)
    },
    { scope: 'worker' },
  ],
})

scan('what a dispatch needs is picked, typed and scanned', async ({ open, service }) => {
  const page = await open({ as: superAdmin, path: '/pc' })
  await page.goto(`${service.url}/kit.html#/deliveryPickers`)
  const row = (title: string) =>
    page.locator('.qvr-cell').filter({ has: page.getByText(title, { exact: true }) })
  const sheet = page.getByRole('dialog')
  const button = (name: string) => sheet.getByRole('button', { name, exact: true })
  // Waiting for the sheet to leave the page matters as much as the text: a closing sheet could
  // catch the next row's tap.
  async function answer(title: string, text: string) {
    await row(title).getByText(text).waitFor()
    await sheet.waitFor({ state: 'detached' })
  }

  await row('没有重量').tap()
  await button('确认').tap()
  await answer('没有重量', '2')

  await row('小费').tap()
  await page.getByPlaceholder('其它金额').tap()
  // The amount is a number, so "015" comes back as 15, while the pickup code further down is text
  // and keeps the zero of "0123".
  await page.keyboard.type('015')
  await button('确认').tap()
  await answer('小费', '{"amount":15,"platform":""}')

  await row('时间').tap()
  await sheet.getByText('明天').tap()
  await sheet.getByText('00:10').tap()
  await answer('时间', '{"date":"明天","time":"00:10"}')

  await row('自提码').tap()
  await page.getByPlaceholder('请填写自提码').fill('0123')
  await button('确认').tap()
  await answer('自提码', '{"text":"0123"}')

  await row('备注').tap()
  // After 删除备注 a tap on a remark removes it instead of choosing it, so 蛋糕请平放 is gone when the
  // sheet opens again, although the sheet was left by closing it.
  await button('到店报尾号').tap()
  await button('删除备注').tap()
  await button('蛋糕请平放').tap()
  await sheet.getByLabel('关闭').tap()
  await page.getByRole('button', { name: '确定' }).tap()
  await answer('备注', 'close')
  await row('备注').tap()
  // count() does not wait, so a remark that stays must be visible before the missing one is
  // counted.
  await button('到店报尾号').waitFor()
  expect(await button('蛋糕请平放').count()).toBe(0)
  await button('取消').tap()

  await row('达达骑手').tap()
  await button('扫码派单').tap()
  await answer('达达骑手', '"name":"已指定骑手"')
  await row('扫码').tap()
  await answer('扫码', '"code":"https://courier.example/?CUIDCode=AB12&t=1","format":"qr"')
})

flow('without a camera the scanner says so, and its arrow leads back', async ({ open, service }) => {
  const page = await open({ path: '/login' })
  await page.goto(`${service.url}/kit.html#/deliveryPickers`)
  await page.getByText('扫码', { exact: true }).tap()
  await page.getByText('无法打开摄像头，请检查相机权限').waitFor()
  await page.getByRole('dialog').getByLabel('返回').tap()
  await page.getByText('close').waitFor()
})
