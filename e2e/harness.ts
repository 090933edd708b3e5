import { chromium, type Browser, type BrowserContextOptions, type Page } from 'playwright-core'
import { expect, inject, test } from 'vitest'
import type { RouteLocationRaw, Router } from 'vue-router'
import { serveClient } from '../demo/serve'
import { comesToRest, pause, tapButton } from './finger'
import { phoneRecords, type Login, type Service } from './phone'

export { superAdmin, type Service } from './phone'

const phone: BrowserContextOptions = {
  viewport: { width: 390, height: 844 },
  deviceScaleFactor: 2,
  hasTouch: true,
  isMobile: true,
  locale: 'zh-CN',
  userAgent:
    'Mozilla/5.0 (Linux; Android 14; Pixel 8) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/140.0 Mobile Safari/537.36',
}

export interface OpenOptions {
  /** The account that is signed in before the first page. */
  as?: Login
  /** Path of the first page. */
  path?: string
  /** Further records for the phone's storage; null removes a usual one. */
  storage?: Record<string, unknown>
  context?: BrowserContextOptions
}

interface Fixtures {
  browser: Browser
  service: Service
  /** Opens the client on a phone of its own; several phones may share one service. */
  open: (options?: OpenOptions) => Promise<Page>
}

/**
 * Prints what a page showed when its flow failed, because the failure may not come again. The console would keep it back
 * if the flow passes when it is repeated.
 */
async function report(page: Page, flow: string) {
  const shown = await page.locator('body').ariaSnapshot().catch(String)
  process.stderr.write(`${flow}\n${page.url()}\n${shown}\n\n`)
}

/** A browser flow with a demo service of its own. An error on a page fails the flow. */
export const flow = test.extend<Fixtures>({
  browser: [
    async ({}, use) => {
      const browser = await chromium.launch({ executablePath: inject('browser') })
      await use(browser)
      await browser.close()
    },
    { scope: 'worker' },
  ],
  service: async ({}, use) => {
    const service = await serveClient(inject('client'))
    await use(service)
    await service.close()
  },
  open: async ({ browser, service, task }, use) => {
    const errors: string[] = []
    const pages: Page[] = []
    const closers: (() => Promise<void>)[] = []
    await use(async ({ as, path = '/', storage, context: options } = {}) => {
      const localStorage = await phoneRecords(service, as, storage)
      const context = await browser.newContext({
        ...phone,
        ...options,
        storageState: { cookies: [], origins: [{ origin: service.url, localStorage }] },
      })
      closers.push(() => context.close())
      const page = await context.newPage()
      pages.push(page)
      page.setDefaultTimeout(20_000)
      page.on('pageerror', (error) => errors.push(error.stack || error.message))
      // The client itself must keep to its content policy; scripts in foreign markup are just blocked.
      page.on('console', (message) => {
        const isForbidden = /^(?!.*inline event handler).*Content Security Policy/.test(message.text())
        if (isForbidden) errors.push(message.text())
      })
      await page.goto(`${service.url}/#${path}`)
      return page
    })
    if (task.result?.state === 'fail') for (const page of pages) await report(page, task.name)
    for (const close of closers) await close()
    expect(errors, 'errors on the page').toEqual([])
  },
})

/** Waits until the phone listens for pushes. */
export const listens = (page: Page) =>
  page.waitForResponse((response) => response.url().includes('/demo/push'))

/** Loses the reply to the next request of this path, which the service carries out. */
export const loseAnswer = (page: Page, path: string) =>
  page.route(
    `**${path}**`,
    async (route) => {
      await route.fetch()
      await route.abort()
    },
    { times: 1 },
  )

/** A notice about an order comes in between, and the user taps it to see the order. */
export async function lookAtOrder(page: Page, service: Service) {
  const { id } = service.world.merchants[0]!.orders[0]!
  service.world.push({ type: 'expect', id, msg: '预约单即将到时' })
  const notice = page.getByText('预约单即将到时')
  await notice.waitFor()
  await pause(page)
  await notice.tap()
  await page.waitForURL(/order\/detail/)
}

/** Chooses a filter or a style of the order list. */
export async function chooseFilter(page: Page, name: string) {
  // The row of messages comes a moment after the list and moves the filters: those take no taps then.
  await page.getByRole('button', { name: /条待处理消息/ }).waitFor()
  await tapButton(page, '更多操作')
  await page.getByRole('menuitem', { name: '筛选订单' }).tap()
  await pause(page)
  await tapButton(page, name)
}

type Root = HTMLElement & { __vue_app__: { config: { globalProperties: { $router: Router } } } }
/** The client's router. */
export const routerOf = (page: Page) =>
  page.evaluateHandle(
    () => document.querySelector<Root>('#root')!.__vue_app__.config.globalProperties.$router,
  )

/** Opens another page, as a tap on a push does, and waits until it takes taps. */
export async function goTo(page: Page, to: RouteLocationRaw) {
  const router = await routerOf(page)
  await router.evaluate(({ push }, place) => push(place).then(() => {}), to)
  await comesToRest(page)
}
