// What the cards and the table of tracked games share.
import type { RaCompletionEntry } from '../../../common/records'
import { ProgressBar } from '../../kit/ProgressBar'
import {
  raCompletionPercent,
  raImageUrl,
  raProgressStatus,
  raProgressStatusLabel,
  raStatusPillClass,
} from '../../state/achievements/raProgress'

/**
 * Asks for the plain entry and not for a row with an id, so the table and the cards can both pass
 * their games.
 */
interface GameProps {
  game: RaCompletionEntry
}

/**
 * The alt text is empty because the title stands beside the icon in both views, and a screen
 * reader would otherwise read it twice.
 */
export const RaGameIcon = ({ game, className }: GameProps & { className: string }) => (
  <img src={raImageUrl(game.imageIcon)} alt="" loading="lazy" draggable={false} className={`rounded-md ${className}`} />
)

/** Some games stand for several consoles. */
export const ConsoleChip = ({ game: { consoleName } }: GameProps) => (
  <span title={consoleName} className="truncate rounded-chip border border-line bg-elevated px-2 py-0.5 text-2xs">
    {consoleName.replace(/,\s*/g, ' / ')}
  </span>
)

export const StatusPill = ({ game }: GameProps) => (
  <span className={`whitespace-nowrap ${raStatusPillClass(raProgressStatus(game))}`}>
    {raProgressStatusLabel(game)}
  </span>
)

export function CompletionBar({ game }: GameProps) {
  // Bar and figure share this one value and cannot disagree. The figure has a fixed width and
  // digits of equal width, so the bars of different games line up whether it says 5% or 100%.
  const percent = raCompletionPercent(game)
  return (
    <span className="flex items-center gap-3">
      <ProgressBar value={percent} size="xs" />
      <span className="w-10 shrink-0 text-right text-2xs tabular-nums">{percent}%</span>
    </span>
  )
}
