/*
 * Runs `useAccountRegister` in an app that renders nothing and follows a registration from the
 * form through the request to the audit. `DAL.call` is mocked and replies from `answers`, which a
 * test has to fill before it registers, as `beforeEach` leaves it alone. Sheets, dialogs, toasts
 * and waiting texts are read from their shared state, and buttons are tapped by calling their
 * callbacks. Time is faked, so the audit's requests can be counted to the millisecond.
 */
import { createPinia } from 'pinia'
import { createApp, type App } from 'vue'
import { createMemoryHistory, createRouter, type Router } from 'vue-router'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { DAL } from '@/api/DAL'
import { useFresh } from '@/composables/useFresh'
import type { AuthMode } from '@/types/logistic'
import { dialogs, endDialogs } from '@/utils/dialog'
import { changePage } from '@/utils/layers'
import { endPopups, popups } from '@/utils/popup'
import { Statistic } from '@/utils/statistic'
import { $toast, toast, waitingTexts } from '@/utils/toast'
import type { Registration } from './registration'
import { useAccountRegister } from './useAccountRegister'

/** What the service says, by the last part of the path; the last answer of a list is repeated. */
let answers: Record<string, unknown[]>
/**
 * For '/logistic/registerSubmit/' the key is 'registerSubmit', and a name without a list gets
 * `{}`. A function in the list is called and its result thrown, as for a failed request; a promise
 * is awaited, so a test can hold back the reply.
 */
const call = vi.spyOn(DAL, 'call').mockImplementation(async (path = '') => {
  const list = answers[path.split('/')[2]!] ?? [{}]
  const answer = list.length > 1 ? list.shift() : list[0]
  if (answer instanceof Function) throw answer()
  return { errno: 1, message: '系统繁忙', data: await answer }
})
const sent = (name: string) =>
  call.mock.calls.filter(([path]) => path === `/logistic/${name}/`).map(([, fields]) => fields)
vi.spyOn(Statistic, 'eventTrig').mockResolvedValue(undefined as never)

let app: App
let router: Router
let register: (mode: Partial<AuthMode>, tag?: string) => Promise<void>
const reload = vi.fn()

// The fake timers come first, so that timers started while mounting are under the test's control
// as well.
beforeEach(async () => {
  vi.useFakeTimers()
  call.mockClear()
  reload.mockClear()
  toast.value = undefined
  document.body.innerHTML = '<div id="app"></div><div id="page-popup"></div>'
  changePage({ key: 'logistic', isBrowser: false })
  const routes = ['/', '/webview', '/recharge'].map((path) => ({ path, component: {} }))
  router = createRouter({ history: createMemoryHistory(), routes })
  router.addRoute({ path: '/recharge', name: 'outerLogisticRecharge', component: {} })
  await router.push('/')
  app = createApp({
    setup() {
      useFresh(reload)
      // Shop 301 belongs to the page, whereas the registration record carries `shop_id` 7. The
      // different numbers show which of them ends up in a request or a route.
      const host = { page: 'logistic', shopId: () => 301, contact() {} }
      const { authWithRegister } = useAccountRegister(host)
      register = (mode, tag = 'shunfeng') =>
        authWithRegister({ tag: 'auth_with_register', ...mode }, { id: 0, tag, name: '顺丰同城' })
      return () => null
    },
  })
  app.use(createPinia()).use(router).mount('#app')
})
// Timers still waiting are run before the real clock returns; afterwards nothing would fire them,
// and code waiting for them would never go on.
afterEach(async () => {
  app.unmount()
  endPopups()
  endDialogs()
  await vi.runAllTimersAsync()
  vi.useRealTimers()
})

const auth_tpl = [{ type: 'input', field: 'name', label: '店名' }]
const info = (need_audit: number) => ({
  need_audit,
  data: { name: '青禾', shop_id: 7 },
  agreements: [{ title: '协议' }],
})
const shown = () => popups.filter(({ isShown }) => isShown).map(({ options }) => options)
/**
 * Takes the topmost shown sheet. Calling the callback directly skips whatever a rendered button
 * might do to prevent a second tap.
 */
const tap = (text: string) =>
  shown()
    .at(-1)!
    .options!.buttons!.find((each) => each.text === text)!.cb!()
/**
 * These are the titles inside the sheets, handed to their component, not the headings of the
 * sheets themselves.
 */
const guides = () => shown().map(({ options }) => options!.title)

/**
 * Brings a registration to the point where its request has been sent. On the way it checks that
 * nothing is sent without the agreement and that two quick taps send one request. The reply may
 * still be pending on return.
 */
async function fillIn(need_audit: number, replies: Record<string, unknown[]>) {
  answers = { getRegisterInfo: [info(need_audit)], ...replies }
  await register({ auth_tpl })
  // This is the record that the form writes into, so setting `is_agree` on it stands for the
  // user's tick.
  const form = shown()[0]!.options!.formData as Registration
  tap('确认并直接注册')
  await vi.advanceTimersByTimeAsync(0)
  expect([toast.value?.text, sent('registerSubmit')]).toEqual(['请勾选已阅读并同意协议', []])
  form.is_agree = true
  tap('确认并直接注册')
  tap('确认并直接注册')
  await vi.advanceTimersByTimeAsync(0)
  expect(sent('registerSubmit')).toHaveLength(1)
}

const pending = { status: 'pending', title: '审核中', tips: '稍后再看' }
const success = { status: 'success' }
const fail = { status: 'fail', title: '未通过', tips: '照片不清晰' }
/**
 * It has no `errno`, unlike the refusals below: the reply was lost, so nobody knows what the
 * service did.
 */
const lost = () => ({ message: '网络开小差' })

// The columns after the replies are the number of status requests, the titles of the sheets left
// at the end, and how often the page reloaded. Only 'pending' leads to another request, up to ten
// in all.
test.each([
  ['approved', [pending, pending, success], 3, ['注册并绑定成功'], 2],
  ['undecided', [pending], 10, ['审核中'], 2],
  ['unknown', [pending, lost], 2, [], 2],
  ['unheard of', [{ status: 'odd' }], 1, [], 1],
  ['without a word', [null], 1, [], 1],
])('an audit that ends %s', async (_end, checkAccountStatus, requests, ends, reloads) => {
  await fillIn(1, { checkAccountStatus: [...checkAccountStatus] })
  // The first status request follows 2000 ms after the submission, further ones at intervals of
  // 1000 ms. Three requests thus end at 2000 + 2 × 1000 = 4000 ms. Meanwhile one waiting text is
  // up.
  await vi.advanceTimersByTimeAsync(1999)
  expect([sent('checkAccountStatus').length, waitingTexts.size]).toEqual([0, 1])
  await vi.advanceTimersByTimeAsync(1 + (requests - 1) * 1000)
  expect([sent('checkAccountStatus').length, waitingTexts.size, guides()]).toEqual([requests, 0, ends])
  expect(reload).toHaveBeenCalledTimes(reloads)
  if (!ends.length) expect(toast.value?.text).toBeTruthy()
  // Another 20 seconds without a request show that the polling has ended and not merely paused.
  await vi.advanceTimersByTimeAsync(20_000)
  expect(sent('checkAccountStatus')).toHaveLength(requests)
})

test('a refused audit is read before the form goes', async () => {
  await fillIn(1, { checkAccountStatus: [fail] })
  await vi.advanceTimersByTimeAsync(2000)
  // The reason is shown while the form and the waiting text are still there; both go once the
  // dialog is answered.
  expect([dialogs[0]!.message, waitingTexts.size, shown().length]).toEqual(['照片不清晰', 1, 1])
  dialogs[0]!.buttons[0]!.tap()
  await vi.advanceTimersByTimeAsync(0)
  expect([waitingTexts.size, shown().length]).toEqual([0, 0])
})

test('without an audit the new account can be filled at once', async () => {
  await fillIn(0, {})
  // The record is sent together with the company's tag and `use_gcj02`; its own `shop_id` 7 stays.
  // The recharge page below gets the page's shop 301 instead.
  expect(sent('registerSubmit')).toEqual([
    { name: '青禾', is_agree: true, shop_id: 7, tag: 'shunfeng', use_gcj02: 1 },
  ])
  expect([toast.value?.text, guides()]).toEqual(['注册成功', ['注册并绑定成功']])
  tap('立即去充值')
  await vi.advanceTimersByTimeAsync(0)
  expect(router.currentRoute.value.fullPath).toBe('/recharge?shop_id=301&logistic_tag=shunfeng')
})

test('who has an account already leaves the form; any other refusal can be mended in it', async () => {
  // The mock hands these out in order: the first tap gets `errno` 0 and the form stays open, the
  // second gets '5151', a text and not a number, and the form closes after the dialog.
  const refusals = [() => ({ errno: 0, message: '格式不正确' }), () => ({ errno: '5151', message: '已注册' })]
  await fillIn(1, { registerSubmit: refusals })
  expect([toast.value?.text, shown().length]).toEqual(['格式不正确', 1])
  tap('确认并直接注册')
  await vi.advanceTimersByTimeAsync(0)
  expect([dialogs[0]!.title, shown().length]).toEqual(['已注册', 1])
  dialogs[0]!.buttons[0]!.tap()
  await vi.advanceTimersByTimeAsync(0)
  expect(shown()).toEqual([])
})

test('who leaves the form while it is on its way waits for the answer once; it stays when refused', async () => {
  let answer = (_reply?: unknown) => {}
  // `answer` becomes the promise's `reject`, so the request stays under way until the test refuses
  // it.
  const refusal = new Promise((_resolve, reject) => (answer = reject))
  await fillIn(0, { registerSubmit: [refusal] })
  const leave = vi.fn()
  const stay = vi.fn()
  const beforeClose = shown()[0]!.beforeClose!
  // The first attempt to leave is held while the request is under way, and is rejected once the
  // registration is refused, so that the form stays for corrections.
  void beforeClose().then(leave, stay)
  await vi.advanceTimersByTimeAsync(5000)
  expect([leave, stay].map(({ mock }) => mock.calls.length)).toEqual([0, 0])
  // A second attempt during the same request goes through at once; otherwise a reply that never
  // comes would lock the user in.
  await expect(beforeClose(), 'in case no answer comes').resolves.toBeUndefined()
  answer({ errno: 0, message: '格式不正确' })
  await vi.advanceTimersByTimeAsync(0)
  expect([leave, stay].map(({ mock }) => mock.calls.length)).toEqual([0, 1])
  await expect(beforeClose()).resolves.toBeUndefined()
})

// A lost reply doesn't tell whether the account was created, so the page reloads while the form
// stays open for another try.
test('the page behind looks again when the answer to a registration gets lost', async () => {
  await fillIn(0, { registerSubmit: [lost] })
  expect([toast.value?.text, shown().length, reload.mock.calls.length]).toEqual(['网络开小差', 1, 1])
})

// `lasts` covers the whole audit: one status request ends at 2000 ms, ten pending ones at 2000 + 9
// × 1000 = 11,000 ms.
test.each([
  ['refused', fail, 2000, undefined, ['顺丰同城未通过']],
  ['approved', success, 2000, '注册成功', []],
  ['undecided', pending, 11_000, undefined, []],
])('an audit covers no later page, and opens nothing there: %s', async (_end, audit, lasts, text, told) => {
  let answer = (_reply: object) => {}
  const submitted = new Promise((resolve) => (answer = resolve))
  await fillIn(1, { registerSubmit: [submitted], checkAccountStatus: [audit] })
  // Removes the words about the missing agreement, so that a text found at the end stems from the
  // audit.
  $toast.close()
  // The user moves on before the submission is answered, so the audit starts on a page that it
  // must not cover.
  changePage({ key: 'orders', isBrowser: false })
  answer({})
  await vi.advanceTimersByTimeAsync(0)
  expect(waitingTexts.size).toBe(0)
  await vi.advanceTimersByTimeAsync(lasts)
  expect([toast.value?.text, dialogs.map(({ title }) => title)]).toEqual([text, told])
  // Just the refused case has a dialog. Answering it must not bring up a sheet on the new page
  // either.
  dialogs[0]?.buttons[0]!.tap()
  await vi.advanceTimersByTimeAsync(0)
  expect(guides()).toEqual([])
})

test('the provider’s page opens with or without a form, which waits beneath it', async () => {
  // Without the registration data there is no form to show, but the provider's page opens all the
  // same.
  answers = { getRegisterInfo: [lost] }
  await register({ auth_url: 'https://a.test', auth_tpl })
  expect([router.currentRoute.value.path, shown()]).toEqual(['/webview', []])
  await router.push('/')
  answers = { getRegisterInfo: [info(0)] }
  await register({ auth_url: 'https://a.test', auth_tpl })
  expect([router.currentRoute.value.path, shown().length]).toEqual(['/webview', 1])
  endPopups()
  // With neither a provider's page nor a form for this company, a toast is all that appears.
  await register({ auth_tpl }, 'uupt')
  expect([toast.value?.text, shown()]).toEqual(['当前配送不支持自主绑定，请联系沃岚客服开通', []])
})
