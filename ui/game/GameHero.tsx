/*
 * Lays out a loaded game: a scene, the cover beside it, and a column with title, key facts, play
 * button, description and further facts. `GameHero` gets its records from the caller and prefers
 * the player's record for scene, cover and title, falling back to the catalogue's game. The
 * skeleton uses the same layout classes for the time before there is a game to pass in.
 */
import { Star } from 'lucide-react'
import type { Game, UserGame } from '../../common/records'
import { Skeleton } from '../kit/Skeleton'
import { cardAspectRatioForSystem } from '../library/cardLayouts'
import { GameCoverImage, UserGameCoverImage } from '../library/cards/GameCoverImage'
import { GameScene } from '../library/cards/GameScene'
import { userGameDisplayTitle } from '../library/cards/gameTitles'
import { useSystems } from '../state/systems/SystemsStore'
import { GameDescription } from './GameDescription'
import { GameFacts } from './GameFacts'
import { GamePagePlayButton } from './GamePagePlayButton'

interface GameHeroProps {
  game: Game
  /** Null for a game that is not in the library. */
  userGame: UserGame | null
}

/** The game as on a film's page: its cover, what it is, and the way into it. */
export function GameHero({ game, userGame }: GameHeroProps) {
  // One ratio goes to both the `data-ratio` attribute and the cover, so styles and picture agree
  // on the shape, which depends on the game's system.
  const aspectRatio = cardAspectRatioForSystem(game.systemCode)
  // The scene expects a player's record, so a game outside the library is wrapped as `{ game }`.
  // The key on the description makes React build it anew for another game, so no state of the
  // previous text remains.
  return (
    <section className="game-hero">
      <GameScene userGame={userGame ?? { game }} className="game-hero-scene" />
      <div className="game-hero-cover" data-ratio={aspectRatio}>
        {userGame ? (
          <UserGameCoverImage userGame={userGame} aspectRatio={aspectRatio} height="auto" />
        ) : (
          <GameCoverImage game={game} aspectRatio={aspectRatio} height="auto" />
        )}
      </div>
      <div className="game-hero-text">
        <h1 className="game-hero-title">{userGameDisplayTitle(game, userGame)}</h1>
        <GameKeyFacts game={game} />
        <GamePagePlayButton />
        <GameDescription key={game.id} text={game.description} />
        <GameFacts game={game} />
      </div>
    </section>
  )
}

function GameKeyFacts({ game: { systemCode, year, rating } }: { game: Game }) {
  // Until the list of systems holds this code, the code itself is shown in place of the title. A
  // rating of 0 or none leaves out the star; a rating of 4 reads "4.0".
  const system = useSystems().find(({ code }) => code === systemCode)
  return (
    <p className="game-hero-key-facts">
      <span>{system?.title ?? systemCode}</span>
      {year && <span>{year}</span>}
      {rating ? (
        <span>
          <Star size={14} className="fill-accent text-accent" aria-hidden />
          <span className="sr-only">Rating</span> {rating.toFixed(1)}
        </span>
      ) : null}
    </p>
  )
}

/** Stands there while the game loads, once that takes a while. */
export const GameHeroSkeleton = () => (
  <div className="game-page">
    <div className="game-hero game-hero-loading" aria-busy>
      <div className="game-hero-cover">
        <Skeleton style={{ aspectRatio: '5/7' }} />
      </div>
      <div className="game-hero-text">
        <Skeleton className="h-12 w-[420px] max-w-[70%]" />
        <Skeleton className="mt-4 h-5 w-52" />
        <Skeleton className="mt-7 h-15 w-80" />
      </div>
    </div>
  </div>
)
