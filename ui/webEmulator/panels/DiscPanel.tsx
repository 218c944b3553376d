/*
 * Lists the discs of the running game and asks the session to switch to the one that is pressed.
 * While the switch runs, the panel stays open with a spinner on that disc. It closes once
 * `discSelect` reports success; otherwise the list stays for another choice.
 */
import { Disc3 } from 'lucide-react'
import { Spinner } from '../../kit/Spinner'
import { useCloseOnce } from '../../kit/useCloseOnce'
import type { OptionPanelProps } from './OptionPanelProps'
import { PlayerPanel } from './PlayerPanel'
import { BackHint, SelectHint } from './panelHints'
import { useItemRow } from './useItemRow'
import { usePlayerSession } from './usePlayerSession'

export function DiscPanel({ onClose }: Pick<OptionPanelProps, 'onClose'>) {
  const { multiDisc, currentDiscIndex, discSwitchingIndex, discSelect } = usePlayerSession()
  const ref = useItemRow(onClose)
  // The player may close the panel while the switch is awaited. A plain `onClose` would then also
  // shut a panel opened since.
  const closeIfOpen = useCloseOnce(onClose)
  const choose = async (index: number) => {
    if (await discSelect(index)) closeIfOpen()
  }
  const discs = multiDisc?.entries ?? []
  // `data-start` is left out unless true: React would write `false` as text, which the selector
  // `[data-start]` matches too. Indices start at 0, so index 1 reads "Disc 2".
  return (
    <PlayerPanel
      title="Change Disc"
      text="Select the disc requested by the game."
      onClose={onClose}
      hints={
        <>
          <SelectHint />
          <BackHint onClick={onClose} />
        </>
      }
    >
      {discs.length === 0 && <p className="player-empty">No discs available</p>}
      <div ref={ref} className="player-discs">
        {discs.map(({ userFileId, fileName }, index) => (
          <button
            key={userFileId}
            type="button"
            data-item
            data-start={index === currentDiscIndex || undefined}
            className="player-disc"
            onClick={() => choose(index)}
          >
            <Disc3 size={64} strokeWidth={1} aria-hidden />
            <span className="player-disc-name">
              Disc {index + 1}
              {index === discSwitchingIndex ? (
                <Spinner size={16} />
              ) : (
                index === currentDiscIndex && <span className="player-badge">Current</span>
              )}
            </span>
            <span className="player-disc-file">{fileName}</span>
          </button>
        ))}
      </div>
    </PlayerPanel>
  )
}
