/*
 * Checks the time limit of a stream, the reuse of an unlocked player and the choice of spoken
 * notices. Spies stand in for the platform's sound functions, and fake timers let the limit pass
 * at once.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { platform } from '@/platform'
import { player } from './player'
import { service } from './service'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

test('a stream that stalls counts as failed after a while, and is closed', async () => {
  const close = vi.fn()
  const stalled = () => new Promise<void>(() => {})
  const open = vi
    .spyOn(platform.sound, 'player')
    .mockReturnValue({ play: stalled, close, pause() {}, stop() {} })
  const failed = vi.fn()
  player.play('您有新的订单 & 请处理').catch(failed)
  expect(open.mock.lastCall![0]).toMatch(/\/notify\/audio\/\?text=[^&\s]+%26[^&\s]+$/)
  // The text has 12 characters, so the limit is 12 / 5 + 30 = 32.4 seconds: not reached after 30,
  // passed after 35.
  await vi.advanceTimersByTimeAsync(30_000)
  expect(failed).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(5000)
  expect(failed).toHaveBeenCalledOnce()
  expect(close).toHaveBeenCalledOnce()
})

test('what an iPhone plays by itself was made in a tap', async () => {
  const play = vi.fn(async () => {})
  const open = vi.spyOn(platform.sound, 'player').mockReturnValue({ play, close() {}, pause() {}, stop() {} })
  const speak = vi.spyOn(platform.sound, 'speak').mockReturnValue({ stop() {} })
  player.unlock()
  expect(speak).toHaveBeenCalledExactlyOnceWith('')
  await player.playLocalAudio('scan')
  await player.playLocalAudio('scan')
  // `unlock` made this player and both calls reuse it; otherwise each call would create its own.
  expect(open).toHaveBeenCalledOnce()
  expect(play).toHaveBeenCalledTimes(2)
})

// A kind missing from the config is spoken; a listed one only if its value converts to the number
// 1.
test.each([
  [{}, 'im', false],
  [{}, 'expect', true],
  [{}, 'message', true],
  [{ im: 1 }, 'im', true],
  [{ im: '0' }, 'im', false],
  [{ im: 0 }, '', true],
])('with %o, "%s" is spoken: %s', (config, kind, isSpoken) => {
  service.setNotifyConfig(config as object)
  expect(player.checkPlay(kind)).toBe(isSpoken)
})
