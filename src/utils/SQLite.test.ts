/*
 * Runs the statements that `SQLite` builds on an in-memory database and reads the table back to
 * see their effect. Before each test the memory is cleared, the database opened and the `message`
 * table created, in that order.
 */
import { beforeEach, describe, expect, it } from 'vitest'
import { platform } from '@/platform'
import { memoryDatabase } from '@/platform/memoryDatabase'
import { SQLite } from './SQLite'

const memory = await memoryDatabase()
// `SQLite` looks up `platform.database` on each call, so replacing it after the imports is early
// enough.
platform.database = memory

/**
 * Pairs with `types` by index. `order` is an SQL keyword, so it works as a column only because
 * names are quoted.
 */
const fields = ['id', 'order', 'content']
const types = ['INT(10)', 'VARCHAR(50)', 'VARCHAR(1024)']
const db = new SQLite('saas_message_12_1.3')
const all = () => db.selectSQL('select * from message order by id')

beforeEach(async () => {
  // Must come first: `createTable` leaves an existing table alone, so old rows would stay.
  memory.clear()
  await db.connectDB()
  await db.createTable('message', fields, types)
})

describe('SQLite', () => {
  it('stores text from outside as it is', async () => {
    const content = `"x'); drop table message; --`
    await db.insertSql('message', fields, { id: 1, order: "o'1", content })
    // Makes `set "order" = ? where content = ?`: the new values are bound before those of the
    // condition.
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

  it('can leave a record alone that is there already', async () => {
    // `on conflict (id)` needs a unique index on `id`, and `createTable` made none.
    await db.executeSQL('create unique index message_id on message (id)')
    await db.insertSql('message', fields, { id: 1, content: 'a' })
    const repeated = [1, 2].map((id) => ({ id, content: 'b' }))
    // Id 1 conflicts and keeps "a"; id 2 is new and gets "b".
    await db.insertSql('message', fields, repeated, '(id) do nothing')
    expect((await all()).map(({ content }) => content)).toEqual(['a', 'b'])
  })

  it('adds a field with a default to the rows that are there', async () => {
    await db.insertSql('message', fields, { id: 1, content: 'a' })
    expect(await db.checkFieldExists('message', 'mark')).toEqual([])
    // The default is written into the statement, not bound, so its quote is doubled: `'it''s'`.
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
