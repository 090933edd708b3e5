/*
 * Checks which texts a speaker says, and when, against a faked clock and a faked sound player.
 * Every `play` notes its text, read back from the address of the sound, with the time since the
 * test began. The tests speak, move the clock on with `wait`, and compare the notes. A text lasts
 * two seconds and the pause one, so repeats come three seconds apart.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { platform } from '@/platform'
import { forgetMerchant } from '@/store/merchant'
import { createSpeaker } from './speaker'

const second = 1000
let start: number
/** The spoken texts, with the time in milliseconds since the start of the test. */
let spoken: [string, number][]
let isStreamBroken: boolean
const close = vi.fn()

beforeEach(() => {
  // The clock is faked before `start` is read, so that both times come from the same clock.
  vi.useFakeTimers()
  start = Date.now()
  spoken = []
  isStreamBroken = false
  close.mockReset()
  // Speaking a text takes two seconds.
  vi.spyOn(platform.sound, 'player').mockImplementation((url) => ({
    play() {
      spoken.push([new URL(url).searchParams.get('text')!, Date.now() - start])
      if (isStreamBroken) return Promise.reject(new Error('offline'))
      return new Promise((resolve) => setTimeout(resolve, 2 * second))
    },
    pause() {},
    stop() {},
    close,
  }))
})
afterEach(() => void vi.useRealTimers())

const speaker = (isSilent = false) => createSpeaker(() => isSilent)
/**
 * The async form also runs promise callbacks between timers. The speaker needs that: it sets the
 * timer of a repeat only once the promise of the speech has settled.
 */
const wait = (time: number) => vi.advanceTimersByTimeAsync(time)

test('a notice is repeated a second after its end; what comes while it plays is dropped', async () => {
  const { speak } = speaker()
  speak('新订单', 3)
  await wait(100)
  speak('催单', 1)
  await wait(60 * second)
  expect(spoken).toEqual([
    ['新订单', 0],
    ['新订单', 3 * second],
    ['新订单', 6 * second],
  ])
})

// The text ends after 2 s, and its repeat is due at 3 s. `speak` asks for the permission again
// then, and stops the series.
test('who switches the notices off hears no repeat', async () => {
  let isSilent = false
  createSpeaker(() => isSilent).speak('新订单', 3)
  await wait(second)
  isSilent = true
  await wait(60 * second)
  expect(spoken).toHaveLength(1)
})

test('a notice that comes between two repeats takes the place of the rest', async () => {
  const { speak } = speaker()
  speak('新订单', 3)
  await wait(2.5 * second)
  speak('催单')
  await wait(60 * second)
  expect(spoken).toEqual([
    ['新订单', 0],
    ['催单', 2.5 * second],
  ])
})

// In the first case the old speech is cut at 1 s, and its end may still be reported while the new
// one plays. The speaker must ignore that end, or it would repeat the refund notice.
test.each([
  ['is being spoken', 1, 0],
  ['is to be repeated', 2.5, 5],
])('a notice that %s ends with its merchant, and the next one is heard at once', async (_how, end, later) => {
  const { speak } = speaker()
  speak('请尽快处理退款', 3)
  await wait(end * second)
  forgetMerchant()
  expect(close).toHaveBeenCalled()
  await wait(later * second)
  speak('新订单', 2)
  await wait(60 * second)
  const next = (end + later) * second
  expect(spoken).toEqual([
    ['请尽快处理退款', 0],
    ['新订单', next],
    ['新订单', next + 3 * second],
  ])
})

test('one that fails counts as spoken, and the next is heard', async () => {
  const { speak } = speaker()
  isStreamBroken = true
  speak('新订单', 2)
  await wait(second)
  isStreamBroken = false
  await wait(10 * second)
  // A cut text can end with half an emoji. The address of the spoken text can't contain that, so it is replaced.
  speak('蛋糕🎂'.slice(0, -1))
  await wait(10 * second)
  speak('催单')
  expect(spoken.map(([text]) => text)).toEqual(['新订单', '新订单', '蛋糕\uFFFD', '催单'])
})

// `NaN >= 1` is false, so a count that can't be read means silence.
test('nothing is spoken without a text, a count, or the permission', () => {
  speaker().speak('')
  speaker().speak('新订单', 0)
  speaker().speak('新订单', Number.NaN)
  speaker(true).speak('新订单')
  expect(spoken).toEqual([])
})
