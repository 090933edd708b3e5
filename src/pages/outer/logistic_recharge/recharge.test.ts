/*
 * Runs the real account page in a small app with a memory router and a store, and replaces only
 * the calls to the service and, for some tests, those to the phone. A test fills `answers`, calls
 * `open`, works the page through its buttons and the popups' handlers, and then checks the route,
 * the text and the fields that were sent. Answers for the first load have to be set before `open`,
 * because the page asks for its list as soon as it is created. `beforeEach` renews the document,
 * the storage, the popups and the answers, so no test depends on another.
 */
import { createPinia } from 'pinia'
import { createApp, defineComponent, h, KeepAlive, type App } from 'vue'
import { createMemoryHistory, createRouter, RouterView, type Router } from 'vue-router'
import { afterAll, afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { $api } from '@/api'
import { pageInput } from '@/composables/pageInput'
import { Config } from '@/config'
import { platform } from '@/platform'
import { useKeepStore } from '@/store/modules/keep'
import type { RechargeAccount } from '@/types/wallet'
import { eventBus } from '@/utils/eventBus'
import { endPopups, popups } from '@/utils/popup'
import { service } from '@/utils/service'
import { toast } from '@/utils/toast'
import Page from './index.vue'

/**
 * The balance is known here, so the page doesn't ask for it by itself. The service answers 95.5
 * instead of 80, which shows in the text whether it was loaded again.
 */
const card = {
  logistic_id: 3,
  logistic_tag: 'dada',
  logistic_tag_name: '达达秒送',
  shop_id: 301,
  balance: 80,
  rechargeable: '1',
} satisfies RechargeAccount
const options = {
  shop: [{ name: '青禾烘焙', value: 301 }],
  logistic: [{ name: '达达秒送', value: 'dada' }],
}

/** What the service answers, by the last part of the path. */
let answers: Record<string, unknown>
/**
 * An answer may also be a promise, which lets a test decide when the reply arrives.
 */
const call = vi.spyOn($api, 'call').mockImplementation(async (path) => {
  // Paths end with a slash, so the name is the last part but one: '/logisticService/getBalance/'
  // splits into '', 'logisticService', 'getBalance' and ''.
  const answer = await answers[path.split('/').at(-2)!]
  // An Error stands for a failed call, and is thrown as a plain object with a message. This also
  // holds for an Error that a promise resolves to.
  if (answer instanceof Error) throw { message: answer.message }
  return { data: answer }
})
const sent = (name: string) =>
  call.mock.calls.filter(([path]) => path === `/logisticService/${name}/`).map(([, fields]) => fields)
const cancelAll = vi.spyOn($api, 'callCancel').mockReturnValue()

let app: App
let router: Router
async function open(input = {}) {
  const empty = { render: () => null }
  router = createRouter({
    history: createMemoryHistory(),
    routes: [
      { path: '/', component: empty },
      { path: '/centre', name: 'outerLogisticRecharge', component: Page },
      { path: '/webview', name: 'webview', component: empty },
      { path: '/juhe', name: 'walletJuhe', component: empty },
    ],
  })
  // The route is in place before mounting, so the page has its input when it is set up.
  await router.push(pageInput('outerLogisticRecharge', input))
  const Root = defineComponent(
    () => () =>
      h(RouterView, null, {
        // The list of kept pages is read within the render function, so a change to it takes
        // effect while the app runs. Without `KeepAlive`, going back would create the page anew
        // and load its list twice.
        default: ({ Component }: { Component: ReturnType<typeof h> }) =>
          h(KeepAlive, { include: useKeepStore().caches }, () => Component),
      }),
  )
  app = createApp(Root).use(createPinia()).use(router)
  app.mount('#app')
}
/**
 * Without white space, the texts of neighbouring elements join up, and the expectations are
 * written that way.
 */
const text = () => document.querySelector('.qvr-page')?.textContent.replace(/\s/g, '')
/**
 * A timer runs after the promise callbacks that are already waiting, so replies that are ready
 * have been dealt with by then.
 */
const settle = () => new Promise((resolve) => setTimeout(resolve))
const press = async (name: string) => {
  const found = [...document.querySelectorAll('button')].find(
    ({ textContent }) => textContent?.trim() === name,
  )
  found!.click()
  await settle()
}
/**
 * The popup opened last among those that haven't ended.
 */
const sheet = () => popups.filter(({ isEnded }) => !isEnded).at(-1)
/**
 * Waits for the popup, as it may only open after a reply, and then calls the button's handler
 * directly.
 */
const choose = async (name: string) => {
  await vi.waitFor(() => expect(sheet()).toBeDefined())
  sheet()!.options.options!.buttons!.find((button) => button.text === name)!.cb!()
  await settle()
}
/**
 * Hands an event to the popup's listener as its component would, such as a selected price.
 */
const report = (event: string, value?: unknown) => sheet()!.options.events![event]!(value as never)

beforeEach(() => {
  document.body.innerHTML = '<div id="app"></div>'
  localStorage.clear()
  endPopups()
  // The card is copied because the page writes balances and shops into the rows it receives.
  answers = {
    getBalanceSelectOptions: options,
    getRechargeList: { data: [{ ...card }], isLast: true },
    getBalance: { balance: 95.5 },
    getRechargeInfo: {
      url: 'https://pay.example/1',
      app_pname: 'com.dada',
      app_open_url: 'https://get.example',
    },
  }
  // Clears the recorded calls only; the replacement function stays.
  call.mockClear()
  cancelAll.mockClear()
})
afterEach(() => app.unmount())
// Imports begun by the page may still be loading when the last test ends.
afterAll(() => vi.dynamicImportSettled())

test('opened for a shop and a provider it lists their accounts, and asks only for unknown balances', async () => {
  // Two accounts, one with a balance of 80 and one without: just the second, with `logistic_id` 4,
  // may lead to a request.
  answers.getRechargeList = { data: [{ ...card }, { ...card, logistic_id: 4, balance: undefined }] }
  await open({ shop_id: '301', logistic_tag: 'dada' })
  // The names are still the general ones, because the list is requested before the filter options
  // have arrived.
  expect(sent('getRechargeList')).toEqual([
    { logistic_tag: 'dada', logistic_tag_name: '全部配送', shop_id: '301', shop_name: '全部门店', page: 1 },
  ])
  await vi.waitFor(() => expect(text()).toContain('95.5'))
  expect(text()).toMatch(/^.*达达秒送青禾烘焙沃岚仅提供充值入口/)
  expect(sent('getBalance')).toEqual([{ shop_id: 301, logistic_id: 4 }])
})

describe('a recharge', () => {
  const prices = { config: [{ name: '500元', key: 'p5' }], title: '达达' }
  const info = { shop_id: 301, tag: 'dada' }

  // Each row holds the fields that select the way, what the user picks in the selector, and the
  // fields expected besides shop and tag. The first row also has a `mode`, which the price list
  // must override.
  test.each<[string, Partial<RechargeAccount>, object | undefined, object]>([
    ['a price', { mode: 2, recharge_price_list: prices }, prices.config[0], { amount: '500元', key: 'p5' }],
    [
      'a price that was typed',
      { recharge_price_list: prices },
      { name: '其他', type: 'input', value: '66', key: 'any' },
      { amount: '66', key: 'any' },
    ],
    [
      'an empty price',
      { recharge_price_list: prices },
      { name: '其他', type: 'input', value: '', key: 'any' },
      { amount: '', key: 'any' },
    ],
    ['no price', { recharge_price_list: prices }, undefined, { amount: 0, key: '' }],
    ['an amount', { recharge_mode: 'url_with_params' }, { value: 200 }, { amount: 200 }],
    ['an empty amount', { recharge_mode: 'url_with_params' }, { type: 'input', value: '' }, { amount: '' }],
    ['the provider’s page', { recharge_mode: 'url' }, undefined, {}],
  ])(
    'with %s leads to the page that the service names, and then shows what is there',
    async (_, way, choice, asked) => {
      // Even 0 counts as having seen the notice, which would otherwise hold up the ways without a
      // price list.
      service.setLogisticRecharge({ recharge_tips: 0 })
      answers.getRechargeList = { data: [{ ...card, ...way }] }
      await open()
      await vi.waitFor(() => expect(text()).toContain('去充值'))
      await press('去充值')
      // The provider's own page opens without a selector, so there is nothing to confirm.
      if (way.recharge_mode !== 'url') {
        if (choice) report('select', choice)
        await choose('确认')
      }
      await vi.waitFor(() => expect(router.currentRoute.value.name).toBe('webview'))
      expect(sent('getRechargeInfo')).toEqual([{ ...info, ...asked }])
      expect(cancelAll).not.toHaveBeenCalled()

      // The kept page comes back with a new balance, while its list is still the one requested at
      // the start.
      router.back()
      await vi.waitFor(() => expect(text()).toContain('95.5'))
      expect(sent('getRechargeList')).toHaveLength(1)
    },
  )

  test('says so when there is no page to pay on', async () => {
    service.setLogisticRecharge({ recharge_tips: 1 })
    answers.getRechargeList = { data: [{ ...card, recharge_mode: 'url' }] }
    answers.getRechargeInfo = {}
    await open()
    await vi.waitFor(() => expect(text()).toContain('去充值'))
    await press('去充值')
    await vi.waitFor(() => expect(toast.value?.text).toBe('无法打开充值页面'))
  })

  test('says once per phone who gets the money', async () => {
    answers.getRechargeList = { data: [{ ...card, mode: '2' }] }
    await open()
    await vi.waitFor(() => expect(text()).toContain('去充值'))
    await press('去充值')
    await choose('取消')
    // Cancelling stores nothing, which is why the second press meets the notice again.
    expect(service.getLogisticRecharge()).toEqual({})
    await press('去充值')
    await choose('继续充值')
    await vi.waitFor(() => expect(router.currentRoute.value.fullPath).toBe('/juhe?logistic_tag=dada'))
    expect(service.getLogisticRecharge()).toEqual({ recharge_tips: 1 })
    expect(sent('getRechargeInfo')).toEqual([])
  })

  // An installed app is launched. Without it, iOS opens the download address, and Android opens
  // nothing after the guide.
  test.each([
    { phone: 'Android', hasApp: true, button: '打开达达秒送APP', opens: 'launchApp' },
    { phone: 'Android', hasApp: false, button: '知道了', opens: undefined },
    { phone: 'iOS', hasApp: false, button: '下载达达秒送APP', opens: 'open' },
  ])('in the provider’s app: $phone, installed: $hasApp', async ({ phone, hasApp, button, opens }) => {
    Object.assign(Config.device, { isAndroid: phone === 'Android', isIOS: phone === 'iOS' })
    vi.spyOn(platform.system, 'hasApp').mockResolvedValue(hasApp)
    // The launch fails on purpose: the flow must carry on regardless. `mockReset` drops the calls
    // of the previous row.
    const ways = {
      launchApp: vi.spyOn(platform.system, 'launchApp').mockReset().mockRejectedValue(new Error('gone')),
      open: vi.spyOn(platform.system, 'open').mockReset().mockResolvedValue(),
    }
    const opened = () => Object.entries(ways).flatMap(([name, way]) => way.mock.calls.map(() => name))
    service.setLogisticRecharge({ recharge_tips: 1 })
    // An entry for another provider must not suppress the guide for this one.
    service.setRechargeConfig({ uupt: 1 })
    await open()
    await vi.waitFor(() => expect(text()).toContain('去充值'))

    await press('去充值')
    await choose(button)
    expect(opened()).toEqual(opens ? [opens] : [])
    // The route hasn't changed here, so only this event can bring the new balance.
    eventBus.$emit('appResume')
    await vi.waitFor(() => expect(text()).toContain('95.5'))

    // After "不再提示" the guide is only shown if the app isn't installed.
    await press('去充值')
    await choose('不再提示')
    expect(service.getRechargeConfig()).toEqual({ dada: 1 })
    await press('去充值')
    // With the app, the third press goes on to a launch, the second in all; without it, a sheet
    // has to open again.
    await vi.waitFor(() => expect(hasApp ? opened().length === 2 : sheet()).toBeTruthy())
    // One request for each of the three presses: the information isn't kept between them.
    expect(sent('getRechargeInfo')).toHaveLength(3)
  })
})

test('what an account held before a payment is not shown after it', async () => {
  service.setLogisticRecharge({ recharge_tips: 1 })
  let answer!: (balance: object) => void
  // Leaves the next balance request open until the test calls `answer`, which belongs to the
  // latest promise.
  const answerLate = () => (answers.getBalance = new Promise((resolve) => (answer = resolve)))
  answerLate()
  answers.getRechargeList = { data: [{ ...card, balance: undefined, recharge_mode: 'url' }] }
  // What stands between the balance label and the refund button: an empty string while the balance
  // is unknown.
  const shown = () => text()!.match(/当前余额（元）(.*)退款说明/)![1]
  const payAndReturn = async () => {
    await press('去充值')
    await vi.waitFor(() => expect(router.currentRoute.value.name).toBe('webview'))
    router.back()
    await vi.waitFor(() => expect(text()).toContain('去充值'))
    await settle()
  }
  await open()
  await vi.waitFor(() => expect(text()).toContain('去充值'))

  // Affects later requests only; the first one is already waiting for its own promise.
  answers.getBalance = { balance: 180 }
  await payAndReturn()
  await vi.waitFor(() => expect(shown()).toBe('180'))
  // The reply to the first request arrives last. It must not replace 180 with the 80 from before
  // the payment.
  answer({ balance: 80 })
  await settle()
  expect(shown()).toBe('180')

  answerLate()
  await payAndReturn()
  // The old 180 is gone as soon as the new request starts, and a failed reply doesn't bring it
  // back.
  expect(shown()).toBe('')
  answer(new Error('服务繁忙'))
  await settle()
  expect(shown()).toBe('')
})

test('a card follows the shop that is chosen on it', async () => {
  const shops = [
    { shop_id: 302, shop_name: '滨江店', cost_amount: 12.5 },
    { shop_id: 301, shop_name: '西湖店', cost_amount: 0 },
  ]
  answers.getRechargeList = { data: [{ ...card, shop_name: '西湖店', shops }] }
  await open()
  await vi.waitFor(() => expect(text()).toContain('使用门店西湖店'))
  await press('使用门店西湖店')
  // `value` is the position of the card's present shop: 301 comes second, so it is 1.
  expect(sheet()!.options.options).toMatchObject({ itemData: ['滨江店', '西湖店'], value: 1 })
  // The selector reports a position, not a shop's number: 0 stands for 滨江店, whose cost of 12.5
  // then appears on the card.
  report('confirm', 0)
  await vi.waitFor(() => expect(text()).toContain('滨江店最近一周消耗（元)约12.5'))
  // The shops share one account, so the known balance still holds after the change.
  expect(sent('getBalance')).toEqual([])
})

test('a list that could not be had can be asked for again; one without cards ends', async () => {
  answers.getRechargeList = new Error('服务繁忙')
  await open()
  await vi.waitFor(() => expect(text()).toContain('重新加载'))
  // A reply without rows counts as the last page, so the list ends with 暂无数据 and not with an
  // error.
  answers.getRechargeList = {}
  await press('重新加载')
  await vi.waitFor(() => expect(text()).toContain('暂无数据'))
})

test('kept behind the wallet, it starts afresh for another provider; left for good, it ends its requests', async () => {
  await open({ logistic_tag: 'dada' })
  await router.push('/juhe')
  expect(cancelAll).not.toHaveBeenCalled()
  // The same page with another input: the list has to begin at page 1 for the new provider.
  await router.push(pageInput('outerLogisticRecharge', { logistic_tag: 'uupt' }))
  await vi.waitFor(() =>
    expect(sent('getRechargeList').at(-1)).toMatchObject({ logistic_tag: 'uupt', page: 1 }),
  )
  await router.push('/')
  // The count covers the whole test, so neither the wallet nor the change of provider has
  // cancelled anything.
  expect(cancelAll).toHaveBeenCalledOnce()
})
