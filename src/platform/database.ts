import type { DatabaseRequest } from './databaseWorker'

export interface Database {
  /** Rejects when the browser can't keep one; opening an open one is no error. */
  open(name: string): Promise<void>
  /** Values are bound to the "?" of the statement, in order. */
  run(name: string, sql: string, values?: (string | number)[]): Promise<Record<string, string | number>[]>
  close(name: string): Promise<void>
}

/** The rest loads with the first use. */
const ask = async (request: Omit<DatabaseRequest, 'id'>) => (await import('./databaseClient')).ask(request)

export const database: Database = {
  async open(name) {
    await ask({ name, action: 'open' })
  },
  run: (name, sql, values) => ask({ name, action: 'run', sql, values }),
  async close(name) {
    await ask({ name, action: 'close' })
  },
}
