export interface Database {
  /** Rejects when the browser can't keep one; opening an open one is no error. */
  open(name: string): Promise<void>
  isOpen(name: string): boolean
  /** Values are bound to the "?" of the statement, in order. */
  run(name: string, sql: string, values?: (string | number)[]): Promise<Record<string, string | number>[]>
  close(name: string): Promise<void>
}
