/** Indexes of rows; `to` is the first row after the range. */
export interface RowRange {
  from: number
  to: number
}

/**
 * Adds one row on the side where fewer are ready, until `ahead` rows are drawn before and after the visible
 * ones. Up to a third more are kept, and rows further away are dropped.
 */
export function moveRange({ from, to }: RowRange, sight: RowRange, total: number, ahead: number): RowRange {
  const above = from > 0 ? sight.from - from : ahead
  const below = to < total ? to - sight.to : ahead
  if (Math.min(above, below) < ahead) {
    if (below <= above) to++
    else from--
  }
  const kept = Math.ceil((4 * ahead) / 3)
  return { from: Math.max(from, sight.from - kept), to: Math.min(to, sight.to + kept) }
}

/** Index of the row at this distance in pixels from the top of the list. */
export function rowAt(distance: number, heights: number[]) {
  let row = 0
  for (let bottom = heights[0] ?? 0; bottom <= distance && row < heights.length - 1;)
    bottom += heights[++row]!
  return row
}
