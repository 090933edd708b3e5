/** Rows of a list, the last one exclusive. */
export interface RowRange {
  from: number
  to: number
}

/**
 * One row more on the side where fewer are ready, until so many are drawn `ahead` before and after those in sight. A third
 * more are kept.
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

/** The row at this distance from the top of the list. */
export function rowAt(distance: number, heights: number[]) {
  let row = 0
  for (let bottom = heights[0] ?? 0; bottom <= distance && row < heights.length - 1;)
    bottom += heights[++row]!
  return row
}
