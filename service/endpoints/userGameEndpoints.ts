/*
 * Lets a player list, search, add, hide and customise the games of the library. Lists, searches
 * and neighbours take their conditions from `userGamesQuery`, and rows become answers through
 * `userGameRecords`, which adds the game and its files. Changes to titles go through
 * `userGameChange`, because it also rebuilds the sort key and search text that those queries read.
 */
import type { SystemCodeType } from '../../common/enumerations'
import { endpoint, type ServiceCall } from '../http/endpoint'
import { notFound } from '../http/Refusal'
import { changesSent } from '../http/Values'
import { idNew } from '../store/ids'
import type { StoredUserGame } from '../store/recordKinds'
import { searchTextCreate } from './titles'
import { IN_LIBRARY, userGameChange, userGameEnsure, userGameGet, userGameRecords } from './userGames'
import { userGamesQuery } from './userGamesQuery'

const PREFERENCES = [
  'title',
  'titleSort',
  'defaultUserFileId',
  'inputProfileOverride',
  'urlFrontCoverPortrait',
  'urlLogo',
  'urlBackground',
] as const

/** Fields that the service maintains itself for counting, sorting and searching. Callers cannot set them. */
const OWN_FIELDS = [
  ...['gameId', 'systemCode', 'game', 'userFiles', 'isSupported', 'sortKey', 'searchText', 'isEnsured'],
  ...['timesPlayedCount', 'minutesPlayedCount', 'recentlyPlayedAt', 'isRecentHidden'],
]

/** The game before or after another one in the list that the same filters show; null at its ends. */
function neighbourGet(call: ServiceCall<'gameId'>, step: 1 | -1): string | null {
  const { store, account, params } = call
  const { from, where, values, sortBy, isDescending } = userGamesQuery(call)
  // The filters are not applied here, so a game that they leave out still has a place from which
  // its neighbours can be found.
  const [anchor] = store.rows<{ id: string; sortKey: string | number }>(
    `SELECT r.id AS id, ${sortBy} AS sortKey FROM ${from} WHERE r.accountId = ? AND r.gameId = ?`,
    account.id,
    params.gameId,
  )
  if (!anchor) return null
  // Next in an ascending list and previous in a descending one both look for greater keys; the
  // other two cases look for smaller ones.
  const isUpwards = isDescending === step < 0
  const direction = isUpwards ? 'ASC' : 'DESC'
  // The id is compared along with the key, so games with equal keys, such as the same rating, are
  // neither skipped nor visited in a circle. The order puts the nearest one first.
  const [neighbour] = store.rows<{ gameId: string }>(
    `SELECT r.gameId AS gameId FROM ${from} WHERE ${where} AND (${sortBy}, r.id) ${isUpwards ? '>' : '<'} (?, ?)
     ORDER BY ${sortBy} ${direction}, r.id ${direction} LIMIT 1`,
    ...values,
    anchor.sortKey,
    anchor.id,
  )
  return neighbour?.gameId ?? null
}

export const userGameEndpoints = [
  endpoint('GET /account/user-games', (call) => {
    const { store, query } = call
    const { from, where, values, sortBy, isDescending } = userGamesQuery(call)
    const direction = isDescending ? 'DESC' : 'ASC'
    const { limit, offset } = query.page()
    const userGames = store.select(
      'userGame',
      `${from} WHERE ${where} ORDER BY ${sortBy} ${direction}, r.id ${direction} LIMIT ? OFFSET ?`,
      ...values,
      limit,
      offset,
    )
    // Uses the same conditions without the page limits, so the total covers all pages.
    const [count] = store.rows<{ total: number }>(`SELECT count(*) AS total FROM ${from} WHERE ${where}`, ...values)
    return { data: userGameRecords(call, userGames), total: count!.total }
  }),

  endpoint('GET /account/games/search', (call) => {
    const { store, query } = call
    const text = searchTextCreate(query.text('title') ?? '')
    // A title such as "!!!" leaves no text. Without this exit the query would have no title
    // condition and would return the library unfiltered.
    if (!text) return []
    const { limit, offset } = query.page(12)
    const { from, where, values } = userGamesQuery(call)
    // Ranks exact titles first, then titles that start with the text, then those with a later word
    // starting with it. For "mario", "super mario" gets rank 2, through the blank put before both.
    // "mario super" also finds it, as words may match in any order, but with rank 3. The text
    // holds only letters, digits and blanks, so it brings no LIKE wildcards.
    const found = store.select(
      'userGame',
      `${from} WHERE ${where}
       ORDER BY CASE WHEN r.sortKey = ? OR r.searchText = ? THEN 0 WHEN r.sortKey LIKE ? OR r.searchText LIKE ? THEN 1
         WHEN instr(' ' || r.searchText, ?) THEN 2 ELSE 3 END, r.sortKey, r.id
       LIMIT ? OFFSET ?`,
      ...values,
      text,
      text,
      `${text}%`,
      `${text}%`,
      ` ${text}`,
      limit,
      offset,
    )
    return userGameRecords(call, found).map((userGame) => ({ game: userGame.game, userGame }))
  }),

  endpoint('POST /account/games/ensure', ({ store, account, body }) => {
    const gameId = body.textRequired('gameId')
    const userGame = userGameEnsure(store, account.id, gameId)
    if (!userGame) throw notFound('Game')
    // The mark keeps a game without files in the library. A game that has a file needs none and
    // leaves with its last file.
    if (!store.count('userFile', { accountId: account.id, gameId }))
      store.change('userGame', userGame, { isEnsured: true })
    return { id: userGame.id, gameId }
  }),

  endpoint('POST /account/games', ({ store, account, body }) => {
    let created = 0
    for (const { gameId } of body.packed<{ gameId: string; systemCode: SystemCodeType }>('userGames'))
      if (gameId && userGameEnsure(store, account.id, gameId)) created++
    return { created }
  }),

  endpoint('PUT /account/user-games', ({ store, account, body }) => {
    let updated = 0
    for (const sent of body.packed<Partial<StoredUserGame>>('userGames')) {
      // Games without a record are skipped and not counted; nothing is created here.
      const userGame = sent.gameId ? userGameGet(store, account.id, sent.gameId) : undefined
      if (!userGame) continue
      // Takes over the listed preferences only, so play counts and other fields in a sent record
      // have no effect.
      userGameChange(store, userGame, Object.fromEntries(PREFERENCES.map((name) => [name, sent[name]])))
      updated++
    }
    return { updated }
  }),

  endpoint('PUT /account/user-games/hide', ({ store, account, computerName = '', body }) => {
    // Each call switches the state: a hidden game is shown again, a shown one is hidden. The set
    // matters, since an id sent twice would be switched back at once.
    const gameIds = new Set(body.list('gameIds')?.map(String))
    for (const gameId of gameIds) {
      const row = { accountId: account.id, computerName, gameId }
      if (!store.removeWhere('hiddenGame', row)) store.insert('hiddenGame', { id: idNew(), ...row })
    }
    return { updated: gameIds.size }
  }),

  endpoint('GET /account/user-games/{gameId}', (call) => {
    const { store, account, params } = call
    // Hidden games are still found here, but a record kept for a game outside the library answers
    // as not found.
    const tail = `userGame r WHERE r.accountId = ? AND r.gameId = ? AND ${IN_LIBRARY}`
    const [record] = userGameRecords(call, store.select('userGame', tail, account.id, params.gameId))
    if (!record) throw notFound('User game')
    return record
  }),

  endpoint('PATCH /account/user-games/{gameId}/preferences', (call) => {
    const { store, account, params, body } = call
    const userGame = userGameEnsure(store, account.id, params.gameId)
    if (!userGame) throw notFound('Game')
    const changes = changesSent(body.all, ...OWN_FIELDS)
    // A preference that was sent without a text is reset to null; one that was not sent is left
    // alone by this loop.
    for (const name of PREFERENCES) if (body.has(name)) changes[name] = body.text(name) ?? null
    const changed = userGameChange(store, userGame, changes)
    return userGameRecords(call, [changed])[0]
  }),

  endpoint('GET /account/user-games/{gameId}/prev', (call) => neighbourGet(call, -1)),
  endpoint('GET /account/user-games/{gameId}/next', (call) => neighbourGet(call, 1)),
]
