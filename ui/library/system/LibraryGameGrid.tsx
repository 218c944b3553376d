import { Spinner } from '../../kit/Spinner'
import { usePagedUserGames } from './PagedUserGamesProvider'

/** The covers of a system, of which only those near the view exist. */
export function LibraryGameGrid() {
  const { loading, total, getGameAtIndex } = usePagedUserGames()
  if (loading) return <Spinner isLate className="h-full" />
  return (
    <div className="flex h-full flex-wrap gap-6 overflow-auto p-6">
      {Array.from({ length: Math.min(total, 60) }, (_, index) => getGameAtIndex(index)).map((userGame) =>
        userGame ? (
          <img
            key={userGame.id}
            alt={userGame.game.title}
            width={160}
            className="aspect-5/7 rounded-lg object-cover"
            src={userGame.urlFrontCoverPortrait ?? userGame.game.urlFrontCoverPortrait ?? ''}
          />
        ) : null,
      )}
    </div>
  )
}
