/*
 * Runs the whole request layer, from `$api` down to `fetch`, which is the only step replaced on
 * the way to the network. A test sets the reply with `answer`, or keeps requests open with `hold`,
 * then makes a call and looks at its outcome, at what `sent` reads from the last request, or at
 * the toast. Login, toast and session are shared by all tests, so they are set again before each
 * one.
 */
import { createHmac } from 'node:crypto'
import { beforeEach, expect, test, vi } from 'vitest'
import { Config } from '@/config'
import { service } from '@/utils/service'
import { toast, $toast } from '@/utils/toast'
import { $api, http, isUnanswered, showFailure } from '.'
import { orderRoot } from './orderRoot'

// Keeps the other settings as they are. Each root gets its own host, so that an address shows
// which root was used, and `SITE_DOMAIN` matches the main service only.
vi.mock('@/config/settings', async (original) => ({
  ...(await original<object>()),
  API_ROOT: 'https://api.shop.example',
  API_ELEME: 'https://second.shop.example',
  API_GOODS: 'https://goods.shop.example',
  API_UPLOAD: 'https://upload.shop.example',
  API_MAKE: 'https://make.shop.example/v1',
  SITE_DOMAIN: 'api.shop.example',
  siteBaseUrl: 'https://api.shop.example',
  MAKE_APP_KEY: 'app123456',
  MAKE_SIGN_KEY: '00112233445566778899aabbccddeeff',
}))
// `showFailure` tests errors with `instanceof PlatformError`, so the class has to exist even
// though no platform does.
vi.mock('@/platform', () => ({ platform: {}, PlatformError: class extends Error {} }))

const fetched = vi.fn<typeof fetch>()
const onExpired = vi.fn()
let isLoginPage = false

/**
 * Makes a new `Response` for each request, because the body of one can be read only once. A string
 * is sent as it stands, so that replies which aren't JSON can be tried too.
 */
const answer = (body: unknown, init?: ResponseInit) =>
  fetched.mockImplementation(
    async () => new Response(typeof body === 'string' ? body : JSON.stringify(body), init),
  )

/** What the last request carried. */
function sent() {
  const [address, { headers, body, method } = {}] = fetched.mock.lastCall!
  return { address: String(address), headers: headers as Headers, body, method }
}

/** Leaves requests open until they are aborted, or answered with the returned function. */
function hold() {
  // Set when `fetch` is called, so the returned function works only after a request has been made,
  // and answers the latest one. A call reaches `fetch` before its first `await`, so there is no
  // need to wait in between.
  let settle!: (response: Response) => void
  fetched.mockImplementation(
    (_address, init) =>
      new Promise((resolve, reject) => {
        settle = resolve
        // A real `fetch` rejects on abort as well; without this, a cancelled call would stay open
        // for good.
        init!.signal!.addEventListener('abort', () => reject(new DOMException('', 'AbortError')))
      }),
  )
  return (body: unknown) => settle(new Response(JSON.stringify(body)))
}

beforeEach(() => {
  vi.stubGlobal('fetch', fetched)
  window.localStorage.clear()
  $toast.close()
  onExpired.mockClear()
  isLoginPage = false
  // `http` is one object for all tests. The function reads the variable at each call, so a test
  // can open or close the login page halfway through.
  http.setSession({ isLoginPage: () => isLoginPage, onExpired })
  service.setAccountInfo({ token: 'login' })
  service.setDeviceInfo({ uuid: 'phone' })
})

// `errno` counts unless it is falsy, and then `status` does. The number 0 gives way to `status:
// 1`, but the text "0" is truthy and so fails.
test.each([
  [{ errno: 1, data: 5 }, true],
  [{ errno: '1' }, true],
  [{ errno: 0, status: 1 }, true],
  [{ status: 1 }, true],
  [{ errno: 2, status: 1, message: '库存不足' }, false],
  [{ errno: '0', status: 1 }, false],
])('a call succeeds by the code of its reply: %j', async (reply, isSuccess) => {
  answer(reply)
  const call = $api.call('/order/list/')
  await (isSuccess ? expect(call).resolves : expect(call).rejects).toEqual(reply)
})

test('a reply that is no record fails without a word', async () => {
  // Neither a text nor `null` is a record, so each turns into an empty one, which has no message
  // to show.
  for (const body of ['<html>Wi-Fi login</html>', 'null', '']) {
    answer(body)
    await expect($api.call('/order/list/')).rejects.toEqual({})
  }
})

test('a form carries every field as text, then who calls', async () => {
  answer({ errno: 1 })
  // `slice` cuts the emoji in half. `encodeURIComponent` would throw on such a half, so it has to
  // be sent as the replacement character, `%EF%BF%BD`. The `token` must lose to the real login
  // token.
  const fields = { a: 'x y&', cut: '🎂'.slice(0, 1), list: [1, 2], none: null, token: 'mine' }
  await $api.call('/order/list/', fields)
  expect(sent()).toMatchObject({
    address: 'https://api.shop.example/order/list/',
    method: 'POST',
    body: `a=x%20y%26&cut=%EF%BF%BD&list=1%2C2&none=null&token=login&uuid=phone&v=${Config.innerVersion}`,
  })
  // The common fields went into a copy, and the caller's record is unchanged.
  expect(fields.token).toBe('mine')
})

test('a query leaves out absent fields and keeps empty ones', async () => {
  answer({ errno: 1 })
  // The address has a query already, so the fields are joined to it with `&`.
  await $api.call('/order/detail/?a=1', { id: 7, shop: undefined, city: '' }, 'get')
  const { address, body } = sent()
  expect(address).toBe(
    `https://api.shop.example/order/detail/?a=1&id=7&city=&token=login&uuid=phone&v=${Config.innerVersion}`,
  )
  expect(body).toBeUndefined()
})

test.each([
  ['https://goods.shop.example/list/', true],
  ['https://evil.example/?https://api.shop.example', false],
  ['https://api.shop.example@evil.example/', false],
  // Appended to the main service's root, these would name a foreign host, which would then get the login token.
  ['.evil.example/', false],
  ['@evil.example/', false],
])('the login token goes to own hosts only: %s', async (url, isOwn) => {
  answer({ errno: 1 })
  await $api.call(url)
  // Token and phone id are plain words here, so searching the body for them is enough. The version
  // goes to every host.
  expect(String(sent().body).includes('login')).toBe(isOwn)
  expect(String(sent().body).includes('phone')).toBe(isOwn)
})

test('only the main service is told about the phone', async () => {
  answer({ errno: 1 })
  Object.assign(Config.device, { vendor: '小米', osName: 'Android', language: 'zh-CN', model: 'K40' })
  await $api.call('/init/init/')
  // The header holds Base64 of UTF-8 bytes, since `btoa` alone throws on Chinese characters.
  expect(Buffer.from(sent().headers.get('x-device')!, 'base64').toString()).toBe(
    '{"os_vendor":"小米","os_name":"Android","device_lang":"zh-CN","device_vendor":"小米","device_model":"K40","ip":""}',
  )
  await $api.call('https://goods.shop.example/list/')
  expect(sent().headers.has('x-device')).toBe(false)
})

test('code 9999 ends the login, unless the login page is open', async () => {
  // The code may stand in `errno` or, if that is 0, in `code`. The request then resolves with
  // nothing, which `$api` turns into an empty rejection.
  for (const reply of [{ errno: 9999 }, { errno: 0, code: 9999 }]) {
    answer(reply)
    await expect($api.call('/order/list/')).rejects.toEqual({})
  }
  expect(onExpired).toHaveBeenCalledTimes(2)

  // On the login page itself the code is an ordinary failure, and its message has to reach the
  // user.
  isLoginPage = true
  answer({ errno: 9999, message: '请登录' })
  await expect($api.call('/login/in/')).rejects.toMatchObject({ message: '请登录' })
  isLoginPage = false
  // The comparison is strict: as a text, the code fails the call but leaves the login alone, so
  // the count below stays at 2.
  answer({ errno: '9999' })
  await expect($api.call('/order/list/')).rejects.toEqual({ errno: '9999' })
  expect(onExpired).toHaveBeenCalledTimes(2)
})

test('a page whose request ends the login hears of no failure before the login page is open', async () => {
  const steps: string[] = []
  // The delay makes the order visible: if the request didn't wait for `onExpired`, "failure" would
  // come first.
  onExpired.mockImplementationOnce(async () => {
    await new Promise((resolve) => setTimeout(resolve, 5))
    steps.push('login page')
  })
  answer({ errno: 9999 })
  await $api.call('/order/list/').catch(() => steps.push('failure'))
  expect(steps).toEqual(['login page', 'failure'])
})

test('a late 9999 to a former login leaves the new one alone', async () => {
  const reply = hold()
  const call = $api.call('/order/list/')
  // The request has noted the token "login" when it was sent. It differs from the current one when
  // the reply arrives, so the reply is dropped.
  service.setAccountInfo({ token: 'next login' })
  reply({ errno: 9999 })
  await expect(call).rejects.toEqual({})
  expect(onExpired).not.toHaveBeenCalled()
})

test('cancelling reaches all pending calls, equal ones too, in silence', async () => {
  hold()
  const picture = new File(['p'], 'p.jpg')
  // Two equal calls are two entries among the pending ones; if they were kept by address, one
  // would escape the cancelling.
  const calls = [$api.call('/a/'), $api.call('/a/'), $api.callUpload('/upload/image/', picture)]
  $api.callCancel()
  const ends = await Promise.allSettled(calls)
  // `fetch` rejects here too, but an aborted signal is told apart from a lost network, so no toast
  // appears.
  expect(ends).toEqual(Array(3).fill({ status: 'rejected', reason: {} }))
  expect(toast.value).toBeUndefined()
})

test('cancelling also reaches a call whose controller has others, of which one is answered', async () => {
  const controller = new AbortController()
  const ask = () => $api.call('/delivery/price/', {}, 'post', controller)
  const answer = hold()
  const first = ask()
  answer({ errno: 1 })
  // A new `hold` keeps the second request apart from `answer`, which still belongs to the first.
  hold()
  const second = ask()
  // The first call has to be over, so that it has removed its entry. If entries were kept by
  // controller, that would remove the second call's as well.
  await first
  $api.callCancel()
  await expect(second).rejects.toEqual({})
})

test('a caller can cancel its own call, and the others go on', async () => {
  hold()
  const controller = new AbortController()
  const prices = $api.call('/delivery/price/', {}, 'post', controller)
  // Replaces the open `fetch` for the next request only; the one for the prices still listens to
  // its own signal.
  const answer = hold()
  const list = $api.call('/order/list/')
  controller.abort()
  await expect(prices).rejects.toEqual({})
  answer({ errno: 1 })
  await expect(list).resolves.toEqual({ errno: 1 })
  expect(toast.value).toBeUndefined()
})

test('without a network the user is told, and the caller hears the same', async () => {
  // This is how `fetch` reports a lost network: it rejects, and there is no response to read a
  // status from.
  fetched.mockRejectedValue(new TypeError('Failed to fetch'))
  await expect($api.call('/order/list/')).rejects.toMatchObject({ message: '网络开小差' })
  expect(toast.value?.text).toBe('网络开小差')
})

// The columns are `onLine` before the request, `onLine` after it failed, and whether the service
// may have acted. Only a phone that was offline both times can be sure that nothing was sent.
test.each([
  ['lost its line afterwards', true, false, true],
  ['had a bad line', true, true, true],
  ['found a line meanwhile', false, true, true],
  ['was offline all the time', false, false, false],
])('what a phone asked for that %s', async (_which, before, after, mayBeDone) => {
  const isOnline = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(before)
  fetched.mockImplementation(async () => {
    // Changes the state while the request is under way, between the two moments at which the code
    // reads it.
    isOnline.mockReturnValue(after)
    throw new TypeError('Failed to fetch')
  })
  const failure = await $api.call('/order/confirm/').catch((error) => error)
  expect([failure.message, isUnanswered(failure)]).toEqual(['网络开小差', mayBeDone])
  isOnline.mockRestore()
})

test('an HTTP error rejects with its status and readable words', async () => {
  answer({ message: '签名错误' }, { status: 403 })
  await expect($api.call('/order/list/')).rejects.toMatchObject({
    message: '签名错误',
    response: { status: 403 },
  })

  // The body isn't JSON, so it is kept as text in `data`, and the message is made from the status.
  answer('Bad gateway', { status: 502 })
  const failure = await $api.call('/order/list/').catch((error) => error)
  expect(failure).toMatchObject({ response: { status: 502, data: 'Bad gateway' } })
  // An HTTP error shows no toast by itself, unlike a lost network: the caller decides with
  // `showFailure`.
  expect(toast.value).toBeUndefined()
  showFailure(failure)
  expect(toast.value?.text).toContain('502')
})

test('a signed call', async () => {
  service.setMakeConfig({ access_token: 'access', duty_status: 1 })
  service.setMakeToken({ token: 'maker' })
  // The code is a text and the data are JSON within JSON; the call has to accept the one and
  // unpack the other.
  answer({ code: '200', data: '{"a":1}' }, { headers: { authorization: 'renewed' } })
  const reply = await $api.callSign('https://make.shop.example/v1/maker/order_list/', {
    name: '蛋糕',
    page: 1,
  })
  expect(reply.data).toEqual({ a: 1 })

  const { headers, body } = sent()
  const { signature, request_id, timestamp, ...rest } = JSON.parse(String(body))
  // An exact comparison, which also proves that `command` is not sent, though the signed text
  // below contains it.
  expect(rest).toEqual({ app_key: 'app123456', data: '{"name":"蛋糕","page":1}', token: 'maker' })
  const text = `app_key=app123456,command=order_list,data=${rest.data},timestamp=${timestamp},token=maker`
  const mac = createHmac('sha256', '00112233445566778899aabbccddeeff').update(text).digest('base64')
  // The signature uses the URL-safe letters of Base64, but keeps the `=` at its end.
  expect(signature).toBe(mac.replaceAll('+', '-').replaceAll('/', '_'))
  expect(request_id).toMatch(/^[\dA-F]{8}-[\dA-F]{4}-4[\dA-F]{3}-[89AB][\dA-F]{3}-[\dA-F]{12}$/)

  expect(headers.get('Authorization')).toBe('access')
  // The renewed token is merged into the stored record, so `duty_status` survives.
  expect(service.getMakeConfig()).toEqual({ access_token: 'renewed', duty_status: 1 })

  // Only the production assistant renews its access token; a reply of another server can't change it.
  answer({ errno: 1 }, { headers: { authorization: 'foreign' } })
  await $api.call('/order/list/')
  expect(service.getMakeConfig().access_token).toBe('renewed')
})

test('an upload', async () => {
  answer({ errno: 2, message: '图片太大' })
  const files = ['a.jpg', 'b.jpg'].map((name) => new File([name], name))
  // Unlike `call`, an upload resolves with `errno: 2` as well, and the caller has to look at the
  // reply.
  await expect($api.callUpload('/upload/image/', files, { type: 4 })).resolves.toMatchObject({ errno: 2 })
  const { address, body, headers } = sent()
  expect(address).toBe('https://upload.shop.example/upload/image/')
  // `fetch` has to set this header itself, since only it knows the boundary between the form's
  // parts.
  expect(headers.has('Content-Type')).toBe(false)
  expect(
    [...(body as FormData)].map(([name, value]) => [name, value instanceof File ? value.name : value]),
  ).toEqual([
    ['file[0]', 'a.jpg'],
    ['file[1]', 'b.jpg'],
    ['type', '4'],
    ['token', 'login'],
    ['uuid', 'phone'],
    ['v', Config.innerVersion],
  ])
})

test('an order id with "e" leads to the second back end', () => {
  // The "e" is a mark and not part of the id. Without it the base is empty, which leaves a path
  // for the main service.
  expect(orderRoot('e1024')).toEqual({
    baseUrl: 'https://second.shop.example',
    orderId: '1024',
    isEleme: true,
  })
  expect(orderRoot(1024)).toEqual({ baseUrl: '', orderId: '1024', isEleme: false })
})
