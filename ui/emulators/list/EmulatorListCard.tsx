/*
 * Draws one row of the emulators list from a catalogue emulator and, if there is one, its
 * installation. The texts and badges come ready from the helpers of emulatorsList, and an empty
 * version or a missing BIOS badge leaves its place out. The only state is whether the systems of
 * this card are expanded.
 */
import { useState } from 'react'
import { TextButton } from '../../kit/ComponentKit'
import { EmulatorLogo } from '../EmulatorLogo'
import { StatusBadge } from '../StatusBadge'
import { biosBadge, emulatorVersionLabel, installBadge, type ListedEmulator, systemChips } from './emulatorsList'

/**
 * The number of system chips that a card shows before it is expanded.
 */
const CHIPS_LIMIT = 10

/** The card of one emulator. A press anywhere on it opens the emulator's page. */
export function EmulatorListCard({ entry, onOpen }: { entry: ListedEmulator; onOpen: () => void }) {
  const { emulator, userEmulator } = entry
  const version = emulatorVersionLabel(entry)
  const bios = biosBadge(entry)
  // An empty title also falls back, so the opening button, which has no text of its own, keeps a
  // label.
  const title = emulator.title || 'Emulator'
  return (
    <article className="kit-card emulator-card" data-installed={userEmulator ? true : undefined}>
      <button type="button" className="emulator-card-open" aria-label={title} onClick={onOpen} />
      <EmulatorLogo emulator={emulator} />
      <div className="min-w-0">
        <h2 className="truncate font-semibold text-base text-bright">{title}</h2>
        {version && <p className="mt-0.5 text-steel text-xs">{version}</p>}
      </div>
      <SupportedSystems entry={entry} />
      <div className="flex flex-col items-end gap-1.5">
        <StatusBadge {...installBadge(entry)} />
        {bios && <StatusBadge {...bios} />}
      </div>
    </article>
  )
}

function SupportedSystems({ entry }: { entry: ListedEmulator }) {
  const [isExpanded, setIsExpanded] = useState(false)
  const chips = systemChips(entry)
  // With 13 systems this is 3, and the button reads "3 more…". With 8 it is -2, and no button
  // appears.
  const hiddenCount = chips.length - CHIPS_LIMIT
  if (chips.length === 0) return <p className="text-compact text-steel">No systems configured</p>
  return (
    <div className="min-w-0">
      <h3 className="mb-1.5 font-semibold text-2xs text-steel">Supported systems</h3>
      <div className="flex flex-wrap items-center gap-1.5">
        {chips.slice(0, isExpanded ? undefined : CHIPS_LIMIT).map(({ code, name }) => (
          <span key={code} title={name} className="emulator-chip">
            {code}
          </span>
        ))}
        {hiddenCount > 0 && (
          <TextButton className="relative z-1 min-h-6 px-1 text-xs" onClick={() => setIsExpanded(!isExpanded)}>
            {isExpanded ? 'Show less' : `${hiddenCount} more…`}
          </TextButton>
        )}
      </div>
    </div>
  )
}
