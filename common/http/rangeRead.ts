export interface ByteRange {
  start: number
  /** The last byte, not the one after it. */
  end: number
}

/** Reads a request's `Range` header. Null stands for the whole file: none was given, or one of a form that we ignore. */
export function rangeRead(range: string | undefined, size: number): ByteRange | 'unsatisfiable' | null {
  const match = /^bytes=(\d*)-(\d*)$/.exec(range ?? '')
  if (!match || (!match[1] && !match[2])) return null
  const isTail = !match[1]
  const start = isTail ? Math.max(0, size - Number(match[2])) : Number(match[1])
  const end = isTail || !match[2] ? size - 1 : Math.min(Number(match[2]), size - 1)
  return start > end ? 'unsatisfiable' : { start, end }
}
