/*
 * Reports how the core's memory can be reached and, if it can be read, shows a region of it as
 * hex. The probe decides what is drawn: a waiting text without a probe, then its facts and the
 * exported names, then the hex view or a warning. The view reads once on request or repeatedly
 * while polling, and both ways go through the same callback. A finished read is stored as a copy
 * together with its address, so the picture stays consistent until the next one.
 */
import { type ReactNode, useState } from 'react'
import { AlertBox } from '../../kit/AlertBox'
import { PlainButton } from '../../kit/ComponentKit'
import { coreMemoryRead } from '../../webEmulator/memory/coreMemory'
import type { CoreMemoryProbe } from '../../webEmulator/memory/coreMemoryProbe'
import { useFramePoller } from '../../webEmulator/memory/useFramePoller'
import { DebugBox } from './DebugBox'
import { kibibytes } from './debugTexts'
import { HexDumpView } from './HexDumpView'
import { RegionControls } from './RegionControls'
import type { ToolProps } from './useDumpRegion'

/**
 * Four reads a second at most: quick enough to watch a value, without copying the region on each
 * frame.
 */
const POLL_MS = 250

/** What the core exposes of its memory, and a hex view of it. */
export function MemoryTab({ emulator, dump }: ToolProps) {
  const { probe, canRead } = dump
  // The probe's result is needed by the boxes below, so nothing else is drawn before it exists.
  if (!probe) return <p>Probing WASM...</p>
  return (
    <>
      <ProbeBox probe={probe} />
      <ExportsBox names={probe.exportedFunctions} />
      {canRead ? (
        <MemoryBox emulator={emulator} dump={dump} probe={probe} />
      ) : (
        <AlertBox
          type="warning"
          message="No memory access available. The command bridge or direct pointer exports are required."
        />
      )}
    </>
  )
}

/**
 * Sizes and pointers are shown only beside the flag that gives them meaning. A bridge test of null
 * means there is no result to show, while an empty reply is a result and gets its own text.
 */
function ProbeBox({ probe }: { probe: CoreMemoryProbe }) {
  const { hasModule, hasHEAPU8, heapSize, hasCmdBridge, hasDirectAccess, systemRamPtr, systemRamSize } = probe
  return (
    <DebugBox title="WASM Probe">
      <dl className="debug-facts">
        <Fact label="Module:" isTrue={hasModule}>
          {hasHEAPU8 && ` · HEAP ${(heapSize / 1024 / 1024).toFixed(1)}MB`}
        </Fact>
        <Fact label="Cmd Bridge:" isTrue={hasCmdBridge} />
        <Fact label="Direct Ptrs:" isTrue={hasDirectAccess}>
          {hasDirectAccess && ` · RAM @0x${systemRamPtr.toString(16)} (${kibibytes(systemRamSize)}KB)`}
        </Fact>
      </dl>
      {probe.cmdBridgeTest !== null && (
        <p>
          Test READ_CORE_MEMORY 0 16:
          <span className="debug-code">{probe.cmdBridgeTest || '(empty reply)'}</span>
        </p>
      )}
      {probe.error && <p className="debug-error">{probe.error}</p>}
    </DebugBox>
  )
}

/**
 * For a false fact `data-on` becomes undefined, which makes React leave the attribute out, so a
 * style can select on its mere presence.
 */
const Fact = ({ label, isTrue, children }: { label: string; isTrue: boolean; children?: ReactNode }) => (
  <div>
    <dt>{label}</dt>
    <dd>
      <b data-on={isTrue || undefined}>{isTrue ? 'YES' : 'NO'}</b>
      {children}
    </dd>
  </div>
)

/**
 * The patterns match anywhere in a name and ignore case, and the groups may overlap:
 * emscripten_resize_heap belongs to both. They carry no `g` flag, so `test` keeps no position from
 * one name to the next.
 */
const EXPORT_GROUPS = [
  { label: 'Command bridge:', pattern: /emscripten|command|send|receive/i },
  { label: 'Memory-related:', pattern: /memory|retro_get_mem|heap|ram|cmd_get_mem/i },
]

/**
 * A group without matches is left out, but its names are not lost: the full list below holds them
 * all.
 */
function ExportsBox({ names }: { names: string[] }) {
  return (
    <DebugBox title={`Exports (${names.length})`}>
      {EXPORT_GROUPS.map(({ label, pattern }) => {
        const found = names.filter((name) => pattern.test(name))
        return (
          found.length > 0 && (
            <p key={label}>
              {label}
              <span className="debug-code">{found.join(' ')}</span>
            </p>
          )
        )
      })}
      <details>
        <summary>All ({names.length})</summary>
        <span className="debug-code">{names.join(' ')}</span>
      </details>
    </DebugBox>
  )
}

function MemoryBox({ emulator, dump, probe }: ToolProps & { probe: CoreMemoryProbe }) {
  const [isPolling, setIsPolling] = useState(false)
  /** `bytes` is null when the memory could not be read. */
  const [read, setRead] = useState<{ bytes: Uint8Array | null; address: number }>()
  // `readNow` serves the Read button, so a single read works while polling is off.
  const { readNow } = useFramePoller({
    polling: isPolling,
    intervalMs: POLL_MS,
    onTick: () => {
      // The region is taken from `dump` at the moment of the tick, so a change of address shows
      // with the next read, not at once.
      const bytes = coreMemoryRead(emulator, dump.address, dump.length)
      // The copy keeps the shown bytes from changing under the view as the game runs. The address
      // is stored with them, as the region controls may move on before the next read, and the old
      // bytes would then be labelled with the new address.
      setRead({ bytes: bytes?.slice() ?? null, address: dump.address })
    },
  })
  // With direct access the size of the RAM is known, so the range of offsets can be shown; the
  // last one is the size less one, 0x7FF for 2048 bytes.
  const { hasDirectAccess, systemRamSize } = probe
  return (
    <DebugBox title={hasDirectAccess ? 'Memory (direct)' : 'Memory (cmd bridge)'}>
      <div className="debug-row">
        <PlainButton onClick={readNow}>Read</PlainButton>
        <PlainButton onClick={() => setIsPolling(!isPolling)}>{isPolling ? 'Stop' : 'Poll'}</PlainButton>
        {hasDirectAccess && (
          <span className="debug-note">
            Offset 0x0 – 0x{(systemRamSize - 1).toString(16).toUpperCase()} ({kibibytes(systemRamSize)}KB)
          </span>
        )}
      </div>
      <RegionControls dump={dump} />
      {!read && <p className="debug-note">Press Read or Poll to start</p>}
      {read && !read.bytes && <p className="debug-code">[unable to read memory]</p>}
      {read?.bytes && <HexDumpView bytes={read.bytes} address={read.address} />}
    </DebugBox>
  )
}
