/*
 * Runs the channel list and the form of an online shop in a real app with a router, and replaces
 * only the calls to the service. A test sets `answers`, opens a path, then works on the page
 * through its buttons or the event bus and reads the text of the document. The answers, the
 * recorded calls and the toast are shared by the tests, so they are reset before each one.
 */
import { createPinia, setActivePinia } from 'pinia'
import { createApp, h, type App } from 'vue'
import { createMemoryHistory, createRouter, RouterView, type Router } from 'vue-router'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { $api } from '@/api'
import { eventBus } from '@/utils/eventBus'
import { toast } from '@/utils/toast'
import Form from './form.vue'
import List from './index.vue'

type Fields = Record<string, unknown>

const tabs = [
  { tag: 'eleme', name: '饿了么', num: 11 },
  { tag: 'weimob', name: '微盟', num: 0 },
]
/**
 * Serves both as a row of the list and as the detail. Its `category_id` 2 is '蛋糕' in the default
 * config, and its `plat_shop_id` 9 is the id of the merchant's shop in '/shop/list/'.
 */
const shop = {
  id: 7,
  tag: 'eleme',
  name: '青禾烘焙',
  source_id: 'E7',
  source_key: 1,
  category_id: 2,
  shop_id: 0,
  plat_shop_id: 9,
  release_type: 1,
}
/**
 * Counts from 0, so `shops(10)` ends with '9号店'. Tests wait for that name to know that the rows
 * are there.
 */
const shops = (count: number) =>
  Array.from({ length: count }, (_, at) => ({ ...shop, id: at, name: `${at}号店` }))

/** What the service answers, by path; a function may wait or refuse. */
let answers: Record<string, unknown>
/**
 * The answer is looked up when the call is made, so a test can replace it while the page is open.
 * A function that throws makes the call reject, and a path without an answer gives `data:
 * undefined`.
 */
const call = vi.spyOn($api, 'call').mockImplementation(async (path, fields) => {
  const answer = answers[path]
  return { data: typeof answer === 'function' ? await answer(fields) : answer }
})
const sent = (path: string) => call.mock.calls.filter(([url]) => url === path).map(([, fields]) => fields)

let app: App
let router: Router
async function open(path: string) {
  router = createRouter({
    history: createMemoryHistory(),
    routes: [
      { path: '/', component: { render: () => null } },
      { path: '/channel', name: 'channel', component: List },
      { path: '/channel/form', name: 'channelForm', component: Form },
    ],
  })
  // Awaited before mounting, so that the page finds its route and query at its first render.
  await router.push(path)
  app = createApp(() => h(RouterView)).use(router)
  app.use(createPinia()).mount(document.body)
}
const text = () => document.body.textContent
const shows = (words: string) => vi.waitFor(() => expect(text()).toContain(words))
/**
 * A timer fires after the promise callbacks that are already waiting. Needed before checking that
 * something is absent, as `waitFor` would pass at once.
 */
const settled = () => new Promise((resolve) => setTimeout(resolve))
/**
 * An `aria-label` wins over the text. Gives undefined if there is no such button, which the tests
 * use to check that it isn't offered.
 */
const button = (name: string) =>
  [...document.querySelectorAll('button')].find(
    (each) => (each.getAttribute('aria-label') ?? each.textContent?.trim()) === name,
  )

beforeEach(() => {
  // Forgets the recorded calls but keeps the mocked implementation.
  call.mockClear()
  toast.value = undefined
  setActivePinia(createPinia())
  answers = {
    '/channel/getChannelTabs/': tabs,
    '/channel/getChannelList/': { data: shops(10), isLast: true },
    '/channel/detail/': shop,
    '/channel/config/': { category: { a: { value: 1, name: '鲜花' }, b: { value: 2, name: '蛋糕' } } },
    '/shop/list/': [{ id: 9, title: '<b>总店</b>' }],
  }
})
afterEach(() => app.unmount())

test('a late answer of the tab left before does not show under the next one', async () => {
  let answerLate = (_reply: object) => {}
  const late = new Promise<object>((resolve) => (answerLate = resolve))
  answers['/channel/getChannelList/'] = ({ tag }: Fields) =>
    tag === 'weimob' ? { data: [{ ...shop, name: '微盟店' }], isLast: true } : late
  await open('/channel')
  await shows('饿了么 (11)')
  button('微盟')!.click()
  await shows('微盟店')
  expect(router.currentRoute.value.query).toEqual({ tag: 'weimob' })
  // The late reply has 11 shops, enough to bring up the search button. Had it been taken, both the
  // '号店' rows and that button would show.
  answerLate({ data: shops(11), isLast: true })
  await settled()
  expect(text()).not.toContain('号店')
  expect(button('搜索')).toBeUndefined()
})

test.each([
  [10, false],
  [11, true],
])('%i shops on show can be searched: %s', async (count, canSearch) => {
  answers['/channel/getChannelList/'] = { data: shops(count), isLast: true }
  await open('/channel')
  await shows('9号店')
  // Lets the page finish, so that a search button that comes late isn't missed in the case of 10.
  await settled()
  expect(!!button('搜索')).toBe(canSearch)
})

test('without the platforms nothing is listed or bound until they come', async () => {
  const refuse = () => {
    throw { message: '系统繁忙' }
  }
  answers['/channel/getChannelTabs/'] = refuse
  await open('/channel')
  await shows('加载失败')
  expect([toast.value?.text, button('绑定新的店铺')]).toEqual(['系统繁忙', undefined])
  // The tabs come first: without them the list isn't even asked for.
  expect(sent('/channel/getChannelList/')).toEqual([])
  answers['/channel/getChannelTabs/'] = tabs
  button('重新加载')!.click()
  await shows('9号店')
  // If reloading fails, the rows that are already shown stay.
  answers['/channel/getChannelTabs/'] = refuse
  // Emptied so that the wait below sees the toast of the second failure, not the one from opening
  // the page.
  toast.value = undefined
  eventBus.$emit('channelBindSuccess')
  await vi.waitFor(() => expect(toast.value?.text).toBe('系统繁忙'))
  expect([text().includes('9号店'), !!button('绑定新的店铺')]).toEqual([true, true])
})

test('the platforms are asked for a state once in two seconds, whichever card is tapped', async () => {
  answers['/channel/getChannelList/'] = {
    data: [
      { ...shop, id: 1, is_online: 1 },
      { ...shop, id: 2, is_online: 1 },
      { ...shop, id: 3, is_online: 1, source_key: '2' },
    ],
  }
  answers['/channel/refresh/'] = {}
  await open('/channel')
  await shows('无冲突')
  const states = () => [...document.querySelectorAll<HTMLElement>('.state')]
  // All three taps come in one go, well within the two seconds, so only shop 1 is asked for and
  // shop 2 keeps '营业中'.
  for (const state of states()) state.click()
  await vi.waitFor(() =>
    expect(states().map((state) => state.textContent?.trim())).toEqual(['休息中', '营业中', '无冲突']),
  )
  expect(sent('/channel/refresh/')).toEqual([{ id: 1 }])
  // A tap on the state must not open the form of that shop.
  expect(router.currentRoute.value.name).toBe('channel')
})

test('each shop that is bound, also on another phone, brings new platforms and shops', async () => {
  await open('/channel')
  await shows('9号店')
  // Two rounds, as a listener that worked only once would pass the first.
  for (const name of ['河坊街', '湖滨']) {
    call.mockClear()
    answers['/channel/getChannelList/'] = { data: [{ ...shop, name }] }
    eventBus.$emit('channelBindSuccess')
    await shows(name)
    const paths = call.mock.calls.map(([path]) => path)
    // Sorted because the order of the two requests doesn't matter; that each is sent exactly once
    // does.
    expect([...paths].sort()).toEqual(['/channel/getChannelList/', '/channel/getChannelTabs/'])
  }
})

test.each([{ url: 'x' }, []])('a shop goes back with its plain values only, without %o', async (release) => {
  answers['/channel/detail/'] = { ...shop, release, category_name: undefined }
  await open('/channel/form?id=7')
  await shows('保 存')
  // '蛋糕' has to come from the config, as the detail has no category name. The tags in '<b>总店</b>'
  // are part of `textContent` only if the title is shown as text, not as HTML.
  for (const words of ['饿了么', 'E7', '蛋糕', '自动分单', '<b>总店</b>']) await shows(words)
  button('保 存')!.click()
  // The second tap comes while the first save is under way, and must not send the shop again.
  button('保 存')!.click()
  await vi.waitFor(() => expect(sent('/channel/submit/')).toEqual([shop]))
})

// The first address has no id, so no detail is requested; the second gets a reply without an id.
// Both count as a failed load, since saving without an id would add a new shop.
test.each([
  ['/channel/form', undefined],
  ['/channel/form?id=7', {}],
])('%s without its shop (%o) has nothing to save or unbind', async (path, detail) => {
  answers['/channel/detail/'] = detail
  await open(path)
  await shows('加载失败')
  expect([button('保 存'), button('删除')]).toEqual([undefined, undefined])
})
