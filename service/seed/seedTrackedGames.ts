import { dirname, join } from 'node:path'
import { fileCreate } from '../endpoints/userFiles'
import { libraryGamesAdd } from '../endpoints/userGames'
import { trackedGames } from '../gameFiles/trackedGames'
import { idOf } from '../store/ids'
import type { StoredGame } from '../store/recordKinds'
import type { Store } from '../store/Store'
import { demoFileFind, demoFileHash, demoFileWrite, fileNameCreate, titleMatch } from './demoFiles'
import { gameAssetPut } from './seedGameMedia'

/** Gives the demo players the games that trackers follow. Files of earlier builds, which tell trackers nothing, are replaced. */
export function trackedGamesSeed(store: Store, accountIds: readonly string[], dataFolder: string, now: Date) {
  for (const { systemCode, title, ending } of trackedGames) {
    const game = store.find('game', { systemCode }).find((entry) => entry.title === title)
    if (!game) throw new Error(`The catalogue has no "${title}"`)
    gameAssetPut(store, game, 'BEZEL_LEFT', now, 'plainBezel')
    const hashes = accountIds.flatMap((id) => trackedFileAdd(store, id, dataFolder, game, ending) ?? [])
    const raGame = store.first('raGame', { gameId: game.id })
    if (raGame) store.change('raGame', raGame, { hashes: [...new Set([...raGame.hashes, ...hashes])] })
  }
}

/** Returns the fingerprint of the player's file; undefined for a file of his own. */
function trackedFileAdd(store: Store, accountId: string, dataFolder: string, game: StoredGame, ending: string) {
  const { systemCode, title } = game
  const held = store.first('userFile', { accountId, gameId: game.id })
  const other = demoFileFind(store, accountId, systemCode, dataFolder)
  if (!other || (held && !held.path.startsWith(dataFolder))) return undefined
  const name = `${fileNameCreate(title)} (USA)`
  const path = held?.path ?? join(dirname(other.path), `${name}.${ending}`)
  demoFileWrite(path, title)
  const fileHash = demoFileHash({ ...other, path }, dataFolder)
  if (held) store.change('userFile', held, { fileHash })
  else {
    const scanned = { folderId: other.folderId, path, systemCode, title: name, catalogId: game.code ?? null, fileHash }
    store.put('userFile', {
      ...fileCreate(accountId, other.computerName, scanned),
      ...titleMatch(game.id),
      id: idOf('userFile', `${accountId} ${systemCode} ${name}.${ending}`),
    })
    libraryGamesAdd(store, accountId, new Set([game.id]))
  }
  return fileHash
}
