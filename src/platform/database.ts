import type { DatabaseReply, DatabaseRequest } from './databaseWorker'
import { PlatformError, UNSUPPORTED } from './error'

export interface Database {
  /** Rejects when the browser can't keep one; opening an open one is no error. */
  open(name: string): Promise<void>
  isOpen(name: string): boolean
  /** Values are bound to the "?" of the statement, in order. */
  run(name: string, sql: string, values?: (string | number)[]): Promise<Record<string, string | number>[]>
  close(name: string): Promise<void>
}

type Rows = Record<string, string | number>[]

const openNames = new Set<string>()
const waiting = new Map<number, { resolve(rows: Rows): void; reject(error: PlatformError): void }>()
let worker: Worker | undefined
let lastId = 0

function startWorker() {
  const started = new Worker(new URL('./databaseWorker.ts', import.meta.url), { type: 'module' })
  started.onmessage = ({ data }: MessageEvent<DatabaseReply>) => {
    const asked = waiting.get(data.id)
    waiting.delete(data.id)
    if ('rows' in data) asked?.resolve(data.rows)
    else asked?.reject(new PlatformError(data.code, data.message))
  }
  // It could not be loaded: the next request tries again.
  started.onerror = (event) => {
    event.preventDefault()
    started.terminate()
    worker = undefined
    openNames.clear()
    for (const { reject } of waiting.values()) reject(new PlatformError(UNSUPPORTED, '本地数据库不可用'))
    waiting.clear()
  }
  return started
}

function ask(request: Omit<DatabaseRequest, 'id'>) {
  worker ??= startWorker()
  const id = ++lastId
  worker.postMessage({ ...request, id })
  return new Promise<Rows>((resolve, reject) => waiting.set(id, { resolve, reject }))
}

export const database: Database = {
  async open(name) {
    await ask({ name, action: 'open' })
    openNames.add(name)
  },
  isOpen: (name) => openNames.has(name),
  run: (name, sql, values) => ask({ name, action: 'run', sql, values }),
  async close(name) {
    await ask({ name, action: 'close' })
    openNames.delete(name)
  },
}
