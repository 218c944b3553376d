export interface Random {
  /** From 0 to 1. */
  next(): number
  between(low: number, high: number): number
  pick<Value>(values: readonly Value[]): Value
}

/** The same numbers for the same text, so that a picture never changes. */
export function randomCreate(seed: string): Random {
  let state = 2166136261
  for (const letter of seed) state = Math.imul(state ^ letter.charCodeAt(0), 16777619)
  const next = () => {
    state = (state + 0x6d2b79f5) | 0
    let value = Math.imul(state ^ (state >>> 15), 1 | state)
    value = (value + Math.imul(value ^ (value >>> 7), 61 | value)) ^ value
    return ((value ^ (value >>> 14)) >>> 0) / 4294967296
  }
  const between = (low: number, high: number) => low + next() * (high - low)
  return { next, between, pick: (values) => values[Math.floor(next() * values.length)]! }
}
