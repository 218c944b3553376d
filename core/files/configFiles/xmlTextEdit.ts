// Edits XML files in place, so that comments and layout stay. The text is read into a tree that holds the position of
// each element and attribute.
import { XMLBuilder } from 'fast-xml-parser'
import { isRecord } from '../../../common/isRecord'
import { configValueText } from './configValue'
import type { RecordChange } from './recordChanges'

/** How attributes are named in the parsed records. The reader and the writer share it. */
export const XML_NAMES = { ignoreAttributes: false, attributeNamePrefix: '@_' }
const TEXT_NAME = '#text'

/** By default the library writes `enabled="true"` as `enabled`, which is no valid XML. */
export const xmlWriter = new XMLBuilder({
  ...XML_NAMES,
  format: true,
  indentBy: '    ',
  suppressBooleanAttributes: false,
})

interface Range {
  start: number
  end: number
}

interface XmlAttribute extends Range {
  name: string
  /** The range between the quotation marks. Null for an attribute without a value. */
  value: Range | null
}

interface XmlElement extends Range {
  name: string
  /** The end of the name and the attributes in the start tag. */
  tagEnd: number
  isSelfClosed: boolean
  attributes: XmlAttribute[]
  children: XmlElement[]
  /** The ranges of its text, without the blanks around them. */
  texts: Range[]
  /** The start of the end tag. */
  contentEnd: number
}

interface Edit extends Range {
  text: string
}

const TOKEN =
  /<!--.*?-->|<!\[CDATA\[.*?\]\]>|<\?.*?\?>|<!(?:[^>[]|\[.*?\])*>|<\/[^>]*>|<(?<name>[^\s/>]+)(?<attributes>(?:"[^"]*"|'[^']*'|[^>"'])*?)\s*(?<slash>\/?)>|[^<]+/gs
const ATTRIBUTE = /(?<name>[^\s=]+)(?:\s*=\s*(?<value>"[^"]*"|'[^']*'))?/g

/** Returns the changed text, or null when the tree has no place for one of the changes. */
export function xmlTextEdit(text: string, changes: RecordChange[]): string | null {
  const mended = editsApply(text, bareNamesMend(xmlTreeRead(text)))
  const root = xmlTreeRead(mended)
  const edits = changes.map(({ path, value }) => changeEdits(mended, root, path, value))
  return edits.every((edit) => edit !== null) ? editsApply(mended, edits.flat()) : null
}

/** Applies the edits from the end of the text to its start, so that the positions of the others stay valid. */
const editsApply = (text: string, edits: Edit[]) =>
  edits
    .toReversed()
    .sort((one, other) => other.start - one.start)
    .reduce((edited, { start, end, text }) => edited.slice(0, start) + text + edited.slice(end), text)

/** Adds the values of attributes that versions before the first release wrote as bare names, which no emulator can read. */
const bareNamesMend = ({ attributes, children }: XmlElement): Edit[] => [
  ...attributes.filter(({ value }) => !value).map(({ end }) => ({ start: end, end, text: '="true"' })),
  ...children.flatMap(bareNamesMend),
]

function xmlTreeRead(text: string): XmlElement {
  const elementCreate = (name: string, start: number, end: number): XmlElement => ({
    name,
    start,
    end,
    tagEnd: end,
    contentEnd: end,
    isSelfClosed: false,
    attributes: [],
    children: [],
    texts: [],
  })
  const root = elementCreate('', 0, 0)
  const open = [root]
  for (const { 0: token, index: start, groups = {} } of text.matchAll(TOKEN)) {
    const end = start + token.length
    const parent = open.at(-1)!
    if (groups.name) {
      const element = elementCreate(groups.name, start, end)
      const attributesStart = start + 1 + groups.name.length
      element.tagEnd = attributesStart + groups.attributes!.length
      element.attributes = attributesRead(groups.attributes!, attributesStart)
      element.isSelfClosed = groups.slash === '/'
      parent.children.push(element)
      if (!element.isSelfClosed) open.push(element)
    } else if (token.startsWith('</') && open.length > 1) {
      open.pop()
      Object.assign(parent, { contentEnd: start, end })
    } else if (token.startsWith('<![CDATA[')) parent.texts.push({ start, end })
    else if (!token.startsWith('<') && token.trim()) {
      const textStart = start + token.length - token.trimStart().length
      parent.texts.push({ start: textStart, end: textStart + token.trim().length })
    }
  }
  return root
}

const attributesRead = (text: string, offset: number): XmlAttribute[] =>
  [...text.matchAll(ATTRIBUTE)].map(({ 0: whole, index, groups }) => {
    const [start, end] = [offset + index, offset + index + whole.length]
    const value = groups!.value === undefined ? null : { start: end - groups!.value.length + 1, end: end - 1 }
    return { name: groups!.name!, start, end, value }
  })

/** In a path, the name of a repeated element is followed by its index. */
function changeEdits(text: string, element: XmlElement, [name, ...rest]: string[], value: unknown): Edit[] | null {
  if (name!.startsWith(XML_NAMES.attributeNamePrefix)) return attributeEdits(element, name!, value)
  if (name === TEXT_NAME) return textEdits(element, value)
  const named = element.children.filter((child) => child.name === name)
  if (named.length > 1 && rest.length > 0) {
    const child = named[Number(rest.shift())]
    if (!child) return null
    return rest.length > 0 ? changeEdits(text, child, rest, value) : elementsEdits(text, element, [child], name!, value)
  }
  if (rest.length > 0) return named[0] ? changeEdits(text, named[0], rest, value) : null
  return elementsEdits(text, element, named, name!, value)
}

function attributeEdits({ attributes, tagEnd }: XmlElement, name: string, value: unknown): Edit[] {
  const shortName = name.slice(XML_NAMES.attributeNamePrefix.length)
  const attribute = attributes.find((known) => known.name === shortName)
  if (value === undefined) return attribute ? [{ start: attribute.start - 1, end: attribute.end, text: '' }] : []
  const shown = valueEscape(value).replaceAll('"', '&quot;').replaceAll("'", '&apos;')
  if (attribute?.value) return [{ ...attribute.value, text: shown }]
  return [{ start: tagEnd, end: tagEnd, text: ` ${shortName}="${shown}"` }]
}

function textEdits({ name, isSelfClosed, tagEnd, end, contentEnd, texts }: XmlElement, value: unknown): Edit[] {
  const text = valueEscape(value)
  if (isSelfClosed) return text ? [{ start: tagEnd, end, text: `>${text}</${name}>` }] : []
  const [first = { start: contentEnd, end: contentEnd }, ...others] = texts
  return [{ ...first, text }, ...others.map((range) => ({ ...range, text: '' }))]
}

/** Replaces or removes the elements of one name below `parent`, or adds the first one. */
function elementsEdits(text: string, parent: XmlElement, named: XmlElement[], name: string, value: unknown): Edit[] {
  const [first, ...others] = named
  const isLeaf = first?.children.length === 0 && first.attributes.length === 0
  if (isLeaf && others.length === 0 && value !== undefined && !isRecord(value) && !Array.isArray(value))
    return textEdits(first, value)
  const removals = (value === undefined ? named : others).map((element) => withLine(text, element))
  if (value === undefined) return removals
  const beside = first ?? parent.children.at(-1)
  const indent = beside ? /\s*$/.exec(text.slice(0, beside.start))![0] : ''
  const shown = (xmlWriter.build({ [name]: value }) as string).trim().replace(/\n/g, indent || '\n')
  if (first) return [...removals, { start: first.start, end: first.end, text: shown }]
  if (parent.isSelfClosed) return [{ start: parent.tagEnd, end: parent.end, text: `>${shown}</${parent.name}>` }]
  const at = beside?.end ?? parent.contentEnd
  return [{ start: at, end: at, text: indent + shown }]
}

/** Includes the blanks before the element, so that its removal leaves no empty line. */
const withLine = (text: string, { start, end }: Range): Edit => ({
  start: text.slice(0, start).trimEnd().length,
  end,
  text: '',
})

const valueEscape = (value: unknown) =>
  configValueText(value).replaceAll('&', '&amp;').replaceAll('<', '&lt;').replaceAll('>', '&gt;')
