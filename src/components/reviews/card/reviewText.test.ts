/*
 * Checks how a review's text is cut into pieces and how an age is put into words, the latter
 * against a faked clock.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { reviewPieces, timeDiff } from './reviewText'

// In the first text the split leaves an empty piece between the two phrases, which is dropped only
// after odd places were marked as phrases.
it.each([
  ['好吃#味道赞##包装好#再来', ['好吃', '#味道赞#', '#包装好#', '再来']],
  ['#服务好#可是洒了#包装差#', ['#服务好#', '可是洒了', '#包装差#']],
  ['a#b', ['a b']],
  ['#', []],
  [undefined, []],
])('shows every word of %s', (content, shown) => {
  expect(reviewPieces(content).map(({ text }) => text)).toEqual(shown)
  expect(reviewPieces(content).every(({ text, isPhrase }) => isPhrase === text.startsWith('#'))).toBe(true)
})

/**
 * A multiple of 60, so `now + 59` is rounded down to exactly `now` and the age comes out as given.
 */
const now = 1_800_000_000
beforeEach(() => void vi.useFakeTimers({ now: now * 1000 }))
afterEach(() => void vi.useRealTimers())

const minute = 60
const hour = 60 * minute
const day = 24 * hour
it.each([
  [-5 * minute, '刚刚'],
  [minute - 1, '刚刚'],
  [minute, '1分钟前'],
  [hour, '1小时前'],
  [day, '昨天'],
  [47 * hour, '昨天'],
  [48 * hour, '2天前'],
  [29 * day, '29天前'],
  [30 * day, '1个月前'],
])('tells an age of %i seconds', (age, text) => {
  vi.setSystemTime((now + age) * 1000)
  // The time of a reply is rounded down to the full minute.
  expect(timeDiff(now + 59)).toBe(text)
})

it('takes a reply without a time for a new one', () => {
  expect([undefined, 0, ''].map(timeDiff)).toEqual(['刚刚', '刚刚', '刚刚'])
})
