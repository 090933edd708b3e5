/** Runs at most once per interval and drops the other calls. */
export function throttle<T, A extends unknown[]>(run: (this: T, ...args: A) => unknown, interval = 1000) {
  let last = -Infinity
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

export const wait = (ms: number) => new Promise<void>((resolve) => setTimeout(resolve, ms))

/** Asks once more when no answer came: for numbers that would be wrong until the next news, with nobody told. */
export const askTwice = <T>(ask: () => Promise<T>) => ask().catch(() => wait(1000).then(ask))

const painted = () => new Promise<void>((resolve) => requestAnimationFrame(() => setTimeout(resolve, 50)))

let content: Promise<unknown> | undefined

/** A page that is empty until an answer has come says so: other work waits with it. */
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
 * Resolves once what the user came for has been drawn: for work that the first page need not wait for. A
 * page in the background draws nothing, and an answer may never come: after five seconds it resolves anyway.
 */
export const afterPaint = () => Promise.race([drawn(), wait(5000)])
