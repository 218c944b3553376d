import { createHash, randomUUID } from 'node:crypto'

/** The same id at every start for a record of the starting data. Two kinds never share one. */
export function idOf(kind: string, key: string): string {
  const hex = createHash('sha256').update(`${kind}\n${key}`).digest('hex')
  return `${hex.slice(0, 8)}-${hex.slice(8, 12)}-4${hex.slice(13, 16)}-a${hex.slice(17, 20)}-${hex.slice(20, 32)}`
}

export const idNew = (): string => randomUUID()
