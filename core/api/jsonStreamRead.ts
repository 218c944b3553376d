import { eventLoopYield } from '../system/eventLoopYield'

/** Parsed in about a millisecond. */
const PIECE_LENGTH = 100_000
/** How long the part before a list can be. */
const HEAD_LENGTH = 1000
/** The text up to the first record of a list, which is the whole answer or a member of it after plain ones. */
const HEAD = /^\s*(?:\[|\{(?:[^"[{]|"(?:[^"\\]|\\.)*")*?"(\w+)"\s*:\s*\[)(?=\s*\{)/

/**
 * The JSON value of a stream, or its text when it is none. A list of many thousand records, such as the files of a large
 * library, is parsed while it arrives: as a whole it would hold the event loop for long.
 */
export async function jsonStreamRead(stream: AsyncIterable<Uint8Array>): Promise<unknown> {
  const decoder = new TextDecoder()
  const records: unknown[] = []
  let text = ''
  let head: RegExpExecArray | null | undefined
  let pieceLength = PIECE_LENGTH
  for await (const chunk of stream) {
    text += decoder.decode(chunk, { stream: true })
    if (text.length < pieceLength || head === null) continue
    if (!head) {
      head = HEAD.exec(text.slice(0, HEAD_LENGTH))
      text = text.slice(head?.[0].length ?? 0)
    }
    const piece = head && recordsParse(text)
    // Records that are longer than a piece need more text.
    pieceLength = piece ? PIECE_LENGTH : 2 * text.length
    if (!piece) continue
    for (const record of piece.records) records.push(record)
    text = text.slice(piece.end)
    await eventLoopYield()
  }
  text = (head?.[0] ?? '') + text + decoder.decode()
  try {
    return withRecords(JSON.parse(text), records, head?.[1])
  } catch {
    return text
  }
}

/** The first records of the text, or null when none of them is followed by another. */
function recordsParse(text: string): { records: unknown[]; end: number } | null {
  const comma = lastCommaGet(text)
  if (comma < 0) return null
  try {
    return { records: JSON.parse(`[${text.slice(0, comma)}]`), end: comma + 1 }
  } catch {
    return null
  }
}

/** Where the last comma between two records stands: not inside a text, nor inside a list or record of their own. */
function lastCommaGet(text: string): number {
  let comma = -1
  let depth = 0
  // Below 0 the list has ended.
  for (let at = 0; at < text.length && depth >= 0; at++) {
    const character = text[at]
    if (character === '"') at = quoteFind(text, at + 1)
    else if (character === '{' || character === '[') depth++
    else if (character === '}' || character === ']') depth--
    else if (character === ',' && depth === 0) comma = at
  }
  return comma
}

function quoteFind(text: string, from: number): number {
  let at = from
  while (at < text.length && text[at] !== '"') at += text[at] === '\\' ? 2 : 1
  return at
}

/** Puts the records before the last ones of their list. */
function withRecords(answer: unknown, records: unknown[], name?: string): unknown {
  if (!records.length) return answer
  const rest = name ? (answer as Record<string, unknown[]>)[name]! : (answer as unknown[])
  for (const record of rest) records.push(record)
  return name ? { ...(answer as object), [name]: records } : records
}
