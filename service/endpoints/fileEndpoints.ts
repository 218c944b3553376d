/*
 * Stores, changes, lists and removes the file records of an account. Scans send files in bulk,
 * matching jobs and players change them, and both kinds of change go through fileChange.
 * Afterwards the games of the changed files are added to the account's library. Single files are
 * fetched with ownFile before anything is done with them, while bulk calls put the account into
 * their condition.
 */
import type { ScannedUserFile, UserFile } from '../../common/records'
import { endpoint, type ServiceCall } from '../http/endpoint'
import { notFound, Refusal } from '../http/Refusal'
import { ownerOmit } from '../store/ownerOmit'
import type { Store } from '../store/Store'
import { outsideGameImport } from './outsideGames'
import { userFileRecords } from './userFileRecords'
import { fileChange, ownFile, scannedFilesStore, userFilesRemove } from './userFiles'
import { libraryGamesAdd } from './userGames'

/** All files of one system on the calling computer, without their games: jobs go through whole libraries with it. */
const systemFiles = ({ store, account, computerName, query }: ServiceCall) => {
  // The result is not paged, so the total is simply the number of files found.
  const files = store.find('userFile', {
    accountId: account.id,
    computerName,
    systemCode: query.textRequired('systemCode'),
    gameId: query.text('gameId'),
  })
  return { data: files.map(ownerOmit), total: files.length }
}

/** The part of a query that the file list's filters make. */
function filesCondition({ account, computerName, query }: ServiceCall) {
  // The account condition is always present; the filters only narrow it further.
  const parts = ['r.accountId = ?']
  const values: (string | number)[] = [account.id]
  // Takes a condition together with its values, so the question marks and the values stay in the
  // same order. Sent text belongs in the values, never in the SQL.
  const add = (sql: string, ...added: (string | number)[]) => {
    parts.push(sql)
    values.push(...added)
  }
  if (computerName) add('r.computerName = ?', computerName)
  const systemCode = query.text('systemCode')
  if (systemCode) add('r.systemCode = ?', systemCode)
  const gameId = query.text('gameId')
  if (gameId) add('r.gameId = ?', gameId)
  const title = query.text('title')
  if (title) {
    // Percent signs, underscores and backslashes in the title are escaped to be matched literally:
    // "50%_a" becomes "%50\%\_a%". Without this an underscore would match any character.
    const pattern = `%${title.replace(/[\\%_]/g, '\\$&')}%`
    add(`(r.title LIKE ? ESCAPE '\\' OR r.path LIKE ? ESCAPE '\\')`, pattern, pattern)
  }
  // Has three states: true lists only files without a game, false only files with one, and leaving
  // it out lists both.
  const showUnknowns = query.flag('showUnknowns')
  if (showUnknowns !== undefined) add(showUnknowns ? 'r.gameId IS NULL' : 'r.gameId IS NOT NULL')
  // Compared with undefined because 0 is a real limit. Files whose matchPercent is null drop out
  // as soon as a limit is set, since SQL does not count a comparison with null as true.
  const percentMax = query.number('matchPercentMax')
  if (percentMax !== undefined) add('r.matchPercent <= ?', percentMax)
  const matchMode = query.text('matchMode')
  if (matchMode) add('r.matchMode = ?', matchMode.toUpperCase())
  return { sql: parts.join(' AND '), values }
}

/**
 * Finds the nearest file by number within the same account, computer and system. Among the numbers
 * 3, 5 and 8, the next after 5 is 8 and the previous is 3. At either end the result is null.
 */
function neighbourFile(store: Store, id: string, isNext: boolean): string | null {
  const [sign, direction] = isNext ? ['>', 'ASC'] : ['<', 'DESC']
  const rows = store.rows<{ id: string }>(
    `SELECT b.id AS id FROM userFile a JOIN userFile b
       ON b.accountId = a.accountId AND b.computerName = a.computerName AND b.systemCode = a.systemCode
     WHERE a.id = ? AND b.number ${sign} a.number ORDER BY b.number ${direction} LIMIT 1`,
    id,
  )
  return rows[0]?.id ?? null
}

export const fileEndpoints = [
  endpoint('POST /account/files', (call) => ({
    stored: scannedFilesStore(
      call,
      call.body.packed<ScannedUserFile>('userFiles'),
      (call.body.text('source') ?? 'WORKER_SCAN') as UserFile['source'],
    ),
  })),

  endpoint('PUT /account/files', ({ store, account, body }) => {
    const list = body.packed<Partial<UserFile>>('userFiles')
    // Entries without an id add nothing to the list, and ids of other accounts find no file. The
    // loop passes over both, and they are not counted as updated.
    const where = { accountId: account.id, id: list.flatMap((sent) => sent.id ?? []) }
    const files = new Map(store.find('userFile', where).map((file) => [file.id, file]))
    const gameIds = new Set<string>()
    let updated = 0
    for (const sent of list) {
      const file = files.get(sent.id ?? '')
      if (!file) continue
      // A matching job takes minutes. Its result must not replace a match that the player made by hand meanwhile.
      const isByHand = file.matchSource === 'MANUAL_USER' && file.gameId
      // The whole entry is skipped, with its other fields. A change that sends no matchSource, or
      // that was itself made by hand, still goes through.
      if (isByHand && sent.matchSource !== undefined && sent.matchSource !== 'MANUAL_USER') continue
      const changed = fileChange(store, file, sent)
      // If the list holds the same file twice, the second entry must build on the first one's
      // result and not on the old row.
      files.set(file.id, changed)
      if (changed.gameId) gameIds.add(changed.gameId)
      updated++
    }
    libraryGamesAdd(store, account.id, gameIds)
    return { updated }
  }),

  endpoint('DELETE /account/files', ({ store, account, body }) => ({
    deleted: userFilesRemove(store, {
      accountId: account.id,
      id: body.packed<UserFile>('files').map((file) => file.id),
    }),
  })),

  endpoint('GET /account/files', (call) => {
    const { store, query } = call
    const { sql, values } = filesCondition(call)
    const { limit, offset } = query.page()
    // Shared by the page and the count, so the total belongs to the same filters.
    const tail = `userFile r WHERE ${sql}`
    // The limit and offset come after the filter values because their question marks stand last.
    // The number settles the order of files with equal paths.
    const files = store.select(
      'userFile',
      `${tail} ORDER BY r.path, r.number LIMIT ? OFFSET ?`,
      ...values,
      limit,
      offset,
    )
    const [count] = store.rows<{ total: number }>(`SELECT count(*) AS total FROM ${tail}`, ...values)
    return { data: userFileRecords(call, files), total: count!.total }
  }),

  endpoint(
    'GET /account/files/{userFileId}',
    (call) => userFileRecords(call, [ownFile(call, call.params.userFileId)])[0],
  ),

  endpoint('PUT /account/files/{userFileId}', (call) => {
    const { store, body, params } = call
    const file = ownFile(call, params.userFileId)
    // These two fields name a record in an outside catalogue and are not part of a file, so they
    // are kept out of the change.
    const { catalogMatchSource, catalogMatchRecordId, ...sent } = body.all
    if (sent.gameId && !store.get('game', String(sent.gameId))) throw notFound('Game')
    // A gameId that was sent directly wins over the catalogue record. Otherwise the record is
    // imported first, because the file can only point to a game by its id. If that gives no game,
    // the call is refused before the file is touched.
    if (catalogMatchSource && !sent.gameId) {
      const recordId = body.textRequired('catalogMatchRecordId')
      sent.gameId = outsideGameImport(store, String(catalogMatchSource), recordId, file.systemCode)
      if (!sent.gameId) throw new Refusal(400, 'This catalogue record does not exist')
    }
    const changed = fileChange(store, file, sent)
    if (changed.gameId) libraryGamesAdd(store, changed.accountId, [changed.gameId])
    return userFileRecords(call, [changed])[0]
  }),

  endpoint('GET /account/files-for-sync', systemFiles),
  endpoint('GET /account/files-for-catalog-matching', systemFiles),
  endpoint('GET /account/files-for-save-matching', systemFiles),

  endpoint('GET /account/files/{userFileId}/navigation', (call) => {
    // Must come first, since neighbourFile itself takes any id without looking at the account.
    const { id } = ownFile(call, call.params.userFileId)
    return { prev: neighbourFile(call.store, id, false), next: neighbourFile(call.store, id, true) }
  }),

  // Sound tracks inside game files are not read yet.
  endpoint('GET /account/tracks/{userFileId}', () => []),
]
