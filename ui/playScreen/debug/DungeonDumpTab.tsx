/*
 * Writes a memory dump for a step through a dungeon and shows the decoded dungeon values below the
 * controls. A button or an arrow key picks a move, which names the file and its notes, and the
 * shared trace export numbers and writes it. The decoder serves two paths: it is polled for the
 * values on screen, and it is called once more for each dump so that the file holds the state at
 * that moment. Without a decoder the dumps still work, and the values give way to a note.
 */
import { type KeyboardEvent, useState } from 'react'
import { InputTextConfig, PlainButton } from '../../kit/ComponentKit'
import { useMemoryPoll } from '../../webEmulator/memory/useMemoryPoll'
import type { Corvane } from '../../webEmulator/runtime/Corvane'
import { DebugBox } from './DebugBox'
import { byteText } from './debugTexts'
import { DUNGEON_MOVES, DUNGEON_VALUES, type DungeonProbe } from './dungeonMoves'
import { traceGroupSlug, traceStem } from './ramTrace'
import type { ToolProps } from './useDumpRegion'
import { useTraceExport } from './useTraceExport'

/** Decodes the party's place in the dungeon; null while the memory holds no game. */
export type DungeonDecoder = (emulator: Corvane) => { dungeonProbe: DungeonProbe } | null

interface DungeonDumpTabProps extends ToolProps {
  /** Only for Phantasy Star: its decoder also writes into the memory, and would break any other game. */
  decoder?: DungeonDecoder
}

/**
 * Derived from the table of moves, so the buttons, the keys and the dumps share one definition.
 */
type Move = (typeof DUNGEON_MOVES)[number]

const POLL_MS = 250
const GROUP_START = 'dungeon'

/** Dumps the whole memory after each step through a dungeon. */
export function DungeonDumpTab({ emulator, dump, decoder }: DungeonDumpTabProps) {
  // Without a decoder the hook is given null in place of the emulator, as there is nothing to
  // decode for this game.
  const { state } = useMemoryPoll({
    emulator: decoder ? emulator : null,
    // An absent decoder would give undefined; null keeps to the one value that means there is no
    // state.
    decoder: (emulator) => decoder?.(emulator) ?? null,
    autoPoll: true,
    pollMs: POLL_MS,
  })
  return (
    <DebugBox title="Phantasy Star — dungeon RAM (experimental)">
      <MovePanel emulator={emulator} dump={dump} decoder={decoder} />
      <p className="debug-note">
        Primary dungeon globals come from ps1.constants.asm ($C30A/$C30C/$C30D). Legacy trace offsets ($C075, $D25A…)
        are kept below for comparison.
      </p>
      {state ? (
        DUNGEON_VALUES.map(({ title, values }) => (
          <div key={title}>
            <h4 className="debug-subtitle">{title}</h4>
            <div className="debug-cells">
              {values.map(({ value, ...cell }) => (
                <DungeonValueCell key={value} {...cell} value={state.dungeonProbe[value]} />
              ))}
            </div>
          </div>
        ))
      ) : (
        <p className="debug-note">
          No decoded party/dungeon slice yet — move dumps still include raw WRAM + optional phantasyStar1 when readable.
        </p>
      )}
    </DebugBox>
  )
}

/**
 * The group, the sequence and the status live here, apart from the polled values, so a poll does
 * not have to touch them.
 */
function MovePanel({ emulator, dump, decoder }: DungeonDumpTabProps) {
  const [group, setGroup] = useState(GROUP_START)
  const { sequenceNext, status, setStatus, traceExport, runReset } = useTraceExport(
    emulator,
    'Download started (browser).',
  )
  // Computed from the current group and sequence number on each call, so the name previewed in the
  // panel and the name of the next dump come from the same rule. Group "dungeon" with number 1 and
  // the forward move gives dungeon-0001-forward.
  const stemOf = ({ move }: Move) => traceStem(traceGroupSlug(group), sequenceNext, move)

  // Dumps from address 0 over the full length, whatever region the other tabs have chosen, since a
  // step may change bytes anywhere.
  const moveDump = (move: Move) => {
    // The buttons are disabled in this case, but the arrow keys still arrive here, so the check
    // has to be made again.
    if (!dump.canRead) return setStatus('Cannot read memory (no direct WRAM / bridge).')
    void traceExport({
      region: { address: 0, length: dump.lengthMax },
      group,
      exportStem: stemOf(move),
      stepNote: move.stepNote,
      snapshotNote: `move:${move.move}`,
      markers: [],
      more: { phantasyStar1: decoder?.(emulator) ?? null },
    })
  }
  // Keys outside the table of moves return before anything is cancelled, so letters typed into the
  // group field inside this panel still reach it.
  const onKeyDown = (event: KeyboardEvent) => {
    const move = DUNGEON_MOVES.find(({ key }) => key === event.key)
    if (!move) return
    // Cancelled for repeats too, or the page would scroll while an arrow key is held.
    event.preventDefault()
    event.stopPropagation()
    // A held key sends repeated events; one press must give one file, or the numbers would run
    // ahead of the steps.
    if (!event.repeat) moveDump(move)
  }

  return (
    <div
      role="toolbar"
      aria-label="Move dump: click here then use arrow keys, or use buttons"
      // biome-ignore lint/a11y/noNoninteractiveTabindex: it takes the arrow keys.
      tabIndex={0}
      className="debug-moves"
      onKeyDown={onKeyDown}
    >
      <h4 className="debug-subtitle">Dump after move</h4>
      <p className="debug-note">
        Perform a step in-game, then press the matching control (or focus this panel and use arrows: ↑ forward, ↓ back,
        ← turn left, → turn right). Files go to project tmp/ as {'{group}-NNNN-{move}.json'}. First dump is full WRAM;
        later dumps are deltas when the region matches.
      </p>
      <div className="debug-row">
        <InputTextConfig
          label="Group prefix"
          value={group}
          onChange={({ target }) => {
            setGroup(target.value)
            // `group` still holds the old text here, because the state changes with the next
            // render. The slugs are compared, not the texts: a space added at the end leaves the
            // file names as they were, so the numbering goes on, while a new slug starts it again.
            if (traceGroupSlug(target.value) !== traceGroupSlug(group)) runReset()
          }}
          wrapperClassName="debug-grow"
        />
        <PlainButton
          onClick={() => {
            runReset()
            setStatus('Sequence reset — next export is full WRAM, #0001.')
          }}
        >
          Reset #
        </PlainButton>
      </div>
      <p className="debug-note">next: {stemOf(DUNGEON_MOVES[0])}…</p>
      <div className="debug-move-buttons">
        {DUNGEON_MOVES.map((move) => (
          <PlainButton key={move.move} disabled={!dump.canRead} onClick={() => moveDump(move)}>
            {move.label}
            <span aria-hidden>{move.arrow}</span>
          </PlainButton>
        ))}
      </div>
      {!dump.canRead && <p className="debug-error">Memory read unavailable — check core exposes SYSTEM_RAM.</p>}
      {status && <p className="debug-status">{status}</p>}
    </div>
  )
}

interface DungeonValueCellProps {
  indexHex: string
  cpuHex: string
  hint: string
  value: number | null
}

/**
 * Null means that the decoder found no value, and is drawn as a dash; 0 is a real byte and is
 * drawn as a number.
 */
const DungeonValueCell = ({ indexHex, cpuHex, hint, value }: DungeonValueCellProps) => (
  <div className="debug-cell">
    <b>{value === null ? '—' : byteText(value)}</b>
    <span className="debug-code">
      idx{indexHex} ·{cpuHex}
    </span>
    <span className="debug-note">{hint}</span>
  </div>
)
