import type { DatabaseRequest } from './databaseWorker'

export interface Database {
  /** Rejects if the browser can't store a database. Opening one twice is no error. */
  open(name: string): Promise<void>
  /** `values` replace the "?" in the statement, in order. */
  run(name: string, sql: string, values?: (string | number)[]): Promise<Record<string, string | number>[]>
  close(name: string): Promise<void>
}

/** The code of the database loads when it is first used. */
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
