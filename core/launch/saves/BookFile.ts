// The file of the book of saves: one table of keys and values, read as a whole and changed in transactions. However many
// games there are, a change costs the same, and a killed program leaves the file whole.
import { existsSync, mkdirSync } from 'node:fs'
import { dirname } from 'node:path'
import Database from 'libsql'
import { pathRemoveSync, pathRenameSync } from '../../files/heldPaths'
import { saveWarn } from './saveLog'

const VERSION = 1
/**
 * Fails when the book has another version or cannot be read to its end. This needs no prepared statement: such a one keeps
 * the file open until it is collected as garbage, even after `close`, and Windows renames no open file.
 */
const CHECK = `
  PRAGMA temp_store = MEMORY;
  CREATE TEMP TABLE checked (version CHECK (version = ${VERSION}), unreadable CHECK (unreadable = 0));
  INSERT INTO checked SELECT user_version, 0 FROM pragma_user_version;
  INSERT INTO checked SELECT ${VERSION}, count(*) FROM book WHERE NOT json_valid(value);
  DROP TABLE checked`

export class BookFile {
  private database: Database.Database | null = null

  constructor(private readonly path: string) {}

  /** Null when there is no file yet, or none that can be read. Such a one is put aside. */
  read(): [key: string, value: unknown][] | null {
    if (!existsSync(this.path)) return null
    try {
      const database = this.open()
      database.exec(CHECK)
      const rows = database.prepare('SELECT key, value FROM book ORDER BY key').all() as {
        key: string
        value: string
      }[]
      return rows.map(({ key, value }) => [key, JSON.parse(value)])
    } catch (error) {
      saveWarn(`the book of saves cannot be read: ${(error as Error).message}`)
      this.putAside()
      return null
    }
  }

  /** Writes all of the changes or, if it throws, none. An undefined value deletes its key. */
  write(changes: Iterable<[key: string, value: unknown]>) {
    const database = this.open()
    try {
      // The whole program waits here for another one that reads the book, and the next change writes this one, too.
      database.exec('PRAGMA busy_timeout = 250; BEGIN IMMEDIATE')
      database.exec(`CREATE TABLE IF NOT EXISTS book (key TEXT PRIMARY KEY, value TEXT NOT NULL) WITHOUT ROWID`)
      const set = database.prepare('INSERT OR REPLACE INTO book (key, value) VALUES (?, ?)')
      const remove = database.prepare('DELETE FROM book WHERE key = ?')
      for (const [key, value] of changes)
        if (value === undefined) remove.run(key)
        else set.run(key, JSON.stringify(value))
      database.exec(`PRAGMA user_version = ${VERSION}; COMMIT`)
    } catch (error) {
      // A full disk may have ended the transaction already.
      if (database.inTransaction) database.exec('ROLLBACK')
      throw error
    }
  }

  private open(): Database.Database {
    if (this.database) return this.database
    mkdirSync(dirname(this.path), { recursive: true })
    const database = new Database(this.path)
    // A write-ahead log would need room on the disk even to read.
    try {
      database.exec('PRAGMA busy_timeout = 5000; PRAGMA journal_mode = TRUNCATE; PRAGMA synchronous = FULL')
    } catch (error) {
      // Windows would not let an open file be put aside.
      database.close()
      throw error
    }
    this.database = database
    return database
  }

  private putAside() {
    this.database?.close()
    this.database = null
    try {
      pathRenameSync(this.path, `${this.path}.damaged`)
      // The journal of another database would damage the new one.
      pathRemoveSync(`${this.path}-journal`, { force: true })
    } catch (error) {
      saveWarn(`it stays in its place: ${(error as Error).message}`)
    }
  }
}
