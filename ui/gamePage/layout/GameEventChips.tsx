import type { Game } from '../../../common/records'
import { gameEventLabels } from '../../state/achievements/gameEventLabels'
import { activeEventsLoader, playJamLoader } from '../../state/achievements/raEvents'
import { useLoaded } from '../../state/loader/useLoaded'

/** Events that were loaded once are never loaded again from here: other screens keep them fresh. */
const HELD = { maxAgeMs: Number.POSITIVE_INFINITY }

/** One for each event in which the game takes part at present. */
export function GameEventChips({ game }: { game: Game }) {
  const { value: hub } = useLoaded(playJamLoader, undefined, HELD)
  const { value: events } = useLoaded(activeEventsLoader, undefined, HELD)
  const labels = gameEventLabels({
    gameId: game.id,
    raGameId: game.idRa,
    weeklyHubGames: hub?.games ?? [],
    activeEventGroups: events?.groups ?? [],
  })
  return labels.map(({ id, label }) => (
    <span key={id} className="game-event-chip">
      {label}
    </span>
  ))
}
