/*
 * Runs the client's real API layer against the demo back end, which takes the place of `fetch`, so
 * requests, replies and errors pass through both sides. Before each test the storage is cleared
 * and a new world is created, so no login, order or fault carries over. Tests sign in through the
 * API where they need to, and reach into `world` for tokens, orders and listeners that no reply
 * gives them. Some replace `fetch` once more to talk to a different app.
 */
import { Hono } from 'hono'
import { beforeEach, describe, expect, test, vi } from 'vitest'
import { $api } from '@/api'
import { API_ELEME, API_MAKE, API_ROOT } from '@/config/settings'
import type { Order } from '@/types/order'
import type { PushPayload } from '@/types/push'
import { listOf } from '@/utils/data'
import { service } from '@/utils/service'
import { createDemo } from './demo'
import { demoFetch } from './fetch'
import { createService } from './service'
import { signIn } from './testing'
import { createWorld } from './world'

let world: ReturnType<typeof createWorld>

/**
 * Looks up `fetch` at the time of the call, so it reaches whichever demo is stubbed in then.
 */
const control = (name: string, fields: Record<string, string>) =>
  fetch(`${location.origin}/demo/control/${name}`, { method: 'POST', body: new URLSearchParams(fields) })

beforeEach(() => {
  window.localStorage.clear()
  // The world comes before the stub because the demo is built on it; tests that use `world` see
  // the same data as the replies.
  world = createWorld()
  vi.stubGlobal('fetch', demoFetch(createDemo(world)))
})

describe('signing in', () => {
  // The clerk's phone leads to the same person as the clerk's password, while the unknown phone in
  // the last row gets the demo account's user.
  test.each([
    ['an account', '/login/in/', { username: 'demo', password: 'demo123' }, '林青禾'],
    ['a clerk', '/login/in/', { username: 'dianyuan', password: 'demo123' }, '陈小满'],
    ['its phone', '/login/captcha/', { mobile: '13800000003', code: '123456' }, '陈小满'],
    ['any phone', '/login/captcha/', { mobile: '13912345678', code: '123456' }, '林青禾'],
  ])('by %s', async (_way, path, fields, name) => {
    const { data } = await $api.call(path, fields)
    expect(data).toMatchObject({ token: expect.any(String), accountInfo: { real_name: name } })
  })

  // A wrong password and an unknown user must get the same message, so the reply doesn't tell
  // which of them was wrong.
  test.each([
    ['/login/in/', { username: 'demo', password: 'wrong' }, '账号或密码错误'],
    ['/login/in/', { username: 'nobody', password: 'demo123' }, '账号或密码错误'],
    ['/login/captcha/', { mobile: '13800000003', code: '000000' }, '验证码错误'],
  ])('is refused: %s %o', async (path, fields, message) => {
    await expect($api.call(path, fields)).rejects.toMatchObject({ message })
  })

  test('asks for the picture from the third code on', async () => {
    const send = (captcha = '') =>
      $api.call('/login/sms/', { mobile: '13800000001', tag: 'login', cid: 'a', captcha })
    // Only `Date` is faked. Real timers keep running, so that replies which wait for one still
    // arrive.
    vi.useFakeTimers({ toFake: ['Date'] })
    // Each round sends one code, is turned down when it asks again at once, and then moves the
    // clock on by 61 seconds. After two codes the next request needs the picture.
    for (const answer of [1, 1]) {
      expect(await send()).toMatchObject({ data: answer })
      expect(await send()).toMatchObject({ data: 6001 })
      vi.setSystemTime(Date.now() + 61_000)
    }
    await expect(send()).rejects.toMatchObject({ errno: 1002 })
    // The picture belongs to the same `cid` as the request, although its `tag` differs. Its four
    // characters are read from the markup as the text between two tags.
    const picture = await (await fetch(`${API_ROOT}/login/img/?cid=a&tag=register`)).text()
    expect(await send(picture.match(/>\s*(\w{4})\s*</)![1])).toMatchObject({ data: 1 })
    vi.useRealTimers()
  })

  test('another merchant of the chain takes over rights, settings and orders', async () => {
    await signIn()
    const { data } = await $api.call<{ token: string; config: object }>('/login/switch/', {
      merchant_id: '1002',
    })
    expect(data).toMatchObject({ merchantInfo: { category: 'xianhua' }, config: { is_eleme: 0 } })
    // The reply brings a new token. Without storing it, the client would go on asking as the
    // merchant it signed in to.
    service.setAccountInfo({ token: data!.token })
    const { data: shops } = await $api.call<{ id: number }[]>('/shop/list/', {}, 'get')
    expect(shops!.map(({ id }) => id)).toEqual([311, 312, 313])
  })
})

describe('every call', () => {
  test('needs a login, the common fields and a known path', async () => {
    // Goes round `$api` so that the test itself decides which common fields are sent.
    const post = async (path: string, body = '') =>
      (await fetch(API_ROOT + path, { method: 'POST', body: new URLSearchParams(body) })).json()
    // An empty token counts as present but not as a login, whereas a field that isn't sent gives
    // 400. The last case has an empty token too and still gets 404, so the path is checked before
    // the login.
    expect(await post('/app/index/', 'token=&uuid=&v=1')).toMatchObject({ errno: 9999 })
    expect(await post('/app/index/', 'token=x')).toMatchObject({ errno: 400, message: '缺少参数：uuid、v' })
    expect(await post('/nowhere/', 'token=&uuid=&v=1')).toMatchObject({ errno: 404 })
  })

  test('of the production assistant is checked by its signature', async () => {
    const app = new Hono()
    // A separate app with two small routes: the open one returns its fields, which shows that they
    // arrive unchanged, and the other needs a login.
    const { make } = createService(app, world)
    make.open.post('/auth/login/', ({ fields }) => fields)
    make.post('/maker/order_list/', () => [])
    vi.stubGlobal('fetch', demoFetch(app))
    // The space, the `&` and the Chinese characters make the signature fail if client and server
    // encode the data differently.
    const login = () => $api.callSign(`${API_MAKE}/auth/login/`, { account_id: 2001, name: '林 & 青禾' })

    await expect(login()).rejects.toMatchObject({ code: 403, message: '制作助手未开通' })
    service.setMakeToken({ token: world.merchants[0]!.makeToken })
    expect(await login()).toMatchObject({ code: 200, data: { account_id: 2001, name: '林 & 青禾' } })
    // A valid signature alone isn't enough for a route that isn't open.
    await expect($api.callSign(`${API_MAKE}/maker/order_list/`)).rejects.toMatchObject({
      response: { status: 401 },
    })

    // Complete and with the current time, so that the signature is what gets it refused. It is
    // sent with plain `fetch` because `callSign` would sign it properly.
    const forged = {
      app_key: 'demo00001',
      data: '{}',
      timestamp: Date.now() / 1000,
      token: '',
      signature: 'x',
    }
    const reply = await fetch(`${API_MAKE}/auth/login/`, { method: 'POST', body: JSON.stringify(forged) })
    expect(await reply.json()).toMatchObject({ code: 403, message: '签名错误' })
  })

  test('can fail on purpose', async () => {
    // With `times` at 1 the fault is used up by the first call, and the second one succeeds.
    await control('fault', { path: '/app/version/', errno: '12', message: '维护中', times: '1' })
    await expect($api.call('/app/version/', {}, 'get')).rejects.toMatchObject({
      errno: 12,
      message: '维护中',
    })
    await expect($api.call('/app/version/', {}, 'get')).resolves.toBeTruthy()
    // The path is only the beginning of the one called, so this fault covers everything below it.
    // It has no `times` and lasts until `heal`.
    await control('fault', { path: '/demo/main/', lost: '1' })
    await expect($api.call('/app/version/', {}, 'get')).rejects.toMatchObject({ message: '网络开小差' })
    await control('heal', {})
    await control('fault', { delay: '10000' })
    // Not awaited yet, because the call must still be pending when it is cancelled. The delay is
    // never waited out.
    const slow = $api.call('/app/version/', {}, 'get')
    $api.callCancel()
    await expect(slow).rejects.toEqual({})
  })
})

describe('orders', () => {
  const roots = [
    ['main', '', '/order/list/'],
    ['second', API_ELEME, '/order/index/'],
  ] as const

  test.each(roots)('of the %s back end: every counter agrees with its list', async (_name, root, path) => {
    await signIn()
    const { data } = await $api.call<{ count: Record<string, number> }>(
      `${root}/notify/index/`,
      { shop_id: 0 },
      'get',
    )
    for (const [status, count] of Object.entries(data!.count)) {
      // A set, so that a row which turns up on two pages counts once.
      const ids = new Set<string>()
      // Reads one page more than the counter calls for, to find rows that it missed: a count of 23
      // gives pages 1 to 4, and 0 still gives page 1.
      for (let page = 1; page <= Math.ceil(count / 10) + 1; page++) {
        const { data: rows } = await $api.call<Order[]>(root + path, { status, page, count: 10 }, 'get')
        for (const { id } of listOf(rows)) ids.add(id)
      }
      // The status is compared along with the number so that a failure shows which counter is
      // wrong.
      expect([status, ids.size]).toEqual([status, count])
    }
    // Without this, counters that are all zero would agree with empty lists and prove nothing.
    expect(data!.count).toMatchObject({
      created: expect.toSatisfy((n) => n > 0),
      expect: expect.toSatisfy((n) => n > 0),
    })
  })

  test('are filtered, sorted and shown to those who may see them', async () => {
    const list = async (fields: Record<string, string | number>) =>
      (await $api.call<Order[]>('/order/list/', { status: 'confirm', count: 100, ...fields }, 'get')).data!
    await signIn()
    // Comparing sets also catches an empty result, which a check of each row would let pass.
    expect(new Set((await list({ source: 'swiftbuy' })).map((order) => order.channel_tag))).toEqual(
      new Set(['swiftbuy']),
    )
    expect(new Set((await list({ shop_id: '302,303' })).map((order) => order.shop_id))).toEqual(
      new Set([302, 303]),
    )
    expect(new Set((await list({ city: '330600' })).map((order) => order.shop_id))).toEqual(new Set([305]))
    const prices = (await list({ order: 17 })).map((order) => order.balance_price)
    // Sorts a copy, as `sort` works in place and would otherwise make the comparison true for any
    // order.
    expect(prices).toEqual([...prices].sort((a, b) => b - a))
    await signIn('dianyuan')
    expect(new Set((await list({})).map((order) => order.shop_id))).toEqual(new Set([301]))
  })

  test('change in one service alone, and its phones hear of it', async () => {
    const heard: PushPayload[] = []
    world.listen('phone', (payload) => heard.push(payload))
    // This listener never registers through `/init/init/`, so nothing may be sent to it.
    world.listen('stranger', () => expect.unreachable())
    const { id } = world.merchants[0]!.orders.find(
      (order) => order.id.startsWith('e') && order.status === 'created',
    )!
    const confirm = (root: string, sentId: string) =>
      $api.call(`${root}/order/work/`, { id: sentId, status: 'confirm' })

    await signIn()
    await $api.call('/init/init/', { cid: 'phone' })
    // The second back end takes the id without its leading `e`, but the push message carries the
    // full one. The main back end then refuses the same order, so both work on one world.
    await confirm(API_ELEME, id.slice(1))
    expect(heard).toMatchObject([{ type: 'notify', event: 'confirm', id }, { type: 'update_picker_order' }])
    await expect(confirm('', id)).rejects.toMatchObject({ message: '订单待配送，不能确认' })

    // A demo with a world of its own, where the order is still unconfirmed. The client has to sign
    // in again before the same call succeeds.
    vi.stubGlobal('fetch', demoFetch(createDemo()))
    await expect(confirm('', id)).rejects.toEqual({})
    await signIn()
    await expect(confirm('', id)).resolves.toBeTruthy()
  })
})

test('two answers for one path stop the start', () => {
  // GET and POST may share a path. `orders` serves the same root as `main`, so its GET collides,
  // and it throws when the route is added, not when it is called.
  const { main, orders } = createService(new Hono(), createWorld())
  main.get('/order/list/', () => [])
  main.post('/order/list/', () => [])
  expect(() => orders.get('/order/list/', () => [])).toThrow('GET /demo/main/order/list/')
})
