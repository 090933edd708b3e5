import type { Browser } from 'playwright-core'
import { phoneRecords, type Login, type Service } from './phone'
import { openTab } from './tab'
import { watchTasks } from './tasks'

export interface Screen {
  name: string
  path: string
  /** Selector of an element that is there once the user sees what they came for. */
  ready: string
  as?: Login
}

/** The time at which the first element that matches was painted. Runs on the page. */
function paintOf(selector: string) {
  return new Promise<number>((resolve) => {
    // The observer reports a size in the frame that draws the element, right before the paint.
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

/** The compressed JavaScript and CSS, in kB, requested by this time. Files from the cache do not count. */
const sizeUntil = (time: number) =>
  (performance.getEntriesByType('resource') as PerformanceResourceTiming[])
    .filter(({ name, startTime }) => /\.(js|css)$/.test(name) && startTime <= time)
    .reduce((sum, file) => sum + (file.transferSize && file.encodedBodySize), 0) / 1000

interface Visit {
  /** The address of a page that isn't the client's. */
  url?: string
  /** How many times slower the CPU is. */
  slowdown?: number
  /** The profile that the `leave` of an earlier tab has returned. */
  profile?: string
}

/** Opens a screen with an empty cache, and waits until the user sees what they came for. */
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
    /** How long the main thread was busy, in CPU milliseconds. */
    work: before.reduce((sum, task) => sum + task, 0),
    size: await tab.run(sizeUntil, time),
  }
}
