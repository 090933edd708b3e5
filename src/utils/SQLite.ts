import { platform } from '@/platform'

export type SQLValue = string | number | boolean | null | undefined
export type SQLRow = Record<string, string | number>

const identifier = (name: string) => `"${name.replaceAll('"', '""')}"`
const literal = (value: SQLValue) =>
  typeof value === 'number' ? String(value) : `'${String(value ?? '').replaceAll("'", "''")}'`

/** The value as it is stored: numbers stay numbers, everything else becomes text, and a missing value an empty text. */
const bound = (value: SQLValue) => (typeof value === 'number' ? value : String(value ?? ''))

/** The names of the open databases. Several `SQLite` objects can use the same database. */
const openNames = new Set<string>()

const where = (condition: string) => (condition ? ` where ${condition}` : '')

/**
 * One local database. Names of tables and fields, types and conditions must be constants in the client's code.
 * Everything that comes from outside must be passed in `values`, for a "?" in the statement, where it can't change the
 * statement itself.
 */
export class SQLite {
  constructor(private readonly name: string) {}

  validDBOpen() {
    return openNames.has(this.name)
  }

  /** Opening a database twice is no error. */
  async connectDB() {
    await platform.database.open(this.name)
    openNames.add(this.name)
  }

  async closeDB() {
    await platform.database.close(this.name)
    openNames.delete(this.name)
  }

  selectSQL<T = SQLRow>(sql: string, values: SQLValue[] = []) {
    return platform.database.run(this.name, sql, values.map(bound)) as Promise<T[]>
  }

  async executeSQL(sql: string, values: SQLValue[] = []) {
    await this.selectSQL(sql, values)
  }

  transactionDB(operation: 'begin' | 'commit' | 'rollback') {
    return this.executeSQL(operation)
  }

  createTable(name: string, tableField: string[], dataType: string[]) {
    const columns = tableField.map((field, index) => `${identifier(field)} ${dataType[index]}`)
    return this.executeSQL(`create table if not exists ${identifier(name)} (${columns})`)
  }

  deleteTable(name: string) {
    return this.executeSQL(`drop table ${identifier(name)}`)
  }

  checkFieldExists(name: string, fieldName: string) {
    return this.selectSQL('select * from sqlite_master where name = ? and sql like ?', [
      name,
      `%${fieldName}%`,
    ])
  }

  addFieldWithTable(name: string, fieldName: string, fieldType: string, fieldValue: SQLValue) {
    const column = `${identifier(fieldName)} ${fieldType} default ${literal(fieldValue)}`
    return this.executeSQL(`alter table ${identifier(name)} add column ${column}`)
  }

  /** `onConflict` says what happens if the record exists already, such as "do nothing". */
  insertSql(
    name: string,
    tableField: string[],
    tableData: Record<string, SQLValue> | Record<string, SQLValue>[],
    onConflict = '',
  ) {
    const records = [tableData].flat()
    const row = `(${tableField.map(() => '?')})`
    return this.executeSQL(
      `insert into ${identifier(name)} (${tableField.map(identifier)}) values ${records.map(() => row)}${onConflict && ` on conflict ${onConflict}`}`,
      records.flatMap((record) => tableField.map((field) => record[field])),
    )
  }

  updateSql(name: string, params: Record<string, SQLValue>, condition: string, values: SQLValue[] = []) {
    const assignments = Object.keys(params).map((field) => `${identifier(field)} = ?`)
    return this.executeSQL(`update ${identifier(name)} set ${assignments}${where(condition)}`, [
      ...Object.values(params),
      ...values,
    ])
  }

  deleteSql(name: string, condition = '', values: SQLValue[] = []) {
    return this.executeSQL(`delete from ${identifier(name)}${where(condition)}`, values)
  }
}
