import { eventLoopYield } from '../system/eventLoopYield'

/** Parsed in about a millisecond. */
const PIECE_LENGTH = 100_000
/** How long the part before a list can be. */
const HEAD_LENGTH = 1000
/** The text up to the first record of a list, which is the whole answer or a member of it after plain ones. */
const HEAD = /^\s*(?:\[|\{(?:[^"[{]|"(?:[^"\\]|\\.)*")*?"(\w+)"\s*:\s*\[)(?=\s*\{)/
const CUTS_TRIED = 3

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

/**
 * The first records of the text, or null when no end of one is found. Where a record ends is guessed: a wrong guess, inside
 * a text or a list of the record's own, gives no JSON.
 */
function recordsParse(text: string): { records: unknown[]; end: number } | null {
  const between = /\}\s*,(?=\s*\{)/g
  between.lastIndex = text.length / 2
  for (let tried = 0; tried < CUTS_TRIED; tried++) {
    const cut = between.exec(text)
    if (!cut) return null
    try {
      return { records: JSON.parse(`[${text.slice(0, cut.index + 1)}]`), end: between.lastIndex }
    } catch {} // The next one may be right.
  }
  return null
}

/** Puts the records before the last ones of their list. */
function withRecords(answer: unknown, records: unknown[], name?: string): unknown {
  if (!records.length) return answer
  const rest = name ? (answer as Record<string, unknown[]>)[name]! : (answer as unknown[])
  for (const record of rest) records.push(record)
  return name ? { ...(answer as object), [name]: records } : records
}
