import type { Browser } from 'playwright-core'
import { phoneRecords, type Login, type Service } from './phone'
import { openTab } from './tab'

export interface Screen {
  name: string
  path: string
  /** Drawn when the user has what they came for. */
  ready: string
  as?: Login
}

/** The time at which the first such element has been painted. Runs on the page. */
function paintOf(selector: string) {
  return new Promise<number>((resolve) => {
    // Sizes are told in the frame that draws them, right before its paint.
    const drawn = new ResizeObserver(() => setTimeout(() => resolve(performance.now())))
    const watcher = new MutationObserver(() => {
      const element = document.querySelector(selector)
      if (!element) return
      watcher.disconnect()
      drawn.observe(element)
    })
    watcher.observe(document, { childList: true, subtree: true })
  })
}

declare global {
  interface Window {
    paintOf: typeof paintOf
    firstPaint: Promise<number>
  }
}

/** Runs before the page's own scripts. */
function prepare(storage: { name: string; value: string }[], ready: string) {
  if (!location.protocol.startsWith('http')) return
  for (const { name, value } of storage) localStorage.setItem(name, value)
  window.firstPaint = window.paintOf(ready)
}

/** The encoded JavaScript and CSS, in kB, that the page had asked for by then. What the cache gave came before. */
const sizeUntil = (time: number) =>
  (performance.getEntriesByType('resource') as PerformanceResourceTiming[])
    .filter(({ name, startTime }) => /\.(js|css)$/.test(name) && startTime <= time)
    .reduce((sum, file) => sum + (file.transferSize && file.encodedBodySize), 0) / 1000

interface Visit {
  /** Another page than the client's. */
  url?: string
  /** How many times slower the CPU is. */
  slowdown?: number
}

/** Opens a screen with a cold cache, until the paint of what the user came for. */
export async function visit(browser: Browser, service: Service, screen: Screen, visit: Visit = {}) {
  const { url = `${service.url}/#${screen.path}`, slowdown = 1 } = visit
  const storage = await phoneRecords(service, screen.as)
  const tab = await openTab(browser, { width: 390, height: 844, deviceScaleFactor: 2, mobile: true })
  await tab.send('Emulation.setCPUThrottlingRate', { rate: slowdown })
  await tab.send('Performance.enable', { timeDomain: 'threadTicks' })
  await tab.send('Page.enable')
  const source = `window.paintOf = ${paintOf}
    ;(${prepare})(${JSON.stringify(storage)}, ${JSON.stringify(screen.ready)})`
  await tab.send('Page.addScriptToEvaluateOnNewDocument', { source })
  await tab.send('Page.navigate', { url })
  const time = await tab.run(() => window.firstPaint)
  const { metrics } = await tab.send('Performance.getMetrics')
  const work = (metrics as { name: string; value: number }[]).find(({ name }) => name === 'TaskDuration')!
  return {
    tab,
    time,
    /** Milliseconds of the main thread's own time: other programs on the machine change them little. */
    work: work.value * 1000,
    size: await tab.run(sizeUntil, time),
  }
}
