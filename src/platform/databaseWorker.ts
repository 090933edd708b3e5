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
// SQLite's package expects its wasm file under its original name, which a build changes.
Object.assign(shared.sqlite3InitModuleState, { wasmFilename: engineUrl })
// Hides the package's warning about a kind of storage that isn't used here.
shared.sqlite3ApiConfig = { warn() {} }

const patience = 500

/**
 * Only one page at a time can use the database files. A page that is being reloaded releases them a moment late, so the
 * new one waits for them.
 */
function holdFiles() {
  // Not `AbortSignal.timeout`, which iOS 15 lacks.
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
 * If the phone can't store files, this worker stays and answers every request with that error. iPhones before
 * iOS 16.4 do store files, but in a way that SQLite calls too old. Any other failure reaches the page as an
 * error event: the page then drops this worker, and its next request starts another.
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
  // One file for the database and one for its journal.
  await files.reserveMinimumCapacity(files.getFileCount() + 2)
  databases.set(name, new files.OpfsSAHPoolDb(`/${name}.db`))
}

/** Whole numbers beyond the safe range of JavaScript become text, so that they stay exact. */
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

/** Requests run one at a time, in the order in which they came. */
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
