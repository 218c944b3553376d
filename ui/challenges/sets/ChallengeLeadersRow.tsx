/*
 * Draws one line of a set's leaders: an ellipsis for a gap, fixed text for a player without a
 * rank, else the entry, marked with `data-own` when it is the viewer's own.
 */
import type { ChallengeLeaderboardRow } from '../../state/challenges/challengeLeaderboard'

export function ChallengeLeadersRow({ row }: { row: ChallengeLeaderboardRow }) {
  if (row.kind === 'gap') return <li data-kind="gap">⋯</li>
  if (row.kind === 'unranked')
    return (
      <li data-kind="unranked">
        <span>–</span>
        <span>You</span>
        <span>Unranked</span>
      </li>
    )
  const { rank, displayName, timeLabel, isCurrentUser } = row.entry
  return (
    <li data-own={isCurrentUser || undefined}>
      <span data-rank={rank}>{rank}</span>
      <span className="truncate">{displayName}</span>
      <span>{timeLabel}</span>
    </li>
  )
}
