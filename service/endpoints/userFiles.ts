import { fileNameOf } from '../../common/fileNameOf'
import type { ScannedUserFile, UserFile } from '../../common/records'
import { isOtherContent, isSameGameFile } from '../../common/saves/sameGame'
import type { ServiceCall } from '../http/endpoint'
import { notFound } from '../http/Refusal'
import { changesSent } from '../http/Values'
import { idNew, idOf } from '../store/ids'
import type { StoredRecords } from '../store/recordKinds'
import type { Store, Where } from '../store/Store'
import { discNumberOf, regionOf } from './fileNames'

type StoredFile = StoredRecords['userFile']

/** The folder id of Steam games, which have no folder of their own. */
export const STEAM_FOLDER = 'STEAM'

/** Callers may send a whole file back, with the records that were nested in it. */
const NESTED_RECORDS = ['game', 'userGame', 'folder', 'system', 'userFiles']

export function ownFile({ store, account }: ServiceCall, id: string): StoredFile {
  const file = store.get('userFile', id)
  if (file?.accountId !== account.id) throw notFound('User file')
  return file
}

/**
 * Stores what a scan found. Every scan sends all files again: known ones keep their id, their match and the player's
 * settings, and files that the scan no longer lists stay until the program removes them.
 */
export function scannedFilesStore(call: ServiceCall, sent: ScannedUserFile[], source: UserFile['source']) {
  const { store, account, computerName = '' } = call
  const folderIds = new Set(
    store.find('userFolder', { accountId: account.id, computerName }).map((folder) => folder.id),
  )
  const pathKey = (file: ScannedUserFile) => `${file.folderId}\n${file.path}`
  // A scan lists an arcade clone twice when its parent's archive holds it, too: same path, same catalogue id.
  const scanned = [...new Map(sent.map((file) => [`${pathKey(file)}\n${file.catalogId ?? ''}`, file])).values()]
  // The path of a Steam game changes from its store address to a folder when it is installed, so it cannot identify it.
  const isSteam = ({ folderId }: ScannedUserFile) => folderId === STEAM_FOLDER
  const steamOwner = { accountId: account.id, computerName, systemCode: 'PC', folderId: STEAM_FOLDER }
  const steamKey = ({ steamAppId, path }: Pick<ScannedUserFile, 'steamAppId' | 'path'>) => steamAppId ?? path
  const steamFiles = new Map(
    scanned.some(isSteam) ? store.find('userFile', steamOwner).map((file) => [steamKey(file), file]) : [],
  )
  const taken = new Set<string>()
  const pathCounts = new Map<string, number>()
  for (const file of scanned) pathCounts.set(pathKey(file), (pathCounts.get(pathKey(file)) ?? 0) + 1)

  const knownFind = (file: ScannedUserFile): StoredFile | undefined => {
    if (isSteam(file)) return steamFiles.get(steamKey(file))
    const where = { folderId: file.folderId, path: file.path }
    const free = store.find('userFile', where).filter((known) => !taken.has(known.id))
    const sameTitle = free.find((known) => known.catalogId === (file.catalogId ?? null))
    // Only an archive with several titles lists one path more than once; there the catalogue id tells them apart.
    if (sameTitle || (pathCounts.get(pathKey(file)) ?? 0) < 2) return sameTitle ?? free[0]
    return free.find((known) => !known.catalogId)
  }

  // A file that was missing for a while, with its folder or disk, gets its old id back: its saves refer to that id. Another
  // game that lies in its place now does not.
  const idChoose = (file: ScannedUserFile) => {
    const path = isSteam(file) ? steamKey(file) : file.path
    const title = pathCounts.get(pathKey(file)) === 1 ? '' : file.catalogId
    const placeId = placeIdOf({ accountId: account.id, computerName, folderId: file.folderId, path }, title)
    const id = store.get('movedFile', placeId)?.userFileId ?? placeId
    const removed = store.get('removedFile', id)
    return store.get('userFile', id) || (removed && isOtherContent(removed, file)) ? idNew() : id
  }

  // Other computers know a game by the names that it had in a folder which was removed since.
  const renamed = store.find('removedFile', { accountId: account.id }).flatMap((file) => {
    const names = file.computerName === computerName && store.get('formerNames', file.id)?.names
    return names ? { file, names } : []
  })

  let stored = 0
  for (const file of scanned) {
    // The player may have removed the folder while it was being scanned.
    if (!isSteam(file) && !folderIds.has(file.folderId)) continue
    const known = knownFind(file)
    stored++
    if (!known) {
      const added = store.insert('userFile', {
        ...fileCreate(account.id, computerName, file, source),
        id: idChoose(file),
      })
      store.remove('removedFile', added.id)
      const names = renamed.flatMap(({ file, names }) => (isSameGameFile(file, added) ? names : []))
      if (names.length) store.put('formerNames', { id: added.id, names: [...new Set(names)] })
      taken.add(added.id)
      if (isSteam(file)) steamFiles.set(steamKey(file), added)
      continue
    }
    taken.add(known.id)
    const changes: Partial<StoredFile> = {
      path: file.path,
      title: known.title || file.title || known.title,
      catalogId: known.catalogId ?? file.catalogId ?? null,
      fileHash: file.fileHash ?? known.fileHash,
      steamLibraryPath: file.steamLibraryPath ?? known.steamLibraryPath,
    }
    const isChanged = (Object.keys(changes) as (keyof StoredFile)[]).some((field) => changes[field] !== known[field])
    if (isChanged) store.change('userFile', known, changes)
  }
  return stored
}

/** Files with progress or former names are remembered: they tell which other files it belongs to. Answers the number of all. */
export function userFilesRemove(store: Store, where: Where<'userFile'>): number {
  const files = store.find('userFile', where)
  const owned = { accountId: [...new Set(files.map((file) => file.accountId))], userFileId: files.map(({ id }) => id) }
  const kinds = ['userFileSave', 'userFileState', 'userFileData'] as const
  const saves = kinds.flatMap((kind): { userFileId: string }[] => store.find(kind, owned))
  const savedIds = new Set(saves.map(({ userFileId }) => userFileId))
  for (const file of files)
    if (savedIds.has(file.id) || store.get('formerNames', file.id)) store.put('removedFile', file)
  return store.removeWhere('userFile', where)
}

type FilePlace = Pick<StoredFile, 'accountId' | 'computerName' | 'folderId' | 'path'>

const placeIdOf = ({ accountId, computerName, folderId, path }: FilePlace, title: string | null = '') =>
  idOf('userFile', [accountId, computerName, folderId, path, title].join('\n'))

export function fileCreate(
  accountId: string,
  computerName: string,
  scanned: ScannedUserFile,
  source: UserFile['source'] = 'WORKER_SCAN',
): StoredFile {
  const { folderId, path, systemCode, title, catalogId, fileHash, steamAppId, steamLibraryPath } = scanned
  return {
    id: idNew(),
    accountId,
    computerName,
    folderId,
    systemCode,
    path,
    title,
    version: null,
    region: regionOf(path),
    discNumber: discNumberOf(path),
    source,
    gameId: null,
    catalogId: catalogId ?? null,
    fileHash: fileHash ?? null,
    steamAppId,
    steamLibraryPath,
    isSupported: true,
    matchMode: 'DEFAULT',
    matchPercent: 0,
    matchSource: null,
    sortScore: 0,
    parentId: null,
    numChildren: 0,
    overrideUserEmulatorId: null,
    overrideUserEmulatorCoreId: null,
    emulatorCommands: null,
  }
}

/** Changes some fields of a file. Its game is in the library once the caller has entered it. */
export function fileChange(store: Store, file: StoredFile, sent: Record<string, unknown>): StoredFile {
  const changes: Partial<StoredFile> = changesSent(sent, ...NESTED_RECORDS)
  if (typeof changes.matchMode === 'string') changes.matchMode = changes.matchMode.toUpperCase() as 'DEFAULT'
  if (changes.gameId !== undefined) changes.gameId = changes.gameId || null
  const { path = file.path, folderId = file.folderId } = changes
  if (path === file.path && folderId === file.folderId) return store.change('userFile', file, changes)
  const [nameBefore, name] = [file.path, path].map(fileNameOf)
  if (name !== nameBefore) {
    Object.assign(changes, { region: regionOf(path), discNumber: discNumberOf(path) })
    const names = new Set(store.get('formerNames', file.id)?.names).add(nameBefore!)
    store.put('formerNames', { id: file.id, names: [...names] })
  }
  const changed = store.change('userFile', file, changes)
  const placeBefore = placeIdOf(file)
  const isTaken = (store.get('movedFile', placeBefore)?.userFileId ?? file.id) !== file.id
  // Another file that comes to the old place must not get the id, and with it the saves.
  if (!isTaken) store.put('movedFile', { id: placeBefore, userFileId: idNew() })
  store.put('movedFile', { id: placeIdOf(changed), userFileId: file.id })
  return changed
}
