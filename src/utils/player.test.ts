import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { platform } from '@/platform'
import { player } from './player'
import { service } from './service'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test('a stream that stalls counts as failed after a while, and is closed', async () => {
  const close = vi.fn()
  const stalled = () => new Promise<void>(() => {})
  const open = vi
    .spyOn(platform.sound, 'player')
    .mockReturnValue({ play: stalled, close, pause() {}, stop() {} })
  const failed = vi.fn()
  player.play('您有新的订单 & 请处理').catch(failed)
  expect(open.mock.lastCall![0]).toMatch(/\/notify\/audio\/\?text=[^&\s]+%26[^&\s]+$/)
  await vi.advanceTimersByTimeAsync(30_000)
  expect(failed).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(5000)
  expect(failed).toHaveBeenCalledOnce()
  expect(close).toHaveBeenCalledOnce()
})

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
