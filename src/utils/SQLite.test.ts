// @vitest-environment node
import { readFileSync } from 'node:fs'
import { beforeEach, describe, expect, it, vi } from 'vitest'
import type { Database } from '@sqlite.org/sqlite-wasm'
// @ts-expect-error The browser's build, which has no types here: the package lacks the one that it names for Node.
import sqlite3InitModule from '../../node_modules/@sqlite.org/sqlite-wasm/index.mjs'
import { SQLite } from './SQLite'

/** The real engine, in memory. It fetches its program from beside its script. */
vi.stubGlobal('fetch', async (file: string) => {
  return new Response(readFileSync(new URL(file)), { headers: { 'content-type': 'application/wasm' } })
})
vi.spyOn(console, 'warn').mockImplementation(() => {})
const engine = await sqlite3InitModule()
vi.unstubAllGlobals()
vi.restoreAllMocks()
let memory: Database

vi.mock('@/platform', () => ({
  platform: {
    database: {
      run: async (_name: string, sql: string, bind: (string | number)[]) =>
        memory.exec({ sql, bind, rowMode: 'object', returnValue: 'resultRows' }),
    },
  },
}))

const fields = ['id', 'order', 'content']
const types = ['INT(10)', 'VARCHAR(50)', 'VARCHAR(1024)']
const db = new SQLite('saas_message_12_1.3')
const all = () => db.selectSQL('select * from message order by id')

beforeEach(async () => {
  memory = new engine.oo1.DB(':memory:')
  await db.createTable('message', fields, types)
})

describe('SQLite', () => {
  it('stores text from outside as it is', async () => {
    const content = `"x'); drop table message; --`
    await db.insertSql('message', fields, { id: 1, order: "o'1", content })
    await db.updateSql('message', { order: "' or 1=1 --" }, 'content = ?', [content])
    expect(await all()).toEqual([{ id: 1, order: "' or 1=1 --", content }])
  })

  it('inserts several records at once and fills what they lack with the empty text', async () => {
    await db.insertSql('message', fields, [
      { id: 1, content: 'a' },
      { id: 2, order: null, content: 'b' },
    ])
    expect(await all()).toEqual([
      { id: 1, order: '', content: 'a' },
      { id: 2, order: '', content: 'b' },
    ])
  })

  it('changes and deletes only the rows of the condition, all without one', async () => {
    await db.insertSql(
      'message',
      fields,
      [1, 2, 3].map((id) => ({ id, content: 'a' })),
    )
    await db.updateSql('message', { content: 'b' }, 'id > ?', [1])
    await db.deleteSql('message', 'id = ?', [3])
    expect((await all()).map(({ id, content }) => [id, content])).toEqual([
      [1, 'a'],
      [2, 'b'],
    ])
    await db.deleteSql('message')
    expect(await all()).toEqual([])
  })

  it('adds a field with a default to the rows that are there', async () => {
    await db.insertSql('message', fields, { id: 1, content: 'a' })
    expect(await db.checkFieldExists('message', 'mark')).toEqual([])
    await db.addFieldWithTable('message', 'mark', 'VARCHAR(9)', "it's")
    expect(await db.checkFieldExists('message', 'mark')).toHaveLength(1)
    expect(await all()).toMatchObject([{ mark: "it's" }])
  })

  it('leaves an existing table alone and rejects for a missing one', async () => {
    await db.insertSql('message', fields, { id: 1 })
    await db.createTable('message', fields, types)
    expect(await all()).toHaveLength(1)
    await db.deleteTable('message')
    await expect(db.deleteTable('message')).rejects.toThrow('no such table')
  })
})
