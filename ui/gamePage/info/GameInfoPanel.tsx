import type { Game } from '../../../common/records'
import { GameDescription } from './GameDescription'
import { GameFacts } from './GameFacts'

/** The game's description, and the facts about it such as who made it. */
export const GameInfoPanel = ({ game }: { game: Game }) => (
  <section className="game-info" data-focus-area>
    <GameDescription key={game.id} text={game.description} />
    <GameFacts game={game} />
  </section>
)
