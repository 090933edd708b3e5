/*
 * Exercises `createPush` with a fake `EventSource` and a fake clock, so nothing is connected and
 * the retry delay passes at once. `FakeStream` lists every stream that is constructed, and the
 * tests take the first one and call its handlers by hand, as a browser would on open, message or
 * error. The list and the stubs are renewed around each test.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { createPush } from './push'

class FakeStream {
  /**
   * The push code compares `readyState` with `EventSource.CLOSED`, so the stub must carry the
   * constant too.
   */
  static readonly CLOSED = 2
  static opened: FakeStream[] = []
  readyState = 1
  onmessage?: (event: { data: string }) => void
  onopen?: () => void
  onerror?: () => void

  constructor(readonly url: string) {
    FakeStream.opened.push(this)
  }
}

beforeEach(() => {
  FakeStream.opened = []
  vi.stubGlobal('EventSource', FakeStream)
  vi.useFakeTimers()
})
afterEach(() => {
  vi.unstubAllGlobals()
  vi.useRealTimers()
})

it('hands each message to its listeners and goes on after one that is no JSON', () => {
  const push = createPush('https://push.example/stream')
  const seen = vi.fn()
  push.onReceive(seen)
  // The second pair of brackets stops this listener at once, so 'stopped' must not show up in the
  // calls.
  push.onReceive(() => seen('stopped'))()

  const [stream] = FakeStream.opened
  expect(stream.url).toBe(`https://push.example/stream?cid=${push.clientId}`)
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
  stream.onmessage!({ data: '<html>' })
  stream.onmessage!({ data: '{"payload":{"type":"notify"}}' })
  expect(seen.mock.calls).toEqual([[{ payload: { type: 'notify' } }]])
  expect(warn).toHaveBeenCalledOnce()
})

it('opens a new stream after the server has refused one', () => {
  createPush('/stream').onReceive(() => {})
  const [stream] = FakeStream.opened
  // `readyState` is still 1, so no timer is set and the count stays at one.
  stream.onerror!()
  vi.runAllTimers()
  expect(FakeStream.opened).toHaveLength(1)

  stream.readyState = FakeStream.CLOSED
  stream.onerror!()
  vi.runAllTimers()
  expect(FakeStream.opened).toHaveLength(2)
})

it('tells each time the line stands, since nobody sends again what was pushed before', () => {
  const push = createPush('/stream')
  const missed = vi.fn()
  push.onReceive(() => {})
  push.onGap(missed)
  const [stream] = FakeStream.opened
  stream.onopen!()
  expect(missed).toHaveBeenCalledOnce()
  stream.onerror!()
  stream.onopen!()
  expect(missed).toHaveBeenCalledTimes(2)
})

it('opens none without an address', () => {
  createPush('').onReceive(() => {})
  expect(FakeStream.opened).toEqual([])
})
