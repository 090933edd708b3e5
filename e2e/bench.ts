import { writeFileSync } from 'node:fs'
import { chromium, type Browser } from 'playwright-core'
import { sortingOf } from '../demo/channelGoods'
import { chatsOf, customerWrites } from '../demo/chats'
import { addGoods, catalogueOf } from '../demo/goods'
import { receiveOrder } from '../demo/orders'
import { createRandom } from '../demo/random'
import { fillChats, seedChats } from '../demo/seed/chats'
import { newSku } from '../demo/seed/goodsCatalogue'
import { newOrder } from '../demo/seed/orders'
import { seedStock } from '../demo/seed/stock'
import { serveClient } from '../demo/serve'
import { findBrowser } from './browser'
import { superAdmin, type Service } from './phone'
import type { Tab } from './tab'
import { watchTasks } from './tasks'
import { visit, type Screen } from './visit'

/** How long `drawList` takes on a usual phone, in milliseconds. */
const PHONE_TIME = 11

/** A fixed piece of work. Returns the time of its fastest run, because others may use the machine, too. */
function drawList() {
  const rows = Array.from({ length: 300 }, (_, at) => `<p><b>No. ${at}</b> strawberry cake <i>${at}</i></p>`)
  const times = Array.from({ length: 500 }, () => {
    const begun = performance.now()
    const list = document.createElement('div')
    list.innerHTML = rows.join('')
    document.body.append(list)
    void list.offsetHeight
    list.remove()
    return performance.now() - begun
  })
  return Math.min(...times)
}

/** How many times slower a usual phone is than this machine is now. */
async function findSlowdown(browser: Browser) {
  const page = await browser.newPage()
  const slowdown = Math.max(PHONE_TIME / (await page.evaluate(drawList)), 1)
  await page.close()
  return slowdown
}

type Merchant = Service['world']['merchants'][number]
type SetUp = (merchant: Merchant) => void

/** A screen with which the client may start. What it loads must not grow with the client. */
interface FirstScreen extends Screen {
  setUp?: SetUp
  /** The phone has opened the screen before and has stored its data. */
  isStored?: boolean
  /** The limit for JavaScript and CSS, in kB. */
  maxSize: number
  /**
   * What a slow machine shows, plus a tenth: a limit for fast ones would say "over" there. The order list did 2.8 times
   * the work of its bare page on a slow machine and 2.3 on a fast one. The login page (2.0) and the message centre (1.9)
   * were measured on the fast one only, and are taken to differ as much.
   */
  maxRatio: number
  /** A bare page for comparison: it requests the same data and shows it as plain HTML. */
  bare: string
}

const orderList = { path: '/?status=confirm', ready: '.order-item', as: superAdmin }

const firstScreens: FirstScreen[] = [
  {
    name: 'Login page',
    path: '/login',
    ready: '[type=submit]',
    maxSize: 70,
    maxRatio: 2.7,
    bare: `<h1>沃岚</h1><form><input placeholder="请输入手机号"><input placeholder="请输入验证码">
      <button type="submit">登录</button></form>`,
  },
  {
    ...orderList,
    name: 'Order list',
    maxSize: 130,
    maxRatio: 3.1,
    // The same twenty orders, ten from each order back end.
    bare: `<script type="module">
      const { token } = JSON.parse(localStorage.accountInfo)
      const query = new URLSearchParams({ status: 'confirm', count: 10, page: 1, token, uuid: '', v: '6.8.9' })
      const ask = async (path) => (await (await fetch('/demo/' + path + '?' + query)).json()).data
      const orders = (await Promise.all([ask('main/order/list/'), ask('eleme/order/index/')])).flat()
      document.body.innerHTML = orders.map((order) => '<article class="order-item"><h2>' + order.sn + '</h2><p>' +
        order.real_name + ' ' + order.phone + '<p>' + order.address + '<p>' + order.user_remark + '<p>' +
        order.balance_price / 100 + '</article>').join('')
    </script>`,
  },
  {
    name: 'Message centre with a thousand conversations',
    path: '/message',
    ready: '.msg-card',
    as: superAdmin,
    // More than a third of this is the database, which runs in a worker.
    maxSize: 210,
    maxRatio: 2.5,
    isStored: true,
    setUp(merchant) {
      merchant.part(seedChats).areSilent = true
      while (chatsOf(merchant).length < 1000) customerWrites(merchant)
    },
    // The service sends all conversations at once; the bare page shows the first twenty.
    bare: `<script type="module">
      const { token } = JSON.parse(localStorage.accountInfo)
      const body = new URLSearchParams({ user_id: 0, direction: 1, token, uuid: '', v: '6.8.9' })
      const { data } = await (await fetch('/demo/im/App/GetUserList/', { method: 'POST', body })).json()
      document.body.innerHTML = data.slice(0, 20).map(({ real_name, msg }) => '<article class="msg-card"><h2>' + real_name +
        '</h2><time>' + msg.send_time + '</time><p>' + msg.msg_content + '</article>').join('')
    </script>`,
  },
]

/** A screen that has been open for a moment, to measure how fast it responds. */
interface OpenScreen extends Screen {
  setUp: SetUp
  measure: (tab: Tab, browser: Browser, merchant: Merchant) => Promise<number>
  unit: string
  limit: number
}

/** Waits until the work after the first paint, a push, a tap or a key is over. */
const settle = () => new Promise((resolve) => setTimeout(resolve, 1700))

const begin = () => void performance.mark('now')

const random = createRandom('bench')
function fillOrders(merchant: Merchant, count: number) {
  const listed = merchant.orders.filter(({ status }) => status === 'created').length
  for (let more = listed; more < count; more++) receiveOrder(merchant, newOrder(merchant, random))
}

/** New orders arrive while the list is shown. Returns the longest task, in CPU milliseconds. */
async function timePushes(tab: Tab, browser: Browser, merchant: Merchant) {
  const { after } = await watchTasks(browser, async () => {
    await tab.run(begin)
    for (let count = 0; count < 5; count++) {
      receiveOrder(merchant, newOrder(merchant, random))
      await settle()
    }
  })
  return Math.max(...after)
}

/** The time from the tap on "数据" to its page, on a line that got slow after the client had started. */
async function timeTab(tab: Tab) {
  const line = { offline: false, latency: 400, downloadThroughput: 1.5e6 / 8, uploadThroughput: 1.5e6 / 8 }
  await tab.send('Network.enable')
  await tab.send('Network.emulateNetworkConditions', line)
  return tab.run(async () => {
    const drawn = window.paintOf('.period-tabs')
    const tap = performance.now()
    const button = [...document.querySelectorAll('nav button')].find(
      (each) => each.textContent!.trim() === '数据',
    )
    ;(button as HTMLElement).click()
    return (await drawn) - tap
  })
}

/** Scrolls fast through a long list and types in it. Returns the longest task, in CPU milliseconds. */
async function timeScrolling(
  tab: Tab,
  browser: Browser,
  open: () => unknown = begin,
  { yDistance = -10_000, typed = '' } = {},
) {
  const { after } = await watchTasks(browser, async () => {
    await tab.run(open)
    const way = { x: 195, y: 600, yDistance, speed: 5000, gestureSourceType: 'mouse' }
    await tab.send('Input.synthesizeScrollGesture', way)
    if (typed) await tab.run(() => document.querySelector<HTMLElement>('main textarea')!.focus())
    for (const text of typed) await tab.send('Input.insertText', { text })
  })
  return Math.max(...after)
}

function openGoods() {
  performance.mark('now')
  const button = [...document.querySelectorAll('button')].find((each) => each.textContent === '选择商品')!
  button.click()
  return window.paintOf('.goods-card')
}

function openCategory() {
  performance.mark('now')
  const tab = [...document.querySelectorAll<HTMLElement>('.side-tabs button')].at(-1)!
  tab.click()
  return window.paintOf('.goods-card')
}

function openGoodsForm() {
  performance.mark('now')
  document.querySelector<HTMLElement>('.goods-card')!.click()
  return window.paintOf('.sku-row')
}

/** Taps "保存" in the form of a goods item. Returns the longest task until it is sent, in CPU milliseconds. */
async function timeGoodsSave(tab: Tab, browser: Browser) {
  await tab.run(openGoodsForm)
  await tab.run(settle)
  const { after } = await watchTasks(browser, () =>
    tab.run(() => {
      performance.mark('now')
      const { fetch } = window
      const isSent = new Promise<void>((resolve) => {
        window.fetch = (address, request) => {
          if (String(address).includes('/goods/submit/')) setTimeout(resolve)
          return fetch(address, request)
        }
      })
      const button = [...document.querySelectorAll('button')].find(
        (each) => each.textContent!.trim() === '保存',
      )!
      button.click()
      return isSent
    }),
  )
  return Math.max(...after)
}

/** Taps what has this text, once it is there. */
async function tapText(text: string) {
  const controls = 'button, [role="button"], [role="option"]'
  const find = () =>
    [...document.querySelectorAll<HTMLElement>(controls)].findLast((each) =>
      (each.ariaLabel || each.textContent!).includes(text),
    )
  for (let wait = 0; !find(); wait++) {
    if (wait > 100) throw new Error(`Nothing to tap says ${text}`)
    await new Promise((resolve) => setTimeout(resolve, 100))
  }
  find()!.click()
  // Time for the sheet or page that it opens or closes.
  await new Promise((resolve) => setTimeout(resolve, 500))
}

/** Goes into a field, whose text the next key replaces. */
function enter(field: string) {
  const input = document.querySelector<HTMLInputElement>(field)!
  input.focus()
  input.select()
}

/**
 * Taps these texts one after the other and then types into fields, each named by its label or placeholder. Returns the
 * longest task while typing, in CPU milliseconds.
 */
const timeTyping = (way: string[], typed: Record<string, string>) => async (tab: Tab, browser: Browser) => {
  for (const text of way) await tab.run(tapText, text)
  await tab.run(settle)
  const { after } = await watchTasks(browser, async () => {
    await tab.run(begin)
    for (const [name, text] of Object.entries(typed)) {
      await tab.run(enter, `[aria-label="${name}"], [placeholder="${name}"]`)
      for (const key of text) {
        await tab.send('Input.insertText', { text: key })
        // Searches begin half a second after a key.
        await tab.run(() => new Promise((resolve) => setTimeout(resolve, 700)))
      }
    }
    await tab.run(settle)
  })
  return Math.max(...after)
}

let longChat = 0

/** Opens a chat whose messages the phone has already, and scrolls up in it. */
async function timeChat(tab: Tab, browser: Browser) {
  /** Opens the chat and leaves it. Returns the size of the messages that the phone still lacked. */
  const look = async (id: number) => {
    location.hash = `#/message/im?user_id=${id}`
    await window.paintOf('.msg-item')
    history.back()
    await new Promise((resolve) => setTimeout(resolve, 2000))
    const replies = performance.getEntriesByType('resource') as PerformanceResourceTiming[]
    return replies.findLast(({ name }) => name.includes('/GetMsgList/'))!.decodedBodySize
  }
  const openAgain = () => {
    performance.mark('now')
    history.forward()
    return window.paintOf('.msg-item')
  }
  while ((await tab.run(look, longChat)) > 100);
  return timeScrolling(tab, browser, openAgain, { yDistance: 10_000 })
}

/** The time from the tap on "配送下单" to the first price, less the time of the request for that price. */
const timeFirstQuote = (tab: Tab) =>
  tab.run(async () => {
    const button = [...document.querySelectorAll('button')].find((each) => each.textContent === '配送下单')!
    const drawn = window.paintOf('.provider-row b, .provider-cell b')
    const tap = performance.now()
    button.click()
    const time = (await drawn) - tap
    const prices = (performance.getEntriesByType('resource') as PerformanceResourceTiming[])
      .filter(({ name, responseEnd }) => /\/(ck)?price\//i.test(name) && responseEnd)
      .sort((a, b) => a.responseEnd - b.responseEnd)
    return time - prices[0]!.duration
  })

/** The time from the tap on a card to the page with its order, less the time of the page's request. */
const timeDetail = (tab: Tab) =>
  tab.run(async () => {
    const drawn = window.paintOf('.order-detail .detail-rows button')
    const tap = performance.now()
    document.querySelector<HTMLElement>('.order-item .card-header')!.click()
    const time = (await drawn) - tap
    const replies = performance.getEntriesByType('resource') as PerformanceResourceTiming[]
    return time - replies.find(({ name }) => /\/order\/(detail|order)\//.test(name))!.duration
  })

const dispatch = (name: string, delivery_display_mode: number): OpenScreen => ({
  ...orderList,
  name,
  setUp: ({ setting }) => Object.assign(setting, { delivery_display_mode }),
  measure: timeFirstQuote,
  unit: 'ms beyond the first quote',
  limit: 100,
})

const typing = { unit: 'ms in the longest task while the user types', limit: 50 }

const openScreens: OpenScreen[] = [
  {
    ...orderList,
    name: 'New orders above three hundred',
    path: '/?status=created',
    setUp: (merchant) => fillOrders(merchant, 300),
    measure: timePushes,
    unit: 'ms in the longest task while they come',
    limit: 80,
  },
  {
    ...orderList,
    name: 'Reports on a slow line',
    setUp() {},
    measure: timeTab,
    unit: 'ms until their page stands',
    limit: 400,
  },
  {
    ...orderList,
    name: 'A thousand orders',
    path: '/?status=created',
    setUp: (merchant) => fillOrders(merchant, 1000),
    measure: (tab, browser) => timeScrolling(tab, browser),
    unit: 'ms in the longest task while scrolling',
    limit: 50,
  },
  {
    ...orderList,
    name: 'As many in the order query',
    path: '/order/query',
    setUp() {},
    measure: (tab, browser) => timeScrolling(tab, browser),
    unit: 'ms in the longest task while scrolling',
    limit: 50,
  },
  {
    name: 'A thousand goods to choose from',
    path: '/order/form',
    ready: '.btn-primary',
    as: superAdmin,
    setUp(merchant) {
      const goods = sortingOf(merchant).shops.get(merchant.channels[0]!.id)!
      const more = Array.from({ length: 1000 }, (_, at) => ({
        ...goods[0]!,
        id: at + 1,
        name: `${at}号蛋糕 6寸`,
      }))
      goods.push(...more)
    },
    measure: (tab, browser) => timeScrolling(tab, browser, openGoods),
    unit: 'ms in the longest task while they open and scroll',
    limit: 50,
  },
  {
    name: 'A goods of 200 SKUs on six platforms',
    path: '/goods/list',
    ready: '.goods-card',
    as: superAdmin,
    setUp(merchant) {
      const channels = ['velmora', 'swiftbuy', 'eleme', 'ebai', 'doudian', 'daojia']
      const onEach = <T>(value: T) => Object.fromEntries(channels.map((tag) => [tag, value]))
      const entry = (propertyId: number, propertyName: string, value: string) => ({
        propertyId,
        propertyName,
        propertyValues: [{ propertyId: propertyId * 10, propertyName: value }],
      })
      const sale_propertys = onEach({ 31: entry(31, '口味', '原味'), 32: entry(32, '规格', '6寸') })
      const skus = Array.from({ length: 200 }, (_, at) =>
        newSku(at + 1, `${at + 1}号口味`, 98, { sale_propertys }),
      )
      const source_cate_map = onEach({ name: '蛋糕', value: '2,201' })
      Object.assign(catalogueOf(merchant).goods[0]!, { channels, source_cate_map, skus })
    },
    measure: timeGoodsSave,
    unit: 'ms in the longest task until it is sent',
    // The browser takes most of this to encode and send the 1.5 MB of such a form.
    limit: 150,
  },
  {
    name: 'A category of a thousand goods',
    path: '/goods/list',
    ready: '.goods-card',
    as: superAdmin,
    setUp(merchant) {
      const { categories, goods } = catalogueOf(merchant)
      const { thumb, shops } = goods[0]!
      const id = 9999
      categories.push({ id, name: '蛋糕大全', child: [] })
      for (let at = 0; at < 1000; at++) {
        const skus = [newSku(0, '', 98)]
        addGoods(merchant, { name: `${at}号蛋糕 6寸`, category_id: id, thumb, shops, skus })
      }
    },
    measure: (tab, browser) => timeScrolling(tab, browser, openCategory),
    unit: 'ms in the longest task while it opens and scrolls',
    limit: 50,
  },
  {
    name: 'A goods with 200 SKUs',
    path: '/goods/list',
    ready: '.goods-card',
    as: superAdmin,
    setUp(merchant) {
      const [goods] = catalogueOf(merchant).goods
      goods!.skus = Array.from({ length: 200 }, (_, at) => newSku(at + 1, `${at}号口味 6寸`, 98))
    },
    measure: (tab, browser) => timeScrolling(tab, browser, openGoodsForm, { typed: '草莓云朵蛋糕' }),
    unit: 'ms in the longest task while it opens, scrolls and is typed into',
    limit: 50,
  },
  {
    name: 'The properties of 200 SKUs',
    path: '/goods/list',
    ready: '.goods-card',
    as: superAdmin,
    setUp(merchant) {
      const roses = { name: '鲜花绿植 -> 鲜花花束 -> 玫瑰', value: [202, 20201, 2020101] }
      const skus = Array.from({ length: 200 }, (_, at) => newSku(at + 1, `${at + 1}枝`, 99))
      const own = { name: '红玫瑰', channels: ['ebai'], source_cate_map: { ebai: roses }, skus }
      Object.assign(catalogueOf(merchant).goods[0]!, own)
    },
    async measure(tab, browser) {
      const typed = await timeTyping(['红玫瑰', '销售属性'], { 请输入适用人数: '12345' })(tab, browser)
      return Math.max(typed, await timeScrolling(tab, browser))
    },
    unit: 'ms in the longest task while the user types and scrolls',
    limit: 50,
  },
  {
    name: 'An order of three hundred goods',
    path: '/order/form?orderId=1',
    ready: '.goods-row',
    as: superAdmin,
    setUp(merchant) {
      const order = newOrder(merchant, random, { is_picker: 0 })
      const goods = Array.from({ length: 300 }, (_, at) => ({ ...order.goods[0]!, id: at + 1 }))
      receiveOrder(merchant, { ...order, id: '1', goods })
    },
    measure: timeTyping([], { 门牌号: '3-2', 收货人: 'Zhou', 手机号: '138' }),
    ...typing,
  },
  {
    name: 'Places on the map',
    path: '/order/form',
    ready: '.btn-primary',
    as: superAdmin,
    setUp() {},
    measure: timeTyping(['选择地址'], { 搜索关键地址信息: '文三路公寓' }),
    ...typing,
  },
  {
    name: 'A stock-take of five hundred items',
    path: '/stock/order?currentOrderKey=check',
    ready: '.qvr-tabbar',
    as: superAdmin,
    setUp(merchant) {
      const { items } = merchant.part(seedStock)
      for (let id = 9001; id <= 9480; id++)
        items.push({ ...items[0]!, id, name: `物品${id}`, warehouses: new Set([11]) })
    },
    measure: timeTyping(
      ['新建', '盘点类型', '全部盘点', '选择仓库', '中央厨房总仓', '盘点日期', '确定', '下一步'],
      { 库存: '12.5' },
    ),
    ...typing,
  },
  {
    name: 'A chat of ten thousand messages',
    path: '/message',
    ready: '.msg-card',
    as: superAdmin,
    setUp: (merchant) => void (longChat = fillChats(merchant)),
    measure: timeChat,
    unit: 'ms in the longest task while it opens and scrolls',
    limit: 50,
  },
  {
    ...orderList,
    name: 'Order detail',
    setUp: () => {},
    measure: timeDetail,
    unit: 'ms beyond the reply',
    limit: 100,
  },
  dispatch('Dispatch page', 0),
  dispatch('Dispatch popup', 1),
]

const ranked = (numbers: number[], share: number) =>
  numbers.sort((a, b) => a - b)[Math.floor(numbers.length * share)]!
const median = (numbers: number[]) => ranked(numbers, 1 / 2)
/** Varies less than the median, because all that disturbs a run makes it longer. */
const lowerQuartile = (numbers: number[]) => ranked(numbers, 1 / 4)

/** Prints the figures, most of them the median of their runs, and tells whether all are within their limits. */
export async function bench(client: string, { pairs, onlySizes }: { pairs: number; onlySizes: boolean }) {
  const service = await serveClient(client)
  const browser = await chromium.launch({ executablePath: findBrowser({ likeUsers: true }) })
  let isWithin = true

  function print(value: number, unit: string, limit = Infinity) {
    const isOver = value > limit
    isWithin &&= !isOver
    const most = limit < Infinity ? ` (at most ${limit})` : ''
    console.info(`  ${value.toFixed(1)} ${unit}${most}${isOver ? '  ← over' : ''}`)
  }

  async function store(screen: Screen) {
    const { tab } = await visit(browser, service, screen)
    await settle()
    return tab.leave()
  }

  async function look(screen: Screen & { isStored?: boolean }, options?: Parameters<typeof visit>[3]) {
    const profile = screen.isStored && !options?.url ? await store(screen) : undefined
    const { tab, ...figures } = await visit(browser, service, screen, { profile, ...options })
    await tab.close()
    return figures
  }

  /** The least of three runs: a busy machine may count files that are loaded after the first paint. */
  async function sizeOf(screen: FirstScreen) {
    const sizes = []
    for (let run = 0; run < 3; run++) sizes.push((await look(screen)).size)
    return Math.min(...sizes)
  }

  /** Opens the client and the bare page in turns, so that a busy machine slows both down alike. */
  async function compare(screen: FirstScreen) {
    const url = `${service.url}/bare.html`
    // With no script on the page, the headless browser may run `prepare` too late, which then waits forever.
    const head = '<!doctype html><meta name="viewport" content="width=device-width"><script>0</script>'
    writeFileSync(`${client}/bare.html`, head + screen.bare)
    const own = []
    const bare = []
    const slowdown = 4
    for (let pair = 0; pair < pairs; pair++) {
      own.push(await look(screen, { slowdown }))
      bare.push(await look(screen, { slowdown, url }))
    }
    const [work, bareWork] = [own, bare].map((runs) => lowerQuartile(runs.map(({ work }) => work)))
    print(work! / bareWork!, "× the main thread's work on the bare page", screen.maxRatio)
    print(median(own.map(({ work }) => work)), 'ms of such work')
    print(median(own.map(({ time }) => time)), 'ms until it is painted')
  }

  for (const screen of firstScreens) {
    screen.setUp?.(service.world.merchants[0]!)
    console.info(`\n${screen.name}`)
    print(await sizeOf(screen), 'kB of JavaScript and CSS', screen.maxSize)
    if (!onlySizes) await compare(screen)
  }

  for (const screen of onlySizes ? [] : openScreens) {
    screen.setUp(service.world.merchants[0]!)
    const slowdown = await findSlowdown(browser)
    const times = []
    for (let run = 0; run < pairs / 5; run++) {
      const { tab } = await visit(browser, service, screen)
      await settle()
      await tab.send('Emulation.setCPUThrottlingRate', { rate: slowdown })
      times.push(await screen.measure(tab, browser, service.world.merchants[0]!))
      await tab.close()
    }
    console.info(`\n${screen.name} (CPU slowed down ${slowdown.toFixed(1)} times)`)
    print(median(times), screen.unit, screen.limit)
  }

  await browser.close()
  await service.close()
  return isWithin
}
