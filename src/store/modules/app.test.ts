/*
 * Runs the app store against a stubbed `fetch` that goes by the type of the body. Text counts as
 * an index request: its parts are logged, and each is answered with the number of that request, so
 * `from` shows which request a stored part came from. Any other body counts as an upload and gets
 * `reply`.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { resetMerchant } from '../session'
import { useAppStore } from './app'

/** The parts that each request has asked for. */
let asked: string[]
let reply: object

beforeEach(() => {
  setActivePinia(createPinia())
  asked = []
  vi.stubGlobal('fetch', async (_address: string, { body }: { body: string | FormData }) => {
    if (typeof body !== 'string') return Response.json(reply)
    const parts = new URLSearchParams(body).get('_q')!
    asked.push(parts)
    // The request is logged already, so the first one gives `from: 1`.
    const data = Object.fromEntries(parts.split(',').map((part) => [part, { from: asked.length }]))
    return Response.json({ errno: 1, data })
  })
})

test('the app index asks for what is missing, and keeps what it has', async () => {
  const app = useAppStore()
  await app.appIndex({ _q: ['order_config'] })
  await app.appIndex({ _q: ['order_config'] })
  expect(asked).toEqual(['order_config'])

  const index = await app.appIndex()
  // `order_config` is loaded, and the first reply has already ruled out `notify_dialog`.
  expect(asked[1]).toBe('pop,version,message,map_config,access_shops')
  expect(index).toMatchObject({ order_config: { from: 1 }, map_config: { from: 2 } })
  expect(app.orderConfig).toEqual({ from: 1 })
  await app.appIndex()
  expect(asked).toHaveLength(2)

  // Together with `_q`, a reset renews just the named parts, so `map_config` stays as request 2
  // brought it.
  await app.appIndex({ _q: ['order_config'], reset: true })
  expect(app.getAppIndex).toMatchObject({ order_config: { from: 3 }, map_config: { from: 2 } })
  expect(app.orderConfig).toEqual({ from: 3 })
})

test('the next merchant gets an index of its own, without the notice dialog', async () => {
  const app = useAppStore()
  await app.appIndex()
  expect(asked[0]).toMatch(/^notify_dialog,/)
  resetMerchant()
  expect([app.getAppIndex, app.orderConfig]).toEqual([{}, {}])
  await app.appIndex()
  // The reset forgets which parts were loaded, but not that the dialog was asked for.
  expect(asked[1]).toBe('pop,version,message,order_config,map_config,access_shops')
})

test.each([
  [{ errno: 1, data: { url: '/a.jpg' } }, undefined],
  [{ errno: 2, message: '图片太大' }, '图片太大'],
  // The reply says "success", but has no address of a stored picture.
  [{ errno: 1, message: '操作成功' }, '上传失败，请重试'],
  [{}, '上传失败，请重试'],
])('an upload answered with %j fails with: %s', async (answer, message) => {
  reply = answer
  // With `has_compressor`, the file skips `compressor` and is sent as it is.
  const failure = await useAppStore()
    .upload({ file: new File(['p'], 'p.jpg'), has_compressor: true })
    .then(
      () => undefined,
      (error) => error.message,
    )
  expect(failure).toBe(message)
})
