import type { Game, UserGame } from '../../../common/records'
import { displayNameCase } from '../../gamePage/info/GameFacts'

interface GameFactsRowProps {
  game: Game
  userGame: UserGame | null
}

const playtimeText = (minutes: number) => `${Math.floor(minutes / 60)}h ${minutes % 60}m`

/** What there is to know of the game at a glance. */
export function GameFactsRow({ game, userGame }: GameFactsRowProps) {
  const { minutesPlayedCount = 0, timesPlayedCount = 0 } = userGame ?? {}
  const publishers = (game.gamePublishers ?? []).map(({ publisher }) => displayNameCase(publisher?.name ?? ''))
  const facts = [
    { label: 'Released', value: game.year },
    { label: 'Rating', value: game.rating?.toFixed(1) },
    { label: 'Publisher', value: publishers.filter(Boolean).join(', ') },
    { label: 'System', value: game.systemCode },
    { label: 'Playtime', value: minutesPlayedCount > 0 && playtimeText(minutesPlayedCount) },
    { label: 'Times played', value: timesPlayedCount },
  ].filter(({ value }) => value)
  if (facts.length === 0) return null
  return (
    <dl className="bp-facts">
      {facts.map(({ label, value }) => (
        <div key={label} className="min-w-0">
          <dt>{label}</dt>
          <dd>{value}</dd>
        </div>
      ))}
    </dl>
  )
}
