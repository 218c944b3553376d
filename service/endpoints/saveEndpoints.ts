/*
 * Lists, stores, renames and removes three kinds of saves: states and saves of game files, and
 * memory cards of emulators. A listing first widens the asked file or install to those that share
 * its saves, then builds one SQL filter for both the page and its total, and finally turns rows
 * into records with download addresses and, for game files, their games. Storing checks the owner
 * and decodes the bytes before a row is inserted; the bytes then go into the content store under
 * the id of that row. Changing and removing first make sure that the save belongs to the account.
 */
import type { OsType, SystemCodeType } from '../../common/enumerations'
import { fileNameOf } from '../../common/fileNameOf'
import type { UserEmulatorSave, UserFileSave, UserFileState } from '../../common/records'
import { type SavesFile, savesFilesFind } from '../../common/saves/sameGame'
import { endpoint, type ServiceCall } from '../http/endpoint'
import { notFound, Refusal } from '../http/Refusal'
import { idNew } from '../store/ids'
import { ownerOmit } from '../store/ownerOmit'
import { type FieldOf, recordKinds, type StoredKind, type StoredRecords } from '../store/recordKinds'
import { plainTime } from './times'
import { searchTextCreate } from './titles'
import { userFileRecords } from './userFileRecords'
import { ownFile } from './userFiles'
import { userGameRecords } from './userGames'

type StoredFile = StoredRecords['userFile']

/** The files of all computers that share their saves and states with this one, which is among them. */
function sameGameFiles({ store, account }: ServiceCall, { id, systemCode, fileHash }: StoredFile): SavesFile[] {
  const accountId = account.id
  // Under another system, only the hash can tell that a file is the same game.
  const related = [{ accountId, systemCode }, ...(fileHash ? [{ accountId, fileHash }] : [])]
  // Keyed by file id, so that each file found below can be given its earlier names.
  const formerNames = new Map(store.find('formerNames').map(({ id, names }) => [id, names]))
  // Removed files take part as well, because their saves stay and must still be found from other
  // computers.
  const found: SavesFile[] = related.flatMap((where) => [
    ...store.find('userFile', where),
    ...store.find('removedFile', where).map((file) => ({ ...file, isRemoved: true })),
  ])
  // A file with both the same system and the same hash is found by both queries; keying by id
  // leaves one of it.
  const files = new Map(found.map((file) => [file.id, { ...file, formerNames: formerNames.get(file.id) }]))
  // The lookup cannot miss as long as the given file belongs to the account, since the first query
  // asks for its own system. Both callers see to that.
  return savesFilesFind(files.get(id)!, [...files.values()])
}

/**
 * Undefined means that no file was asked for, and savesPage then sets no filter. An id that is
 * unknown or of another account comes back alone, so the filter stays in place instead of opening
 * the list to all saves. Removed files are looked up, too, so their ids still lead to the whole
 * group.
 */
export function sameGameFileIds(call: ServiceCall, userFileId: string | undefined): string[] | undefined {
  if (!userFileId) return undefined
  const file = call.store.get('userFile', userFileId) ?? call.store.get('removedFile', userFileId)
  if (file?.accountId !== call.account.id) return [userFileId]
  return sameGameFiles(call, file).map(({ id }) => id)
}

/**
 * The ids of all files of the asked name if they have, or had, other names, too. Their states do not all have the asked
 * name then: they keep that of the file which made them.
 */
function renamedFileIdsGet(call: ServiceCall): string[] | undefined {
  const { store, account, computerName, query } = call
  const fileName = query.text('userFileName')
  const systemCode = query.text('systemCode')
  // A name alone could fit files of several systems. Without both values the caller goes by the
  // file id or by the name of the state.
  if (!fileName || !systemCode) return undefined
  const named = store
    .find('userFile', { accountId: account.id, computerName, systemCode })
    .filter(({ path }) => fileNameOf(path) === fileName)
  const files = named.flatMap((file) => sameGameFiles(call, file))
  // Suppose Tablet asks for Counter.nes and the same game is now Counter (USA).nes on Desk: one
  // name differs, so the ids of both are returned. If all names agree and none has changed, the
  // result is undefined and filtering by name is enough. The same holds when no file has the asked
  // name.
  const isRenamed = files.some(({ path, formerNames }) => fileNameOf(path) !== fileName || formerNames)
  return isRenamed ? files.map(({ id }) => id) : undefined
}

/** The installs of one emulator on all computers of the account: they share their memory cards. */
function sameEmulatorIds({ store, account }: ServiceCall, userEmulatorId: string | undefined): string[] | undefined {
  const install = userEmulatorId && store.get('userEmulator', userEmulatorId)
  // As with files, no id means no filter, and an id that is not the account's own stays the sole
  // one asked for.
  if (!install || install.accountId !== account.id) return userEmulatorId ? [userEmulatorId] : undefined
  // Two emulator entries with the same path count as one emulator; an entry that is not in the
  // store is compared by its id.
  const nameOf = (emulatorId: string) => store.get('emulator', emulatorId)?.path ?? emulatorId
  return store
    .find('userEmulator', { accountId: account.id })
    .filter(({ emulatorId }) => nameOf(emulatorId) === nameOf(install.emulatorId))
    .map(({ id }) => id)
}

type SaveKind = 'userFileState' | 'userFileSave' | 'userEmulatorSave'

function bytesRequired(call: ServiceCall, name: string): Buffer {
  // Decoding base64 skips characters it does not know and does not throw, so the length is what
  // tells. A missing field, an empty text and one without valid characters all end in the 400.
  const bytes = Buffer.from(call.body.text(name) ?? '', 'base64')
  if (!bytes.length) throw new Refusal(400, `${name} holds no data`)
  return bytes
}

/** Newest first unless the call asks for another order: the next launch restores the first element. */
function orderSql<Kind extends StoredKind>({ query }: ServiceCall, kind: Kind): string {
  // A column name cannot be bound as a parameter and becomes part of the SQL text, so it has to be
  // one of the fields of this kind. Other names are dropped.
  const fields = recordKinds[kind].fields as readonly string[]
  const wanted = (query.list<{ column?: string; direction?: string }>('order') ?? []).flatMap((entry) => {
    // The call may put a table before the column: userFileState.createdAt becomes createdAt.
    const field = entry.column?.split('.').at(-1) ?? ''
    const direction = entry.direction?.toUpperCase() === 'ASC' ? 'ASC' : 'DESC'
    return fields.includes(field) ? [{ field, direction }] : []
  })
  // Rows created at the same moment have equal times; the number then decides which is the newest.
  if (!wanted.length) return 'r.createdAt DESC, r.number DESC'
  const last = wanted.at(-1)!.direction
  // The number follows the direction of the last wanted column. Ordering by createdAt ASC gives
  // r."createdAt" ASC, r.number ASC, so rows of one moment are not listed backwards.
  return [...wanted.map(({ field, direction }) => `r."${field}" ${direction}`), `r.number ${last}`].join(', ')
}

/** One page of the caller's saves. `search` looks in the file name and in both titles of the game. */
function savesPage<Kind extends SaveKind>(
  call: ServiceCall,
  kind: Kind,
  where: { [Field in FieldOf<Kind>]?: string | number | string[] },
): { rows: StoredRecords[Kind][]; total: number } {
  const { store, account, query } = call
  // Conditions and values grow together: each question mark added to the parts needs its value
  // pushed at the same time and in the same order. The account comes first and is part of every
  // query.
  const parts = ['r.accountId = ?']
  const values: (string | number)[] = [account.id]
  for (const [field, value] of Object.entries(where) as [string, string | number | string[] | undefined][])
    if (value !== undefined) {
      // A single value becomes a list of one. Slot 0 gives r."slot" IN (?) with the value 0, and
      // two file ids give IN (?,?) with both.
      const wanted = [value].flat()
      parts.push(`r."${field}" IN (${wanted.map(() => '?').join()})`)
      values.push(...wanted)
    }
  const search = query.text('search')?.toLowerCase()
  if (search) {
    // Emulator saves belong to no file and so to no game; empty words leave their search to the
    // file name.
    const words = kind === 'userEmulatorSave' ? '' : searchTextCreate(search)
    // One condition for each table of files, so that saves of removed files are found by the title
    // of their game, too. The titles are read from the account's own record of the game.
    const inGames = ['userFile', 'removedFile'].map(
      (
        files,
      ) => ` OR EXISTS (SELECT 1 FROM ${files} f JOIN userGame u ON u.accountId = f.accountId AND u.gameId = f.gameId
       WHERE f.id = json_extract(r.data, '$.userFileId') AND instr(u.searchText, ?))`,
    )
    // The outer brackets hold the OR parts together. Without them a match in a title would bypass
    // the account and the other filters.
    parts.push(`(instr(lower(r.fileName), ?)${words && inGames.join('')})`)
    // The search text fills the first placeholder, and the words are repeated once for each of the
    // two title conditions.
    values.push(search, ...(words ? inGames.map(() => words) : []))
  }
  const { limit, offset } = query.page()
  // Used for the page and for the count, so that the total always fits the filter. Limit and
  // offset are bound after all other values.
  const tail = `${kind} r WHERE ${parts.join(' AND ')}`
  const rows = store.select(kind, `${tail} ORDER BY ${orderSql(call, kind)} LIMIT ? OFFSET ?`, ...values, limit, offset)
  const [count] = store.rows<{ total: number }>(`SELECT count(*) AS total FROM ${tail}`, ...values)
  return { rows, total: count!.total }
}

/** The files that saves belong to, with their games. */
function fileGames(call: ServiceCall, userFileIds: string[]) {
  const where = { id: [...new Set(userFileIds)] }
  // A save may outlive its file, whose record then lies among the removed ones.
  const files = [...call.store.find('userFile', where), ...call.store.find('removedFile', where)]
  return new Map(userFileRecords(call, files, true).map((file) => [file.id, file]))
}

function stateRecords(call: ServiceCall, rows: StoredRecords['userFileState'][]): UserFileState[] {
  // Fetched once for all rows, not once for each of them.
  const files = fileGames(
    call,
    rows.map((row) => row.userFileId),
  )
  return rows.map((row) => {
    // The flag stays inside the service; callers get an address for the picture, or null.
    const { hasThumb, ...state } = ownerOmit(row)
    const game = files.get(row.userFileId)?.game
    return {
      ...state,
      urlState: call.addresses.signed('states', row.id, row.fileName),
      urlThumb: hasThumb ? call.addresses.media(`/media/state-thumb/${row.id}.png`) : null,
      userFile: game ? { game } : {},
    }
  })
}

function saveRecords(call: ServiceCall, rows: StoredRecords['userFileSave'][]): UserFileSave[] {
  const { store, account, addresses } = call
  const files = fileGames(
    call,
    rows.map((row) => row.userFileId),
  )
  // Files without a game add nothing to the list.
  const gameIds = [...files.values()].flatMap((file) => file.gameId ?? [])
  const userGames = userGameRecords(call, store.find('userGame', { accountId: account.id, gameId: gameIds }))
  return rows.map((row) => {
    const game = files.get(row.userFileId)?.game
    // Without a record of the game in the account, the field is left out of the answer.
    const userGame = game && userGames.find((candidate) => candidate.gameId === game.id)
    const urlSave = addresses.signed('saves', row.id, row.fileName ?? 'save.bin')
    return { ...ownerOmit(row), urlSave, ...(userGame && { userGame }), userFile: game ? { game } : {} }
  })
}

const emulatorSaveRecord = (call: ServiceCall, row: StoredRecords['userEmulatorSave']): UserEmulatorSave => ({
  ...ownerOmit(row),
  urlSave: call.addresses.signed('emulator-saves', row.id, row.fileName ?? 'save.bin'),
})

function ownSave<Kind extends SaveKind>({ store, account }: ServiceCall, kind: Kind, id: string): StoredRecords[Kind] {
  const save = store.get(kind, id)
  // A save that does not exist has no accountId, so it fails here just like one of another
  // account, and the caller gets the same answer for both.
  if (save?.accountId !== account.id) throw notFound('Save')
  return save
}

function saveRemove(call: ServiceCall, kind: SaveKind, id: string) {
  ownSave(call, kind, id)
  call.store.remove(kind, id)
  call.store.contentRemove(id)
  // The key must match the one under which a new state stores its picture.
  call.store.contentRemove(`${id}.thumb`)
  return { id }
}

/** What may be changed of a save afterwards: its names, never its bytes or its owner. */
function saveChange<Kind extends SaveKind>(call: ServiceCall, kind: Kind, id: string): StoredRecords[Kind] {
  // Whether the body has the name decides, not its value: an empty title is stored, a missing one
  // leaves the old. Other names in the body are ignored.
  const changes = Object.fromEntries(
    ['title', 'fileName', 'slot'].flatMap((name) => (call.body.has(name) ? [[name, call.body.all[name]]] : [])),
  )
  // The owner is checked while the arguments are evaluated, so nothing is written if ownSave
  // throws.
  return call.store.change(kind, ownSave(call, kind, id), changes as Partial<StoredRecords[Kind]>)
}

export const saveEndpoints = [
  endpoint('GET /account/file-states', (call) => {
    const { query } = call
    // If the game has had several file names, the ids take the place of both the asked id and the
    // asked name. Filtering by name as well would lose the states made under another one.
    const renamedIds = renamedFileIdsGet(call)
    const userFileId = renamedIds ?? sameGameFileIds(call, query.text('userFileId'))
    const fileName = renamedIds ? undefined : query.text('userFileName')
    const { rows, total } = savesPage(call, 'userFileState', {
      userFileId,
      fileName,
      systemCode: query.text('systemCode'),
      sourceType: query.text('sourceType'),
      // The list of the whole account shows the states of every computer, although the call names an os there, too.
      os: userFileId || fileName ? query.text('os') : undefined,
    })
    return { data: stateRecords(call, rows), total }
  }),

  endpoint('POST /account/file-states', (call) => {
    const { store, account, body, computerName = '', os = 'LINUX', now } = call
    const file = ownFile(call, body.textRequired('fileId'))
    // Decoded before the insert, so that a call without data leaves no row behind.
    const bytes = bytesRequired(call, 'state')
    // The picture is optional: a missing one decodes to zero bytes, hasThumb becomes false and
    // nothing is stored for it.
    const thumb = Buffer.from(body.text('thumb') ?? '', 'base64')
    // The system falls back to that of the file, and each source type other than AUTO is kept as
    // MANUAL.
    const row = store.insert('userFileState', {
      id: idNew(),
      accountId: account.id,
      userFileId: file.id,
      userGameId: body.text('userGameId') ?? null,
      systemCode: (body.text('systemCode') ?? file.systemCode) as SystemCodeType,
      os,
      computerName,
      fileName: body.textRequired('fileName'),
      title: body.text('title') ?? '',
      sourceType: body.text('sourceType') === 'AUTO' ? 'AUTO' : 'MANUAL',
      createdAt: plainTime(now),
      hasThumb: thumb.length > 0,
    })
    store.contentPut(row.id, bytes)
    if (thumb.length) store.contentPut(`${row.id}.thumb`, thumb)
    return stateRecords(call, [row])[0]
  }),

  endpoint('PUT /account/file-states/{stateId}', (call) =>
    stateRecords(call, [saveChange(call, 'userFileState', call.params.stateId)]).at(0),
  ),
  endpoint('DELETE /account/file-states/{stateId}', (call) => saveRemove(call, 'userFileState', call.params.stateId)),

  endpoint('GET /account/file-saves', (call) => {
    const { query } = call
    // No lookup by name is needed here, because saves are asked for by file id, and that already
    // covers renamed files.
    const { rows, total } = savesPage(call, 'userFileSave', {
      userFileId: sameGameFileIds(call, query.text('userFileId')),
      slot: query.number('slot'),
      systemCode: query.text('systemCode'),
    })
    return { data: saveRecords(call, rows), total }
  }),

  endpoint('POST /account/file-saves', (call) => {
    const { store, account, body, computerName = '', now } = call
    const file = ownFile(call, body.textRequired('userFileId'))
    const bytes = bytesRequired(call, 'saveBase64')
    // Left-out values get defaults: slot 0, and RAW for each kind but ZIP. The size is that of the
    // decoded bytes, not of the base64 text.
    const row = store.insert('userFileSave', {
      id: idNew(),
      accountId: account.id,
      userFileId: file.id,
      // The in-app emulator names the player's record of the game here, native launches the catalogue's.
      userGameId: body.text('userGameId') ?? null,
      systemCode: (body.text('systemCode') ?? file.systemCode) as SystemCodeType,
      computerName,
      slot: body.number('slot') ?? 0,
      kind: body.text('kind') === 'ZIP' ? 'ZIP' : 'RAW',
      fileName: body.text('fileName') ?? null,
      size: bytes.length,
      importedFromScan: body.flag('importedFromScan') ?? false,
      createdAt: now.toISOString(),
    })
    store.contentPut(row.id, bytes)
    return saveRecords(call, [row])[0]
  }),

  endpoint('PUT /account/file-saves/{saveId}', (call) =>
    saveRecords(call, [saveChange(call, 'userFileSave', call.params.saveId)]).at(0),
  ),
  endpoint('DELETE /account/file-saves/{saveId}', (call) => saveRemove(call, 'userFileSave', call.params.saveId)),

  endpoint('GET /account/emulator-saves', (call) => {
    const { query } = call
    // Without an install or a slot in the query, that filter falls away and the account's memory
    // cards are listed across all of them.
    const where = { userEmulatorId: sameEmulatorIds(call, query.text('userEmulatorId')), slot: query.number('slot') }
    const { rows, total } = savesPage(call, 'userEmulatorSave', where)
    return { data: rows.map((row) => emulatorSaveRecord(call, row)), total }
  }),

  endpoint('POST /account/emulator-saves', (call) => {
    const { store, account, body, computerName = '', os, now } = call
    const userEmulator = store.get('userEmulator', body.textRequired('userEmulatorId'))
    // Covers an unknown install as well, as its accountId is undefined.
    if (userEmulator?.accountId !== account.id) throw notFound('Emulator')
    const bytes = bytesRequired(call, 'saveBase64')
    // The emulator and the os are taken from the call if it names them, otherwise from the
    // install.
    const row = store.insert('userEmulatorSave', {
      id: idNew(),
      accountId: account.id,
      userEmulatorId: userEmulator.id,
      emulatorId: body.text('emulatorId') ?? userEmulator.emulatorId,
      os: os ?? (userEmulator.os as OsType),
      computerName,
      slot: body.number('slot') ?? 0,
      fileName: body.text('fileName') ?? null,
      size: bytes.length,
      importedFromScan: body.flag('importedFromScan') ?? false,
      createdAt: now.toISOString(),
    })
    store.contentPut(row.id, bytes)
    return emulatorSaveRecord(call, row)
  }),

  endpoint('PUT /account/emulator-saves/{saveId}', (call) =>
    emulatorSaveRecord(call, saveChange(call, 'userEmulatorSave', call.params.saveId)),
  ),
  endpoint('DELETE /account/emulator-saves/{saveId}', (call) =>
    saveRemove(call, 'userEmulatorSave', call.params.saveId),
  ),
]
