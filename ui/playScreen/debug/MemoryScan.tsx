/*
 * Narrows down where a value lives by capturing the region again and again and keeping the offsets
 * whose bytes changed in the chosen way. A baseline has to come first: it makes every offset a
 * candidate and gives the next capture something to compare with. Each filter step replaces the
 * whole scan with its result, so a step compares with the capture just before it, not with the
 * baseline. The remaining candidates can be previewed and exported at any point.
 */
import { useState } from 'react'
import { FormSelect, InputTextConfig, PlainButton } from '../../kit/ComponentKit'
import { coreMemoryRead } from '../../webEmulator/memory/coreMemory'
import { DebugBox } from './DebugBox'
import { byteText } from './debugTexts'
import {
  cpuLabel,
  hasDelta,
  SCAN_FILTERS,
  type Scan,
  type ScanFilterKind,
  scanDocument,
  scanFilter,
  scanStart,
} from './memoryScanFilters'
import { saveTraceFile } from './saveTraceFile'
import type { ToolProps } from './useDumpRegion'

/**
 * A fresh scan can have thousands of candidates, so the table draws just the first ones; the
 * export is not cut by this limit.
 */
const PREVIEW_LENGTH = 64
/**
 * Built from the filter table itself, so a filter added there appears in the list without a change
 * here.
 */
const FILTER_OPTIONS = Object.entries(SCAN_FILTERS).map(([value, { label }]) => ({ value, label }))

/** Finds the address of a value in the game's memory by comparing one capture with the next. */
export function MemoryScan({ emulator, dump }: ToolProps) {
  // Null until a baseline is captured, which also keeps the filter and export buttons disabled.
  const [scan, setScan] = useState<Scan | null>(null)
  const [filter, setFilter] = useState<ScanFilterKind>('changed')
  // Kept as text so that the field can be empty while the player types; it becomes a number when a
  // filter runs.
  const [deltaText, setDeltaText] = useState('1')
  const [status, setStatus] = useState<string | null>(null)
  const [isExporting, setIsExporting] = useState(false)
  const { address, length, canRead } = dump

  /** A copy, since the running game changes the memory. */
  const capture = () => {
    // The read can fail and give nothing; `?.` then skips the copy, and the callers stop at the
    // missing bytes, leaving the earlier scan as it was.
    const bytes = coreMemoryRead(emulator, address, length)?.slice()
    if (!bytes) setStatus('Could not read memory.')
    return bytes
  }
  // Replaces a scan that is under way, including its history, but only after the new read has
  // succeeded.
  const baselineCapture = () => {
    const bytes = capture()
    if (!bytes) return
    setScan(scanStart(bytes))
    setStatus(`Baseline captured — ${bytes.length} bytes, all offsets are candidates.`)
  }
  const filterCapture = () => {
    // Without a baseline the memory is not read at all, and the check below then ends the step.
    const bytes = scan && capture()
    if (!bytes) return
    // Offsets are compared pairwise, so both captures need the same length. The scan is kept, so
    // the player can set the old length again and go on.
    if (bytes.length !== scan.bytes.length) return setStatus('Region length changed — reset and try again.')
    // Empty or unreadable text counts as a difference of 0, so the filter always gets a real
    // number.
    const next = scanFilter(scan, bytes, filter, Number(deltaText) || 0)
    setScan(next)
    // Both counts come from the local values, because the `scan` of this render does not change
    // when `setScan` is called.
    const [before, after] = [scan.candidates.length, next.candidates.length]
    setStatus(`Filter “${SCAN_FILTERS[filter].label}”: ${before} → ${after} candidates.`)
  }
  const reset = () => {
    setScan(null)
    setStatus(null)
  }
  // Works on the scan of the render in which the button was pressed, so the count in the message
  // belongs to the document that was written.
  const candidatesExport = async () => {
    if (!scan) return
    const offsets = `(${scan.candidates.length} offsets)`
    setIsExporting(true)
    try {
      // The time in the name keeps one export from taking the name of an earlier one. An empty
      // path means that the browser downloads the file, so there is no location to show.
      const path = await saveTraceFile(`memory-scan-${Date.now()}.json`, scanDocument(scan, address))
      setStatus(path ? `Exported: ${path} ${offsets}` : `Download started ${offsets}.`)
    } catch (error) {
      setStatus(`Export failed: ${(error as Error).message}`)
    } finally {
      // Runs after a failure too; otherwise the export button would stay disabled.
      setIsExporting(false)
    }
  }

  return (
    <DebugBox title="Memory scan (Cheat Engine style)">
      <p>
        Region (from Memory tab): addr 0x{address.toString(16)} · len {length}
      </p>
      <p className="debug-note">
        Set address and length on the Memory tab first. Capture a baseline, change something in-game, then capture &
        filter to keep only offsets that match (changed, unchanged, increased, …). Repeat to narrow down, then export
        JSON of remaining candidates.
      </p>
      <PlainButton disabled={!canRead} onClick={baselineCapture}>
        1. Capture baseline
      </PlainButton>
      <div className="debug-row">
        <FormSelect
          name="scanFilter"
          label="Filter"
          options={FILTER_OPTIONS}
          defaultValue={FILTER_OPTIONS.find(({ value }) => value === filter)}
          onChange={({ value }) => setFilter(value as ScanFilterKind)}
          className="debug-grow"
        />
        {hasDelta(filter) && (
          <InputTextConfig
            type="number"
            aria-label="Δ"
            placeholder="Δ"
            value={deltaText}
            onChange={({ target }) => setDeltaText(target.value)}
            wrapperClassName="debug-delta"
          />
        )}
      </div>
      <div className="debug-row">
        <PlainButton disabled={!canRead || !scan} onClick={filterCapture}>
          2. Capture & filter
        </PlainButton>
        <PlainButton onClick={reset}>Reset session</PlainButton>
      </div>
      <p>
        Candidates: {scan ? scan.candidates.length : '—'} · region len {length}
      </p>
      {status && <p className="debug-status">{status}</p>}
      {scan && <ScanResult scan={scan} address={address} />}
      <PlainButton disabled={!scan?.candidates.length || isExporting} onClick={candidatesExport}>
        Export candidates JSON (tmp/)
      </PlainButton>
    </DebugBox>
  )
}

/**
 * Shows the steps so far and the first candidates, each part only when it has rows. Offsets count
 * from the start of the region, so the region's address is added for the CPU column: offset 3 in a
 * region at 0x100 is looked up as 0x103. The candidates are spread into a plain array first,
 * because `map` on a typed array can return only numbers, not table rows.
 */
function ScanResult({ scan: { bytes, candidates, history }, address }: { scan: Scan; address: number }) {
  return (
    <>
      {history.length > 0 && (
        <div>
          <h4 className="debug-subtitle">History</h4>
          <ol className="debug-list">
            {history.map(({ at, filter, exactDelta, candidatesBefore, candidatesAfter }) => (
              <li key={at}>
                {filter}
                {exactDelta !== undefined && ` (${exactDelta})`} →{candidatesBefore}→{candidatesAfter}
              </li>
            ))}
          </ol>
        </div>
      )}
      {candidates.length > 0 && (
        <div>
          <h4 className="debug-subtitle">Preview (first {PREVIEW_LENGTH})</h4>
          <div className="debug-table">
            <table>
              <thead>
                <tr>
                  <th>off</th>
                  <th>CPU</th>
                  <th>u8</th>
                </tr>
              </thead>
              <tbody>
                {[...candidates.subarray(0, PREVIEW_LENGTH)].map((offset) => (
                  <tr key={offset}>
                    <td>{offset}</td>
                    <td>{cpuLabel(address + offset)}</td>
                    <td>{byteText(bytes[offset]!)}</td>
                  </tr>
                ))}
              </tbody>
            </table>
          </div>
        </div>
      )}
    </>
  )
}
