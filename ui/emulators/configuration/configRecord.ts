// Turns a parsed settings file into the tabs and fields of the editor, and applies changed fields to it.

import type { ConfigRecord } from '../../../common/channel/fileSystem'
import { isRecord } from '../../../common/isRecord'
import { RETROARCH_CONFIG_SECTIONS, retroArchSectionOf } from './retroArchSections'

export interface ConfigRow {
  key: string
  value: unknown
}

export interface ConfigTab {
  key: string
  label: string
  /** The section that holds the tab's keys; empty for the keys above the first section. */
  section: string
  rows: ConfigRow[]
}

// The fields are sorted again with every typed letter, and RetroArch has 1500 keys: a shared collator is much faster
// than `localeCompare`.
const { compare } = new Intl.Collator()

/** Lists and nested records have no field. They can only be edited as text. */
const rowsOf = (record: ConfigRecord): ConfigRow[] =>
  Object.entries(record)
    .filter(([, value]) => typeof value !== 'object' || value === null)
    .map(([key, value]) => ({ key, value }))

export function configTabsOf(record: ConfigRecord, fileName: string): ConfigTab[] {
  const rows = rowsOf(record)
  const sections = Object.entries(record).filter((entry): entry is [string, ConfigRecord] => isRecord(entry[1]))
  if (sections.length > 0)
    return [
      { key: '', label: 'General', section: '', rows },
      ...sections.map(([section, values]) => ({
        key: `[${section}]`,
        label: section,
        section,
        rows: rowsOf(values),
      })),
    ].filter((tab) => tab.rows.length > 0)
  if (fileName.toLowerCase() !== 'retroarch.cfg') return [{ key: '', label: 'All', section: '', rows }]
  const sorted = rows
    .toSorted((one, other) => compare(one.key, other.key))
    .map((row) => ({ row, id: retroArchSectionOf(row.key) }))
  return RETROARCH_CONFIG_SECTIONS.map(({ id, label }) => ({
    key: id,
    label,
    section: '',
    rows: sorted.filter((entry) => entry.id === id).map(({ row }) => row),
  })).filter((tab) => tab.rows.length > 0)
}

/** Returns the record with one value changed. The empty section stands for its top level. */
export function configValueSet(record: ConfigRecord, section: string, key: string, value: string): ConfigRecord {
  if (!section) return { ...record, [key]: value }
  return { ...record, [section]: { ...(record[section] as ConfigRecord), [key]: value } }
}

/** Applies the differences between `before` and `after` to a newer version of the same file. */
export function configEditsApply(onto: ConfigRecord, before: ConfigRecord, after: ConfigRecord): ConfigRecord {
  const result = { ...onto }
  for (const [key, value] of Object.entries(after)) {
    const [held, earlier] = [onto[key], before[key]]
    if (isRecord(value))
      result[key] = configEditsApply(isRecord(held) ? held : {}, isRecord(earlier) ? earlier : {}, value)
    else if (configValueText(value) !== configValueText(earlier)) result[key] = value
  }
  return result
}

export const configValueText = (value: unknown): string => String(value ?? '')

/** Compares values as text, because fields turn numbers and booleans into text. */
export function isSameConfig(one: ConfigRecord | null, other: ConfigRecord | null): boolean {
  const textOf = (record: ConfigRecord | null) =>
    JSON.stringify(record, (_key, value) => (typeof value === 'object' && value ? value : configValueText(value)))
  return one === other || textOf(one) === textOf(other)
}

/** Writes a record in the format of RetroArch's settings files. */
export function contentJsonToText(record: object): string {
  const lineOf = ([key, value]: [string, unknown]) => `${key} = "${configValueText(value)}"`
  const lines = Object.entries(record).flatMap(([key, value]) =>
    typeof value === 'object' && value !== null
      ? [`[${key}]`, ...Object.entries(value).map(lineOf), '']
      : [lineOf([key, value])],
  )
  return lines.join('\n')
}
