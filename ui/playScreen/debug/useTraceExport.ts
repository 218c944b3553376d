import { useRef, useState } from 'react'
import { coreMemoryRead } from '../../webEmulator/memory/coreMemory'
import type { Corvane } from '../../webEmulator/runtime/Corvane'
import {
  type Region,
  ramTraceDocument,
  type TraceMarker,
  type TraceRun,
  type TraceSnapshot,
  traceEntryFacts,
} from './ramTrace'
import { saveTraceFile } from './saveTraceFile'

interface TraceExport {
  region: Region
  group: string
  exportStem: string
  stepNote: string
  snapshotNote: string
  markers: TraceMarker[]
  /** Fields that are added at the end of the file. */
  more?: object
}

const RUN_START: TraceRun = { sequence: 0, last: null }

/** Writes the files of a RAM trace and reports the result. */
export function useTraceExport(emulator: Corvane, downloadStatus: string) {
  const [run, setRun] = useState(RUN_START)
  const [status, setStatus] = useState<string | null>(null)
  const isUnderWay = useRef(false)

  /** Returns null when no file was written. */
  async function traceExport({ region, snapshotNote, more, ...facts }: TraceExport): Promise<TraceSnapshot | null> {
    if (isUnderWay.current) return null
    // A copy, since the running game changes the memory.
    const bytes = coreMemoryRead(emulator, region.address, region.length)?.slice()
    if (!bytes) {
      setStatus('Could not read memory.')
      return null
    }
    isUnderWay.current = true
    setStatus(`Saving ${facts.exportStem}.json…`)
    try {
      const snapshot: TraceSnapshot = { kind: 'snapshot', ...traceEntryFacts(snapshotNote), ...region }
      const content = ramTraceDocument({ ...facts, run, snapshot, bytes })
      const path = await saveTraceFile(`${facts.exportStem}.json`, { ...content, ...more })
      // A trace that was restarted meanwhile keeps its own number.
      setRun((current) => (current === run ? { sequence: run.sequence + 1, last: { region, bytes } } : current))
      const { memory } = content.snapshot
      const extent = memory.mode === 'delta' ? `${memory.patchCount} byte changes` : 'full WRAM'
      setStatus(`${path ? `Saved: ${path}` : downloadStatus} (${extent})`)
      return snapshot
    } catch (error) {
      setStatus(`Export failed: ${(error as Error).message}`)
      return null
    } finally {
      isUnderWay.current = false
    }
  }

  return {
    sequenceNext: run.sequence + 1,
    status,
    setStatus,
    traceExport,
    runReset: () => setRun({ ...RUN_START }),
  }
}
