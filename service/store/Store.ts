import Database from 'libsql'
import { type FieldOf, recordKinds, type StoredKind, type StoredRecords } from './recordKinds'

type Value = string | number | boolean | null
/** A list matches any of its values, null matches missing fields, undefined filters nothing. */
export type Where<Kind extends StoredKind> = { [Field in FieldOf<Kind> | 'id']?: Value | readonly Value[] }

export interface FindOptions<Kind extends StoredKind> {
  /** Creation order unless a field is named; ties always fall back to creation order in the same direction. */
  order?: FieldOf<Kind> | 'created'
  descending?: boolean
  limit?: number
  offset?: number
}

const DAMAGE_CODES = ['SQLITE_CORRUPT', 'SQLITE_NOTADB']
/** Whether the database file itself is broken, so that trying again cannot help. */
export const isStoreDamage = (error: unknown) => DAMAGE_CODES.includes(String((error as { code?: unknown })?.code))

const quoted = (name: string) => `"${name}"`
const bound = (value: Value) => (typeof value === 'boolean' ? Number(value) : value)

/**
 * All records of the service in one SQLite file: a table for each kind, the record as JSON text beside generated
 * columns for the fields that queries filter by. A new kind or field is one change in recordKinds.ts; older files gain
 * the columns and indexes when they are opened.
 */
export class Store {
  private readonly database: Database.Database
  private readonly statements = new Map<string, Database.Statement>()
  private transactionDepth = 0
  private changeCount = 0
  private readonly revisions = new Map<string, number>()

  constructor(path: string) {
    this.database = new Database(path)
    try {
      this.prepare()
    } catch (error) {
      this.close()
      throw error
    }
  }

  private prepare() {
    // A save that was answered with success has reached the disk.
    this.database.exec(`PRAGMA busy_timeout = 5000; PRAGMA journal_mode = WAL; PRAGMA synchronous = FULL;
      PRAGMA cache_size = -65536; PRAGMA temp_store = MEMORY`)
    this.damageCheck()
    this.transaction(() => {
      for (const kind of Object.keys(recordKinds) as StoredKind[]) this.tablePrepare(kind)
      this.database.exec('CREATE TABLE IF NOT EXISTS "content" (id TEXT PRIMARY KEY, bytes BLOB NOT NULL)')
    })
  }

  /**
   * Reads all records once. Stored contents are left out: there can be gigabytes of them. A prepared statement would keep
   * the file open until it is collected as garbage, even after `close`, and Windows renames no open file.
   */
  private damageCheck() {
    try {
      this.database.exec(`CREATE TEMP TABLE checked (answer CHECK (answer = 'ok'));
        INSERT INTO checked SELECT quick_check FROM sqlite_schema, pragma_quick_check(name)
          WHERE type = 'table' AND name <> 'content';
        DROP TABLE checked`)
    } catch (error) {
      if ((error as { code?: unknown }).code !== 'SQLITE_CONSTRAINT_CHECK') throw error
      throw Object.assign(new Error('quick_check found damage'), { code: 'SQLITE_CORRUPT', cause: error })
    }
  }

  private tablePrepare(kind: StoredKind) {
    const { fields, indexes } = recordKinds[kind] as { fields: readonly string[]; indexes: readonly string[][] }
    this.database.exec(
      `CREATE TABLE IF NOT EXISTS ${quoted(kind)} (number INTEGER PRIMARY KEY AUTOINCREMENT, id TEXT NOT NULL UNIQUE, data TEXT NOT NULL)`,
    )
    const known = new Set(this.names(`SELECT name FROM pragma_table_xinfo('${kind}')`))
    for (const field of fields)
      if (!known.has(field))
        this.database.exec(
          `ALTER TABLE ${quoted(kind)} ADD COLUMN ${quoted(field)} GENERATED ALWAYS AS (json_extract(data, '$.${field}')) VIRTUAL`,
        )
    const wanted = new Map(indexes.map((index) => [`${kind}:${index.join(',')}`, index]))
    // Indexes slow down the storing of large libraries, so unused ones of earlier builds are removed.
    for (const name of this.names(`SELECT name FROM sqlite_master WHERE type = 'index' AND tbl_name = '${kind}'`))
      if (name.startsWith(`${kind}:`) && !wanted.has(name)) this.database.exec(`DROP INDEX ${quoted(name)}`)
    for (const [name, index] of wanted)
      this.database.exec(
        `CREATE INDEX IF NOT EXISTS ${quoted(name)} ON ${quoted(kind)} (${index.map(quoted).join(', ')})`,
      )
  }

  private names(sql: string): string[] {
    return (this.database.prepare(sql).all() as { name: string }[]).map((row) => row.name)
  }

  private statement(sql: string): Database.Statement {
    let statement = this.statements.get(sql)
    if (!statement) {
      statement = this.database.prepare(sql)
      this.statements.set(sql, statement)
    }
    return statement
  }

  /** Runs any query and returns its rows as they are. All other methods read and write records of one kind. */
  rows<Row>(sql: string, ...values: Value[]): Row[] {
    return this.statement(sql).all(...values.map(bound)) as Row[]
  }

  /** Records of one kind, found by the part of a query that follows `SELECT data FROM`. */
  select<Kind extends StoredKind>(_kind: Kind, sqlTail: string, ...values: Value[]): StoredRecords[Kind][] {
    return this.rows<{ data: string }>(`SELECT r.data AS data FROM ${sqlTail}`, ...values).map((row) =>
      JSON.parse(row.data),
    )
  }

  get<Kind extends StoredKind>(kind: Kind, id: string): StoredRecords[Kind] | undefined {
    return this.select(kind, `${quoted(kind)} r WHERE r.id = ?`, id)[0]
  }

  find<Kind extends StoredKind>(
    kind: Kind,
    where: Where<Kind> = {},
    options: FindOptions<Kind> = {},
  ): StoredRecords[Kind][] {
    const { sql, values } = this.condition(where)
    const direction = options.descending ? 'DESC' : 'ASC'
    const order = options.order && options.order !== 'created' ? `r.${quoted(options.order)} ${direction}, ` : ''
    return this.select(
      kind,
      `${quoted(kind)} r WHERE ${sql} ORDER BY ${order}r.number ${direction} LIMIT ? OFFSET ?`,
      ...values,
      options.limit ?? -1,
      options.offset ?? 0,
    )
  }

  first<Kind extends StoredKind>(kind: Kind, where: Where<Kind>, options: FindOptions<Kind> = {}) {
    return this.find(kind, where, { ...options, limit: 1 })[0]
  }

  count<Kind extends StoredKind>(kind: Kind, where: Where<Kind> = {}): number {
    const { sql, values } = this.condition(where)
    return this.rows<{ total: number }>(`SELECT count(*) AS total FROM ${quoted(kind)} r WHERE ${sql}`, ...values)[0]!
      .total
  }

  private condition(where: Record<string, unknown>): { sql: string; values: Value[] } {
    const values: Value[] = []
    const parts = Object.entries(where as Record<string, Value | Value[] | undefined>).map(([field, value]) => {
      if (value === undefined) return 'true'
      if (value === null) return `r.${quoted(field)} IS NULL`
      if (!Array.isArray(value)) {
        values.push(value)
        return `r.${quoted(field)} = ?`
      }
      // The list is passed as one JSON text: lists of any length then share one prepared statement.
      values.push(JSON.stringify(value))
      return `r.${quoted(field)} IN (SELECT value FROM json_each(?))`
    })
    return { sql: parts.join(' AND ') || 'true', values }
  }

  /** A number that differs after every change to records of this kind. What is made from them can be cached by it. */
  revision(kind: StoredKind): number {
    return this.revisions.get(kind) ?? 0
  }

  private changeNote(kind: string) {
    this.revisions.set(kind, ++this.changeCount)
  }

  insert<Kind extends StoredKind>(kind: Kind, record: StoredRecords[Kind]): StoredRecords[Kind] {
    this.changeNote(kind)
    this.statement(`INSERT INTO ${quoted(kind)} (id, data) VALUES (?, ?)`).run(record.id, JSON.stringify(record))
    return record
  }

  /** Replaces the record of that id, or adds it. The place in the creation order stays. */
  put<Kind extends StoredKind>(kind: Kind, record: StoredRecords[Kind]): StoredRecords[Kind] {
    this.changeNote(kind)
    this.statement(
      `INSERT INTO ${quoted(kind)} (id, data) VALUES (?, ?) ON CONFLICT (id) DO UPDATE SET data = excluded.data`,
    ).run(record.id, JSON.stringify(record))
    return record
  }

  /** Adds the record unless one with its id exists. An existing one is returned unchanged. */
  ensure<Kind extends StoredKind>(kind: Kind, record: StoredRecords[Kind]): StoredRecords[Kind] {
    return this.get(kind, record.id) ?? this.insert(kind, record)
  }

  /** Changes some fields; undefined leaves a field as it is. */
  change<Kind extends StoredKind>(
    kind: Kind,
    record: StoredRecords[Kind],
    changes: Partial<StoredRecords[Kind]>,
  ): StoredRecords[Kind] {
    const changed = { ...record }
    for (const [field, value] of Object.entries(changes))
      if (value !== undefined) (changed as Record<string, unknown>)[field] = value
    this.changeNote(kind)
    this.statement(`UPDATE ${quoted(kind)} SET data = ? WHERE id = ?`).run(JSON.stringify(changed), record.id)
    return changed
  }

  remove(kind: StoredKind, id: string): boolean {
    this.changeNote(kind)
    return this.statement(`DELETE FROM ${quoted(kind)} WHERE id = ?`).run(id).changes > 0
  }

  removeWhere<Kind extends StoredKind>(kind: Kind, where: Where<Kind>): number {
    this.changeNote(kind)
    const { sql, values } = this.condition(where)
    return this.statement(`DELETE FROM ${quoted(kind)} AS r WHERE ${sql}`).run(...values.map(bound)).changes
  }

  contentPut(id: string, bytes: Buffer) {
    this.statement('INSERT OR REPLACE INTO "content" (id, bytes) VALUES (?, ?)').run(id, bytes)
  }

  contentGet(id: string): Buffer | undefined {
    const row = this.statement('SELECT bytes FROM "content" WHERE id = ?').get(id) as { bytes: Buffer } | undefined
    return row && Buffer.from(row.bytes)
  }

  contentRemove(id: string) {
    this.statement('DELETE FROM "content" WHERE id = ?').run(id)
  }

  /** All or nothing. Inner transactions belong to the outer one. */
  transaction<Result>(work: () => Result): Result {
    if (this.transactionDepth > 0) return work()
    this.database.exec('BEGIN IMMEDIATE')
    this.transactionDepth++
    try {
      const result = work()
      this.database.exec('COMMIT')
      return result
    } catch (error) {
      // A full disk has ended the transaction already, and a second error would hide that one.
      if (this.database.inTransaction) this.database.exec('ROLLBACK')
      for (const kind of Object.keys(recordKinds)) this.changeNote(kind)
      throw error
    } finally {
      this.transactionDepth--
    }
  }

  empty() {
    this.transaction(() => {
      for (const kind of Object.keys(recordKinds)) {
        this.changeNote(kind)
        this.database.exec(`DELETE FROM ${quoted(kind)}`)
      }
      this.database.exec('DELETE FROM "content"')
    })
  }

  close() {
    this.statements.clear()
    this.database.close()
  }
}
