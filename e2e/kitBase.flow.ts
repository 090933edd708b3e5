/*
 * Flows over the rich text, dialog and popup examples of kit.html. example() opens one of them by
 * its hash, after open has brought up a page at /login. The markup flow runs tables of source and
 * expected result through the preview, first with the switch off and then on, while a function
 * exposed to the page records whether anything ran. The others tap through a dialog or sheet and
 * wait for the words that report the outcome.
 */
import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { flow, type Service } from './harness'

async function example(page: Page, service: Service, name: string) {
  await page.goto(`${service.url}/kit.html#/${name}`)
  return page
}

/**
 * Pairs for the switch turned off: links and headings are reduced to their text, and handlers and
 * script addresses lose their attribute.
 */
const short = [
  [
    '<p style="color: red">a<br><em class="em em-value">b</em></p>',
    '<p style="color: red">a<br><em class="em em-value">b</em></p>',
  ],
  ['<script>ran()</script><style>p{}</style>a', 'a'],
  ['<form action="/x"><input value="v">a</form><h1 id="app">b</h1><a href="https://a.example">c</a>', 'abc'],
  ['<p onclick="ran()">a</p>', '<p>a</p>'],
  ['<img src="data:,x" onerror="ran()">', '<img src="data:,x">'],
  ['<img src="javascript:ran()">', '<img>'],
  ['<svg onload="ran()"><script>ran()</script></svg>', ''],
]
/**
 * Pairs for the switch turned on: links stay, but keep an href only if its scheme can't run code.
 */
const documents = [
  ['<h1>a</h1><ul><li>b</li></ul>', '<h1>a</h1><ul><li>b</li></ul>'],
  ['<a href="https://a.example">a</a>', '<a href="https://a.example">a</a>'],
  [
    '<a href="JaVaScRiPt:ran()">a</a><a href="data:text/html,<script>ran()</script>">b</a>',
    '<a>a</a><a>b</a>',
  ],
  ['<iframe src="javascript:parent.ran()"></iframe>a', 'a'],
]

flow('markup of the service is shown without what could run', async ({ open, service }) => {
  const page = await example(await open({ path: '/login' }), service, 'richText')
  const ran: string[] = []
  // Gives the samples a real ran() to call; without it a script that ran would leave no trace in
  // the list.
  await page.exposeFunction('ran', () => ran.push('ran'))
  const shown = async (text: string) => {
    await page.getByLabel('源文字').fill(text)
    return page.locator('.shown .rich-text').innerHTML()
  }
  // shown() reads without retrying, so the preview has to be working before the first sample.
  await page.locator('.shown p').waitFor()
  for (const [text, html] of short) expect(await shown(text!)).toBe(html)
  await page.getByRole('switch').tap()
  for (const [text, html] of documents) expect(await shown(text!)).toBe(html)

  await shown('<a href="https://a.example/help">说明</a>')
  await page.getByText('说明').tap()
  await page.waitForURL(/kit\.html#\/webview$/)
  expect(ran).toEqual([])
})

flow('on a bad line the buttons of a question come with its words', async ({ open, service }) => {
  const page = await open({ path: '/login' })
  let arrive = () => {}
  const isThere = new Promise<void>((resolve) => (arrive = resolve))
  // Keeps matching requests waiting until arrive() settles the promise, which imitates the slow
  // line.
  await page.route('**/purify*', async (route) => (await isThere, route.continue()))
  await example(page, service, 'dialogs')
  await page.getByText('只有标题').tap()
  const confirm = page.getByRole('alertdialog').getByText('确定', { exact: true })
  // The hidden button counts as attached but not as visible, so the default wait would not end
  // here.
  await confirm.waitFor({ state: 'attached' })
  expect(await confirm.isVisible()).toBe(false)
  arrive()
  await page.getByText('确定要删除吗?').waitFor()
  expect(await confirm.isVisible()).toBe(true)
})

flow('a sheet takes a choice, and its mask closes it', async ({ open, service }) => {
  const page = await example(await open({ path: '/login' }), service, 'popups')
  await page.getByText('底部', { exact: true }).tap()
  await page.getByText('第 2 项').tap()
  await page.getByText('选择了第 2 项').waitFor()
  await page.locator('.popup').waitFor({ state: 'detached' })

  await page.getByText('底部，内容很长').tap()
  const box = page.getByRole('dialog')
  await box.getByText('第 30 项').scrollIntoViewIfNeeded()
  // Lands above the sheet, on the mask.
  await page.touchscreen.tap(195, 40)
  await page.getByText('已关闭').waitFor()
  await box.waitFor({ state: 'detached' })
})

flow('a question waits for its answer', async ({ open, service }) => {
  const page = await example(await open({ path: '/login' }), service, 'dialogs')
  await page.getByText('询问', { exact: true }).tap()
  await page.getByText('余额不足', { exact: true }).waitFor()
  // The question must survive this tap beside it, since its button is needed next.
  await page.touchscreen.tap(195, 40)
  await page.getByRole('button', { name: '去充值' }).tap()
  await page.getByText('已确定').waitFor()
  await page.getByRole('alertdialog').waitFor({ state: 'detached' })
})
