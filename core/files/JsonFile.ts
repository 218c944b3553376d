import { existsSync, readFileSync, renameSync } from 'node:fs'
import { loggerGet } from '../system/LoggerApi'
import { fileReplace } from './fileReplace'

/** A list or record that is kept in a file. It is read when it is first asked for; a damaged file is set aside. */
export class JsonFile<Value extends object> {
  private held: Value | null = null

  constructor(
    private readonly path: string,
    private readonly empty: () => Value,
    /** Who may read the file. */
    private readonly mode?: number,
  ) {}

  get value(): Value {
    this.held ??= this.read() ?? this.empty()
    return this.held
  }

  /** Raises when the disk does not take it. The value counts all the same, as long as the program runs. */
  set(value: Value) {
    this.held = value
    fileReplace(this.path, JSON.stringify(value), this.mode)
  }

  private read(): Value | null {
    if (!existsSync(this.path)) return null
    try {
      const value: unknown = JSON.parse(readFileSync(this.path, 'utf8'))
      const isSameKind = typeof value === 'object' && value && Array.isArray(value) === Array.isArray(this.empty())
      if (!isSameKind) throw new Error('It holds something else')
      return value as Value
    } catch (error) {
      loggerGet().warn(`${this.path} cannot be read: ${(error as Error).message}`)
      renameSync(this.path, `${this.path}.damaged`)
      return null
    }
  }
}
