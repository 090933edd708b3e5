import { readFileSync } from 'node:fs'
import type { Database } from '@sqlite.org/sqlite-wasm'
// @ts-expect-error The browser's build, which has no types here: the package lacks the one that it names for Node.
import sqlite3InitModule from '../../node_modules/@sqlite.org/sqlite-wasm/index.mjs'
import { vi } from 'vitest'

/** SQLite fetches its wasm file from the folder of its script. */
async function startEngine() {
  const program = (file: string) => ({ ok: true, arrayBuffer: async () => readFileSync(new URL(file)) })
  vi.stubGlobal('fetch', async (file: string) => program(file))
  // Node's `instantiateStreaming` accepts only real `Response` objects.
  const { instantiateStreaming } = WebAssembly
  Object.assign(WebAssembly, { instantiateStreaming: undefined })
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
  try {
    return await sqlite3InitModule({ printErr() {} })
  } finally {
    Object.assign(WebAssembly, { instantiateStreaming })
    warn.mockRestore()
    vi.unstubAllGlobals()
  }
}

/** Replaces `platform.database` in unit tests: the real SQLite, in memory. `clear` deletes all databases. */
export async function memoryDatabase() {
  const engine = await startEngine()
  const databases = new Map<string, Database>()
  const open = async (name: string) => {
    if (!databases.has(name)) databases.set(name, new engine.oo1.DB(':memory:'))
  }
  return {
    open,
    async run(name: string, sql: string, bind: (string | number)[] = []) {
      const options = { sql, bind, rowMode: 'object', returnValue: 'resultRows' } as const
      return databases.get(name)!.exec(options) as Record<string, string | number>[]
    },
    close: async () => {},
    clear: () => databases.clear(),
  }
}
