// Builds the disc set of a PlayStation game whose discs are separate files. The in-app emulator loads all of them and
// can switch.
import { SystemCodeType } from '../../../common/enumerations'
import type { LaunchSessionDiscs, UserFile } from '../../../common/records'
import { apiListOrThrow } from '../../../common/serviceAnswer'
import type { VantorApi } from '../../api/VantorApi'
import { loggerGet } from '../../system/LoggerApi'
import { romPathGet } from './romPathGet'

const isDiscImage = (path: string) => /\.chd$/i.test(path)

/** All disc files of the launched file's game. Failures are only logged: the game also starts from one disc. */
export async function discFilesGet(
  apiVantor: Pick<VantorApi, 'userFilesForCatalogMatchingGet'>,
  userFile: UserFile,
): Promise<UserFile[]> {
  const { id, systemCode, gameId, path } = userFile
  // An empty list leads webDiscsCreate to null, so the launch goes on with the one file. The
  // checks come before the request, so other systems, files without a game and images other than
  // .chd cost no call.
  if (systemCode !== SystemCodeType.PS1 || !gameId || !isDiscImage(path)) return []
  try {
    const answer = await apiVantor.userFilesForCatalogMatchingGet({ systemCode, gameId })
    const files = apiListOrThrow<UserFile>(answer, 'no answer').filter(
      (file) => file.gameId === gameId && isDiscImage(file.path),
    )
    // The launched file is added when the answer lacks it, since webDiscsCreate looks it up by id
    // to find the disc to start with.
    return files.some((file) => file.id === id) ? files : [...files, userFile]
  } catch (error) {
    const { message } = error as Error
    loggerGet().warn(`[WEB][multidisc] failed to resolve sibling discs userFileId=${id}: ${message}`)
    return []
  }
}

/** Null when the files are not the discs of one release. */
export function webDiscsCreate(files: UserFile[], userFile: UserFile, folderPath: string): LaunchSessionDiscs | null {
  // Blank and UNKNOWN regions tell nothing and do not count: US, UNKNOWN and US are one release,
  // US and EU are two.
  const regions = new Set(
    files.map(({ region }) => (region ?? '').trim()).filter((region) => region && region !== 'UNKNOWN'),
  )
  if (regions.size > 1) return null
  const discs = files
    .flatMap((file) => {
      const disc = discNumberOf(file)
      const romPath = romPathGet(folderPath, file.path)
      return disc && romPath ? [{ disc, userFileId: file.id, romPath, fileName: romPath.split('/').at(-1)! }] : []
    })
    .sort((a, b) => a.disc - b.disc || (a.fileName < b.fileName ? -1 : 1))
  // Distinct numbers count here, not files: two copies of disc 1 are no set.
  if (new Set(discs.map(({ disc }) => disc)).size < 2) return null
  return {
    m3uFileName: playlistNameOf(userFile),
    entries: discs.map(({ disc: _, ...entry }) => entry),
    startDiscIndex: Math.max(
      0,
      discs.findIndex(({ userFileId }) => userFileId === userFile.id),
    ),
  }
}

function discNumberOf({ discNumber, title, path }: UserFile): number | null {
  const number = Number.parseInt(String(discNumber ?? ''), 10)
  if (number > 0) return number
  // Without a stored number, the first match in title and path decides: "Saga CD-10.chd" gives 10.
  // With no match, digits stays empty, Number('') is 0, and the result is null.
  const [, digits = ''] = /(?:disc|disk|cd)\s*-?\s*(\d+)/i.exec(`${title ?? ''} ${path}`) ?? []
  return Number(digits) || null
}

function playlistNameOf({ game, title, path }: UserFile): string {
  // The disc marker is cut off so that every disc leads to the same playlist: "Saga (Disc 1)"
  // becomes "Saga.m3u".
  const name = (game?.title || title || path.split(/[\\/]/).filter(Boolean).at(-1) || 'game').replace(/\.[^./]*$/, '')
  const bare = name
    .replace(/\s*\((?:disc|disk|cd)\s*\d[^)]*\)/gi, '')
    .replace(/\s*\[(?:disc|disk|cd)\s*\d[^\]]*\]/gi, '')
    .replace(/\s{2,}/g, ' ')
    .trim()
  return `${(bare || name || 'game').replace(/[\\/:"*?<>|]/g, '-')}.m3u`
}
