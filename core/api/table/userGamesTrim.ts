import type { Page, UserGame } from '../../../common/records'

/**
 * Three quarters of a page of games are pictures that no list shows and the same game once more in each of its files.
 * Left out here, they cost the window no time. A game without a cover keeps its assets: its card takes one of them.
 */
export function userGamesTrim(answer: unknown): unknown {
  const page = answer as Partial<Page<UserGame>> | null
  return Array.isArray(page?.data) ? { ...page, data: page.data.map(userGameTrim) } : answer
}

function userGameTrim(userGame: UserGame): UserGame {
  const { game, userFiles } = userGame
  const hasCover = Boolean(game?.urlFrontCoverPortrait || game?.urlFrontCover)
  return {
    ...userGame,
    game: game && { ...game, filteredAssets: [], assets: hasCover ? [] : game.assets },
    userFiles: userFiles?.map(({ game: _game, ...file }) => file),
  }
}
