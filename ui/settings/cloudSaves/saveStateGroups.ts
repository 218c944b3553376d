/*
 * Gathers a flat list of save states into one group per game. Groups and the states within them
 * are both sorted by the same comparison, and a group takes its time and texts from its newest
 * state.
 */
import type { ListedFileState } from '../../../common/channel/saves'
import type { Id } from '../../../common/records'
import { utcTimeRead } from '../../../common/records/utcTimeRead'

/** All cloud states of one game. Its texts are those of the newest. */
export interface SaveStateGroup {
  id: Id
  gameId: Id
  systemCode: string
  gameTitle: string
  fileName: string | null
  stateCount: number
  computerName: string
  createdAt: string
  /** Newest first. */
  states: ListedFileState[]
}

/**
 * Positive when `other` is later, which puts it first. Works on anything with a `createdAt`, so
 * states, groups and table rows can share it.
 */
export const newestFirst = (one: { createdAt: string }, other: { createdAt: string }) =>
  utcTimeRead(other.createdAt).getTime() - utcTimeRead(one.createdAt).getTime()

/** Newest first. The states of a file without a game stand together, too. */
export function saveStateGroupsGet(states: readonly ListedFileState[]): SaveStateGroup[] {
  const groups = new Map<Id, ListedFileState[]>()
  for (const state of states) {
    // Two states of file 5 without a game both get `no-game-5`, apart from those of other files.
    const key = state.userFile.game?.id ?? `no-game-${state.userFileId}`
    groups.set(key, [...(groups.get(key) ?? []), state])
  }
  // The states must be sorted before `groupOf` reads the first one. The arrays are built here, so
  // sorting them leaves the caller's list alone.
  return [...groups].map(([id, held]) => groupOf(id, held.sort(newestFirst))).sort(newestFirst)
}

/**
 * Needs at least one state, newest first. Without a game, `gameId` is the made-up key and not an
 * id the service knows.
 */
function groupOf(id: Id, states: ListedFileState[]): SaveStateGroup {
  const { systemCode, userFile, fileName, computerName, createdAt } = states[0]!
  return {
    id,
    gameId: id,
    systemCode: systemCode || 'UNKNOWN',
    gameTitle: userFile.game?.title || 'No game',
    fileName: fileName || null,
    stateCount: states.length,
    computerName: computerName || '—',
    createdAt,
    states,
  }
}
