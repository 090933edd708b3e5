import type { Hono } from 'hono'

/** For unit tests: `vi.stubGlobal('fetch', demoFetch(createDemo()))` */
export function demoFetch(demo: Hono): typeof fetch {
  return async (input, init) => {
    const request = new Request(input, init)
    const { signal } = request
    signal.throwIfAborted()
    // The demo service doesn't react to the abort signal, so its reply races the signal.
    const aborted = new Promise<never>((_resolve, reject) => {
      signal.addEventListener('abort', () => reject(signal.reason), { once: true })
    })
    const response = await Promise.race([demo.fetch(request), aborted])
    if (response.type === 'error') throw new TypeError('Failed to fetch')
    return response
  }
}
