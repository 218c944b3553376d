import { isDeepStrictEqual } from 'node:util'
import { type Document, isScalar, parse, parseDocument, type Scalar } from 'yaml'
import type { RecordChange } from './recordChanges'

/**
 * Applies changes to a YAML or JSON text (JSON is YAML, too). If only single values changed, every other byte stays as
 * it is. Otherwise a YAML text keeps its comments, and null is returned for JSON.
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
      // An empty value directly after the colon of its key needs a blank.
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

/** Quotes a value only if YAML would read the plain text as something else. */
function shownAs(value: unknown): string {
  const plain = String(value)
  try {
    if (isDeepStrictEqual(parse(`[${plain}]`), [value])) return plain
  } catch {
    // The plain text is no valid YAML.
  }
  return JSON.stringify(value)
}
