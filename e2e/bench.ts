import { receiveOrder } from '../demo/orders'
import { createRandom } from '../demo/random'
import { newOrder } from '../demo/seed/orders'
import { phoneRecords, superAdmin, type Service } from './phone'
import type { Tab } from './tab'

export { serveClient } from '../demo/serve'
export { findBrowser } from './browser'
export { openTab } from './tab'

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
  after?: (tab: Tab) => Promise<Record<string, number>>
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

/**
 * From the tap on "配送下单" to the first price: less what this provider took to name it. Runs on the page, and
 * begins late: whoever taps has looked at the orders first.
 */
async function timeFirstQuote() {
  await new Promise((resolve) => setTimeout(resolve, 2500))
  const button = [...document.querySelectorAll('button')].find((each) => each.textContent === '配送下单')!
  const tap = performance.now()
  const drawn = new Promise<number>((resolve) => {
    const watcher = new MutationObserver(() => {
      if (!document.querySelector('.provider-row b, .provider-cell b')) return
      watcher.disconnect()
      requestAnimationFrame(() => setTimeout(() => resolve(performance.now())))
    })
    watcher.observe(document.body, { childList: true, subtree: true })
  })
  button.click()
  const time = (await drawn) - tap
  const prices = (performance.getEntriesByType('resource') as PerformanceResourceTiming[])
    .filter(({ name, responseEnd }) => /\/(ck)?price\//i.test(name) && responseEnd)
    .sort((a, b) => a.responseEnd - b.responseEnd)
  return { 'ms beyond the first quote': time - prices[0]!.duration }
}

/** The longest task in the next three seconds, on the page. */
const longestTask = () =>
  new Promise<number>((resolve) => {
    const times = [0]
    new PerformanceObserver((list) => {
      times.push(...list.getEntries().map(({ duration }) => duration))
    }).observe({ type: 'longtask' })
    setTimeout(() => resolve(Math.max(...times)), 3000)
  })

/** Scrolls fast through a long list. */
async function timeScrolling(tab: Tab) {
  // What follows the first cards is over.
  await new Promise((resolve) => setTimeout(resolve, 2500))
  const longest = tab.run(longestTask)
  const way = { x: 195, y: 600, yDistance: -12_000, speed: 5000, gestureSourceType: 'mouse' }
  await tab.send('Input.synthesizeScrollGesture', way)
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
  after: (tab) => tab.run(timeFirstQuote),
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
