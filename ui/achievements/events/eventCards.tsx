// The cards of the TV mode for what is going on at RetroAchievements. They only draw; the screen around them has the input.
import { Check, Lock, Trophy } from 'lucide-react'
import { memo } from 'react'
import type { PlayJamHubGame, RaEventAchievement } from '../../../common/records'
import { CardShine } from '../../bigPictureKit/CardShine'
import { GamepadButton } from '../../input/inputConfig'
import { CoverPicture } from '../../kit/covers/CoverPicture'
import { ActionHint } from '../../kit/hints/ActionHint'
import { raPercent } from '../../state/achievements/raProgress'
import './events.css'

export const EVENT_ACHIEVEMENT_CARD_WIDTH = 380
export const EVENT_ACHIEVEMENT_CARD_HEIGHT = 190
export const PLAYJAM_CARD_WIDTH = 220
export const PLAYJAM_CARD_HEIGHT = Math.round((PLAYJAM_CARD_WIDTH * 7) / 5)

const PlayHint = () => <ActionHint buttons={[GamepadButton.A]} keyboardLabel="ENTER" label="Play" />

interface EventAchievementCardProps {
  achievement: RaEventAchievement
  isSelected: boolean
  isFocused: boolean
  /** In pixels. */
  width?: number
}

/** An achievement that the player can earn for a while. */
export const EventAchievementCard = memo(function EventAchievementCard({
  achievement,
  isSelected,
  isFocused,
  width = EVENT_ACHIEVEMENT_CARD_WIDTH,
}: EventAchievementCardProps) {
  const { unlocked, points, inLibrary } = achievement
  const isHighlighted = isSelected && isFocused
  return (
    <article
      className="event-card"
      data-unlocked={unlocked || undefined}
      data-highlighted={isHighlighted || undefined}
      style={{ width, height: EVENT_ACHIEVEMENT_CARD_HEIGHT }}
    >
      <div className="event-card-picture">
        <CoverPicture
          source={achievement.coverImageUrl?.trim()}
          placeholder={<Trophy size={44} className="m-auto text-accent" aria-hidden />}
        />
        {!unlocked && <Lock size={30} className="event-card-lock" aria-label="Locked" />}
        {Number.isFinite(points) && <span className="event-chip absolute bottom-2 left-2">{points} PT</span>}
      </div>
      <div className="event-card-texts">
        <p className="event-card-game">{achievement.gameTitle?.trim() || ' '}</p>
        <h3 className="event-card-title">{achievement.title ?? `Achievement ${achievement.raSourceAchievementId}`}</h3>
        <p className="event-card-description">{achievement.description?.trim() || ' '}</p>
        <footer className="event-card-footer">
          <span className="event-chip" data-quiet>
            {achievement.systemCode || 'RA'}
          </span>
          {unlocked ? (
            <span className="event-card-done">
              Achieved <Check size={18} strokeWidth={3} aria-hidden />
            </span>
          ) : (
            inLibrary && isHighlighted && <PlayHint />
          )}
        </footer>
      </div>
    </article>
  )
})

interface PlayJamGameCardProps {
  game: PlayJamHubGame
  isSelected: boolean
  isFocused: boolean
}

/** A game that everybody plays this week, with the player's progress in it. */
export const PlayJamGameCard = memo(function PlayJamGameCard({ game, isSelected, isFocused }: PlayJamGameCardProps) {
  const isHighlighted = isSelected && isFocused
  return (
    <article
      className="jam-card"
      data-highlighted={isHighlighted || undefined}
      style={{ width: PLAYJAM_CARD_WIDTH, height: PLAYJAM_CARD_HEIGHT }}
    >
      <div className="jam-card-picture">
        <CoverPicture
          source={game.coverImageUrl || game.imageIconUrl}
          placeholder={<span className="jam-card-name">{game.title}</span>}
        />
        <CardShine isActive={isHighlighted} />
      </div>
      <div className="jam-card-texts">
        <div className="jam-card-chips">
          <span className="event-chip">Jam</span>
          <span className="event-chip" data-quiet>
            {game.systemCode || 'RA'}
          </span>
        </div>
        <h3 className="event-card-title basis-full">{game.title}</h3>
        <span className="jam-card-bar">
          <span style={{ width: `${raPercent(game.numAwarded, game.maxPossible)}%` }} />
        </span>
        <span className="text-2xs tabular-nums">
          {game.numAwarded}/{game.maxPossible}
        </span>
        {game.inLibrary && isHighlighted && <PlayHint />}
      </div>
    </article>
  )
})
