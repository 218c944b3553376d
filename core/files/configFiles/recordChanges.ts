import { isDeepStrictEqual } from 'node:util'
import type { ConfigRecord } from '../../../common/channel/fileSystem'
import { isRecord } from '../../../common/isRecord'

export interface RecordChange {
  path: string[]
  /** Undefined when the key was removed. */
  value: unknown
}

/** Lists the changes that turn the first record into the second. */
export function recordChanges(from: ConfigRecord, to: ConfigRecord, above: string[] = []): RecordChange[] {
  const keys = new Set([...Object.keys(from), ...Object.keys(to)])
  return [...keys].flatMap((key) => {
    const path = [...above, key]
    const [before, value] = [from[key], to[key]]
    if (isRecord(before) && isRecord(value)) return recordChanges(before, value, path)
    if (isList(before) && isList(value) && before.length === value.length)
      return recordChanges({ ...before }, { ...value }, path)
    const kept = typeKeep(before, value)
    return isDeepStrictEqual(before, kept) ? [] : [{ path, value: kept }]
  })
}

const isList = (value: unknown): value is unknown[] => Array.isArray(value)

/** The fields of the UI return numbers and booleans as text. They are converted back to the type of the old value. */
function typeKeep(before: unknown, value: unknown): unknown {
  if (typeof value !== 'string') return value
  if (typeof before === 'boolean' && /^(true|false)$/.test(value)) return value === 'true'
  if (typeof before === 'number' && value.trim() && Number.isFinite(Number(value))) return Number(value)
  return value
}
