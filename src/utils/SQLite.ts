import { platform } from '@/platform'

export type SQLValue = string | number | boolean | null | undefined
export type SQLRow = Record<string, string | number>

const identifier = (name: string) => `"${name.replaceAll('"', '""')}"`
const literal = (value: SQLValue) =>
  typeof value === 'number' ? String(value) : `'${String(value ?? '').replaceAll("'", "''")}'`

/** Numbers are stored as numbers, all else as its text, what is missing as the empty text. */
const bound = (value: SQLValue) => (typeof value === 'number' ? value : String(value ?? ''))

/** By name: several instances can stand for one database. */
const openNames = new Set<string>()

const where = (condition: string) => (condition ? ` where ${condition}` : '')

/**
 * One local database. Names of tables and fields, types and conditions are the caller's own constants;
 * everything that comes from outside is handed over as a value, for a "?" in the statement.
 */
export class SQLite {
  constructor(private readonly name: string) {}

  validDBOpen() {
    return openNames.has(this.name)
  }

  /** A database that is open already is no failure. */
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

  /** `onConflict` says what becomes of a record that is there already: "do nothing" ... */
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
