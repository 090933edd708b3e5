import { source, type AxeResults, type NodeResult } from 'axe-core'
import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { tokens } from '../src/styles/tokens'
import { pause, tapText } from './finger'
import { flow, superAdmin } from './harness'

/** These colours are prescribed, although they have too little contrast with white. */
const prescribed = [tokens.primary, tokens.warning, tokens.danger]

function isPrescribed({ any: [check] }: NodeResult) {
  const { fgColor, bgColor } = (check?.data ?? {}) as { fgColor?: string; bgColor?: string }
  return prescribed.some((colour) => colour === fgColor || colour === bgColor)
}

/** Controls that can be tapped, but not reached by keyboard. Runs on the page. */
const unreachable = () =>
  [...document.querySelectorAll<HTMLElement>('[role]')]
    .filter((thing) => /^(button|checkbox|radio|switch|option|link|tab|menuitem)$/.test(thing.role!))
    .filter((thing) => thing.tabIndex < 0 && thing.checkVisibility())
    .map((thing) => `keyboard: ${thing.outerHTML.slice(0, 200)}`)

/** Fields with text so small that iPhones zoom in on them, and the page no longer fits. Runs on the page. */
const zooming = () =>
  [...document.querySelectorAll<HTMLElement>('input, textarea, [contenteditable]')]
    .filter((field) => !field.matches('[type="checkbox"], [type="file"]'))
    .filter((field) => Number.parseFloat(getComputedStyle(field).fontSize) < 16)
    .map((field) => `below 16 px: ${field.outerHTML.slice(0, 200)}`)

/** Faults for people who use a screen reader or the keyboard, or who see badly. */
async function faultsOf(page: Page) {
  // Waits for the end of all animations: texts that are still fading in have too little contrast.
  await page.waitForFunction(() => document.querySelectorAll('#app > .router-view').length === 1)
  await page.evaluate(async () => {
    // New elements start to fade in two frames later.
    for (let frame = 0; frame < 2; frame++) await new Promise(requestAnimationFrame)
    const moving = document.getAnimations().filter(({ effect }) => effect?.getTiming().iterations === 1)
    await Promise.allSettled(moving.map(({ finished }) => finished))
  })
  await page.evaluate(source)
  const { violations } = await page.evaluate<AxeResults>('axe.run({ resultTypes: ["violations"] })')
  const found = violations.flatMap(({ id, nodes }) =>
    nodes
      .filter((node) => id !== 'color-contrast' || !isPrescribed(node))
      .map(({ html, failureSummary }) => `${id}: ${html.slice(0, 200)} ${failureSummary}`),
  )
  return [...found, ...(await page.evaluate(unreachable)), ...(await page.evaluate(zooming))]
}

interface Screen {
  path: string
  /** Selector of an element that is there once the screen is complete. */
  ready: string
  /** Opens a page, sheet or dialog from the screen. */
  act?: (page: Page) => Promise<unknown>
  opened?: string
}

const screens: Screen[] = [
  { path: '/', ready: '.order-item' },
  {
    path: '/',
    ready: '.order-item',
    act: (page) => page.locator('.order-item .card-header').first().tap(),
    opened: '.order-detail .detail-rows button',
  },
  { path: '/order/form', ready: 'text=收货信息' },
  { path: '/goods/list', ready: '.goods-card' },
  { path: '/goods/form', ready: 'text=保存并同步' },
  { path: '/goods/strategy/edit', ready: 'input[type="number"]' },
  { path: '/order/search', ready: '[type="search"]' },
  { path: '/stock/index', ready: '.goods-card' },
  { path: '/message', ready: '.scroll-row' },
  {
    path: '/setting/base',
    ready: '.qvr-switch.on',
    act: (page) => tapText(page, '订单列表送达时间展示'),
    opened: '[role="option"]',
  },
  { path: '/my', ready: 'text=基本设置' },
  { path: '/channel', ready: '.channel-card' },
  {
    path: '/setting/base',
    ready: '.qvr-switch.on',
    act: (page) => page.getByRole('switch', { name: '预约单分开展示' }).tap(),
    opened: '[role="alertdialog"]',
  },
  { path: '/setting/notify', ready: 'text=设置时长' },
  { path: '/juhe/guide', ready: 'text=合作品牌' },
]

flow(
  'people who hear a screen, see it badly or use keys find their way',
  { timeout: 180_000 },
  async ({ open }) => {
    const faults: Record<string, string[]> = {}
    const check = async (page: Page, name: string) => {
      const found = await faultsOf(page)
      if (found.length) faults[name] = found
    }
    const login = await open({ path: '/login' })
    await login.getByPlaceholder('请输入手机号').waitFor()
    await check(login, '/login')

    const page = await open({ as: superAdmin })
    for (const { path, ready, act, opened = '' } of screens) {
      await page.evaluate((hash) => void (location.hash = hash), path)
      await page.locator(ready).first().waitFor()
      if (act) {
        await pause(page)
        await act(page)
        await page.locator(opened).first().waitFor()
      }
      await check(page, `${path} ${opened}`)
    }
    expect(faults).toEqual({})
  },
)

flow('a setting is changed by keyboard, and a guide can be read and passed', async ({ open }) => {
  const page = await open({ as: superAdmin, path: '/setting/base' })
  const row = page.getByRole('button', { name: '订单列表送达时间展示' })
  await row.waitFor()
  const isFocused = () => row.evaluate((element) => element === document.activeElement)
  for (let key = 0; key < 10 && !(await isFocused()); key++) await page.keyboard.press('Tab')
  await page.keyboard.press('Enter')
  const sheet = page.getByRole('dialog', { name: '订单列表送达时间展示' })
  // The open sheet has taken the focus from the row; once closed, it gives the focus back.
  await expect.poll(() => sheet.evaluate((box) => box === document.activeElement)).toBe(true)
  await sheet.getByRole('option', { name: '展示预计发货时间/下单时长' }).press('Space')
  await sheet.waitFor({ state: 'detached' })
  await row.getByText('展示预计发货时间/下单时长').waitFor()
  expect(await isFocused()).toBe(true)

  const hub = await open({ as: superAdmin, path: '/my', storage: { guideInfo: null } })
  const guide = hub.locator('.guide-overlay')
  await guide.getByText('知道了').waitFor()
  // The client handles keys only from a moment after its first page has appeared.
  await expect.poll(() => hub.keyboard.press('Enter').then(() => guide.count())).toBe(0)
})
