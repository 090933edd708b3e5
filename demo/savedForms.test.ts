/*
 * Opens form pages one by one on a demo merchant's data, taps through to submitting, and checks
 * that the request goes out exactly once, while the loading state is on. Each row of the table
 * names the request, the page, its input and the buttons to tap. A spy on `$api.call` notes the
 * loading state and passes the request on, so the demo still answers and the loading state can
 * end.
 */
import { createPinia } from 'pinia'
import { createApp, h, type App, type Component } from 'vue'
import { createMemoryHistory, createRouter, RouterView } from 'vue-router'
import { afterEach, expect, test, vi } from 'vitest'
import { $api } from '@/api'
import { pageInput } from '@/composables/pageInput'
import AccountForm from '@/pages/account/form/index.vue'
import ShopForm from '@/pages/channel/form.vue'
import SyncShop from '@/pages/goods/goods/batch/sync/syncShop.vue'
import Import from '@/pages/goods/goods/list/import.vue'
import Merge from '@/pages/goods/goods/list/merge.vue'
import PlanForm from '@/pages/goods/plan/form/index.vue'
import TemplateForm from '@/pages/plugin/reviews/setting/mode/form/index.vue'
import TagForm from '@/pages/plugin/reviews/setting/tag/form/index.vue'
import LabelGoods from '@/pages/printer/label/goods/index.vue'
import PrinterForm from '@/pages/printer/ticket/form/index.vue'
import BoxForm from '@/pages/setting/base/form/index.vue'
import { dialogs, endDialogs } from '@/utils/dialog'
import { service } from '@/utils/service'
import { isLoading } from '@/utils/toast'
import { sortingOf } from './channelGoods'
import { catalogueOf } from './goods'
import { listBoxes, setBoxes } from './scanBoxes'
import { seedPrinting } from './seed/printers'
import { seedReviewWork } from './seed/reviews'
import { startDemo } from './testing'
import type { Merchant } from './world'

/**
 * Bound before any spy replaces the method. The spy forwards to this, and calling `$api.call`
 * there instead would call the spy again without end.
 */
const call = $api.call.bind($api)
let app: App
// The document and the dialogs are shared by all rows: a page or dialog left over would receive
// the next row's taps.
afterEach(() => {
  app.unmount()
  endDialogs()
  vi.restoreAllMocks()
})

async function open(component: Component, input: Record<string, unknown>) {
  // Empty targets for pages that leave after saving, because vue-router throws on a route name it
  // doesn't know.
  const others = ['goodsList', 'goodsTask'].map((name) => ({ path: `/${name}`, name, component: {} }))
  const router = createRouter({
    history: createMemoryHistory(),
    routes: [{ path: '/', name: 'form', component }, ...others],
  })
  const place = pageInput('form', input)
  // Pages read their input from the browser's history, but this router has a history of its own.
  history.replaceState((place as { state: object }).state, '')
  // Finished before mounting, so that RouterView shows the page at once and the router doesn't
  // start a first navigation of its own.
  await router.push(place)
  app = createApp(() => h(RouterView)).use(router)
  app.use(createPinia()).mount(document.body)
}

/**
 * Waits up to 3 seconds, as a button may appear only once the page has its data. The end of the
 * text must match, including inner spaces: '保存' doesn't find '保 存'.
 */
async function tap(text: string) {
  const found = () =>
    [...document.querySelectorAll('button')].find(({ textContent }) => textContent!.trim().endsWith(text))
  await vi.waitFor(() => expect(found(), text).toBeDefined(), 3000)
  found()!.click()
}

type Row = [
  path: string,
  page: Component,
  inputOf: (merchant: Merchant) => Record<string, unknown>,
  ...taps: string[],
]
const printing = (merchant: Merchant) => merchant.part(seedPrinting)
const reviews = (merchant: Merchant) => merchant.part(seedReviewWork)

test.each<Row>([
  ['/account/submit/', AccountForm, ({ accounts }) => ({ id: accounts[1]!.id }), '保存'],
  ['/channel/submit/', ShopForm, ({ channels }) => ({ id: channels[0]!.id }), '保 存'],
  ['/printer/submit/', PrinterForm, (merchant) => ({ id: printing(merchant).tickets[0]!.id }), '保 存'],
  [
    '/printer/planSubmit/',
    PlanForm,
    (merchant) => ({ id: sortingOf(merchant).plans[0]!.id, count: '2' }),
    '保存',
  ],
  [
    '/printer/saveLabelGoods/',
    LabelGoods,
    (merchant) => ({ id: printing(merchant).labels[0]!.id }),
    '全选',
    '保存',
  ],
  [
    '/Hardware/boxModify/',
    BoxForm,
    (merchant) => {
      setBoxes(merchant, 'online')
      return { id: listBoxes(merchant)[0]!.id }
    },
    '保 存',
  ],
  ['/reviews/tagSubmit/', TagForm, (merchant) => ({ id: reviews(merchant).tags[0]!.id }), '保存'],
  [
    '/reviews/templateSubmit/',
    TemplateForm,
    (merchant) => ({ id: reviews(merchant).templates[0]!.id }),
    '保存',
  ],
  ['/goods/merge/', Merge, (merchant) => ({ item: catalogueOf(merchant).goods[0]! }), '确认', '确定'],
  ['/goods/import/', Import, () => ({}), '饿了么', '开始导入'],
  ['/goods/sync/', SyncShop, (merchant) => ({ ids: catalogueOf(merchant).goods[0]!.id }), '饿了么', '提交'],
])(
  '%s sends what is on show: nothing can be changed until it is answered',
  async (path, page, inputOf, ...taps) => {
    const merchant = (await startDemo()).merchants[0]!
    service.setAccountInfo({ ...service.getAccountInfo(), type: 1 })
    await open(page, inputOf(merchant))
    const covered: boolean[] = []
    // Set up after the page is opened. Other requests pass through without being counted.
    vi.spyOn($api, 'call').mockImplementation((url, ...rest) => {
      if (url.endsWith(path)) covered.push(isLoading.value)
      return call(url, ...rest) as never
    })
    for (const text of taps) {
      // An open dialog goes first, and its button is tapped through its handler, not through the
      // document. So for '/goods/merge/' '确认' is a button on the page and '确定' one in the dialog.
      if (dialogs.length) dialogs[0]!.buttons.find((button) => button.text === text)!.tap()
      else await tap(text)
      // Lets pending promises run, so that a dialog opened by this tap is in `dialogs` before the
      // next text is looked up.
      await new Promise((resolve) => setTimeout(resolve))
    }
    // A second request would give two entries, and one sent without the loading state gives false.
    // This has to come before the next check, which could otherwise pass before anything was sent.
    await vi.waitFor(() => expect(covered).toEqual([true]))
    await vi.waitFor(() => expect(isLoading.value).toBe(false))
  },
)
