const PIECE_LENGTH = 48 * 1024
const encoder = new TextEncoder()

/**
 * The value as an indented JSON text. A dump of a console's memory has millions of lines; written in one go, it would
 * cost the running game its pictures. What can be iterated over becomes a list, so that nobody has to build one.
 */
export async function jsonFileMake(value: object): Promise<Blob> {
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

/** What `JSON.stringify` writes with two spaces. */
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
