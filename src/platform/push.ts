import { pushStream } from '@/config/settings'
import { lastingId } from './device'
import type { Off } from './runtime'

export interface Push {
  readonly clientId: string
  onReceive(run: (message: PushMessage) => void): Off
  /** The user has tapped a message in the notification bar. */
  onClick(run: (message: PushMessage) => void): Off
  /**
   * Calls `run` when the connection opens, for the first time or again. Pushes sent before that are lost, so the
   * listeners load what they missed.
   */
  onGap(run: () => void): Off
}

export interface PushMessage {
  /** JSON text or a record. */
  payload: unknown
}

type Listeners = Set<(message: PushMessage) => void>

const retryAfter = 5000

/** Receives pushes by an event stream, which opens with the first listener. Without an address there are no pushes. */
export function createPush(stream: string): Push {
  /** The client id is read only when needed, because the first page doesn't use it. */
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
    // The browser reconnects by itself after a lost connection, but not after an error reply.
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
      // `online` also covers phones whose messages don't come by the event stream.
      window.addEventListener('online', run)
      return () => {
        gapListeners.delete(run)
        window.removeEventListener('online', run)
      }
    },
  }
}

/** Shows a browser notification while the page is hidden, in place of the phone's notification bar. */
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
    // The push has no readable text, or the browser doesn't allow pages to show notifications.
  }
}

/** Finds the text of a push: it is in `msg`, which can itself be a record with a `msg`, or the JSON text of one. */
function noticeText(value: unknown): string {
  if (typeof value === 'string' && !value.startsWith('{')) return value
  const record = (typeof value === 'string' ? JSON.parse(value) : value) as { msg?: unknown } | null
  return record?.msg ? noticeText(record.msg) : ''
}

export const push = createPush(pushStream)
