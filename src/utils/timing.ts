/**
 * Runs at most once per interval and drops the other calls. The interval begins when the wrapper is made, so
 * make one for buttons at module level: made as a page opens, it swallows the first taps.
 */
export function throttle<T, A extends unknown[]>(run: (this: T, ...args: A) => unknown, interval = 1000) {
  let last = performance.now()
  return function (this: T, ...args: A) {
    if (performance.now() - last <= interval) return
    run.apply(this, args)
    last = performance.now()
  }
}

/** Runs once for a burst of calls, with the arguments of the last, when no call came for the interval. */
export function debounce<T, A extends unknown[]>(run: (this: T, ...args: A) => unknown, interval = 300) {
  let timer: ReturnType<typeof setTimeout> | undefined
  return function (this: T, ...args: A) {
    clearTimeout(timer)
    timer = setTimeout(() => run.apply(this, args), interval)
  }
}

/** Resolves once what stands now has been drawn: for work that the first page need not wait for. */
export const afterPaint = () =>
  new Promise<void>((resolve) => requestAnimationFrame(() => setTimeout(resolve, 50)))
