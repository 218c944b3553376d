// The stored form of the play counts. The file can be damaged, so each entry is checked by itself, and only unreadable
// ones are dropped.
import type { Id } from '../../common/records'
import type { PlayStatsEntry } from '../api/table/catalogueTable'

/** Counts that the service has not acknowledged yet. */
export interface PendingEntry extends PlayStatsEntry {
  player: string
}

export interface ActiveSession {
  player: string
  gameId: Id
  computerName: string
  /** The moment up to which the session's minutes have been counted. */
  lastTickAt: number
}

export interface PlayStatsSyncState {
  version: 1
  pending: Record<string, PendingEntry>
  activeSessions: Record<string, ActiveSession>
  /** The account of the last session token, so that it is known also when the service is away. */
  account?: { tokenHash: string; id: Id }
}

/** The readable entries of a stored record. Those of versions before the first release name no player. */
export function pendingEntriesOf(stored: unknown): (PlayStatsEntry & { player?: string })[] {
  const { version, pending } = recordOf(stored)
  if (version !== 1) return []
  return Object.values(recordOf(pending)).filter(isEntry)
}

/** The readable ones of a stored record, by session key. */
export function sessionsOf(stored: unknown): PlayStatsSyncState['activeSessions'] {
  const { version, activeSessions } = recordOf(stored)
  if (version !== 1) return {}
  return Object.fromEntries(
    Object.entries(recordOf(activeSessions)).filter((entry): entry is [string, ActiveSession] => isSession(entry[1])),
  )
}

export function accountOf(stored: unknown): PlayStatsSyncState['account'] {
  const { tokenHash, id } = recordOf(recordOf(stored).account)
  return typeof tokenHash === 'string' && typeof id === 'string' ? { tokenHash, id } : undefined
}

function isEntry(value: unknown): value is PlayStatsEntry & { player?: string } {
  const { player, gameId, computerName, timesPlayedIncrement, minutesPlayedIncrement } = recordOf(value)
  const areNames = [gameId, computerName, player ?? '-'].every(isName)
  return areNames && [timesPlayedIncrement, minutesPlayedIncrement].every(Number.isSafeInteger)
}

function isSession(value: unknown): value is ActiveSession {
  const { player, gameId, computerName, lastTickAt } = recordOf(value)
  return [player, gameId, computerName].every(isName) && Number.isFinite(lastTickAt)
}

const isName = (value: unknown) => typeof value === 'string' && value !== ''

const recordOf = (value: unknown) =>
  (typeof value === 'object' && value !== null ? value : {}) as Record<string, unknown>
