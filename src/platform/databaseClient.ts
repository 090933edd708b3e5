import type { DatabaseReply, DatabaseRequest } from './databaseWorker'
import { PlatformError, UNSUPPORTED } from './error'

type Rows = Record<string, string | number>[]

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
  // The worker failed to load, or has no database engine or no files: the next request starts another worker.
  started.onerror = (event) => {
    event.preventDefault()
    started.terminate()
    worker = undefined
    for (const { reject } of waiting.values()) reject(new PlatformError(UNSUPPORTED, '本地数据库不可用'))
    waiting.clear()
  }
  return started
}

/** Sends a request to the worker that stores the database files. */
export function ask(request: Omit<DatabaseRequest, 'id'>) {
  worker ??= startWorker()
  const id = ++lastId
  worker.postMessage({ ...request, id })
  return new Promise<Rows>((resolve, reject) => waiting.set(id, { resolve, reject }))
}
