import { existsSync, readFileSync } from 'node:fs'
import { loggerGet } from '../system/LoggerApi'
import { fileReplace } from './fileReplace'
import { pathRenameSync } from './heldPaths'

/** A JSON list or record in a file, read at the first access. A damaged file is renamed. */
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

  /** Throws when the file cannot be written. `value` is the new one all the same, until the program ends. */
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
      pathRenameSync(this.path, `${this.path}.damaged`)
      return null
    }
  }
}
