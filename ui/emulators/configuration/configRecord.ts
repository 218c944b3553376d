// What a settings file says, as the page shows it: tabs with a field for each key.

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
  /** Where the keys stand in the record; empty for its top level. */
  section: string
  rows: ConfigRow[]
}

// The tabs are made anew with every letter that the player types, and RetroArch has 1500 keys.
const { compare } = new Intl.Collator()

/** A field holds one value. Lists and what lies deeper can only be edited as text. */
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

/** The record with one other value. The empty section is its top level. */
export function configValueSet(record: ConfigRecord, section: string, key: string, value: string): ConfigRecord {
  if (!section) return { ...record, [key]: value }
  return { ...record, [section]: { ...(record[section] as ConfigRecord), [key]: value } }
}

/** What the player has changed between two states of a record, done to another one: the file may be newer than both. */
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

/** Whether two records say the same. Fields turn numbers and switches into text, which is no change. */
export function isSameConfig(one: ConfigRecord | null, other: ConfigRecord | null): boolean {
  const textOf = (record: ConfigRecord | null) =>
    JSON.stringify(record, (_key, value) => (typeof value === 'object' && value ? value : configValueText(value)))
  return one === other || textOf(one) === textOf(other)
}

/** In the manner of RetroArch's settings files. */
export function contentJsonToText(record: object): string {
  const lineOf = ([key, value]: [string, unknown]) => `${key} = "${configValueText(value)}"`
  const lines = Object.entries(record).flatMap(([key, value]) =>
    typeof value === 'object' && value !== null
      ? [`[${key}]`, ...Object.entries(value).map(lineOf), '']
      : [lineOf([key, value])],
  )
  return lines.join('\n')
}
