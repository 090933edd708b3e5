import { pushStream, telemetryUrl } from '@/config/settings'
import { platform } from '@/platform'
import { sendTelemetry } from './telemetry'

type Tags = Record<string, string | number>

interface Connection {
  effectiveType?: string
  type?: string
}

const networks: Record<string, string> = { '5g': '5G', '4g': '4G', '3g': '3G', '2g': '2G', 'slow-2g': '2G' }

const browsers: [RegExp, string][] = [
  [/firefox|fxios/i, 'Firefox'],
  [/edg/i, 'Edge'],
  [/chrome|crios/i, 'Chrome'],
  [/safari/i, 'Safari'],
  [/opera|opr/i, 'Opera'],
  [/msie|trident/i, 'IE'],
]

/** Addresses that aren't measured: the client's reports, and the push connection, which stays open. */
const ignored = [telemetryUrl, pushStream]

/** The start time of each running measurement, by its `methodKey`. */
const starts = new Map<string, number>()

export const Metric = {
  /**
   * Reports one measurement. With the tag `status: 'start'` it starts a timer; the next call with the same
   * `methodKey` reports the time since then. All other calls report 1.
   */
  setMetric(key: string, tags: Tags) {
    if (!key || !Object.keys(tags).length) return
    const method = String(tags.methodKey ?? '')
    const start = starts.get(method)
    const duration: Tags = {}
    if (method && tags.status === 'start') starts.set(method, Date.now())
    else if (start !== undefined) {
      duration.responseTime = Date.now() - start
      starts.delete(method)
    }
    sendTelemetry('metric', {
      key,
      value: duration.responseTime || 1,
      tags: { ...Metric.getBaseTags(), ...tags, ...duration },
    })
  },

  getBaseTags(): Tags {
    const now = Date.now()
    return {
      network: Metric.getNetworkType(),
      browser: Metric.getBrowserType(),
      timestamp: now,
      trace: now,
      uuid: platform.runtime.device.uuid,
    }
  },

  getNetworkType() {
    const { effectiveType, type } = (navigator as { connection?: Connection }).connection ?? {}
    if (effectiveType) return networks[effectiveType] ?? effectiveType
    return type === 'wifi' ? 'Wi-Fi' : 'Unknown'
  },

  getBrowserType() {
    return browsers.find(([test]) => test.test(navigator.userAgent))?.[1] ?? '其他'
  },
}

export const PerformanceMonitor = {
  /** Reports how fast the first page was drawn, long tasks and slow requests. */
  start() {
    const observe = (type: string, report: (entry: PerformanceEntry) => void) => {
      if (!PerformanceObserver.supportedEntryTypes?.includes(type)) return
      new PerformanceObserver((list) => list.getEntries().forEach(report)).observe({ type, buffered: true })
    }
    observe('largest-contentful-paint', ({ startTime }) =>
      sendTelemetry('lcp', { value: Math.round(startTime) }),
    )
    observe('longtask', ({ duration }) => {
      if (duration > 200) sendTelemetry('longtask', { value: Math.round(duration) })
    })
    observe('resource', ({ name, duration }) => {
      // The query is cut off, because it can contain the login token.
      const path = name.split('?')[0]!
      if (duration > 3000 && !ignored.includes(path))
        sendTelemetry('slowRequest', { path, value: Math.round(duration) })
    })
  },
}
