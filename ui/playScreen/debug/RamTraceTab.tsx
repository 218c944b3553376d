/*
 * Records a series of memory exports, with notes and markers, so that the effect of single game
 * steps can be compared later. The group, the sequence number and the note make up the next file's
 * name, which is shown before the export. Exports and markers join one list in the order in which
 * they happen, and the markers in that list are written into each new export. Clearing the list
 * and resetting the naming are separate: the first leaves the numbers alone, the second leaves the
 * list.
 */
import { useState } from 'react'
import { AlertBox } from '../../kit/AlertBox'
import { InputTextConfig, PlainButton } from '../../kit/ComponentKit'
import { DebugBox } from './DebugBox'
import { RegionControls } from './RegionControls'
import { type TraceEntry, traceEntryFacts, traceExportStem, traceGroupSlug } from './ramTrace'
import type { ToolProps } from './useDumpRegion'
import { useTraceExport } from './useTraceExport'

/** Writes files that show how the memory changes from one step of the game to the next. */
export function RamTraceTab({ emulator, dump }: ToolProps) {
  // The region controls appear only when there is memory to read, but the trace box stays, since
  // markers can be added without it.
  return (
    <>
      {dump.canRead && (
        <DebugBox title="Capture region">
          <RegionControls dump={dump} />
        </DebugBox>
      )}
      <RamTrace emulator={emulator} dump={dump} />
      {!dump.canRead && (
        <AlertBox
          type="warning"
          message="No memory access — RAM trace needs the same command bridge or direct pointers as the Memory tab."
        />
      )}
    </>
  )
}

const DOWNLOAD_STATUS = 'Download started (by the browser: there is no desktop bridge)'

function RamTrace({ emulator, dump }: ToolProps) {
  const [group, setGroup] = useState('')
  const [note, setNote] = useState('')
  const [entries, setEntries] = useState<TraceEntry[]>([])
  const { sequenceNext, status, traceExport, runReset } = useTraceExport(emulator, DOWNLOAD_STATUS)
  const stepNote = note.trim()
  // The second export of group "Dungeon 01" with the note "After step North!" becomes
  // dungeon01-0002-after-step-north. The first export of a sequence ends in -base, whatever the
  // note says.
  const exportStem = traceExportStem(traceGroupSlug(group), sequenceNext, stepNote)
  // Adds to the latest list, not to that of this render: a marker may be added while an export is
  // still being written, and would otherwise be lost.
  const entryAdd = (entry: TraceEntry) => setEntries((entries) => [...entries, entry])

  // The region, the name and the markers are fixed when the button is pressed; typing during the
  // write affects the next export.
  const stepExport = async () => {
    const snapshot = await traceExport({
      region: { address: dump.address, length: dump.length },
      group,
      exportStem,
      stepNote,
      snapshotNote: stepNote,
      markers: entries.filter((entry) => entry.kind === 'marker'),
    })
    // An export that yields no snapshot leaves no entry, so the list shows no step that has no
    // file.
    if (snapshot) entryAdd(snapshot)
  }

  return (
    <DebugBox title="RAM trace (calibration)">
      <InputTextConfig
        label="Group"
        placeholder="e.g. dungeon 01"
        value={group}
        onChange={({ target }) => {
          setGroup(target.value)
          // A change that leaves the slug alone, such as another space at the end, keeps the
          // sequence going. A new slug means new file names, so numbering and the full first dump
          // start again.
          if (traceGroupSlug(target.value) !== traceGroupSlug(group)) runReset()
        }}
      />
      <p className="debug-note">Next file: {exportStem}.json</p>
      <InputTextConfig
        label="Step note"
        placeholder="e.g. baseline / after step north"
        value={note}
        onChange={({ target }) => setNote(target.value)}
      />
      <div className="debug-row">
        <PlainButton disabled={!dump.canRead} onClick={stepExport}>
          Export JSON
        </PlainButton>
        <PlainButton onClick={() => entryAdd({ kind: 'marker', ...traceEntryFacts(stepNote || '(marker)') })}>
          Marker only
        </PlainButton>
        <PlainButton disabled={entries.length === 0} onClick={() => setEntries([])}>
          Clear
        </PlainButton>
        <PlainButton title="Next export will use -base again" onClick={runReset}>
          Reset naming
        </PlainButton>
      </div>
      {status && <p className="debug-status">{status}</p>}
      {entries.length > 0 && (
        <ul className="debug-list">
          {entries.map((entry) => (
            <li key={entry.id}>{entryText(entry)}</li>
          ))}
        </ul>
      )}
    </DebugBox>
  )
}

/**
 * An empty note is itself the result of `&&` and adds nothing, so the dash appears only when a
 * note follows it.
 */
function entryText(entry: TraceEntry): string {
  if (entry.kind === 'marker') return `marker ${entry.note}`
  return `snap 0x${entry.address.toString(16)} ×${entry.length}${entry.note && ` — ${entry.note}`}`
}
