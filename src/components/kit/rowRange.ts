/** Rows of a list, the last one exclusive. */
export interface RowRange {
  from: number
  to: number
}

/** So many rows are drawn before and after those in sight. */
const AHEAD = 18
/** Further away they are dropped again. */
const KEEP = 24

/** One row more on the side where fewer are ready, and none that is far from what is in sight. */
export function moveRange({ from, to }: RowRange, sight: RowRange, total: number): RowRange {
  const above = from > 0 ? sight.from - from : AHEAD
  const below = to < total ? to - sight.to : AHEAD
  if (Math.min(above, below) < AHEAD) {
    if (below <= above) to++
    else from--
  }
  return { from: Math.max(from, sight.from - KEEP), to: Math.min(to, sight.to + KEEP) }
}

/** The row at this distance from the top of the list. */
export function rowAt(distance: number, heights: number[]) {
  let row = 0
  for (let bottom = heights[0] ?? 0; bottom <= distance && row < heights.length - 1;)
    bottom += heights[++row]!
  return row
}
