import { X } from 'lucide-react'
import { useEffect, useRef } from 'react'
import { countText } from '../../common/countText'
import type { Game } from '../../common/records'
import { utcTimeRead } from '../../common/records/utcTimeRead'
import { gamePictureUrl } from '../game/GameAssetSelect'
import { IconButton } from '../kit/buttons/IconButton'
import { TextButton } from '../kit/ComponentKit'
import { formatNumber } from '../kit/format/formatters'
import { ProgressBar } from '../kit/ProgressBar'
import { Skeleton } from '../kit/Skeleton'
import {
  type RaGridAchievement,
  raBadgeUrl,
  raImageUrl,
  raPercent,
  raUnlockDayText,
  raUnlockTime,
} from '../state/achievements/raProgress'
import { type GameAchievements, useGameAchievements } from '../state/achievements/useGameAchievements'
import { raGameIdParse, useRaGameLookup } from '../state/achievements/useRaGameLookup'
import { useGameDetailsStore } from '../state/gameDetails/GameDetailsStore'
import { ScreenLink } from '../state/navigation/ScreenLink'
import { useAppSettings } from '../state/preferences/AppSettingsProvider'
import { AchievementBadge } from './AchievementBadge'
import './achievements.css'

interface AchievementListPanelProps {
  /** The game that the game page shows, unless it is given. */
  game?: Game | null
  /** Replaces the id of the catalogue, for instance with that of the running file. */
  raGameIdOverride?: number | null
  /** Shows unlocks of the running game at once. */
  syncLiveProgress?: boolean
  /** Drawn without a border, inside another panel. */
  embedded?: boolean
  /** For the column beside the running game: new unlocks and locked achievements come first. */
  isPlaying?: boolean
  onClose?: () => void
  className?: string
}

/** A game's RetroAchievements: what the player has earned, and what the game still holds for him. */
export function AchievementListPanel({
  game,
  raGameIdOverride,
  syncLiveProgress = true,
  embedded = false,
  isPlaying = false,
  onClose,
  className = '',
}: AchievementListPanelProps) {
  const gameOfPage = useGameDetailsStore((state) => state.game)
  const gameShown = game ?? gameOfPage
  const { appSettings } = useAppSettings()
  const raGameId = raGameIdOverride ?? raGameIdParse(gameShown?.idRa)
  const { achievements, isKnown, hasNoCredentials, isLoading, error, retry } = useGameAchievements(
    raGameId,
    syncLiveProgress,
  )
  useBadgesAhead(achievements)

  return (
    <section
      aria-label="Achievements"
      className={`achievement-panel ${className}`}
      data-look={embedded ? 'embedded' : appSettings.retroAchieveMode ? 'clear' : 'card'}
    >
      <header className="achievement-panel-header">
        <GameIcon raGameId={raGameId} game={gameShown} />
        {isLoading ? <Skeleton className="h-12 flex-1 rounded" /> : isKnown && <AchievementCounts {...achievements} />}
        {onClose && (
          <IconButton label="Close achievements" className="ml-auto self-start" onClick={onClose}>
            <X size={16} />
          </IconButton>
        )}
      </header>
      {raGameId === null && (
        <p className="achievement-panel-note">No RetroAchievements match is linked for this game.</p>
      )}
      {hasNoCredentials && (
        <p className="achievement-panel-note">
          {isPlaying ? (
            // No link here: leaving the screen would end the game.
            'Add RetroAchievements credentials in Settings to view achievement progress.'
          ) : (
            <>
              Add your RetroAchievements username and app password to load achievements for this game.{' '}
              <ScreenLink to="/settings/credentials/">Credentials</ScreenLink>
            </>
          )}
        </p>
      )}
      {error !== undefined && (
        <p role="alert" className="achievement-panel-note text-accent">
          {error} <TextButton onClick={retry}>Try again</TextButton>
        </p>
      )}
      {isLoading && <RowsSkeleton />}
      {raGameId !== null && !isLoading && !hasNoCredentials && (
        <AchievementList
          groups={isPlaying ? groupsWhilePlaying(achievements) : groupsOf(achievements)}
          isEmptyKnown={error === undefined}
          hasKeys={!isPlaying}
        />
      )}
    </section>
  )
}

function GameIcon({ raGameId, game }: { raGameId: number | null; game: Game | null }) {
  const { data, isLoading } = useRaGameLookup(null, raGameId)
  const icon = data?.raGame?.imageIcon
  const url = icon ? raImageUrl(icon) : gamePictureUrl(game)
  return (
    <span className="achievement-badge" data-earned>
      {!isLoading && url && <img src={url} alt="" loading="lazy" draggable={false} />}
    </span>
  )
}

const AchievementCounts = ({ unlockedCount, totalCount, earnedPoints, totalPoints }: GameAchievements) => (
  <div className="min-w-0 flex-1">
    <div className="flex justify-between gap-3">
      <Count value={unlockedCount} total={totalCount} caption="Unlocked" />
      <Count value={earnedPoints} total={totalPoints} caption="PTS" className="text-right" />
    </div>
    <ProgressBar
      label="Achievements unlocked"
      value={raPercent(unlockedCount, totalCount)}
      size="sm"
      className="mt-2"
    />
  </div>
)

interface CountProps {
  value: number
  total: number
  caption: string
  className?: string
}

const Count = ({ value, total, caption, className = '' }: CountProps) => (
  <div className={className}>
    <div className="font-semibold text-bright text-lg tabular-nums leading-tight">
      {formatNumber(value)}
      <span className="font-medium text-compact text-steel"> / {formatNumber(total)}</span>
    </div>
    <div className="font-semibold text-micro text-steel uppercase tracking-widest">{caption}</div>
  </div>
)

interface AchievementGroup {
  title: string
  achievements: RaGridAchievement[]
  tone: string
  isNew?: boolean
}

type Lists = Pick<GameAchievements, 'earned' | 'locked'>

const groupsOf = ({ earned, locked }: Lists): AchievementGroup[] => [
  { title: 'Earned', achievements: earned, tone: 'text-accent' },
  { title: 'Locked', achievements: locked, tone: 'text-steel' },
]

const NEW_MS = 3_600_000

function groupsWhilePlaying({ earned, locked }: Lists): AchievementGroup[] {
  const earnedAt = (achievement: RaGridAchievement) => utcTimeRead(raUnlockTime(achievement) ?? '').getTime()
  const isNew = (achievement: RaGridAchievement) => Date.now() - earnedAt(achievement) < NEW_MS
  const fallen = earned.filter(isNew).sort((a, b) => earnedAt(b) - earnedAt(a))
  const others = groupsOf({ earned: earned.filter((achievement) => !isNew(achievement)), locked })
  return [{ title: 'Just earned', achievements: fallen, tone: 'text-accent', isNew: true }, ...others.reverse()]
}

interface AchievementListProps {
  groups: AchievementGroup[]
  isEmptyKnown: boolean
  /** Whether arrow keys scroll the list. A running game needs them itself. */
  hasKeys: boolean
}

function AchievementList({ groups: all, isEmptyKnown, hasKeys }: AchievementListProps) {
  const groups = all.filter(({ achievements }) => achievements.length > 0)
  const ref = useRef<HTMLElement>(null)
  const newCount = groups.find(({ isNew }) => isNew)?.achievements.length
  // biome-ignore lint/correctness/useExhaustiveDependencies: the latest unlock scrolls into view.
  useEffect(() => {
    // In braces, because `scrollTo` returns a promise in some browsers, and React would take it for the cleanup
    // function.
    ref.current?.scrollTo?.({ top: 0, behavior: 'smooth' })
  }, [newCount])
  if (!groups.length)
    return isEmptyKnown && <p className="achievement-panel-note">No achievements found for this game.</p>
  return (
    <section ref={ref} tabIndex={hasKeys ? 0 : undefined} aria-label="Achievement list" className="achievement-list">
      {groups.map(({ title, achievements, tone, isNew }) => (
        <div key={title} data-new={isNew}>
          <h3 className="achievement-list-heading">
            {title} <span className={tone}>· {achievements.length}</span>
          </h3>
          <ul>
            {achievements.map((achievement) => (
              <AchievementRow key={achievement.id} {...achievement} />
            ))}
          </ul>
        </div>
      ))}
    </section>
  )
}

function AchievementRow(achievement: RaGridAchievement) {
  const { description, points } = achievement
  const title = achievement.title || 'Untitled achievement'
  const time = raUnlockTime(achievement)
  return (
    <li
      className="achievement-row"
      data-earned={time !== null || undefined}
      title={`${title} (${countText(points, 'pt')})${description ? `\n${description}` : ''}`}
    >
      <AchievementBadge {...achievement} />
      <div className="min-w-0 flex-1">
        <div className="flex items-baseline justify-between gap-3">
          <span className="achievement-row-title">{title}</span>
          <span className="shrink-0 text-steel text-xs tabular-nums">{countText(points, 'pt')}</span>
        </div>
        {description && <p className="line-clamp-2 text-xs">{description}</p>}
        {time && <p className="text-emerald-400 text-xs">Earned {raUnlockDayText(time)}</p>}
      </div>
    </li>
  )
}

const ROWS_LOADING = [1, 2, 3, 4, 5]

const RowsSkeleton = () => (
  <div role="status" aria-label="Loading achievements" className="achievement-list">
    {ROWS_LOADING.map((row) => (
      <div key={row} className="achievement-row">
        <Skeleton className="size-14 shrink-0 rounded-control" />
        <div className="flex-1">
          <Skeleton className="h-3.5 w-3/5 rounded" />
          <Skeleton className="mt-2 h-3 w-11/12 rounded" />
        </div>
      </div>
    ))}
  </div>
)

/** Loads and decodes the badges before the player scrolls to them. */
function useBadgesAhead({ earned, locked }: GameAchievements) {
  const urls = [...earned, ...locked].flatMap(({ badgeName }) => raBadgeUrl(badgeName) ?? []).join('\n')
  useEffect(() => {
    for (const url of urls.split('\n').filter(Boolean)) {
      const image = new Image()
      image.src = url
      // A badge that is missing leaves its tile empty.
      image.decode?.().catch(() => undefined)
    }
  }, [urls])
}
