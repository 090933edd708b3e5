import { readFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import { prepareZXingModule, readBarcodes } from 'zxing-wasm/reader'
import { expect } from 'vitest'
import { boxOf, deleteBox, labelText } from '../demo/scanBoxes'
import { filmFlow } from './film'
import { fill, pause, tapButton, tapText } from './finger'
import { goTo, superAdmin } from './harness'

const decoder = fileURLToPath(import.meta.resolve('zxing-wasm/reader/zxing_reader.wasm'))
prepareZXingModule({ overrides: { wasmBinary: readFileSync(decoder).buffer as ArrayBuffer } })

/** The label of a scan box that belongs to the merchant 青禾花坊. */
const label = 'SB26010003'
const frame: Parameters<typeof filmFlow>[0][number] = ['QRCode', labelText(label)]
/** The other code passes quickly. If both stayed equally long, a slow scanner could see that one each time. */
const flow = filmFlow([['EAN13', '6901234567892'], frame, frame, frame, frame])

flow('a scan box is bound by label, joins the network, is renamed and deleted', async ({ open, service }) => {
  const page = await open({ as: superAdmin, path: '/setting/delivery/scan' })
  await page.getByText('使用扫码盒子').waitFor()
  await page.getByRole('switch').tap()
  await tapText(page, '知道了')
  await pause(page)
  await tapText(page, '添加扫码盒子')
  await page.getByText('该盒子已被其他商户绑定').waitFor()

  // Its owner gives it away. A scanner that is opened anew reads the label at once.
  await page.goBack()
  await pause(page)
  const owner = service.world.merchants[1]!
  deleteBox(owner, boxOf(owner, '7001'))
  await tapText(page, '添加扫码盒子')
  await page.getByText('请先输入Wi-Fi名称和密码').waitFor()
  await fill(page, '请输入网络名称', '青禾 2.4G')
  await tapButton(page, '下一步')
  await page.getByText('请输入wifi密码').waitFor()
  await fill(page, '请输入网络密码', '"dian\\pu 88"')
  await tapButton(page, '下一步')

  const code = page.getByRole('img', { name: '配网二维码' })
  // The page with the code has to slide in first.
  await expect.poll(() => code.boundingBox()).toMatchObject({ width: 280, height: 280 })
  expect(page.url()).not.toContain('dian')
  /** Reads the code from the screen, as the scan box does with its camera. */
  const look = async () => {
    const [read] = await readBarcodes(new Uint8Array(await page.screenshot()), { formats: ['QRCode'] })
    return read && [read.ecLevel, read.text]
  }
  const network =
    '{"ssid":"E99D92E7A6BE-20322E3447","pwd":"\\"dian\\\\pu 88\\"","type":1,"event":"wifi_config"}'
  await expect.poll(look).toEqual(['H', network])

  await tapButton(page, '完成')
  const row = page.getByRole('listitem').filter({ hasText: label })
  await row.getByText('已连接').waitFor()

  await goTo(page, '/setting/base/scan?parentName=settingBase')
  await tapButton(page, '在线 扫码盒子')
  await page.getByText('SB-2').waitFor()
  await fill(page, '自定义名称', '后厨扫码盒')
  await tapButton(page, '保 存')
  await tapButton(page, '在线 后厨扫码盒')
  await tapButton(page, '删除')
  await page.getByRole('alertdialog').getByText('确定').tap()
  await page.getByRole('button', { name: '前台扫码盒' }).waitFor()
  expect(await page.getByRole('button', { name: '后厨扫码盒' }).count()).toBe(0)

  await tapText(page, '盒子功能设置')
  await pause(page)
  await tapText(page, '扫码发单')
  await page.locator('.qvr-cell').getByText('扫码发单').waitFor()
})
