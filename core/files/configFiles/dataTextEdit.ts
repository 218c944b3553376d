import { isDeepStrictEqual } from 'node:util'
import { type Document, isScalar, parse, parseDocument, type Scalar } from 'yaml'
import type { RecordChange } from './recordChanges'

/**
 * Puts changes into a YAML or JSON text (which is YAML, too). Where only single values changed, every other byte stays
 * as it is; otherwise a YAML text keeps its comments, and for JSON the answer is null.
 */
export function dataTextEdit(text: string, changes: RecordChange[], isJson: boolean): string | null {
  const document = parseDocument(text, { uniqueKeys: false })
  if (document.errors.length) return null
  const places = changes.map(({ path, value }) => ({ node: document.getIn(path, true), value }))
  if (!places.every(({ node, value }) => isPlace(node) && isSingle(value)))
    return isJson ? null : documentEdit(document, changes, text.includes('\r\n'))
  return places
    .map(({ node, value }) => ({
      range: (node as Scalar).range!,
      shown: isJson ? JSON.stringify(value) : shownAs(value),
    }))
    .sort((one, other) => other.range[0] - one.range[0])
    .reduce((edited, { range: [start, end], shown }) => {
      // A key without a value ends with its colon.
      const space = start === end && edited[start - 1] === ':' ? ' ' : ''
      return edited.slice(0, start) + space + shown + edited.slice(end)
    }, text)
}

function documentEdit(document: Document, changes: RecordChange[], hasReturns: boolean): string {
  for (const { path, value } of changes)
    if (value === undefined) document.deleteIn(path)
    else document.setIn(path, document.createNode(value))
  const text = document.toString({ lineWidth: 0 })
  return hasReturns ? text.replace(/\r?\n/g, '\r\n') : text
}

const isPlace = (node: unknown) => isScalar(node) && node.range && !node.type?.startsWith('BLOCK')

const isSingle = (value: unknown) => value !== undefined && (value === null || typeof value !== 'object')

/** Without quotes, unless it would be read as something else. */
function shownAs(value: unknown): string {
  const plain = String(value)
  try {
    if (isDeepStrictEqual(parse(`[${plain}]`), [value])) return plain
  } catch {
    // The text holds signs that have a meaning of their own.
  }
  return JSON.stringify(value)
}
