import { dirname, join } from 'node:path'
import { fileCreate } from '../endpoints/userFiles'
import { libraryGamesAdd } from '../endpoints/userGames'
import { trackedGames } from '../gameFiles/trackedGames'
import { idOf } from '../store/ids'
import type { Store } from '../store/Store'
import { demoFileHash, demoFileWrite } from './demoFiles'
import { gameAssetPut } from './seedGameMedia'

/** Gives the demo players the games that trackers follow. Files of earlier builds, which tell trackers nothing, are replaced. */
export function trackedGamesSeed(store: Store, accountIds: readonly string[], dataFolder: string, now: Date) {
  for (const title of Object.keys(trackedGames)) {
    const game = store.find('game', { systemCode: 'NES' }).find((entry) => entry.title === title)
    if (!game) throw new Error(`The catalogue has no "${title}"`)
    gameAssetPut(store, game, 'BEZEL_LEFT', now)
    const hashes = new Set<string>()
    for (const accountId of accountIds) {
      const held = store.first('userFile', { accountId, gameId: game.id })
      // Another file of the console tells where the games of this player lie, and on which computer.
      const other = store.first('userFile', { accountId, systemCode: 'NES' })
      if (!other || (held && !held.path.startsWith(dataFolder))) continue
      const { folderId, computerName } = other
      const name = `${title.replace(/: /g, ' - ')} (USA)`
      const path = held?.path ?? join(dirname(other.path), `${name}.nes`)
      demoFileWrite(path, title)
      if (!held) {
        const scanned = { folderId, path, systemCode: 'NES' as const, title: name, catalogId: game.code ?? null }
        store.put('userFile', {
          ...fileCreate(accountId, computerName, scanned),
          ...{
            gameId: game.id,
            matchMode: 'COMPLETE',
            matchPercent: 100,
            matchSource: 'AUTO_TITLE_EXACT',
            sortScore: 98,
          },
          id: idOf('userFile', `${accountId} NES ${name}.nes`),
        })
        libraryGamesAdd(store, accountId, new Set([game.id]))
      }
      const hash = demoFileHash(held ?? { ...other, path }, dataFolder)
      if (hash) hashes.add(hash)
    }
    const raGame = store.first('raGame', { gameId: game.id })
    if (raGame) store.change('raGame', raGame, { hashes: [...new Set([...raGame.hashes, ...hashes])] })
  }
}
