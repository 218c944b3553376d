// The leaderboard of a challenge set, as the player sees it: with his own row marked, or made of his own times.
import { challengeFramesLabel } from '../../../common/challenges/challengeTime'
import type { ChallengeLeaderboard, ChallengeLeaderboardEntry, ChallengeSet, Id } from '../../../common/records'

interface ChallengePlayer {
  displayName?: string | null
  userId?: Id | null
}

interface ChallengeLeader extends ChallengeLeaderboardEntry {
  isCurrentUser?: boolean
}

interface ChallengeBoard extends ChallengeLeaderboard {
  entries: ChallengeLeader[]
}

export type ChallengeLeaderboardRow =
  | { kind: 'entry'; entry: ChallengeLeader }
  /** Ranks are left out here. */
  | { kind: 'gap' }
  /** The player has no time on the board. */
  | { kind: 'unranked' }

const nameClean = (name: string | null | undefined) => name?.trim().toLowerCase() ?? ''
const idClean = (id: Id | null | undefined) => nameClean(id?.replaceAll('-', ''))
const isSame = (left: string, right: string) => left !== '' && left === right

const isChallengeCurrentUser = (entry: ChallengeLeader, player: ChallengePlayer): boolean =>
  entry.isCurrentUser === true ||
  isSame(idClean(entry.userId), idClean(player.userId)) ||
  isSame(nameClean(entry.displayName), nameClean(player.displayName))

const entriesMarked = (entries: ChallengeLeader[], player: ChallengePlayer) =>
  entries.map((entry) => ({ ...entry, isCurrentUser: isChallengeCurrentUser(entry, player) }))

/** The rows down to a rank, all of them without one; the player's own row is always there. */
export function challengeLeaderboardRows(
  entries: ChallengeLeader[] | null | undefined,
  topCount: number | null,
  player: ChallengePlayer | string,
): ChallengeLeaderboardRow[] {
  const current = typeof player === 'string' ? { displayName: player } : player
  const ranked = entriesMarked(entries ?? [], current).sort((a, b) => a.rank - b.rank)
  if (ranked.length === 0) return []
  const own = ranked.find((entry) => entry.isCurrentUser)
  const shown = ranked.filter((entry) => topCount === null || entry.rank <= topCount || entry === own)
  const rows = shown.flatMap((entry, at): ChallengeLeaderboardRow[] => {
    const isGap = at > 0 && entry.rank > shown[at - 1]!.rank + 1
    return [...(isGap ? [{ kind: 'gap' } as const] : []), { kind: 'entry', entry }]
  })
  return own ? rows : [...rows, { kind: 'unranked' }]
}

type ChallengeSetTimes = Pick<ChallengeSet, 'stages' | 'progressByStageId' | 'progressByChallengeId'>

/** A board with the player's own time alone, when he has one for every stage or for every challenge. */
function challengeLocalLeaderboard(
  set: ChallengeSetTimes | null | undefined,
  displayName: string,
): ChallengeBoard | null {
  const stages = set?.stages ?? []
  const challenges = stages.flatMap((stage) => stage.challenges)
  const timeFrames =
    timesSum(stages.map(({ id }) => set?.progressByStageId?.[id]?.bestTimeFrames)) ??
    timesSum(challenges.map(({ id }) => set?.progressByChallengeId?.[id]?.bestTimeFrames))
  if (timeFrames === null) return null
  const timeLabel = challengeFramesLabel(timeFrames)
  return { runCount: 1, entries: [{ rank: 1, displayName, timeLabel, timeFrames, isCurrentUser: true }] }
}

/** Null unless there are times and none is missing. */
const timesSum = (times: (number | null | undefined)[]): number | null =>
  times.length > 0 && times.every(Boolean) ? times.reduce<number>((sum, time) => sum + (time ?? 0), 0) : null

/** The board of the service, else the player's own one. */
export function challengeLeaderboardResolve(
  leaderboard: ChallengeBoard | null | undefined,
  set: ChallengeSetTimes | null | undefined,
  displayName: string,
  userId?: Id | null,
): ChallengeBoard | null {
  if (leaderboard?.entries.length)
    return { ...leaderboard, entries: entriesMarked(leaderboard.entries, { displayName, userId }) }
  return challengeLocalLeaderboard(set, displayName) ?? leaderboard ?? null
}
