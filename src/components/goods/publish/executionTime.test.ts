/*
 * Checks the text sent for an execution time, with a fixed clock so that "今天" gives 12-31.
 */
import { expect, test } from 'vitest'
import { atOnce, timesText } from './executionTime'

test.each([
  [atOnce, '0'],
  [{ date: '今天', time: '14:35' }, '12-31\u00a014:35'],
  [{ date: '01-02', time: '00:00' }, '01-02\u00a000:00'],
])('%j goes to the service as "%s"', (chosen, text) =>
  expect(timesText(chosen, new Date('2026-12-31T10:00:00'))).toBe(text),
)
