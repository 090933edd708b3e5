import sqlite3InitModule, { type Database } from '@sqlite.org/sqlite-wasm'
import engineUrl from '@sqlite.org/sqlite-wasm/sqlite3.wasm?url'

export interface DatabaseRequest {
  id: number
  name: string
  action: 'open' | 'run' | 'close'
  sql?: string
  values?: (string | number)[]
}

export type DatabaseReply = { id: number } & (
  { rows: Record<string, string | number>[] } | { code: number; message: string }
)

const shared = globalThis as unknown as { sqlite3InitModuleState: object; sqlite3ApiConfig: object }
// The package looks for its engine beside its script, under a name that a build doesn't keep.
Object.assign(shared.sqlite3InitModuleState, { wasmFilename: engineUrl })
// It warns that a way to keep files is missing which isn't used here.
shared.sqlite3ApiConfig = { warn() {} }

const patience = 500

/** Only one page at a time can hold the files; one that is being reloaded lets go a moment late. */
function holdFiles() {
  // Without `AbortSignal.timeout`, which iOS 15 lacks.
  const waiting = new AbortController()
  setTimeout(() => waiting.abort(), patience)
  return new Promise<void>((resolve, reject) => {
    const hold = () => new Promise<void>(() => resolve())
    navigator.locks.request('database', { signal: waiting.signal }, hold).catch(reject)
  })
}

async function openPool() {
  if (!globalThis.FileSystemFileHandle?.prototype.createSyncAccessHandle) throw new Error('No files')
  await holdFiles()
  const sqlite = await sqlite3InitModule()
  return sqlite.installOpfsSAHPoolVfs({})
}

const pool = openPool()
/**
 * Where the phone can't store files this worker stays, and answers so. iPhones before iOS 16.4 store them in a way that
 * the engine calls too old. Any other failure reaches the page as an error: it drops the worker, and the next request
 * starts another.
 */
pool.catch((error: Error) => {
  if (!/^No files$|too old/.test(error.message)) reportError(error)
})
addEventListener('unhandledrejection', (event) => {
  event.preventDefault()
  reportError(event.reason)
})

const databases = new Map<string, Database>()

async function open(name: string) {
  const files = await pool
  if (databases.has(name)) return
  // Room for the file itself and for its journal.
  await files.reserveMinimumCapacity(files.getFileCount() + 2)
  databases.set(name, new files.OpfsSAHPoolDb(`/${name}.db`))
}

/** A whole number that is too long for a number stays exact as text. */
function withoutBigInts(row: Record<string, unknown>) {
  const fields = Object.entries(row).map(([name, value]) => [
    name,
    typeof value === 'bigint' ? String(value) : value,
  ])
  return Object.fromEntries(fields) as Record<string, string | number>
}

async function answer({ name, action, sql = '', values }: DatabaseRequest) {
  if (action === 'open') await open(name)
  else if (action === 'run') {
    const database = databases.get(name)
    if (!database) throw new Error(`Database ${name} is not open`)
    const rows = database.exec({ sql, bind: values, rowMode: 'object', returnValue: 'resultRows' })
    return rows.map(withoutBigInts)
  } else {
    databases.get(name)?.close()
    databases.delete(name)
  }
  return []
}

/** One at a time, in the order in which they came. */
let last = Promise.resolve()

onmessage = ({ data }: MessageEvent<DatabaseRequest>) => {
  last = last.then(async () => {
    const { id } = data
    try {
      postMessage({ id, rows: await answer(data) } satisfies DatabaseReply)
    } catch (error) {
      const { resultCode = -1, message } = error as Error & { resultCode?: number }
      postMessage({ id, code: resultCode, message } satisfies DatabaseReply)
    }
  })
}
