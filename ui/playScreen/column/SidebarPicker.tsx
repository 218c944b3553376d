/*
 * Offers "None" and the available columns as a row of buttons. A click only records a target; an
 * effect then writes it to the store and closes the panel, at once or, for the game's tracker,
 * when the lookup has ended. Choosing what is active already changes nothing and leads back to the
 * bar.
 */
import { Ban } from 'lucide-react'
import { useEffect, useEffectEvent, useState } from 'react'
import { Spinner } from '../../kit/Spinner'
import { useRunningRaGame } from '../../webEmulator/achievements/useRunningRaGame'
import type { OptionPanelProps } from '../../webEmulator/panels/OptionPanelProps'
import { PlayerPanel } from '../../webEmulator/panels/PlayerPanel'
import { BackHint, SelectHint } from '../../webEmulator/panels/panelHints'
import { useItemRow } from '../../webEmulator/panels/useItemRow'
import { sideColumnChoose, useSideColumnStore } from './SideColumnStore'
import type { SideColumnId } from './sideColumns'
import { useSideColumn } from './useSideColumn'

/** The panel in which the player chooses the column beside the game. */
export function SidebarPicker({ onClose, onBarOpen }: OptionPanelProps) {
  const { available, column } = useSideColumn()
  // Only null means that the player wants no column. While the choice is undefined, a column can
  // still be shown, so the two must not be treated alike.
  const isNoneChosen = useSideColumnStore(({ choice }) => choice === null)
  const { isLoading } = useRunningRaGame()
  const ref = useItemRow(onBarOpen)
  // Undefined until a button is clicked, since null is already the target of "None".
  const [target, setTarget] = useState<SideColumnId | null>()
  // The RetroAchievements lookup of the file decides which tracker fits, so the choice waits for it.
  const isWaiting = target === 'game' && isLoading

  // Calls the latest onClose without making it a dependency, so a new function from the parent
  // does not run the effect again.
  const onChosen = useEffectEvent(onClose)
  useEffect(() => {
    if (target === undefined || isWaiting) return
    sideColumnChoose(target)
    onChosen()
  }, [target, isWaiting])

  // With no column and no choice this is undefined, which matches no button, not even "None" with
  // its null.
  const active = isNoneChosen ? null : column?.id
  return (
    <PlayerPanel
      eyebrow="Display options"
      title="Sidebar"
      text="Choose what appears beside the game."
      onClose={onBarOpen}
      hints={
        <>
          {isWaiting && (
            <span role="status" className="sidebar-applying">
              <Spinner size={16} /> Applying
            </span>
          )}
          <SelectHint />
          <BackHint onClick={onBarOpen} />
        </>
      }
    >
      <div ref={ref} className="player-choices">
        {[{ id: null, label: 'None', icon: Ban }, ...available].map(({ id, label, icon: Icon }) => (
          <button
            key={id}
            type="button"
            data-item
            data-start={id === active || undefined}
            aria-pressed={id === active}
            aria-disabled={isWaiting}
            className="player-choice sidebar-choice"
            onClick={() => (id === active ? onBarOpen() : !isWaiting && setTarget(id))}
          >
            <Icon size={34} strokeWidth={1.4} aria-hidden />
            {label}
          </button>
        ))}
      </div>
    </PlayerPanel>
  )
}
