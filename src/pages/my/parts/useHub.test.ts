/*
 * Runs the hub inside a real `KeepAlive`, router and store, with only the service's calls and the
 * tracking replaced. `replies` is the service: a test changes it between steps to play a failure,
 * a recovery or a new balance. `open` mounts a new app with a new store each time, so opening
 * twice plays a restart in which only the stored data and module state remain. The tests then
 * watch the store, the storage and the route, because the hub works through these.
 */
import { createPinia } from 'pinia'
import { createApp, h, KeepAlive, nextTick, ref } from 'vue'
import { beforeEach, expect, test, vi } from 'vitest'
import { createMemoryHistory, createRouter } from 'vue-router'
import { $api } from '@/api'
import { Config } from '@/config'
import { platform } from '@/platform'
import { useMyStore } from '@/store/modules/my'
import { service } from '@/utils/service'
import { localStorage } from '@/utils/storage'
import { useHub } from './useHub'

/** The service's replies by path; a call without one fails. */
let replies: Record<string, unknown>
const ask = vi.spyOn($api, 'call').mockImplementation(async (path, fields) => {
  // Looked up at the time of the call: a reply set later doesn't help a call that has already
  // failed. A function gets the call's fields and can answer by them.
  const reply = replies[path]
  if (reply === undefined) throw {}
  return { data: typeof reply === 'function' ? reply(fields) : reply }
})
const asked = (path: string) => ask.mock.calls.filter(([each]) => each === path).length

vi.spyOn(platform.runtime, 'track').mockReturnValue()

/**
 * Shared by the tests; false takes the page off the screen but leaves it in the cache.
 */
const isShown = ref(true)

/** Opens the page "我的" inside the page cache. */
function open() {
  isShown.value = true
  // Setup runs during `mount`, so `hub` is assigned before `open` returns.
  let hub!: ReturnType<typeof useHub>
  const page = { setup: () => ((hub = useHub()), () => null) }
  // One route takes every path, so a test can check where the hub went without the real pages.
  const router = createRouter({
    history: createMemoryHistory(),
    routes: [{ path: '/:rest(.*)*', component: {} }],
  })
  const app = createApp({ render: () => h(KeepAlive, () => (isShown.value ? h(page) : null)) })
  app.use(createPinia()).use(router).mount(document.createElement('div'))
  return { hub, router, my: useMyStore() }
}

beforeEach(() => {
  // Forgets the counted calls, which `asked` relies on, but keeps the mocked behaviour.
  vi.clearAllMocks()
  // Stored data outlives an app, so it is removed before each test.
  for (const key of ['merchantInfo', 'makeConfig', `updateCache${Config.innerVersion}`])
    localStorage(key, null)
  replies = { '/merchant/menuData/': {}, '/merchant/getLogisticAccount/': {} }
})

test('what other pages stored while the menu was on its way stays', async () => {
  service.setMerchantInfo({ id: '10', shop_num: 1 })
  service.setMakeConfig({ access_token: 'maker' })
  replies['/merchant/menuData/'] = { customer_type: '1', is_open_make: 1 }
  open()
  // Written after the menu was asked for and before its reply: the reply must add its fields to
  // this newer record and not bring back `shop_num` 1.
  service.setMerchantInfo({ id: '10', shop_num: 5 })
  await vi.waitFor(() => expect(service.getMerchantInfo().customer_type).toBe(1))
  expect(service.getMerchantInfo().shop_num).toBe(5)
  expect(service.getMakeConfig()).toEqual({ access_token: 'maker', isOpen: true })

  // A reply without a customer type gives 0, while the assistant, once open, stays open.
  replies['/merchant/menuData/'] = { is_open_make: 0 }
  open()
  await vi.waitFor(() => expect(service.getMerchantInfo().customer_type).toBe(0))
  expect(service.getMakeConfig().isOpen).toBe(true)
})

test('each account has its own balance, which is read again when the hub comes back', async () => {
  const dada = { tag: 'dada', id: 5, shop_id: 3 }
  // "pps" has no reply and so shows a failure; the two "dada" accounts get their own id as
  // balance, which tells them apart.
  const accounts = [{ tag: 'juhe' }, { tag: 'pps' }, dada, { tag: 'dada', id: 6, shop_id: 4 }]
  let juhe = '12.50'
  Object.assign(replies, {
    '/merchant/getLogisticAccount/': { balance: accounts },
    '/service/juhe/': () => ({ balance: juhe }),
    '/logisticService/getBalance/': ({ logistic_id }: { logistic_id: number }) => ({ balance: logistic_id }),
  })
  const { my } = open()
  const amounts = () =>
    accounts.map((account) => my.balanceOf(account)?.tips ?? my.balanceOf(account)?.balance)
  await vi.waitFor(() => expect(amounts()).toEqual(['12.50', '加载失败', 5, 6]))

  juhe = '112.50'
  isShown.value = false
  // Without this tick both changes would fall into one render, and the page would never leave the
  // screen.
  await nextTick()
  isShown.value = true
  await vi.waitFor(() => expect(amounts()[0]).toBe('112.50'))
  expect(asked('/merchant/menuData/')).toBe(1)
})

test('entries that could not be loaded come as soon as the line is back', async () => {
  const menu = replies['/merchant/menuData/']
  delete replies['/merchant/menuData/']
  const { my } = open()
  // The accounts have arrived, so the page has started although its menu failed.
  await vi.waitFor(() => expect(my.accounts).toBeDefined())
  replies['/merchant/menuData/'] = menu
  // The first event loads the menu; the second finds it loaded and must not ask again, which makes
  // two calls with the failed one.
  for (let gap = 0; gap < 2; gap++) {
    window.dispatchEvent(new Event('online'))
    await vi.waitFor(() => expect(my.menuData).toBeDefined())
  }
  expect(asked('/merchant/menuData/')).toBe(2)
})

test('a new entry is marked until its first tap, also after a restart', async () => {
  Config.update.printer = true
  const { hub, router } = open()
  expect(hub.marks.printer).toBe(true)
  hub.open({ flag: 'printer', text: '', icon: '', path: '/printer' })
  await vi.waitFor(() => expect(router.currentRoute.value.path).toBe('/printer'))
  expect(hub.marks.printer).toBe(false)
  // Sets the mark again as a restart would, so only the remembered tap can keep it off.
  Config.update.printer = true
  expect(open().hub.marks.printer).toBe(false)
})

test('the production assistant opens only with a token that signs its calls', async () => {
  const { hub, router } = open()
  const entry = { flag: 'orderproduction', text: '', icon: '', path: '' }
  hub.open(entry)
  await vi.waitFor(() => expect(asked('/plugin/getMerchantToken/')).toBe(1))
  replies['/plugin/getMerchantToken/'] = 'maker'
  // Gives the failed first tap time to settle before the route is checked; the token set above
  // serves only the second tap.
  await new Promise((resolve) => setTimeout(resolve))
  expect(router.currentRoute.value.path).toBe('/')
  hub.open(entry)
  await vi.waitFor(() => expect(router.currentRoute.value.path).toBe('/make/index'))
  expect(service.getMakeToken().token).toBe('maker')
})
