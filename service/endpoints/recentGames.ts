import type { UserGame } from '../../common/records'
import type { ServiceCall } from '../http/endpoint'
import { IN_LIBRARY, NOT_HIDDEN, userGameRecords } from './userGames'

/** The games that a player has played, one entry for each, without what was taken out of the list or hidden here. */
export function recentGames(
  call: ServiceCall,
  accountId: string,
  { limit, offset, isOldestFirst = false }: { limit: number; offset: number; isOldestFirst?: boolean },
): { items: UserGame[]; total: number } {
  const { store, account, computerName } = call
  const tail = `userGame r JOIN game g ON g.id = r.gameId
    WHERE r.accountId = ? AND r.recentlyPlayedAt IS NOT NULL AND NOT r.isRecentHidden AND ${IN_LIBRARY}
      AND ${NOT_HIDDEN} ${account.nsfwEnabled === false ? 'AND NOT g.isAdult' : ''}`
  const values = [accountId, computerName ?? null]
  const rows = store.select(
    'userGame',
    `${tail} ORDER BY r.recentlyPlayedAt ${isOldestFirst ? 'ASC' : 'DESC'}, r.id LIMIT ? OFFSET ?`,
    ...values,
    limit,
    offset,
  )
  const [count] = store.rows<{ total: number }>(`SELECT count(*) AS total FROM ${tail}`, ...values)
  const records = userGameRecords({ ...call, account: { id: accountId } }, rows)
  // File paths of other players are private.
  const items = accountId === account.id ? records : records.map((game) => ({ ...game, userFiles: [] }))
  return { items, total: count!.total }
}
