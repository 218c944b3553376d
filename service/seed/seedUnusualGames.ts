import { dirname, join } from 'node:path'
import type { SystemCodeType } from '../../common/enumerations'
import type { GameAsset } from '../../common/records'
import { assetCreate } from '../endpoints/curation/outsidePictures'
import { fileCreate } from '../endpoints/userFiles'
import { libraryGamesAdd } from '../endpoints/userGames'
import { idOf } from '../store/ids'
import type { Store } from '../store/Store'
import { demoFileFind, demoFileWrite, titleMatch } from './demoFiles'

interface UnusualGame {
  systemCode: SystemCodeType
  /** The game has the only title that begins so. */
  titleStart: string
  ending: string
  /** What follows the title in the names of its files. */
  versions: string[]
  hasLostMedia?: boolean
}

/** Real libraries have a few games that hardly fit their place. Their titles and further peculiarities: `data/games/`. */
const unusualGames: UnusualGame[] = [
  {
    systemCode: 'SNES',
    titleStart: 'Moonlit Harvest',
    ending: 'sfc',
    versions: ['(Rev 1)', '(Rev 2)', '(Rev 2) (Easy Mode)', '(Rev 2) (Night Palette)'].map(
      (end) => `(World) (En,Fr,De,Es,It) ${end}`,
    ),
  },
  { systemCode: 'GENESIS', titleStart: 'Donaudampf', ending: 'md', versions: ['(Europe)'], hasLostMedia: true },
  { systemCode: 'SMS', titleStart: 'حارس', ending: 'sms', versions: ['(World)'] },
  { systemCode: 'GBA', titleStart: '星ふる谷', ending: 'gba', versions: ['(Japan)'] },
]

export function unusualGamesSeed(store: Store, players: string[], dataFolder: string, now: Date) {
  for (const { systemCode, titleStart, ending, versions, hasLostMedia } of unusualGames) {
    const game = store.find('game', { systemCode }).find(({ title }) => title.startsWith(titleStart))!
    for (const accountId of players) {
      const other = demoFileFind(store, accountId, systemCode, dataFolder)
      if (!other) continue
      for (const version of versions) {
        const title = `${game.title} ${version}`
        const path = join(dirname(other.path), `${title}.${ending}`)
        demoFileWrite(path, game.title)
        const scanned = { folderId: other.folderId, path, systemCode, title, catalogId: null }
        store.put('userFile', {
          ...fileCreate(accountId, other.computerName, scanned),
          ...titleMatch(game.id),
          id: idOf('userFile', `${accountId} ${systemCode} ${title}`),
        })
      }
      libraryGamesAdd(store, accountId, [game.id])
    }
    if (!hasLostMedia) continue
    const lostPut = (type: GameAsset['type'], fileName: string, mime: GameAsset['mime']) => {
      const url = `/media/upload/${game.id}.lost.${fileName}`
      const id = idOf('gameAsset', `${game.id} ${fileName}`)
      const urlThumb = type === 'VIDEO_TRAILER' ? `/media/screenshot/${game.id}.1.svg` : url
      const file = { url, urlThumb, fileOrg: fileName, mime, enabled: true }
      store.put('gameAsset', { ...assetCreate(game, now), ...file, id, type })
    }
    lostPut('VIDEO_TRAILER', 'trailer.mp4', 'video/mp4')
    lostPut('SCREENSHOT_GAMEPLAY', 'screenshot.png', 'image/png')
  }
}
