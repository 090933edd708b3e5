import { readFileSync } from 'node:fs'
import type { Database } from '@sqlite.org/sqlite-wasm'
// @ts-expect-error The browser's build, which has no types here: the package lacks the one that it names for Node.
import sqlite3InitModule from '../../node_modules/@sqlite.org/sqlite-wasm/index.mjs'
import { vi } from 'vitest'

/** The engine fetches its program from beside its script. */
async function startEngine() {
  const program = (file: string) => ({ ok: true, arrayBuffer: async () => readFileSync(new URL(file)) })
  vi.stubGlobal('fetch', async (file: string) => program(file))
  // Node's own wants a real reply.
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

/** For unit tests, in place of `platform.database`: the real engine, in memory. `clear` forgets everything. */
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
