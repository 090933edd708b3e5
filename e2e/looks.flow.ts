/*
 * Measures the rendered pages in a browser for faults of layout that no text search would find:
 * hints and buttons that are cut, focus rings that are missing or clipped, parts that overlap. The
 * two measuring helpers run inside the page and return the texts of the offending elements, so an
 * empty list means success and a failure names its culprits. The flows move from screen to screen
 * by setting the hash and wait for a known text before they measure.
 */
import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { customerWrites } from '../demo/chats'
import { flow, superAdmin } from './harness'

/** Texts that can't be read in full: hints longer than their field, buttons that wrap or leave the screen. */
const cutTexts = (page: Page) =>
  page.evaluate(() => {
    // A placeholder has no box that could be measured, so its text is measured on a canvas that is
    // never shown.
    const pen = document.createElement('canvas').getContext('2d')!
    const fields = [...document.querySelectorAll<HTMLInputElement>('input[placeholder], .long textarea')]
    const hints = fields.filter((field) => {
      pen.font = getComputedStyle(field, '::placeholder').font
      // A field without width is hidden and is skipped. One pixel is tolerated: in a field of 200,
      // a hint of 200.6 passes and one of 201.5 is reported.
      return field.clientWidth && pen.measureText(field.placeholder).width > field.clientWidth + 1
    })
    // A range around the content measures the text without the button's padding. At a font size of
    // 16 the limit is 32: one line usually stays below it, two lines exceed it.
    const words = document.createRange()
    const buttons = [...document.querySelectorAll<HTMLElement>('.btn')].filter((button) => {
      words.selectNodeContents(button)
      const { height, right } = words.getBoundingClientRect()
      return right > innerWidth || height > 2 * Number.parseFloat(getComputedStyle(button).fontSize)
    })
    return [...hints.map(({ placeholder }) => placeholder), ...buttons.map(({ innerText }) => innerText)]
  })

/** Controls that don't show the focus, or show it with a ring that their container may cut off. */
const ringless = (page: Page) =>
  page.evaluate(() => {
    const things = [...document.querySelectorAll<HTMLElement>('a, button, [tabindex="0"]')]
    return things
      .filter((thing) => {
        // Focus has to be really given, as the outline is read from the computed style. An element
        // that does not take it, such as a disabled button, is left out by the comparison with the
        // active element.
        thing.focus()
        const { outlineStyle, outlineWidth, outlineOffset } = getComputedStyle(thing)
        // How far the ring reaches beyond the edge. A width of 2 with an offset of -2 gives 0 and
        // passes; with an offset of 0 it gives 2 and is reported.
        const reach = Number.parseFloat(outlineWidth) + Number.parseFloat(outlineOffset)
        return document.activeElement === thing && (outlineStyle === 'none' || reach > 0)
      })
      .map(({ className, innerText }) => `${className} ${innerText}`)
  })

flow('whoever goes by keyboard sees where he is', async ({ open }) => {
  const page = await open({ as: superAdmin, path: '/my' })
  for (const [path, shown] of [
    ['/my', '点击前往配送充值中心'],
    ['/goods/list', '改价'],
    ['/setting/base', '扫码盒子'],
    ['/my', '点击前往配送充值中心'],
  ] as const) {
    await page.evaluate((hash) => void (location.hash = hash), path)
    await page.getByText(shown).first().waitFor()
    // After a key press the browser treats focus given by a script like focus from the keyboard,
    // so styles for :focus-visible apply.
    await page.keyboard.press('Tab')
    expect(await ringless(page), path).toEqual([])
  }
})

const phones = [
  { name: 'a small phone', viewport: { width: 320, height: 568 }, text: 16 },
  { name: 'a large text size', viewport: { width: 390, height: 844 }, text: 21 },
]

flow.for(phones)('all can be read on $name', async ({ viewport, text }, { open, service }) => {
  const [order] = service.world.merchants[0]!.orders
  const screens = {
    '/my': '账号管理',
    '/wallet': '流水明细',
    '/account/form': '登录密码',
    '/goods/form': '短标题',
    '/order/form': '预定人',
    [`/order/detail?orderId=${order!.id}`]: '更多',
  }
  const page = await open({ as: superAdmin, path: '/my', context: { viewport } })
  const browser = await page.context().newCDPSession(page)
  // Changes the browser's own standard text size, as a user's setting would. This needs the
  // DevTools protocol and so a Chromium browser.
  await browser.send('Page.setFontSizes', { fontSizes: { standard: text } })
  const root = await page.evaluate(() => getComputedStyle(document.documentElement).fontSize)
  // The root size must follow that setting: 16 gives 20px, 21 gives 26.25px. Otherwise the checks
  // below would run at the usual size.
  expect(root).toBe(`${text * 1.25}px`)
  for (const [path, shown] of Object.entries(screens)) {
    await page.evaluate((hash) => void (location.hash = hash), path)
    await page.getByText(shown, { exact: true }).first().waitFor()
    // Polled, since the layout may still settle after the text has appeared.
    await expect.poll(() => cutTexts(page), { message: path }).toEqual([])
    // The title bar keeps its height: the phone's native views begin right below it.
    expect((await page.locator('.qvr-navbar').first().boundingBox())!.height).toBe(50)
  }

  // A long shop name doesn't cover the icon beside it.
  const confirmed = service.world.merchants[0]!.orders.find(({ status }) => status === 'confirm')!
  Object.assign(confirmed, { channel: { name: '青禾QingheBakeryWensanRoad', status: 1 }, source_sn: '58' })
  await page.evaluate((hash) => void (location.hash = hash), `/order/delivery?orderId=${confirmed.id}`)
  const parts = [page.getByText('青禾QingheBakery'), page.locator('.delivery-header .icon-button')]
  const gap = async () => {
    const [name, icon] = await Promise.all(parts.map((part) => part.boundingBox()))
    // The space between the end of the name and the icon. An icon at 280 beside a name that starts
    // at 20 and is 250 wide leaves 10; a negative number means that they overlap.
    return icon!.x - name!.x - name!.width
  }
  await expect.poll(gap).toBeGreaterThanOrEqual(0)

  const { user_id } = customerWrites(service.world.merchants[0]!, { channel_tag: 'velmora', content: '在吗' })
  await page.evaluate((hash) => void (location.hash = hash), `/message/im?user_id=${user_id}`)
  await page.locator('.msg-item').first().waitFor()
  const field = page.getByPlaceholder('输入消息')
  const height = () => field.evaluate(({ scrollHeight }) => scrollHeight)
  // The height of the empty field is the measure for one line. With text in it the send button
  // appears, and the message must still fit on that line.
  const line = await height()
  await field.fill('您好，马上送到')
  await page.getByRole('button', { name: '发送' }).waitFor()
  expect(await height()).toBe(line)
})
