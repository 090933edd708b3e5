import { pushStream } from '@/config/settings'
import { lastingId } from './device'
import type { Off } from './runtime'

export interface Push {
  readonly clientId: string
  onReceive(run: (message: PushMessage) => void): Off
  /** A message tapped in the notification bar. */
  onClick(run: (message: PushMessage) => void): Off
  /** The line stands, for the first time or again: what was pushed before is lost. */
  onGap(run: () => void): Off
}

export interface PushMessage {
  /** JSON text or a record. */
  payload: unknown
}

type Listeners = Set<(message: PushMessage) => void>

const retryAfter = 5000

/** Pushes by an event stream; none when it has no address. The first listener opens it. */
export function createPush(stream: string): Push {
  /** Read when it is first needed: the first page doesn't. */
  const clientId = () => lastingId('pushClientId')
  const receivers: Listeners = new Set()
  const clickers: Listeners = new Set()
  const gapListeners = new Set<() => void>()
  let isOpen = false

  function open() {
    isOpen = true
    const source = new EventSource(`${stream}?cid=${clientId()}`)
    source.onmessage = ({ data }) => receive(data)
    source.onopen = () => gapListeners.forEach((run) => run())
    // A lost line is taken up again by the browser, but an error reply ends the stream.
    source.onerror = () => {
      if (source.readyState === EventSource.CLOSED) setTimeout(open, retryAfter)
    }
  }

  function receive(data: string) {
    let message: PushMessage
    try {
      message = JSON.parse(data)
    } catch {
      console.warn('Push is not JSON')
      return
    }
    for (const run of receivers) run(message)
    if (document.hidden) showNotification(message, () => clickers.forEach((run) => run(message)))
  }

  function listen(listeners: Listeners, run: (message: PushMessage) => void): Off {
    listeners.add(run)
    if (stream && !isOpen) open()
    return () => listeners.delete(run)
  }

  return {
    get clientId() {
      return clientId()
    },
    onReceive: (run) => listen(receivers, run),
    onClick: (run) => listen(clickers, run),
    onGap(run) {
      gapListeners.add(run)
      // Also where messages come another way than by the stream.
      window.addEventListener('online', run)
      return () => {
        gapListeners.delete(run)
        window.removeEventListener('online', run)
      }
    },
  }
}

/** Stands for the phone's notification bar while the page is hidden. */
function showNotification({ payload }: PushMessage, onClick: () => void) {
  try {
    const text = noticeText(payload)
    if (!text || Notification.permission !== 'granted') return
    const notification = new Notification('Quelvor', { body: text })
    notification.onclick = () => {
      window.focus()
      notification.close()
      onClick()
    }
  } catch {
    // No readable text, or a browser that lets pages show no notifications.
  }
}

/** The text stands in `msg`, which can itself be a record with a `msg`, or the JSON text of one. */
function noticeText(value: unknown): string {
  if (typeof value === 'string' && !value.startsWith('{')) return value
  const record = (typeof value === 'string' ? JSON.parse(value) : value) as { msg?: unknown } | null
  return record?.msg ? noticeText(record.msg) : ''
}

export const push = createPush(pushStream)
