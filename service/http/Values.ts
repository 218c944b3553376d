import { gunzipSync } from 'node:zlib'
import { Refusal } from './Refusal'

/** The largest page or limit. The product of two such numbers is still an integer for the database. */
const NUMBER_MAX = 1_000_000_000

/** Reads fields of a query or a JSON body. What has the wrong type is refused; an empty text counts as missing. */
export class Values {
  constructor(readonly all: Record<string, unknown>) {}

  has(name: string): boolean {
    return this.all[name] !== undefined
  }

  text(name: string): string | undefined {
    const value = this.all[name]
    if (value === undefined || value === null || value === '') return undefined
    if (typeof value === 'number') return String(value)
    if (typeof value !== 'string') throw new Refusal(400, `${name} must be a text`)
    return value
  }

  textRequired(name: string): string {
    const value = this.text(name)
    if (!value?.trim()) throw new Refusal(400, `${name} should not be empty`)
    return value
  }

  number(name: string): number | undefined {
    const value = this.all[name]
    if (value === undefined || value === null || value === '') return undefined
    const number = Number(value)
    if (!Number.isFinite(number)) throw new Refusal(400, `${name} must be a number`)
    return number
  }

  flag(name: string): boolean | undefined {
    const value = this.all[name]
    if (value === undefined || value === null || value === '') return undefined
    return value === true || value === 1 || value === 'true' || value === '1'
  }

  record(name: string): Record<string, unknown> | undefined {
    const value = this.nested(name)
    if (value === undefined || value === null) return undefined
    if (typeof value !== 'object' || Array.isArray(value)) throw new Refusal(400, `${name} must be a record`)
    return value as Record<string, unknown>
  }

  list<Element = Record<string, unknown>>(name: string): Element[] | undefined {
    const value = this.nested(name)
    if (value === undefined || value === null) return undefined
    if (!Array.isArray(value) || value.includes(null)) throw new Refusal(400, `${name} must be a list of values`)
    return value
  }

  /** Lists and records of a query travel as JSON text under their own key. */
  private nested(name: string): unknown {
    const value = this.all[name]
    if (typeof value !== 'string') return value
    if (value === '') return undefined
    try {
      return JSON.parse(value)
    } catch {
      throw new Refusal(400, `${name} is no JSON`)
    }
  }

  /** A long list that travels as JSON, compressed, as base64 text. */
  packed<Element>(name: string): Element[] {
    const value = this.textRequired(name)
    const list = listUnpack(value)
    if (!list) throw new Refusal(400, `${name} is no packed list`)
    return list as Element[]
  }

  /** Pages count from 1. */
  page(defaultLimit = 50): { limit: number; offset: number } {
    const whole = (name: string, fallback: number, least: number) =>
      Math.min(NUMBER_MAX, Math.max(least, Math.floor(this.number(name) ?? fallback)))
    const limit = whole('limit', defaultLimit, 0)
    return { limit, offset: (whole('page', 1, 1) - 1) * limit }
  }
}

const WHO_ASKS = ['id', 'accountId', 'computerName', 'os']

/**
 * The changes that a call makes to a record: everything it sends except the caller's identity and the `fixed` fields.
 * Fields that this service does not know, sent by a newer program, are stored and returned like the others.
 */
export function changesSent(sent: Record<string, unknown>, ...fixed: string[]): Record<string, unknown> {
  const kept = [...WHO_ASKS, ...fixed]
  return Object.fromEntries(Object.entries(sent).filter(([name]) => !kept.includes(name)))
}

export function listUnpack(text: string): unknown[] | undefined {
  try {
    const value = JSON.parse(gunzipSync(Buffer.from(text, 'base64')).toString('utf8'))
    return Array.isArray(value) ? value : undefined
  } catch {
    return undefined
  }
}
