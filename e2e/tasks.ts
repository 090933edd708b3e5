import type { Browser } from 'playwright-core'

interface TraceEvent {
  name: string
  pid: number
  tid: number
  ts: number
  /** CPU time of the thread, in microseconds. */
  tdur?: number
}

/**
 * How long the main thread of a page was busy with each task, before and after the page called
 * `performance.mark('now')`, in CPU milliseconds.
 */
export async function watchTasks<T>(browser: Browser, act: () => Promise<T>) {
  const events: TraceEvent[] = []
  const session = await browser.newBrowserCDPSession()
  session.on('Tracing.dataCollected', ({ value }) => events.push(...(value as unknown as TraceEvent[])))
  const includedCategories = ['disabled-by-default-devtools.timeline', 'blink.user_timing']
  await session.send('Tracing.start', { traceConfig: { excludedCategories: ['*'], includedCategories } })
  const result = await act()
  const isComplete = new Promise((resolve) => session.once('Tracing.tracingComplete', resolve))
  await session.send('Tracing.end')
  await isComplete
  await session.detach()

  const now = events.find(({ name }) => name === 'now')!
  const tasks = events.filter(
    ({ name, pid, tid }) => name === 'RunTask' && pid === now.pid && tid === now.tid,
  )
  const times = (isOf: (task: TraceEvent) => boolean) => tasks.filter(isOf).map(({ tdur = 0 }) => tdur / 1000)
  return { result, before: times(({ ts }) => ts < now.ts), after: times(({ ts }) => ts > now.ts) }
}
