/*
 * Flows over kit.html, where the hash picks the example to show. They start at /login through
 * open, move on to the example at the service's address and then drive it by touch, reading the
 * result from the page. Where the page alone can't tell enough, a flow reaches behind it: it
 * plants a fault in the world, holds back a request, counts requests or lets the page call a
 * function of the test.
 */
import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { centre, drag, tapAgain } from './finger'
import { flow, type Service, superAdmin } from './harness'

/**
 * Hands the page back, so it can wrap a call of open in one expression.
 */
async function example(page: Page, service: Service, name: string) {
  await page.goto(`${service.url}/kit.html#/${name}`)
  return page
}

/**
 * Pairs of source and expected markup with both switches off. Scripts, styles and svg go together
 * with their content, while form, heading and link lose only their tags, which leaves 'abc' in the
 * third pair.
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
 * Pairs for the customer switch. Of the five declarations in the long style, position and
 * background are dropped and three stay. A class is removed but the words remain, and a style with
 * nothing left stays as an empty attribute.
 */
const byCustomers = [
  ['少辣<br>多<b>葱</b>', '少辣<br>多<b>葱</b>'],
  ['<em class="em em-value">已退款</em>', '<em>已退款</em>'],
  ['<img src="https://evil.test/1.png">少辣', '少辣'],
  ['<div class="btn btn-primary">确认收货</div>', '<div>确认收货</div>'],
  ['<font color="red" size="7">花生过敏</font>', '<font color="red">花生过敏</font>'],
  [
    '<b style="color: red; font-weight: 700; text-decoration: underline; position: fixed; background: url(/x)">a</b>',
    '<b style="color: red; font-weight: 700; text-decoration: underline;">a</b>',
  ],
  ['<p style="inset: 0">a</p>', '<p style="">a</p>'],
]
/**
 * Pairs for the document switch, which lets headings, lists and links through. The scheme of a
 * link is judged without regard to letter case: JaVaScRiPt: loses its href just as data: does, and
 * the link's text stays.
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
  // The samples call ran(), so it has to exist in the page. Otherwise a script that did run would
  // only raise an error and the list would stay empty.
  await page.exposeFunction('ran', () => ran.push('ran'))
  // Reads the markup once, without retrying, as the browser serialises it; the expected texts are
  // therefore written in that form.
  const shown = async (text: string) => {
    await page.getByLabel('源文字').fill(text)
    return page.locator('.shown .rich-text').innerHTML()
  }
  // The example's own text must be rendered first, because shown() doesn't wait for the preview
  // and all() below doesn't wait for the switches.
  await page.locator('.shown p').waitFor()
  for (const [text, html] of short) expect(await shown(text!)).toBe(html)
  const [document, customer] = await page.getByRole('switch').all()
  await customer!.tap()
  for (const [text, html] of byCustomers) expect(await shown(text!)).toBe(html)
  // Off again before the other goes on, so each table is checked under one switch alone.
  await customer!.tap()
  await document!.tap()
  for (const [text, html] of documents) expect(await shown(text!)).toBe(html)

  // The document switch is still on, so the link survives and can be tapped. It has to open in the
  // webview route of the kit page.
  await shown('<a href="https://a.example/help">说明</a>')
  await page.getByText('说明').tap()
  await page.waitForURL(/kit\.html#\/webview$/)
  // Checked last, so a handler that fires late for any earlier sample counts too.
  expect(ran).toEqual([])
})

flow('on a bad line the buttons of a question come with its words', async ({ open, service }) => {
  const page = await open({ path: '/login' })
  let arrive = () => {}
  // The executor runs at once, so arrive is already the resolver when the test calls it.
  const isThere = new Promise<void>((resolve) => (arrive = resolve))
  // Holds matching requests until arrive() is called. The route is set before the example opens,
  // since a request already sent could not be held.
  await page.route('**/purify*', async (route) => (await isThere, route.continue()))
  await example(page, service, 'dialogs')
  await page.getByText('只有标题').tap()
  const confirm = page.getByRole('alertdialog').getByText('确定', { exact: true })
  // Waits for 'attached' because the button is in the DOM but hidden; the default wait for
  // visibility would time out while the request is held.
  await confirm.waitFor({ state: 'attached' })
  expect(await confirm.isVisible()).toBe(false)
  arrive()
  await page.getByText('确定要删除吗?').waitFor()
  // Not polled: once the words are visible, the button must be visible with them.
  expect(await confirm.isVisible()).toBe(true)
})

flow('a sheet takes a choice, and its mask closes it', async ({ open, service }) => {
  const page = await example(await open({ path: '/login' }), service, 'popups')
  await page.getByText('底部', { exact: true }).tap()
  await page.getByText('第 2 项').tap()
  await page.getByText('选择了第 2 项').waitFor()
  // While several popups are in the DOM, a wait without first() would fail for being ambiguous.
  await page.locator('.popup').first().waitFor({ state: 'detached' })

  await page.getByText('底部，内容很长').tap()
  const box = page.getByRole('dialog')
  await box.getByText('第 30 项').scrollIntoViewIfNeeded()
  // A point near the top of the screen, above the sheet, where the tap meets the mask.
  await page.touchscreen.tap(195, 40)
  await page.getByText('已关闭').waitFor()
  await box.waitFor({ state: 'detached' })
})

flow('a question waits for its answer', async ({ open, service }) => {
  const page = await example(await open({ path: '/login' }), service, 'dialogs')
  await page.getByText('询问', { exact: true }).tap()
  await page.getByText('余额不足', { exact: true }).waitFor()
  // A tap beside the question must not close it: the button still has to be there for the next
  // line.
  await page.touchscreen.tap(195, 40)
  await page.getByRole('button', { name: '去充值' }).tap()
  await page.getByText('已确定').waitFor()
  await page.getByRole('alertdialog').waitFor({ state: 'detached' })
})

const middle = { x: 195, y: 500 }
/**
 * Moves the finger from y 500 to y 100, which scrolls the content towards its end.
 */
const up = (page: Page, rests = false) => drag(page, middle, { y: -400 }, { rests })
/** Waits until the loading mask, which blocks all taps, has gone. */
const idle = (page: Page) => page.getByRole('status').waitFor({ state: 'detached' })
const selected = (page: Page) => page.getByRole('tab', { selected: true }).first().innerText()

flow(
  'a paged list reloads when pulled down and asks again for a page that failed',
  async ({ open, service }) => {
    const page = await open({ path: '/login' })
    await page.goto(`${service.url}/kit.html#/lists`)
    const rows = page.getByRole('tabpanel').first().locator('.scroll-row')
    // Polls, as rows arrive some time after the gesture that asked for them.
    const count = (number: number) => expect.poll(() => rows.count()).toBe(number)
    // The first ten rows don't fill the screen, so the next ones are loaded without scrolling.
    await count(20)

    // Planted only after the first twenty rows are in, or one of their requests would use up the
    // single failure.
    service.world.faults.push({ path: '/kit/rows/', errno: 2, message: '服务繁忙', times: 1 })
    await up(page, true)
    await up(page, true)
    await page.getByText('服务繁忙').waitFor()
    // The failed page neither adds rows nor removes those already there.
    await count(20)
    await up(page, true)
    await count(30)
    // Index 20 is the twenty-first row: the page that failed was asked for again and not skipped.
    expect(await rows.nth(20).innerText()).toContain('海盐可颂 21')

    for (let times = 0; times < 5; times++) await drag(page, { x: 195, y: 300 }, { y: 500 })
    // The first row lying below y 90 shows that the list is back at its top, from where a further
    // pull reloads it.
    await expect
      .poll(() =>
        rows
          .first()
          .boundingBox()
          .then((box) => box!.y > 90),
      )
      .toBe(true)
    await drag(page, { x: 195, y: 300 }, { y: 100 })
    // The thirty rows give way to a fresh start: ten, and the next ten that load without
    // scrolling.
    await count(20)
  },
)

flow('pages are swiped, and a list is found again where it was left', async ({ open, service }) => {
  const page = await open({ path: '/login' })
  await page.goto(`${service.url}/kit.html#/lists`)
  await page.getByText('海盐可颂 1').first().waitFor()
  await idle(page)
  // There is no tab before the first one; browsers would take this swipe for a step back.
  await drag(page, { x: 40, y: 500 }, { x: 330 })
  // A step back would take a moment, so checking the address at once could pass too early.
  await page.waitForTimeout(500)
  expect(page.url()).toContain('/kit.html')
  await drag(page, middle, { x: -250 })
  await expect.poll(() => selected(page)).toContain('千行')

  for (let times = 0; times < 4; times++) await up(page, true)
  // Lets the scrolling come to rest, because the positions are compared exactly.
  await page.waitForTimeout(200)
  // Collects text and height of the rows that start with 第 and lie between y 300 and 600. The text
  // keeps rows of the other lists out, and rounding keeps fractions of a pixel from spoiling the
  // comparison.
  const places = () =>
    page
      .locator('.scroll-row')
      .evaluateAll((rows) =>
        rows
          .map((row) => ({ text: row.textContent, y: Math.round(row.getBoundingClientRect().y) }))
          .filter(({ text, y }) => text?.startsWith('第') && y > 300 && y < 600),
      )
  const before = await places()
  // Taps the second row found, 30 below its upper edge, so at least two rows must lie in that
  // band.
  await page.touchscreen.tap(100, before[1]!.y + 30)
  await page.getByText('返回列表').tap()
  await page.getByRole('tab').first().waitFor()
  // Read once without polling: the list must already stand in its old place when the tabs are
  // back.
  expect(await places()).toEqual(before)
})

flow('a search list asks the service once typing has paused', async ({ open, service }) => {
  const page = await open({ path: '/login' })
  await page.goto(`${service.url}/kit.html#/lists`)
  await page.getByRole('tab', { name: '搜索' }).tap()
  await page.getByText('在服务端搜索').tap()
  const list = page.getByRole('dialog')
  // The unfiltered rows must have arrived before counting starts, or their request would be
  // counted as well.
  await list.getByText('桂花乌龙慕斯 17').waitFor()

  const asked: string[] = []
  page.on('request', (request) => request.url().includes('/kit/rows/') && asked.push(request.postData()!))
  // Four keys 30 ms apart and a replacement of the whole text make five changes, yet just one
  // request may follow.
  await list.getByRole('searchbox').pressSequentially('草莓 6', { delay: 30 })
  await list.getByRole('searchbox').fill('草莓')
  await list.getByText('草莓奶油蛋糕 6 寸 45').waitFor()
  expect(asked).toHaveLength(1)
  await list.getByText('草莓奶油蛋糕 6 寸 45').tap()
  await list.waitFor({ state: 'detached' })
})

flow('fields keep what is typed, pasted and cleared', async ({ open, service }) => {
  const page = await open({ path: '/login' })
  await page.goto(`${service.url}/kit.html#/fields`)
  const name = page.getByLabel('预定人')
  await name.tap()
  await page.getByLabel('清空').tap()
  expect(await name.inputValue()).toBe('')
  // Tapping the clear button must leave the focus in the field, so that typing can go on.
  expect(await name.evaluate((input) => input === document.activeElement)).toBe(true)

  const price = page.getByLabel('价格')
  await price.fill('007')
  expect(await price.inputValue()).toBe('007')

  const amount = page.locator('.stepper input').first()
  // Takes the focus away from the price, so that the tap below enters that field anew.
  await amount.tap()
  // A tap left of a number puts nothing before it: what is typed replaces it.
  await price.tap({ position: { x: 4, y: 10 } })
  // Goes to whichever field has the focus. Had the old text stayed, the result would be 12007.
  await page.keyboard.type('12')
  expect(await price.inputValue()).toBe('12')

  await amount.tap()
  await amount.fill('')
  await amount.pressSequentially('12')
  // A tap elsewhere takes the focus off the stepper, so the value is read after the field was
  // left.
  await page.getByText('长文本').tap()
  expect(await amount.inputValue()).toBe('12')

  await amount.fill('')
  await amount.pressSequentially('1.5')
  // The digit behind the dot is refused while the dot itself stays during typing.
  expect(await amount.inputValue()).toBe('1.')
  await amount.press('Backspace')
  // Backspace has left 1, these keys make it '14.', and leaving the field drops the open dot.
  await amount.pressSequentially('4.')
  await page.getByText('长文本').tap()
  expect(await amount.inputValue()).toBe('14')
})

/**
 * The title is matched exactly because one can be part of another: 时间 also occurs in 设置时间.
 */
const row = (page: Page, title: string) =>
  page.locator('.qvr-cell').filter({ has: page.getByText(title, { exact: true }) })

flow('choices come back from lists, grids and wheels', async ({ open, service }) => {
  const page = await open({ path: '/login' })
  await page.goto(`${service.url}/kit.html#/pickers`)
  // Besides the shown value it waits for the dialog to go, so the next picker's locators can't
  // meet the old one.
  async function answer(title: string, text: string) {
    await row(page, title).getByText(text).waitFor()
    await page.getByRole('dialog').first().waitFor({ state: 'detached' })
  }

  await row(page, '单选并搜索').tap()
  const search = page.getByPlaceholder('输入名称进行搜索')
  await search.tap()
  // The sheet has to stand still before the height of its search field is measured.
  await page.waitForTimeout(400)
  const { y } = await centre(search)
  await search.fill('中关村店 8')
  await page.getByRole('option', { name: '海淀' }).first().waitFor({ state: 'detached' })
  // Fewer options are left now, but the search field must not have moved by a pixel.
  expect((await centre(search)).y).toBe(y)
  await search.fill('中关村')
  // Counts from zero among the options that match, so this is the third of them.
  await page.getByRole('option').nth(2).tap()
  await answer('单选并搜索', '{"key":7,"label":"中关村店 8"}')

  await row(page, '多选').tap()
  await page.getByRole('checkbox', { name: '中关村店 5' }).tap()
  await page.getByRole('checkbox', { name: '海淀五道口店 1', exact: true }).tap()
  await page.getByRole('button', { name: '确定' }).tap()
  await answer('多选', '[3,1]')

  await row(page, '设置时间').tap()
  // A time without a type is refused with a hint. The sheet keeps the 07, leading zero included,
  // for the second confirmation.
  await page.getByPlaceholder('其他时间').fill('07')
  await page.getByRole('button', { name: '确认' }).tap()
  await page.getByText('请选择时间类型').waitFor()
  await page.getByRole('button', { name: '期望送达时间' }).tap()
  await page.getByRole('button', { name: '确认' }).tap()
  await answer('设置时间', '"value":"07","typeVal":2')

  await row(page, '时间').tap()
  await page.waitForTimeout(400)
  await drag(page, await centre(page.locator('.van-picker-column >> nth=1')), { y: -88 }, { rests: true })
  await page.getByRole('button', { name: '确定' }).tap()
  await answer('时间', '"08:32"')

  await row(page, '操作').tap()
  await page.getByRole('button', { name: '取消' }).tap()
  // Cancelling also yields an answer, which the row shows in words.
  await answer('操作', '没有选择')
})

flow('a range of days is picked in the calendar', async ({ open, service }) => {
  const page = await open({ path: '/login' })
  await page.goto(`${service.url}/kit.html#/calendar`)
  await page.getByRole('button', { name: '自定义' }).first().tap()
  const sheet = page.getByRole('dialog')
  // Only the year is chosen. The month stays as the calendar opened it, so the patterns below
  // leave it open.
  await sheet.getByText(/年\d+月/).tap()
  await sheet.getByRole('button', { name: '2024' }).tap()
  // The later day is tapped first, yet the range must come out as 9 to 20. Without exact, 9 would
  // also match 19 and 29.
  await sheet.getByRole('button', { name: '20', exact: true }).tap()
  await sheet.getByRole('button', { name: '9', exact: true }).tap()
  await page.getByRole('button', { name: /^\d+\/9至\d+\/20$/ }).waitFor()
  expect(await row(page, '范围').innerText()).toMatch(/2024-\d\d-09 至 2024-\d\d-20/)
})

flow('pictures are held until the form is saved, or uploaded at once', async ({ open, service }) => {
  const page = await open({ as: superAdmin, path: '/login' })
  await page.goto(`${service.url}/kit.html#/upload`)
  const pictures = page.locator('.picture-grid').first().locator('img')
  // A screenshot gives real PNG bytes, so no picture file is needed.
  const buffer = await page.screenshot()
  const files = ['a.png', 'b.png', 'c.png'].map((name) => ({ name, mimeType: 'image/png', buffer }))

  await page.getByLabel('添加图片').first().tap()
  // The wait for the chooser starts before the tap; begun afterwards, it could miss the event.
  const [album] = await Promise.all([
    page.waitForEvent('filechooser'),
    page.getByText('从手机相册选择').tap(),
  ])
  await album.setFiles(files)
  await pictures.nth(2).waitFor()
  // The third picture has been waited for; the count rules out a fourth.
  expect(await pictures.count()).toBe(3)

  const preview = page.locator('.image-preview')
  await tapAgain(page, await centre(pictures.first()), { gap: 150 })
  // The preview must still be open a second after the repeated tap, as the next line taps it to
  // close it.
  await page.waitForTimeout(1000)
  await preview.tap()
  await preview.waitFor({ state: 'detached' })

  const [chooser] = await Promise.all([page.waitForEvent('filechooser'), page.getByText('上传图片').tap()])
  await chooser.setFiles(files[0]!)
  // The address appears without any saving, which shows that this field uploads at once.
  await row(page, '地址').getByText('/upload/files/').waitFor()
})

flow('rows move by their handle only, each within its list', async ({ open, service }) => {
  const page = await open({ path: '/login' })
  await page.goto(`${service.url}/kit.html#/drag`)
  const titles = () => page.locator('.qvr-cell .title').allInnerTexts()
  await row(page, '饮料').waitFor()
  const before = await titles()

  await drag(page, await centre(page.locator('.qvr-cell .title >> nth=0')), { y: 200 }, { rests: true })
  // Dragging by the title must leave the order as it was.
  expect(await titles()).toEqual(before)

  const moved = ['热销', '金枪鱼三明治', '柠檬茶', '招牌鸡腿饭']
  // Both lists are turned into text, since === on two arrays compares identity and not content.
  const until = async () => String((await titles()).slice(0, 4)) === String(moved)
  const handle = await centre(page.locator('.drag-handle >> nth=1'))
  const last = await centre(row(page, '柠檬茶'))
  // The way is the distance between the two centres, so it fits any row height.
  await drag(page, handle, { y: last.y - handle.y }, { until })
  // The count of one shows that the earlier drag by the title was not taken for a move.
  await page.getByText('拖动 1 次').waitFor()
  expect((await titles()).slice(0, 4)).toEqual(moved)
})
