// Detects, parses and writes the formats of configuration files.
import { basename, extname } from 'node:path'
import { XMLParser } from 'fast-xml-parser'
import { parse, stringify } from 'yaml'
import type { ConfigFileType, ConfigRecord } from '../../../common/channel/fileSystem'
import { isRecord } from '../../../common/isRecord'
import { loggerGet } from '../../system/LoggerApi'
import { configValueEscape } from './configValue'
import { dataTextEdit } from './dataTextEdit'
import { IniText } from './IniText'
import { recordChanges } from './recordChanges'
import { XML_NAMES, xmlTextEdit, xmlWriter } from './xmlTextEdit'

const TYPES: readonly string[] = ['ini', 'cfg', 'yaml', 'yml', 'xml', 'json', 'txt'] satisfies ConfigFileType[]
const RETROARCH_FILES = ['retroarch.cfg', 'retroarch-core-options.cfg']
const XML_DECLARATION = '<?xml version="1.0" encoding="UTF-8"?>\n'

export function configFileTypeDetect(path: string): ConfigFileType {
  // The dot is cut off and case is ignored, so `A.JSON` gives `json`. A name without an extension
  // gives an empty text, which ends as `txt`.
  const extension = extname(path).slice(1).toLowerCase()
  return TYPES.includes(extension) ? (extension as ConfigFileType) : 'txt'
}

export function configFileParse(text: string, type: ConfigFileType): ConfigRecord | null {
  // A blank text counts as nothing parsed, which makes `configFileEdit` write the whole record.
  if (!text.trim()) return null
  try {
    // `JSON.parse` would throw on a leading byte order mark.
    const parsed = textParse(text.replace(/^\ufeff/, ''), type)
    // A valid text need not hold a record: the JSON text `3` gives null, just as a failed parse
    // does.
    return isRecord(parsed) ? parsed : null
  } catch (error) {
    loggerGet().error(`Error parsing config file: ${(error as Error).message}`)
    return null
  }
}

function textParse(text: string, type: ConfigFileType): unknown {
  if (type === 'ini' || type === 'cfg') return new IniText(text).recordGet()
  if (type === 'yaml' || type === 'yml') return parse(text)
  if (type === 'json') return JSON.parse(text)
  // The second argument turns on validation, so mismatched tags throw here instead of giving a
  // partial record.
  if (type === 'xml') return xmlReader.parse(text, BARE_NAMES)
  return null
}

// Converts a text to a number only if the number is written the same way: "007" stays a text.
function xmlValueRead(_name: string, text: string): unknown {
  if (text === 'true' || text === 'false') return text === 'true'
  const number = Number(text)
  // "1.0" becomes 1, which is written "1", so it stays a text. So does an empty text, which
  // `Number` turns into 0.
  return Number.isFinite(number) && String(number) === text ? number : text
}

// Versions before the first release wrote `enabled="true"` as `enabled`, which is no valid XML.
const BARE_NAMES = { allowBooleanAttributes: true }

/**
 * The parser's own conversions are off, so `xmlValueRead` alone decides what becomes a number.
 * Otherwise "0x10" could turn into 16 and lose its form on saving.
 */
const xmlReader = new XMLParser({
  ...XML_NAMES,
  ...BARE_NAMES,
  ignoreDeclaration: true,
  parseTagValue: false,
  parseAttributeValue: false,
  tagValueProcessor: xmlValueRead,
  attributeValueProcessor: xmlValueRead,
})

export function configFileStringify(record: ConfigRecord, type: ConfigFileType, path = ''): string {
  // The name is checked before the type, since these files are of type `cfg` as well but need
  // quoted values.
  if (isRetroarchFile(path)) return retroarchConfigStringify(record)
  // Compared with an empty record, every key is a change. `IniText` puts single values above the
  // first section, even if the record lists them after one.
  if (type === 'ini' || type === 'cfg') return iniEdit('', {}, record)
  // A `lineWidth` of 0 keeps long texts from being folded over several lines.
  if (type === 'yaml' || type === 'yml') return stringify(record, { indent: 2, lineWidth: 0 })
  if (type === 'json') return JSON.stringify(record, null, 2)
  if (type === 'xml') return XML_DECLARATION + xmlWriter.build(record)
  return ''
}

export function retroarchConfigStringify(record: ConfigRecord): string {
  const lineOf = ([key, value]: [string, unknown]) => `${key} = "${configValueEscape(value)}"`
  // The empty item after a section adds a line break, so a record that ends with a section gives a
  // text that ends with one.
  const lines = Object.entries(record).flatMap(([key, value]) =>
    isRecord(value) ? [`[${key}]`, ...Object.entries(value).map(lineOf), ''] : [lineOf([key, value])],
  )
  return lines.join('\n')
}

/**
 * Changes the text so that it parses to the record. Unchanged values, comments and layout stay, where the format allows
 * it.
 */
export function configFileEdit(text: string, record: ConfigRecord, type: ConfigFileType, path: string): string {
  // The byte order mark is split off and put back in front of the edited text. The pattern matches
  // any text, so the result is not null.
  const [, mark, body] = /^(\ufeff?)(.*)$/s.exec(text)!
  const before = configFileParse(body, type)
  if (!before) return configFileStringify(record, type, path)
  if (type === 'ini' || type === 'cfg') return mark + iniEdit(body, before, record, isRetroarchFile(path))
  const changes = recordChanges(before, record)
  const edited = type === 'xml' ? xmlTextEdit(body, changes) : dataTextEdit(body, changes, type === 'json')
  // For JSON, null comes back when a key was added or removed, for example. The text is then
  // written anew with an indentation of two.
  return edited === null ? configFileStringify(record, type, path) : mark + edited
}

function iniEdit(text: string, before: ConfigRecord, record: ConfigRecord, isQuoted = false): string {
  const ini = new IniText(text, isQuoted)
  for (const change of recordChanges(before, record)) ini.change(change)
  return ini.toString()
}

/**
 * Only the last part of the path counts, in any case, so `RetroArch.cfg` matches in whatever
 * folder it lies.
 */
const isRetroarchFile = (path: string) => RETROARCH_FILES.includes(basename(path).toLowerCase())
