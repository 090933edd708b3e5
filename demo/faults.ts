import type { MiddlewareHandler } from 'hono'
import type { World } from './world'

/** Something that goes wrong on purpose, for every call whose path holds `path`. */
export interface Fault {
  /** "/demo/eleme/" for a whole back end, "/order/list/" for one endpoint of any. */
  path: string
  /** Milliseconds before the answer. */
  delay?: number
  /** An HTTP error status. */
  status?: number
  /** A reply code: 9999 ends the login. */
  errno?: number
  message?: string
  /** No reply at all, as without a network. */
  lost?: boolean
  /** The fault ends after so many calls. */
  times?: number
}

export function disturb({ faults }: World): MiddlewareHandler {
  return async (context, next) => {
    const { path } = context.req
    const fault = path.startsWith('/demo/control/')
      ? undefined
      : faults.find((each) => path.includes(each.path))
    if (!fault) return next()
    if (fault.times && --fault.times === 0) faults.splice(faults.indexOf(fault), 1)

    const { delay = 0, status, errno, message = '服务繁忙，请稍后再试', lost } = fault
    if (delay) await new Promise((resolve) => setTimeout(resolve, delay))
    if (lost) {
      const socket = context.env?.incoming?.socket
      // Not a valid reply: if a reused connection just closes, a browser silently sends its request again.
      socket?.end('lost', () => socket.destroy())
      // In unit tests there is no connection to cut: `demoFetch` takes this response for a lost call.
      return socket ? context.body(null) : Response.error()
    }
    if (errno !== undefined) return context.json({ errno, message })
    if (status) return context.json({ message }, status as 500)
    return next()
  }
}
