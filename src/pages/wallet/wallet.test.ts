/*
 * Mounts the wallet pages with a real router, store and popup hosts, and replaces only `DAL.call`,
 * so each test plays the service and checks what the user reads. A test fills `answers`, opens a
 * path, then alternates `press` with `shows` or `says`, which retry until the page has caught up.
 * Requests are read back with `sent`. Toasts, dialogs, popups and the recorded calls outlive a
 * mounted app, so they are reset around each test.
 */
import { createPinia } from 'pinia'
import { createApp, h, type App } from 'vue'
import { createMemoryHistory, createRouter, RouterView } from 'vue-router'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { DAL } from '@/api/DAL'
import ShellHosts from '@/components/hosts/ShellHosts.vue'
import { useSettingStore } from '@/store/modules/setting'
import type { WalletService } from '@/types/wallet'
import { dialogs } from '@/utils/dialog'
import { endPopups } from '@/utils/popup'
import { toast } from '@/utils/toast'
import Wallet from './index.vue'
import Juhe from './juhe/index.vue'
// Loaded ahead, because on a busy machine loading takes longer than the tests wait.
import '@/components/hosts/DialogHost.vue'
import '@/components/hosts/PopupHost.vue'
import '@/components/wallet/PayOut.vue'
import './parts/ServiceInfo.vue'

type Answer = (fields: Record<string, unknown>) => unknown
/** What the service answers, by the last part of the path. */
let answers: Record<string, Answer>
/**
 * "/service/vip/" splits into "", "service", "vip" and "", so the key is "vip". An answer that
 * rejects makes the whole call reject, as `refuse` needs.
 */
const call = vi.spyOn(DAL, 'call').mockImplementation(async (path = '', fields = {}) => {
  const data = await answers[path.split('/').at(-2)!]!(fields)
  return { errno: 1, data }
})
const sent = (path: string) => call.mock.calls.filter(([asked]) => asked === path).map(([, fields]) => fields)
const refuse = (message: string) => () => Promise.reject({ message })

let app: App
async function open(path: string) {
  const router = createRouter({
    history: createMemoryHistory(),
    routes: [
      { path: '/wallet', component: Wallet },
      { path: '/juhe', component: Juhe },
    ],
  })
  // The route is settled before mounting, so the first render already shows the page.
  await router.push(path)
  app = createApp(() => [h(RouterView), h(ShellHosts)])
    .use(createPinia())
    .use(router)
  app.mount('#app')
  // The store can be used outside a component only after `use(createPinia())`. The 0 lets the
  // reminder's switch start as off.
  useSettingStore().setSetting({ wallet_query_balance: 1, auto_reply_remind: 0 })
}

/**
 * All white space is removed from the page's text, so `text` must be written without any.
 */
const shows = (text: string) =>
  vi.waitFor(() => expect(document.body.textContent.replace(/\s/g, '')).toContain(text))
const press = (name: string) =>
  vi.waitFor(() => {
    const buttons = [...document.querySelectorAll<HTMLElement>('button')]
    // The hosts render after the page, so the last match prefers a popup's button to one with the
    // same label beneath it.
    const found = buttons.findLast(({ textContent }) => textContent.trim().startsWith(name))
    expect(found).toBeDefined()
    found!.click()
  })
const says = (text: string) => vi.waitFor(() => expect(toast.value?.text).toBe(text))

beforeEach(() => {
  document.body.innerHTML = '<div id="app"></div>'
  localStorage.clear()
  // Drops the recorded calls but keeps the mocked implementation.
  call.mockClear()
})
afterEach(() => {
  endPopups()
  dialogs.length = 0
  toast.value = undefined
  app.unmount()
})

test('a refund is checked against the balance; one without an answer is not there to be sent again', async () => {
  let balance = '10.00'
  answers = {
    vip: () => ({ wallet: { balance }, button: { show_refund: '1', show_recharge: '0' } }),
    refundWallet: () => {
      // The balance falls although the request fails: the refund took effect and only its reply
      // was lost.
      balance = '1.00'
      return Promise.reject({ message: '网络开小差' })
    },
  }
  await open('/wallet')
  await press('申请退款')
  await shows('最多可结算金额10.00元')
  expect(document.body.textContent).not.toContain('去充值')
  const input = document.querySelector('input')!
  const confirm = (typed: string) => {
    input.value = typed
    // Setting `value` from a script fires no event, so the page would not notice the new amount.
    input.dispatchEvent(new Event('input'))
    return press('确认')
  }
  for (const [typed, answer] of [
    ['', '请输入退款金额'],
    ['-1', '请输入退款金额'],
    ['10.01', '退款金额不能大于当前余额'],
  ] as const) {
    await confirm(typed)
    await says(answer)
    // The toast comes just before the button can be tapped again.
    await new Promise((resolve) => setTimeout(resolve))
  }
  await confirm('9')
  await shows('操作可能已生效')
  await shows('当前余额（元）1.00')
  await vi.waitFor(() => expect(document.querySelector('input')).toBeNull())
  // Exactly one request: the three amounts refused above, such as 10.01 against 10.00, were never
  // sent.
  expect(sent('/service/refundWallet/')).toEqual([{ amount: '9' }])
})

test.each<[string, WalletService, string, string]>([
  ['on', { flag: 'sms', open_status: '1' }, '您可以去电脑端应用中心的短信服务进行设置', '关闭功能'],
  ['off', { flag: 'sms', open_status: 2 }, '需要短信签名', '联系客服'],
  [
    'unknown',
    { flag: 'new', name: '<b>新</b>', description: '新服务' },
    '<b>新</b>新服务联系客服',
    '联系客服',
  ],
])('the card of a service that is %s tells what can be done', async (_, service, text, button) => {
  // `service` is spread last, so its own name replaces the default one, which the `press` below
  // takes into account. The tags in the third name must appear as plain text.
  answers = { vip: () => ({ service_list: [{ name: '服务', ...service }] }), index: () => ({}) }
  await open('/wallet')
  await press(service.name ?? '服务')
  await shows(text)
  const buttons = [...document.querySelectorAll('.popup .btn')].map(({ textContent }) => textContent.trim())
  expect(buttons[0]).toBe(button)
})

test('a reminder that is refused stays off; one that is saved shows on its card, also once the sheet is closed', async () => {
  let save: Answer = refuse('暂不支持')
  answers = {
    vip: () => ({ service_list: [{ flag: 'remind', name: '催单' }] }),
    // Looks up `save` at each request, so the test can swap the answer while the sheet is open.
    submit: (fields) => save(fields),
  }
  await open('/wallet')
  await press('催单')
  await shows('自动回复催单')
  const own = document.querySelector<HTMLElement>('[role=switch]')!
  own.click()
  await says('暂不支持')
  expect(own.getAttribute('aria-checked')).toBe('false')

  let finish = (_reply?: unknown) => {}
  save = () => new Promise((resolve) => (finish = resolve))
  own.click()
  // Once the second request is recorded, `finish` is the resolver of its pending reply. Calling it
  // earlier would do nothing.
  await vi.waitFor(() => expect(sent('/setting/submit/')).toHaveLength(2))
  endPopups()
  finish()
  await says('设置成功')
  expect(sent('/setting/submit/').at(-1)).toEqual({ type: 'setting', field: 'auto_reply_remind', val: 1 })
  // Not waited for, so the list must have been requested again by the time the toast is seen.
  expect(sent('/service/vip/')).toHaveLength(3)
})

test('records and their total answer the latest question; an unknown balance is no 0', async () => {
  let finish = (_late: unknown) => {}
  const late = new Promise((resolve) => (finish = resolve))
  const recharges = (amount: string) => ({ data: [{ platform_fmt: '支付宝', amount }], total: { amount } })
  answers = {
    juhe: refuse('服务繁忙'),
    settle: () => [],
    // The first question has an empty `start_time` and hangs on `late`; the one for last month has
    // a date and gets 35.00 at once.
    settleRecharge: ({ start_time }) => (start_time ? recharges('35.00') : late),
  }
  await open('/juhe')
  await shows('聚合送钱包余额（元）加载失败')
  await shows('没有找到相关记录')
  await press('充值记录')
  await press('上个月')
  await shows('合计:35.00')
  finish(recharges('7.00'))
  // Gives the late 7.00 time to arrive; without this pause the check could pass before it was
  // handled.
  await new Promise((resolve) => setTimeout(resolve))
  await shows('合计:35.00')
  expect(sent('/service/settleRecharge/')[0]).toEqual({
    type: '',
    page: 1,
    count: 10,
    start_time: '',
    end_time: '',
  })

  answers.juhe = () => ({ balance: '12.50', open_recharge: '0' })
  await press('重新加载')
  await shows('¥12.50')
})
