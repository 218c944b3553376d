import { rmSync, writeFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { zipCreate } from '../archives/zipCreate'
import { fileCreate } from '../endpoints/userFiles'
import { libraryGamesAdd } from '../endpoints/userGames'
import { idOf } from '../store/ids'
import type { Store } from '../store/Store'

const PARENT = 'puckman'
const CLONE = 'hangly'

/**
 * A merged MAME set, as most players keep them: the clone lies in a folder of its parent's archive, and its record names a
 * file that does not exist.
 */
export function mergedSetSeed(store: Store, accountId: string, dataFolder: string) {
  const games = [PARENT, CLONE].map((code) => store.first('game', { systemCode: 'MAME', code })!)
  const files = store.find('userFile', { accountId, systemCode: 'MAME' })
  // Another set tells where those of this player lie, and on which computer.
  const other = files.find(({ path }) => path.startsWith(dataFolder))
  if (!other) return
  const folder = dirname(other.path)
  const note = Buffer.from('Vantor demo file: a merged set\n')
  writeFileSync(join(folder, `${PARENT}.zip`), zipCreate({ 'readme.txt': note, [`${CLONE}/readme.txt`]: note }))
  rmSync(join(folder, `${CLONE}.zip`), { force: true })
  for (const { id: gameId, code } of games) {
    if (files.some((file) => file.gameId === gameId)) continue
    const path = join(folder, `${code}.zip`)
    const scanned = { folderId: other.folderId, path, systemCode: 'MAME' as const, title: code!, catalogId: null }
    store.put('userFile', {
      ...fileCreate(accountId, other.computerName, scanned),
      gameId,
      matchMode: 'COMPLETE',
      matchPercent: 100,
      matchSource: 'AUTO_MAME_CODE',
      id: idOf('userFile', `${accountId} MAME ${code}.zip`),
    })
  }
  libraryGamesAdd(store, accountId, new Set(games.map(({ id }) => id)))
}
