/** Runs at most once per interval and drops the other calls. */
export function throttle<T, A extends unknown[]>(run: (this: T, ...args: A) => unknown, interval = 1000) {
  let last = -Infinity
  return function (this: T, ...args: A) {
    if (performance.now() - last <= interval) return
    run.apply(this, args)
    last = performance.now()
  }
}

/**
 * Runs once after a series of calls, with the last call's arguments, when no call has come for `interval` milliseconds.
 */
export function debounce<T, A extends unknown[]>(run: (this: T, ...args: A) => unknown, interval = 300) {
  let timer: ReturnType<typeof setTimeout> | undefined
  return function (this: T, ...args: A) {
    clearTimeout(timer)
    timer = setTimeout(() => run.apply(this, args), interval)
  }
}

export const wait = (ms: number) => new Promise<void>((resolve) => setTimeout(resolve, ms))

/** Repeats a failed request once. For counters, which would otherwise stay wrong until the next push. */
export const askTwice = <T>(ask: () => Promise<T>) => ask().catch(() => wait(1000).then(ask))

export const painted = () =>
  new Promise<void>((resolve) => requestAnimationFrame(() => setTimeout(resolve, 50)))

let content: Promise<unknown> | undefined

/** Tells `afterPaint` that the page shows nothing until this reply has come. */
export function showsAfter(answer: Promise<unknown>) {
  content = answer.catch(() => {})
}

async function drawn() {
  await painted()
  if (!content) return
  await content
  await painted()
}

/**
 * Resolves once the page's content has been drawn. For work that the first page doesn't need. A page in the
 * background draws nothing, and a reply may never come, so it resolves after five seconds at the latest.
 */
export const afterPaint = () => Promise.race([drawn(), wait(5000)])
