import type { Browser } from 'playwright-core'

interface Phone {
  width: number
  height: number
  deviceScaleFactor: number
  mobile: boolean
}

type Reply = Record<string, unknown> & {
  result?: { value?: unknown }
  exceptionDetails?: { exception?: { description?: string } }
}

/**
 * Opens a tab for measuring. The test library doesn't know of the tab: it records every request of its own
 * pages, which slows them down. `profile` is what the `leave` of an earlier tab has returned.
 */
export async function openTab(browser: Browser, phone: Phone, profile?: string) {
  const root = await browser.newBrowserCDPSession()
  const browserContextId = profile ?? (await root.send('Target.createBrowserContext')).browserContextId
  const { targetId } = await root.send('Target.createTarget', { url: 'about:blank', browserContextId })
  const { sessionId } = await root.send('Target.attachToTarget', { targetId, flatten: false })

  const waiting = new Map<number, (reply: Reply) => void>()
  root.on('Target.receivedMessageFromTarget', ({ message }) => {
    const { id, result, error } = JSON.parse(message) as { id: number; result?: Reply; error?: Reply }
    waiting.get(id)?.(result ?? error ?? {})
    waiting.delete(id)
  })
  let sent = 0
  const send = (method: string, params = {}) =>
    new Promise<Reply>((resolve, reject) => {
      const id = ++sent
      waiting.set(id, resolve)
      const message = JSON.stringify({ id, method, params })
      root.send('Target.sendMessageToTarget', { sessionId, message }).catch(reject)
    })

  await send('Emulation.setDeviceMetricsOverride', phone)
  return {
    send,
    /** Runs the function on the page and returns its result. */
    async run<T, A extends unknown[]>(act: (...args: A) => T | Promise<T>, ...args: A): Promise<T> {
      const expression = `(${act})(...${JSON.stringify(args)})`
      const reply = await send('Runtime.evaluate', { expression, awaitPromise: true, returnByValue: true })
      if (reply.exceptionDetails) throw new Error(reply.exceptionDetails.exception?.description)
      return reply.result?.value as T
    },
    close: () => root.send('Target.disposeBrowserContext', { browserContextId }),
    /** Closes the tab and returns its profile, which holds what the page has stored. */
    async leave() {
      await send('Network.clearBrowserCache')
      await root.send('Target.closeTarget', { targetId })
      return browserContextId
    },
  }
}

export type Tab = Awaited<ReturnType<typeof openTab>>
