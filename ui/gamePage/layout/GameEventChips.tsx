import type { Game } from '../../../common/records'
import { gameEventLabels } from '../../state/achievements/gameEventLabels'
import { playJamLoader } from '../../state/achievements/raEvents'
import { useActiveEvents } from '../../state/achievements/useActiveEvents'
import { useLoaded } from '../../state/loader/useLoaded'

/** What was loaded once is loaded again from here only when it has ended: other screens keep it fresh. */
const HELD = { maxAgeMs: Number.POSITIVE_INFINITY }

/** One for each event in which the game takes part at present. */
export function GameEventChips({ game }: { game: Game }) {
  const { value: hub } = useLoaded(playJamLoader, undefined, HELD)
  const { value: events } = useActiveEvents(HELD)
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
