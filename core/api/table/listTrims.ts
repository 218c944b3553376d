// Long lists hold several times more than a screen shows of them: all pictures of each game, and the same game once more
// in each of its files. It is left out in the core, since the way to the window is slow for megabytes.
import type { ListedFileState } from '../../../common/channel/saves'
import { isRecord } from '../../../common/isRecord'
import type { Game, Page, UserCollection, UserFileState, UserGame } from '../../../common/records'

export const userGamesTrim = pageTrim<UserGame>((userGame) => ({
  ...userGame,
  game: userGame.game && gameTrim(userGame.game),
  userFiles: userGame.userFiles?.filter(isRecord).map(({ game: _game, ...file }) => file),
}))

export const userCollectionsTrim = pageTrim<UserCollection>((collection) => ({
  ...collection,
  collectionGames: collection.collectionGames
    ?.filter(isRecord)
    .map((entry) => ({ ...entry, game: entry.game && gameTrim(entry.game) })),
}))

export const fileStatesTrim = pageTrim<UserFileState, ListedFileState>(({ urlState: _url, userFile, ...state }) => ({
  ...state,
  userFile: userFile?.game ? { game: { id: userFile.game.id, title: userFile.game.title } } : {},
}))

/** Answers without a list, such as refusals, are handed on as they are. A row that is no record would close the whole list. */
function pageTrim<Row, Trimmed = Row>(rowTrim: (row: Row) => Trimmed) {
  return (answer: unknown): unknown => {
    const page = answer as Partial<Page<Row>> | null
    return Array.isArray(page?.data) ? { ...page, data: page.data.filter(isRecord).map(rowTrim) } : answer
  }
}

/** A game without a cover keeps its assets: its card shows one of them. */
function gameTrim(game: Game): Game {
  const hasCover = Boolean(game.urlFrontCoverPortrait || game.urlFrontCover)
  return { ...game, filteredAssets: [], assets: hasCover ? [] : game.assets }
}
