/*
 * Shows the game whose id stands in the query string, together with the player's own record of it.
 * The module's loader fetches both by id, `useLoaded` ties it to the component, and `GamePage`
 * chooses between the game, a late spinner and an empty state. `GameView` only draws what it is
 * given, and gets the way back as a callback.
 */
import { ArrowLeft } from 'lucide-react'
import { useSearchParams } from 'react-router'
import type { Game, Id, UserGame } from '../../common/records'
import { isServiceFailure, serviceContentOrThrow } from '../../common/serviceAnswer'
import { ActionButton, PlainButton } from '../kit/ComponentKit'
import { EmptyState } from '../kit/EmptyState'
import { PixelPicture } from '../kit/PixelPicture'
import { Spinner } from '../kit/Spinner'
import { GameCoverImage, UserGameCoverImage } from '../library/cards/GameCoverImage'
import { GameScene } from '../library/cards/GameScene'
import { GameMetaLine, userGameDisplayTitle } from '../library/cards/gameTitles'
import { keyedLoaderCreate } from '../state/loader/keyedLoader'
import { useLoaded } from '../state/loader/useLoaded'
import { useBackGo } from '../state/navigation/useBackGo'
import './gamePage.css'

interface GameShown {
  game: Game
  /** Null for a game that is not in the library. */
  userGame: UserGame | null
}

/**
 * Created once for the module: a loader made inside the component would be a new one at each
 * render.
 */
const gameLoader = keyedLoaderCreate('[GamePage] The game could not be loaded', async (id: Id): Promise<GameShown> => {
  // Both requests run at the same time. A failure answer for the game throws and becomes the
  // page's error, while one for the player's record only yields null, so the game still shows as
  // one outside the library. A rejected promise from either call fails the whole load.
  const [game, userGame] = await Promise.all([ipc.apiVantor.gameGet(id), ipc.apiVantor.userGameGet(id)])
  return {
    game: serviceContentOrThrow(game, 'The game could not be loaded.'),
    userGame: isServiceFailure(userGame) ? null : userGame,
  }
})

/** One game: its cover, its title and the way back. */
export function GamePage() {
  const [query] = useSearchParams()
  // The id is null when the address has none, so the loader hook must accept a missing key.
  const { value, isLoading, error, retry } = useLoaded(gameLoader, query.get('id'))
  const backGo = useBackGo()
  // A loaded value goes first, so the game stays visible even if `isLoading` or `error` is set
  // beside it.
  if (value) return <GameView {...value} onBack={backGo} />
  if (isLoading) return <Spinner isLate className="h-full" />
  // Here undefined, not null, means that there is no error: then the button leads back, otherwise
  // it loads again.
  return (
    <EmptyState
      className="h-full"
      picture={<PixelPicture name="cartridge" />}
      title="This game cannot be shown."
      text={error}
      action={
        <ActionButton onClick={error === undefined ? backGo : retry}>
          {error === undefined ? 'Back' : 'Try again'}
        </ActionButton>
      }
    />
  )
}

/**
 * Cover and title come from the player's record where there is one; the scene gets `{ game }` in
 * its place when there is none.
 */
function GameView({ game, userGame, onBack }: GameShown & { onBack: () => void }) {
  return (
    <section className="game-page">
      <GameScene userGame={userGame ?? { game }} />
      <div className="game-page-cover">
        {userGame ? (
          <UserGameCoverImage userGame={userGame} aspectRatio="aspect-5/7" height="auto" />
        ) : (
          <GameCoverImage game={game} aspectRatio="aspect-5/7" height="auto" />
        )}
      </div>
      <div className="min-w-0">
        <p className="font-medium text-sm text-steel">
          <GameMetaLine game={game} />
        </p>
        <h1 className="mt-2 text-balance font-bold text-5xl text-bright leading-tight tracking-tight">
          {userGameDisplayTitle(game, userGame)}
        </h1>
        <PlainButton className="mt-8 w-fit" onClick={onBack}>
          <ArrowLeft size={16} aria-hidden /> Back
        </PlainButton>
      </div>
    </section>
  )
}
