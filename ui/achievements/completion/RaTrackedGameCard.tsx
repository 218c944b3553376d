/*
 * Draws one tracked game as a card with its progress and, when open, its badges split into earned
 * and locked. The card does not hold whether it is open: the list decides that and passes the
 * toggle. GameBadges is mounted while the card is open, so the badges of a closed card are not
 * asked for here, and opening it again mounts the part anew.
 */
import { ChevronDown } from 'lucide-react'
import { countText } from '../../../common/countText'
import type { RaCompletionEntry } from '../../../common/records'
import { TextButton } from '../../kit/ComponentKit'
import { formatNumber } from '../../kit/format/formatters'
import { raGameGridLoader } from '../../state/achievements/RaUserStore'
import {
  RA_STATUS_DOT_SIZE,
  type RaGridAchievement,
  raLastUnlockDate,
  raProgressStatus,
  raProgressStatusLabel,
  raShortDate,
  raStatusDotClass,
  raUnlockTime,
} from '../../state/achievements/raProgress'
import { useLoaded } from '../../state/loader/useLoaded'
import { AchievementBadge } from '../AchievementBadge'
import { CompletionBar, ConsoleChip, RaGameIcon, StatusPill } from './completionParts'

/**
 * Toggling the card and opening the page of the game are separate actions, each with its own
 * button.
 */
interface RaTrackedGameCardProps {
  game: RaCompletionEntry
  isOpen: boolean
  onToggle: () => void
  onGameOpen: () => void
}

/** A game that the player has unlocks in. Opened, it shows every badge of the game. */
export function RaTrackedGameCard({ game, isOpen, onToggle, onGameOpen }: RaTrackedGameCardProps) {
  // The toggle has no text, so its aria-label names it. It stands beside the title button and not
  // around it, because a button must not contain another. A closed card gets no data-open at all,
  // as React would write false out as the text "false" and a style that looks for the attribute
  // would still match.
  const { title, numAwarded, numAwardedHardcore, maxPossible } = game
  return (
    <article className="kit-card tracked-game" data-open={isOpen || undefined}>
      <div className="tracked-game-header">
        <button
          type="button"
          aria-expanded={isOpen}
          aria-label={`Achievements of ${title}`}
          className="tracked-game-toggle"
          onClick={onToggle}
        />
        <RaGameIcon game={game} className="size-12" />
        <div className="min-w-0 flex-1">
          <div className="flex items-center gap-3">
            <span
              title={raProgressStatusLabel(game)}
              className={raStatusDotClass(raProgressStatus(game))}
              style={{ width: RA_STATUS_DOT_SIZE, height: RA_STATUS_DOT_SIZE }}
            />
            <button type="button" className="tracked-game-title" onClick={onGameOpen}>
              {title}
            </button>
            {isOpen && <StatusPill game={game} />}
          </div>
          <p className="mt-1 flex items-center gap-3 text-steel text-xs">
            <ConsoleChip game={game} />
            <span className="truncate">
              {numAwarded} of {countText(maxPossible ?? 0, 'achievement')}
              {numAwardedHardcore > 0 && ` · ${numAwardedHardcore} hardcore`}
            </span>
          </p>
        </div>
        <div className="w-1/4">
          <CompletionBar game={game} />
        </div>
        <ChevronDown size={18} aria-hidden className={`shrink-0 transition-transform ${isOpen ? 'rotate-180' : ''}`} />
      </div>
      {isOpen && <GameBadges raGameId={game.gameId} />}
    </article>
  )
}

/**
 * An empty list gives 0. The points line is hidden at a total of 0, which also covers a game whose
 * badges carry no points.
 */
const pointsOf = (achievements: RaGridAchievement[]) => achievements.reduce((sum, { points }) => sum + points, 0)

function GameBadges({ raGameId }: { raGameId: number }) {
  const { value: grid, error, retry } = useLoaded(raGameGridLoader, raGameId)
  // Null is an answer without a grid and counts as a failure, while undefined means that there is
  // no answer yet. The error has to be checked before the loading text, or a failed first load
  // would read "Loading…" for good. It also wins over a grid that is still held.
  if (error !== undefined || grid === null) {
    return (
      <p className="tracked-game-body">
        Could not load achievement list. <TextButton onClick={retry}>Try again</TextButton>
      </p>
    )
  }
  // Null and errors are dealt with above, so what is left here is a grid still on its way.
  if (!grid) return <p className="tracked-game-body">Loading…</p>
  const { achievements } = grid
  // Both lists use the same test with opposite results, so a badge stands in exactly one of them.
  // With three badges of 5 points and two unlocked, the line above reads 10 of 15, and the locked
  // group has 5 remaining.
  const earned = achievements.filter((achievement) => raUnlockTime(achievement) !== null)
  const locked = achievements.filter((achievement) => raUnlockTime(achievement) === null)
  // The note leaves out its "Last" part when no date comes back.
  const lastUnlock = raLastUnlockDate(earned)
  return (
    <div className="tracked-game-body">
      {pointsOf(achievements) > 0 && (
        <p className="font-semibold text-bright">
          {formatNumber(pointsOf(earned))} / {countText(pointsOf(achievements), 'pt')}
        </p>
      )}
      {achievements.length === 0 && <p>No achievements in list.</p>}
      {earned.length > 0 && (
        <BadgeGroup
          title={`Earned · ${earned.length}`}
          note={`${formatNumber(pointsOf(earned))} PTS${lastUnlock ? ` · Last ${raShortDate(lastUnlock)}` : ''}`}
          achievements={earned}
        />
      )}
      {locked.length > 0 && (
        <BadgeGroup
          title={`Locked · ${locked.length}`}
          note={`${formatNumber(pointsOf(locked))} PTS remaining`}
          achievements={locked}
        />
      )}
    </div>
  )
}

/**
 * Title and note arrive as finished text; the group adds up nothing itself.
 */
interface BadgeGroupProps {
  title: string
  note: string
  achievements: RaGridAchievement[]
}

/**
 * The aria-label makes the section a region with that name, and the tests find the groups by it,
 * as in "Earned · 2".
 */
const BadgeGroup = ({ title, note, achievements }: BadgeGroupProps) => (
  <section aria-label={title} className="mt-4">
    <header className="mb-2 flex justify-between text-2xs text-hint">
      <h3 className="font-semibold text-bright">{title}</h3>
      {note}
    </header>
    <ul className="tracked-game-badges">
      {achievements.map((achievement) => (
        <RaBadgeTile key={achievement.id} achievement={achievement} />
      ))}
    </ul>
  </section>
)

function RaBadgeTile({ achievement }: { achievement: RaGridAchievement }) {
  const { title, points } = achievement
  // The lock state is also put into words in the tooltip, for example "Deed 3 (5 pts) — locked".
  const isLocked = raUnlockTime(achievement) === null
  return (
    <li title={`${title} (${countText(points, 'pt')})${isLocked ? ' — locked' : ''}`} className="relative">
      <AchievementBadge {...achievement} />
      <span className="tracked-game-points">{points}</span>
    </li>
  )
}
