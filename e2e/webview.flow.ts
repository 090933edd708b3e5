/*
 * These flows check how the client lives with a foreign page in an iframe: how steps back run
 * through both, and what the framed page can do to the client. The framed page shares the tab's
 * history, so its own navigation adds entries that the client has to step through or pass over.
 * Where something must not happen, the flow waits a fixed time before it looks at the address or
 * the text.
 */
import { expect } from 'vitest'
import { flow, goTo, superAdmin } from './harness'

flow.for(['a new', 'an older'])(
  'in %s browser the page of a web site steps through what was visited in it, then back to the client',
  async (age, { open }) => {
    const page = await open({ path: '/login' })
    if (age === 'an older') {
      // An init script takes effect only on the next load, hence the reload after it.
      await page.addInitScript(() => Object.defineProperty(window, 'navigation', { value: undefined }))
      await page.reload()
    }
    // The code is typed as a mark: if it is still there on the return, the login page was kept and
    // not built anew.
    await page.getByPlaceholder('请输入验证码').fill('123456')
    const title = page.locator('.qvr-navbar h1')
    const visitTwoPages = async () => {
      await page.getByText('《沃岚隐私政策》').click()
      await title.getByText('沃岚隐私政策').waitFor()
      const body = page.frameLocator('iframe').locator('body')
      // The iframe navigates by itself, which adds an entry to the history of the tab.
      await body.evaluate(() => location.assign('/demo/site/help/page/?id=56'))
      await title.getByText('联系客服').waitFor()
    }
    const isBack = async () => {
      await title.waitFor({ state: 'detached' })
      await page.waitForURL(/#\/login$/)
      expect(await page.getByPlaceholder('请输入验证码').inputValue()).toBe('123456')
    }

    await visitTwoPages()
    await page.evaluate(() => history.back())
    await title.getByText('沃岚隐私政策').waitFor()
    await page.evaluate(() => history.back())
    await isBack()

    await visitTwoPages()
    // Closing has to pass over both visited pages at once, where the steps above took two.
    await page.getByLabel('关闭').click()
    await isBack()
  },
)

flow('a browser page that was loaded anew can be left', async ({ open }) => {
  const page = await open({ path: '/login' })
  await page.getByText('《沃岚隐私政策》').click()
  await page.locator('.qvr-navbar').getByText('沃岚隐私政策').waitFor()
  await page.reload()
  // After a reload the client no longer opens the address, but the way back must still work.
  await page.getByText('无法打开该地址').waitFor()
  await page.getByLabel('返回').click()
  await page.getByPlaceholder('请输入验证码').waitFor()
})

flow(
  'a step back that passes over one leads out of the browser page, and no further',
  async ({ open, service }) => {
    const page = await open({ as: superAdmin, path: '/about' })
    await page.locator('.qvr-page').waitFor()
    await goTo(page, '/pc')
    await goTo(page, { path: '/webview', query: { url: `${service.url}/demo/site/help/page/?id=56` } })
    const browser = page.locator('iframe')
    await browser.waitFor()
    // The history holds /about, /pc and the web page, so two steps aim at /about. The client has
    // to end on /pc all the same.
    await page.evaluate(() => history.go(-2))
    await browser.waitFor({ state: 'detached' })
    await page.waitForTimeout(300)
    expect(page.url()).toMatch(/#\/pc$/)
  },
)

flow.for(['/webview', '/decorate'])(
  'a web page at %s cannot put a false login in the place of the client',
  async (path, { open, service }) => {
    const page = await open({ as: superAdmin, path: '/about' })
    await page.locator('.qvr-page').waitFor()
    await goTo(page, { path, query: { url: `${service.url}/demo/site/help/page/?id=56` } })
    const body = page.frameLocator('iframe').locator('body')
    await body.getByText('客服').first().waitFor()
    await body.evaluate(() => {
      try {
        // The browser may throw here or just ignore the assignment, so the address is checked
        // afterwards in either case.
        top!.location.href = '/demo/site/login'
      } catch {
        // The web page may not change the client's address.
      }
    })
    await page.waitForTimeout(500)
    expect(page.url()).toContain(`#${path}`)
  },
)

flow('a web page that opens an app stays where it is', async ({ open, service }) => {
  const page = await open({ as: superAdmin, path: '/about' })
  await page.locator('.qvr-page').waitFor()
  await goTo(page, { path: '/webview', query: { url: `${service.url}/demo/site/help/page/?id=56` } })
  const body = page.frameLocator('iframe').locator('body')
  await body.getByText('客服').first().waitFor()
  await body.evaluate(() => location.assign('someapp://pay'))
  await page.waitForTimeout(500)
  // The text is still there, so the attempt to open the app has not replaced the framed page.
  expect(await body.innerText()).toContain('客服')
})
