/*
 * Plays the binding of shops through the real dialogs, from the click on a platform to the reload
 * of the list, with only the service and the statistics stubbed. `bind` starts a flow and replaces
 * `answers`, so a test sets its further answers after that call. It then types and taps in the
 * page like a merchant, and reads the result from the recorded requests, the route, the toast or
 * `refreshData`. Sheets appear asynchronously, so `shows` has to come before typing or tapping in
 * them.
 */
import { createPinia, setActivePinia } from 'pinia'
import { createApp, h, type App } from 'vue'
import { createMemoryHistory, createRouter, type Router } from 'vue-router'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { DAL } from '@/api/DAL'
import PopupHost from '@/components/hosts/PopupHost.vue'
import type { ChannelAuthInfo } from '@/types/channel'
import { dialogs, endDialogs } from '@/utils/dialog'
import { endPopups } from '@/utils/popup'
import { Statistic } from '@/utils/statistic'
import { toast } from '@/utils/toast'
import { useChannelBinding } from './useChannelBinding'
// Loaded ahead, because on a busy machine loading takes longer than the tests wait.
import './AccountShop.vue'
import './Daojia.vue'
import './OtherShop.vue'

type Answer = (fields: Record<string, string>) => unknown

/** What the service answers, by path; a function may wait or refuse. */
let answers: Record<string, unknown>
/**
 * Looks the answer up at the time of the request, so a test can change it between two taps. If a
 * function throws, the request fails; if its promise is pending, so is the request.
 */
const call = vi.spyOn(DAL, 'call').mockImplementation(async (path = '', fields) => {
  const answer = answers[path]
  return { errno: 1, data: typeof answer === 'function' ? await (answer as Answer)(fields as never) : answer }
})
const sent = (path: string) => call.mock.calls.filter(([url]) => url === path).map(([, fields]) => fields)
const counted = vi.spyOn(Statistic, 'eventTrig').mockResolvedValue(undefined as never)
const refuse = () => {
  throw { message: '系统繁忙' }
}

let app: App
let router: Router
let bind: (tag: string, info?: ChannelAuthInfo, type?: string) => void
const refreshData = vi.fn()

beforeEach(async () => {
  call.mockClear()
  counted.mockClear()
  refreshData.mockClear()
  toast.value = undefined
  // The app doesn't install Pinia, so stores are found through this active instance.
  setActivePinia(createPinia())
  // `page-popup` is the id that `openBindingSheet` gives its sheets.
  document.body.innerHTML = '<div id="app"></div><div id="page-popup"></div>'
  const routes = ['/', '/webview'].map((path) => ({ path, component: {} }))
  router = createRouter({ history: createMemoryHistory(), routes })
  await router.push('/')
  app = createApp({
    setup() {
      const { onClickChannel } = useChannelBinding('channel', refreshData)
      bind = (tag, info = {}, type = '') => {
        answers = { '/channel/authInfo/': info }
        // Some tests let requests fail on purpose; without the catch, a rejection that gets this
        // far would fail the run as unhandled.
        void onClickChannel({ tag, name: '', type }).catch(() => {})
      }
      return () => h(PopupHost)
    },
  })
  app.use(router).mount('#app')
})
afterEach(() => {
  endDialogs()
  endPopups()
  app.unmount()
})

const shows = (words: string) => vi.waitFor(() => expect(document.body.textContent).toContain(words))
/**
 * A timer fires after the promise callbacks already queued, which gives an unwanted effect time to
 * show before a test states that nothing happened.
 */
const settled = () => new Promise((resolve) => setTimeout(resolve))
const tap = (name: string) =>
  [...document.querySelectorAll('button')]
    .findLast((each) => (each.getAttribute('aria-label') ?? each.textContent?.trim()) === name)!
    .click()
const field = (hint: string) => document.querySelector<HTMLInputElement>(`[placeholder="${hint}"]`)!
function type(hint: string, text: string) {
  field(hint).value = text
  // Setting `value` from a script fires no event, and `v-model` would miss the text.
  field(hint).dispatchEvent(new Event('input'))
}

const mode = (callback: string) => ({ id: 19, title: '', desc: '', flag: 'f', text: '开始', callback })

test('a shop’s number is sent only with the page on which it is bound', async () => {
  // With a single way, 饿了么 skips the choice of ways and opens the dialog for the number at once.
  bind('ebai', { auth_modes: [mode('auth')] })
  answers['/channel/relate/'] = refuse
  await shows('第三步')
  type('输入门店ID', ' 9101 ')
  tap('开始绑定')
  // The dialog asks for the pages when it opens, and after that failure again on the tap: two
  // requests.
  await vi.waitFor(() => expect(sent('/channel/relate/')).toHaveLength(2))
  await settled()
  expect([sent('/channel/doAuth/'), router.currentRoute.value.path]).toEqual([[], '/'])

  answers['/channel/relate/'] = { url: 'https://platform.test/' }
  tap('开始绑定')
  await vi.waitFor(() => expect(router.currentRoute.value.path).toBe('/webview'))
  // The number arrives without its spaces, and 19 is the `id` of the way from `mode`.
  expect(sent('/channel/doAuth/')).toEqual([{ channel: 'ebai', source_id: '9101', source_key: 19 }])
})

// `constructor` is inherited by every plain object, so a lookup without `Object.hasOwn` would find
// a function; `contact` is a way of other platforms only.
test.each(['constructor', 'contact', ''])(
  'a way “%s” that a platform doesn’t have does nothing',
  async (name) => {
    bind('velmora', { desc: '授权', auth_modes: [mode(name)] })
    await shows('授权')
    tap('开始')
    await settled()
    await shows('授权')
    // A way that runs is counted with its flag, `__f` here, so a single entry shows that none ran.
    expect(counted.mock.calls).toEqual([['register', { action: 'channel__click_channel__velmora' }]])
  },
)

test.each(['', {}, undefined])('of a platform without ways (%j) the text shows', async (none) => {
  bind('velmora', { desc: '暂不支持绑定', auth_modes: none as never })
  await shows('暂不支持绑定')
})

test('a platform whose shops staff bind explains that first, also with a single way', async () => {
  // `askStaff` passes the `contact` steps, not those of 饿了么, so the shortcut for a single way
  // doesn't apply despite the tag.
  bind('ebai', { desc: '请联系客服绑定', auth_modes: [mode('contact')] }, 'waiter')
  await shows('请联系客服绑定')
})

test('a shop that is bound while its dialog is closed shows in the list', async () => {
  let finish = () => {}
  bind('daojia')
  answers['/channel/checkDaoJiaAuth/'] = { code: 2 }
  answers['/channel/doAuthDaojia/'] = () => new Promise<void>((resolve) => (finish = resolve))
  await shows('多门店')
  tap('多门店')
  await shows('授权信息填写')
  type('如：364747', '364747')
  type('如：12852990', '7')
  tap('立即绑定')
  // `finish` does nothing until the request is made, so the dialog may be closed only after this.
  await vi.waitFor(() => expect(sent('/channel/doAuthDaojia/')).toHaveLength(1))
  tap('关闭')
  finish()
  await vi.waitFor(() => expect(refreshData).toHaveBeenCalledOnce())
  expect(toast.value?.text).toBe('绑定成功')
})

test('a shop may be bound though the answer got lost: the list tells', async () => {
  bind('other')
  answers['/channel/submit/'] = refuse
  await shows('创建店铺')
  type('请输入店铺名称', '小摊')
  tap('开始绑定')
  // The test never closes the dialog, so the reload has to follow the failure itself.
  await vi.waitFor(() => expect(refreshData).toHaveBeenCalledOnce())
})

test('an account without shops leaves nothing of the former one', async () => {
  bind('doudian')
  answers['/channel/getPlatShopList/'] = [{ name: '一店', value: 71 }]
  await shows('获取列表')
  tap('获取列表')
  await shows('一店')
  answers['/channel/getPlatShopList/'] = []
  tap('获取列表')
  await shows('请获取抖店门店列表')
  expect(field('输入抖店小时达门店ID').value).toBe('')
  type('输入抖店小时达门店ID', '72')
  tap('获取列表')
  await settled()
  // An empty list clears what came from the former account, but not a number typed by hand.
  expect(field('输入抖店小时达门店ID').value).toBe('72')
})

test.each([
  [{}, '授权成功'],
  [[], '授权成功'],
  [{ merchant_id: '1002', name: '对面' }, '该门店ID已授权 1002对面'],
])('a shop whose present binding is %j: %s', async (channel, words) => {
  bind('doudian')
  answers['/channel/checkChannelExist/'] = { channel }
  await shows('获取列表')
  type('输入抖店小时达账户ID', '8')
  type('输入抖店小时达门店ID', '71')
  tap('开始绑定')
  // Success is told by a toast, while a conflict may be told by a dialog, so both texts are
  // searched as one.
  await vi.waitFor(() => expect([toast.value?.text, dialogs[0]?.message].join()).toContain(words))
})
