/*
 * Collects records in a queue and sends them as one beacon, 3 seconds after the first; later ones
 * don't postpone it.
 */
import { telemetryUrl } from '@/config/settings'

interface TelemetryRecord {
  kind: string
  time: number
  [field: string]: unknown
}

const queue: TelemetryRecord[] = []
let timer: ReturnType<typeof setTimeout> | undefined

/** Reports usage or performance. Several records are sent together, and failures are ignored. */
export function sendTelemetry(kind: string, fields: Record<string, unknown>) {
  if (!telemetryUrl) return
  queue.push({ kind, time: Date.now(), ...fields })
  timer ??= setTimeout(flush, 3000)
}

function flush() {
  clearTimeout(timer)
  timer = undefined
  // `splice(0)` empties the queue as it is read, so no record is sent twice.
  if (queue.length) navigator.sendBeacon?.(telemetryUrl, JSON.stringify(queue.splice(0)))
}

// Leaving the page would otherwise lose the waiting records.
if (telemetryUrl) addEventListener('pagehide', flush)
