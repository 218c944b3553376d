import { XMLParser } from 'fast-xml-parser'
import { BinaryFile } from '../BinaryFile'

/** The metadata of a Wii U title, with empty texts for missing values. */
export interface WiiUMeta {
  titleId: string
  longName: string
}

const LONG_NAMES = ['longname_en', 'longname_fr', 'longname_de', 'longname_es', 'longname_ja']
const META_XML_LIMIT = 1024 * 1024

// Values stay text: as a number, a title id would lose its leading zeros.
const parser = new XMLParser({ parseTagValue: false, htmlEntities: true })

export function metaXmlParse(text: string): WiiUMeta {
  if (/<!ENTITY/i.test(text)) throw new Error('meta.xml declares entities of its own')
  const menu = parser.parse(text).menu
  const textOf = (name: string) => (typeof menu?.[name] === 'string' ? menu[name].trim() : '')
  const longName = LONG_NAMES.map(textOf).find(Boolean) ?? ''
  return { titleId: textOf('title_id'), longName: longName.replaceAll('\n', ' ') }
}

export async function metaXmlRead(path: string): Promise<WiiUMeta> {
  const bytes = await BinaryFile.use(path, (file) => file.bytesRead(0, file.size, META_XML_LIMIT))
  return metaXmlParse(bytes.toString('utf8'))
}
