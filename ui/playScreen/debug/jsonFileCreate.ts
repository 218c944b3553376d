const PIECE_LENGTH = 48 * 1024
const encoder = new TextEncoder()

/**
 * Makes an indented JSON text piece by piece. A memory dump has millions of lines, and one `JSON.stringify` would stop
 * the running game for too long. Iterables are written as lists, so that no caller has to build one.
 */
export async function jsonFileCreate(value: object): Promise<Blob> {
  const pieces: Uint8Array<ArrayBuffer>[] = []
  let text = ''
  for (const part of jsonParts(value, '\n')) {
    text += part
    if (text.length < PIECE_LENGTH) continue
    pieces.push(encoder.encode(text))
    text = ''
    await new Promise((resolve) => setTimeout(resolve))
  }
  return new Blob([...pieces, `${text}\n`], { type: 'application/json' })
}

/** The format of `JSON.stringify` with an indentation of two spaces. */
function* jsonParts(value: unknown, lineStart: string): Generator<string> {
  if (typeof value !== 'object' || value === null) {
    yield JSON.stringify(value)
    return
  }
  const inner = `${lineStart}  `
  let count = 0
  if (Symbol.iterator in value) {
    for (const entry of value as Iterable<unknown>) {
      yield (count++ ? ',' : '[') + inner
      yield* jsonParts(entry, inner)
    }
    yield count ? `${lineStart}]` : '[]'
    return
  }
  for (const [key, entry] of Object.entries(value)) {
    if (entry === undefined) continue
    yield `${count++ ? ',' : '{'}${inner}${JSON.stringify(key)}: `
    yield* jsonParts(entry, inner)
  }
  yield count ? `${lineStart}}` : '{}'
}
