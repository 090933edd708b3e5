/*
 * Signs in, switches merchants and signs out in a browser, and checks both the page the app ends
 * on and what it has kept in localStorage. The small helpers at the top wait for a route, read a
 * stored entry or fill in the password form; none of them judges the result, so each flow waits
 * for the outcome it expects. Several flows go through a refusal first and then the success on the
 * same page, so the app has to recover without a reload. Changes to the demo world, such as a new
 * password or another role, are made within the flow that relies on them.
 */
import type { Page } from 'playwright-core'
import { expect } from 'vitest'
import { chatsOf, countersOf, customerWrites } from '../demo/chats'
import { fill, pause, tapText as tap } from './finger'
import { flow, goTo, listens, superAdmin } from './harness'

/**
 * The pattern ends right after the slash, so the login page or the order page with a query does
 * not match.
 */
const atOrders = (page: Page) => page.waitForURL(/#\/$/)
const atLogin = (page: Page) => page.waitForURL(/#\/login$/)
/**
 * A missing entry reads as an empty object, so a flow can compare with {} to see that it was
 * cleared.
 */
const stored = (page: Page, key: string) =>
  page.evaluate((name) => JSON.parse(localStorage.getItem(name) ?? '{}'), key)

/**
 * Returns right after the tap, without waiting for an answer: callers expect sometimes an error,
 * sometimes the orders. It can be called again on the same page, as filling replaces what stood in
 * the fields.
 */
async function signIn(page: Page, username: string, password: string) {
  await tap(page, '密码登录')
  await fill(page, '请输入用户名', username)
  await fill(page, '请输入密码', password)
  await page.getByRole('button', { name: '登录', exact: true }).tap()
}

flow('the first login asks for consent, and waits while the policy is read', async ({ open }) => {
  const page = await open({ path: '/login', storage: { saasPrivacy: null } })
  const submit = page.getByRole('button', { name: '登录', exact: true })
  await fill(page, '请输入手机号', '13800000003')
  await tap(page, '获取验证码')
  await page.getByText('短信验证码已发送，请注意查收').waitFor()
  await fill(page, '请输入验证码', '000000')

  // The consent question interrupts this first attempt. It has to be still open after the trip to
  // the policy page, because its button is tapped without a new attempt to log in.
  await submit.tap()
  const question = page.getByRole('alertdialog')
  await question.getByText('《沃岚隐私政策》').tap()
  await page.waitForURL(/#\/webview/)
  await page.getByRole('button', { name: '返回' }).tap()
  await question.getByText('同意', { exact: true }).tap()

  // Now the code 000000 reaches the check and is refused; the phone number stays filled in and
  // just the code is replaced.
  await submit.tap()
  await page.getByText('验证码错误').waitFor()
  await fill(page, '请输入验证码', '123456')
  await submit.tap()
  await atOrders(page)
  expect(await stored(page, 'accountInfo')).toMatchObject({ real_name: '陈小满' })
  expect(await stored(page, 'loginInfo')).toMatchObject({ type: 'captcha', isComplyAgreement: true })
})

flow('a login that a bad line cuts short says so, and works the next time', async ({ open }) => {
  const page = await open({ path: '/login' })
  // The page's own clock, which also stamps the resource entries, so the times can be compared
  // below.
  const now = () => page.evaluate(() => performance.now())
  // Taken before the scripts are blocked, and its counterpart after they are let through again.
  // The span between them therefore covers the whole outage.
  const lost = await now()
  await page.route('**/*.js', (route) => route.abort())
  await signIn(page, 'demo', 'demo123')
  await page.getByText('页面加载失败，请重试').waitFor()
  await page.unroute('**/*.js')
  const back = await now()
  await page.getByRole('button', { name: '登录', exact: true }).tap()
  await atOrders(page)

  await page.locator('.order-item').first().waitFor()
  // Keeps files that were finished before the outage or begun after it. With an outage from 1000
  // to 5000, one that ran from 800 to 950 counts, one from 900 to 1200 does not. A transfer size
  // of 0 means that the file came from the cache, so it is left out.
  const files = await page.evaluate(
    ([from, to]) =>
      (performance.getEntriesByType('resource') as PerformanceResourceTiming[])
        // Files that were on their way when the line was lost or came back aren't cached.
        .filter(({ startTime, responseEnd }) => responseEnd < from || startTime > to)
        .filter(({ name, transferSize }) => name.includes('assets/') && transferSize)
        .map(({ name }) => name),
    [lost, back] as const,
  )
  // A set drops repeats and keeps the order, so [a, b, a] would be compared with [a, b] and fail:
  // no file may be fetched twice because of the failed login.
  expect(files, 'what came over the line').toEqual([...new Set(files)])
})

flow('a forgotten password is reset with the bound number', async ({ open }) => {
  const page = await open({ path: '/login' })
  await signIn(page, 'dianzhang', 'forgotten')
  await page.getByText('账号或密码错误').waitFor()

  await tap(page, '忘记密码')
  // Typed with a space at the end, the name must still be found.
  await fill(page, '登录账号', 'dianzhang ')
  await tap(page, '下一步')
  await page.getByText('138****0002').waitFor()
  await fill(page, '验证码', '123456')
  await fill(page, '输入新密码', 'fresh-1')
  await fill(page, '再输入一次新密码', 'fresh-2')
  await tap(page, '重置密码')
  await page.getByText('两次输入的密码不一致').waitFor()
  await fill(page, '再输入一次新密码', 'fresh-1')
  await tap(page, '重置密码')

  await atLogin(page)
  // The former password has to be refused now; without this step a reset that merely added a
  // second password would pass.
  await signIn(page, 'dianzhang', 'demo123')
  await page.getByText('账号或密码错误').waitFor()
  await signIn(page, 'dianzhang', 'fresh-1')
  await atOrders(page)
})

flow('who may not dispatch sees no button for it', async ({ open }) => {
  const countButtons = async (username: string) => {
    const page = await open({ as: { username, password: 'demo123' } })
    await page.getByText('待配送').tap()
    // Counting does not wait. Without this line the count could be taken on an empty list, and the
    // expected 0 would prove nothing.
    await page.getByText('出餐', { exact: true }).first().waitFor()
    return page.getByText('配送下单').count()
  }
  // The same count must be above 0 for an account that may dispatch, which shows that the text
  // searched for does exist.
  expect(await countButtons('dianzhang')).toBeGreaterThan(0)
  expect(await countButtons('dianyuan')).toBe(0)
})

flow('another merchant of the chain brings its own orders, rights and badges', async ({ open, service }) => {
  const [bakery, florist] = service.world.merchants
  // Gives the florist's first account another name and fewer rights before the switch. The account
  // page at the end shows whether the app took over these rights or kept those of the bakery.
  Object.assign(florist!.accounts[0]!, { real_name: '林帮工', type: '8', access: '1,43' })
  customerWrites(florist!)
  const page = await open({ as: superAdmin, path: '/merchant/list?chain_id=9' })
  await page.getByText('当前账号').waitFor()
  await tap(page, '青禾花坊')
  await page.getByText('上海市静安区').tap()

  await atOrders(page)
  // The florist's orders are confirmed automatically, so none waits under the first tab.
  await tap(page, '待配送')
  await page
    .getByText(/静安店|源深店|平江店/)
    .first()
    .waitFor()
  // Checked after a florist's shop has shown up, so the absence of the bakery's shops is not just
  // that of a list still loading.
  expect(await page.getByText(/文三路店|武林店|滨江店|丰潭路店|柯桥店/).count()).toBe(0)
  const [here, before] = [florist!, bakery!].map((merchant) => countersOf(chatsOf(merchant)).unread)
  await page.getByRole('button', { name: `${here} 消息` }).waitFor()
  // If both merchants had the same number of unread messages, a badge left over from the bakery
  // would go unnoticed.
  expect(here).not.toBe(before)
  await page.goto(`${service.url}/#/account/list`)
  await page.getByText('仅管理员能添加和修改其他账号').waitFor()
  expect(await page.getByText('周若谷').count()).toBe(0)
})

flow(
  'who goes back while the merchant is being switched is not led on, and knows which is on show',
  async ({ open, service }) => {
    const [bakery, florist] = service.world.merchants
    const page = await open({ as: superAdmin, path: '/my' })
    await page.getByRole('button', { name: '我的', exact: true }).waitFor()
    // With isAnswered false there is nothing to await and the user leaves while the given request
    // is pending. With true he leaves after the switch itself was answered, while a later request
    // is still slow.
    async function leaveWhileSlow(path: string, isAnswered: boolean) {
      await goTo(page, '/merchant/list?chain_id=9')
      await page.getByText('当前账号').waitFor()
      await tap(page, '青禾花坊')
      await page.getByText('上海市静安区').waitFor()
      await pause(page)
      service.world.faults.push({ path, delay: 3000, times: 1 })
      // The wait has to begin before the tap, or a quick answer could be missed.
      const answer = isAnswered && page.waitForResponse(/login\/switch/)
      await page.getByText('上海市静安区').tap()
      await answer
      await page.goBack()
      await page.getByText('正在提交，再按一次返回').waitFor()
      await page.goBack()
      await page.waitForURL(/#\/my$/)
    }

    await leaveWhileSlow('/login/switch/', false)
    // The service sends the phone the pushes of the merchant on show again.
    const announced = page.waitForResponse(/init\/init\//)
    await page.getByText('商户未切换').waitFor()
    await announced
    // Left before the switch was answered, the app must end with the bakery.
    expect(await stored(page, 'merchantInfo')).toMatchObject({ id: bakery!.info.id })

    // This time the service has already switched, and the slow request is the one after it. The
    // florist therefore stays, and the user is told so on the page he went back to.
    await leaveWhileSlow('/app/index/', true)
    await page.getByText('已切换到').waitFor()
    expect(await stored(page, 'merchantInfo')).toMatchObject({ id: florist!.info.id })
    expect(page.url()).toMatch(/#\/my$/)
  },
)

flow('removing all devices signs every phone out', async ({ open }) => {
  const phone = await open({ as: superAdmin, path: '/device' })
  const tablet = await open({ as: superAdmin })
  // Must be done before the devices are removed: nobody touches the tablet afterwards, so the news
  // has to reach it by itself.
  await listens(tablet)
  await tap(phone, '移除所有设备')
  await tap(phone, '移除')
  await phone.getByText('所有设备移除成功').waitFor()
  await atLogin(phone)
  // At once, not only with the next tap: it gets no more orders.
  await atLogin(tablet)
  expect(await stored(tablet, 'accountInfo')).toEqual({})
})
