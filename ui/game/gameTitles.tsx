import type { Game, UserGame } from '../../common/records'

type TitledGame = Pick<Game, 'title'> | null | undefined
type TitledUserGame = { title?: UserGame['title']; game?: TitledGame } | null | undefined

/** The title that the catalogue has for a game. */
export const gameDisplayTitle = (game: TitledGame, userGame?: TitledUserGame): string =>
  game?.title || userGame?.game?.title || '—'

/** The title that the player gave the game, else the catalogue's. */
export const userGameDisplayTitle = (game: TitledGame, userGame: TitledUserGame): string =>
  userGame?.title?.trim() || gameDisplayTitle(game, userGame)

/** System, publisher and year in one line. */
export function GameMetaLine({ game }: { game: Partial<Game> | null | undefined }) {
  const publisher = game?.gamePublishers?.[0]?.publisher.name || 'Unknown publisher'
  return (
    <>
      {game?.systemCode || 'unknown'} · <bdi>{publisher}</bdi>
      {game?.year ? ` · ${game.year}` : ''}
    </>
  )
}
