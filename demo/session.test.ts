/*
 * Runs the client's stores and session functions against a demo back end that takes the place of
 * fetch, and checks what stays and what goes when a phone signs in, switches merchant or signs
 * out. The set-up makes a fresh Pinia and a fresh world, signs the demo account in and loads the
 * start-up data, so a test begins signed in at the first merchant. Tests act on the back end
 * through the shared world, with faults, extra sessions and pushes, and several compare the
 * serialised stores and storage from before with those from after.
 */
import { createPinia, setActivePinia, type Pinia } from 'pinia'
import { createApp } from 'vue'
import { createMemoryHistory, createRouter } from 'vue-router'
import { beforeEach, expect, test, vi } from 'vitest'
import { $api } from '@/api'
import type { ChainMerchant } from '@/pages/merchant/list/parts/MerchantRow.vue'
import { useMerchants } from '@/pages/merchant/list/parts/useMerchants'
import { platform } from '@/platform'
import { useAccountStore } from '@/store/modules/account'
import { useAppStore } from '@/store/modules/app'
import { useInitStore } from '@/store/modules/init'
import { useSettingStore } from '@/store/modules/setting'
import { useShopStore } from '@/store/modules/shop'
import { logOut, startSession, switchMerchant, type SwitchReply } from '@/store/session'
import { $confirmNew, dialogs } from '@/utils/dialog'
import { Popup, popups } from '@/utils/popup'
import { service } from '@/utils/service'
import { createDemo } from './demo'
import { demoFetch } from './fetch'
import { createWorld, type World } from './world'

let world: World
let pinia: Pinia

/** All that the client holds: its stores and the phone's storage. */
const everything = () => JSON.stringify([pinia.state.value, { ...window.localStorage }])

/**
 * The back end moves the session first, then switchMerchant applies its reply to the client. The
 * result is switchMerchant's own true or false; if the request fails, the client part does not run
 * at all.
 */
async function switchTo(merchant_id: string) {
  const { data } = await $api.call<SwitchReply>('/login/switch/', { merchant_id, cid: 'phone' })
  return switchMerchant(data)
}

beforeEach(async () => {
  // Storage outlives a test, unlike the Pinia made on the next line. Left as it was, it would put
  // entries of the previous test into everything().
  window.localStorage.clear()
  setActivePinia((pinia = createPinia()))
  world = createWorld()
  // The owner of the bakery has only a few rights at the florist's, the other merchant.
  Object.assign(world.merchants[1]!.accounts[0]!, { type: '8', type_str: '其他角色', access: '1,43,44' })
  // The stub has to stand before the first $api.call. The demo is built on the same world object
  // that the tests hold, so a fault or account changed there later takes effect in its answers.
  vi.stubGlobal('fetch', demoFetch(createDemo(world)))
  const { data } = await $api.call<SwitchReply>('/login/in/', { username: 'demo', password: 'demo123' })
  expect(startSession(data)).toBe(true)
  await Promise.all([useInitStore().init(), useAppStore().appIndex(), useShopStore().getShopList()])
})

test('a browser that keeps no records is told about, instead of the login page coming back', async () => {
  const { data } = await $api.call<SwitchReply>('/login/in/', { username: 'demo', password: 'demo123' })
  // The getter itself throws, so the mere mention of window.localStorage fails, as in a browser
  // that blocks storage. The reply was fetched beforehand, so startSession is what meets the
  // failure.
  vi.spyOn(window, 'localStorage', 'get').mockImplementation(() => {
    throw new DOMException('Access is denied', 'SecurityError')
  })
  expect(() => startSession(data)).toThrow(
    expect.objectContaining({ message: expect.stringContaining('无痕') }),
  )
  // The next set-up calls localStorage.clear(), which would throw if the mocked getter were still
  // there.
  vi.restoreAllMocks()
})

test('a merchant switch leaves nothing of the former one', async () => {
  const settings = useSettingStore()
  settings.setSetting({ ...settings.getSettingConfig, show_order_filter: 1 })
  service.setMakeToken({ token: 'make-1001' })
  const accounts = useAccountStore()
  const traces = [service.getToken(), '青禾烘焙', '文三路', 'make-1001', '"merchant_id":"1001"']
  // Storage holds JSON as strings, and everything() serialises those once more, so a quote inside
  // them reads \". The trace "merchant_id":"1001" is therefore searched as
  // \"merchant_id\":\"1001\". Finding the traces now gives their absence after the switch a
  // meaning.
  for (const trace of traces) expect(everything()).toContain(trace.replaceAll('"', '\\"'))
  expect(accounts.can(4)).toBe(true)

  // One answer is held back for 50 ms, so a request made for the former merchant is still under
  // way while the switch happens.
  world.faults.push({ path: '/app/index/', delay: 50, times: 1 })
  const late = useAppStore().appIndex({ reset: true })
  expect(await switchTo('1002')).toBe(true)
  // The late answer belongs to the former merchant. It must end in a rejection with an empty
  // object and must not fill the stores again, which the traces below confirm.
  await expect(late).rejects.toEqual({})

  for (const trace of traces) expect(everything()).not.toContain(trace.replaceAll('"', '\\"'))
  expect([accounts.can(4), accounts.can(44)]).toEqual([false, true])
  expect(useAppStore().getAccessShops.map(({ id }) => id)).toEqual([311, 312, 313])
  expect(settings.getSettingConfig).toMatchObject({ is_eleme: 0, show_order_filter: 1 })
})

test('a logout leaves what belongs to the phone', async () => {
  document.body.innerHTML = '<div id="app"></div>'
  service.setDeviceInfo({ uuid: 'phone' })
  service.setLoginInfo({ userName: 'demo' })
  Popup.new({ component: {} })
  // The catch turns a rejection into a plain value, so the answer can wait until the end of the
  // test without counting as an unhandled rejection. The dialog has to settle as 'close', or code
  // that awaits it would hang after the logout.
  const answer = $confirmNew({ message: '删除订单？' }).catch((how) => how)
  logOut()

  expect([popups.length, dialogs.length]).toEqual([0, 0])
  expect(service.isLogin()).toBe(false)
  expect(service.getLoginInfo().userName).toBe('demo')
  expect(service.getDeviceInfo().uuid).toBe('phone')
  expect(everything()).not.toContain('青禾')
  await expect(answer).resolves.toBe('close')
})

// Rows hold the path, the account that calls it and the fields to send. In the first row the clerk
// calls for himself, so his calling phone must stay silent too; in the others the owner acts on
// the clerk. The id 'clerk' is replaced by the real one at the call.
test.each([
  ['/account/loginOutDevice/', 'dianyuan', {}],
  ['/account/delete/', 'demo', { id: 'clerk' }],
  [
    '/login/reset/',
    'demo',
    { account_name: 'dianyuan', code: '123456', password: 'cake88', confirm_password: 'cake88' },
  ],
])('%s tells the phones that it signs out, and only those', async (path, username, fields) => {
  const clerk = world.merchants[0]!.accounts.find(({ account_name }) => account_name === 'dianyuan')!
  const { data } = await $api.call<SwitchReply>('/login/in/', {
    username,
    password: 'demo123',
    cid: 'caller',
  })
  startSession(data)
  const { token } = world.signIn(clerk, { cid: 'kitchen' })
  world.signIn(world.merchants[0]!.accounts[0]!, { cid: 'office' })
  const heard: unknown[] = []
  // The listener also notes whether the kitchen's session still exists when the push arrives. It
  // must be gone by then, because a told phone reads its account at once and learns from the
  // refusal that it is signed out.
  for (const cid of ['caller', 'kitchen', 'office'])
    world.listen(cid, ({ type }) => heard.push([cid, type, world.sessions.has(token)]))
  await $api.call(path, 'id' in fields ? { id: clerk.id! } : fields)
  expect(heard).toEqual([['kitchen', 'update_account', false]])
})

test('a new account gets nothing of a deleted one', async () => {
  const person = { id: 0, real_name: '何青', type: '8', access: '1', shop_id: '301' }
  const add = (account_name: string, more = {}) =>
    $api.call('/account/submit/', { ...person, account_name, mobile: '13800000066', ...more })
  await add('heqing', { password: 'cake88' })
  await $api.call('/account/delete/', { id: world.merchants[0]!.accounts.at(-1)!.id! })
  // This account has the same person and number but no password of its own. Signing in with cake88
  // must fail and with demo123 must work, so nothing was carried over from heqing.
  await add('heqing2')
  const signIn = (password: string) => $api.call('/login/in/', { username: 'heqing2', password })
  await expect(signIn('cake88')).rejects.toMatchObject({ message: '账号或密码错误' })
  await signIn('demo123')
})

test('a switch goes on without the start-up data, which the next page asks for again', async () => {
  world.faults.push({ path: '/init/initSetting/', errno: 5, times: 1 })
  expect(await switchTo('1002')).toBe(true)
  const start = useInitStore()
  expect(start.getPlugin).toEqual({})
  const call = vi.spyOn($api, 'call')
  // Two calls at the same moment, as from two parts of a page, must share a single request; the
  // count below checks it.
  await Promise.all([start.init(), start.init()])
  expect(start.getPlugin).not.toEqual({})
  expect(call.mock.calls.filter(([path]) => path === '/init/initSetting/')).toHaveLength(1)
})

test('after a switch whose answer got lost, the phone gets the pushes of the merchant on show', async () => {
  const heard = vi.fn()
  world.listen(platform.push.clientId, ({ id }) => heard(id))
  const [shown, other] = world.merchants
  // The position is added to the id: '早' goes out as '早0' to phones of the merchant on show and as
  // '早1' to those of the other. What is heard thus tells where the back end counts this phone.
  const push = (id: string) =>
    [shown!, other!].forEach(({ push }, at) => push({ type: 'notify', id: id + at }))

  const router = createRouter({ history: createMemoryHistory(), routes: [{ path: '/', component: {} }] })
  await router.push('/')
  let merchants!: ReturnType<typeof useMerchants>
  const page = { setup: () => ((merchants = useMerchants(() => {})), () => null) }
  createApp(page).use(pinia).use(router).mount(document.createElement('div'))

  const online = fetch
  let isDown = false
  // The switch request reaches the demo and takes effect there, but its answer is thrown away and
  // the network stays down afterwards. The back end and the phone now disagree about the merchant.
  vi.stubGlobal('fetch', async (...request: Parameters<typeof fetch>) => {
    if (isDown) throw new TypeError('Failed to fetch')
    const answer = await online(...request)
    if (!String(request[0]).includes('/login/switch/')) return answer
    isDown = true
    throw new TypeError('Failed to fetch')
  })
  await merchants.loginSwitch({ merchant_id: 1002 } as ChainMerchant)
  push('早')
  expect(heard.mock.calls).toEqual([['早1']])

  isDown = false
  window.dispatchEvent(new Event('online'))
  // Recovery runs in the background after the online event, so the push is repeated until one
  // arrives from the first merchant. Earlier attempts may still be heard as '晚1', hence the look
  // at the last call alone.
  await vi.waitFor(() => {
    push('晚')
    expect(heard).toHaveBeenLastCalledWith('晚0')
  })
  expect(service.getMerchantInfo().id).toBe(shown!.info.id)
})

// The replies lack a token, an account id or both. The last one has an id but no token, which is
// not enough either.
test.each([{}, { token: 'new' }, { token: 'new', accountInfo: {} }, { accountInfo: { id: '2011' } }])(
  'a reply that names no account changes nothing: %o',
  async (reply) => {
    const before = everything()
    expect(await switchMerchant(reply)).toBe(false)
    expect(everything()).toBe(before)
  },
)
