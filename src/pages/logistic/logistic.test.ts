/*
 * Mounts the provider list, the sorting page and the settings page with a real router, store and
 * hosts for popups and dialogs, and replaces just the API call. Each test fills `answers`, opens a
 * page by its route name, taps what a user would tap, and then checks the text on screen, the
 * toast or the fields that were sent. `app`, `router` and `answers` are shared: `open` and `mount`
 * set the first two anew, and the hooks clear what one test would leave to the next. Changing
 * `answers` midway plays a service whose data has changed or that has become unreachable.
 */
import { createPinia } from 'pinia'
import { createApp, defineComponent, h, KeepAlive, reactive, type App } from 'vue'
import { createMemoryHistory, createRouter, RouterView, type Router } from 'vue-router'
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { $api, showFailure } from '@/api'
import DialogHost from '@/components/hosts/DialogHost.vue'
import PopupHost from '@/components/hosts/PopupHost.vue'
import { pageInput } from '@/composables/pageInput'
import { useKeepStore } from '@/store/modules/keep'
import { useStatisticStore } from '@/store/modules/statistic'
import { endDialogs } from '@/utils/dialog'
import { endPopups } from '@/utils/popup'
import { Statistic } from '@/utils/statistic'
import { toast } from '@/utils/toast'
import List from './index.vue'
import Setting from './setting/index.vue'
import LogisticService from './setting/parts/LogisticService.vue'
import type { Choices } from './setting/parts/settingItems'
import Sort from './sort/index.vue'

type Fields = Record<string, unknown>
/** What the service answers, by the last part of the path; a function may refuse. */
let answers: Record<string, unknown>
/**
 * The key is the last but one piece of the split path, since paths end in a slash:
 * `/logistic/list/` gives `list`. The clone keeps a page that edits its data from altering
 * `answers`. A function that throws makes the call reject, as a refusal would.
 */
const call = vi.spyOn($api, 'call').mockImplementation(async (path, fields) => {
  const answer = answers[path.split('/').at(-2)!]
  return { data: structuredClone(typeof answer === 'function' ? await answer(fields) : answer) }
})
/**
 * The fields of each call to one endpoint, in the order of the calls.
 */
const sent = (name: string) =>
  call.mock.calls.filter(([path]) => path.endsWith(`/${name}/`)).map(([, fields]) => fields as Fields)
const refuse = () => {
  throw { message: '配送平台拒绝' }
}

let app: App
let router: Router
/**
 * Needs `router` to be set. The hosts stand beside the page because sheets and dialogs are
 * rendered there, and an error that a handler doesn't catch goes to `showFailure`, whose toast the
 * tests wait for.
 */
function mount(Root: object) {
  const place = document.body.appendChild(document.createElement('div'))
  app = createApp(() => [h(Root), h(PopupHost), h(DialogHost)]).use(router)
  app.config.errorHandler = showFailure
  app.use(createPinia()).mount(place)
}

/**
 * Builds a fresh router in memory and goes to the page before mounting, so the first render
 * already has its route and input. Pages that serve just as destinations are empty. Input passes
 * through the address, which is why a number such as 302 comes back as the text '302' in the
 * expectations.
 */
async function open(name: string, input = {}) {
  const empty = { render: () => null }
  router = createRouter({
    history: createMemoryHistory(),
    routes: [
      { path: '/', component: empty },
      { path: '/logistic', name: 'logistic', component: List },
      { path: '/logistic/setting', name: 'logisticSetting', component: Setting },
      { path: '/logistic/sort', name: 'logisticSort', component: Sort },
      { path: '/shop/form', name: 'shopForm', component: empty },
      { path: '/webview', name: 'webview', component: empty },
    ],
  })
  await router.push(pageInput(name, input))
  mount(
    defineComponent(
      () => () =>
        h(RouterView, null, {
          // Pages named in the keep store survive a trip to another route, so going to `/webview`
          // and back activates the same page again instead of creating a new one.
          default: ({ Component }: { Component: ReturnType<typeof h> }) =>
            h(KeepAlive, { include: useKeepStore().caches }, () => Component),
        }),
    ),
  )
}

const shows = (words: string) => vi.waitFor(() => expect(document.body.textContent).toContain(words))
/**
 * Gives pending promises and renders 20 ms to finish. It is needed above all where something must
 * not happen, because `waitFor` would succeed at once there.
 */
const settled = () => new Promise((resolve) => setTimeout(resolve, 20))
/**
 * Takes the last match in the document: the hosts come after the page, so a button in a dialog
 * wins over one with the same words on the page.
 */
const find = (css: string, words: string) =>
  [...document.querySelectorAll<HTMLElement>(css)].findLast((each) => each.textContent?.includes(words))
/**
 * Throws while there is no such element, so a tap needs a wait before it or a `waitFor` around it.
 */
const tap = (words: string) => find('button, [role=button], [role=option]', words)!.click()
const row = (label: string) => find('.qvr-cell', label)!
const isOn = (label: string) => row(label).querySelector('[role=switch]')!.getAttribute('aria-checked')

// The toast lives outside the app. Without the reset, a message from the test before could fulfil
// a wait for the same text. `mockClear` forgets the calls but keeps the implementation.
beforeEach(() => {
  call.mockClear()
  toast.value = undefined
  document.body.innerHTML = '<div id="app"></div>'
})
// Dialogs and popups are held outside the app as well, so unmounting alone wouldn't end them.
afterEach(() => {
  endDialogs()
  endPopups()
  app.unmount()
})

describe('the providers of a shop', () => {
  const entry = (tag: string, more = {}) => ({ id: 1, tag, name: tag, ...more })
  beforeEach(() => {
    answers = {
      shopList: [],
      // One endpoint has two uses: without an id it lists the shops, with an id it gives the
      // providers of that shop.
      list: ({ id }: Fields) =>
        id === undefined
          ? [
              { id: 1, title: '一店' },
              { id: 2, title: '二店' },
            ]
          : { bind: [entry(`bound-${id}`, { status: '0' })], city: [], juhe_multi_open_enable: false },
    }
  })

  // Shop 9 isn't in the list, so the first shop is shown, just as when the address names none.
  test.each([
    ['2', 2],
    ['9', 1],
    [undefined, 1],
  ])('with the shop %s in the address those of shop %i show', async (shop_id, shown) => {
    await open('logistic', { shop_id })
    await shows(`bound-${shown}`)
    expect(find('.off', 'bound')).toBeDefined()
    expect(find('section', '当前城市支持配送')).toBeDefined()
    expect(document.body.textContent).not.toMatch(/其他未绑定配送|一键开通聚合送/)
  })

  test('what is on show stays when it can’t be had anew', async () => {
    await open('logistic')
    await shows('bound-1')
    // From here on the list is refused. The toast proves that coming back did ask again, so the
    // last check can't pass merely because nothing was loaded.
    answers.list = refuse
    await router.push('/webview')
    router.back()
    await vi.waitFor(() => expect(toast.value?.text).toBe('配送平台拒绝'))
    await shows('bound-1')
  })

  // `replace` changes the shop within the same page. The box is unticked for shop 1 and ticked
  // there, so it must read 'true' for shop 2. Waiting until the agreement is gone keeps the second
  // round from finding the first sheet.
  test('the tick under the agreement lasts while the page shows another shop', async () => {
    answers.list = ({ id }: Fields) => {
      const shops = [1, 2].map((each) => ({ id: each, title: `${each}店` }))
      return id === undefined ? shops : { bind: [entry(`bound-${id}`)], juhe_multi_open_enable: true }
    }
    answers.getJuheMultiOpenList = [{ tag: 'dada', name: '达达秒送' }]
    const agreement = () => document.querySelector<HTMLElement>('.agreement-line [role=checkbox]')!
    await open('logistic')
    for (const shop of [1, 2]) {
      await router.replace(pageInput('logistic', { shop_id: shop }))
      await shows(`bound-${shop}`)
      tap('一键开通聚合送')
      await vi.waitFor(() => expect(agreement()?.getAttribute('aria-checked')).toBe(String(shop > 1)))
      if (shop === 1) agreement().click()
      tap('不需要')
      await vi.waitFor(() => expect(agreement()).toBeNull())
    }
  })

  test('who has no shop is asked to add one', async () => {
    answers.list = []
    await open('logistic')
    await shows('请先添加门店后再绑定配送')
    // Just the question for the shops went out: without a shop there are no providers to ask for.
    expect(sent('list')).toHaveLength(1)
    tap('添加门店')
    await vi.waitFor(() => expect(router.currentRoute.value.name).toBe('shopForm'))
  })
})

describe('the order of providers', () => {
  // The ids are deliberately out of numerical order, so '12,7,30' shows that the order of the rows
  // is sent and not a sorted one.
  const items = [12, 7, 30].map((id) => ({ id, name: `${id}号` }))
  // A mode may come as a number or as text, and its mark as 1 or true. `ids` go along with mode 3
  // alone: mode 2 has rows too, but is saved without them.
  test.each([
    ['none is marked: the first', [{ mode: 1 }, { mode: 3, items }], { mode: 1 }],
    ['the merchant’s own', [{ mode: 1 }, { mode: '3', is_checked: 1, items }], { mode: '3', ids: '12,7,30' }],
    ['another one with rows', [{ mode: 2, is_checked: true, items }], { mode: 2 }],
  ])('%s', async (_name, modes, saved) => {
    answers = { getSortSetting: modes, setSortSetting: {} }
    await open('logisticSort', { shop_id: 302 })
    await vi.waitFor(() => expect(sent('getSortSetting')).toHaveLength(1))
    await settled()
    tap('保存设置')
    // The second tap comes while the first is still being saved, and the check below allows one
    // request.
    tap('保存设置')
    await vi.waitFor(() => expect(toast.value?.text).toBe('保存成功'))
    expect(sent('setSortSetting')).toEqual([{ shop_id: '302', ...saved }])
  })

  // The user sees 12, 7 when saving is refused because the providers have changed. The page loads
  // 30, 7, 12 and must keep the known order, with the newcomer at the end: 12, 7, 30. That merged
  // order then has to survive an attempt in which both saving and loading fail.
  test('a provider bound on another phone joins the merchant’s own order, which outlasts a lost line', async () => {
    const own = (ids: number[]) => [
      { mode: 3, is_checked: 1, items: ids.map((id) => ({ id, name: `${id}` })) },
    ]
    const isChanged = () => {
      throw { errno: 0, message: '配送已变化' }
    }
    answers = { getSortSetting: own([12, 7]), setSortSetting: isChanged }
    await open('logisticSort', { shop_id: 302 })
    await shows('12')
    answers.getSortSetting = own([30, 7, 12])
    tap('保存设置')
    await shows('30')
    await vi.waitFor(() => expect(toast.value?.text).toBe('配送已变化'))
    const isOffline = () => {
      throw { message: '网络开小差', isUnsent: true }
    }
    const renewed = answers.getSortSetting
    Object.assign(answers, { getSortSetting: isOffline, setSortSetting: isOffline })
    tap('保存设置')
    await vi.waitFor(() => expect(toast.value?.text).toBe('网络开小差'))
    await settled()
    Object.assign(answers, { getSortSetting: renewed, setSortSetting: {} })
    tap('保存设置')
    await vi.waitFor(() => expect(sent('setSortSetting').at(-1)).toMatchObject({ ids: '12,7,30' }))
  })

  test('without the modes nothing is saved', async () => {
    answers = { getSortSetting: refuse }
    await open('logisticSort', { shop_id: 302 })
    await shows('加载失败')
    tap('保存设置')
    // Leaves time for a wrong request to show up before its absence is checked.
    await settled()
    expect(sent('setSortSetting')).toEqual([])
  })
})

describe('a provider’s settings', () => {
  const options = [
    { name: '普通', value: 1 },
    { name: '专送', value: 2 },
  ]
  // `needsCheck` matches this field name, so choosing it asks `ckSubmit` before anything is saved.
  // Two rows use it: 直送 opens a picker, while 说明 opens the sheet, owing to the flag of its group.
  const direct = { field: 'extra_is_direct', label: '直送', options }
  beforeEach(() => {
    // The group of buttons and the one without items must not appear on the page. `settingData`
    // echoes the id that it was asked for, so a test can tell which account was loaded.
    answers = {
      settingTpl: [
        { type: 'btns', item: [{ type: 'text', content: '解绑' }] },
        { title: '空', item: [] },
        {
          title: '基本',
          item: [
            { type: 'switch', field: 'status', label: '启用' },
            { type: 'select', ...direct },
          ],
        },
        { title: '服务', flag: 'logistic_service', item: [{ type: 'select', ...direct, label: '说明' }] },
      ],
      settingData: ({ id }: Fields) => ({ id, shop_id: 302, status: 1, extra_is_direct: 1 }),
      ckSubmit: { success: false, tip: '每单加价3元' },
      settingSubmit: {},
    }
  })
  const provider = { id: 5, tag: 'dada', shop_id: '302', name: '达达' }

  async function begin() {
    await open('logisticSetting', provider)
    await shows('启用')
  }

  // The switch goes to 0 at once and returns to 1 after the refusal. The picked 专送 is likewise on
  // show while the dialog asks about the extra cost, and cancelling brings back 普通. The count of
  // `settingSubmit` stays at 1, so the declined choice was never sent.
  test('a refused switch and a declined choice show what is stored', async () => {
    answers.settingSubmit = refuse
    await begin()
    expect(document.body.textContent).not.toMatch(/解绑|空/)
    row('启用').querySelector<HTMLElement>('[role=switch]')!.click()
    await vi.waitFor(() => expect(toast.value?.text).toBe('配送平台拒绝'))
    await vi.waitFor(() => expect(isOn('启用')).toBe('true'))
    expect(sent('settingSubmit')).toEqual([{ id: '5', tag: 'dada', shop_id: '302', field: 'status', val: 0 }])

    row('直送').click()
    await vi.waitFor(() => find('[role=option]', '专送')!.click())
    await shows('每单加价3元')
    expect(row('直送').textContent).toContain('专送')
    tap('取消')
    await vi.waitFor(() => expect(row('直送').textContent).toContain('普通'))
    expect(sent('settingSubmit')).toHaveLength(1)
  })

  // Neither the change nor the reload gets an answer, so the page falls back to the old value. The
  // service had in fact stored 0, which shows after the `online` event makes the page load again.
  test('a switch whose answer got lost shows what is stored, once the line is back', async () => {
    await begin()
    const { settingData } = answers
    const isLost = () => {
      throw { message: '网络开小差' }
    }
    Object.assign(answers, { settingSubmit: isLost, settingData: isLost })
    row('启用').querySelector<HTMLElement>('[role=switch]')!.click()
    await vi.waitFor(() => expect(toast.value?.text).toBe('网络开小差'))
    await settled()
    expect(isOn('启用')).toBe('true')
    answers.settingData = (fields: Fields) => ({
      ...(settingData as (of: Fields) => object)(fields),
      status: 0,
    })
    window.dispatchEvent(new Event('online'))
    await vi.waitFor(() => expect(isOn('启用')).toBe('false'))
  })

  // The first attempt passes the dialog and is then refused, so the sheet must still be open with
  // 专送 chosen. The second needs no dialog, since `ckSubmit` succeeds without a tip, and this time
  // the sheet closes.
  test('the sheet stays until its choice is saved', async () => {
    answers.settingSubmit = refuse
    await begin()
    row('说明').click()
    await vi.waitFor(() => find('[role=option]', '专送')!.click())
    tap('确认')
    await shows('每单加价3元')
    tap('确定')
    await vi.waitFor(() => expect(toast.value?.text).toBe('配送平台拒绝'))
    answers = { ...answers, settingSubmit: {}, ckSubmit: { success: 1 }, settingData: refuse }
    await settled()
    tap('确认')
    // The saved choice is shown, although the settings can't be loaded again.
    await vi.waitFor(() => expect(row('说明').textContent).toContain('专送'))
    await vi.waitFor(() => expect(find('[role=option]', '专送')).toBeUndefined())
    expect(sent('settingSubmit').at(-1)).toMatchObject({ field: 'extra_is_direct', val: '2' })
  })

  test('a change of the account counts under the view of the page before', async () => {
    const click = vi.spyOn(Statistic, 'MC').mockReturnValue()
    await open('logistic')
    // Without this wait both sides of the comparison below could be undefined, and the test would
    // prove nothing.
    await vi.waitFor(() => expect(useStatisticStore().getPageCase('logistic')).toBeDefined())
    await router.push(pageInput('logisticSetting', { ...provider, parentName: 'logistic' }))
    await shows('启用')
    tap('更换账号')
    await vi.waitFor(() => expect(click).toHaveBeenCalled())
    const pageCase = useStatisticStore().getPageCase('logistic')
    expect(click).toHaveBeenCalledWith({ module: 'LogisticChangeAccount', page: 'logisticSetting', pageCase })
  })

  test('another account is asked for anew, and what is changed is saved to that', async () => {
    await begin()
    await router.push('/webview')
    router.back()
    await vi.waitFor(() => expect(router.currentRoute.value.name).toBe('logisticSetting'))
    await settled()
    await router.push('/webview')
    await router.replace(pageInput('logisticSetting', { ...provider, id: 8 }))
    // Account 5 is asked for on opening and again on coming back, and account 8 once when the kept
    // page gets a new input.
    await vi.waitFor(() => expect(sent('settingData').map(({ id }) => id)).toEqual(['5', '5', '8']))
    await shows('启用')
    row('启用').querySelector<HTMLElement>('[role=switch]')!.click()
    await vi.waitFor(() => expect(sent('settingSubmit')).toMatchObject([{ id: '8', field: 'status' }]))
  })

  // With no id in the address the first question carries 0, and the answer brings 7, which the
  // reload after the change uses. For another provider that 7 doesn't count any more, so 0 is sent
  // again.
  test('opened without an id, the page asks again for the settings that it got', async () => {
    answers.settingData = ({ id }: Fields) => ({ id: Number(id) || 7, status: 1, extra_is_direct: 1 })
    await open('logisticSetting', { ...provider, id: undefined })
    await shows('启用')
    row('启用').querySelector<HTMLElement>('[role=switch]')!.click()
    await vi.waitFor(() => expect(sent('settingData').map(({ id }) => id)).toEqual([0, 7]))
    await router.push('/webview')
    await router.replace(pageInput('logisticSetting', { ...provider, tag: 'shunfeng', id: undefined }))
    await vi.waitFor(() => expect(sent('settingData').map(({ id }) => id)).toEqual([0, 7, 0]))
  })

  test.each([
    ['opened without an id', { id: undefined }, ['开通配送']],
    ['opened with the former id', { auth_mode: 'MULTI_AUTH' }, ['已有账号', '确定']],
  ])('another account that a sheet has bound is loaded and changed: %s', async (_how, more, buttons) => {
    // The service names the bound account when asked with 0, but echoes any other id. A page that
    // went on asking with the former 5 would therefore keep getting 5, and changes would go to the
    // replaced account.
    let bound = 5
    const bind = () => void (bound = 9)
    const form = { tag: 'auth_with_params', btn_text: '已有账号', auth_tpl: [{ field: 'mobile' }] }
    Object.assign(answers, {
      settingData: ({ id }: Fields) => ({ id: Number(id) || bound, status: 1 }),
      detail: { tag: 'dada', auth_type: 'QUICK_OPEN' },
      open: bind,
      authInfo: { auth_mode: [form], mobile: '13900001111' },
      bindSubmit: bind,
    })
    await open('logisticSetting', { ...provider, ...more })
    await shows('启用')
    tap('更换账号')
    for (const button of buttons) {
      await shows(button)
      tap(button)
    }
    await vi.waitFor(() => expect(toast.value?.text).toMatch(/成功/))
    await settled()
    // The second round follows a reload, which must not bring the former id back.
    for (const times of [1, 2]) {
      row('启用').querySelector<HTMLElement>('[role=switch]')!.click()
      await vi.waitFor(() => expect(sent('settingSubmit')).toHaveLength(times))
      await settled()
    }
    expect(sent('settingSubmit').map(({ id }) => id)).toEqual([9, 9])
  })

  test('so is one that was bound on the company’s own page, which the user then left by himself', async () => {
    let bound = 5
    const page = { tag: 'auth_with_url', btn_text: '开始授权', auth_url: 'https://dada.example/bind' }
    Object.assign(answers, {
      settingData: ({ id }: Fields) => ({ id: Number(id) || bound, status: 1 }),
      authInfo: { auth_mode: [page] },
    })
    await open('logisticSetting', { ...provider, auth_mode: 'MULTI_AUTH' })
    await shows('启用')
    tap('更换账号')
    await shows('开始授权')
    tap('开始授权')
    await vi.waitFor(() => expect(router.currentRoute.value.name).toBe('webview'))
    // The binding happens while the web page is open, and nothing tells the settings page about
    // it. Coming back has to be enough to make it ask again without the old id.
    bound = 9
    router.back()
    await vi.waitFor(() => expect(sent('settingData')).toHaveLength(2))
    await settled()
    row('启用').querySelector<HTMLElement>('[role=switch]')!.click()
    await vi.waitFor(() => expect(sent('settingSubmit')).toMatchObject([{ id: 9 }]))
  })
})

describe('the options of a service', () => {
  const options = ['甲', '乙', '丙'].map((name, at) => ({ name, value: at + 1 }))
  const children = [{ name: '尺寸', field: 'size', options: [{ name: '中号', value: 5 }] }]
  // Only 乙 has a detail, so 中号 among the marked texts shows that the details of 乙 are open.
  options[1] = Object.assign(options[1]!, { children })

  // Untouched, a select at 0 marks the first option but writes nothing. Several choices are kept
  // in the order of the taps, [2, 1], though the marks follow the options. The last tick of a
  // checkbox can't be taken away, and a tick that matches no option, such as 'default', is dropped
  // at the next tap.
  test.each<[string, Choices[string], string, Choices[string], string]>([
    ['select', 0, '', 0, '甲'],
    ['select', 1, '乙', 2, '乙中号'],
    ['multiSelect', [2], '乙', [], ''],
    ['multiSelect', [2], '甲', [2, 1], '甲乙'],
    ['checkbox', ['2'], '乙', ['2'], '乙中号'],
    ['checkbox', ['default', '2'], '丙', ['2', '3'], '乙丙'],
  ])('%s of %j, tap on "%s": %j', async (type, value, tapped, chosen, marked) => {
    const params: Choices = reactive({ way: value })
    mount(() => h(LogisticService, { params, data: { type, field: 'way', options } }))
    if (tapped) tap(tapped)
    await settled()
    // The exact match also shows that a detail marked by default, like 中号, isn't written into the
    // choices.
    expect(params).toEqual({ way: chosen })
    const shown = [...document.querySelectorAll('[aria-selected=true]')].map((each) => each.textContent)
    expect(shown.join('').replace('尺寸', '')).toBe(marked)
  })
})
