/*
 * Mounts the report pages on a fake `$api` and checks what they ask for and what they show. A call
 * is put into `asked` with its own `answer` and `refuse`, so a test decides when and in which
 * order replies arrive. `mount` puts a page into `root`, `tap` clicks a button by its label, and
 * `last` finds the newest question for a path. Pickers, charts and the layer of shops are stubs
 * with fixed results.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { createApp, h, type Component } from 'vue'
import { createMemoryHistory, createRouter, RouterView } from 'vue-router'
import { useAccountStore } from '@/store/modules/account'
import { useAppStore } from '@/store/modules/app'
import ReportGoods from './parts/ReportGoods.vue'
import Weekly from './parts/Weekly.vue'
import Report from './index.vue'

/**
 * A call that waits for its reply. Its promise stays pending until `answer` or `refuse` is called.
 */
interface Question {
  path: string
  fields: Record<string, unknown>
  answer(data?: unknown): void
  refuse(): void
}
const asked: Question[] = []

// Vitest hoists this above the imports, so the pages get the fake. `asked` is touched only when a
// call is made, and by then the constant exists.
vi.mock('@/api', async (load) => ({
  ...(await load<object>()),
  $api: {
    call: (path: string, fields: object) =>
      new Promise((resolve, reject) =>
        asked.push({
          path,
          fields: { ...fields },
          // Wrapped in `data`, because `get` in requests.ts unwraps it again.
          answer: (data) => resolve({ data }),
          refuse: () => reject({ message: '系统繁忙' }),
        }),
      ),
  },
}))
vi.mock('@/composables/pickers', () => ({ pickDays: async () => ['2026-03-01', '2026-03-09'] }))
vi.mock('@/components/kit/LineChart.vue', () => ({ default: () => h('figure') }))
vi.mock('@/components/kit/BarChart.vue', () => ({ default: () => h('figure') }))
vi.mock('@/components/order/list/ShopsLayer.vue', () => ({
  default: {
    emits: ['selected'],
    setup: (_props: object, { emit }: { emit: (...event: unknown[]) => void }) => {
      // Has the shape that `onSelectShop` takes; the ids are joined to '7' there.
      const choice = { city: '', shop_ids: ['7'], shop_num: 1 }
      return () => h('button', { onClick: () => emit('selected', choice) }, '选择武林店')
    },
  },
}))

let root: HTMLElement
/**
 * A timer runs after the promise callbacks that are already waiting, so replies have reached the
 * page by then.
 */
const settle = () => new Promise((resolve) => setTimeout(resolve))
const text = () => root.textContent!
const to = (path: string) => asked.filter((question) => question.path === path)
const last = (path: string) => to(path).at(-1)!
async function mount(component: Component) {
  root = document.body.appendChild(document.createElement('div'))
  const router = createRouter({ history: createMemoryHistory(), routes: [{ path: '/', component }] })
  // Finished before mounting, so that RouterView has its page at the first render. Some tests read
  // `last` right after `mount`.
  await router.push('/')
  createApp({ render: () => h(RouterView) })
    .use(router)
    .mount(root)
}
async function tap(name: string) {
  const buttons = [...root.querySelectorAll('button')]
  // The whole label must match, apart from spaces around it. Without such a button `click` throws
  // and the test fails here.
  buttons.find((button) => button.textContent!.trim() === name)!.click()
  await settle()
}

beforeEach(() => {
  // Emptied in place, because the mock pushes into this same array.
  asked.length = 0
  document.body.innerHTML = ''
  // The stores are used below outside an app, so a fresh Pinia must be active first.
  setActivePinia(createPinia())
  useAccountStore().accountDetailData = { id: 1, access: '11' }
  useAppStore().appIndexData = {
    access_shops: [{ id: 7, title: '青禾烘焙（武林店）', title_simple: '武林店' }],
  }
})

test('who may not see figures asks for none', async () => {
  useAccountStore().accountDetailData = { id: 2, access: '4,13' }
  await mount(Report)
  // Gives a late call the time to turn up in `asked`.
  await settle()
  expect(text()).toContain('暂无权限')
  expect(asked).toEqual([])
})

test('each period is asked for as the service knows it', async () => {
  await mount(Report)
  const days = { start_time: '2018-09-01', end_time: '2018-12-01' }
  const all = { shop_id: '', city: '' }
  expect(last('/analyze/summary/').fields).toEqual({ type: 'runtime', filter_time: '0', ...days, ...all })
  await tap('昨日')
  expect(last('/analyze/summary/').fields).toEqual({ type: 'history', filter_time: '1', ...days, ...all })
  await tap('自定义')
  const own = { start_time: '2026-03-01', end_time: '2026-03-09' }
  expect(last('/analyze/summary/').fields).toEqual({ type: 'history', filter_time: 9999, ...own, ...all })
})

test('no figures stand under the name of another shop or period', async () => {
  await mount(Report)
  const today = last('/analyze/summary/')
  // The service counts in fen: 123450 reads 1234.5元. The -550 must show as 5.5, and the check
  // leaves its sign open.
  today.answer({ balance: { value: 123450, basic: -550 } })
  await settle()
  expect(text()).toContain('1234.5元')
  expect(text()).toContain('5.5')

  await tap('选择武林店')
  expect(text()).toContain('武林店')
  expect(text()).not.toContain('1234.5')
  const shop = last('/analyze/summary/')
  expect(shop.fields).toMatchObject({ shop_id: '7' })

  await tap('昨日')
  last('/analyze/summary/').answer({ balance: { value: 200 } })
  // The earlier question, for today, is answered after the one for yesterday. Its 999900 fen must
  // not push out the 2元.
  shop.answer({ balance: { value: 999900 } })
  await settle()
  expect(text()).toContain('2元')
  expect(text()).not.toContain('9999')

  await tap('本月')
  // The 2元 belonged to yesterday, so after this failure they may not stand under the new period.
  last('/analyze/summary/').refuse()
  await settle()
  expect(text()).not.toContain('2元')
  expect(text()).toContain('加载失败')
})

test('what tells about all shops says so, in periods of its own', async () => {
  await mount(Report)
  await tap('选择武林店')
  await tap('商品')
  expect(root.querySelector('h1')!.textContent).toBe('全部门店')
  // The list of goods is asked for without a shop, so the heading names all shops although one is
  // chosen.
  expect(last('/report/goodsList/').fields).not.toHaveProperty('shop_id')
  await tap('更多')
  expect(root.querySelector('h1')!.textContent).toBe('全部门店')
  await tap('价格区间')
  expect(root.querySelector('h1')!.textContent).toBe('武林店')
  expect(last('/analyze/price/').fields).toMatchObject({ shop_id: '7', filter_time: '0' })
  // A tap on the tab that is already open asks once more.
  await tap('价格区间')
  expect(to('/analyze/price/')).toHaveLength(2)
})

test('the totals of the goods are as new as the goods below them', async () => {
  await mount(ReportGoods)
  const answer = async (value: number) => {
    last('/report/goodsSummary/').answer({ number: { title: '今日销量', value, unit: '件' } })
    last('/report/goodsList/').answer([{ index: 1, name: '海盐可颂' }])
    await settle()
  }
  await answer(3)
  expect(text()).toContain('3件')
  await tap('今日')
  await answer(4)
  expect(text()).toContain('4件')
  // One tap on the period renewed the totals as well as the list: two questions each.
  expect([to('/report/goodsSummary/').length, to('/report/goodsList/').length]).toEqual([2, 2])
})

// 19.9 earns praise and '20' doesn't. A rate of null must not pass for 0, which `Number(null)`
// would give.
test.each([
  [19.9, true],
  ['20', false],
  [null, false],
  [undefined, false],
])('a timeout rate of %s is praised: %s', async (timeout_rate, isPraised) => {
  await mount(Weekly)
  expect(text()).not.toContain('配送体检')
  last('/newspaper/weekly/').answer({ timeout_rate, result: { confirm: { status: '1' } } })
  await settle()
  expect(text().includes('继续保持')).toBe(isPraised)
  expect(text().match(/合格/g)).toHaveLength(1)
  expect(text().match(/改进/g)).toHaveLength(3)
})

test('a weekly report keeps its name until the next one is there', async () => {
  const period = (name: string, start_date: string) => ({ name, value: { start_date, end_date: start_date } })
  const filter = { periods: [period('本周', '2026-03-09'), period('上周', '2026-03-02')] }
  const summary = [{ title: '有效订单', value: '12单', tips: '' }]
  await mount(Weekly)
  last('/newspaper/weekly/').answer({ filter, summary })
  await settle()
  await tap('本周')
  await tap('上周')
  const name = () => root.querySelector('header button')!.textContent!.trim()
  expect(last('/newspaper/weekly/').fields).toEqual({ start_date: '2026-03-02', end_date: '2026-03-02' })
  // The question for last week is out, yet 本周 still stands over its 12单. Name and figures change
  // together once the reply is there.
  expect([name(), text().includes('12单')]).toEqual(['本周', true])
  last('/newspaper/weekly/').answer({ filter, summary })
  await settle()
  expect(name()).toBe('上周')
})
