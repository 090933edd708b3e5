import sqlite3InitModule, { type Database, type SAHPoolUtil } from '@sqlite.org/sqlite-wasm'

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

const databases = new Map<string, Database>()
let pool: Promise<SAHPoolUtil> | undefined

/** The files of all databases. Only one page at a time can hold them. */
async function openPool() {
  const sqlite = await sqlite3InitModule()
  // Another page may have let go of them since the last try; the option is missing in the package's types.
  return sqlite.installOpfsSAHPoolVfs({ forceReinitIfPreviouslyFailed: true } as object)
}

async function open(name: string) {
  if (databases.has(name)) return
  pool ??= openPool()
  const files = await pool.catch((error) => {
    pool = undefined
    throw error
  })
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
      postMessage({ id, rows: await answer(data) })
    } catch (error) {
      const { resultCode = -1, message } = error as Error & { resultCode?: number }
      postMessage({ id, code: resultCode, message })
    }
  })
}
