import { chromium, type Browser, type BrowserContextOptions, type Page } from 'playwright-core'
import { expect, inject, test } from 'vitest'
import { serveClient } from '../serve'

export type Service = Awaited<ReturnType<typeof serveClient>>

const phone: BrowserContextOptions = {
  viewport: { width: 390, height: 844 },
  deviceScaleFactor: 2,
  hasTouch: true,
  isMobile: true,
  locale: 'zh-CN',
  userAgent:
    'Mozilla/5.0 (Linux; Android 14; Pixel 8) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/140.0 Mobile Safari/537.36',
}

/** What a phone keeps once its user has been here before: consent given, guides seen. */
const seen = {
  privacyPrompt: '1',
  saasPrivacy: { date: '29991231' },
  guideInfo: { version: '3.0', order: true, orderIndex: true, my: true },
  goodsCache: { guide: 1 },
  orderPickCache: { guide: 1 },
  reviewsCache: { guide: 1 },
}

export interface OpenOptions {
  /** Signs in before the first page: an account's name and password. */
  as?: { username: string; password: string }
  /** Path of the first page. */
  path?: string
  /** Further records of the phone's storage; null leaves one out. */
  storage?: Record<string, unknown>
  context?: BrowserContextOptions
}

export const superAdmin = { username: 'demo', password: 'demo123' }

async function signIn(service: Service, account: NonNullable<OpenOptions['as']>) {
  const body = new URLSearchParams({ ...account, cid: 'flow', token: '', uuid: 'flow', v: '6.8.9' })
  const reply = await fetch(`${service.url}/demo/main/login/in/`, { method: 'POST', body })
  const { data, message } = await reply.json()
  if (!data) throw new Error(`Sign-in refused: ${message}`)
  return { accountInfo: { ...data.accountInfo, token: data.token }, merchantInfo: data.merchantInfo }
}

interface Fixtures {
  browser: Browser
  service: Service
  /** Opens the client on a phone of its own; several phones may share one service. */
  open: (options?: OpenOptions) => Promise<Page>
}

/** A browser flow with a demo service of its own. An error on a page fails it. */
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
  open: async ({ browser, service }, use) => {
    const errors: string[] = []
    const closers: (() => Promise<void>)[] = []
    await use(async ({ as, path = '/', storage = {}, context: options } = {}) => {
      const records = { ...seen, ...(as && (await signIn(service, as))), ...storage }
      const localStorage = Object.entries(records)
        .filter(([, value]) => value !== null)
        .map(([name, value]) => ({ name, value: typeof value === 'string' ? value : JSON.stringify(value) }))
      const context = await browser.newContext({
        ...phone,
        ...options,
        storageState: { cookies: [], origins: [{ origin: service.url, localStorage }] },
      })
      closers.push(() => context.close())
      const page = await context.newPage()
      page.setDefaultTimeout(8000)
      page.on('pageerror', (error) => errors.push(String(error.stack ?? error)))
      await page.goto(`${service.url}/#${path}`)
      return page
    })
    for (const close of closers) await close()
    expect(errors, 'errors on the page').toEqual([])
  },
})
