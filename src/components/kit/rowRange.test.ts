/*
 * Checks how the range of drawn rows grows around the visible ones, and how a distance in pixels
 * becomes a row.
 */
import { expect, test } from 'vitest'
import { moveRange, rowAt, type RowRange } from './rowRange'

/** Calls `moveRange` until nothing changes. */
function settle(range: RowRange, sight: RowRange, total: number, ahead: number) {
  for (let steps = 0; steps < 200; steps++) {
    const next = moveRange(range, sight, total, ahead)
    if (next.from === range.from && next.to === range.to) return range
    // Rows added at both ends, less those dropped: a step may draw one more row at most.
    expect(next.to - range.to + (range.from - next.from)).toBeLessThanOrEqual(1)
    range = next
  }
  throw new Error('It never ends')
}

// With `ahead` 18, up to 24 rows are kept: for 30 to 32 in sight, the range starts at 30 - 24 = 6
// and ends at 32 + 18 = 50.
test.each([
  ['a list begins: the first twenty', [0, 3], [0, 2], 1000, 18, [0, 20]],
  ['a short list is drawn whole', [0, 3], [0, 2], 8, 18, [0, 8]],
  ['in the middle: around what is in sight', [499, 503], [500, 502], 1000, 18, [482, 520]],
  ['at the end', [990, 1000], [997, 1000], 1000, 18, [979, 1000]],
  ['what is far away goes, what is near stays', [0, 45], [30, 32], 1000, 18, [6, 50]],
  ['of high rows fewer', [0, 45], [30, 32], 1000, 8, [19, 43]],
] as const)('%s', (_name, [from, to], [first, last], total, ahead, [start, end]) => {
  expect(settle({ from, to }, { from: first, to: last }, total, ahead)).toEqual({ from: start, to: end })
})

// The rows end at 100, 300, 350 and 450 pixels. An end belongs to the next row, and distances
// beyond the list give the last one.
test.each([
  [0, 0],
  [99, 0],
  [100, 1],
  [349, 2],
  [9999, 3],
])('%d pixels down is row %d', (distance, row) => {
  expect(rowAt(distance, [100, 200, 50, 100])).toBe(row)
})
