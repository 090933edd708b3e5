/*
 * Drives the app in a browser against a demo service and checks what lies around its pages: pushed
 * events, links, login, the tab bar, questions and the keyboard. Flows act from two sides. They
 * tap through `page`, and they change `service.world`, where `push` sends an event and `faults`
 * makes requests fail. A fault or a blocked route has to be set before the request that should
 * meet it. `count()` doesn't wait, so a check that something is absent first waits for a sign that
 * the page has got that far.
 */
import type { Locator, Page } from 'playwright-core'
import { expect } from 'vitest'
import type { PushPayload } from '@/types/push'
import { catalogueOf } from '../demo/goods'
import { pause, tapButton as tap, tapText } from './finger'
import { flow, goTo, listens, superAdmin } from './harness'

const main = (page: Page) => page.getByRole('navigation')

/** Records from now on which texts were spoken to their end. */
async function listenTo(page: Page) {
  // Browsers play no sound until the page has been tapped.
  await page.getByRole('tab', { name: '待确认' }).tap()
  // This has to run before the first push whose speech is to be counted. It changes the prototype,
  // so elements created later are caught too, but a reload would undo it.
  await page.evaluate(() => {
    const heard: unknown[] = []
    // The browser's own `play` is kept before it is replaced; otherwise the new function would
    // call itself without end.
    const { play } = HTMLMediaElement.prototype
    HTMLMediaElement.prototype.play = function () {
      const text = new URL(this.src).searchParams.get('text')
      // The text counts at "ended" and not at the call, so speech that fails to load or breaks off
      // is not recorded.
      this.addEventListener('ended', () => heard.push(text))
      return play.call(this)
    }
    Object.assign(window, { heard })
  })
  // Each call reads the list anew from the page, which makes the returned function fit for
  // `expect.poll`.
  return () => page.evaluate(() => (window as unknown as { heard: string[] }).heard)
}

flow(
  'order events are spoken as often as the merchant wants, also after one that failed',
  async ({ open, service }) => {
    const { world } = service
    // Two playings for a new order and none for a deleted one explain the exact list expected
    // below.
    Object.assign(world.merchants[0]!.setting, { order_created_play_times: 2, order_delete_play_times: 0 })
    const page = await open({ as: superAdmin })
    await listens(page)
    const heard = await listenTo(page)
    const push = (event: string, msg: string) => world.push({ type: 'notify', event, msg })

    // The silent event goes first. If it were spoken, its text would be in the list, and the
    // comparison with exactly two texts would fail.
    push('delete', '订单已删除')
    push('created', '新订单')
    await expect.poll(heard).toEqual(['新订单', '新订单'])

    // With `times: 1` a single audio request gets the 500, so the first reminder is lost and later
    // ones can load.
    world.faults.push({ path: '/notify/audio/', status: 500, times: 1 })
    push('remind', '第一次催单')
    await expect
      .poll(async () => {
        // Each attempt of the poll sends another reminder, so the text may be heard more than
        // once. Hence `toContain` rather than an exact list.
        push('remind', '第二次催单')
        return heard()
      })
      .toContain('第二次催单')
  },
)

flow(
  'when the order list could not be had at the start, the next order brings it',
  async ({ open, service }) => {
    const { world } = service
    // This fault has no `times`; it is taken away by hand below, once the failure has been seen.
    world.faults.push({ path: '/setting/getOrderTabs/', errno: 0, message: '系统维护中' })
    const page = await open({ as: superAdmin })
    await listens(page)
    // The failure must be on the screen before the fault goes. Otherwise the list might load by
    // itself, and the pushed order would prove nothing.
    await page.getByText('加载失败').waitFor()
    world.faults.length = 0
    world.push({ type: 'notify', event: 'created', msg: '新订单' })
    await page.getByRole('tab', { name: '待确认' }).waitFor()
  },
)

flow('a late order is shown over every page, and a tap opens it', async ({ open, service }) => {
  const page = await open({ as: superAdmin, path: '/about' })
  await listens(page)
  service.world.push({ type: 'expect', id: 'e12', msg: '订单即将超时，请尽快处理' })
  await page.getByText('订单即将超时').tap()
  await page.waitForURL(/#\/order\/detail\?orderId=e12$/)
})

flow('a link opens its page, in place of the browser page too, and only once', async ({ open, service }) => {
  const page = await open({ as: superAdmin, path: '/about' })
  // The help address has a `?` and a `=` of its own, so it is encoded to pass as one value of the
  // outer `url` parameter.
  const help = encodeURIComponent(`${service.url}/demo/site/help/page/?id=56`)
  // The link stands in the query and `first` in the hash, so the client is given two targets at
  // once. The link has to win over the order list as well as over an embedded page.
  for (const first of ['/', `/webview?url=${help}`]) {
    await page.goto(`${service.url}/?link=quelvor://account/list#${first}`)
    await page.waitForURL(/#\/account\/list$/)
    await page.getByText('添加账号').waitFor()
  }
  // Only the hash changes here, not the query that held the link. The reload then shows whether
  // the link is followed a second time.
  await page.evaluate(() => (location.hash = '/about'))
  await page.getByText('检测更新').waitFor()
  await page.reload()
  await listens(page)
  expect(page.url()).toMatch(/#\/about$/)
})

flow(
  'a login that has ended leads to the login page, with nothing left over it',
  async ({ open, service }) => {
    const page = await open({ as: superAdmin })
    await listens(page)
    service.world.push({ type: 'dialog' })
    // The dialog must have been seen here, because the later wait for "detached" would also
    // succeed for a dialog that never came.
    await page.getByText('节假日配送提醒').waitFor()
    // The next order request is answered with 9999, which ends the login. The pushed event is what
    // makes the client send that request.
    service.world.faults.push({ path: '/order/', errno: 9999, times: 1 })
    service.world.push({ type: 'notify', event: 'created', msg: '新订单' })

    await page.waitForURL(/#\/login$/)
    await page.getByText('节假日配送提醒').waitFor({ state: 'detached' })
    // Asking for another page shows that the login itself is gone, and not just that the client
    // has moved to the login page once.
    await page.goto(`${service.url}/#/about`)
    await page.waitForURL(/#\/login$/)
  },
)

flow('the tab bar leads through the main pages and stays away from the others', async ({ open }) => {
  const page = await open({ as: superAdmin })
  const tabs = main(page).getByRole('button')
  await expect.poll(() => tabs.count()).toBe(5)
  // The order matters for the step back below: "拣货" comes last, so the page before it is "/my".
  for (const [name, path] of [
    ['数据', '/report'],
    ['我的', '/my'],
    ['拣货', '/pick/list'],
  ]) {
    await main(page).getByRole('button', { name }).tap()
    await page.waitForURL(`**/#${path}`)
    // `textContent()` fails if the locator matches more than one element, so this also checks that
    // a single tab is marked as current.
    expect(await main(page).locator('[aria-current=page]').textContent()).toContain(name)
  }
  // The back key leads from "拣货" to the page before.
  await page.goBack()
  await page.waitForURL('**/#/my')
  await page.evaluate(() => (location.hash = '/about'))
  await page.getByText('检测更新').waitFor()
  // The count is taken after the text of the page has appeared; earlier, zero could merely mean
  // that nothing had been drawn.
  expect(await tabs.count()).toBe(0)
})

/** The addresses of what the page has loaded. */
const files = () => performance.getEntriesByType('resource').map(({ name }) => name)

flow('a tab whose page is still on its way says so, and the last tap wins', async ({ open }) => {
  const page = await open({ as: superAdmin, path: '/message' })
  const tab = (name: string) => main(page).getByRole('button', { name })
  const busy = main(page).locator('[aria-busy=true]')
  const code = /assets\/(report|my)-.*js/
  // What is said before the code that shows it has come goes unheard.
  await expect.poll(() => page.evaluate(files)).toContainEqual(expect.stringContaining('/assets/DialogHost-'))
  await pause(page)
  // First the code of both tabs fails, which must end with a message and without a tab that stays
  // busy.
  await page.route(code, (route) => route.abort())
  await tab('数据').tap()
  await page.getByText('页面加载失败').waitFor()
  expect(await busy.count()).toBe(0)

  await page.unroute(code)
  await page.route(code, async (route) => {
    // The delay leaves time for three taps and their checks while no code has arrived yet.
    await page.waitForTimeout(1500)
    await route.continue()
  })
  // The second tap on "数据" must not clear its busy mark, and "我的" then takes the mark over. The
  // expected array has one entry, so two busy tabs would fail, and "消息" stays current as long as
  // no new page is shown.
  for (const name of ['数据', '数据', '我的']) {
    await tab(name).tap()
    expect(await busy.allTextContents()).toEqual([expect.stringContaining(name)])
    expect(await main(page).locator('[aria-current=page]').textContent()).toContain('消息')
  }
  await page.waitForURL(/#\/my$/)
  expect(await busy.count()).toBe(0)
})

flow('a page that was called off fails unheard', async ({ open }) => {
  const page = await open({ as: superAdmin, path: '/message' })
  const tab = (name: string) => main(page).getByRole('button', { name })
  let isCalledOff = false
  await page.route(/assets\/report-.*js/, async (route) => {
    // The request hangs until the flag is set, so the failure surely comes after the user has
    // tapped another tab.
    while (!isCalledOff) await page.waitForTimeout(50)
    await route.abort()
  })
  // The user turns back to the page that is still open in the first round, and on to a different
  // page in the second.
  for (const name of ['消息', '我的']) {
    isCalledOff = false
    // The wait begins before the tap and is awaited later, so the event can't slip by in between.
    const failed = page.waitForEvent('requestfailed')
    await tab('数据').tap()
    await tab(name).tap()
    isCalledOff = true
    await failed
    // A message would need a moment to appear, and `count()` alone would not give it one.
    await page.waitForTimeout(300)
    expect(await page.getByText('页面加载失败').count(), name).toBe(0)
  }
})

flow('other tabs, too, open without a network once the order list has been there', async ({ open }) => {
  const page = await open({ as: superAdmin })
  for (const name of ['report', 'my'])
    await expect.poll(() => page.evaluate(files)).toContainEqual(expect.stringContaining(`/assets/${name}-`))
  // From here on nothing can be fetched, so the code of both tabs must have come before, without a
  // tap on them.
  await page.context().setOffline(true)
  for (const [name, path] of [
    ['数据', '/report'],
    ['我的', '/my'],
  ]) {
    await main(page).getByRole('button', { name }).tap()
    await page.waitForURL(`**/#${path}`)
  }
})

flow('a suggestion waits for its page, and its button leads on', async ({ open, service }) => {
  // The expiry is in seconds and lies ten minutes ahead, so it can't pass during the flow. A clock
  // at 5,000,400 ms gives 5000 + 600 = 5600.
  const suggestion: PushPayload = {
    type: 'base_notify',
    event: 'SUGGESTION',
    msg_id: '1',
    expire_time: Math.round(Date.now() / 1000) + 600,
  }
  const page = await open({ as: superAdmin, path: '/about' })
  await listens(page)
  // The suggestion is meant for "/my" but sent while "/about" is open, so the client has to keep
  // it until the hash changes.
  service.world.push({ ...suggestion, path: '/my' })
  await page.evaluate(() => (location.hash = '/my'))
  await page.getByText('订单太多忙不过来？').waitFor()
  await tap(page, '去开启')
  await page.waitForURL(/#\/setting\/delivery\/quick/)
  await page.getByText('订单太多忙不过来？').waitFor({ state: 'detached' })
})

flow('a sheet keeps clear of the home bar while a line stands below its page', async ({ open, service }) => {
  const page = await open({ as: superAdmin, path: '/stock/item_category' })
  await listens(page)
  await page.addStyleTag({ content: ':root { --qvr-safe-bottom: 34px !important }' })
  const expire_time = Math.round(Date.now() / 1000) + 600
  service.world.push({ type: 'base_notify', event: 'TIPS', msg_id: '1', expire_time, path: '*' })
  await page.getByText('开启一键发单，处理订单快一倍').waitFor()
  await pause(page)
  await tap(page, '新建一级分类')
  const sheet = page.getByRole('dialog')
  // A trial tap presses nothing but waits until the button is visible, still and uncovered. The
  // sheet is then measured after its movement has ended.
  await sheet.getByRole('button', { name: '取消' }).tap({ trial: true })
  const { y, height } = (await sheet.locator('.btn-bar').boundingBox())!
  // This is the gap below the buttons: with a viewport of 640, a top of 550 and a height of 56, it
  // is 34. A sheet lifted by the line as well would leave a larger gap.
  expect(page.viewportSize()!.height - y - height).toBe(34)
})

flow('the notification question leaves with the order list, whose guide waits for it', async ({ open }) => {
  // With these entries set to null, both the question and the guide come up in this flow.
  const storage = { checkSetting: null, guideInfo: null }
  const page = await open({ as: superAdmin, path: '/about', storage })
  const question = page.getByText('开通通知权限')
  const guide = page.locator('.guide-overlay')
  await page.getByText('检测更新').waitFor()
  await goTo(page, '/')
  await question.waitFor()
  await goTo(page, '/order/detail')
  await question.waitFor({ state: 'detached' })
  expect(await guide.count()).toBe(0)

  await page.goBack()
  await guide.waitFor()
  // The guide takes this step back for itself: it disappears, while the address remains that of
  // the order list.
  await page.goBack()
  await guide.waitFor({ state: 'detached' })
  await page.waitForURL(/#\/$/)
  await page.getByRole('tab', { name: '待确认' }).waitFor()
})

flow('the guide waits for the agreement that the list asks for', async ({ open }) => {
  const page = await open({ as: superAdmin, path: '/about', storage: { saasPrivacy: null, guideInfo: null } })
  // The agreement's page is held up for a second, which gives a guide that doesn't wait the chance
  // to show itself too early.
  await page.route('**/help/privacy/**', async (route) => {
    await page.waitForTimeout(1000)
    await route.continue()
  })
  await page.getByText('检测更新').waitFor()
  await goTo(page, '/')
  const guide = page.locator('.guide-overlay')
  await page.getByText('沃岚隐私协议').waitFor()
  expect(await guide.count()).toBe(0)
  await tap(page, '同意')
  await guide.waitFor()
})

flow('before the first page the user agrees to the privacy policy', async ({ open }) => {
  const page = await open({ path: '/login', storage: { privacyPrompt: null } })
  const question = page.getByRole('dialog')
  await question.getByText('感谢您使用沃岚').waitFor()
  // Escape stands for the phone's back key, which doesn't close the question.
  for (let press = 0; press < 3; press++) await page.keyboard.press('Escape')
  await tap(page, '不同意')
  await tap(page, '退出应用')
  // Refusing, and even choosing to leave, must not uncover the login form. The question is still
  // there to be agreed to.
  expect(await page.getByPlaceholder('请输入手机号').count()).toBe(0)
  await tap(page, '同意并继续')
  await page.getByPlaceholder('请输入手机号').waitFor()

  // The answer has to outlast a reload, after which the form appears without the question.
  await page.reload()
  await page.getByPlaceholder('请输入手机号').waitFor()
  expect(await question.count()).toBe(0)
})

flow('a question is asked without a network too', async ({ open }) => {
  const page = await open({ as: superAdmin, path: '/about' })
  // The code that draws questions must have arrived before the network is cut.
  await expect.poll(() => page.evaluate(files)).toContainEqual(expect.stringMatching(/DialogHost-.*js/))
  await page.context().setOffline(true)
  await page.getByText('注销账号').tap()
  await page.getByText('确定注销当前账号').waitFor()
})

flow('a question whose code is lost on the way is asked all the same', async ({ open }) => {
  const page = await open({ as: superAdmin, path: '/about' })
  // The page has already started once, so the block takes effect through the reload, which makes
  // it fetch the code again.
  await page.route('**/DialogHost-*.js', (route) => route.abort())
  await page.reload()
  await page.getByText('注销账号').tap()
  await page.getByText('网络开小差').waitFor()
  // Nothing is tapped after this. The client itself has to try again and ask the question that the
  // earlier tap called for.
  await page.unroute('**/DialogHost-*.js')
  await page.getByText('确定注销当前账号').waitFor()
})

flow(
  'start-up data that got lost are asked for again without a step of the user',
  async ({ open, service }) => {
    // The fault is set before `open`, since the request belongs to the start. It gets one 503, and
    // the next attempt goes through.
    service.world.faults.push({ path: '/init/initSetting/', status: 503, times: 1 })
    const page = await open({ as: superAdmin })
    await main(page).getByRole('button', { name: '拣货' }).waitFor()
  },
)

const isOnTop = (field: Locator) =>
  field.evaluate((input) => {
    // The probe lies 4 pixels inside the left edge at half height: x 16, y 200 and height 40 give
    // the point (20, 220). If something covers that point, or it has left the viewport, the result
    // is another element or null, and so false.
    const { x, y, height } = input.getBoundingClientRect()
    return document.elementFromPoint(x + 4, y + height / 2) === input
  })

flow('the keyboard covers nothing that is typed, nor do the buttons above it', async ({ open }) => {
  const page = await open({ as: superAdmin, path: '/logistic?shop_id=301' })
  await tapText(page, '快跑者急送')
  const field = page.getByPlaceholder('SECRET', { exact: true })
  await field.waitFor()
  await pause(page)
  await field.tap()
  // This keyboard shrinks the whole viewport, unlike the one that `cover` imitates below.
  await page.setViewportSize({ width: 360, height: 300 })
  await expect.poll(() => isOnTop(field)).toBe(true)
})

/** Opens or closes a keyboard as on iPhones, where only the visual viewport gets smaller. */
const cover = (page: Page, keyboard: number) =>
  page.evaluate((keyboard) => {
    const view = window.visualViewport!
    // The property is set on the object itself and hides the browser's own value. It must be
    // configurable, or the next call could not define it again. An `innerHeight` of 640 and a
    // keyboard of 330 give 310.
    Object.defineProperty(view, 'height', { value: innerHeight - keyboard, configurable: true })
    // The real viewport hasn't changed, so the browser sends no event of its own.
    view.dispatchEvent(new Event('resize'))
  }, keyboard)
const bottomOf = (thing: Locator) => thing.evaluate((element) => element.getBoundingClientRect().bottom)

flow('a keyboard that lies over the page covers neither fields nor buttons', async ({ open }) => {
  const page = await open({ as: superAdmin, path: '/order/form' })
  await page.addStyleTag({ content: ':root { --qvr-safe-bottom: 34px }' })
  const height = await page.evaluate(() => innerHeight)

  // While the first field is filled in, the last one is in sight, too.
  const last = page.getByPlaceholder('填写预定人手机号')
  await page.getByPlaceholder('填写收货人姓名').tap()
  // Each attempt closes the keyboard and opens it again, so the client gets a fresh chance to
  // scroll. The argument `height - 500` puts the keyboard's upper edge at 500.
  const seesLast = async () => {
    await cover(page, 0)
    await cover(page, height - 500)
    return isOnTop(last)
  }
  await expect.poll(seesLast).toBe(true)

  // The upper edge of the keyboard on a small phone
  const edge = 310
  await last.tap()
  await cover(page, height - edge)
  expect(await isOnTop(last)).toBe(true)
  const save = page.getByRole('button', { name: '保存订单' })
  /** The button stands right above the keyboard, without the usual room for the home bar. */
  const expectAtEdge = async (button: Locator) => {
    // With the edge at 310, the button must end between 290 and 310. If the 34 pixels for the home
    // bar were still kept, it would end at 276 or higher up and fail.
    await expect.poll(() => bottomOf(button)).toBeLessThan(edge)
    expect(await bottomOf(button)).toBeGreaterThan(edge - 20)
  }
  await expectAtEdge(save)

  // iPhones scroll the whole page up if they believe a field covered; the client scrolls it back.
  await page.addStyleTag({ content: 'body::after { display: block; height: 100vh; content: "" }' })
  await page.evaluate(() => window.scrollTo(0, 100))
  await expect.poll(() => page.evaluate(() => window.scrollY)).toBe(0)
  // Once the keyboard is closed, the room for the home bar has to be back: the button ends between
  // 34 and 60 pixels above the bottom.
  await cover(page, 0)
  expect(await bottomOf(save)).toBeLessThan(height - 34)
  expect(await bottomOf(save)).toBeGreaterThan(height - 60)

  await tapText(page, '填写备注')
  const sheet = page.getByRole('dialog')
  await sheet.getByRole('textbox').tap()
  await cover(page, height - edge)
  await expectAtEdge(sheet.getByRole('button', { name: '确认' }))
  expect(await isOnTop(sheet.getByRole('textbox'))).toBe(true)
})

flow(
  'nor does it cover the line that is written in a long text, or the end of a list to search',
  async ({ open, service }) => {
    const [goods] = catalogueOf(service.world.merchants[0]!).goods
    // This changes the service's own record before the page is opened, so the client receives
    // thirty paragraphs.
    goods!.rtf = '<p>冷藏</p>'.repeat(30)
    const page = await open({ as: superAdmin, path: `/goods/form?id=${goods!.id}` })
    const { height } = page.viewportSize()!
    const edge = 500
    await tapText(page, '图文详情')
    const line = page.getByText('冷藏').nth(17)
    await line.waitFor()
    await pause(page)
    // The line must start out below the coming edge; otherwise its being visible later would prove
    // nothing.
    expect(await bottomOf(line)).toBeGreaterThan(edge)
    await line.tap()
    await cover(page, height - edge)
    expect(await isOnTop(line)).toBe(true)

    await page.goto(`${service.url}/#/outer/logistic_recharge`)
    // If only the hash changes, the document stays and with it the faked viewport height, so the
    // keyboard is closed explicitly.
    await cover(page, 0)
    await tapText(page, '全部门店')
    await page.getByPlaceholder('输入门店名称进行搜索').tap()
    await cover(page, height - edge)
    expect(await bottomOf(page.getByRole('button', { name: '全部门店' }).last())).toBeLessThan(edge)
  },
)

flow('faults are reported, but not that a browser has put off a measurement', async ({ open, service }) => {
  const page = await open()
  await page.evaluate(async () => {
    const box = document.body.appendChild(document.createElement('div'))
    // The listener is in place before the observer starts, so the first error can't be missed.
    const postponed = new Promise((resolve) => addEventListener('error', resolve, { once: true }))
    // Each call makes the box a pixel taller, which is a new size to report within the same frame.
    // The browser puts that off and raises an error event. The growth ends: at a height of 10 the
    // observer disconnects, after setting 11 for the last time.
    new ResizeObserver((_sizes, observer) => {
      if (box.offsetHeight > 9) observer.disconnect()
      box.style.height = `${box.offsetHeight + 1}px`
    }).observe(box)
    await postponed
    dispatchEvent(new ErrorEvent('error', { message: 'a true fault' }))
  })
  const reported = async () => {
    const records = (await (await fetch(`${service.url}/demo/telemetry`)).json()) as { tags?: object }[]
    // Records without an error tag are dropped. The exact list expected below would also show the
    // postponed measurement, had it been reported.
    return records.flatMap(({ tags = {} }) => ('error' in tags ? [tags.error] : []))
  }
  await expect.poll(reported).toEqual(['a true fault'])
})
