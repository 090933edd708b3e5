/*
 * Runs the binding flow from the tap on a provider to the request, with real sheets in a small
 * mounted app. Each test fills `answers`, starts a flow through `binding`, then acts like a user:
 * it waits for words in a dialog, types and taps buttons by their text. What counts is seen from
 * outside: the fields sent, the toast, the route, the counted steps and the call of `reload`.
 * `answers`, `app`, `router` and `binding` are shared by the tests and set anew before each one.
 */
import { createPinia, setActivePinia } from 'pinia'
import { createApp, h, type App } from 'vue'
import { createMemoryHistory, createRouter, type Router } from 'vue-router'
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { $api } from '@/api'
import PopupHost from '@/components/hosts/PopupHost.vue'
import { useFresh } from '@/composables/useFresh'
import type { AuthInfo, LogisticDetail, LogisticEntry, TemplateField } from '@/types/logistic'
import { endPopups } from '@/utils/popup'
import { service } from '@/utils/service'
import { Statistic } from '@/utils/statistic'
import { toast } from '@/utils/toast'
import { useLogisticBinding } from './useLogisticBinding'

/** What the service answers, by the last part of the path; a function may refuse. */
let answers: Record<string, unknown>
/**
 * For "/logistic/sms/", the split gives "", "logistic", "sms" and "", so index 2 picks the key
 * "sms". `answers` is read at the moment of the call, so a test can change an answer between two
 * taps. A path without an answer resolves with `data` undefined.
 */
const call = vi.spyOn($api, 'call').mockImplementation(async (path) => {
  const answer = answers[path.split('/')[2]!]
  return { data: typeof answer === 'function' ? answer() : answer }
})
const counted = vi.spyOn(Statistic, 'eventTrig').mockReturnValue()
const steps = () => counted.mock.calls.map(([, about]) => about?.action)
const sent = (name: string) =>
  call.mock.calls.filter(([path]) => path === `/logistic/${name}/`).map(([, fields]) => fields)
/**
 * Used as an answer, it throws inside the async mock, so the caller gets a rejected promise.
 */
const refuse = () => {
  throw { errno: 0, message: '账号不存在' }
}

let app: App
let router: Router
let binding: ReturnType<typeof useLogisticBinding>
const reload = vi.fn()
const contact = vi.fn()

// Spies, toast and advert marks outlive a test, so they are cleared here. Pinia must be active
// before the app is mounted, because `setup` already asks for the store.
beforeEach(async () => {
  call.mockClear()
  counted.mockClear()
  reload.mockClear()
  toast.value = undefined
  service.setAdvert({})
  answers = {}
  setActivePinia(createPinia())
  document.body.innerHTML = '<div id="app"></div>'
  router = createRouter({
    history: createMemoryHistory(),
    routes: ['/', '/webview', '/logisticSetting'].map((path) => ({
      path,
      name: path.slice(1),
      component: {},
    })),
  })
  await router.push('/')
  // The composable needs the injected router, so it runs in the `setup` of an app that has the
  // router installed before `mount`.
  app = createApp({
    setup() {
      binding = useLogisticBinding({ page: 'logistic', shopId: () => 304, contact })
      useFresh(reload)
      return () => h(PopupHost)
    },
  })
  app.use(router).mount('#app')
})
// Popups left open by a test are ended while their host is still mounted.
afterEach(() => {
  endPopups()
  app.unmount()
})

const entry = (more: Partial<LogisticEntry> = {}): LogisticEntry => ({
  id: 7,
  tag: 'dada',
  name: '达达秒送',
  auth_mode: 'MULTI_AUTH',
  ...more,
})
/**
 * Not awaited, because the flow goes on only while its sheets are answered. The catch keeps a
 * rejected flow from being reported as an unhandled rejection.
 */
const click = (more?: Partial<LogisticEntry>, options?: { is_rebind?: boolean }) =>
  void binding.onClickLogistic(entry(more), options).catch(() => {})

const dialogs = () => [...document.querySelectorAll('[role="dialog"]')].map((each) => each.textContent ?? '')
const shows = (words: string) => vi.waitFor(() => expect(dialogs().join()).toContain(words))
/**
 * For cases where nothing visible changes, so that there is nothing to wait for.
 */
const settled = () => new Promise((resolve) => setTimeout(resolve, 20))
const at = () => router.currentRoute.value
/**
 * With several sheets open, two buttons may have the same text; the last one in the document is
 * taken. If there is none, the test fails here.
 */
const tap = (text: string) =>
  [...document.querySelectorAll('button')].findLast((each) => each.textContent?.trim() === text)!.click()
/**
 * Setting `value` from code fires no event, so the input event is sent by hand to let the form
 * notice the text.
 */
function type(hint: string, text: string) {
  const field = document.querySelector<HTMLInputElement>(`[placeholder="${hint}"]`)!
  field.value = text
  field.dispatchEvent(new Event('input'))
}

const page = { tag: 'auth_with_url', title: '已有账号', btn_text: '开始授权', auth_url: 'https://dada.test/' }
const info = (more: AuthInfo = {}): AuthInfo => ({ auth_mode: [page], ...more })
const oneWay: LogisticDetail = {
  tag: 'dada',
  name: '达达秒送',
  auth_type: 'QUICK_OPEN',
  url: 'https://vm.test/',
}

// The rows follow the order of the checks in `onClickLogistic`. The first has both `is_juhe` and
// `is_open` and still gets the choice of ways; the third has an agreement without a page and falls
// through to MULTI_AUTH.
describe('a tap on a provider', () => {
  test.each<[string, Partial<LogisticEntry>, string]>([
    ['aggregated, though bound', { is_juhe: '1', is_open: 1 }, '绑定达达秒送'],
    ['with an agreement to read', { is_protocol: 1, protocol_url: 'about:blank' }, '我已知晓（3）'],
    ['whose agreement has no page', { is_protocol: 1, protocol_url: '' }, '绑定达达秒送'],
    ['with a guide', { tag: 'vmbs' }, '什么是维墨跑腿帮送？'],
    ['with several ways', {}, '已有账号'],
    ['with one way', { auth_mode: 'QUICK_OPEN' }, '该配送支持一键开通，点击开通服务即可'],
  ])('%s', async (_what, about, words) => {
    answers = { authInfo: info(), detail: oneWay }
    click(about)
    await shows(words)
    expect([dialogs().length, at().path]).toEqual([1, '/'])
  })

  test('that is bound opens its settings', async () => {
    click({ is_open: 1, is_juhe: 0 })
    await vi.waitFor(() => expect(at().path).toBe('/logisticSetting'))
    // The numbers 7 and 304 come back as strings, because the router keeps query values as text.
    expect(at().query).toMatchObject({
      id: '7',
      tag: 'dada',
      shop_id: '304',
      is_juhe: '0',
      parentName: 'logistic',
    })
  })

  test.each([true, false])('tells the service whether an account gives way: %s', async (is_rebind) => {
    answers = { authInfo: info() }
    click({}, { is_rebind })
    await shows('已有账号')
    expect(sent('authInfo')).toEqual([{ shop_id: 304, tag: 'dada', is_rebind }])
  })
})

test('an account is shared with the shop that is chosen', async () => {
  answers = {
    authInfo: info({ is_share: '2' }),
    mainShops: [{ id: 301, name: '一店' }],
    openSubAccount: refuse,
  }
  click()
  await shows('已有账号')
  tap('开始授权')
  await shows('您的其他店铺已经授权了【达达秒送】账号')
  tap('共用绑定')
  await shows('一店')
  tap('确定共用')
  await vi.waitFor(() => expect(toast.value?.text).toBe('账号不存在'))

  // The same sheet is still open after the refusal, so a second tap is enough. `at(-1)` below
  // looks at this second request.
  answers.openSubAccount = {}
  tap('确定共用')
  await vi.waitFor(() => expect(reload).toHaveBeenCalledOnce())
  expect(sent('openSubAccount').at(-1)).toEqual({ main_id: 301, channel: 'dada', shop_id: 304 })
})

// The second provider never loads `authInfo`, so the reply about "dada" with `is_share` 1 is still
// stored. Its `logistic_tag` differs from "vmbs", so no question about sharing may appear.
test('what is known of one provider says nothing of another', async () => {
  answers = { authInfo: info({ is_share: 1 }), detail: oneWay }
  click()
  await shows('已有账号')
  endPopups()
  click({ tag: 'vmbs', name: '维墨帮送' })
  await shows('什么是维墨跑腿帮送？')
  tap('开始授权')
  await vi.waitFor(() => expect(at().path).toBe('/webview'))
})

test('an advert comes until it was closed once', async () => {
  const card = () => document.querySelector('.floating-card button') as HTMLElement | null
  answers = { authInfo: info({ advert: { link_url: 'https://ad.test/', image_url: '/a.png' } }) }
  service.setAdvert({ dada: 1 })
  click()
  await shows('已有账号')
  expect(card()).toBeNull()

  service.setAdvert({ index: 5 })
  click()
  await vi.waitFor(() => expect(card()).toBeTruthy())
  card()!.click()
  // The new mark is added to the others: `index` must survive.
  expect(service.getAdvert()).toEqual({ index: 5, dada: 1 })
})

test('a form is sent once it is complete, and stays after a refusal', async () => {
  const template: TemplateField[] = [
    { label: '商户编号', field: 'no' },
    { label: '验证码', field: 'code', type: 'sms_code', rel_field: 'mobile' },
  ]
  answers = { bindSubmit: refuse, sms: 1 }
  // The known `no` is 0, which counts as empty, so the first tap on the main button ends in a
  // message and sends nothing.
  const known = { tag: 'dada', logistic_tag: 'dada', logistic_name: '达达', mobile: '139', no: 0 }
  void binding.openForm(template, known)
  await shows('绑定达达账号')
  tap('获取验证码')
  expect(sent('sms')).toEqual([{ mobile: '139', tag: 'dada' }])
  tap('确定')
  await vi.waitFor(() => expect(toast.value?.text).toBe('商户编号不能为空'))
  type('填写商户编号', '七号店')
  type('填写验证码', '12中34')
  tap('确定')
  await vi.waitFor(() => expect(toast.value?.text).toBe('账号不存在'))
  // One request only, so the incomplete form was not sent. The code typed as "12中34" arrives as
  // "1234".
  expect(sent('bindSubmit')).toEqual([{ no: '七号店', code: '1234', shop_id: 304, tag: 'dada' }])

  answers.bindSubmit = {}
  // Lets the refused request come to its end before the form is sent again.
  await settled()
  tap('确定')
  await vi.waitFor(() => expect(reload).toHaveBeenCalledOnce())
  expect(toast.value?.text).toBe('绑定成功')
})

describe('the one way', () => {
  const open = async (detail: LogisticDetail) => {
    answers.detail = detail
    click({ tag: detail.tag, name: detail.name, auth_mode: detail.auth_type })
    // These words are the title of the sheet, so the wait works for every `auth_type`, even one
    // without a button.
    await shows('绑定配送')
  }
  const local = (tag: string, auth_type: string, more: LogisticDetail = {}) => ({
    tag,
    name: '本地',
    auth_type,
    ...more,
  })

  // Each row has the last part of the path, the provider, the placeholders to fill in, the message
  // for empty fields and the fields expected in the request. "1店" is typed everywhere and "1" is
  // expected, so the inputs must drop the other character.
  test.each<[string, LogisticDetail, string[], string, object]>([
    ['check', local('wukong', 'INPUT_AUTH'), ['手机号'], '手机号不能为空', { username: '1' }],
    ['check', local('x', 'INNER_AUTH'), ['账号', '密码'], '账号不能为空', { username: '1', password: '1' }],
    [
      'check',
      local('caosong', 'INNER_CUSTOM_AUTH'),
      ['商户编号', '手机号', '安全码'],
      '商户编号不能为空',
      { code: '1', username: '1', password: '1' },
    ],
    [
      'submit',
      local('shunfeng', 'INPUT_INFO'),
      ['店铺ID'],
      '店铺ID不能为空',
      { field1: '1', field2: '', field3: '', field4: '' },
    ],
    ['open', local('fuwu', 'QUICK_OPEN'), [], '', {}],
  ])('%s %o', async (path, detail, hints, missing, fields) => {
    // "submit" needs a truthy `data`, or the binding counts as not saved.
    answers = { [path]: { ok: 1 } }
    await open(detail)
    const button = path === 'open' ? '开通配送' : '绑定配送'
    if (missing) {
      tap(button)
      expect(toast.value?.text).toBe(missing)
    }
    for (const hint of hints) type(hint, '1店')
    tap(button)
    await vi.waitFor(() => expect(at().path).toBe('/logisticSetting'))
    // Exactly one request: the tap with empty fields must not have sent another.
    expect(sent(path)).toEqual([{ tag: detail.tag, shop_id: 304, ...fields }])
    expect(steps()).toContain(`LogisticAuth__${detail.tag}__${path}__success`)
  })

  // Without an answer for "submit", `data` is undefined and `bind` throws an empty record. The
  // request is sent with an empty field because only "shunfeng" requires the shop ID.
  test('nothing saved: the sheet stays and nobody is told', async () => {
    await open(local('kuaidao', 'INPUT_INFO'))
    tap('绑定配送')
    await settled()
    expect([sent('submit').length, toast.value, at().path]).toEqual([1, undefined, '/'])
    expect(steps().join()).not.toContain('submit')
    await shows('店铺ID')
  })

  // With a page, INPUT_INFO offers that page in place of the phone call. An unknown `auth_type`
  // leaves the title alone, without buttons.
  test.each([
    ['THIRD_AUTH', { phone: '139' }, '', ['联系业务经理', '开始授权']],
    ['INPUT_INFO', { phone: '139' }, '', ['联系业务经理', '绑定配送']],
    ['INPUT_INFO', { phone: '139' }, 'https://x.test/', ['快速开通', '绑定配送']],
    ['INNER_SERVICE', {}, '', ['联系客服开通']],
    ['SOMETHING_NEW', {}, '', []],
  ])('%s with %o and page "%s" offers %o', async (auth_type, bd_info, url, names) => {
    await open(local('x', auth_type, { bd_info, url }))
    const buttons = [...document.querySelectorAll('.btn')].map((each) => each.textContent?.trim())
    expect(buttons).toEqual(names)
  })
})
