import type { UserFile, UserGame } from '../../common/records'
import type { Addresses } from '../http/Addresses'
import { idNew } from '../store/ids'
import type { StoredUserGame } from '../store/recordKinds'
import type { Store } from '../store/Store'
import { gamesByIds } from './games'
import { searchTextCreate, sortKeyCreate } from './titles'
import { userFileRecords } from './userFileRecords'

export interface PlayerContext {
  store: Store
  addresses: Addresses
  account: { id: string }
  computerName: string | undefined
}

/**
 * A game is in the library while it has a file, or when the player has put it there without ever having one. The rest
 * (own titles, pictures, play counts) is kept for games outside the library as well.
 */
export const IN_LIBRARY = `(r.isEnsured OR EXISTS (
  SELECT 1 FROM userFile f WHERE f.accountId = r.accountId AND f.gameId = r.gameId))`

/** Takes the computer's name as its value: games are hidden for each computer separately. */
export const NOT_HIDDEN = `NOT EXISTS (
  SELECT 1 FROM hiddenGame h WHERE h.accountId = r.accountId AND h.computerName = ? AND h.gameId = r.gameId)`

export function userGameGet(store: Store, accountId: string, gameId: string): StoredUserGame | undefined {
  return store.first('userGame', { accountId, gameId })
}

/** The player's record of a game. It is created when it does not exist yet. */
export function userGameEnsure(store: Store, accountId: string, gameId: string): StoredUserGame | undefined {
  const known = userGameGet(store, accountId, gameId)
  if (known) return known
  const game = store.get('game', gameId)
  if (!game) return undefined
  return store.insert('userGame', {
    id: idNew(),
    accountId,
    gameId,
    systemCode: game.systemCode,
    title: null,
    titleSort: null,
    sortKey: sortKeyCreate(game.titleSort),
    searchText: game.searchText,
    defaultUserFileId: null,
    inputProfileOverride: null,
    urlFrontCoverPortrait: null,
    urlLogo: null,
    urlBackground: null,
    isEnsured: false,
    timesPlayedCount: 0,
    minutesPlayedCount: 0,
    recentlyPlayedAt: null,
    isRecentHidden: false,
  })
}

/** Call it when games have got a file. From then on they leave the library with their last file. */
export function libraryGamesAdd(store: Store, accountId: string, gameIds: Iterable<string>) {
  for (const gameId of gameIds) {
    const userGame = userGameEnsure(store, accountId, gameId)
    if (userGame?.isEnsured) store.change('userGame', userGame, { isEnsured: false })
  }
}

export function userGameChange(store: Store, userGame: StoredUserGame, changes: Partial<StoredUserGame>) {
  const changed = { ...userGame, ...changes }
  const game = store.get('game', userGame.gameId)
  return store.change('userGame', userGame, {
    ...changes,
    sortKey: sortKeyCreate(changed.titleSort || changed.title || game?.titleSort || ''),
    searchText: searchTextCreate(`${changed.title ?? ''} ${game?.title ?? ''}`),
  })
}

/** Callers name a game by the catalogue's id or by the id of the player's record of it. */
export function gameIdOf(store: Store, accountId: string, id: string | null | undefined): string | null {
  if (!id) return null
  const userGame = store.get('userGame', id)
  return userGame?.accountId === accountId ? userGame.gameId : id
}

export function userGameRecords(context: PlayerContext, userGames: StoredUserGame[]): UserGame[] {
  const { store, addresses, account, computerName } = context
  const gameIds = userGames.map((userGame) => userGame.gameId)
  const games = gamesByIds(context, gameIds)
  const where = { accountId: account.id, gameId: gameIds, computerName }
  const files = new Map<string | null, UserFile[]>(gameIds.map((gameId) => [gameId, []]))
  for (const file of userFileRecords(context, store.find('userFile', where), true)) files.get(file.gameId)?.push(file)
  const hidden = new Set(store.find('hiddenGame', where).map((row) => row.gameId))
  return userGames.flatMap((userGame) => {
    const game = games.get(userGame.gameId)
    if (!game) return []
    const { accountId, sortKey, searchText, isEnsured, isRecentHidden, ...record } = userGame
    return {
      ...record,
      game,
      userFiles: files.get(userGame.gameId)!,
      urlFrontCoverPortrait: addresses.media(record.urlFrontCoverPortrait),
      urlLogo: addresses.media(record.urlLogo),
      urlBackground: addresses.media(record.urlBackground),
      isSupported: !hidden.has(userGame.gameId),
    }
  })
}
