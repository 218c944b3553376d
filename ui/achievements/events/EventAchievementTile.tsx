import './events.css'
import { Check, Lock, Trophy } from 'lucide-react'
import type { RaEventAchievement } from '../../../common/records'
import { useAchievementGameLauncher } from '../../game/useCardGameLauncher'
import { TextButton } from '../../kit/ComponentKit'
import { CoverPicture } from '../../kit/covers/CoverPicture'
import { Skeleton } from '../../kit/Skeleton'
import type { EventAchievementItem } from '../../state/achievements/eventGroups'

interface EventAchievementTileProps {
  achievement: RaEventAchievement
  onPlay: () => void
  onOpenGame: () => void
}

/** An achievement that can be earned for a while, with the way to its game. */
export function EventAchievementTile({ achievement, onPlay, onOpenGame }: EventAchievementTileProps) {
  const { unlocked, points, inLibrary, appGameId, systemCode, userFileCount } = achievement
  const title = achievement.title ?? `Achievement ${achievement.raSourceAchievementId}`
  const gameTitle = achievement.gameTitle?.trim()
  const isPlayable = Boolean(appGameId && systemCode) && userFileCount > 0
  return (
    <article className="event-card event-tile" data-unlocked={unlocked || undefined}>
      <button
        type="button"
        aria-label={`Open ${gameTitle || title}`}
        className="event-tile-open"
        onClick={onOpenGame}
      />
      <div className="event-card-picture">
        <CoverPicture
          source={achievement.coverImageUrl?.trim()}
          placeholder={<Trophy size={36} className="m-auto text-accent" aria-hidden />}
        />
        {!unlocked && <Lock size={24} className="event-card-lock" aria-label="Locked" />}
        {Number.isFinite(points) && <span className="event-chip absolute bottom-2 left-2">{points} PT</span>}
      </div>
      <div className="event-card-texts">
        <p className="event-card-game">{gameTitle || ' '}</p>
        <h4 className="event-card-title" title={title}>
          {title}
        </h4>
        <p className="event-card-description">{achievement.description?.trim() || ' '}</p>
        <footer className="event-card-footer">
          <span className="event-chip" data-quiet>
            {systemCode || 'RA'}
          </span>
          {unlocked ? (
            <span className="event-card-done">
              Achieved <Check size={15} strokeWidth={3} aria-hidden />
            </span>
          ) : isPlayable ? (
            <TextButton className="relative -mx-1 min-h-6 px-1" onClick={onPlay}>
              Play
            </TextButton>
          ) : (
            <span className="text-2xs text-hint">{inLibrary ? 'Open game' : 'Not in library'}</span>
          )}
        </footer>
      </div>
    </article>
  )
}

export function EventAchievementGrid({ items }: { items: readonly EventAchievementItem[] }) {
  const { playGame, openGamePage } = useAchievementGameLauncher()
  return (
    <div className="event-tiles">
      {items.map(({ achievement }) => (
        <EventAchievementTile
          key={achievement.entryId}
          achievement={achievement}
          onPlay={() => void playGame(achievement)}
          onOpenGame={() => openGamePage(achievement)}
        />
      ))}
    </div>
  )
}

const PLACEHOLDERS = Array.from({ length: 4 }, (_, at) => at)

export const EventAchievementGridSkeleton = () => (
  <div className="event-tiles">
    {PLACEHOLDERS.map((at) => (
      <Skeleton key={at} className="h-[160px]" />
    ))}
  </div>
)
