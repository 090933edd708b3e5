import type { Page } from 'playwright-core'
import { receiveOrder } from '../demo/orders'
import { createRandom } from '../demo/random'
import { newOrder } from '../demo/seed/orders'
import { phoneRecords, superAdmin, type Service } from './phone'

export { serveClient } from '../demo/serve'
export { findBrowser } from './browser'

interface Scene {
  name: string
  path: string
  /** Drawn when the user has what they came for; the bare page holds it too. */
  ready: string
  /** A page that shows the same with nothing but a request and plain HTML. */
  bare: string
  storage: (service: Service) => Promise<{ name: string; value: string }[]>
  limits: Record<string, number>
  /** Further figures, taken on the open page. */
  after?: (page: Page) => Promise<Record<string, number>>
}

const bare = (body: string) => `<!doctype html><meta name="viewport" content="width=device-width">${body}`

/** Writes the same twenty orders as they come from both order back ends. */
const bareOrders = `<script type="module">
  const { token } = JSON.parse(localStorage.accountInfo)
  const query = new URLSearchParams({ status: 'confirm', count: 10, page: 1, token, uuid: '', v: '6.8.9' })
  const ask = async (path) => (await (await fetch('/demo/' + path + '?' + query)).json()).data
  const orders = (await Promise.all([ask('main/order/list/'), ask('eleme/order/index/')])).flat()
  document.body.innerHTML = orders.map((order) => '<article class="order-item"><h2>' + order.sn + '</h2><p>' +
    order.real_name + ' ' + order.phone + '<p>' + order.address + '<p>' + order.user_remark + '<p>' +
    order.balance_price / 100 + '</article>').join('')
</script>`

/** From the tap on "配送下单", as it reaches the page, to the first price: less what this provider took to name it. */
async function timeFirstQuote(page: Page) {
  // Whoever taps has looked at the orders first.
  await page.waitForTimeout(2500)
  const button = page.getByRole('button', { name: '配送下单' }).first()
  await button.evaluate((element) =>
    element.addEventListener('click', () => performance.mark('tap'), { capture: true }),
  )
  const drawn = page.evaluate(
    () =>
      new Promise<number>((resolve) => {
        const watcher = new MutationObserver(() => {
          if (!document.querySelector('.provider-row b, .provider-cell b')) return
          watcher.disconnect()
          requestAnimationFrame(() => setTimeout(() => resolve(performance.now())))
        })
        watcher.observe(document.body, { childList: true, subtree: true })
      }),
  )
  await button.tap()
  const time = await drawn
  return page.evaluate((drawn) => {
    const prices = (performance.getEntriesByType('resource') as PerformanceResourceTiming[])
      .filter(({ name, responseEnd }) => name.includes('/delivery/price/') && responseEnd)
      .sort((a, b) => a.responseEnd - b.responseEnd)
    const [tap] = performance.getEntriesByName('tap')
    return { 'ms beyond the first quote': drawn - tap!.startTime - prices[0]!.duration }
  }, time)
}

/** Scrolls fast through a long list. */
async function timeScrolling(page: Page) {
  // What follows the first cards is over.
  await page.waitForTimeout(2500)
  const longest = page.evaluate(
    () =>
      new Promise<number>((resolve) => {
        const times = [0]
        const watcher = new PerformanceObserver((list) => {
          times.push(...list.getEntries().map(({ duration }) => duration))
        })
        watcher.observe({ type: 'longtask' })
        setTimeout(() => resolve(Math.max(...times)), 3000)
      }),
  )
  const tools = await page.context().newCDPSession(page)
  const way = { x: 195, y: 600, yDistance: -12_000, speed: 5000, gestureSourceType: 'mouse' as const }
  await tools.send('Input.synthesizeScrollGesture', way)
  return { 'ms in the longest task while scrolling': await longest }
}

const dispatch = (name: string, delivery_display_mode: number): Scene => ({
  name,
  path: '/?status=confirm',
  ready: '.order-item',
  bare: bare(bareOrders),
  storage(service) {
    Object.assign(service.world.merchants[0]!.setting, { delivery_display_mode })
    return phoneRecords(service, superAdmin)
  },
  limits: { 'ms beyond the first quote': 100 },
  after: timeFirstQuote,
})

export const scenes: Scene[] = [
  {
    name: 'Login page',
    path: '/login',
    ready: '[type=submit]',
    bare: bare(`<h1>沃岚</h1><form><input placeholder="请输入手机号"><input placeholder="请输入验证码">
      <button type="submit">登录</button></form>`),
    storage: () => phoneRecords(),
    limits: { ratio: 2, size: 70 },
  },
  {
    name: 'Order list',
    path: '/?status=confirm',
    ready: '.order-item',
    bare: bare(bareOrders),
    storage: (service) => phoneRecords(service, superAdmin),
    limits: { ratio: 2.5, size: 130 },
  },
  {
    name: 'A thousand orders',
    path: '/?status=created',
    ready: '.order-item',
    bare: bare(bareOrders),
    storage(service) {
      const merchant = service.world.merchants[0]!
      const random = createRandom('bench')
      for (let count = 0; count < 1000; count++) receiveOrder(merchant, newOrder(merchant, random))
      return phoneRecords(service, superAdmin)
    },
    limits: { 'ms in the longest task while scrolling': 50 },
    after: timeScrolling,
  },
  dispatch('Dispatch page', 0),
  dispatch('Dispatch popup', 1),
]
