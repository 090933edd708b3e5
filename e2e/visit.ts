import type { Browser } from 'playwright-core'
import { phoneRecords, type Login, type Service } from './phone'
import { openTab } from './tab'
import { watchTasks } from './tasks'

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
  void window.firstPaint.then(() => performance.mark('now'))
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
  /** Of a tab that was left. */
  profile?: string
}

/** Opens a screen with a cold cache, until the paint of what the user came for. */
export async function visit(browser: Browser, service: Service, screen: Screen, visit: Visit = {}) {
  const { url = `${service.url}/#${screen.path}`, slowdown = 1, profile } = visit
  const storage = await phoneRecords(service, screen.as)
  const phone = { width: 390, height: 844, deviceScaleFactor: 2, mobile: true }
  const tab = await openTab(browser, phone, profile)
  await tab.send('Emulation.setCPUThrottlingRate', { rate: slowdown })
  await tab.send('Page.enable')
  const source = `window.paintOf = ${paintOf}
    ;(${prepare})(${JSON.stringify(storage)}, ${JSON.stringify(screen.ready)})`
  await tab.send('Page.addScriptToEvaluateOnNewDocument', { source })
  const { result: time, before } = await watchTasks(browser, async () => {
    await tab.send('Page.navigate', { url })
    return tab.run(() => window.firstPaint)
  })
  return {
    tab,
    time,
    /** Of the main thread, in milliseconds. */
    work: before.reduce((sum, task) => sum + task, 0),
    size: await tab.run(sizeUntil, time),
  }
}
