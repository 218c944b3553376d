// One JSON object in one file, held in memory and rewritten whole at every change.
import { readFileSync } from 'node:fs'
import { fileReplace } from '../files/fileReplace'
import { pathRenameSync } from '../files/heldPaths'
import { loggerGet } from '../system/LoggerApi'

// Stores hold the session and passwords.
const OWNER_ONLY = 0o600

export class StoreFile {
  /** Members as JSON text: a reader gets a copy of its own, and a write encodes only what changed. */
  private members: Map<string, string>

  constructor(readonly path: string) {
    this.members = membersLoad(path)
  }

  get keys(): string[] {
    return [...this.members.keys()]
  }

  has(key: string): boolean {
    return this.members.has(key)
  }

  get(key: string): unknown {
    const text = this.members.get(key)
    return text === undefined ? undefined : JSON.parse(text)
  }

  set(key: string, value: unknown) {
    const text = memberText(key, value)
    if (this.members.get(key) !== text) this.replace(new Map(this.members).set(key, text))
  }

  delete(key: string) {
    if (!this.members.has(key)) return
    const members = new Map(this.members)
    members.delete(key)
    this.replace(members)
  }

  setAll(values: Record<string, unknown>) {
    this.replace(new Map(Object.entries(values).map(([key, value]) => [key, memberText(key, value)])))
  }

  // Memory follows the disk: after a failed write, both still hold the old values.
  private replace(members: Map<string, string>) {
    const lines = [...members].map(([key, text]) => `  ${JSON.stringify(key)}: ${text}`)
    fileReplace(this.path, lines.length ? `{\n${lines.join(',\n')}\n}\n` : '{}\n', OWNER_ONLY)
    this.members = members
  }
}

function memberText(key: string, value: unknown): string {
  const text = JSON.stringify(value)
  if (text === undefined) throw new Error(`No value given for ${key}: store null, or remove the key`)
  return text
}

function membersLoad(path: string): Map<string, string> {
  let text: string
  try {
    text = readFileSync(path, 'utf8')
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code === 'ENOENT') return new Map()
    throw error
  }
  try {
    const values: unknown = JSON.parse(text)
    if (typeof values !== 'object' || values === null || Array.isArray(values)) throw new Error('It holds no object')
    return new Map(Object.entries(values).map(([key, value]) => [key, JSON.stringify(value)]))
  } catch (error) {
    const aside = `${path}.damaged-${Date.now()}`
    pathRenameSync(path, aside)
    loggerGet().error(`[STORES] ${path} is damaged and was set aside as ${aside}: ${(error as Error).message}`)
    return new Map()
  }
}
