import { Config } from '@/config'
import type { AccountInfo } from '@/types/account'
import { SQLite, type SQLValue } from '@/utils/SQLite'

/** After a change of these tables raise `Config.sqliteVersion`: phones then start a new file with the new columns. */
const tables = {
  message: {
    account_id: 'INT(10)',
    merchant_id: 'INT(10)',
    channel_id: 'INT(10)',
    channel_name: 'VARCHAR(100)',
    channel_tag: 'VARCHAR(50)',
    shop_id: 'INT(10)',
    msg_id: 'VARCHAR(50)',
    msg_source: 'INT(10)',
    msg_type: 'INT(10)',
    msg_content: 'VARCHAR(1024)',
    avatar: 'varchar(512)',
    ctime: 'VARCHAR(50)',
    utime: 'VARCHAR(50)',
    cts: 'INT(10)',
    order_source_id: 'VARCHAR(50)',
    user_source_id: 'VARCHAR(50)',
    order_id: 'BIGINT(10)',
    sn: 'INT(10)',
    source_sn: 'INT(10)',
    user_id: 'INT(10)',
    real_name: 'VARCHAR(50)',
    send_time: 'INT(10)',
    read_status: 'INT(10)',
    tail_num: 'VARCHAR(10)',
    open_receive_id: 'VARCHAR(10)',
    session_id: 'VARCHAR(10)',
    reply_time: 'INT(10)',
    is_reply: 'INT(10)',
    is_auto_reply: 'INT(10)',
    msg_type_name: 'VARCHAR(20)',
    send_time_fmt: 'VARCHAR(20)',
    id: 'INT(10)',
    scene_tag: 'varchar(50)',
    scene_name: 'varchar(100)',
  },
  user: {
    id: 'INT(11)',
    merchant_id: 'INT(11)',
    shop_id: 'INT(11)',
    channel_id: 'INT(11)',
    channel_tag: 'varchar(45)',
    avatar: 'varchar(512)',
    last_msg_id: 'INT(11)',
    last_msg_content: 'VARCHAR(1024)',
    msg_type: 'INT(10)',
    name: 'varchar(50)',
    phone: 'varchar(20)',
    read_status: 'INT(2)',
    order_source_id: 'varchar(50)',
    send_time: 'INT(10)',
    reply_time: 'INT(10)',
    is_reply: 'INT(10)',
    ctime: 'INT(10)',
    utime: 'INT(10)',
    gender: 'INT(2)',
    scene_tag: 'varchar(50)',
    scene_name: 'varchar(100)',
    is_top: 'INT(2)',
  },
}
type Table = keyof typeof tables

/** Unique ids, so that a row saved twice isn't stored twice; and an index to find the messages of one conversation. */
const indexes = `
  create unique index if not exists message_id on message (id);
  create unique index if not exists user_id on user (id);
  create index if not exists message_user on message (user_id, id)`

/** Number of rows that one statement stores. */
const PORTION = 500

/**
 * The conversations and messages of one account on this phone. If the browser can't store files, another tab
 * has them open, or a statement fails, reading finds nothing and saving does nothing.
 */
export class ChatDatabase {
  isOpen = false
  private isEnded = false
  readonly merchantId: number
  private readonly db: SQLite

  constructor({ id, merchant_id }: Partial<AccountInfo>) {
    this.merchantId = Number(merchant_id)
    this.db = new SQLite(`saas_message_${id}_${Config.sqliteVersion}`)
  }

  private opening?: Promise<void>

  /** Opens the database once for all callers. They share a failure too: another tab won't release the files soon. */
  open() {
    return (this.opening ??= this.start())
  }

  /** Lets the next `open` try again, as another tab may have released the files. */
  retry() {
    if (!this.isOpen) this.opening = undefined
  }

  /** Ends all reading and saving here: a sync that is still running could get answers for the next account. */
  end() {
    this.isEnded = true
    this.isOpen = false
  }

  private async start() {
    if (!this.merchantId) return
    try {
      await this.db.connectDB()
      const steps = Object.entries(tables).map(([name, columns]) =>
        this.db.createTable(name, Object.keys(columns), Object.values(columns)),
      )
      // The database runs these in the order given, so none of them has to wait for the one before.
      await Promise.all([...steps, this.db.executeSQL(indexes)])
      this.isOpen = !this.isEnded
    } catch {
      this.isOpen = false
    }
  }

  /**
   * After a failure the rows here may be out of date, so the service is asked instead. `retry` ends that: it is called
   * when pushes were missed, and then the rows are brought up to date anyway.
   */
  private async attempt<T>(run: () => Promise<T>) {
    if (!this.isOpen) return
    try {
      return await run()
    } catch (error) {
      if (this.isOpen) reportError(error)
      this.isOpen = false
    }
  }

  async select<T>(sql: string, values: SQLValue[]) {
    return (await this.attempt(() => this.db.selectSQL<T>(sql, values))) ?? []
  }

  /** Changes rows, but only those of this merchant. */
  async update(table: Table, changes: Record<string, SQLValue>, condition: string, values: SQLValue[]) {
    await this.attempt(() =>
      this.db.updateSql(table, changes, `merchant_id = ? and ${condition}`, [this.merchantId, ...values]),
    )
  }

  /** Saves the rows in the order given, and stops at the first failure. */
  async save(table: Table, rows: object[], onConflict: string) {
    const columns = Object.keys(tables[table])
    await this.attempt(async () => {
      for (let at = 0; at < rows.length; at += PORTION) {
        const portion = rows.slice(at, at + PORTION) as Record<string, SQLValue>[]
        await this.db.insertSql(table, columns, portion, onConflict)
      }
    })
  }
}
