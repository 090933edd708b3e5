/*
 * Drives the order form in a browser and has addresses recognised, first out of a picture, then
 * out of typed or pasted text. Every flow opens its own page as `superAdmin`, acts through the
 * finger helpers and reads the form's fields to see what arrived. The last two flows push a delay
 * into the service's world just before the tap that asks for recognition, so that the user's next
 * steps fall into the waiting time.
 */
import { expect } from 'vitest'
import { drag, pause, tapAgain, tapButton, tapText } from './finger'
import { flow, goTo, superAdmin } from './harness'

flow('an address is read out of the framed part of a picture', async ({ open }) => {
  const page = await open({ as: superAdmin, path: '/order/form' })
  const picture = { name: 'parcel.png', mimeType: 'image/png', buffer: await page.screenshot() }

  await page.getByPlaceholder('填写收货人姓名').waitFor()
  await tapText(page, '图片识别')
  // The wait for the chooser begins before the tap that opens it, since an event that fires
  // earlier would be missed.
  const chooser = page.waitForEvent('filechooser')
  await tapText(page, '从手机相册选择')
  await (await chooser).setFiles(picture)

  const frame = page.locator('.cropper-crop-box')
  const picked = page.locator('.cropper-canvas')
  // The page with the frame has to slide in first.
  await expect.poll(async () => (await frame.boundingBox())?.x).toBeLessThan(60)
  // `closeTo` with one digit allows a difference below 0.05, so the frame may have 0.95 to 1.05 of
  // the picture's width and about 0.28 to 0.38 of its height.
  const [whole, framed] = [(await picked.boundingBox())!, (await frame.boundingBox())!]
  expect([framed.width / whole.width, framed.height / whole.height]).toEqual([
    expect.closeTo(1, 1),
    expect.closeTo(1 / 3, 1),
  ])
  await drag(page, { x: framed.x + 8, y: framed.y + 8 }, { x: 100, y: 40 }, { rests: true })
  // A frame that was moved as a whole would keep its width, so the loss of more than 80 pixels
  // shows that its corner was pulled.
  const smaller = (await frame.boundingBox())!
  expect(framed.width - smaller.width).toBeGreaterThan(80)

  await tapButton(page, '识别内容')
  await page.getByRole('dialog').getByRole('listitem').first().tap()
  await expect.poll(() => page.getByPlaceholder('填写收货人手机号').inputValue()).toBe('13957100688')
  // The door number stands at the end of the address, so the field has to show all lines.
  const door = page.getByPlaceholder('楼号、单元、门牌号等')
  expect(await door.evaluate((box) => [box.scrollHeight - box.clientHeight, box.scrollTop])).toEqual([0, 0])
  await page.getByText('请确认收货地址、电话及收货人名称是否准确').waitFor()
  await page.getByText('图片识别').waitFor()
})

flow('a copied text completes a typed one, and replaces a recognised one', async ({ open }) => {
  const permissions = ['clipboard-read', 'clipboard-write']
  const page = await open({ as: superAdmin, path: '/order/form', context: { permissions } })
  await page.getByPlaceholder('填写收货人手机号').fill('13900139000')
  await page.evaluate(() => navigator.clipboard.writeText('杭州市西湖区文三路 文华苑3幢502室'))
  await tapText(page, '智能粘贴')
  const text = page.locator('.address-recognition textarea')
  await text.fill('李女士')
  await tapButton(page, '粘贴')
  await tapButton(page, '智能识别')
  await page.getByRole('dialog').getByText('文华苑', { exact: true }).tap()
  // The name comes from the typed line and the address from the clipboard. The phone stands in
  // neither, so the number filled in earlier has to stay.
  await expect.poll(() => page.getByPlaceholder('填写收货人姓名').inputValue()).toBe('李女士')
  expect(await page.getByPlaceholder('填写收货人手机号').inputValue()).toBe('13900139000')
  await page.getByRole('dialog').first().waitFor({ state: 'detached' })
  await tapButton(page, '粘贴')
  // The clipboard is still the same, but 李女士 is gone from the box, and the space after 文三路 is
  // dropped.
  await expect.poll(() => text.inputValue()).toBe('杭州市西湖区文三路文华苑3幢502室')
})

flow('the form can be filled in while a text is recognised', async ({ open, service }) => {
  const page = await open({ as: superAdmin })
  await page.locator('article').first().waitFor()
  await goTo(page, '/order/form')
  await tapText(page, '智能粘贴')
  const text = '周小满 13800138000 杭州市西湖区文三路304号文华苑3幢502室'
  await page.locator('.address-recognition textarea').fill(text)
  await pause(page)
  service.world.faults.push({ path: '/order/nlpAddress/', delay: 5000, times: 1 })
  const answer = page.waitForResponse(/nlpAddress/)
  await tapButton(page, '智能识别')
  const phone = page.getByPlaceholder('填写收货人手机号')
  await phone.tap()
  await page.keyboard.type('13900139000')
  // A double tap is no second attempt.
  const { x, y } = (await page.getByRole('button', { name: '保存订单' }).boundingBox())!
  await tapAgain(page, { x: x + 20, y: y + 10 })
  expect(await page.getByText('正在识别收货信息').isVisible()).toBe(true)

  // The answer waits for the picker.
  await pause(page)
  await tapText(page, '期望送达')
  const sheet = page.getByRole('dialog')
  await sheet.waitFor()
  await answer
  // Nothing marks the moment at which a choice fails to appear, so the page gets half a second
  // after the answer before the count.
  await page.waitForTimeout(500)
  expect(await sheet.getByRole('button', { name: '文华苑' }).count()).toBe(0)
  await page.goBack()
  // `sheet` is looked up anew at each use: once the step back has closed the picker, it means the
  // dialog that offers the addresses.
  await sheet.getByRole('button', { name: '文华苑' }).tap()
  await page.getByRole('button', { name: '地址 文华苑' }).waitFor()
  expect(await page.getByPlaceholder('填写收货人姓名').inputValue()).toBe('周小满')
  expect((await phone.inputValue()).replace(/\s/g, '')).toBe('13900139000')
})

flow('a text that was replaced while it was recognised fills in nothing', async ({ open, service }) => {
  const page = await open({ as: superAdmin, path: '/order/form' })
  await tapText(page, '智能粘贴')
  const text = page.locator('.address-recognition textarea')
  await text.fill('周小满 13800138000 杭州市西湖区文三路304号文华苑3幢502室')
  await pause(page)
  // With `times: 1` the second request is not held up, so it can overtake the first.
  service.world.faults.push({ path: '/order/nlpAddress/', delay: 3000, times: 1 })
  const late = page.waitForResponse(/nlpAddress/)
  await tapButton(page, '智能识别')
  await text.fill('沈知秋 13900139000')
  await tapButton(page, '智能识别')
  const name = page.getByPlaceholder('填写收货人姓名')
  await expect.poll(() => name.inputValue()).toBe('沈知秋')
  await late
  await page.waitForTimeout(300)
  expect([await name.inputValue(), await page.getByRole('dialog').count()]).toEqual(['沈知秋', 0])
})
