// The files of a RAM trace. The first file of a group holds the whole region, each later one only the changes.
import { hexLines } from '../../webEmulator/memory/hexDump'

export interface Region {
  address: number
  length: number
}

interface TraceEntryFacts {
  /**
   * The time alone could repeat within a millisecond; the counter keeps the ids of one session
   * apart.
   */
  id: string
  /** Milliseconds since 1970. */
  ts: number
  note: string
}
export type TraceMarker = TraceEntryFacts & { kind: 'marker' }
export type TraceSnapshot = TraceEntryFacts & { kind: 'snapshot' } & Region
export type TraceEntry = TraceMarker | TraceSnapshot

/** The state of a trace, from which its next file is made. */
export interface TraceRun {
  /** The number of the trace's last file. */
  sequence: number
  /**
   * Null before the first file, which therefore holds the full memory.
   */
  last: { region: Region; bytes: Uint8Array } | null
}

const SLUG_LENGTH_MAX = 80

let entryCount = 0
const traceEntryId = () => `rt-${Date.now()}-${++entryCount}`

export const traceEntryFacts = (note: string): TraceEntryFacts => ({ id: traceEntryId(), ts: Date.now(), note })

/**
 * Spaces and other signs are removed, not replaced: "Boss Fight #2" becomes "bossfight2". A group
 * with no usable character becomes "trace".
 */
export const traceGroupSlug = (group: string): string =>
  group
    .toLowerCase()
    .replace(/[^a-z0-9_-]/g, '')
    .replace(/-+/g, '-')
    .replace(/^-|-$/g, '')
    .slice(0, SLUG_LENGTH_MAX) || 'trace'

/**
 * Unlike the group's slug, this turns each run of other characters into one hyphen: "Turn left!"
 * becomes "turn-left". The result can be empty, for which `traceExportStem` has a fallback.
 */
const traceNoteSlug = (note: string): string =>
  note
    .toLowerCase()
    .replace(/[^a-z0-9]+/g, '-')
    .replace(/^-|-$/g, '')
    .slice(0, SLUG_LENGTH_MAX)

/**
 * The padding makes files sort by name in the order of the trace, up to number 9999.
 */
export const traceStem = (groupSlug: string, sequence: number, step: string): string =>
  `${groupSlug}-${String(sequence).padStart(4, '0')}-${step}`

/**
 * The first file is named "base" whatever its note says. Group "run", number 2 and note "turn
 * left" give "run-0002-turn-left".
 */
export const traceExportStem = (groupSlug: string, sequence: number, stepNote: string): string =>
  traceStem(groupSlug, sequence, sequence <= 1 ? 'base' : traceNoteSlug(stepNote) || 'snap')

/**
 * Holds the new values, so a reader restores a state by applying the patches of each file in order
 * on top of the full one. Only the length that both captures share is compared.
 */
export function byteDiff(before: Uint8Array, now: Uint8Array): { offset: number; value: number }[] {
  const changes = []
  for (let offset = 0; offset < Math.min(before.length, now.length); offset++)
    if (before[offset] !== now[offset]) changes.push({ offset, value: now[offset]! })
  return changes
}

interface TraceFacts {
  run: TraceRun
  group: string
  exportStem: string
  stepNote: string
  markers: TraceMarker[]
  snapshot: TraceSnapshot
  bytes: Uint8Array
}

/**
 * Reads `run` without advancing it; the caller does that once the file is saved, so a failed
 * export doesn't use up a number.
 */
export function ramTraceDocument({ run, group, exportStem, stepNote, markers, snapshot, bytes }: TraceFacts) {
  const { address, length } = snapshot
  const { last } = run
  const isSameRegion =
    last?.region.address === address && last.region.length === length && last.bytes.length === bytes.length
  // Null, not an empty list, selects the full dump. If nothing has changed, the list is empty and
  // the file is still a delta, with a `patchCount` of 0.
  const patches = isSameRegion ? byteDiff(last.bytes, bytes) : null
  return {
    format: 'vantor-ram-trace',
    version: 2,
    exportedAt: new Date().toISOString(),
    group: group.trim(),
    groupSlug: traceGroupSlug(group),
    exportSequence: run.sequence + 1,
    exportStem,
    stepNote,
    region: { address, length },
    memoryFullReason: patches ? undefined : last ? 'region_changed' : 'first',
    markers,
    snapshot: {
      ...snapshot,
      memory: patches
        ? { mode: 'delta' as const, previousExportSequence: run.sequence, patchCount: patches.length, patches }
        : { mode: 'full' as const, bytes, hexLines: hexLines(bytes, address) },
    },
  }
}
