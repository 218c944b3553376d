import type { Game } from '../../../common/records'
import { GameDescription } from './GameDescription'
import { GameFacts } from './GameFacts'

/** Like the back of the box: the story, and who made it. */
export const GameInfoPanel = ({ game }: { game: Game }) => (
  <section className="game-info" data-focus-area>
    <GameDescription key={game.id} text={game.description} />
    <GameFacts game={game} />
  </section>
)
